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
    static DateTime EndTime() { return Manager().State().ChestEndTime; }
    static TimeSpan RemainTime();
    static TimeSpan ShownTime() { return IsCompleteEvent() || IsNeedEndEvent() ? TimeSpan() : RemainTime(); } // none once he has all
    static bool IsCompleteEvent() { return Manager().Progress().DidAchieveAllTheGoals(); }
    static bool IsTimeOver() { return Manager().State().HasData() && RemainTime() < TimeSpan(); }
    static bool HasNotTakenReward() { return Manager().HasNotTakenReward(); }
    static bool IsNeedEndEvent(); // he is to take what is his, and leave
    static bool EndsByItself(); // he has neither joined nor brought anything, and its time is over

    static bool CanShowIcon() { return IsAvailableLevel() && (CanJoin() || NowPlaying() || IsNeedEndEvent()); }
    static bool CanShowLock() { return !IsAvailableLevel() && IsRunning(); }
    static bool CanShowEventWidget() { return CanShowIcon() || CanShowLock(); }

    // ---- what happens

    static int CandiesFor(int clearedLevelIndex); // by the level's difficulty
    static Task<> AddCandy(int clearedLevelIndex);
    static Task<> AddCandyByCheat(int candyCount);
    static Task<> RefreshEventInfo();
    static bool StartTeamCandyJar(bool withStartReward); // he joins; false when the reward for it cannot be given

    static bool IsNeedIconAnim() { return Manager().AddedCandyCount() > 0; }
    static Task<> ShowAddCandyToIcon();
    static Task<> ShowPopupProcess(); // when he comes from a level
    static Task<> ShowEndPopupProcess(); // when the game begins
    static void OnClickIcon();
    static Task<TeamCandyJarManager::DBResult<>> CompleteEvent();

private:
    static Task<> ShowStartPopup(bool isShowStartButton);
};

}
