#pragma once

#include "engine/animation/Animation.h"
#include "engine/drawing/Opacity.h"
#include "game/rewards/GainAnimateHelper.h"
#include "game/rewards/RewardDrawer.h"

class HeartStatusBarHandler;

/// A chest that a BoxRewardAnimator can open.
class IChestAnimator
{
public:
    virtual ~IChestAnimator() = default;
    virtual void SetIdle() = 0;
    /// Moves below the parent, and draws the rewards.
    virtual void SetUp(Engine::Node& parent, const RewardInfos& rewardInfos) = 0;
    virtual Engine::Task<> OpenChest(float targetScale) = 0;
    virtual Engine::Task<> CloseChest() = 0;
    virtual Engine::Node& Transform() = 0;
};

/// A chest out of which three, five or seven rewards spring.
class EpisodeChest final : public Engine::Component, public IChestAnimator
{
    DESCRIBE(EpisodeChest, Engine::Component, animator, rewardDrawers, triggerName, PlayOpenSound)

public:
    /// Chooses the opening by the number of rewards. With any other number it stays shut.
    void SetTrigger(int count) { triggerName = count == 3 ? "reward1" : count == 5 ? "reward2" : count == 7 ? "reward3" : ""; }

    void SetIdle() override { animator->SetTrigger("moveidle"); }
    void SetUp(Engine::Node& parent, const RewardInfos& rewardInfos) override;
    Engine::Task<> OpenChest(float targetScale = 1) override;
    Engine::Task<> CloseChest() override;
    Engine::Node& Transform() override { return GetNode(); }
    void PlayOpenSound();

private:
    Engine::Animator animator{"moveidle", "reward1", "reward2", "reward3"};
    std::vector<Engine::Weak<RewardDrawer>> rewardDrawers;
    std::string triggerName;
};

/// An overlay that opens a chest, waits for the claim and flies the rewards home. They are pending gains of the origin.
class BoxRewardAnimator final : public Engine::Component
{
    DESCRIBE(BoxRewardAnimator, Engine::Component, curtain, canvasGroup, chestAnimatorObject, drawerTransforms, heartStatusBar, claimButton,
             OnClickClaim)

public:
    Engine::Task<> GainRewardAsync(RewardInfos rewardInfos, std::function<void()> onClickClaim = {}, GainWhere where = GainWhere::Common);
    void OnClickClaim();

    bool NeedToWait = false; // holds it after the claim, while a server is asked
    bool NeedToExit = false; // ends it there; the overlay stays, for the caller to hide

protected:
    void OnCreated() override;

private:
    bool Initialize();
    Engine::Task<> Open(RewardInfos rewardInfos);
    Engine::Task<> FlyAndFade(RewardInfos rewardInfos, GainWhere where);

    Engine::Weak<Engine::Image> curtain;
    Engine::Weak<Engine::Opacity> canvasGroup;
    Engine::Weak<Engine::Node> chestAnimatorObject, claimButton;
    std::vector<Engine::Weak<Engine::Node>> drawerTransforms;
    Engine::Weak<HeartStatusBarHandler> heartStatusBar;

    Engine::Weak<IChestAnimator> chestAnimator;
    bool clickedClaim = false;
};
