#pragma once

#include "game/Prelude.h"
#include "ui_framework/widgets/ProgressiveUI.h"

/// The text on its node counts towards a goal: "7/10".
class ProgressTextCounter : public Component, public Q7NModule::ProgressiveUI::ProgressiveIntUI
{
    DESCRIBE(ProgressTextCounter, Component)

public:
    int Value() const override; // what stands before the slash; 0 when that is no number
    void SetValue(int value) override { NumberText().SetText(fmt::format("{}/{}", value, MaxProgress)); }
    Text& NumberText() const;

    int MaxProgress = 0;

private:
    mutable Weak<Text> numberText;
};

/// A bar and its count, which rise together with their sounds.
class ProgressView : public Component
{
    DESCRIBE(ProgressView, Component, progressBar, counter, sounds, ease)

public:
    Task<> UpdateBarAsync(int count, int goal, float dur); // the screen is locked meanwhile; at once and silently with 0

protected:
    Weak<Q7NModule::ProgressiveUI::ProgressBar> progressBar;
    Weak<ProgressTextCounter> counter;

private:
    std::vector<std::string> sounds{"earn_block", "Tier_count"};
    EaseKind ease = EaseKind::OutSine;
};

/// With a reward at its end, which a derived view draws.
class ProgressViewWithReward : public ProgressView
{
    DESCRIBE(ProgressViewWithReward, ProgressView, flare)

public:
    virtual Ptr<Node> RewardDrawerObject() const { return nullptr; }
    virtual Task<> HideRewardAsync(float dur);
    Task<> ShowRewardAsync(float dur, bool showFlare);

private:
    Weak<Node> flare;
};
