/*
 * Drags a strip of pages with the first finger and lets it snap to one of them. The press notes
 * where finger and strip stood, the frames after it place the strip anew from these two, and the
 * release chooses between the current page and the target page. Changes of page go through
 * SetScrollIndex, which works out the resting place and tells the listeners.
 */
#include "tools/spare/PageScrollView.h"

#include "engine/core/Clock.h"
#include "engine/core/Log.h"
#include "engine/scene/Binding.h"
#include "tools/spare/InputManager.h"

namespace Toolkit
{

using namespace Engine;

REGISTER(PageScrollView)

void PageScrollView::OnCreated()
{
    GetNode().GetOrAdd<Collider>();
    // These checks just warn; nothing is put right.
    if (itemRoot->Parent() != &GetNode()) Log::Warning("Item Root's Parent must be ScrollView!!!");
    if (Distance(itemRoot->Scale(), {1, 1, 1}) >= 1e-5f) Log::Warning("Item Root's LocalScale must be Vector3.one!!!");
    for (const Weak<Node>& item : items)
        if (item->Parent() != itemRoot.IfAlive()) Log::Warning("Scroll Items Root's Parent must be ItemRoot!!!");
    if (!viewCamera) viewCamera = Camera::Main();
    // Every resting place is reckoned from here, so it is read before OnStarted shows the first
    // page.
    initPosition = itemRoot->LocalPosition();
}

void PageScrollView::OnUpdate()
{
    const Collider* const area = GetNode().Get<Collider>();
    if (Frame.TimeScale == 0 || Frame.Delta == 0 || !viewCamera->GetNode().IsActiveSelf() || !viewCamera->IsEnabled() || !area->IsEnabled())
        return;
    const Touch* const touch = PrimaryTouch();
    if (!touch) return;
    const bool hasEnded = touch->phase == Touch::Phase::Ended || touch->phase == Touch::Phase::Cancelled;
    if (touch->phase == Touch::Phase::Began && !buttonDown)
    {
        buttonDown = true;
        Guard([&] { OnMouseButtonDown(); });
    }
    if (!buttonDown) return;
    if (!hasEnded) return OnMouseButtonPress();
    buttonDown = false;
    OnMouseButtonUp();
}

bool PageScrollView::IsHit() const
{
    // When the collider found under the pointer belongs to another node, the press does not count.
    const Collider* const hit = Physics2D::At(viewCamera->ScreenToPlane(Input::Pointer(), GetNode().Position().z));
    return hit && hit == GetNode().Get<Collider>();
}

Vector3 PageScrollView::PointerPlace() const
{
    return GetNode().ToLocal(viewCamera->ScreenToPlane(Input::Pointer(), GetNode().Position().z));
}

void PageScrollView::Tell(const std::string& message, Event<PageScrollView&>& event)
{
    const std::string page = std::to_string(currentIndex);
    if (targetObject && !message.empty()) Binding(message).Invoke(*targetObject, {&page, 1});
    event(*this);
}

void PageScrollView::OnMouseButtonDown()
{
    if (!IsHit()) return;
    // The snap is stopped before the strip's place is read; otherwise it would go on moving the
    // strip under the finger.
    snap.Stop(true);
    marginLock = true;
    downPosition = currentPosition = PointerPlace();
    rootPosition = itemRoot->LocalPosition();
    Tell(messageScrollBegin, onScrollBegin);
}

int PageScrollView::Neighbour(Vector3 drag) const
{
    const int last = int(items.size()) - 1;
    // With fewer than two pages there is no neighbour. At either end there is one, whatever the
    // direction of the drag.
    if (last < 1) return targetIndex;
    if (currentIndex == 0) return 1;
    if (currentIndex == last) return last - 1;
    const Vector3 here = PlaceOf(currentIndex), way = drag.Normalized();
    // The page that comes in lies against the drag, so its sum is the shorter one: for a drag to
    // the left, a page on the right gives 0 and one on the left gives 2.
    const Vector3 before = (PlaceOf(currentIndex - 1) - here).Normalized() + way,
                  after = (PlaceOf(currentIndex + 1) - here).Normalized() + way;
    return after.Length() > before.Length() ? currentIndex - 1 : currentIndex + 1;
}

void PageScrollView::OnMouseButtonPress()
{
    if (!IsHit()) return;
    currentPosition = PointerPlace();
    Vector3 drag = (currentPosition - downPosition) * scrollSensitivity;
    drag.z = 0;
    const float length = drag.Length();
    if (length < 1e-5f) return;
    if (length <= margin && marginLock) return;
    // The lock opens once in a press, so this is told once and a drag that shrinks below the
    // margin again still moves the strip.
    if (length > margin && std::exchange(marginLock, false)) Tell(messageScroll, onScroll);
    if (items.empty()) return;

    currentIndex = std::min(currentIndex, int(items.size()) - 1);
    targetIndex = Neighbour(drag);
    // Points the way the strip must go to bring the target in. A single page has its axis turned
    // against the drag, so that it counts as pulled away and moves at half the rate.
    Vector3 axis = targetIndex != currentIndex ? PlaceOf(currentIndex) - PlaceOf(targetIndex) : Vector3(defaultDirection);
    if (targetIndex == currentIndex && Dot(axis, drag) > 0) axis = -axis;
    float along = Dot(axis.Normalized(), drag.Normalized());
    // More than 60 degrees off the axis the strip stays where it is.
    if (std::abs(along) < 0.5f) return;
    if (along < 0) along *= 0.5f; // away from the next page it goes with difficulty
    itemRoot->SetLocalPosition(rootPosition + axis.Normalized() * (along * length));
    // With pages 10 apart, a drag of more than 10 towards the target changes the page while the
    // finger is still down.
    if (along < 0 || axis.Length() >= length) return;
    SetScrollIndex(targetIndex, 0);
    // The strip now rests at the new page, so the drag is measured afresh; with the old starting
    // points the way already gone would count twice.
    downPosition = currentPosition;
    rootPosition = itemRoot->LocalPosition();
}

void PageScrollView::OnMouseButtonUp()
{
    if (items.empty()) return;
    int page = currentIndex;
    const Vector3 way = PlaceOf(currentIndex) - PlaceOf(targetIndex), drag = (currentPosition - downPosition) * scrollSensitivity;
    // With pages 10 apart and a rate of 0.25, a drag of more than 2.5 moves on to the target.
    if (Dot(way, drag) > 0 && drag.Length() > way.Length() * bounceBackRate) page = targetIndex;
    // How far the strip is from the page's resting place. The time grows with the root of it: at
    // speed 1, 4 units take 2 seconds and 9 take 3.
    const Vector3 left = itemRoot->LocalPosition() - initPosition + PlaceOf(page);
    SetScrollIndex(page, bounceBackSpeed > 0 ? std::sqrt(left.Length()) / bounceBackSpeed : 0);
}

void PageScrollView::SetScrollIndex(int index, float time)
{
    snap.Stop(true);
    const int page = std::min(index, int(items.size()) - 1);
    // Told before currentIndex changes, so listeners still read the page that is being left.
    if (page != currentIndex) Tell(messageScroll, onScroll);
    currentIndex = targetIndex = page;
    if (items.empty()) return;
    // Strip and page move together, so their difference does not depend on how far the strip is
    // scrolled at the moment.
    Vector3 goal = initPosition + GetNode().ToLocal(itemRoot->Position()) - GetNode().ToLocal(items.at(size_t(page))->Position());
    if (haveExpendSlot) goal.y -= 2;
    // Tested after the 2 units are taken off: page 1 with a goal of (0, 10) ends at y 11, or at 9
    // with haveExpendSlot.
    if (goal.x >= 0 && (goal.y > 10 || page >= 1)) goal.y += 1;
    if (time > 0) snap = MoveLocalTo(*itemRoot, goal, time).SetEase(EaseKind::InOutCubic).OnComplete([this] { ScrollEnd(); });
    else
    {
        itemRoot->SetLocalPosition(goal);
        ScrollEnd();
    }
}

}
