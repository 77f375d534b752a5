#pragma once

#include "engine/animation/Animation.h"
#include "engine/animation/Tween.h"
#include "engine/text/Text.h"
#include "game/Prelude.h"
#include "match3/view/MissionView.h"

namespace Custom
{

/// The moves that are left. The number pulses while there are few.
class MoveLeftHolder : public Component
{
    DESCRIBE(MoveLeftHolder, Component, main)

public:
    const std::string& GetText() const { return main->GetText(); }
    void SetText(std::string text) { main->SetText(std::move(text)); }
    void Start5MoveWarning();
    void StopMoveWarning();
    bool IsWarning() const { return pulse.IsRunning(); }

protected:
    void OnDisabled() override { StopMoveWarning(); }

private:
    Weak<Text> main;
    AnimationSlot pulse;
};

/// The coins of the bonus time. The last word is the controller's: coins that land after it are no longer seen to count.
class BonusTimeCoinHolder : public Component
{
    DESCRIBE(BonusTimeCoinHolder, Component, countText)

public:
    void SetUp(int count, int maxCount);
    void SetCoinForce(int count);
    void AddCoin(int addCount);
    void LockUpdate() { lockUpdate = true; }
    int CoinCount() const { return coinCount; }

private:
    Weak<Text> countText;
    int maxCoinCount = 40, coinCount = 0;
    bool lockUpdate = false;
};

/// A mission's icon with what is left to do, and a tick when nothing is. A template may have a picture that fills as the goal comes near.
class CustomMissionView : public View::MissionView
{
    DESCRIBE(CustomMissionView, View::MissionView, successIcon, tick, reached)

public:
    /// In a level. A popup that lists missions does without it.
    void Initialize(IPlayGameController& played) { controller = &played; }

    void OnCreate(Mission& mission, Ptr<View::EntityView> entityView, Ref<Entity> missionEntity) override;
    using MissionView::DrawGoal;
    void DrawGoal(int missionCount) override;
    void ToggleSuccessIcons(bool success);
    void SetTimesSign(bool value) { hasTimesSign = value; } // "x12" instead of "12", from the next count on
    void SetTick(const char* state) { tickState = state; } // how it comes; with null, what is done shows its 0

protected:
    void DestroyIcon(View::EntityView& icon) override;

private:
    void ShowPair(Node& firstIcon);
    void FillReached(int left);

    Weak<Node> successIcon;
    Animator tick{"play", "pop"};
    Weak<Image> reached;
    AnimationSlot filling;
    Weak<IPlayGameController> controller;
    Ref<Entity> partner; // of a piece that is to be merged
    Weak<View::EntityView> partnerIcon;
    const char* tickState = "play";
    bool hasTimesSign = false;
};

}
