#pragma once

#include "engine/core/OrderedList.h"
#include "game/lobby/entry_tasks/LevelPageEnterTask.h"

/// Something that the lobby shows by itself when it is entered. A feature enters each of its steps once, in its own .cpp:
///     static const EntryStep offersReward(EntryStep::CheckDailyReward, DailyRewardMediator::ShowIfDue);
/// LevelPageEnterTaskLists.cpp says after which entries a step runs, and when. The body gives any Task; only a Result is looked at.
/// A body that shows several things asks LevelPage::WhileEntered() between them.
class EntryStep
{
public:
    enum Name {
        WaitForPreLoading,
        WaitForLoading,
        WaitForNoPopup,
        AnimateChallengeAndIap,
        AnimateGainLevelReward,
        PayUnpaidEpisodeRewards,
        AnimateLevelSceneUI,
        ShowIconGainAnim,
        CheckRatePopup,
        PopupForUpdater,
        AfterFirstEnterTask,
        ShowReadyPopup,

        CheckGetNotifiedHeartPopup,
        CheckGetNotifiedRecommendPopup,
        ShowKasbrin,
        CheckDailyReward,
        CheckDailySpin,
        CheckBundlePopup,
        CheckLimitedBundle,
        CheckWelcomeBackPopup,
        CheckSurveyPopup,
        CheckEntitySurvey,
        CheckCommunity,
        CheckSceneTutorials,

        CheckZurIvoreGain,
        CheckZurIvoreStartOrEnd,
        CheckSeasonPassEnd,
        CheckBalloonRacePopup,
        CheckDailyDiceQuestRemainedDice,
        CheckDailyDiceQuestEnd,
        CheckDailyDiceQuestTutorial,
        CheckHeroRushPopup,
        CheckHeroRushPopupEndProcess,
        CheckUltimateSundaeStart,
        CheckUltimateSundaeEndProcess,
        CheckWinStreak,
        CheckAnniversaryEvent,
        CheckAnniversaryEventEnd,
        CheckVizudAzere,
        CheckDailyEventTutorial,
        CheckTeamCandyJarPopup,
        CheckTeamCandyJarFinish,
        CheckMatch3D,
        CheckMarshmallowCup
    };
    using Result = LevelPageEnterTask::Result;
    using List = Engine::OrderedList<Engine::Task<Result>(), Name>;
    static inline List All;

    template <class Body>
    EntryStep(Name name, Body body, std::source_location where = std::source_location::current())
        : entry(All, name, LevelPageEnterTask::WithResult(std::move(body)), where)
    {}

    /// The notices after an update, which share the step PopupForUpdater. That of a new episode, when it was shown, awaits
    /// LevelPageEnterTask::AnimateLevelSceneUI().
    enum class Notice { BoosterGuide, TeamApology, StageUpdate, EpisodeUpdate, LeaderboardChange, ProfileTutorial };
    static inline Engine::OrderedList<Engine::Task<>(), Notice> UpdateNotices;

private:
    List::Entry entry;
};
