#pragma once

#include "engine/animation/Tween.h"
#include "engine/drawing/Image.h"
#include "game/Prelude.h"

/// A star that flashes once, each time that it appears.
class StarIcon : public Component
{
    DESCRIBE(StarIcon, Component, shineImage)

protected:
    void OnEnabled() override;
    void OnDisabled() override;

private:
    Weak<Image> shineImage;
    AnimationSlot flash;
};
