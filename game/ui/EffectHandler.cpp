#include "game/ui/EffectHandler.h"

#include "engine/core/Clock.h"
#include "game/data/Extensions.h"
#include "game/Prelude.h"
#include "ui_framework/pools/Pool.h"

using Q7NModule::VQPool::Pool;

REGISTER(EffectHandler)

Ptr<EffectHandler> EffectHandler::CreateEffect(std::string_view effectName, Ptr<Node> parent, Position position, Position scale)
{
    const Ptr<EffectHandler> effect = Pool::GetItem<EffectHandler>(effectName, parent);
    if (!effect)
    {
        Q7NLogger::LogError("(EffectHandler.CreateEffect) Cannot find {} effect!!", effectName);
        return nullptr;
    }
    Node& node = effect->GetNode();
    node.SetLocalPosition({});
    node.SetScale(scale);
    effect->destroyed = false;
    if (Dot(position, position) >= 1e-10f) node.SetPosition(position);
    for (Particles* particles : node.GetAllBelow<Particles>()) // they burst already, where the node was before
        if (particles->IsPlaying())
        {
            particles->Clear();
            particles->Play();
        }
    return effect;
}

void EffectHandler::OnEnabled()
{
    destroyed = false;
    if (particle) particle->Play();
    if (animator) animator->Play("play");
    if (effectSecond > 0) Live().Start();
}

Task<> EffectHandler::Live()
{
    co_await Frame.Delay(effectSecond, WhileEnabled());
    DestroyEffect();
}

/// What it stood on went back to its pool, or was hidden; it may be destroyed in this very frame, and this effect with it.
void EffectHandler::OnDisabled()
{
    if (!Extensions::IsBeingDestroyed(GetNode()) && !std::exchange(destroyed, true)) Pool::AbandonImmediate(GetNode());
}

void EffectHandler::DestroyEffect()
{
    if (!std::exchange(destroyed, true)) Pool::Abandon(GetNode());
}
