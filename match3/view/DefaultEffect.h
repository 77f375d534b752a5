#pragma once

#include "engine/animation/Animation.h"
#include "engine/core/Describe.h"
#include "engine/scene/Component.h"
#include "match3/model/Declarations.h"

namespace Gildrake
{

/// Plays once and goes back to its pool. It is a component on the root of the effect's template.
class DefaultEffect : public Engine::Component
{
    DESCRIBE(DefaultEffect, Component, animator, animationSecond)

public:
    /// The effect of this template at a place in the world; null when there is none.
    static Ptr<DefaultEffect> Play(std::string_view effectName, Engine::Vector3 effectPosition);
    void Play();

private:
    Engine::Animator animator{"play"};
    float animationSecond = 1;
};

}
