/*
 * Decides when a player with notifications off is asked to switch them on. Two entry steps run on
 * the way back from a level: one asks when no lives are left, the other after an opened chest.
 * Each checks its conditions, waits for the popup's answer and then remembers that it has asked.
 */
#include "game/notifications/GetNotifiedHelper.h"

#include "game/data/PlayerPrefsHelper.h"
#include "game/data/QualitySettingHandler.h"
#include "game/levels/PlayerInfo.h"
#include "game/lobby/entry_tasks/EntryStep.h"
#include "game/lobby/entry_tasks/Invitations.h"
#include "game/lobby/episodes/LevelEpisodeView.h"
#include "platform/lives/HeartSystemHelper.h"
#include "platform/notifications/PushHelper.h"

using Q7NModule::PushCenter::PushHelper;

REGISTER(GetNotifiedPopup)
REGISTER(GetNotifiedHeartPopup)
REGISTER(GetNotifiedRecommendPopup)

static const EntryStep asksWithoutLives("GetNotifiedHeart", {.FromLevel = EntryPhase::Arrival + 20},
                                        GetNotifiedHelper::ExposeHeartPopupIfCan);
static const EntryStep asksAfterAnEpisode("GetNotifiedRecommend", {.FromLevel = EntryPhase::Invitations + 130},
                                          GetNotifiedHelper::ExposeRecommendPopupIfCan);

static SavedValue<bool> hasAskedWithoutLives{"GetNotifiedHelper_HasEverShowHeartPopup", OnPhone};
static SavedValue<DateTime> askedWithoutLives{"GetNotifiedHelper_DateHeartPopupShown", OnPhone};
static SavedValue<bool> hasAskedAfterEpisode{"GetNotifiedHelper_HasEverShowRecommendPopup", OnPhone};

// The true is what the waiting Expose method tests before it switches notifications on.
void GetNotifiedPopup::OnClickSure() { Close(true); }

/// A weak device sends none, so nobody is promised any there.
bool GetNotifiedHelper::CanShow() { return !PushHelper::GetEnabled() && !Optimization::QualitySettingHandler::IsLowSpecAndroidDevice(); }

bool GetNotifiedHelper::CanShowHeartPopup()
{
    return CanShow() && !hasAskedWithoutLives() && !Q7NModule::HeartSystem::HeartSystemHelper::IsAnyHeart();
}

bool GetNotifiedHelper::CanShowRecommendPopup()
{
    // With level 60 cleared and a chest opened, it still waits until tomorrow if the popup about
    // lives was shown today.
    return CanShow() && !hasAskedAfterEpisode() && LevelEpisodeView::HasOpenedChest &&
           Custom::PlayerInfo::HighestClearedLevelIndex() >= RecommendFromLevel && !askedWithoutLives.IsToday();
}

Task<> GetNotifiedHelper::ExposeHeartPopupIfCan()
{
    if (!CanShowHeartPopup()) co_return;
    if (co_await PopupUtility::ShowAsync<GetNotifiedHeartPopup>()) PushHelper::SetEnabled(true);
    // Noted after the popup closes, whatever the answer. If the app ends while it is open, the
    // player is asked again.
    hasAskedWithoutLives = true;
    askedWithoutLives.SetToday();
}

Task<> GetNotifiedHelper::ExposeRecommendPopupIfCan()
{
    // The turn is taken last, so it is not used up when this popup may not show.
    if (!CanShowRecommendPopup() || !Invitations::TakeTurn()) co_return;
    if (co_await PopupUtility::ShowAsync<GetNotifiedRecommendPopup>()) PushHelper::SetEnabled(true);
    hasAskedAfterEpisode = true;
}

void GetNotifiedHelper::ResetAll()
{
    // Leaves the notification setting alone: while that is on, CanShow still keeps both popups
    // away.
    hasAskedWithoutLives = false;
    askedWithoutLives = {};
    hasAskedAfterEpisode = false;
    LevelEpisodeView::HasOpenedChest = false;
}
