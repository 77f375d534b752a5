/*
 * Ties the bundles to the entry into the lobby by means of static objects, which put a callback
 * before the setup and two steps into the phases of the entry. Both steps first ask Invitations
 * whether nobody else is there, and open nothing otherwise. The weekend check has no such object
 * here and would have to be called by other code.
 */
#include "game/economy/shop/bundles/BundleEntrySteps.h"

#include "game/analytics/LogHelper.h"
#include "game/economy/shop/bundles/BoosterBundles.h"
#include "game/economy/shop/bundles/BundleHelper.h"
#include "game/economy/shop/bundles/CalendarBundles.h"
#include "game/levels/LevelEpisodeData.h"
#include "game/levels/LevelKind.h"
#include "game/levels/PlayerInfo.h"
#include "game/lobby/entry_tasks/Invitations.h"
#include "game/lobby/Lobby.h"

static const ListEntry beginsTheLuckyDay(Lobby::BeforeSetup, 0, BundleHelper::OnBeforeEnterLevelPage);
static const EntryStep offersABundle("BundlePopup", {.FromLevel = EntryPhase::Offers + 10}, BundleEntrySteps::CheckBundlePopup);
static const EntryStep offersTheLimitedBundle("LimitedBundle", {.FromLevel = EntryPhase::Invitations + 40},
                                              BundleEntrySteps::CheckLimitedBundle);

Task<> BundleEntrySteps::CheckBundlePopup()
{
    if (Invitations::IsNobodyElseThere()) co_await BundleHelper::OnEnterLevelPage();
}

Task<EntryStep::Result> BundleEntrySteps::CheckLimitedBundle()
{
    const auto controller = BundleHelper::GetController<LimitedBundleController>();
    if (!controller)
    {
        LogHelper::SendAssertLog("CheckLimitedBundle", "limitedBundleController is null!");
        co_return EntryStep::Result::Error;
    }
    // Success is returned whether or not a popup has opened, since its answer is dropped. Error is
    // kept for a missing controller.
    if (Invitations::IsNobodyElseThere()) co_await controller->TryShowPopupOnLevelPage();
    co_return EntryStep::Result::Success;
}

Task<> BundleEntrySteps::CheckWeekendBundle()
{
    const std::optional<LevelPageParameters> from = LevelPageEnterTask::Param;
    const int cleared = Custom::PlayerInfo::HighestClearedLevelIndex();
    // The level just left must be the highest cleared one and also the one that gave the last
    // episode reward. Coming from level 20 with 20 cleared and rewarded passes, while a replay of
    // level 15 fails because 15 is not 20.
    const bool hasEndedAnEpisode = from && cleared >= 1 && from->previousLevelIndex == cleared &&
                                   Custom::LevelKind::Of(from->lastPlayMode).isOfTheMap &&
                                   LevelEpisodeData::LastGainedRewardLevel() == cleared;
    if (hasEndedAnEpisode) co_await BundleHelper::GetController<WeekendBundleController>()->ShowPopupIfNeedOnEpisodeClear();
}
