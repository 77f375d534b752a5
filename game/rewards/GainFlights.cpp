/*
 * Carries rewards to their targets on the screen, through the popup or as bare flights.
 * GainRewardsIfCan picks how an origin is shown, and each way through the popup ends in
 * ShowWithoutGain, which clears the origin once the popup has closed. FlyReward and
 * AnimateGainItem move a single node, while AnimateGainCoin splits an amount over pooled coins.
 * Targets are held weakly and checked again on landing, since one may go away during a flight.
 */
#include "engine/core/Clock.h"
#include "game/Prelude.h"
#include "game/rewards/CoinStatusBarHandler.h"
#include "game/rewards/GainAnimateHelper.h"
#include "game/rewards/GainCoinAnimator.h"
#include "game/rewards/GainItemAnimatePopup.h"
#include "game/rewards/HeartStatusBarHandler.h"
#include "ui_framework/pools/Pool.h"

using Q7NModule::VQPool::Pool;

GainDestinations GainDestinations::OnScreen()
{
    return {CoinStatusBarHandler::GetLastOne().Get(), HeartStatusBarHandler::GetLastOne().Get(), ItemDestination::GetLastOne().Get()};
}

// ---- through the popup

Task<> GainAnimateHelper::GainRewardsIfCan(GainWhere where)
{
    if (!NeedAnimate(where)) return Task<>::Done();
    // This refers into the map, but the calls below take the rewards by value, so their copy
    // stands while landings reduce or erase the entry.
    const RewardInfos& pending = cachedRewardInfo.at(where);
    if (!PopupUtility::IsNoPopup()) return ShowWithoutGainOverlayPopup(pending, where);
    return ShowWithoutGain(pending, where, where == GainWhere::Store ? GainPopupFlag::HasCurtain : GainPopupFlag::None);
}

Task<> GainAnimateHelper::ShowWithoutGainOverlayPopup(RewardInfos rewards, GainWhere gainWhere, GainPopupFlag popupFlag)
{
    return ShowWithoutGain(std::move(rewards), gainWhere, popupFlag, {});
}

Task<> GainAnimateHelper::ShowWithoutGain(RewardInfos rewards, GainWhere gainWhere, GainPopupFlag popupFlag, GainDestinations destinations)
{
    const GainItemParam param{
        .rewardInfos = std::move(rewards), .destinations = destinations, .popupFlag = popupFlag, .gainWhere = gainWhere};
    co_await PopupUtility::ShowAsync<GainItemAnimatePopup>(param);
    ClearCachedRewardInfos(gainWhere);
}

// ---- flights

Task<> GainAnimateHelper::FlyReward(const RewardInfo& reward, Node& mold, GainWhere where, const GainDestinations& destinations)
{
    // The callback holds copies of reward and where, because it runs at the landing, when the
    // caller's own may be gone.
    return AnimateGainItem(destinations.Of(reward), mold, [reward, where] { ReduceCachedReward(reward, where); });
}

Task<> GainAnimateHelper::AnimateGainItem(Weak<IGainAnimatable> animatable, Node& mold, std::function<void()> onArrived)
{
    const auto land = [animatable, onArrived]
    {
        if (animatable) Guard([&] { animatable->OnArrived(); });
        // Called even if the target has gone, so that FlyReward still releases the pending amount.
        if (onArrived) onArrived();
    };
    co_await Sequence::Make()
        .Append(MoveTo(mold, animatable ? animatable->GetDestPos() : Vector3(), 0.8f).SetEase(EaseKind::InBack))
        .Call(land)
        .Append(ScaleTo(mold, 0, 0.2f))
        .SetTarget(mold)
        .Ended();
}

Task<> GainAnimateHelper::AnimateGainCoin(Weak<IGainAnimatable> coinHandler, int gainCount, std::function<void(int)> onArriveEach,
                                          Weak<Node> mold, std::function<void()> onArriveFirst, std::function<void()> callbackAfter)
{
    constexpr int mostCoins = 10;
    if (mold)
    {
        ScaleTo(*mold, 0, 0.3f).SetEase(EaseKind::InBack);
        // Ends 0.1 seconds before the shrinking does, so the coins come out while the mold is
        // still vanishing.
        co_await Frame.Delay(0.2);
        if (!mold) co_return; // its screen has closed
    }
    // Read once: the coins fly to where the target stands now, even if it moves or goes away
    // later.
    const Vector3 dest = coinHandler->GetDestPos();
    // A gain of 7 makes seven coins and one of 25 makes ten. Zero or less ends here, and none of
    // the callbacks is called.
    const int spawnCount = std::min(gainCount, mostCoins);
    if (spawnCount <= 0) co_return;

    std::vector<Weak<Node>> coins;
    for (int i = 0; i < spawnCount; ++i)
    {
        const Ptr<GainCoinAnimator> coin = Pool::GetItem<GainCoinAnimator>("GainCoin");
        if (!Assertion::Check(bool(coin), "(AnimateGainCoin) coin is null!")) break;
        coin->OnAppear(mold ? mold->Position() : Vector3());
        coins.emplace_back(&coin->GetNode());
        co_await Frame.Next();
    }
    co_await Frame.Delay(0.1);

    std::vector<Task<>> flights;
    for (const Weak<Node>& coin : coins)
    {
        if (!coin) continue;
        const bool isFirst = flights.empty();
        // For 25 on ten coins, each carries 25 / 10 = 2 and the first one also the remainder of 5,
        // which makes 7 + 9 * 2 = 25.
        const int amount = gainCount / spawnCount + (isFirst ? gainCount % spawnCount : 0);
        const auto land = [=]
        {
            Pool::AbandonImmediate(coin);
            if (onArriveEach) onArriveEach(amount);
            if (coinHandler) coinHandler->OnArrived();
            if (isFirst && onArriveFirst) onArriveFirst();
        };
        // The sequence from OnAppear may still be moving the coin and would pull against the
        // flight.
        Tweens::KillTarget(*coin);
        flights.push_back(MoveTo(*coin, dest, 0.8f).SetEase(EaseKind::InBack).OnComplete(land).Ended());
        co_await Frame.Delay(0.05);
    }
    // The starts lie 0.05 seconds apart and each flight takes 0.8, so they overlap; callbackAfter
    // waits for the last of them.
    co_await All(std::move(flights));
    if (callbackAfter) callbackAfter();
}
