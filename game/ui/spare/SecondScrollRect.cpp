/*
 * Watches each drag from its own scroll view and, when the drag runs mostly across that view's
 * direction, switches the view off and feeds the drag to the other one until it ends. OnBeginDrag
 * decides once per drag and keeps the answer in scrollOther. BeginOther marks in isOnBegin that
 * the other view has been told, and OnDrag forwards nothing before that.
 */
#include "game/ui/spare/SecondScrollRect.h"

#include "game/Prelude.h"

REGISTER(SecondScrollRect)

void SecondScrollRect::OnCreated()
{
    otherScrollPage = otherScrollRect->GetNode().Get<ScrollPage>();
    myScrollRect = GetNode().Get<ScrollView>();
    myScrollRect->SetHandsOnDrags(false);
    myScrollVertical = myScrollRect->IsVertical();
    if (myScrollVertical && myScrollRect->IsHorizontal())
        Q7NLogger::Log("You have added the SecondScrollRect to a scroll view that already has both directions selected");
    if (myScrollVertical && !otherScrollRect->IsHorizontal()) Q7NLogger::Log("The other scroll rect doesnt support scrolling horizontally");
    if (!myScrollVertical && !otherScrollRect->IsVertical()) Q7NLogger::Log("The other scroll rect doesnt support scrolling vertically");
}

void SecondScrollRect::BeginOther(PointerEvent& event)
{
    isOnBegin = true;
    otherScrollRect->TakeDrag(event);
    if (otherScrollPage) otherScrollPage->OnBeginDrag(event);
}

void SecondScrollRect::OnBeginDrag(PointerEvent& event)
{
    // Measured from where the press started. In a vertical view, 30 sideways and 10 down goes to
    // the other one; a tie stays here.
    const float dx = std::abs(event.position.x - event.start.x), dy = std::abs(event.position.y - event.start.y);
    scrollOther = myScrollVertical ? dx > dy : dy > dx;
    if (!scrollOther) return;
    myScrollRect->SetEnabled(false);
    // Only a vertical view waits for the threshold, counted from here: from x 100 with the default
    // 5, the other view starts at 106, not at 105.
    if (myScrollVertical) beginPos = event.position;
    else BeginOther(event);
}

void SecondScrollRect::OnDrag(PointerEvent& event)
{
    if (!scrollOther) return;
    if (!isOnBegin && std::abs(event.position.x - beginPos.x) > float(orderScrollDragThreshold)) BeginOther(event);
    if (isOnBegin) otherScrollRect->OnDrag(event);
}

void SecondScrollRect::OnEndDrag(PointerEvent& event)
{
    isOnBegin = false;
    beginPos = {};
    // Reads and resets the choice in one go. A drag that stayed with its own view ends here, as
    // that view was never switched off.
    if (!std::exchange(scrollOther, false)) return;
    myScrollRect->SetEnabled(true);
    otherScrollRect->OnEndDrag(event);
    if (otherScrollPage) otherScrollPage->OnEndDrag(event);
}
