/*
 * Runs an overlay in which a chest appears, opens, waits for a click and sends its rewards away.
 * GainRewardAsync drives it: Initialize resets the look, Open plays the chest through
 * IChestAnimator, a polled flag carries the click, and FlyAndFade moves the drawers and fades the
 * canvas. Open and FlyAndFade hold a screen lock; the wait between them does not, since the player
 * must click then. EpisodeChest plays its opening by a trigger name, which has to be chosen before
 * OpenChest runs.
 */
#include "game/rewards/RewardChests.h"

#include "engine/core/Clock.h"
#include "engine/drawing/Fades.h"
#include "game/data/SimpleSound.h"
#include "game/Prelude.h"
#include "game/rewards/HeartStatusBarHandler.h"
#include "ui_framework/input_locks/ScreenLock.h"

using Q7NModule::Core::ScreenMultiLock;

REGISTER(EpisodeChest)
REGISTER(BoxRewardAnimator)

void EpisodeChest::SetUp(Node& parent, const RewardInfos& rewardInfos)
{
    GetNode().SetActive(true);
    if (GetNode().Parent() != &parent) GetNode().SetParent(parent);
    // OpenChest leaves the animator disabled, so a chest that is used again needs it switched back
    // on and restarted.
    animator->SetEnabled(true);
    animator->Restart();
    // With seven drawers and five rewards, drawers 5 and 6 are hidden. With more rewards than
    // drawers the surplus is not drawn, and a warning tells of it.
    for (size_t i = 0; i < rewardDrawers.size(); ++i)
    {
        rewardDrawers[i]->GetNode().SetActive(i < rewardInfos.size()); // an empty one would show something that nobody gets
        if (i < rewardInfos.size()) rewardDrawers[i]->DrawReward(rewardInfos[i], RewardDrawer::DrawFlag::UseCustomScale);
    }
    if (rewardInfos.size() > rewardDrawers.size()) Q7NLogger::LogWarning("EpisodeChest has no room for {} rewards", rewardInfos.size());
}

Task<> EpisodeChest::OpenChest(float targetScale)
{
    if (!triggerName.empty()) animator->SetTrigger(triggerName);
    ScaleTo(GetNode(), targetScale, 0.3f);
    // The scaling is not awaited: its 0.3 seconds run inside this wait of 1.1, which also gives
    // the opening its time.
    co_await Frame.Delay(1.1, WhileInUse());
    animator->SetEnabled(false); // the drawers are free to fly
}

Task<> EpisodeChest::CloseChest()
{
    // The wait below lasts as long as these tweens, which are not awaited themselves.
    for (const Weak<RewardDrawer>& drawer : rewardDrawers) ScaleTo(drawer->GetNode(), 0, 0.5f).SetEase(EaseKind::InBack);
    co_await Frame.Delay(0.5, WhileInUse());
}

void EpisodeChest::PlayOpenSound() { SimpleSound::Play("Chest_Open"); }

// ---- the overlay

void BoxRewardAnimator::OnCreated()
{
    Assertion::Check(bool(chestAnimatorObject), "(BoxRewardAnimator.Awake) ChestAnimatorObject is null!");
}

// Just raises a flag that GainRewardAsync polls, so a second click changes nothing.
void BoxRewardAnimator::OnClickClaim() { clickedClaim = true; }

// Returns false before it touches anything visible when the object carries no IChestAnimator;
// GainRewardAsync then ends without calling onClickClaim.
bool BoxRewardAnimator::Initialize()
{
    chestAnimator = chestAnimatorObject ? chestAnimatorObject->Get<IChestAnimator>() : nullptr;
    if (!Assertion::Check(bool(chestAnimator),
                          "(BoxRewardAnimator.Initialize) ChestAnimatorObject does not have IChestAnimator component!"))
        return false;
    GetNode().SetActive(true);
    claimButton->SetActive(false);
    claimButton->SetScale(0);
    ScaleTo(*claimButton, 1, 0.25f).SetEase(EaseKind::OutBack);
    chestAnimator->Transform().SetScale(0);
    curtain->SetColor({0, 0, 0, 0});
    FadeTo(*curtain, 0.8f, 0.3f);
    canvasGroup->SetAlpha(1);
    return true;
}

Task<> BoxRewardAnimator::GainRewardAsync(RewardInfos rewardInfos, std::function<void()> onClickClaim, GainWhere where)
{
    if (!Initialize()) co_return;
    // Forgets a click from an earlier run, which would otherwise end the wait at once.
    clickedClaim = false;
    co_await Open(rewardInfos);
    WhileInUse().ThrowIfCancelled();
    claimButton->SetActive(true); // also when the opening failed
    co_await Frame.Until([this] { return clickedClaim; }, WhileInUse());
    // The callback runs before the two flags are read, so it can set NeedToWait and hold the
    // overlay here. To end it, set NeedToExit no later than NeedToWait is cleared, because it is
    // read right after.
    if (onClickClaim) Guard(onClickClaim);
    co_await Frame.Next(WhileInUse());
    if (NeedToWait) co_await Frame.Until([this] { return !NeedToWait; }, WhileInUse());
    // The exchange resets the flag, so that the next run is not ended by it. On this way out
    // nothing flies and the pending gains of the origin are not cleared here.
    if (std::exchange(NeedToExit, false)) co_return;

    co_await FlyAndFade(rewardInfos, where);
    // The node may have gone during the flight, so it is asked for first.
    if (HasNode()) GetNode().SetActive(false);
    NeedToWait = NeedToExit = false;
}

Task<> BoxRewardAnimator::Open(RewardInfos rewardInfos)
{
    constexpr float chestScale = 0.85f;
    const ScreenMultiLock lock;
    heartStatusBar->GetNode().SetActive(std::ranges::any_of(rewardInfos, &RewardInfo::IsHeart));
    chestAnimator->SetUp(GetNode(), rewardInfos);
    co_await Frame.Delay(0.15, WhileInUse());
    // OrThrow makes a failed or cancelled step end Open, instead of opening a chest that never
    // grew.
    co_await ScaleTo(chestAnimator->Transform(), chestScale, 0.25f).SetEase(EaseKind::OutBack).SetId(Id()).Ended(WhileInUse()).OrThrow();
    chestAnimator->SetIdle();
    co_await Frame.Delay(0.3, WhileInUse());
    co_await chestAnimator->OpenChest(chestScale).OrThrow();
    // The button shows here already, while the lock still holds for another 0.3 seconds.
    claimButton->SetActive(true);
    co_await Frame.Delay(0.3, WhileInUse());
}

Task<> BoxRewardAnimator::FlyAndFade(RewardInfos rewardInfos, GainWhere where)
{
    const ScreenMultiLock lock;
    if (drawerTransforms.size() < rewardInfos.size())
        Q7NLogger::LogError("(BoxRewardAnimator.GainRewardAsync) Reward Drawer is less then RewardInfos ({0} < {1})",
                            drawerTransforms.size(), rewardInfos.size());
    GainDestinations destinations = GainDestinations::OnScreen();
    // Hearts fly to the overlay's own bar, which Open has shown if any reward is a heart.
    destinations.heart = heartStatusBar.IfAlive();
    std::vector<Task<>> flights;
    for (size_t i = 0; i < std::min(rewardInfos.size(), drawerTransforms.size()); ++i)
        flights.push_back(GainAnimateHelper::FlyReward(rewardInfos[i], *drawerTransforms[i], where, destinations));
    co_await All(std::move(flights));
    // Comes before the cancellation check, so an overlay that goes away in flight leaves no
    // pending gains. It covers the whole origin: with five rewards and three transforms, the two
    // that did not fly are cleared too.
    GainAnimateHelper::ClearCachedRewardInfos(where);
    WhileInUse().ThrowIfCancelled();

    Tweens::KillTarget(*claimButton); // it may still bounce
    co_await Sequence::Make()
        .Append(ScaleTo(*claimButton, 0, 0.3f).SetEase(EaseKind::InBack))
        .Join(FadeTo(*canvasGroup, 0, 0.3f))
        .SetTarget(*this)
        .Ended();
}
