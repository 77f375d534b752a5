#pragma once

#include "engine/animation/Animation.h"
#include "engine/interface/Button.h"
#include "game/social/team_events/TeamCandyJarHelper.h"
#include "ui_framework/widgets/ProgressiveUI.h"

namespace Custom
{

/// A jar above the bar, with the candies that fill it. A tap shows what it holds.
class TeamCandyJarRewardItem final : public Component
{
    DESCRIBE(TeamCandyJarRewardItem, Component, jar, goal, OnClickCandyJar)

public:
    RewardInfos Prizes;
    std::function<void()> WhenTapped;

    void SetCandyJar(const Q7NPlatform::BandChest::PublicReward& reward);
    Task<> PlayOpenAnim();
    void OnClickCandyJar() { WhenTapped(); }
    Vector3 Place() const { return jar->GetNode().Position(); }

private:
    Animator jar{"Idle", "On", "Rewarded"};
    Weak<Text> goal;
};

/// How far the team has filled its jars. The bar runs from what the player has seen to what there is, and stops at each jar that is full
/// for him to take what is in it.
class TeamCandyJarProgress final : public Component
{
    DESCRIBE(TeamCandyJarProgress, Component, progressBar, jars)

public:
    void SetInitialProgress();
    Task<bool> ShowGaugeProgress(); // false when he has not got what a jar holds
    Task<bool> TakeTheRest(); // without the bar

private:
    using PublicReward = Q7NPlatform::BandChest::PublicReward;

    static bool HasPart(); // in what the jars hold
    static int GetGaugeStartPoint();
    void SetRewardJar();
    void OnClickCandyJar(TeamCandyJarRewardItem& jar, int prizeCount);
    Task<> FillGauge(int targetPoint);
    Task<bool> GetReward(PublicReward reward);

    Weak<Q7NModule::ProgressiveUI::ProgressBar> progressBar;
    std::vector<Weak<TeamCandyJarRewardItem>> jars; // by their goals
};

}
