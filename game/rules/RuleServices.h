#pragma once

#include "engine/core/DateTime.h"
#include "game/Prelude.h"

namespace Custom
{

/// What the rules need of rooms above them. Each installs its answer at start-up; these hold without it.
struct RuleServices
{
    // ---- how the player is doing
    struct Player
    {
        static inline std::function<DateTime()> Now = [] { return DateTime::Now(); };

        // The event of the master character.
        static inline std::function<bool()> IsMaster = [] { return false; };
        static inline std::function<int()> WinStreakCountAfterActivated = [] { return 0; };

        static inline std::function<bool()> IsCascadingTestMode = [] { return false; }; // a developer's switch
    };
};

}
