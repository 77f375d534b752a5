#pragma once

#include "engine/drawing/Renderer.h"

namespace Engine
{

/// While it lives, a node and all below are drawn on another layer and order, free of the clips above them. The node stays where it is
/// in its tree, and what it had of its own is left as it was.
///     const Lift aboveCurtain(button, SortingLayer::Front, order + 1000);
/// One that lasts beyond a function is a field: `lift = Lift(node, …)`, and `lift = {}` lets it down.
class Lift
{
public:
    Lift() = default;
    /// Touches go through what is not touchable, to the curtain behind it.
    Lift(Node& node, SortingLayer layer, int order, bool isTouchable = true);
    Lift(Lift&& other) noexcept : lifter(std::exchange(other.lifter, nullptr)) {}
    Lift& operator=(Lift other) noexcept
    {
        std::swap(lifter, other.lifter);
        return *this;
    }
    ~Lift();

    explicit operator bool() const { return bool(lifter); }

private:
    Weak<Component> lifter;
};

}
