#pragma once

#include "engine/animation/Animation.h"
#include "engine/interface/Button.h"
#include "game/rewards/RewardDrawer.h"
#include "game/ui/Popup.h"

class EventLockButton;

/// A chocolate egg with a reward inside.
class DailyChocoEgg final : public Component
{
    DESCRIBE(DailyChocoEgg, Component, chocoEgg, rewardDrawer, animator, index, OnClickEgg)

public:
    Event<int> allocateRewardsAction; // a tap, with the egg's index

    void SetUp(const RewardInfo& info, bool isPicked);
    void SetTodayReceiveReward(const RewardInfo& rewardInfo, bool isPicked); // open already
    void SetDisableButton() { chocoEgg->SetInteractable(false); }
    void OpenEgg() { animator->SetTrigger(isReceive ? "play" : "play2"); }
    void OnClickEgg() { allocateRewardsAction(index); }

    bool IsReceive() const { return isReceive; }
    const RewardInfo& Reward() const { return rewardDrawer->GetRewardInfo(); }

private:
    Weak<Button> chocoEgg;
    Weak<RewardDrawer> rewardDrawer;
    Animator animator{"playIdle", "playIdle2", "play", "play2"};
    int index = 0;
    bool isReceive = false;
};

class DailyChocoHammer final : public Component
{
    DESCRIBE(DailyChocoHammer, Component, OnSound)

public:
    void OnSound();
};

/// Once a day the player picks an egg. The parameter is true when he has asked for the popup, and so may leave it without a pick.
class NewDailyRewardPopup final : public Popup<bool>
{
    DESCRIBE(NewDailyRewardPopup, BasePopupHandler, dailyChocoEggs, dailyChocoHammer, statusDesc, quitButton, claimButton, lockButton, hero)

public:
    void OnWillEnter() override;
    void HandleEscapeKey() override;
    std::vector<Sample> Samples() const override;

protected:
    void OnEnabled() override;
    void OnDisabled() override;

private:
    void Redraw();
    void DisableEggs();
    void SetCanQuit(bool value);
    void AllocateRewardsEggs(int index);
    void SaveTodayRewards();
    Task<> ShowGainAnimation(RewardInfo rewardInfo, int index);
    Task<> OpenEgg(int index);

    std::vector<Weak<DailyChocoEgg>> dailyChocoEggs;
    Weak<Node> dailyChocoHammer, quitButton, claimButton;
    Weak<Text> statusDesc;
    Weak<EventLockButton> lockButton;
    Animator hero{"amazed", "cheering"};
    bool gainAnimating = false;
};
