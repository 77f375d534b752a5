/*
 * Makes a snow effect from a template, passes the sorting on to its particle systems and takes it
 * away again. The handler holds one effect at a time, so SetSnowEffect removes the last before it
 * makes the next.
 */
#include "game/ui/effects/BackgroundEffects.h"

#include "game/Prelude.h"

REGISTER(BGParticleEffect)
REGISTER(BGFlowerEffect)
REGISTER(BGSnowEffect)
REGISTER(ChristmasSnowEffectHandler)

void BGParticleEffect::Init(SortingLayer sortingLayerName, int soringOrder)
{
    for (const Weak<Particles>& one : particles) one->SetSorting(sortingLayerName, soringOrder);
}

void ChristmasSnowEffectHandler::SetSnowEffect(SortingLayer sortingLayerName, int soringOrder)
{
    if (!goEffectTemplate) goEffectTemplate = Template::Named(BGSnowEffect::TemplateName);
    // Leaves before RemoveEffect, so nothing is taken away without a replacement.
    if (!goEffectTemplate) return Q7NLogger::Log("The template {} is missing. Is this a low-spec device?", BGSnowEffect::TemplateName);
    RemoveEffect();
    goEffect = goEffectTemplate->Make(effectRoot ? *effectRoot : GetNode());
    if (BGSnowEffect* snow = goEffect->Get<BGSnowEffect>()) snow->Init(sortingLayerName, soringOrder);
}

void ChristmasSnowEffectHandler::RemoveEffect()
{
    if (goEffect) goEffect->Destroy();
    goEffect = nullptr;
}
