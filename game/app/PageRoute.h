#pragma once

#include "engine/core/Task.h"
#include "game/levels/PageType.h"
#include "game/Prelude.h"

#include <any>

/// What the switcher has to know of a page. Each page enters its own:
///     static const ListEntry route(SwitchSceneManager::Pages, PageType::Edit, [] { return PageRoute{"EditPage"}; });
struct PageRoute
{
    static constexpr const char* MainScene = "MainScene";

    std::string pageName;
    std::string sceneName = MainScene; // a scene of its own holds the page, below a PageParent
    bool needsPools = true;
    std::string_view (*Music)() = nullptr; // is read while the page is made, so that its start holds up no frame

    /// After the page was entered, while the loading screen still stands. On false the player is taken to the lobby.
    std::function<Task<bool>()> WaitUntilReady;

    // For a scene of its own: after it has come into play, and before it is left.
    std::function<Task<>(std::any param)> Load;
    std::function<Task<>()> Unload;

    bool HasOwnScene() const { return sceneName != MainScene; }
};
