#pragma once

#include "engine/resources/Resources.h"
#include "game/data/Difficulty.h"
#include "game/Prelude.h"

namespace Custom
{

/// What loading and holding a level needs to know from other rooms. Each installs its answer at start-up; these hold without it.
struct LevelServices
{
    // ---- interrupted levels
    static inline std::function<bool()> NeedToRecoverGameData = [] { return false; };
    static inline std::function<void(IGameController&, std::string_view levelBytes)> RecoverLevel;
    static inline std::function<Ref<Object>()> CreateGameSaveManager = [] { return Ref<Object>(); };
};

}
