#pragma once

#include "engine/scene/Scene.h"

/// By its whole path, in whichever scene it is.
inline Engine::Node* FindNode(std::string_view path)
{
    for (const Engine::Ref<Engine::Scene>& scene : Engine::Scenes::All())
        if (Engine::Node* const node = scene->Root().Find(path)) return node;
    return Engine::Scenes::Kept().Root().Find(path);
}
