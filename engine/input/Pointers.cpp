/*
 * Turns the touches of Input into calls on the components under them. Step gives a touch that
 * began a Held record, with the listeners found by walking up from the topmost node. In later
 * frames it finds the record by the touch's id, passes it to Move, and takes it off the list
 * before End. Hovering and selection are shared by all touches and change hands through Pass.
 * Listeners run in the midst of this and may destroy nodes or lock the screen, which is why
 * records are shared and components are held weakly.
 */
#include "engine/input/Pointers.h"

#include "engine/core/Clock.h"
#include "engine/drawing/Camera.h"
#include "engine/drawing/DrawList.h"
#include "engine/input/Input.h"
#include "engine/input/SecondTap.h"

namespace Engine
{

namespace
{

struct Held
{
    PointerEvent event;
    // Found once, at the press, so a drag stays with its component when the touch has left it.
    Weak<Component> down, click, drag;
    double since = 0;
    bool mayClick = true;
};

std::vector<std::shared_ptr<Held>> held; // a listener that locks the screen empties it
Weak<Component> hovered, selected;
// The pointer stays where the last finger was lifted, and while it is there nothing is hovered
// over. The first value lies off the screen.
Vector2 fingerLeftAt{-1, -1};
bool isEnabled = true;

struct
{
    Vector2 at;
    double time = -1;
    Weak<Node> what;
    bool isGone = false;
} lastTap;

bool IsForgotten(Vector2 screen) { return lastTap.isGone && IsSecondTap(screen); }

template <class Listener> Component* FindAbove(const Node* from)
{
    for (const Node* at = from; at; at = at->Parent())
        for (const Ref<Component>& component : at->Components())
            if (component->IsEnabled() && dynamic_cast<Listener*>(component.Get())) return component.Get();
    return nullptr;
}

/// Tells the component, and those beside it on its node that listen too.
template <class Listener, class Call> void Tell(const Weak<Component>& component, Call&& call)
{
    const Ref<Component> first(component.IfAlive());
    if (!first || !first->HasNode()) return;
    // A copy, as a listener may add or remove components. The parameter refers to the holder's own
    // field, so the check below notices when HandOnDrag puts another there.
    for (const Ref<Component>& one : std::vector(first->GetNode().Components()))
    {
        if (component.IfAlive() != first.Get()) return; // the drag was handed on
        auto* const listener = dynamic_cast<Listener*>(one.Get());
        if (one && listener && (one.Get() == first.Get() || one->IsEnabled())) Guard([&] { call(*listener); });
    }
}

/// From the one that has it to the one that is meant now.
template <class Listener> void Pass(Weak<Component>& holder, Node* top, void (Listener::*leave)(), void (Listener::*enter)())
{
    Component* const next = FindAbove<Listener>(top);
    if (holder.IfAlive() == next) return;
    Tell<Listener>(holder, [=](Listener& listener) { (listener.*leave)(); });
    holder = next;
    Tell<Listener>(holder, [=](Listener& listener) { (listener.*enter)(); });
}

void Hover(Node* top) { Pass(hovered, top, &IPointerHover::OnPointerExit, &IPointerHover::OnPointerEnter); }
void Select(Node* top) { Pass(selected, top, &ISelect::OnDeselect, &ISelect::OnSelect); }

/// What comes to lie under a resting mouse is noticed a little later: looking goes through all that is drawn.
void FollowTheMouse()
{
    if (Input::Pointer() == fingerLeftAt) return;
    constexpr int framesBetweenLooks = 10;
    static Vector2 last;
    // A mouse that moved is followed at once, a resting one only when the frame's number divides
    // by ten.
    if (std::exchange(last, Input::Pointer()) != Input::Pointer() || Frame.Count % framesBetweenLooks == 0)
        Hover(Pointers::Top(Input::Pointer()));
}

void Begin(const Touch& touch)
{
    Node* const top = Pointers::Top(touch.position);
    const auto made = std::make_shared<Held>();
    Held& pointer = *made;
    held.push_back(made);
    pointer.event.id = touch.id;
    pointer.event.position = pointer.event.start = touch.position;
    pointer.event.pressed = top;
    pointer.since = Frame.RealTime;
    pointer.down = FindAbove<IPointerDown>(top);
    pointer.click = FindAbove<IPointerClick>(top);
    pointer.drag = FindAbove<IDrag>(top);
    Hover(top);
    Select(top);
    Tell<IPointerDown>(pointer.down, [&](IPointerDown& listener) { listener.OnPointerDown(pointer.event); });
}

void Move(Held& pointer)
{
    if (!pointer.drag) return;
    PointerEvent& event = pointer.event;
    if (!event.isDragging)
    {
        // On a screen 1080 pixels wide, a touch that strays less than 16.2 pixels is no drag yet.
        // The move that gets there brings both OnBeginDrag and the first OnDrag.
        if ((event.position - event.start).Length() < Pointers::DragThreshold * Screen::Size().x) return;
        event.isDragging = true;
        // Dragging a list by a button in it must not press the button. A component that listens
        // for both still gets its click.
        if (pointer.drag.IfAlive() != pointer.click.IfAlive()) pointer.mayClick = false;
        Tell<IDrag>(pointer.drag, [&](IDrag& listener) { listener.OnBeginDrag(event); });
    }
    Tell<IDrag>(pointer.drag, [&](IDrag& listener) { listener.OnDrag(event); });
}

void End(Held& pointer, bool isCancelled)
{
    PointerEvent& event = pointer.event;
    // Null when cancelled, which rules out OnDrop and OnPointerClick. OnPointerUp and OnEndDrag
    // still come, so that what was begun can be wound up.
    Node* const top = isCancelled ? nullptr : Pointers::Top(event.position);
    // Noted before the listeners run, since a click may close the screen and call ForgetSecondTap.
    // An ignored tap is not noted: it would set isGone back to false and let the next one through.
    if (!IsForgotten(event.position)) lastTap = {event.position, Frame.RealTime, event.pressed};
    Tell<IPointerUp>(FindAbove<IPointerUp>(event.pressed.IfAlive()), [&](IPointerUp& listener) { listener.OnPointerUp(event); });
    if (event.isDragging)
    {
        if (Component* drop = FindAbove<IDrop>(top)) Tell<IDrop>(drop, [&](IDrop& listener) { listener.OnDrop(event); });
        Tell<IDrag>(pointer.drag, [&](IDrag& listener) { listener.OnEndDrag(event); });
    }
    if (pointer.mayClick && pointer.click && top && FindAbove<IPointerClick>(top) == pointer.click.IfAlive())
        Tell<IPointerClick>(pointer.click, [&](IPointerClick& listener) { listener.OnPointerClick(event); });
    if (event.id < 0) return;
    Hover(nullptr); // a finger that left is over nothing
    fingerLeftAt = event.position;
}

}

bool IsSecondTap(Vector2 screen)
{
    constexpr double longestPause = 0.4;
    constexpr float farthest = 72; // points: a button's width
    const float pixels = std::min(Screen::Size().x / 720, Screen::Size().y / 1280); // in a point
    // On 1080 by 2340 pixels a point is min(1.5, 1.83) = 1.5 pixels, so the second tap has to be
    // less than 108 pixels away. The pause counts from the first one's release.
    return Frame.RealTime - lastTap.time < longestPause && (screen - lastTap.at).Length() < farthest * pixels;
}

void ForgetSecondTap(const Node& closing)
{
    const Node* const tapped = lastTap.what.IfAlive();
    // A tapped node that no longer exists counts as closed too.
    if (!tapped || tapped->IsBelow(closing)) lastTap.isGone = true;
}

Node* Pointers::Top(Vector2 screen)
{
    if (IsForgotten(screen)) return nullptr;
    const std::vector<Renderer*>& there = TouchablesAt(screen, 1);
    return there.empty() ? nullptr : &there.front()->GetNode();
}

void Pointers::SetEnabled(bool value)
{
    isEnabled = value;
    if (value) return;
    // The list is emptied first, so a listener that locks the screen again ends nothing twice. A
    // touch that is still down after unlocking stays unheard, as only Began makes a record.
    for (const auto& pointer : std::exchange(held, {})) End(*pointer, true);
}

bool Pointers::IsEnabled() { return isEnabled; }

void Pointers::HandOnDrag(PointerEvent& event)
{
    // The event is known by its address, so the control must pass on the one it was given and not
    // a copy. With no listener further up, nobody gets the drag.
    for (const auto& pointer : held)
        if (&pointer->event == &event && pointer->drag)
        {
            pointer->drag = FindAbove<IDrag>(pointer->drag->GetNode().Parent());
            Tell<IDrag>(pointer->drag, [&](IDrag& listener) { listener.OnBeginDrag(event); });
            return;
        }
}

void Pointers::Step()
{
    if (!isEnabled) return;
    for (const Touch& touch : std::vector(Input::Touches()))
    {
        if (!isEnabled) return;
        if (touch.phase == Touch::Phase::Began)
        {
            Begin(touch);
            continue;
        }
        const auto found = std::ranges::find_if(held, [&](const auto& pointer) { return pointer->event.id == touch.id; });
        if (found == held.end()) continue;
        // Kept alive here, as a listener in Hover or Move may empty the list. The erase below then
        // finds nothing, and End is not run a second time.
        const std::shared_ptr<Held> kept = *found;
        Held& pointer = *kept;
        pointer.event.delta = touch.position - pointer.event.position;
        pointer.event.position = touch.position;
        pointer.event.heldFor = float(Frame.RealTime - pointer.since);
        if (pointer.event.delta != Vector2())
        {
            Hover(Top(touch.position));
            Move(pointer);
        }
        if (touch.phase < Touch::Phase::Ended) continue;
        // out of the list first: listeners may lock the screen
        if (std::erase(held, kept) > 0) End(pointer, touch.phase == Touch::Phase::Cancelled);
    }
    if (held.empty() && Input::Touches().empty()) FollowTheMouse();
    if (Input::Wheel() != 0)
        if (Component* component = FindAbove<IWheel>(Top(Input::Pointer())))
            Tell<IWheel>(component, [](IWheel& listener) { listener.OnWheel(Input::Wheel()); });
}

}
