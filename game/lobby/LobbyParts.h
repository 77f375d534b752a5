#pragma once

#include "engine/core/OrderedList.h"
#include "engine/scene/Node.h"
#include "game/Prelude.h"

/// The names of the templates that features have in one place of the lobby. They are made with the lobby, in this order.
using LobbyParts = OrderedList<std::string()>;

/// Null, and reported, when there is no such template or its root is no T.
Ptr<Node> MakeLobbyPart(const std::string& templateName, Node& parent, bool (*fits)(const Node&));
template <class T> Ptr<T> MakeLobbyPart(const std::string& templateName, Node& parent)
{
    const auto part = MakeLobbyPart(templateName, parent, [](const Node& root) { return root.Get<T>() != nullptr; });
    return part ? part->template Get<T>() : nullptr;
}
