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
class DailyRewardItem final : public Engine::Component
{
    DESCRIBE(DailyRewardItem, Engine::Component, normalBg, todayBg, gainedRoot, boxRoot, shineRotate, gainedDrawerHolder, dayText,
             normalTextMaterial, todayTextMaterial)

public:
    void SetUp(int oneBasedDayCount);

private:
    Engine::Weak<Engine::Node> normalBg, todayBg, gainedRoot, boxRoot, shineRotate;
    Engine::Weak<RewardDrawerHolder> gainedDrawerHolder;
    Engine::Weak<Engine::Text> dayText;
    std::string normalTextMaterial, todayTextMaterial; // text styles
};

/// The day's rewards, which are booked already, come out of a present. A video gives them once more.
class DailyRewardChest final : public Engine::Component
{
    DESCRIBE(DailyRewardChest, Engine::Component, animator, curtain, topImage, canvasGroup, buttonRoot, rewardDrawers,
             rewardDoubleParticles, heartStatusBar, coinStatusBar, itemDestination, topImageNormal, topImageSpecial, OnClickClaim,
             OnClickShowVideo, PlayOpenSound)

public:
    Engine::Task<> OpenChest(RewardInfos rewardInfos);
    void OnClickClaim() { clickedClaim = true; }
    void OnClickShowVideo();
    void PlayOpenSound();

private:
    void Initialize();
    void Draw();
    Engine::Task<> ShowDouble();
    Engine::Task<> FlyAndFade();

    Engine::Animator animator{"1", "2"};
    Engine::Weak<Engine::Image> curtain, topImage;
    Engine::Weak<Engine::Opacity> canvasGroup;
    Engine::Weak<Engine::Node> buttonRoot;
    std::vector<Engine::Weak<RewardDrawer>> rewardDrawers;
    std::vector<Engine::Weak<Engine::Particles>> rewardDoubleParticles;
    Engine::Weak<HeartStatusBarHandler> heartStatusBar;
    Engine::Weak<CoinStatusBarHandler> coinStatusBar;
    Engine::Weak<ItemDestination> itemDestination;
    Engine::Ref<Engine::Sprite> topImageNormal, topImageSpecial;
    RewardInfos rewards;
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
    Engine::Task<> ShowGainAnimation(RewardInfos rewardInfos);

    std::vector<Engine::Weak<DailyRewardItem>> dailyRewardItems;
    Engine::Weak<DailyRewardChest> dailyRewardChest;
    Engine::Weak<Engine::Text> descriptionText, buttonText;
    Engine::Weak<CountdownText> countdown; // writes the description
    Engine::Weak<EventLockButton> lockButton;
    Engine::Weak<Engine::Node> goClaimButton;
    bool closeAfterGain = false, gainAnimating = false;
};
