#pragma once

#include "engine/scene/Node.h"

/// Keeps its node where another one is, for as long as that exists.
class TransformTracer : public Engine::Component
{
    DESCRIBE(TransformTracer, Component, target)

public:
    Engine::Weak<Engine::Node> target;

protected:
    void OnLateUpdate() override; // when tweens and animations have moved it
};
