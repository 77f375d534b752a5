#pragma once

#include "engine/scene/Node.h"
#include "game/Prelude.h"

/// Keeps its node where another one is, for as long as that exists.
class TransformTracer : public Component
{
    DESCRIBE(TransformTracer, Component, target)

public:
    Weak<Node> target;

protected:
    void OnLateUpdate() override; // when tweens and animations have moved it
};
