#pragma once

#include "engine/resources/Resources.h"
#include "engine/store/Folders.h"
#include "tests/game/events/apples/Apples.h"

namespace
{

/// What an event of the game has from the start; this one comes with its tests.
struct ApplesInTheGame
{
    ApplesInTheGame()
    {
        using namespace Engine;
        Resources::Add(New<FolderSource>(Folders::Assets().parent_path() / "tests/game/events/apples/assets"),
                       Resources::Priority::Downloaded);
    }
    Apples event;
};

}
