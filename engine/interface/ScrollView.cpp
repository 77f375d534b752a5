/*
 * Moves a content node within a view by drags, the wheel or a share that is set. A drag remembers
 * where it began and places the content from there; once it ends, OnLateUpdate lets the measured
 * speed run out, draws the content back from beyond its ends and sets the scroll bar. The moves
 * here go through MoveTo, which invokes the binding, and Overflow tells how far the content has
 * passed its end.
 */
#include "engine/interface/ScrollView.h"

#include "engine/core/Clock.h"
#include "engine/drawing/Canvas.h"
#include "engine/input/Input.h"

namespace Engine
{

REGISTER(ScrollView)

Vector2 ScrollView::ToLocal(Vector2 screen) const
{
    const Canvas* canvas = GetNode().GetAbove<Canvas>();
    return ScreenToLocal(GetNode(), screen, canvas ? canvas->GetCamera() : Ptr<Camera>(Camera::Main()));
}

Vector2 ScrollView::Range() const
{
    const Vector2 size = content->Size() * Vector2(content->Scale()), view = GetNode().Size();
    return {std::max(size.x - view.x, 0.f), std::max(size.y - view.y, 0.f)};
}

// Subtracting the result from the content's place brings it back inside. With a view from 0 to 200
// and a content of 500, a low edge at 30 gives 30, and one at -350 gives -350 + 500 - 200 = -50.
Vector2 ScrollView::Overflow() const
{
    const Rect view = GetNode().LocalRect(), inner = content->LocalRect();
    const Vector2 place = content->LocalPosition(), scale = content->Scale();
    const Vector2 low{place.x + inner.x * scale.x, place.y + inner.y * scale.y}, size = content->Size() * scale;
    const auto beyond = [](float low, float size, float viewLow, float viewSize, bool startsHigh)
    {
        if (size <= viewSize) return startsHigh ? low + size - viewLow - viewSize : low - viewLow; // small contents stay at their beginning
        if (low > viewLow) return low - viewLow;
        return std::min(low + size - viewLow - viewSize, 0.f);
    };
    return {isHorizontal ? beyond(low.x, size.x, view.x, view.width, false) : 0,
            isVertical ? beyond(low.y, size.y, view.y, view.height, true) : 0};
}

// Runs from 0 at the left or bottom to 1 at the right or top. Content that fits counts as being at
// the left and at the top.
Vector2 ScrollView::Share() const
{
    const Rect view = GetNode().LocalRect(), inner = content->LocalRect();
    const Vector2 place = content->LocalPosition(), scale = content->Scale(), range = Range();
    return {range.x > 0 ? (view.x - place.x - inner.x * scale.x) / range.x : 0,
            range.y > 0 ? (view.y - place.y - inner.y * scale.y) / range.y : 1};
}

// Solves Share for the place. The speed is cleared, or a glide would carry the content on from
// there.
void ScrollView::SetShare(Vector2 value)
{
    const Rect view = GetNode().LocalRect(), inner = content->LocalRect();
    const Vector2 scale = content->Scale(), range = Range(), place = content->LocalPosition();
    velocity = {};
    MoveTo({isHorizontal ? view.x - inner.x * scale.x - value.x * range.x : place.x,
            isVertical ? view.y - inner.y * scale.y - value.y * range.y : place.y});
}

void ScrollView::MoveTo(Vector2 place)
{
    const Vector3 now = content->LocalPosition();
    if (Vector2(now) == place) return;
    content->SetLocalPosition({place.x, place.y, now.z});
    Moved();
    if (!change.IsEmpty()) change.Invoke(GetNode());
}

void ScrollView::OnPointerDown(PointerEvent&) { velocity = {}; }

void ScrollView::OnBeginDrag(PointerEvent& event)
{
    const float sideways = std::abs(event.position.x - event.start.x), upright = std::abs(event.position.y - event.start.y);
    const bool isAcross = (sideways > upright && !isHorizontal) || (sideways < upright && !isVertical);
    if (handsOnDrags && isAcross) Pointers::HandOnDrag(event);
    else TakeDrag(event);
}

void ScrollView::TakeDrag(const PointerEvent& event)
{
    isDragged = true;
    // Measured in the view's space, not the content's, which moves under the finger.
    grabbed = ToLocal(event.position);
    placeBefore = lastPlace = content->LocalPosition();
}

void ScrollView::OnDrag(PointerEvent& event)
{
    if (!isDragged) return;
    const Vector2 way = ToLocal(event.position) - grabbed;
    MoveTo(placeBefore + Vector2(isHorizontal ? way.x : 0, isVertical ? way.y : 0));
    if (isUnbounded) return;
    // beyond its end it follows less and less
    const Vector2 beyond = Overflow(), view = GetNode().Size();
    // The excess is damped and stays below the view's size: 100 over in a view of 200 gives (1 - 1
    // / 1.275) * 200, about 43.
    const auto give = [this](float over, float size)
    { return isClamped || over == 0 || size <= 0 ? 0 : (1 - 1 / (std::abs(over) * 0.55f / size + 1)) * size * (over > 0 ? 1.f : -1.f); };
    const Vector2 place = content->LocalPosition();
    if (beyond != Vector2()) MoveTo(place - beyond + Vector2(give(beyond.x, view.x), give(beyond.y, view.y)));
}

void ScrollView::OnEndDrag(PointerEvent&) { isDragged = false; }

void ScrollView::OnWheel(float steps)
{
    const Vector2 place = content->LocalPosition(), way = isVertical ? Vector2(0, -steps * 60) : Vector2(steps * 60, 0);
    MoveTo(place + way);
    const Vector2 beyond = Overflow();
    // The wheel has no spring: the excess is taken off at once.
    MoveTo(Vector2(content->LocalPosition()) - beyond);
}

void ScrollView::OnDisabled()
{
    isDragged = false;
    velocity = {};
}

/// Also when only a button in it hears of the touch.
static bool IsTouchedNow(const Node& view)
{
    return std::ranges::any_of(Input::Touches(), [&](const Touch& touch)
    {
        const Node* at = touch.phase == Touch::Phase::Began ? Pointers::Top(touch.position) : nullptr;
        while (at && at != &view) at = at->Parent();
        return at != nullptr;
    });
}

void ScrollView::OnLateUpdate()
{
    if (!content) return;
    const float time = Frame.RealDelta;
    if (time <= 0) return;
    if (velocity != Vector2() && IsTouchedNow(GetNode())) Stop();
    const Vector2 place = content->LocalPosition();
    if (isDragged)
    {
        const Vector2 now = (place - lastPlace) / time;
        // Smoothed: in a frame of 0.02 seconds a fifth of the new speed is mixed in, so a finger
        // that rests before it lifts leaves little glide.
        velocity = hasInertia ? Lerp(velocity, now, std::min(time * 10, 1.f)) : Vector2();
    }
    else
    {
        const Vector2 beyond = Overflow();
        Vector2 next = place;
        const auto advance = [&](float& at, float& speed, float over)
        {
            if (over != 0)
            {
                speed = 0;
                // The part taken back depends on the time passed, not on the number of frames:
                // elasticity 0.1 and 0.02 seconds give 1 - exp(-0.2), about 18%. The last half
                // unit goes at once, as shrinking by parts would never quite arrive.
                at -= isClamped || std::abs(over) < 0.5f ? over : over * (1 - std::exp(-time / std::max(elasticity, 1e-3f)));
                return;
            }
            // The deceleration is the part of the speed that is left after one second.
            speed *= std::pow(deceleration, time);
            if (std::abs(speed) < 1) speed = 0;
            at += speed * time;
        };
        advance(next.x, velocity.x, beyond.x);
        advance(next.y, velocity.y, beyond.y);
        MoveTo(next);
    }
    lastPlace = content->LocalPosition();
    if (!bar) return;
    const Vector2 size = content->Size(), view = GetNode().Size();
    const bool isUpright = isVertical;
    // A view of 200 over a content of 500 shows 0.4 of it; at share 0.5 the bar spans 0.3 to 0.7.
    const float visible = std::clamp((isUpright ? view.y / std::max(size.y, 1.f) : view.x / std::max(size.x, 1.f)), 0.05f, 1.f);
    const float low = std::clamp(isUpright ? Share().y : Share().x, 0.f, 1.f) * (1 - visible);
    bar->SetAnchors(isUpright ? Vector2(0, low) : Vector2(low, 0), isUpright ? Vector2(1, low + visible) : Vector2(low + visible, 1));
}

}
