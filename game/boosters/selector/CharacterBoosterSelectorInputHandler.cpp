/*
 * Turns drags and clicks into calls on the selector, with x measured on a width of 720 whatever
 * the real screen. A drag starts by resetting the distance and time, adds up signed movement, and
 * is judged at its end by distance against duration. Drag ends and clicks both finish in Turn,
 * where neither direction means the selected character himself.
 */
#include "game/boosters/selector/CharacterBoosterSelectorInputHandler.h"

#include "game/data/Define.h"

using namespace Custom;

REGISTER(CharacterBoosterSelectorInputHandler)

float CharacterBoosterSelectorInputHandler::ConvertToReferenceSize(Vector2 screen) const
{
    // Local x is 0 in the middle, so adding 360 makes the range run from 0 to 720.
    return ScreenToLocal(GetNode(), screen, Camera::Main()).x + ReferenceScreenWidth / 2;
}

void CharacterBoosterSelectorInputHandler::OnBeginDrag(PointerEvent& event)
{
    dragDist = 0;
    prevDragPos = ConvertToReferenceSize(event.position);
    dragStartTime = Frame.Time;
    if (moveOnDrag) selectorHolder->OnDragStart();
}

void CharacterBoosterSelectorInputHandler::OnDrag(PointerEvent& event)
{
    const float x = ConvertToReferenceSize(event.position), delta = x - std::exchange(prevDragPos, x);
    dragDist += delta;
    if (!moveOnDrag || delta == 0) return;
    const float scrollDist = std::abs(delta) / ReferenceScreenWidth;
    // A side is the target only while the movement and the total agree. After 100 to the right and
    // 30 back, delta is -30 but dragDist is 70, so the marshes return to their own anchors.
    if (delta > 0 && dragDist > 0) selectorHolder->ScrollToRight(scrollDist);
    else if (delta < 0 && dragDist < 0) selectorHolder->ScrollToLeft(scrollDist);
    else selectorHolder->ScrollToOrigin(scrollDist);
}

void CharacterBoosterSelectorInputHandler::OnEndDrag(PointerEvent&)
{
    const auto seconds = float(Frame.Time - dragStartTime);
    // The required distance grows by 200 a second up to 360: a drag of 0.5 s must exceed 100.
    // Below ForceDragTime it is 0, yet a distance of exactly 0 still turns nothing.
    const float threshold = seconds < ForceDragTime ? 0 : std::min(200 * seconds, ReferenceScreenWidth / 2);
    const float distance = std::exchange(dragDist, 0.f);
    if (Define::IsEditor()) Q7NLogger::Log("End Drag (dist: {0:.1f} / time: {1:.1f}s / valid dist: {2})", distance, seconds, threshold);
    Turn(distance > threshold, distance < -threshold);
}

void CharacterBoosterSelectorInputHandler::OnPointerClick(PointerEvent& event)
{
    // Without this, a release that also counts as a click could turn the carousel a second time.
    if (event.isDragging) return;
    const float x = ConvertToReferenceSize(event.position);
    if (Define::IsEditor()) Q7NLogger::Log("Click: {0} (=> {1})", event.position.x, x);
    // The band from 270 to 450, around the middle at 360, belongs to the selected character.
    Turn(x < 270, x > 450);
}

void CharacterBoosterSelectorInputHandler::Turn(bool isBack, bool isOn)
{
    if (!isBack && !isOn) return selectorHolder->SelectThis();
    if (isBack) selectorHolder->SelectPrev();
    else selectorHolder->SelectNext();
    CharacterBoosterSelector::PlaySwipeSound();
}
