#pragma once

#include "game/data/RewardInfo.h"
#include "game/rewards/GainTargets.h"

/// Whose gains they are: a key in memory. A feature makes its own:
///     static constexpr GainWhere ofTheApples{"Apples"};
struct GainWhere
{
    std::string_view Name;
    auto operator<=>(const GainWhere&) const = default;

    static const GainWhere Common, Store, BonusCoin, EpisodeClear, Kasbrin, ChallengeLevel, Survey, WelcomeBack, MilestoneReward,
        UpdateGuide, Community, Match3D, DailyReward;
};
inline constexpr GainWhere GainWhere::Common{"Common"};
inline constexpr GainWhere GainWhere::Store{"Store"};
inline constexpr GainWhere GainWhere::BonusCoin{"BonusCoin"};
inline constexpr GainWhere GainWhere::EpisodeClear{"EpisodeClear"};
inline constexpr GainWhere GainWhere::Kasbrin{"Kasbrin"};
inline constexpr GainWhere GainWhere::ChallengeLevel{"ChallengeLevel"};
inline constexpr GainWhere GainWhere::Survey{"Survey"};
inline constexpr GainWhere GainWhere::WelcomeBack{"WelcomeBack"};
inline constexpr GainWhere GainWhere::MilestoneReward{"MilestoneReward"};
inline constexpr GainWhere GainWhere::UpdateGuide{"UpdateGuide"};
inline constexpr GainWhere GainWhere::Community{"Community"};
inline constexpr GainWhere GainWhere::Match3D{"Match3D"};
inline constexpr GainWhere GainWhere::DailyReward{"DailyReward"};

enum class GainPopupFlag {
    None = 0,
    CoinWithRibbon = 1, // the coins show their amount on a ribbon
    HasCurtain = 2 // the screen darkens for a moment
};
constexpr GainPopupFlag operator|(GainPopupFlag a, GainPopupFlag b) { return GainPopupFlag(int(a) | int(b)); }
constexpr bool HasFlag(GainPopupFlag flags, GainPopupFlag flag) { return (int(flags) & int(flag)) != 0; }

struct GainDestinations
{
    Weak<IGainAnimatable> coin, heart, item;

    static GainDestinations OnScreen(); // of each kind the one that was enabled last
    Weak<IGainAnimatable> Of(const RewardInfo& reward) const { return reward.IsCoin() ? coin : reward.IsHeart() ? heart : item; }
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
    static Task<> GainRewardsIfCan(GainWhere where);
    static Task<> ShowWithoutGain(RewardInfos rewards, GainWhere gainWhere = GainWhere::Common,
                                  GainPopupFlag popupFlag = GainPopupFlag::None,
                                  GainDestinations destinations = GainDestinations::OnScreen());
    /// Above another popup, which hides where things land else: they fly to bars and a bag of its own.
    static Task<> ShowWithoutGainOverlayPopup(RewardInfos rewards, GainWhere gainWhere = GainWhere::Common,
                                              GainPopupFlag popupFlag = GainPopupFlag::HasCurtain);

    // ---- flights, for a screen that has drawn the rewards itself

    /// The node that shows the reward flies to its destination, and releases it there.
    static Task<> FlyReward(const RewardInfo& reward, Node& mold, GainWhere where,
                            const GainDestinations& destinations = GainDestinations::OnScreen());
    /// The node flies to the target, or without one to the world's origin, and shrinks away.
    static Task<> AnimateGainItem(Weak<IGainAnimatable> animatable, Node& mold, std::function<void()> onArrived = {});
    /// The mold shrinks into as many as ten coins, which share the amount; each tells its share when it lands. Fails without a target.
    static Task<> AnimateGainCoin(Weak<IGainAnimatable> coinHandler, int gainCount, std::function<void(int)> onArriveEach = {},
                                  Weak<Node> mold = {}, std::function<void()> onArriveFirst = {}, std::function<void()> callbackAfter = {});

private:
    [[clang::no_destroy]] static inline std::map<GainWhere, RewardInfos> cachedRewardInfo;
};
