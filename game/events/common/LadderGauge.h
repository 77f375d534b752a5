#pragma once

#include "engine/interface/Button.h"
#include "game/rewards/RewardDrawer.h"
#include "game/ui/gauges/ProgressView.h"

class LadderEvent;
struct RewardLadder;

/// The rewards of one step: a single one as it is, several in a gift, and those of the last step in one of its own. A tap tells what is in
/// it.
class StepPrize : public Engine::Component
{
    DESCRIBE(StepPrize, Component, single, gift, lastGift, OnClick)

public:
    void Draw(const RewardLadder& ladder, int step);
    void Draw(const RewardInfos& rewards, bool isLast);
    void OnClick();

private:
    Engine::Weak<RewardDrawer> single;
    Engine::Weak<Engine::Node> gift, lastGift;
    RewardInfos rewards;
};

/// Rewards that the player has got rise out of the place, one after another, and then their bars may show them.
Engine::Task<> ShowGained(RewardInfos rewards, Engine::Ref<Engine::Node> place, Engine::Cancellation::Token whileInUse);

/// The bar of a ladder event with the rewards of the step that it fills. What a level has earned flies in as "+15"; then the bar fills
/// step by step, and the rewards of each full one rise out of it. They are the player's already.
class LadderGauge : public ProgressViewWithReward
{
    DESCRIBE(LadderGauge, ProgressViewWithReward, event, prize, gained, newcomer, symbol, arrival)

public:
    void ShowAll(); // that was earned
    void ShowSeen(); // only what the player has seen to come
    /// From there to all. It begins again where it was when the game ended meanwhile.
    Engine::Task<> Fill();

protected:
    Engine::Ptr<Engine::Node> RewardDrawerObject() const override { return &prize->GetNode(); }

private:
    void Show(int count);
    Engine::Task<> FlyIn(int count);
    Engine::Task<> ChangePrize(int step);
    LadderEvent& Event() const;

    std::string event;
    Engine::Weak<StepPrize> prize;
    Engine::Weak<Engine::Node> gained; // where the rewards rise; each is an "EventGain"
    Engine::Weak<Engine::Node> newcomer, symbol, arrival; // the "+15", what it flies into, and the light there
};
