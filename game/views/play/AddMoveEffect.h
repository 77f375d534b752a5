#pragma once

#include "engine/text/Text.h"
#include "ui_framework/pools/Recycler.h"

namespace Custom
{

/// A badge that carries more moves to their counter.
class AddMoveEffect : public Q7NModule::VQPool::Recycler
{
    DESCRIBE(AddMoveEffect, Q7NModule::VQPool::Recycler, countText)

public:
    static Engine::Ptr<AddMoveEffect> Create(bool isBig); // null when there is none

    /// Ends when the badge has gone. It calls when it arrives.
    Engine::Task<> AnimateBadge(Engine::Vector3 startPos, Engine::Vector3 goalPos, int addMove, std::function<void()> onArrived);

private:
    Engine::Weak<Engine::Text> countText;
};

}
