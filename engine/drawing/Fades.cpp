/*
 * Each function hands TweenTo a getter and a setter for one value of a component, along with the
 * target and the duration.
 */
#include "engine/drawing/Fades.h"

#include "engine/drawing/Image.h"
#include "engine/drawing/Opacity.h"

namespace Engine
{

Tween& ColorTo(Renderer& renderer, Color color, float duration)
{
    return TweenTo<Color>(renderer, [&] { return renderer.GetColor(); }, [&](const Color& value) { renderer.SetColor(value); }, color,
                          duration);
}

Tween& FadeTo(Renderer& renderer, float alpha, float duration)
{
    // Works on the alpha alone, where ColorTo sets the whole colour.
    return TweenTo<float>(renderer, [&] { return renderer.GetColor().a; }, [&](const float& value) { renderer.SetAlpha(value); }, alpha,
                          duration);
}

Tween& FadeTo(Opacity& opacity, float alpha, float duration)
{
    return TweenTo<float>(opacity, [&] { return opacity.Alpha(); }, [&](const float& value) { opacity.SetAlpha(value); }, alpha, duration);
}

Tween& FillTo(Image& image, float fill, float duration)
{
    // The fill shows only in the mode Filled, and drawing clamps it to 0 to 1, so values beyond
    // look empty or full.
    return TweenTo<float>(image, [&] { return image.Fill(); }, [&](const float& value) { image.SetFill(value); }, fill, duration);
}

}
