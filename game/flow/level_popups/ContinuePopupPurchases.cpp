/*
 * Reacts to what the player buys while the continue popup is open. A product that brings moves
 * lets the level go on, and a ticket bundle turns the price on the play button into a ticket. Both
 * start from the shop event as tasks of their own, and both first pass through
 * WaitUntilBackFromBuying, so the popup does nothing until the store is closed and it can be
 * escaped again.
 */
#include "game/data/SimpleSound.h"
#include "game/economy/shop/store/StorePopup.h"
#include "game/flow/level_popups/ContinuePopup.h"
#include "game/ui/EffectHandler.h"
#include "ui_framework/input_locks/ScreenLock.h"

using namespace Custom;

void ContinuePopup::OnShopItemStatusChanged(std::string shopItemId)
{
    Guard([&] { ContinuePopupBase::OnShopItemStatusChanged(shopItemId); });
    if (BringsMoves.Has(shopItemId)) GoOnWithMovesOf(shopItemId).Start();
    if ((shopItemId == "continueticketbundle1" || shopItemId == "continueticketbundle2") && !hadTicketWhenEnterPopup)
        ShowAnimaAndConvertPlayButton().Start();
}

Task<> ContinuePopup::WaitUntilBackFromBuying()
{
    co_await Frame.Next(WhileInUse()); // by then the purchase has begun to show itself
    // Goes on if no store is opening or if the store has become the current popup, so that Close
    // below does not meet one that is still on its way in.
    co_await Frame.Until([] { return !PopupUtility::IsOpening<StorePopup>() || PopupUtility::CurrentPopup().As<StorePopup>(); },
                         WhileInUse());
    PopupUtility::Close<StorePopup>();
    co_await Frame.Until([this] { return CanEscape(); }, WhileInUse());
}

Task<> ContinuePopup::GoOnWithMovesOf(std::string shopItemId)
{
    if (const auto isSeen = BringsMoves.Call(shopItemId, WhileInUse())) co_await *isSeen;
    co_await WaitUntilBackFromBuying().OrThrow();
    // Asked only after the waits, because another payment may have gone through during them.
    if (!CanTakePayment()) co_return;
    ContinueGame(0, false); // beside those
}

/// The player has bought tickets: once he is back, the price on the button turns into one.
Task<> ContinuePopup::ShowAnimaAndConvertPlayButton()
{
    co_await WaitUntilBackFromBuying().OrThrow();
    if (hadTicketWhenEnterPopup) co_return;

    // The two lists run in parallel: if the second plain button is the active one, pair is 1 and
    // the second ticket button replaces it. With no active button pair equals the size, and at()
    // throws before the screen is locked.
    const auto seen = std::ranges::find_if(playOnButtonsOrigin, [](const Weak<Node>& button) { return button->IsActive(); });
    const size_t pair = size_t(seen - playOnButtonsOrigin.begin());
    const Weak<Node> hide = playOnButtonsOrigin.at(pair), show = playOnButtonsWithTicket.at(pair);
    const Q7NModule::Core::ScreenMultiLock lock;
    co_await ScaleTo(*hide, 0.9f, 0.1f).Ended();
    EffectHandler::CreateEffect("PlayButtonLevelUp", hide->Position());
    SimpleSound::Play("levelup");
    hide->SetActive(false);
    show->SetActive(true);
    // Begins at the size to which the old button has just shrunk, so the exchange shows no jump.
    show->SetScale(0.9f);
    co_await ScaleTo(*show, 1, 0.3f).SetEase(Ease(EaseKind::OutBack, 10)).Ended();
    co_await Frame.Delay(0.4, WhileInUse());
    RefreshPlayButton();
}
