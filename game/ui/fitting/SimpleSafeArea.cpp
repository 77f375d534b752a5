/*
 * Turns the band at the notch or at the bottom into a distance, and moves or resizes the node by
 * it. On creation a node stores its template's position and size, applies the distance and joins a
 * shared list. The test setters refit that whole list through ApplyForce, which restores the
 * stored values first because Apply adds to what it finds.
 */
#include "game/ui/fitting/SimpleSafeArea.h"

#include "engine/drawing/Camera.h"
#include "game/data/Define.h"

REGISTER(SimpleSafeArea)

static void RaiseEdges(Node& rect, float bottom, float top)
{
    // The pivot moves by its share of both shifts: with a pivot of 0.5, bottom 0 and top 40, the
    // height grows by 40 and the position by 20, so the bottom edge stays.
    rect.SetSizeDelta(rect.SizeDelta() + Vector2(0, top - bottom));
    rect.SetAnchoredPosition(rect.AnchoredPosition() + Vector3(0, Lerp(bottom, top, rect.Pivot().y)));
}

bool SimpleSafeArea::IsTesting() { return Define::IsTesting(); }

float SimpleSafeArea::SizeDifferenceUp()
{
    if (!sizeDifferenceUp) sizeDifferenceUp = Screen::Size().y - Screen::SafeArea().Top();
    return *sizeDifferenceUp;
}

float SimpleSafeArea::SizeDifferenceDown()
{
    if (!sizeDifferenceDown) sizeDifferenceDown = Screen::SafeArea().y;
    return *sizeDifferenceDown;
}

void SimpleSafeArea::OnCreated()
{
    originPos = GetNode().AnchoredPosition();
    originSizeDelta = GetNode().SizeDelta();
    Apply();
    all.push_back(this);
}

void SimpleSafeArea::ApplyForceAll()
{
    for (size_t i = 0; i < all.size(); ++i) Guard([&] { all[i]->ApplyForce(); });
}

void SimpleSafeArea::ApplyForce()
{
    GetNode().SetAnchoredPosition(originPos);
    GetNode().SetSizeDelta(originSizeDelta);
    Apply();
}

void SimpleSafeArea::Apply()
{
    const float band = move == Pivot::DownNotch ? SizeDifferenceDown() : SizeDifferenceUp();
    // Converts pixels to a screen 1280 high: a band of 90 on 2400 gives 48, and the default
    // sensitivities make it 38.4.
    const float value = band * (1280 / Screen::Size().y) * (sensitivity * GlobalSensitivity());
    if (type == Type::Move) MoveUI(GetNode(), value);
    else if (type == Type::Expand) ExpandUI(GetNode(), value);
    else if (type == Type::Shrink) ShrinkUI(GetNode(), value);
}

void SimpleSafeArea::MoveUI(Node& rect, float value) const
{
    rect.SetAnchoredPosition(rect.AnchoredPosition() + Vector3(0, move == Pivot::DownNotch ? value : -value));
}

void SimpleSafeArea::ExpandUI(Node& rect, float value) const
{
    // Offset moves the edge away from the notch: the bottom one for UpNotch, the top one for
    // DownNotch. ShrinkUI moves the edge at the notch instead.
    if (targetValue == TargetValue::Size) rect.SetSizeDelta(rect.SizeDelta() + Vector2(0, value));
    else if (targetValue == TargetValue::Offset) move == Pivot::DownNotch ? RaiseEdges(rect, 0, value) : RaiseEdges(rect, -value, 0);
}

void SimpleSafeArea::ShrinkUI(Node& rect, float value) const
{
    if (targetValue == TargetValue::Size) rect.SetSizeDelta(rect.SizeDelta() - Vector2(0, value));
    else if (targetValue == TargetValue::Offset) move == Pivot::DownNotch ? RaiseEdges(rect, value, 0) : RaiseEdges(rect, 0, -value);
}
