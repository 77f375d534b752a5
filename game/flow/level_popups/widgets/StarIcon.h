#pragma once

#include "engine/animation/Tween.h"
#include "engine/drawing/Image.h"

/// A star that flashes once, each time that it appears.
class StarIcon : public Engine::Component
{
    DESCRIBE(StarIcon, Engine::Component, shineImage)

protected:
    void OnEnabled() override;
    void OnDisabled() override;

private:
    Engine::Weak<Engine::Image> shineImage;
    Engine::AnimationSlot flash;
};
