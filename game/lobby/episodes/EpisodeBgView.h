#pragma once

#include "engine/animation/Animation.h"
#include "engine/drawing/Image.h"
#include "game/ui/effects/BackgroundEffects.h"

/// Lets petals fall on a screen, when it is told to.
class ValentineFlowerEffectHandler : public Engine::Component
{
    DESCRIBE(ValentineFlowerEffectHandler, Component, effectRoot, goEffectPrefab)

public:
    void SetFlowerEffect(Engine::SortingLayer sortingLayerName, int sortingOrder); // in place of those that there are
    void Stop();

protected:
    void OnDestroyed() override { Stop(); }

private:
    Engine::Weak<Engine::Node> effectRoot; // by default its own node
    Engine::Ref<Engine::Template> goEffectPrefab; // by default the usual petals
    Engine::Weak<Engine::Node> goEffect;
};

/// The place behind the lobby: the episode's, the season's or the cup's.
class EpisodeBgView : public Engine::Component
{
    DESCRIBE(EpisodeBgView, Component, bgImage, animationBgImage, animator, marshCupBgParent, effectHandler, valentineFlowerEffectHandler,
             butterflies)

public:
    void SetBgByCurrentProgress(); // after a change of season, by way of its animation
    void SetBgPrev(); // the episode before, with this one ready to come
    void SetPrevThemeBG();
    void IterateBg(); // through all places in turn, for a look at them

    Engine::Task<> AnimateEpisodeChange();
    Engine::Task<> ShowMarshmallowCupStart();

private:
    Engine::Task<> AnimateThemeChange();
    Engine::Task<> Change();
    void ShowCurrent();
    void SetMarshCupBG();
    void SetMarshCupAnimator();
    void SetEffectByBg();

    Engine::Weak<Engine::Image> bgImage, animationBgImage; // at rest; coming in
    Engine::Animator animator{"idle", "change", "hide"};
    Engine::Weak<Engine::Node> marshCupBgParent;
    Engine::Weak<Engine::Animation> marshCupAnimator;
    Engine::Weak<ChristmasSnowEffectHandler> effectHandler;
    Engine::Weak<ValentineFlowerEffectHandler> valentineFlowerEffectHandler;
    std::vector<Engine::Weak<Engine::Node>> butterflies; // none in the snow
};
