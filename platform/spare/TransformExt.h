/*
 * Changes single axes by reading the node's whole vector, replacing the named axes and writing it
 * back. The Add methods go through the setters, so the other axes keep their values.
 */
#pragma once

#include "engine/scene/Node.h"

namespace Vorteq
{

/// Single axes of a node's local place and scale.
struct TransformExt
{
    using Node = Engine::Node;

    static void SetLocalPositionX(Node& tr, float x) { SetLocalPositionXY(tr, x, tr.LocalPosition().y); }
    static void SetLocalPositionY(Node& tr, float y) { SetLocalPositionXY(tr, tr.LocalPosition().x, y); }
    static void SetLocalPositionZ(Node& tr, float z) { tr.SetLocalPosition({tr.LocalPosition().x, tr.LocalPosition().y, z}); }
    // The setters for X and Y both end here, which keeps z: with (1, 2, 3), setting x to 5 gives
    // (5, 2, 3).
    static void SetLocalPositionXY(Node& tr, float x, float y) { tr.SetLocalPosition({x, y, tr.LocalPosition().z}); }
    // Adds to the current place, so repeated calls add up: from x = 2, adding 3 twice gives 8.
    static void AddLocalPositionX(Node& tr, float x) { SetLocalPositionX(tr, tr.LocalPosition().x + x); }
    static void AddLocalPositionY(Node& tr, float y) { SetLocalPositionY(tr, tr.LocalPosition().y + y); }
    static void AddLocalPositionZ(Node& tr, float z) { SetLocalPositionZ(tr, tr.LocalPosition().z + z); }
    static void SetLocalScaleXY(Node& tr, float x, float y) { tr.SetScale({x, y, tr.Scale().z}); }

    /// Null when there is no such child, or it has no such component.
    template <class T> static T* GetChildComponentNamed(const Node& parent, std::string_view path)
    {
        // The component can be changed through the result although the parent is const.
        const Node* child = parent.Find(path);
        return child ? child->Get<T>() : nullptr;
    }
};

}
