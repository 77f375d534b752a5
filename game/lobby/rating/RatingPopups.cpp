/*
 * Asks the player, as a step of entering, whether he has fun, and leads him by his answer to the
 * store's rating or to the help desk. One coroutine awaits the question and then the popup that
 * follows from it.
 */
#include "game/lobby/rating/RatingPopups.h"

#include "game/levels/RateHandler.h"
#include "game/lobby/entry_tasks/EntryStep.h"
#include "game/lobby/entry_tasks/Invitations.h"
#include "game/lobby/settings/AccountHelper.h"

REGISTER(HavingFunPopup)
REGISTER(RateUsPopup)
REGISTER(SendUsFeedbackPopup)

static const ListEntry comesAlone(Invitations::Alone, Invitations::Cause::Question,
                                  [] { return RateHandler::CanShowRatePopup() ? "RatePopup" : nullptr; });
static const EntryStep asksForARating("RatePopup", {.FromLevel = EntryPhase::Offers + 30}, []() -> Task<>
{
    if (!LevelPageEnterTask::Param || !RateHandler::CanShowRatePopup()) co_return;
    // Three outcomes: yes, no, or an empty optional when he only closes the popup, which ends the
    // step.
    const std::optional<bool> isClickYes = co_await PopupUtility::ShowAsync<HavingFunPopup>();
    if (!isClickYes) co_return;
    if (*isClickYes) co_await PopupUtility::ShowAsync<RateUsPopup>();
    else co_await PopupUtility::ShowAsync<SendUsFeedbackPopup>();
});

// Done on opening and not on an answer, so it happens even if he closes the popup without one.
void HavingFunPopup::OnWillEnter() { RateHandler::SetShowRate(); }

void HavingFunPopup::Answer(bool isClickYes) { Close(isClickYes); }

void RateUsPopup::OnClickYes()
{
    AccountHelper::ShowStoreRating();
    RateHandler::SetDidRate(true);
    Close();
}

void SendUsFeedbackPopup::OnClickYes()
{
    AccountHelper::ShowHelpshift();
    Close();
}
