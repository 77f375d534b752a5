/*
 * Keeps a list of touched objects for each touch id and reads gestures from its length. A touch
 * that begins toggles the object under it, a moving one looks for a second object, and an ending
 * one reports if exactly one is selected. The three Update methods differ in which pointers they
 * follow and in how they choose the id; the shared steps do the rest. Reporting copies the list
 * and leaves it in place, so the selection outlasts the gesture until something removes it.
 */
#include "match3/view/InputHandler.h"

#include "engine/drawing/Camera.h"
#include "engine/physics/Collider.h"

namespace Gildrake::View
{

using namespace Engine;

// Gives null both when there is no main camera and when no collider lies at the point; callers
// treat the two alike, as touching nothing.
Ptr<Node> InputHandler::Raycast(Vector2 screenPosition)
{
    const Camera* camera = Camera::Main();
    const Collider* hit = camera ? Physics2D::At(camera->ScreenToPlane(screenPosition)) : nullptr;
    return hit ? &hit->GetNode() : nullptr;
}

void InputHandler::AddObject(const std::string& touchId, Node& go)
{
    // An object is listed once at most. Drag relies on this: hitting the first object again must
    // not make the count two.
    if (!HasObject(touchId, go)) touchInfos[touchId].emplace_back(&go);
}

void InputHandler::RemoveObject(const std::string& touchId, const Node& go)
{
    const auto touch = touchInfos.find(touchId);
    // Entries are compared by the living node, so one whose node is gone matches nothing here. It
    // stays in the list and still counts in GetSelectedObjectCount.
    if (touch != touchInfos.end()) std::erase_if(touch->second, [&](const Weak<Node>& one) { return one.IfAlive() == &go; });
}

void InputHandler::RemoveSelectObject(const std::string& touchId, int i)
{
    const auto touch = touchInfos.find(touchId);
    // The cast turns a negative index into a huge one, so this single comparison refuses both
    // ends: -1 is ignored just like an index past the last entry.
    if (touch != touchInfos.end() && size_t(i) < touch->second.size()) touch->second.erase(touch->second.begin() + i);
}

bool InputHandler::HasObject(const std::string& touchId, const Node& go) const
{
    const auto touch = touchInfos.find(touchId);
    return touch != touchInfos.end() && std::ranges::any_of(touch->second, [&](const Weak<Node>& one) { return one.IfAlive() == &go; });
}

int InputHandler::GetSelectedObjectCount(const std::string& touchId) const
{
    const auto touch = touchInfos.find(touchId);
    return touch == touchInfos.end() ? 0 : int(touch->second.size());
}

void InputHandler::Toggle(const std::string& touchId, Vector2 screenPosition)
{
    const Ptr<Node> hit = Raycast(screenPosition);
    if (!hit) return;
    // Touching a selected object again takes it out. If it was the only one, the count is then 0
    // and the end of that touch reports nothing.
    if (HasObject(touchId, *hit)) RemoveObject(touchId, *hit);
    else AddObject(touchId, *hit);
}

/// A quick finger is far away by the next frame: what counts is the first object on its way.
std::optional<TouchData> InputHandler::Drag(const std::string& touchId, Vector2 screenPosition)
{
    constexpr int looks = 16; // from one end of a board to the other, two a tile
    const Camera* camera = Camera::Main();
    const auto touch = touchInfos.find(touchId);
    // The search needs exactly one selected object that is still alive, since its position is
    // where the way begins. With two already selected it is skipped, and the same pair is reported
    // again below.
    if (camera && touch != touchInfos.end() && touch->second.size() == 1 && touch->second[0])
    {
        const Vector2 from = camera->WorldToScreen(touch->second[0]->Position());
        // Samples run from the first object's centre, not from the finger's last position. With
        // the finger 160 pixels away they lie 10 apart, and i = 16 is the finger's own place. The
        // loop stops once a second object is in, so a third one further along isn't selected.
        for (int i = 1; i <= looks && touch->second.size() == 1; ++i)
            if (const Ptr<Node> hit = Raycast(from + (screenPosition - from) * (float(i) / looks))) AddObject(touchId, *hit);
    }
    return Report(touchId, 2);
}

// The count must be above zero. An unknown id counts as 0, so asking for 0 would pass the check
// with no entry to read from.
std::optional<TouchData> InputHandler::Report(const std::string& touchId, int count) const
{
    if (GetSelectedObjectCount(touchId) != count) return {};
    return TouchData{touchId, touchInfos.find(touchId)->second};
}

std::string InputHandler::TakeTouchId(std::string otherwise)
{
    // The saved id is handed out once: the exchange empties it, and the next call falls back to
    // its argument.
    std::string saved = std::exchange(savedTouchId, {});
    return saved.empty() ? otherwise : saved;
}

// ---- one pointer

std::optional<TouchData> EditorTouch::Update()
{
    if (IsCovered()) return {};
    const std::string touchId = TakeTouchId(TOUCH_ID);
    const auto& touches = Input::Touches();
    const auto pointer = std::ranges::find_if(touches, [](const Touch& touch) { return touch.id >= -1; });
    if (pointer == touches.end()) return {};

    switch (pointer->phase)
    {
    case Touch::Phase::Began: Toggle(touchId, pointer->position); return {};
    case Touch::Phase::Moved:
    case Touch::Phase::Stationary: return Drag(touchId, pointer->position);
    // After a drag onto a second object the count is 2, so lifting the pointer doesn't report the
    // gesture as a tap as well.
    case Touch::Phase::Ended: return Report(touchId, 1);
    case Touch::Phase::Cancelled: RemoveTouchInfo(touchId); return {};
    }
    return {};
}

// ---- fingers

std::optional<TouchData> SingleTouch::Update()
{
    if (IsCovered() || Input::Touches().empty()) return {};
    const Touch touch = Input::Touches().front();
    const std::string touchId = TakeTouchId(std::to_string(touch.id));
    switch (touch.phase)
    {
    case Touch::Phase::Began: Toggle(touchId, touch.position); return {};
    case Touch::Phase::Moved: return Drag(touchId, touch.position);
    case Touch::Phase::Ended: return Report(touchId, 1);
    case Touch::Phase::Cancelled: RemoveTouchInfo(touchId); return {};
    // A resting finger lands here and isn't searched for, whereas EditorTouch treats resting like
    // moving.
    default: return {};
    }
}

std::optional<TouchData> MultiTouch::Update()
{
    if (IsCovered()) return {};
    for (const Touch& touch : std::vector(Input::Touches()))
    {
        const std::string touchId = std::to_string(touch.id);
        std::optional<TouchData> finished;
        switch (touch.phase)
        {
        // The saved id is asked for only when a finger comes down, so fingers that are already
        // moving can't use it up.
        case Touch::Phase::Began: Toggle(TakeTouchId(touchId), touch.position); break;
        case Touch::Phase::Moved: finished = Drag(touchId, touch.position); break;
        case Touch::Phase::Ended: finished = Report(touchId, 1); break;
        case Touch::Phase::Cancelled: RemoveTouchInfo(touchId); break;
        default: break;
        }
        if (finished) return finished;
    }
    return {};
}

}
