/*
 * Starts tweens that bring a renderer's colour, an opacity or an image's fill to a target value.
 */
#pragma once

#include "engine/animation/Tween.h"
#include "engine/core/Vector.h"

namespace Engine
{

class Image;
class Opacity;
class Renderer;

Tween& ColorTo(Renderer& renderer, Color color, float duration);
Tween& FadeTo(Renderer& renderer, float alpha, float duration);
Tween& FadeTo(Opacity& opacity, float alpha, float duration);
Tween& FillTo(Image& image, float fill, float duration);

}
