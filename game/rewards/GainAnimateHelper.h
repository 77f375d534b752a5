#pragma once

#include "game/data/RewardInfo.h"
#include "game/rewards/GainTargets.h"

/// Whose gains they are. Only a key in memory.
enum class GainWhere {
    Common,
    Store,
    BonusCoin,
    EpisodeClear,
    Kasbrin,
    DailyEvent,
    SeasonEvent, // any of those with seasons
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
DESCRIBE_ENUM(GainWhere, Common, Store, BonusCoin, EpisodeClear, Kasbrin, DailyEvent, SeasonEvent, ChallengeLevel, Survey, WelcomeBack,
              WinStreak, MilestoneReward, MarshmallowCup, UpdateGuide, Apologize, TeamCandyJar, Community, Match3D, DailyReward,
              DailyDiceQuest)

enum class GainPopupFlag {
    None = 0,
    CoinWithRibbon = 1, // the coins show their amount on a ribbon
    HasCurtain = 2 // the screen darkens for a moment
};
constexpr GainPopupFlag operator|(GainPopupFlag a, GainPopupFlag b) { return GainPopupFlag(int(a) | int(b)); }
constexpr bool HasFlag(GainPopupFlag flags, GainPopupFlag flag) { return (int(flags) & int(flag)) != 0; }

struct GainDestinations
{
    Engine::Weak<IGainAnimatable> coin, heart, item;

    static GainDestinations OnScreen(); // of each kind the one that was enabled last
    Engine::Weak<IGainAnimatable> Of(const RewardInfo& reward) const { return reward.IsCoin() ? coin : reward.IsHeart() ? heart : item; }
};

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

    // ---- shown by GainItemAnimatePopup; each ends when that has closed, and drops what is then still pending of the origin

    /// All that is pending of the origin, if anything is.
    static Engine::Task<> GainRewardsIfCan(GainWhere where);
    static Engine::Task<> ShowWithoutGain(RewardInfos rewards, GainWhere gainWhere = GainWhere::Common,
                                          GainPopupFlag popupFlag = GainPopupFlag::None,
                                          GainDestinations destinations = GainDestinations::OnScreen());
    /// Above another popup: coins and hearts fly to bars of its own.
    static Engine::Task<> ShowWithoutGainOverlayPopup(RewardInfos rewards, GainWhere gainWhere = GainWhere::Common,
                                                      GainPopupFlag popupFlag = GainPopupFlag::HasCurtain);

    // ---- flights, for a screen that has drawn the rewards itself

    /// The node that shows the reward flies to its destination, and releases it there.
    static Engine::Task<> FlyReward(const RewardInfo& reward, Engine::Node& mold, GainWhere where,
                                    const GainDestinations& destinations = GainDestinations::OnScreen());
    /// The node flies to the target, or without one to the world's origin, and shrinks away.
    static Engine::Task<> AnimateGainItem(Engine::Weak<IGainAnimatable> animatable, Engine::Node& mold,
                                          std::function<void()> onArrived = {});
    /// The mold shrinks into as many as ten coins, which share the amount; each tells its share when it lands.
    static Engine::Task<> AnimateGainCoin(Engine::Weak<IGainAnimatable> coinHandler, int gainCount,
                                          std::function<void(int)> onArriveEach = {}, Engine::Weak<Engine::Node> mold = {},
                                          std::function<void()> onArriveFirst = {}, std::function<void()> callbackAfter = {});

private:
    [[clang::no_destroy]] static inline std::map<GainWhere, RewardInfos> cachedRewardInfo;
};
