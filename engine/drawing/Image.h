#pragma once

#include "engine/drawing/Renderer.h"
#include "engine/drawing/Sprite.h"

namespace Engine
{

/// Filled images show a share of themselves: from the left, the right, below, above, or as a clock's hand passes from the top.
/// A sprite with borders is sliced too, but for the clock.
NAMED_ENUM(ImageMode, Simple, Sliced, Tiled, Filled)
NAMED_ENUM(FillFrom, Left, Right, Bottom, Top, Clockwise, CounterClockwise)

/// A sprite on the board or in the interface. It fills its node's rectangle; on a node without a size it has its own, around
/// the sprite's pivot. Without a sprite it is a plain rectangle of its colour.
class Image : public Renderer
{
    DESCRIBE(Image, Renderer, sprite, mode, fill, fillFrom, keepAspect, flipX, flipY)

public:
    Ptr<Sprite> GetSprite() const { return sprite; }
    void SetSprite(Ref<Sprite> value) { sprite = std::move(value); }
    void SetSprite(std::string_view name) { sprite = Sprite::Named(name); }

    ImageMode Mode() const { return mode; }
    void SetMode(ImageMode value) { mode = value; }
    float Fill() const { return fill; } // 0 to 1
    void SetFill(float value) { fill = value; }
    void SetFillFrom(FillFrom value) { fillFrom = value; }
    void SetKeepAspect(bool value) { keepAspect = value; }
    void SetFlip(bool x, bool y)
    {
        flipX = x;
        flipY = y;
    }

    /// Gives the node's rectangle the size of the sprite.
    void SetNativeSize();

    void Draw(Painter& painter) override;
    Rect Bounds() const override;

private:
    void DrawSliced(Painter& painter, const Rect& place, const Rect& shown) const;
    void DrawTiled(Painter& painter, const Rect& place) const;
    void DrawFilled(Painter& painter, const Rect& place) const;
    void DrawClock(Painter& painter, const Rect& place) const;

    Ref<Sprite> sprite;
    ImageMode mode = ImageMode::Simple;
    float fill = 1;
    FillFrom fillFrom = FillFrom::Left;
    bool keepAspect = false, flipX = false, flipY = false;
};

}
