#pragma once

#include "engine/scene/Component.h"
#include "engine/scene/Node.h"

namespace Engine
{

/// A touch as the controls hear of it.
struct PointerEvent
{
    int id = -1; // as in Touch: -1 is the mouse or the left button, -2 the right one
    Vector2 position, start, delta; // on the screen
    bool isDragging = false;
    float heldFor = 0; // seconds since it went down
    Weak<Node> pressed; // the node that was on top when it went down
};

// A component hears of a touch when it, or a node below it, is what is drawn on top there and catches touches. Those of the nearest
// node above that has listeners are told, in their order.
struct IPointerDown
{
    virtual ~IPointerDown() = default;
    virtual void OnPointerDown(PointerEvent& event) = 0;
};
struct IPointerUp
{
    virtual ~IPointerUp() = default;
    virtual void OnPointerUp(PointerEvent& event) = 0;
};
struct IPointerClick
{
    virtual ~IPointerClick() = default;
    virtual void OnPointerClick(PointerEvent& event) = 0;
};
struct IPointerHover
{
    virtual ~IPointerHover() = default;
    virtual void OnPointerEnter() = 0;
    virtual void OnPointerExit() = 0;
};
/// What was pressed last is selected, until a press falls elsewhere.
struct ISelect
{
    virtual ~ISelect() = default;
    virtual void OnSelect() = 0;
    virtual void OnDeselect() = 0;
};
struct IWheel
{
    virtual ~IWheel() = default;
    virtual void OnWheel(float steps) = 0;
};

struct IDrag
{
    virtual ~IDrag() = default;
    virtual void OnBeginDrag(PointerEvent& event) {}
    virtual void OnDrag(PointerEvent& event) = 0;
    virtual void OnEndDrag(PointerEvent& event) {}
};
/// Told before IDrag::OnEndDrag, when something is let go over it.
struct IDrop
{
    virtual ~IDrop() = default;
    virtual void OnDrop(PointerEvent& event) = 0;
};

/// Brings touches to the controls.
class Pointers
{
public:
    /// Without it, whatever is running is ended as cancelled and nothing new is heard.
    static void SetEnabled(bool value);
    static bool IsEnabled();

    /// For a control that finds, as a drag begins, that it is not meant: the next one above that listens takes over.
    static void HandOnDrag(PointerEvent& event);

    /// How far a touch moves before it is a drag, in shares of the screen's width.
    static constexpr float DragThreshold = 0.015f;

    static Node* Top(Vector2 screen); // what would be touched there
    static void Step();
};

}
