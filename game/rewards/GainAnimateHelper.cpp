/*
 * Keeps, for each origin, the rewards that are booked but not yet seen to land, so that the bars
 * can subtract them. Rewards enter through the Cache methods, leave bit by bit through
 * ReduceCachedReward as flights land, and are dropped whole by the Clear methods. Each change is
 * followed by a refresh of the bars it may touch. Everything is dropped at start and before the
 * wallet is replaced.
 */
#include "game/rewards/GainAnimateHelper.h"

#include "game/app/Director.h"
#include "game/cloud_save/DataSyncMediator.h"
#include "game/rewards/CoinStatusBarHandler.h"
#include "game/rewards/HeartStatusBarHandler.h"

static const ListEntry beginsWithNothingHeldBack(Director::WithPlatform, Director::Late::RewardAnimations,
                                                 GainAnimateHelper::ClearAllCachedRewardInfos);

/// The bars would hold back gains that are no longer in it.
static const ListEntry forgetsGainsOfTheOldWallet(DataSyncMediator::BeforeWalletIsReplaced, 10,
                                                  GainAnimateHelper::ClearAllCachedRewardInfos);

static void RefreshBars()
{
    CoinStatusBarHandler::RefreshAll();
    HeartStatusBarHandler::RefreshAll();
}

static void RefreshBarsOf(std::string_view itemId)
{
    if (itemId == ItemId::Coin) CoinStatusBarHandler::RefreshAll();
    if (RewardInfo::IsHeartItemId(itemId)) HeartStatusBarHandler::RefreshAll();
}

// Adds in 64 bits and holds the result between 0 and the largest int: 50 reduced by 80 gives 0,
// and a sum that is too large stops at the top instead of overflowing.
static int SumOfCounts(int a, int b) { return int(std::clamp<int64_t>(int64_t(a) + b, 0, std::numeric_limits<int>::max())); }

bool GainAnimateHelper::NeedAnimate(GainWhere where)
{
    const auto found = cachedRewardInfo.find(where);
    return found != cachedRewardInfo.end() && !found->second.empty();
}

int GainAnimateHelper::GetTotalCachedItemCount(std::string_view itemId)
{
    int total = 0;
    for (const auto& [where, pending] : cachedRewardInfo)
        for (const RewardInfo& reward : pending)
            if (reward.itemId == itemId) total = SumOfCounts(total, reward.count);
    return total;
}

void GainAnimateHelper::CacheNeedAnimateReward(const RewardInfo& reward, GainWhere where)
{
    // An item without a sprite cannot be shown flying, so it is not held back at all.
    if (!CanAnimate(reward.itemId)) return;
    RewardInfos& pending = cachedRewardInfo[where];
    // 500 coins and then 200 from the same origin become one entry of 700; the same item with
    // another type stays an entry of its own.
    const auto same =
        std::ranges::find_if(pending, [&](const RewardInfo& one) { return one.itemId == reward.itemId && one.type == reward.type; });
    if (same == pending.end()) pending.push_back(reward);
    else same->count = SumOfCounts(same->count, reward.count);
    RefreshBarsOf(reward.itemId);
}

void GainAnimateHelper::CacheNeedAnimateRewards(const RewardInfos& rewards, GainWhere where)
{
    for (const RewardInfo& reward : rewards) CacheNeedAnimateReward(reward, where);
}

void GainAnimateHelper::ReduceCachedReward(std::string_view itemId, int reduceCount, GainWhere where)
{
    // Asked first, because operator[] below would add an empty origin to the map.
    if (!cachedRewardInfo.contains(where)) return;
    RewardInfos& pending = cachedRewardInfo[where];
    const auto reward = std::ranges::find(pending, itemId, &RewardInfo::itemId);
    if (reward == pending.end()) return;
    reward->count = SumOfCounts(reward->count, -reduceCount);
    if (reward->count == 0) pending.erase(reward);
    // The reference pending points into the map, so the origin goes last, when nothing reads it
    // any more.
    if (pending.empty()) cachedRewardInfo.erase(where);
    RefreshBarsOf(itemId);
}

void GainAnimateHelper::ClearCachedRewardInfos(GainWhere where)
{
    cachedRewardInfo.erase(where);
    // What the origin held is not looked at, so both kinds of bar are refreshed.
    RefreshBars();
}

void GainAnimateHelper::ClearAllCachedRewardInfos()
{
    cachedRewardInfo.clear();
    RefreshBars();
}
