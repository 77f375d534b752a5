#pragma once

#include "engine/animation/Tween.h"
#include "engine/text/Text.h"
#include "ui_framework/pools/Recycler.h"

namespace Custom
{

/// A badge that carries more moves to where they are counted, and then goes back to its pool.
class AddMoveEffect : public Q7NModule::VQPool::Recycler
{
    DESCRIBE(AddMoveEffect, Q7NModule::VQPool::Recycler, moveRoot, badgeScaler, badgeTail, moveText)

public:
    static Engine::Ptr<AddMoveEffect> Create(bool isBig); // null when there is none

    /// It rests before it flies, calls when it arrives, and ends a second later.
    Engine::Task<> AnimateBadge(Engine::Vector3 startPos, Engine::Vector3 goalPos, int addMove, std::function<void()> onArrived = {});
    /// The same from a cone, which opens first.
    Engine::Task<> AnimateBadgeOnCone(Engine::Vector3 startPos, Engine::Vector3 goalPos, int addMove, std::function<void()> onArrived);
    /// From the middle of the screen to where items land.
    Engine::Task<> AnimateBadgeAsItem(int addMove);

protected:
    void OnEnabled() override;

private:
    Engine::Sequence& PopIn(Engine::Vector3 position, int addMove);
    Engine::Task<> FlyTo(Engine::Sequence& flight, Engine::Vector3 goalPos, float endScale, std::function<void()> onArrived);
    void Arrive(Engine::Vector3 goalPos);
    Engine::Task<> Fly(Engine::Sequence& flight);

    Engine::Weak<Engine::Node> moveRoot, badgeScaler, badgeTail;
    Engine::Weak<Engine::Text> moveText;
};

/// The same badge at rest, in a popup.
class AddMoveIcon : public Engine::Component
{
    DESCRIBE(AddMoveIcon, Engine::Component, shine, moveText)

public:
    void SetMove(int moveCount) { moveText->SetText(fmt::format("+{0}", moveCount)); }
    void ShowShine();

private:
    Engine::Weak<Engine::Node> shine;
    Engine::Weak<Engine::Text> moveText;
};

}
