#pragma once

#include "ui_framework/widgets/ProgressiveUI.h"

/// The text on its node counts towards a goal: "7/10".
class ProgressTextCounter : public Engine::Component, public Q7NModule::ProgressiveUI::ProgressiveIntUI
{
    DESCRIBE(ProgressTextCounter, Component)

public:
    int Value() const override; // what stands before the slash; 0 when that is no number
    void SetValue(int value) override { NumberText().SetText(fmt::format("{}/{}", value, MaxProgress)); }
    Engine::Text& NumberText() const;

    int MaxProgress = 0;

private:
    mutable Engine::Weak<Engine::Text> numberText;
};

/// A bar and its count, which rise together with their sounds.
class ProgressView : public Engine::Component
{
    DESCRIBE(ProgressView, Component, progressBar, counter, sounds, ease)

public:
    Engine::Task<> UpdateBarAsync(int count, int goal, float dur); // the screen is locked meanwhile; at once and silently with 0

protected:
    Engine::Weak<Q7NModule::ProgressiveUI::ProgressBar> progressBar;
    Engine::Weak<ProgressTextCounter> counter;

private:
    std::vector<std::string> sounds{"earn_block", "Tier_count"};
    Engine::EaseKind ease = Engine::EaseKind::OutSine;
};

/// With a reward at its end, which a derived view draws.
class ProgressViewWithReward : public ProgressView
{
    DESCRIBE(ProgressViewWithReward, ProgressView, flare)

public:
    virtual Engine::Ptr<Engine::Node> RewardDrawerObject() const { return nullptr; }
    virtual Engine::Task<> HideRewardAsync(float dur);
    Engine::Task<> ShowRewardAsync(float dur, bool showFlare);

private:
    Engine::Weak<Engine::Node> flare;
};
