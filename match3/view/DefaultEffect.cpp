/*
 * Plays a pooled effect at a given place and hands its node back to the pool after
 * animationSecond.
 */
#include "match3/view/DefaultEffect.h"

#include "engine/animation/Tween.h"
#include "ui_framework/pools/Pool.h"

using namespace Engine;

namespace Gildrake
{

REGISTER(DefaultEffect)

void DefaultEffect::Play()
{
    if (animator) animator->Play("play");
}

Ptr<DefaultEffect> DefaultEffect::Play(std::string_view effectName, Vector3 effectPosition)
{
    using EffectPool = Q7NModule::VQPool::Pool;
    const Ptr<DefaultEffect> effect = EffectPool::GetItem<DefaultEffect>(effectName);
    if (!effect) return nullptr;
    effect->GetNode().SetPosition(effectPosition);
    effect->Play();
    // The weak reference keeps the delayed call from touching an effect that was destroyed before
    // its time was up.
    DelayedCall(effect->animationSecond, [shown = Weak<DefaultEffect>(effect)]
    {
        if (shown) EffectPool::AbandonImmediate(shown->GetNode());
    });
    return effect;
}

}
