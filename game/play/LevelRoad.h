#pragma once

#include "game/data/PlayPageParam.h"

namespace Custom
{

/// The numbered levels, one after another.
struct LevelRoad
{
    /// Ready to be played; empty when there is none of this number.
    static Ref<PlayPageParam> Level(int oneBasedLevelIndex);

    /// The one after the highest that the player has cleared, or the last one once he has cleared them all.
    static Ref<PlayPageParam> NextLevel();
};

}
