#pragma once

#include "game/data/EventStanding.h"
#include "game/data/RewardInfo.h"
#include "game/rewards/GainAnimateHelper.h"
#include "match3/model/Entity.h"

/// What a streak puts onto the next board.
struct WinStreakRewardData
{
    std::vector<Ref<Gildrake::Entity>> boosterEntities; // in the order in which they are placed
    int moveCount = 0;
};

/// New levels that the player has won one after another. The longer his streak, the more waits on the next board, and at round numbers
/// there is a gift. One loss ends it, unless he has a shield, which is used up instead.
class WinStreakHelper
{
public:
    static constexpr int UnlockLevel = EventStanding::WinStreakUnlockLevel, MaxTier = 3, OfferCountPerDay = 3;
    static constexpr std::string_view ShieldShopId = "protectstreak";
    static constexpr GainWhere Origin{"WinStreak"}; // of gifts that are still to be seen coming

    static bool IsAvailableLevel();
    static int CurrentWinStreak() { return IsAvailableLevel() ? EventStanding::WinStreak() : 0; }
    static int HighestWinStreak() { return EventStanding::HighestWinStreak(); }
    static bool IsSpecial(int streak) { return streak > 9; } // it wears the golden badge

    /// From 0, for none, to 3.
    static int ToRewardTier(int streak) { return streak >= 5 ? 3 : streak >= 3 ? 2 : streak >= 1 ? 1 : 0; }
    static int CurrentRewardTier() { return ToRewardTier(CurrentWinStreak()); }
    static WinStreakRewardData GetCurrentReward();
    static RewardInfos BonusRewardOf(int streak); // at 10, 20 and 50, and at each hundred; else nothing

    // ---- in the frame that decides a level
    static void OnClearHighestLevel();
    static bool AddWinStreak(); // only the count; false before it is open to the player
    static void GiveBonusReward(); // if this streak has one
    static void OnFailLevel();

    /// Comes before a loss: who has the best boosters to lose may buy a shield.
    static Task<> TryProtectOnFailLevel();
    static void AddShield();

    static void SetCurrentWinStreakForce(int value); // by a gift or a tester; it is shown without a fuss

    static inline DateTime LastEarnDate; // when the streak last grew, since the program started

    /// Whether it was open to the player when he was last about to begin a level.
    static inline bool RetroActive = false;
    static void UpdateRetroActiveIfCan() { RetroActive = IsAvailableLevel(); }

    // ---- what is seen of it
    static inline SavedValue<int> LastProgressOnBadge{"WIN_STREAK_LAST_SHOWN_PROGRESS_ON_BADGE", InCloud};
    static bool NeedShowUpdateBadge() { return LastProgressOnBadge() != CurrentWinStreak(); }
    static void SyncCachedData(); // the badge has shown it
    static bool CanShowBadge();
    static bool NeedShowWarning(); // whoever gives up this level loses his streak, or a shield
    static bool CanShowPopup();

    /// Once, when it becomes open to the player. True when he wants to play.
    static Task<bool> ShowPopupForceIfCan();

    /// Shields that he has now, and all that he has ever bought.
    static inline SavedValue<int> WinStreakProtectCount{"WIN_STREAK_PROTECT_COUNT", InCloud, 0, Within<0, INT_MAX - 1>};
    static inline SavedValue<int> WinStreakProtectedSuccessCount{"WIN_STREAK_PROTECT_SUCCESS_COUNT", InCloud, 0, Within<0, INT_MAX - 1>};
    static inline SavedValue<bool> IsShieldOrdered{"WIN_STREAK_SHIELD_IS_ORDERED", OnPhone}; // at this loss, and not there yet

private:
    static void Set(int streak);
    static void SendLog(bool isClear);
};
