/*
 * Hands out the two mini games through their common base.
 */
#pragma once

#include "game/modes/minigame/MiniGame.h"

struct MiniGames
{
    static MiniGame& First();
    static MiniGame& Second();
};
