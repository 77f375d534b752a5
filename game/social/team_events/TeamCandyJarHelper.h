#pragma once

#include "game/social/team_events/TeamCandyJarManager.h"

namespace Custom
{

/// The candy jars of the player's team, as the rest of the game meets them: each cleared level brings candies, and the lobby shows what is
/// due.
struct TeamCandyJarHelper
{
    static constexpr int UnlockLevel = 25; // so many must be cleared
    static constexpr int StartRewardMinutes = 60; // of unlimited lives, for joining

    static TeamCandyJarManager& Manager();

    // ---- how he stands

    static bool IsRunning();
    static bool IsAvailableLevel();
    static bool IsStartedEvent() { return !TeamCandyJarManager::LastStartedEventId().empty(); }
    static bool CanJoin();
    static bool NowPlaying();
    static Engine::DateTime EndTime() { return Manager().State().ChestEndTime; }
    static Engine::TimeSpan RemainTime();
    static Engine::TimeSpan ShownTime()
    {
        return IsCompleteEvent() || IsNeedEndEvent() ? Engine::TimeSpan() : RemainTime();
    } // none once he has all
    static bool IsCompleteEvent() { return Manager().Progress().DidAchieveAllTheGoals(); }
    static bool IsTimeOver() { return Manager().State().HasData() && RemainTime() < Engine::TimeSpan(); }
    static bool HasNotTakenReward() { return Manager().HasNotTakenReward(); }
    static bool IsNeedEndEvent(); // he is to take what is his, and leave
    static bool EndsByItself(); // he has neither joined nor brought anything, and its time is over

    static bool CanShowIcon() { return IsAvailableLevel() && (CanJoin() || NowPlaying() || IsNeedEndEvent()); }
    static bool CanShowLock() { return !IsAvailableLevel() && IsRunning(); }
    static bool CanShowEventWidget() { return CanShowIcon() || CanShowLock(); }

    // ---- what happens

    static int CandiesFor(int clearedLevelIndex); // by the level's difficulty
    static Engine::Task<> AddCandy(int clearedLevelIndex);
    static Engine::Task<> AddCandyByCheat(int candyCount);
    static Engine::Task<> RefreshEventInfo();
    static bool StartTeamCandyJar(bool withStartReward); // he joins; false when the reward for it cannot be given

    static bool IsNeedIconAnim() { return Manager().AddedCandyCount() > 0; }
    static Engine::Task<> ShowAddCandyToIcon();
    static Engine::Task<> ShowPopupProcess(); // when he comes from a level
    static Engine::Task<> ShowEndPopupProcess(); // when the game begins
    static void OnClickIcon();
    static Engine::Task<TeamCandyJarManager::DBResult<>> CompleteEvent();

private:
    static Engine::Task<> ShowStartPopup(bool isShowStartButton);
};

}
