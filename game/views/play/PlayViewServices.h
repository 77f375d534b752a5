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

    /// Moves that a player gets who comes back after a long time; asked for until they were added.
    static inline std::function<int()> WelcomeBackMoves = [] { return 0; };
    static inline std::function<void()> OnWelcomeBackMovesAdded = [] {};
};

}
