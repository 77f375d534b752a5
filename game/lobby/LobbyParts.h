#pragma once

#include "engine/core/OrderedList.h"
#include "engine/scene/Node.h"

/// The names of the templates that features have in one place of the lobby. They are made with the lobby, in this order.
using LobbyParts = Engine::OrderedList<std::string()>;

/// Null, and reported, when there is no such template or its root is no T.
Engine::Ptr<Engine::Node> MakeLobbyPart(const std::string& templateName, Engine::Node& parent, bool (*fits)(const Engine::Node&));
template <class T> Engine::Ptr<T> MakeLobbyPart(const std::string& templateName, Engine::Node& parent)
{
    const auto part = MakeLobbyPart(templateName, parent, [](const Engine::Node& root) { return root.Get<T>() != nullptr; });
    return part ? part->template Get<T>() : nullptr;
}
