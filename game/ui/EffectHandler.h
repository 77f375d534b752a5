#pragma once

#include "engine/animation/Animation.h"
#include "engine/drawing/Particles.h"
#include "game/Prelude.h"
#include "ui_framework/pools/Recycler.h"

/// A pooled effect that plays once and goes back to its pool by itself:
///     EffectHandler::CreateEffect("CrashFixedBlocker01", GetNode().Position());
class EffectHandler : public Q7NModule::VQPool::Recycler
{
    DESCRIBE(EffectHandler, Q7NModule::VQPool::Recycler, particle, animator, effectSecond, DestroyEffect)

public:
    using Position = Vector3;

    /// At its parent's origin unless a position in the world is given, which is not the very origin. Null, and reported, when there is
    /// none.
    static Ptr<EffectHandler> CreateEffect(std::string_view effectName, Ptr<Node> parent, Position position = {},
                                           Position scale = {1, 1, 1});
    static Ptr<EffectHandler> CreateEffect(std::string_view effectName, Position position, Position scale = {1, 1, 1})
    {
        return CreateEffect(effectName, nullptr, position, scale);
    }

    void DestroyEffect(); // before its time; a second call does nothing
    float EffectSecond() const { return effectSecond; }

protected:
    void OnEnabled() override;
    void OnDisabled() override;

private:
    Task<> Live();

    Weak<Particles> particle;
    Animator animator;
    float effectSecond = 2; // 0: until somebody ends it
    bool destroyed = false;
};
