/*
 * Turns the state of the first touch into events for press, hold, drag and release, and reads
 * gestures from them. The pattern manager listens to these events, translates each position into a
 * digit of a three by three field, collects the digits in a text and looks that text up on
 * release.
 */
#include "tools/spare/InputManager.h"

#include "engine/core/Clock.h"
#include "game/data/Define.h"

namespace Toolkit
{

using namespace Engine;
using Q7NPlatform::Diagnostics::Assertion;

REGISTER(InputManager)
REGISTER(InputPatternManager)

const Touch* PrimaryTouch()
{
    // Ids below -1 are passed over. The result points into the input's own list, so use it at once
    // and don't keep it.
    const auto found = std::ranges::find_if(Input::Touches(), [](const Touch& touch) { return touch.id >= -1; });
    return found == Input::Touches().end() ? nullptr : &*found;
}

void InputManager::OnUpdate()
{
    if (Frame.TimeScale <= 0) return;
    UpdateMouseProcess();
    UpdateKeyProcess();
}

void InputManager::UpdateMouseProcess()
{
    const Touch* const touch = PrimaryTouch();
    if (!touch) return;
    const Vector3 before = mousePosition, now = touch->position;
    const bool hasEnded = touch->phase == Touch::Phase::Ended || touch->phase == Touch::Phase::Cancelled;
    if (touch->phase == Touch::Phase::Began && !buttonDown)
    {
        buttonDown = true;
        mousePosition = now;
        onMouseDown(now);
    }
    // The frame of the press goes on from here, so onMouseDown is followed by onMousePress in the
    // same frame.
    if (!buttonDown) return;
    if (hasEnded)
    {
        // Cleared before the listeners are called, so that the gesture is over whatever they do.
        buttonDown = false;
        mousePosition = now;
        onMouseUp(now);
        return;
    }
    onMousePress(mousePosition);
    mousePosition = now;
    if (Distance(before, Input::Pointer()) >= 1e-5f) onMouseDrag(now);
}

void InputManager::UpdateKeyProcess()
{
    if (!Define::IsAndroid() && !Define::IsEditor()) return;
    // A release that comes too early is dropped and does not restart the interval: after one at
    // 10.0, 10.5 is ignored and 10.7 counts.
    if (!Input::WentUp(Key::Escape) || Frame.Time - timeEscape <= timeEscapeInterval) return;
    timeEscape = Frame.Time;
    onEscape();
}

void InputPatternManager::OnStarted()
{
    if (!viewCamera) viewCamera = Camera::Main();
    InputManager::onMouseDown.Add(*this, &InputPatternManager::OnMouseDown);
    InputManager::onMouseDrag.Add(*this, &InputPatternManager::OnMouseDrag);
    InputManager::onMouseUp.Add(*this, &InputPatternManager::OnMouseUp);
}

int InputPatternManager::PatternIndex(Vector3 position) const
{
    const Vector2 way = viewCamera->ScreenToWorld(position) - viewCamera->GetNode().Position(), half = viewCamera->ViewSize() / 2;
    const auto third = [](float at, float edge) { return at < -edge / 3 ? -1 : at < edge / 3 ? 0 : 1; };
    // For a half view of 9 by 6 the columns part at -3 and 3, the rows at -2 and 2, and the places
    // have a radius of 1.5. A touch at (6.5, 4.5) from the middle has column 1 and row 1, lies 0.7
    // from their centre (6, 4), and gives 1 + 3 + 5 = 9.
    const int column = third(way.x, half.x), row = third(way.y, half.y);
    const Vector2 middle = half * (2 / 3.f) * Vector2(float(column), float(row));
    return (way - middle).Length() < (half.x + half.y) / 10 ? column + 3 * row + 5 : -1;
}

void InputPatternManager::OnMouseDown(Vector3 position)
{
    // A press between the places leaves -1 here, which makes drag and release ignore the whole
    // gesture.
    patternIndex = PatternIndex(position);
    if (patternIndex > 0) pattern = std::to_string(patternIndex);
}

void InputPatternManager::OnMouseDrag(Vector3 position)
{
    if (patternIndex < 0) return;
    const int next = PatternIndex(position);
    // The gaps keep the last place, so leaving a place and coming back adds nothing, while 1, 2, 1
    // gives "121".
    if (next < 0 || next == patternIndex) return;
    patternIndex = next;
    pattern += std::to_string(next);
}

void InputPatternManager::OnMouseUp(Vector3 position)
{
    if (patternIndex < 0 || PatternIndex(position) < 0) return;
    // The whole text must match: "1236" does not call what is registered for "123".
    const auto found = map.find(pattern);
    if (found == map.end()) return;
    const Ref<Callback<>> callback = found->second; // it may take itself away
    (*callback)();
}

void InputPatternManager::RegisterPattern(const std::string& pattern, Ref<Callback<>> callback)
{
    if (Assertion::Check(!pattern.empty(), "") && Assertion::Check(bool(callback), ""))
        Instance().map.emplace(pattern, std::move(callback));
}

void InputPatternManager::UnRegisterPattern(const std::string& pattern, const Ref<Callback<>>& callback)
{
    if (!Assertion::Check(!pattern.empty(), "") || !Assertion::Check(bool(callback), "")) return;
    auto& map = Instance().map;
    const auto found = map.find(pattern);
    if (found != map.end() && found->second.Get() == callback.Get()) map.erase(found);
}

}
