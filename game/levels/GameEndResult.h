#pragma once

#include "game/levels/PlayPageParam.h"

namespace Custom
{

NAMED_ENUM(GameEndReason, WIN,
           MOVE, // no moves are left
           TIME_BOMB,
           CANCEL, // the player left the level
           APP_QUIT)

/// How a level ended. The view fills it, and the page adds the level.
struct GameEndResult
{
    Ref<PlayPageParam> playPageParam;
    GameEndReason endReason = GameEndReason::WIN;
    bool isForced = false; // not by play
    int remainMove = 0; // as the counter shows it
    int bonusCoin = 0; // what the bonus time of a win has paid

    bool IsCleared() const { return endReason == GameEndReason::WIN && !isForced; }
};

}
