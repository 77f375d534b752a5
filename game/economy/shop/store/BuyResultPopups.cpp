/*
 * Keeps a saved note that a purchase still has to be told to the player, and chooses what the
 * failure popup shows. Owe sets the note, the lobby entry step opens the success popup while it is
 * set, and that popup clears it on entering.
 */
#include "game/economy/shop/store/BuyResultPopups.h"

#include "game/app/Director.h"
#include "game/data/SavedValue.h"
#include "game/lobby/entry_tasks/EntryStep.h"
#include "game/lobby/Lobby.h"
#include "game/ui/PopupUtility.h"

REGISTER(BuySuccessPopup)
REGISTER(BuyLatePopup)
REGISTER(BuyFailPopup)

static SavedValue<bool> isOwed{"BUY_SUCCESS_OWED", OnPhone};

void BuySuccessPopup::Owe()
{
    isOwed = true;
    // With no lobby the note is enough, as the entry step reads it when it runs.
    if (Lobby::Instance) Lobby::Instance->RedrawAfterProcessing().Start();
}

static const EntryStep
    tellsOfALatePurchase("LatePurchase",
                         {.First = EntryPhase::Owed + 7, .FromLevel = EntryPhase::Owed + 7, .InPlace = EntryPhase::Owed + 7}, []() -> Task<>
{
    if (isOwed()) co_await PopupUtility::ShowAsync<BuySuccessPopup>();
});

void BuySuccessPopup::Told() { isOwed.Forget(); }
// Clearing it here, not in the entry step, settles the note wherever the popup was opened from.
void BuySuccessPopup::OnWillEnter() { Told(); }

void BuyFailPopup::OnWillEnter()
{
    const bool isOffline = !Director::IsNetworkOK();
    networkRoot->SetActive(isOffline);
    buyFailRoot->SetActive(!isOffline);
}
