/*
 * Presents what a spin has won, as a row of rewards or out of a chest. The row's GainRewardAsync()
 * goes through fixed steps: reset the view, let the rewards pop up, wait for clickedClaim, fly
 * them home, then hide itself. Present() and FlyAndFade() each lock the screen, but the wait
 * between them does not, so that the claim tap can get through. The chest version picks its
 * animation by the number of rewards and hands the rest to its box.
 */
#include "game/economy/daily_spin/DailySpinAnimators.h"

#include "engine/core/Clock.h"
#include "engine/drawing/Fades.h"
#include "game/data/Extensions.h"
#include "game/data/SimpleSound.h"
#include "game/Prelude.h"
#include "game/rewards/GainAnimateHelper.h"
#include "game/rewards/HeartStatusBarHandler.h"
#include "ui_framework/input_locks/ScreenLock.h"

using Q7NModule::Core::ScreenMultiLock;

REGISTER(DailySpinAnimatorBase)
REGISTER(DailySpinGainAnimator)
REGISTER(DailySpinJackpotAnimator)

Task<> DailySpinGainAnimator::GainRewardAsync(DailySpinRewardInfo spinRewardInfo)
{
    RewardInfos& rewards = spinRewardInfo.rewardInfos;
    // Present() and FlyAndFade() index the drawers by reward, so the list must not be longer than
    // they are.
    if (rewards.size() > rewardDrawers.size()) rewards.resize(rewardDrawers.size()); // the rest arrives unseen
    Initialize();
    const Cancellation::Token inUse = WhileInUse();
    co_await Present(rewards).OrThrow();
    co_await Frame.Until([this] { return clickedClaim; }, inUse);
    co_await FlyAndFade(rewards).OrThrow();
    inUse.ThrowIfCancelled(); // midnight may have closed the popup
    GetNode().SetActive(false);
}

void DailySpinGainAnimator::Initialize()
{
    GetNode().SetActive(true);
    claimButton->SetActive(false);
    claimButton->SetScale(0);
    ScaleTo(*claimButton, 1, 0.25f).SetEase(EaseKind::OutBack);
    shine->SetScale(1);
    curtain->SetColor({0, 0, 0, 0});
    FadeTo(*curtain, 0.8f, 0.3f);
}

Task<> DailySpinGainAnimator::Present(RewardInfos rewards)
{
    const ScreenMultiLock lock;
    clickedClaim = false;
    SimpleSound::Play("episode_reward");
    heartStatusBar->GetNode().SetActive(std::ranges::any_of(rewards, &RewardInfo::IsHeart));
    for (size_t i = 0; i < rewardDrawers.size(); ++i)
    {
        Node& view = rewardDrawers[i]->GetNode();
        view.SetActive(i < rewards.size());
        if (i >= rewards.size()) continue;
        rewardDrawers[i]->DrawReward(rewards[i]);
        // Centres the row on 0: three views 100 wide stand at -100, 0 and 100, two at -50 and 50.
        // The continue above keeps an empty list from reaching size() - 1.
        view.SetAnchoredPosition({view.Size().x * (float(i) - float(rewards.size() - 1) / 2), 0, 0});
        view.SetScale(0);
    }
    for (size_t i = 0; i < rewards.size(); ++i)
    {
        ScaleTo(rewardDrawers[i]->GetNode(), 1, 0.3f).SetEase(EaseKind::OutBack);
        // Each pop starts 0.1 s after the one before and lasts 0.3 s, so they overlap.
        co_await Frame.Delay(0.1, WhileInUse());
    }
    claimButton->SetActive(true);
    co_await Frame.Delay(0.3, WhileInUse());
}

Task<> DailySpinGainAnimator::FlyAndFade(RewardInfos rewards)
{
    const ScreenMultiLock lock;
    GainDestinations destinations = GainDestinations::OnScreen();
    destinations.heart = heartStatusBar.IfAlive();
    std::vector<Task<>> flights;
    for (size_t i = 0; i < rewards.size(); ++i)
        flights.push_back(GainAnimateHelper::FlyReward(rewards[i], rewardDrawers[i]->GetNode(), GainWhere::Common, destinations));
    ScaleTo(*shine, 0, 0.3f);
    co_await All(std::move(flights));
    // Done before the cancellation check, so that pending gains do not linger if the popup has
    // closed.
    GainAnimateHelper::ClearCachedRewardInfos(GainWhere::Common);
    WhileInUse().ThrowIfCancelled();
    Tweens::KillTarget(*claimButton); // it may still bounce
    co_await Sequence::Make()
        .Append(ScaleTo(*claimButton, 0, 0.3f).SetEase(EaseKind::InBack))
        .Join(FadeTo(*curtain, 0, 0.3f))
        .SetTarget(*this)
        .Ended();
}

void DailySpinGainAnimator::OnClickClaim() { clickedClaim = true; }

Task<> DailySpinJackpotAnimator::GainRewardAsync(DailySpinRewardInfo spinRewardInfo)
{
    SimpleSound::Play("episode_reward");
    chestAnimator->SetTrigger(int(spinRewardInfo.rewardInfos.size()));
    co_await box->GainRewardAsync(Extensions::SetCoinRewardOnFirst(spinRewardInfo.rewardInfos));
}
