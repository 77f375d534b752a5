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
    virtual void SetUp(Node& parent, const RewardInfos& rewardInfos) = 0;
    virtual Task<> OpenChest(float targetScale) = 0;
    virtual Task<> CloseChest() = 0;
    virtual Node& Transform() = 0;
};

/// A chest out of which three, five or seven rewards spring.
class EpisodeChest final : public Component, public IChestAnimator
{
    DESCRIBE(EpisodeChest, Component, animator, rewardDrawers, triggerName, PlayOpenSound)

public:
    /// Chooses the opening by the number of rewards. With any other number it stays shut.
    void SetTrigger(int count) { triggerName = count == 3 ? "reward1" : count == 5 ? "reward2" : count == 7 ? "reward3" : ""; }

    void SetIdle() override { animator->SetTrigger("moveidle"); }
    void SetUp(Node& parent, const RewardInfos& rewardInfos) override;
    Task<> OpenChest(float targetScale = 1) override;
    Task<> CloseChest() override;
    Node& Transform() override { return GetNode(); }
    void PlayOpenSound();

private:
    Animator animator{"moveidle", "reward1", "reward2", "reward3"};
    std::vector<Weak<RewardDrawer>> rewardDrawers;
    std::string triggerName;
};

/// An overlay that opens a chest, waits for the claim and flies the rewards home. They are pending gains of the origin.
class BoxRewardAnimator final : public Component
{
    DESCRIBE(BoxRewardAnimator, Component, curtain, canvasGroup, chestAnimatorObject, drawerTransforms, heartStatusBar, claimButton,
             OnClickClaim)

public:
    Task<> GainRewardAsync(RewardInfos rewardInfos, std::function<void()> onClickClaim = {}, GainWhere where = GainWhere::Common);
    void OnClickClaim();

    bool NeedToWait = false; // holds it after the claim, while a server is asked
    bool NeedToExit = false; // ends it there; the overlay stays, for the caller to hide

protected:
    void OnCreated() override;

private:
    bool Initialize();
    Task<> Open(RewardInfos rewardInfos);
    Task<> FlyAndFade(RewardInfos rewardInfos, GainWhere where);

    Weak<Image> curtain;
    Weak<Opacity> canvasGroup;
    Weak<Node> chestAnimatorObject, claimButton;
    std::vector<Weak<Node>> drawerTransforms;
    Weak<HeartStatusBarHandler> heartStatusBar;

    Weak<IChestAnimator> chestAnimator;
    bool clickedClaim = false;
};
