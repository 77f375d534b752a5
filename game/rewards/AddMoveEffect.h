#pragma once

#include "engine/animation/Tween.h"
#include "engine/text/Text.h"
#include "game/Prelude.h"
#include "ui_framework/pools/Recycler.h"

namespace Custom
{

/// A badge that carries more moves to where they are counted, and then goes back to its pool.
class AddMoveEffect : public Q7NModule::VQPool::Recycler
{
    DESCRIBE(AddMoveEffect, Q7NModule::VQPool::Recycler, moveRoot, badgeScaler, badgeTail, moveText)

public:
    static Ptr<AddMoveEffect> Create(bool isBig); // null when there is none

    /// It rests before it flies, calls when it arrives, and ends a second later.
    Task<> AnimateBadge(Vector3 startPos, Vector3 goalPos, int addMove, std::function<void()> onArrived = {});
    /// The same from a cone, which opens first.
    Task<> AnimateBadgeOnCone(Vector3 startPos, Vector3 goalPos, int addMove, std::function<void()> onArrived);
    /// From the middle of the screen to where items land.
    Task<> AnimateBadgeAsItem(int addMove);

protected:
    void OnEnabled() override;

private:
    Sequence& PopIn(Vector3 position, int addMove);
    Task<> FlyTo(Sequence& flight, Vector3 goalPos, float endScale, std::function<void()> onArrived);
    void Arrive(Vector3 goalPos);
    Task<> Fly(Sequence& flight);

    Weak<Node> moveRoot, badgeScaler, badgeTail;
    Weak<Text> moveText;
};

/// The same badge at rest, in a popup.
class AddMoveIcon : public Component
{
    DESCRIBE(AddMoveIcon, Component, shine, moveText)

public:
    void SetMove(int moveCount) { moveText->SetText(fmt::format("+{0}", moveCount)); }
    void ShowShine();

private:
    Weak<Node> shine;
    Weak<Text> moveText;
};

}
