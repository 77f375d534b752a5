#pragma once

#include "engine/core/DateTime.h"
#include "engine/core/Vector.h"
#include "game/rules/definition/CustomGlobalSettings.h"

namespace Custom
{

/// What the rules need of rooms above them. Each installs its answer at start-up; these hold without it.
struct RuleServices
{
    // ---- the character at the side of the board, and the boosters that he throws
    struct Character
    {
        static inline std::function<bool()> IsActivated = [] { return false; };
        static inline std::function<BoosterGlobalSettingIndex()> SelectedBoosterIndex = [] { return CustomCharacterBoosterIndex::Red; };
        static inline std::function<int()> CreatedBoosterCount = [] { return 0; }; // how often he has thrown in this level

        /// He throws: counts it, empties his gauge and ends with his animation.
        static inline std::function<Task<>()> OnUseBooster = [] { return Task<>::Done(); };
        static inline std::function<void()> OnAfterBoosterStep = [] {}; // he may hand over the next ones
        static inline std::function<void()> UpdateView = [] {};

        /// Where in the world what he throws begins to fly; nothing when he is not to be seen.
        static inline std::function<std::optional<Vector3>()> ThrowStart = [] { return std::optional<Vector3>(); };
    };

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
