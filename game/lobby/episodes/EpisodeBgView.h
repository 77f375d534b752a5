#pragma once

#include "engine/animation/Animation.h"
#include "engine/drawing/Image.h"
#include "game/ui/effects/BackgroundEffects.h"

/// Lets petals fall on a screen, when it is told to.
class ValentineFlowerEffectHandler : public Component
{
    DESCRIBE(ValentineFlowerEffectHandler, Component, effectRoot, goEffectPrefab)

public:
    void SetFlowerEffect(SortingLayer sortingLayerName, int sortingOrder); // in place of those that there are
    void Stop();

protected:
    void OnDestroyed() override { Stop(); }

private:
    Weak<Node> effectRoot; // by default its own node
    Ref<Template> goEffectPrefab; // by default the usual petals
    Weak<Node> goEffect;
};

/// The place behind the lobby: the episode's, the season's, or that of an event which has the map.
class EpisodeBgView : public Component
{
    DESCRIBE(EpisodeBgView, Component, bgImage, animationBgImage, animator, backdropParent, effectHandler, valentineFlowerEffectHandler,
             butterflies)

public:
    void SetBgByCurrentProgress(); // after a change of season, by way of its animation
    void SetBgPrev(); // the episode before, with this one ready to come
    void SetPrevThemeBG();
    void IterateBg(); // through all places in turn, for a look at them

    Task<> AnimateEpisodeChange();
    Task<> BringBackdrop(); // of who has begun to have the map

private:
    Task<> AnimateThemeChange();
    Task<> Change();
    void ShowCurrent();
    void ShowBackdrop();
    void SetEffectByBg();

    Weak<Image> bgImage, animationBgImage; // at rest; coming in
    Animator animator{"idle", "change", "hide"};
    Weak<Node> backdropParent;
    Weak<Animation> backdrop;
    Weak<ChristmasSnowEffectHandler> effectHandler;
    Weak<ValentineFlowerEffectHandler> valentineFlowerEffectHandler;
    std::vector<Weak<Node>> butterflies; // none in the snow
};
