#pragma once

#include "engine/drawing/Particles.h"
#include "engine/scene/Template.h"
#include "game/Prelude.h"

/// Something that drifts down over a whole screen.
class BGParticleEffect : public Component
{
    DESCRIBE(BGParticleEffect, Component, particles)

public:
    void Init(SortingLayer sortingLayerName, int soringOrder);

private:
    std::vector<Weak<Particles>> particles;
};

class BGFlowerEffect : public BGParticleEffect
{
    DESCRIBE(BGFlowerEffect, BGParticleEffect)

public:
    static constexpr std::string_view TemplateName = "BGFlower";
};

class BGSnowEffect : public BGParticleEffect
{
    DESCRIBE(BGSnowEffect, BGParticleEffect)

public:
    static constexpr std::string_view TemplateName = "BGSnow";
};

/// Lets it snow on a screen, when it is told to.
class ChristmasSnowEffectHandler : public Component
{
    DESCRIBE(ChristmasSnowEffectHandler, Component, effectRoot, goEffectTemplate)

public:
    void SetSnowEffect(SortingLayer sortingLayerName, int soringOrder); // in place of the snow that there is
    void RemoveEffect();
    Ptr<Node> GoEffect() const { return goEffect; }

protected:
    void OnDestroyed() override { RemoveEffect(); }

private:
    Weak<Node> effectRoot; // by default its own node
    Ref<Template> goEffectTemplate; // by default the usual snow
    Weak<Node> goEffect;
};
