#pragma once

#include "game/levels/PlayPageParam.h"

/// What the player has just done, for the lobby that he comes back to.
struct LevelPageParameters
{
    int previousLevelIndex = 0;
    bool goToNextLevel = false;
    bool isCleared = false;
    Custom::LevelPlayMode lastPlayMode = Custom::LevelPlayMode::Normal;
};
