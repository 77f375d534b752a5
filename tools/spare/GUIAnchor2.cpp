/*
 * Moves and stretches a node when the screen's shape differs from the one it was laid out for.
 * Place and scale are noted at creation, then two passes run: the first shifts along x by the
 * change of width, the second along y by the change of height. Where the second sets a position,
 * it replaces that of the first.
 */
#include "tools/spare/GUIAnchor2.h"

#include "engine/core/Log.h"
#include "engine/scene/Node.h"
#include "platform/consent/ScreenOrientation.h"

namespace Toolkit
{

using namespace Engine;

REGISTER(GUIAnchor2)

bool GUIAnchor2::IsPortrate()
{
    namespace Consent = Q7NModule::VQConsent;
    return !Consent::PopupUtility::IsLandscape(Consent::ScreenOrientationProvider().GetOrientation());
}

void GUIAnchor2::OnCreated()
{
    // Noted before the first adjustment: every new position is reckoned from here, so repeated
    // shifts don't add up.
    position = GetNode().Position();
    localScale = GetNode().Scale();
    RecalcLayout();
}

void GUIAnchor2::RecalcLayout()
{
    if (!viewCamera)
    {
        if ((anchor.left && anchor.right) || (anchor.top && anchor.bottom)) Log::Warning("Invalid Camera !!!");
        viewCamera = Camera::Main();
    }
    aspect = IsPortrate() ? 2 / 3.f : 1.5f;
    const Vector2 view = viewCamera->ViewSize();
    float seen = view.x / view.y;
    // Turns a view that lies the other way than the layout: 0.8 seen against 1.5 becomes 1.25.
    if ((aspect > 1 && seen < 1) || (aspect < 1 && seen > 1)) seen = 1 / seen;
    if (seen == aspect || seen <= range.min || seen >= range.max) return;
    RecalcLayoutNormal(seen);
    RecalcLayoutOrthgraphic(seen);
}

void GUIAnchor2::RecalcLayoutNormal(float cameraAspect)
{
    // With a view height of 10 and a rate of 1, a layout of 1.5 seen at 1.2 gives 5 * 0.3 = 1.5,
    // the loss of half the width. On a wider screen it is negative and moves things outwards.
    const float middle = viewCamera->GetNode().Position().x, edge = rate * viewCamera->ViewSize().y / 2 * (aspect - cameraAspect);
    float x = position.x;
    if (anchor.left && anchor.right) x = (position.x - middle) * cameraAspect / aspect * rate + middle;
    else if (anchor.left) x += edge;
    else if (anchor.right) x -= edge;
    if (anchor.left || anchor.right) GetNode().SetPosition({x, position.y, position.z});

    const float stretch = rate * cameraAspect / aspect;
    if (scale == eScaleType::ALL) GetNode().SetScale(GetNode().Scale() * stretch);
    if (scale == eScaleType::HORIZON) GetNode().SetScale({localScale.x * stretch, localScale.y, localScale.z});
}

void GUIAnchor2::RecalcLayoutOrthgraphic(float cameraAspect)
{
    // On a wider screen the result of the pass before stays.
    if (aspect <= cameraAspect) return;
    const float middle = viewCamera->GetNode().Position().y, edge = (aspect / cameraAspect - 1) * viewCamera->ViewSize().y / 2 * rate;
    float y = position.y;
    if (anchor.top && anchor.bottom) y = rate * ((position.y - middle) * aspect / cameraAspect) + middle;
    else if (anchor.top) y += edge;
    else if (anchor.bottom) y -= edge;
    // such a camera shows as much from left to right as before: there the thing goes back to its place
    if (anchor.top || anchor.bottom) GetNode().SetPosition({position.x, y, position.z});

    const float stretch = aspect * rate / cameraAspect;
    if (scale == eScaleType::ORTH_ALL) GetNode().SetScale(GetNode().Scale() * stretch);
    if (scale == eScaleType::ORTH_HORIZON) GetNode().SetScale({localScale.x, localScale.y * stretch, localScale.z});
}

}
