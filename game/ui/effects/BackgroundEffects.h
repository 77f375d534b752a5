#pragma once

#include "engine/drawing/Particles.h"
#include "engine/scene/Template.h"

/// Something that drifts down over a whole screen.
class BGParticleEffect : public Engine::Component
{
    DESCRIBE(BGParticleEffect, Component, particles)

public:
    void Init(Engine::SortingLayer sortingLayerName, int soringOrder);

private:
    std::vector<Engine::Weak<Engine::Particles>> particles;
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
class ChristmasSnowEffectHandler : public Engine::Component
{
    DESCRIBE(ChristmasSnowEffectHandler, Component, effectRoot, goEffectTemplate)

public:
    void SetSnowEffect(Engine::SortingLayer sortingLayerName, int soringOrder); // in place of the snow that there is
    void RemoveEffect();
    Engine::Ptr<Engine::Node> GoEffect() const { return goEffect; }

protected:
    void OnDestroyed() override { RemoveEffect(); }

private:
    Engine::Weak<Engine::Node> effectRoot; // by default its own node
    Engine::Ref<Engine::Template> goEffectTemplate; // by default the usual snow
    Engine::Weak<Engine::Node> goEffect;
};
