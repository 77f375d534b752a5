#pragma once

#include "engine/core/Event.h"
#include "engine/input/Pointers.h"
#include "engine/scene/Binding.h"

namespace Engine
{

/// Moves its content under its rectangle: by drags, with a swing at the end, and by the wheel.
class ScrollView : public Component, public IPointerDown, public IDrag, public IWheel
{
    DESCRIBE(ScrollView, Component, content, isHorizontal, isVertical, hasInertia, isClamped, deceleration, elasticity, bar, change)

public:
    bool HasContent() const { return bool(content); }
    Node& Content() const { return *content; }
    void SetContent(Node& value) { content = &value; }

    /// 0 is the left or lower end, 1 the right or upper one.
    Vector2 Share() const;
    void SetShare(Vector2 value);
    Vector2 Velocity() const { return velocity; } // units a second
    void SetVelocity(Vector2 value) { velocity = value; }
    void Stop() { velocity = {}; }
    void SetInertia(bool value) { hasInertia = value; }
    void SetClamped(bool value) { isClamped = value; } // it cannot be pulled beyond its ends
    void SetUnbounded(bool value) { isUnbounded = value; } // beyond its ends it follows a drag all the way
    void SetHandsOnDrags(bool value) { handsOnDrags = value; } // those across its direction, to what scrolls around it
    bool IsHorizontal() const { return isHorizontal; }
    bool IsVertical() const { return isVertical; }
    void SetDirections(bool horizontal, bool vertical)
    {
        isHorizontal = horizontal;
        isVertical = vertical;
    }
    bool IsDragged() const { return isDragged; }
    Vector2 Overflow() const; // how far the content is beyond its place

    Event<> Moved;

    void TakeDrag(const PointerEvent& event); // whichever way it goes

    void OnPointerDown(PointerEvent& event) override;
    void OnBeginDrag(PointerEvent& event) override;
    void OnDrag(PointerEvent& event) override;
    void OnEndDrag(PointerEvent& event) override;
    void OnWheel(float steps) override;

protected:
    void OnLateUpdate() override;
    void OnDisabled() override;

private:
    Vector2 ToLocal(Vector2 screen) const;
    void MoveTo(Vector2 place);
    Vector2 Range() const; // by how much the content is larger than the view

    Weak<Node> content;
    bool isHorizontal = false, isVertical = true, hasInertia = true, isClamped = false, isUnbounded = false, handsOnDrags = true;
    float deceleration = 0.135f, elasticity = 0.1f; // what is left of the speed after a second; seconds to swing back
    Weak<Node> bar; // a handle in a rectangle beside the content
    Binding change;

    Vector2 grabbed, placeBefore, velocity, lastPlace;
    bool isDragged = false;
};

}
