#pragma once

#include "engine/core/Event.h"
#include "game/economy/rewards/RewardInfo.h"

/// Whose gains they are. Only a key in memory.
enum class GainWhere {
    Common,
    Store,
    BonusCoin,
    EpisodeClear,
    Kasbrin,
    DailyEvent,
    ZurIvore,
    ChallengeLevel,
    Survey,
    WelcomeBack,
    WinStreak,
    MilestoneReward,
    MarshmallowCup,
    UpdateGuide,
    Apologize,
    TeamCandyJar,
    Community,
    Match3D,
    DailyReward,
    DailyDiceQuest
};
DESCRIBE_ENUM(GainWhere, Common, Store, BonusCoin, EpisodeClear, Kasbrin, DailyEvent, ZurIvore, ChallengeLevel, Survey, WelcomeBack,
              WinStreak, MilestoneReward, MarshmallowCup, UpdateGuide, Apologize, TeamCandyJar, Community, Match3D, DailyReward,
              DailyDiceQuest)

/// Rewards that are booked but have not been seen to arrive. Every bar shows what the player owns less what is pending here.
/// Nothing of it is stored: a kill costs only the animation.
class GainAnimateHelper
{
public:
    static bool CanAnimate(std::string_view itemId) { return !ItemKind::Of(itemId).sprite.empty(); }
    static bool NeedAnimate(GainWhere where);
    static int GetTotalCachedItemCount(std::string_view itemId);

    static void CacheNeedAnimateReward(const RewardInfo& reward, GainWhere where);
    static void CacheNeedAnimateRewards(const RewardInfos& rewards, GainWhere where);
    static void ReduceCachedReward(std::string_view itemId, int reduceCount, GainWhere where);
    static void ReduceCachedReward(const RewardInfo& reward, GainWhere where) { ReduceCachedReward(reward.itemId, reward.count, where); }
    static void ClearCachedRewardInfos(GainWhere where);
    static void ClearAllCachedRewardInfos();

private:
    [[clang::no_destroy]] static inline std::map<GainWhere, RewardInfos> cachedRewardInfo;
};
