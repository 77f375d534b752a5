#pragma once

#include "game/rules/abilities/SpecialMerges.h"
#include "game/views/pieces/SpecialPieceViews.h"
#include "match3/view/ViewFactory.h"

namespace Custom
{

/// One flight of a fly-away piece: it takes off, swings round, homes on its goal and crashes there. It counts the level's own frames,
/// since the level goes on when it lands.
class FlyAwayAnimator : public Object
{
public:
    /// Ends with the crash; the trail fades by itself.
    Task<> Animate(PlayGameView& view, FlyAwayAttackData& attackData);
    void OnChangeTarget(PlayGameView& view, FlyAwayAttackData& attackData);
    void Crash(); // where it is
    void DestroySelf() { flying.reset(); }

private:
    using FlyMode = CustomDynamicFlyAwayAbility::FlyMode;
    enum class Stage { Swing, Home, Dive };

    void CreateFlyer(PlayGameView& view, const FlyAwayAttackData& attackData);
    bool IsFlying() const { return flying && !flying->HasGone(); }
    Node& FlyerNode() const { return (**flying).Transform(); }
    IFlyAwayAnimatorView& Flyer() const { return dynamic_cast<IFlyAwayAnimatorView&>(**flying); }

    void SetTarget(PlayGameView& view, const FlyAwayAttackData& attackData);
    Vector2 ToTarget();

    void ChooseSwing(const Tile& start);
    void BeginSwing();
    void BeginHoming();
    bool Step(float seconds); // false when it has arrived
    void Turn(float seconds);
    bool IsHeadingForTarget(float seconds);
    bool Dive(float seconds);
    Task<> FadeTrail(Cancellation::Token levelToken);

    std::optional<View::PassingView> flying;
    Weak<Node> target;
    Vector2 targetPlace; // where it was last
    FlyMode flyMode = FlyMode::Normal;
    Stage stage = Stage::Swing;
    bool isClockwise = false, hasNewTarget = false;
    float angle = 0, angleSpeed = 0, speed = 0; // degrees, the speed always positive
    float swingEnd = 0, leastDifference = 0;
    float diveSpeed = 0; // of this dive: with a new goal it flies on as before

    static inline int mergedFlights = 0; // they leave in three directions, by turns
};

}
