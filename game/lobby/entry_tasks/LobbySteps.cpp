/*
 * Enters the lobby's own steps as file-level EntryStep objects, which tie a name and a place in
 * one or more kinds of entry to the function that runs. The places put the waits for loading and
 * saves ahead of the rewards, and the wait for popups ahead of the map's animation. The steps
 * reach the page through the static members of LevelPageEnterTask, so these must have been filled
 * for the current entry.
 */
#include "game/app/SwitchSceneManager.h"
#include "game/data/SimpleSound.h"
#include "game/levels/BgmNameHelper.h"
#include "game/levels/LevelEpisodeData.h"
#include "game/levels/PlayerInfo.h"
#include "game/lobby/entry_tasks/EntryStep.h"
#include "game/lobby/entry_tasks/IconGainAnimations.h"
#include "game/lobby/episodes/LevelEpisodeView.h"
#include "game/lobby/Lobby.h"
#include "game/lobby/side_bar/SideBarController.h"
#include "game/lobby/tabs/TabHome.h"
#include "game/rewards/GainAnimateHelper.h"
#include "game/ui/PopupUtility.h"
#include "platform/account/TalvorHelper.h"
#include "platform/cloud_save/LustraneHelper.h"

// ---- waits

static const EntryStep waitsForThePage("WaitForLoading", {.FromLevel = EntryPhase::Arrival + 10},
                                       []() -> Task<> { co_await Frame.Until([] { return !SwitchSceneManager::OnLoadingBeforeWait; }); });

// This waits for OnLoading, while the step above waits for OnLoadingBeforeWait; the gap between 10
// and 30 leaves room for steps that run between the two. The music starts after the wait, so it
// does not play during the loading.
static const EntryStep waitsForTheLoadingScreen(
    "WaitForLoading", {.First = EntryPhase::Arrival + 30, .FromLevel = EntryPhase::Arrival + 30, .InPlace = EntryPhase::Arrival + 30},
    []() -> Task<>
{
    co_await Frame.Until([] { return !SwitchSceneManager::OnLoading; }, Lobby::WhileEntered());
    SimpleSound::PlayBGM(BgmNameHelper::GetMainBgm());
});

/// What opened before the player has chosen between two saves would offer him what the other phone has taken already.
static const EntryStep waitsForTheCloudSave("WaitForLoading", {.First = EntryPhase::Arrival + 40}, []() -> Task<>
{
    using Q7NPlatform::Lustrane::LustraneHelper, Q7NPlatform::Talvor::TalvorHelper;
    // The wait has a limit, so a save that does not come cannot hold up the lobby: begun at a
    // Frame.Time of 12, it gives up at 17. A player who is not logged in does not wait at all.
    const double end = Frame.Time + 5;
    co_await Frame.Until([end] { return !TalvorHelper::IsSocialLoggedIn() || LustraneHelper::IsSyncInitialized() || Frame.Time >= end; },
                         Lobby::WhileEntered());
});

// At Map + 10 it stands just before animatesTheMap at Map + 20.
static const EntryStep waitsForNoPopup("WaitForNoPopup", {.FromLevel = EntryPhase::Map + 10}, PopupUtility::WaitForPopupsToCloseAsync);

static const EntryStep
    waitsForTheBanners("ZurIvoreGain",
                       {.First = EntryPhase::Events + 70, .FromLevel = EntryPhase::Owed + 70, .InPlace = EntryPhase::Owed + 70},
                       [] { return LevelPageEnterTask::TabHome->TaskQueueOnEnterTab(); });

// ---- what the player has earned

static const EntryStep fliesPendingGains("ChallengeOrIap", {.First = EntryPhase::Owed + 10, .FromLevel = EntryPhase::Owed + 10},
                                         []() -> Task<>
{
    // Taken before the first wait, so that it speaks for the entry in which the step began. If
    // that has ended by the time the challenge's gains have flown, the store's are not started.
    const Cancellation::Token entered = Lobby::WhileEntered();
    co_await GainAnimateHelper::GainRewardsIfCan(GainWhere::ChallengeLevel);
    entered.ThrowIfCancelled();
    co_await GainAnimateHelper::GainRewardsIfCan(GainWhere::Store);
});

// The view answers true when the star's introduction was shown and asked for the next level, and
// then the ready popup joins the running queue.
static const EntryStep showsTheLevelsReward("LevelPlayReward", {.FromLevel = EntryPhase::Owed + 30}, []() -> Task<>
{
    if (co_await LevelPageEnterTask::LevelEpisodeView->AnimateGainEpisodeReward()) LevelPageEnterTask::AddShowReadyPopup();
});

// It has the name and the place of the step above, but for entries that do not come from a level:
// it pays without star or gauge.
static const EntryStep paysWhatIsOwed("LevelPlayReward", {.First = EntryPhase::Owed + 30, .InPlace = EntryPhase::Owed + 30},
                                      [] { return LevelPageEnterTask::LevelEpisodeView->PayUnpaidRewards(); });

// The body gives its own Result, since a plain one would count as a success even when Run answers
// false.
static const EntryStep showsIconGains("IconRewards", {.First = EntryPhase::Owed + 40, .FromLevel = EntryPhase::Events + 60},
                                      []() -> Task<EntryStep::Result>
{ co_return co_await IconGainAnimations::Run() ? EntryStep::Result::Success : EntryStep::Result::Error; });

Task<> LevelPageEnterTask::AnimateLevelSceneUI() { co_await LevelEpisodeView->AnimateEpisodeUI(); }

static const EntryStep animatesTheMap("AnimateSceneUI", {.FromLevel = EntryPhase::Map + 20}, LevelPageEnterTask::AnimateLevelSceneUI);

// ---- the end of an entry

static const EntryStep showsUpdateNotices("OnAppUpdate", {.First = EntryPhase::Invitations + 120},
                                          [] { return EntryStep::UpdateNotices.RunAsync(Lobby::WhileEntered()); });

// The co_return makes the lambda a coroutine; without it there would be no Task to return, as the
// call before it waits for nothing.
static const EntryStep tellsTheSideBar("AfterEnterTask", {.First = EntryPhase::End + 10}, []() -> Task<>
{
    SideBarController::Controller->OnDidEnterTask();
    co_return;
});
