#pragma once

#include "engine/scene/Layers.h"
#include "engine/scene/Node.h"

namespace Q7NModule::Utility
{

/// To the parent's origin, as large as it is and unturned.
inline void SetDefault(Engine::Node& trans)
{
    trans.SetLocalPosition({});
    trans.SetScale(1);
    trans.SetLocalRotation({});
}

/// The node and all below.
inline void ChangeLayersRecursively(Engine::Node& trans, int layer) { trans.SetLayerBelow(layer); }
inline void ChangeLayersRecursively(Engine::Node& trans, std::string_view name) { trans.SetLayerBelow(Engine::Layers::Number(name)); }

/// "Board/Row/Cell"
inline std::string GetFullName(const Engine::Node& trans) { return trans.Path(); }

/// From the rectangle's lower left to its upper right corner in the world; a size may be negative when it is turned.
inline Engine::Rect GetBounds(const Engine::Node& rt)
{
    const Engine::Rect local = rt.LocalRect();
    const Engine::Vector3 from = rt.ToWorld({local.x, local.y}), to = rt.ToWorld({local.Right(), local.Top()});
    return {from.x, from.y, to.x - from.x, to.y - from.y};
}

}
