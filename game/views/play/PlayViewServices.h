#pragma once

#include "game/Prelude.h"
#include "match3/model/IPlayGameController.h"

namespace Custom
{

/// What the play view asks of rooms that stand on top of it. Each installs its answer at start-up; a level is played without them.
struct PlayViewServices
{
    /// The story that comes before this level.
    static inline std::function<Task<>()> ShowStory = [] { return Task<>::Done(); };
};

}
