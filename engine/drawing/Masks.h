#pragma once

#include "engine/drawing/Renderer.h"
#include "engine/drawing/Sprite.h"

namespace Engine
{

/// Cuts its node and all below at the node's rectangle, as a scroll view does.
class Clip : public Component
{
    DESCRIBE(Clip, Component, margins)

protected:
    void OnDraw(DrawList& list) override;

private:
    Border margins; // inwards
};

/// Cuts what is below its node by the shape of the image on the node itself.
class ShapeClip : public Component
{
    DESCRIBE(ShapeClip, Component, isImageShown, isInverted)

public:
    void SetImageShown(bool value) { isImageShown = value; }
    void SetInverted(bool value) { isInverted = value; }

protected:
    void OnDraw(DrawList& list) override;

private:
    bool isImageShown = true, isInverted = false;
};

/// A shape that cuts sprites whose material has a mask: those in its own screen or popup (its outermost canvas), or, when it lies in the
/// world, those in the world. Several of one screen join into one.
class SpriteMask : public Component
{
    DESCRIBE(SpriteMask, Component, sprite)

public:
    void SetSprite(Ref<Sprite> value) { sprite = std::move(value); }

protected:
    void OnDraw(DrawList& list) override;

private:
    Ref<Sprite> sprite;
};

}
