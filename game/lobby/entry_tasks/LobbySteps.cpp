#include "game/app/SwitchSceneManager.h"
#include "game/data/SimpleSound.h"
#include "game/levels/BgmNameHelper.h"
#include "game/levels/LevelEpisodeData.h"
#include "game/levels/PlayerInfo.h"
#include "game/lobby/entry_tasks/EntryStep.h"
#include "game/lobby/entry_tasks/IconGainAnimations.h"
#include "game/lobby/episodes/LevelEpisodeView.h"
#include "game/lobby/LevelPage.h"
#include "game/lobby/side_bar/SideBarController.h"
#include "game/lobby/tabs/TabHome.h"
#include "game/rewards/GainAnimateHelper.h"
#include "game/ui/PopupUtility.h"

using namespace Engine;

// ---- waits

static const EntryStep waitsForThePage(EntryStep::WaitForPreLoading,
                                       []() -> Task<> { co_await Frame.Until([] { return !SwitchSceneManager::OnLoadingBeforeWait; }); });

static const EntryStep waitsForTheLoadingScreen(EntryStep::WaitForLoading, []() -> Task<>
{
    co_await Frame.Until([] { return !SwitchSceneManager::OnLoading; }, LevelPage::WhileEntered());
    SimpleSound::PlayBGM(BgmNameHelper::GetMainBgm());
});

static const EntryStep waitsForNoPopup(EntryStep::WaitForNoPopup, PopupUtility::WaitForPopupsToCloseAsync);

static const EntryStep waitsForTheBanners(EntryStep::CheckZurIvoreGain, [] { return LevelPageEnterTask::TabHome->TaskQueueOnEnterTab(); });

// ---- what the player has earned

static const EntryStep fliesPendingGains(EntryStep::AnimateChallengeAndIap, []() -> Task<>
{
    const Cancellation::Token entered = LevelPage::WhileEntered();
    co_await GainAnimateHelper::GainRewardsIfCan(GainWhere::ChallengeLevel);
    entered.ThrowIfCancelled();
    co_await GainAnimateHelper::GainRewardsIfCan(GainWhere::Store);
});

static const EntryStep showsTheLevelsReward(EntryStep::AnimateGainLevelReward, []() -> Task<>
{
    if (co_await LevelPageEnterTask::LevelEpisodeView->AnimateGainEpisodeReward()) LevelPageEnterTask::AddShowReadyPopup();
});

static const EntryStep paysWhatIsOwed(EntryStep::PayUnpaidEpisodeRewards,
                                      [] { return LevelPageEnterTask::LevelEpisodeView->PayUnpaidRewards(); });

static const EntryStep showsIconGains(EntryStep::ShowIconGainAnim, []() -> Task<EntryStep::Result>
{ co_return co_await IconGainAnimations::Run() ? EntryStep::Result::Success : EntryStep::Result::Error; });

Task<> LevelPageEnterTask::AnimateLevelSceneUI() { co_await LevelEpisodeView->AnimateEpisodeUI(); }

static const EntryStep animatesTheMap(EntryStep::AnimateLevelSceneUI, LevelPageEnterTask::AnimateLevelSceneUI);

// ---- the end of an entry

static const EntryStep showsUpdateNotices(EntryStep::PopupForUpdater,
                                          [] { return EntryStep::UpdateNotices.RunAsync(LevelPage::WhileEntered()); });

static const EntryStep tellsTheSideBar(EntryStep::AfterFirstEnterTask, []() -> Task<>
{
    SideBarController::Controller->OnDidEnterTask();
    co_return;
});

static const EntryStep opensTheNextLevel(EntryStep::ShowReadyPopup, []() -> Task<>
{
    if (Custom::PlayerInfo::IsClearedMaxLevel()) co_return;
    LevelPageEnterTask::RemoveTask(LevelPageEnterTask::TaskType::MarshmallowCup);
    co_await Frame.Delay(0.2, LevelPage::WhileEntered());
    LevelPage::ShowReadyPopup(LevelEpisodeData::NextLevelIndex());
});
