/*
 * Builds the queue of steps for three kinds of entry into the lobby: back from a level, a first
 * entry, and a redraw in place. Each setter goes through BeginList, which notes the view, the tab
 * and the parameters in the class's static members, and then hands Append its rows in the order in
 * which they are to run. Append drops rows that are not due or that no feature stands behind, and
 * TaskOf turns the others into tasks. The static members have to be set before the queue runs,
 * since steps read them when their turn comes.
 */
#include "game/data/Define.h"
#include "game/levels/LevelEpisodeData.h"
#include "game/levels/PlayerInfo.h"
#include "game/levels/SeasonThemeHelper.h"
#include "game/lobby/entry_tasks/EntryStep.h"
#include "game/lobby/episodes/LevelEpisodeView.h"
#include "game/lobby/tabs/TabHome.h"

using namespace Engine;

namespace
{

using TaskType = LevelPageEnterTask::TaskType;

// A row of a list: the type under which its task is queued, and the step which that task calls.
// Rows may share a type, as the two waits for loading do in the list for the way back from a
// level.
struct ListedStep
{
    TaskType type;
    EntryStep::Name step;
    // Settled while the list is built and not when the step's turn comes, so a change between the
    // two goes unnoticed.
    bool isDue = true;
};

Ref<LevelPageEnterTask> TaskOf(const ListedStep& listed)
{
    using Result = EntryStep::Result;
    // The task keeps the step's name and looks up who answers to it when it runs. If nobody does,
    // value_or supplies a finished task with None, so the queue gets a Result either way.
    return New<LevelPageEnterTask>(listed.type,
                                   [step = listed.step] { return EntryStep::All.Call(step).value_or(Task<Result>::Done(Result::None)); });
}

/// A step that no feature has entered is left out.
void Append(std::initializer_list<ListedStep> steps)
{
    for (const ListedStep& listed : steps)
        if (listed.isDue && EntryStep::All.Has(listed.step)) LevelPageEnterTask::CurrentTasks->push_back(TaskOf(listed));
}

}

/// False when the list is to stay empty.
bool LevelPageEnterTask::BeginList(std::optional<LevelPageParameters> param, Ptr<::LevelEpisodeView> view, Ptr<::TabHome> home)
{
    // These three are set before SkipAutoPopup is asked, so they belong to the new entry even if
    // its list stays empty.
    Param = param;
    LevelEpisodeView = view;
    TabHome = home;
    // A new queue instead of a cleared one: whoever still holds the old Ref keeps the old steps
    // and does not see the new ones.
    CurrentTasks = New<Queue>();
    return !Define::SkipAutoPopup();
}

void LevelPageEnterTask::SetEnterTasksFromPlayScene(const LevelPageParameters& param, Ptr<::LevelEpisodeView> view, Ptr<::TabHome> home)
{
    if (!BeginList(param, view, home)) return;
    // While a change of season is pending the old season's background goes up first. EpisodeBgView
    // plays the change itself once the entry has ended.
    if (SeasonThemeHelper::ThemeChange) Guard([&] { view->SetPrevTheme(); });
    // The test is on the level, not on a count of visits. With goToNextLevel set and 4 as the
    // highest cleared level the ready popup is listed; at 5 it is not, and a step has to ask for
    // it through AddShowReadyPopup.
    const bool isFirstVisit = param.goToNextLevel && Custom::PlayerInfo::HighestClearedLevelIndex() == 4;
    // The order carries meaning: rewards come first, then WaitForNoPopup, and then the map is
    // animated, so that it does not move behind an open popup.
    Append({
        {TaskType::WaitForLoading, EntryStep::WaitForPreLoading},
        {TaskType::GetNotifiedHeart, EntryStep::CheckGetNotifiedHeartPopup},
        {TaskType::WaitForLoading, EntryStep::WaitForLoading},
        {TaskType::ChallengeOrIap, EntryStep::AnimateChallengeAndIap},
        {TaskType::KasbrinReward, EntryStep::ShowKasbrin},
        {TaskType::LevelPlayReward, EntryStep::AnimateGainLevelReward},
        {TaskType::DailyReward, EntryStep::CheckDailyReward},
        {TaskType::DailySpin, EntryStep::CheckDailySpin},
        {TaskType::ZurIvoreGain, EntryStep::CheckZurIvoreGain},
        {TaskType::SeasonPass, EntryStep::CheckSeasonPassEnd},
        {TaskType::ZurIvoreStartOrEnd, EntryStep::CheckZurIvoreStartOrEnd},
        {TaskType::BalloonRace, EntryStep::CheckBalloonRacePopup},
        {TaskType::DailyDiceQuestEnd, EntryStep::CheckDailyDiceQuestEnd},
        {TaskType::IconRewards, EntryStep::ShowIconGainAnim},
        {TaskType::HeroRush, EntryStep::CheckHeroRushPopup},
        {TaskType::HeroRushEnd, EntryStep::CheckHeroRushPopupEndProcess},
        {TaskType::UltimateSundaeStart, EntryStep::CheckUltimateSundaeStart},
        {TaskType::BundlePopup, EntryStep::CheckBundlePopup},
        {TaskType::LevelWinStreak, EntryStep::CheckWinStreak},
        {TaskType::RatePopup, EntryStep::CheckRatePopup},
        {TaskType::WaitForNoPopup, EntryStep::WaitForNoPopup},
        {TaskType::AnimateSceneUI, EntryStep::AnimateLevelSceneUI},
        {TaskType::Community, EntryStep::CheckCommunity},
        {TaskType::AnniversaryEvent, EntryStep::CheckAnniversaryEvent},
        {TaskType::LimitedBundle, EntryStep::CheckLimitedBundle},
        {TaskType::VizudAzere, EntryStep::CheckVizudAzere},
        {TaskType::SurveyPopup, EntryStep::CheckSurveyPopup},
        {TaskType::SceneTutorials, EntryStep::CheckSceneTutorials},
        {TaskType::DailyEventStart, EntryStep::CheckDailyEventTutorial},
        {TaskType::DailyDiceQuestTutorial, EntryStep::CheckDailyDiceQuestTutorial},
        {TaskType::TeamCandyJar, EntryStep::CheckTeamCandyJarPopup},
        {TaskType::GetNotifiedRecommend, EntryStep::CheckGetNotifiedRecommendPopup},
        {TaskType::Match3DEvent, EntryStep::CheckMatch3D},
        {TaskType::ShowReadyPopup, EntryStep::ShowReadyPopup, isFirstVisit},
        {TaskType::MarshmallowCup, EntryStep::CheckMarshmallowCup},
    });
}

// There are no parameters here, so Param is empty while these steps run. Rewards still owed from
// earlier are paid near the start, and their row is left out when nothing is unpaid.
void LevelPageEnterTask::SetFirstEnterTasks(Ptr<::LevelEpisodeView> view, Ptr<::TabHome> home)
{
    if (!BeginList(std::nullopt, view, home)) return;
    Append({
        {TaskType::WaitForLoading, EntryStep::WaitForLoading},
        {TaskType::ChallengeOrIap, EntryStep::AnimateChallengeAndIap},
        {TaskType::KasbrinReward, EntryStep::ShowKasbrin},
        {TaskType::LevelPlayReward, EntryStep::PayUnpaidEpisodeRewards, LevelEpisodeData::IsAnythingUnpaid()},
        {TaskType::IconRewards, EntryStep::ShowIconGainAnim},
        {TaskType::DailyDiceQuestRemainingDice, EntryStep::CheckDailyDiceQuestRemainedDice},
        {TaskType::WelcomeBack, EntryStep::CheckWelcomeBackPopup},
        {TaskType::AnniversaryEvent, EntryStep::CheckAnniversaryEventEnd},
        {TaskType::UltimateSundaeEnd, EntryStep::CheckUltimateSundaeEndProcess},
        {TaskType::HeroRushEnd, EntryStep::CheckHeroRushPopupEndProcess},
        {TaskType::BalloonRace, EntryStep::CheckBalloonRacePopup},
        {TaskType::TeamCandyJarEnd, EntryStep::CheckTeamCandyJarFinish},
        {TaskType::ZurIvoreGain, EntryStep::CheckZurIvoreGain},
        {TaskType::ZurIvoreStartOrEnd, EntryStep::CheckZurIvoreStartOrEnd},
        {TaskType::DailyDiceQuestEnd, EntryStep::CheckDailyDiceQuestEnd},
        {TaskType::SeasonPass, EntryStep::CheckSeasonPassEnd},
        {TaskType::DailyReward, EntryStep::CheckDailyReward},
        {TaskType::VizudAzere, EntryStep::CheckVizudAzere},
        {TaskType::SurveyPopup, EntryStep::CheckSurveyPopup},
        {TaskType::DailyDiceQuestTutorial, EntryStep::CheckDailyDiceQuestTutorial},
        {TaskType::OnAppUpdate, EntryStep::PopupForUpdater},
        {TaskType::MarshmallowCup, EntryStep::CheckMarshmallowCup},
        {TaskType::AfterEnterTask, EntryStep::AfterFirstEnterTask},
        {TaskType::Match3DEvent, EntryStep::CheckMatch3D},
    });
}

// The shortest list: it pays what is owed and brings the banners up to date, without the
// invitations of the other two.
void LevelPageEnterTask::SetJustRedrawTasks(Ptr<::LevelEpisodeView> view, Ptr<::TabHome> home)
{
    if (!BeginList(std::nullopt, view, home)) return;
    Append({
        {TaskType::WaitForLoading, EntryStep::WaitForLoading},
        {TaskType::LevelPlayReward, EntryStep::PayUnpaidEpisodeRewards, LevelEpisodeData::IsAnythingUnpaid()},
        {TaskType::ZurIvoreGain, EntryStep::CheckZurIvoreGain},
        {TaskType::ZurIvoreStartOrEnd, EntryStep::CheckZurIvoreStartOrEnd},
    });
}

void LevelPageEnterTask::AddShowReadyPopup()
{
    // MarshmallowCup closes the list that is built after a level, so the popup comes behind it;
    // where that type is not queued, the true puts the popup last. This way round Append there is
    // no check that a feature has entered the step, and without one the task ends with None.
    AddTaskAfter(TaskType::MarshmallowCup, TaskOf({TaskType::ShowReadyPopup, EntryStep::ShowReadyPopup}), true);
}
