#pragma once

#include "engine/interface/Button.h"
#include "game/events/common/RewardLadder.h"
#include "game/rewards/RewardBubble.h"
#include "game/ui/gauges/ProgressView.h"
#include "game/ui/PageSpeedHandler.h"

class LadderClimb;

/// The rewards of one step: a single one as it is, several in a gift, and those of the last step in one of its own. Who has chests instead
/// has one for two rewards, one for three and one for more. A tap tells what is in it, or was, where a tick stands for what he has had.
class StepPrize : public Component
{
    DESCRIBE(StepPrize, Component, single, gift, lastGift, chests, bubbleColor, rewardScale, tick, goal, isWrapped, isInProgressBar,
             isAtTop, opensAnew, OnClick)

public:
    void Draw(const RewardLadder& ladder, int step);
    void Draw(const RewardInfos& rewards, bool isLast);
    void ShowChest(BoxType which); // after it was drawn: otherwise the number of rewards decides
    void ShowTick(bool isHis); // after it was drawn
    Task<> AnimCheck(); // the tick appears
    void OnClick();

private:
    void TellAtTop();

    Weak<RewardDrawer> single;
    Weak<Node> gift, lastGift;
    std::vector<Weak<Node>> chests;
    BubbleColor bubbleColor = BubbleColor::Blue; // of what tells what is in it, where only one such stands on the screen
    float rewardScale = 1; // of the rewards in there
    Weak<Node> tick; // where the steps that he has had stay to be seen
    Weak<Node> goal; // with the count that it takes, until he has had it
    bool isWrapped = false; // a single one lies in a gift, too
    bool isInProgressBar = false; // at its right end, where there is no room for what tells of a chest
    bool isAtTop = false; // of the screen: what tells of much hangs below it
    bool opensAnew = false; // at a tap while any tells what is in it, which else only closes that
    RewardInfos rewards;
};

/// The bars show what they have held back of these.
void ShowInBars(const RewardInfos& rewards, GainWhere origin);

/// Rewards that the player has got appear at the place, rise one after another, and then their bars may show them. With a distance they
/// stand side by side.
Task<> ShowGained(RewardInfos rewards, GainWhere origin, Ref<Node> place, Cancellation::Token whileInUse, std::string effect,
                  float distance = 0);

/// The bar of a ladder event with the rewards of the step that it fills. What a level has earned flies in as a number; then the bar
/// fills step by step, and the rewards of each full one rise out of it. They are the player's already.
class LadderGauge : public ProgressViewWithReward
{
    DESCRIBE(LadderGauge, ProgressViewWithReward, event, prize, gained, newcomer, sparks, symbol, arrival, lastGifts)

public:
    void ShowAll(); // that was earned
    void ShowSeen(); // only what the player has seen to come
    /// From there to all. It begins again where it was when the game ended meanwhile.
    virtual Task<> Fill();

protected:
    /// Shows what a full step has brought, and the step after it.
    virtual Task<> ShowReached(int step);
    void EndHurry() { hurry.reset(); } // before a popup that the player closes himself
    Task<> ChangePrize(int step);
    virtual Task<> FlyIn(int count);
    Ptr<Node> RewardDrawerObject() const override { return &prize->GetNode(); }
    LadderClimb& Climb() const;

private:
    void Show(int count);
    void DrawPrize(int step);

    std::string event;
    Weak<StepPrize> prize;
    Weak<Node> gained; // where the rewards rise; each is an "EventGain"
    Weak<Node> newcomer, sparks; // with the number, and what bursts behind it
    Weak<Node> symbol, arrival; // what it flies into, and the light there
    int lastGifts = 1; // who has come to so many of the last steps sees the gift of the last one here
    std::optional<PageSpeedHandler::Hurry> hurry; // while it fills
};
