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

/// The place behind the lobby: the episode's, the season's or the cup's.
class EpisodeBgView : public Component
{
    DESCRIBE(EpisodeBgView, Component, bgImage, animationBgImage, animator, marshCupBgParent, effectHandler, valentineFlowerEffectHandler,
             butterflies)

public:
    void SetBgByCurrentProgress(); // after a change of season, by way of its animation
    void SetBgPrev(); // the episode before, with this one ready to come
    void SetPrevThemeBG();
    void IterateBg(); // through all places in turn, for a look at them

    Task<> AnimateEpisodeChange();
    Task<> ShowMarshmallowCupStart();

private:
    Task<> AnimateThemeChange();
    Task<> Change();
    void ShowCurrent();
    void SetMarshCupBG();
    void SetMarshCupAnimator();
    void SetEffectByBg();

    Weak<Image> bgImage, animationBgImage; // at rest; coming in
    Animator animator{"idle", "change", "hide"};
    Weak<Node> marshCupBgParent;
    Weak<Animation> marshCupAnimator;
    Weak<ChristmasSnowEffectHandler> effectHandler;
    Weak<ValentineFlowerEffectHandler> valentineFlowerEffectHandler;
    std::vector<Weak<Node>> butterflies; // none in the snow
};
