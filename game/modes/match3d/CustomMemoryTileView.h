#pragma once

#include "engine/animation/Tween.h"
#include "engine/drawing/Image.h"
#include "game/Prelude.h"

namespace Custom::Match3D
{

/// A slot of the tray: it gives way under a sweet that lands, has a shadow below the one that lies there, and glows while it is the only
/// one that is left.
class CustomMemoryTileView final : public Component
{
    DESCRIBE(CustomMemoryTileView, Component, warning, shadow)

public:
    void Init();
    void Bounce();
    void SetWarning(bool isOn);
    void SetShadow(bool isOn);

private:
    Weak<Image> warning, shadow;
    AnimationSlot warningTween, shadowTween, bounce;
};

}
