/*
 * Registers the drawing components and turns each one's settings into calls on the DrawList when
 * OnDraw reaches it: renderers add themselves, the others group, fade, clip or mask.
 */
#include "engine/drawing/Renderer.h"

#include "engine/drawing/DrawList.h"
#include "engine/drawing/Masks.h"
#include "engine/drawing/Opacity.h"
#include "engine/drawing/Painter.h"
#include "engine/drawing/SortingGroup.h"

namespace Engine
{

REGISTER(Sorted)
REGISTER(Renderer)
REGISTER(SortingGroup)
REGISTER(Opacity)
REGISTER(Clip)
REGISTER(ShapeClip)
REGISTER(SpriteMask)

void Renderer::OnDraw(DrawList& list) { list.Add(*this); }

// Without a material it makes one, and a shared one is replaced by a copy, so changes stay with
// this renderer. Fetch it anew for each change, as a later call may return another object.
Material& Renderer::OwnMaterial()
{
    if (!material) material = Material::Create("");
    else if (material->IsShared()) material = material->Copy();
    return *material;
}

void SortingGroup::OnDraw(DrawList& list) { list.BeginGroup(GetSortingLayer(), SortingOrder(), false); }
void Opacity::OnDraw(DrawList& list) { list.Fade(alpha, isTouchable); }

void Clip::OnDraw(DrawList& list)
{
    const Rect area = GetNode().LocalRect();
    list.ClipTo(GetNode(), {area.x + margins.left, area.y + margins.bottom, area.width - margins.left - margins.right,
                            area.height - margins.bottom - margins.top});
}

void ShapeClip::OnDraw(DrawList& list) { list.ClipToShape(GetNode(), isImageShown, isInverted); }
void SpriteMask::OnDraw(DrawList& list)
{
    if (sprite) list.AddMask(GetNode(), *sprite);
}

}
