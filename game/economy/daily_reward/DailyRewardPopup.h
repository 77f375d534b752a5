/*
 * Declares the calendar popup and its two parts: an item for each day, and the chest that presents
 * the reward. The popup repaints the items from the saved state and, once a reward is booked,
 * awaits OpenChest(). The chest's claim tap only raises a flag, which that coroutine waits for.
 */
#pragma once

#include "engine/animation/Animation.h"
#include "engine/animation/Tween.h"
#include "engine/drawing/Opacity.h"
#include "engine/drawing/Particles.h"
#include "game/data/RegularEventInvoker.h"
#include "game/rewards/RewardDrawer.h"
#include "game/ui/Popup.h"
#include "game/ui/time/TextTimer.h"

class CoinStatusBarHandler;
class EventLockButton;
class HeartStatusBarHandler;
class ItemDestination;

/// One day of the calendar.
class DailyRewardItem final : public Component
{
    DESCRIBE(DailyRewardItem, Component, normalBg, todayBg, gainedRoot, boxRoot, shineRotate, gainedDrawerHolder, dayText,
             normalTextMaterial, todayTextMaterial)

public:
    // Counts days from 1. It sets both the shown and the hidden parts each time, so it can be
    // called again on every redraw.
    void SetUp(int oneBasedDayCount);

private:
    Weak<Node> normalBg, todayBg, gainedRoot, boxRoot, shineRotate;
    Weak<RewardDrawerHolder> gainedDrawerHolder;
    Weak<Text> dayText;
    std::string normalTextMaterial, todayTextMaterial; // text styles
};

/// The day's rewards, which are booked already, come out of a present. A video gives them once more.
class DailyRewardChest final : public Component
{
    DESCRIBE(DailyRewardChest, Component, animator, curtain, topImage, canvasGroup, buttonRoot, rewardDrawers, rewardDoubleParticles,
             heartStatusBar, coinStatusBar, itemDestination, topImageNormal, topImageSpecial, OnClickClaim, OnClickShowVideo, PlayOpenSound)

public:
    // Ends after the player has claimed and the rewards have flown and faded. Booking them
    // beforehand is the caller's job.
    Task<> OpenChest(RewardInfos rewardInfos);
    // Also called by the popup for the escape key.
    void OnClickClaim() { clickedClaim = true; }
    void OnClickShowVideo();
    void PlayOpenSound();

private:
    void Initialize();
    void Draw();
    Task<> ShowDouble();
    Task<> FlyAndFade();

    Animator animator{"1", "2"};
    Weak<Image> curtain, topImage;
    Weak<Opacity> canvasGroup;
    Weak<Node> buttonRoot;
    std::vector<Weak<RewardDrawer>> rewardDrawers;
    std::vector<Weak<Particles>> rewardDoubleParticles;
    Weak<HeartStatusBarHandler> heartStatusBar;
    Weak<CoinStatusBarHandler> coinStatusBar;
    Weak<ItemDestination> itemDestination;
    Ref<Sprite> topImageNormal, topImageSpecial;
    // A copy for display, doubled in place by ShowDouble(), so it can differ from the amounts
    // first booked.
    RewardInfos rewards;
    // claimDouble is set when the second portion was paid, clickedClaim when the rewards may fly.
    bool claimDouble = false, clickedClaim = false;
};

/// The calendar of seven days. Whichever way the player leaves it, he takes today's reward along.
class DailyRewardPopup final : public Popup<>, public RegularEventInvoker::IDayChangedEvent
{
    DESCRIBE(DailyRewardPopup, BasePopupHandler, dailyRewardItems, dailyRewardChest, descriptionText, countdown, buttonText, lockButton,
             goClaimButton, OnClickClaim)

public:
    void OnWillEnter() override;
    bool HandleClickOutside() const override { return false; }
    void HandleEscapeKey() override;
    void OnClickClose() override;
    void OnClickClaim();
    void OnDayChanged() override { Redraw(); }
    std::vector<Sample> Samples() const override;

private:
    void Redraw();
    bool TryGetReward();
    Task<> ShowGainAnimation(RewardInfos rewardInfos);

    // In calendar order: the position plus 1 is the day.
    std::vector<Weak<DailyRewardItem>> dailyRewardItems;
    Weak<DailyRewardChest> dailyRewardChest;
    Weak<Text> descriptionText, buttonText;
    Weak<CountdownText> countdown; // writes the description
    Weak<EventLockButton> lockButton;
    Weak<Node> goClaimButton;
    // closeAfterGain remembers that the reward was taken on the way out; gainAnimating holds until
    // the chest is done.
    bool closeAfterGain = false, gainAnimating = false;
};
