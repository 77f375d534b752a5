#pragma once

#include "engine/resources/Resources.h"
#include "game/data/Difficulty.h"
#include "game/Prelude.h"

namespace Custom
{

/// What loading and holding a level needs to know from other rooms. Each installs its answer at start-up; these hold without it.
struct LevelServices
{
    /// A file of an asset bundle. Downloaded copies come before those that ship with the game.
    template <class T> static Ref<T> LoadAsset(const std::string& bundleName, const std::string& path) { return Resources::Load<T>(path); }

    // ---- interrupted levels
    static inline std::function<bool()> NeedToRecoverGameData = [] { return false; };
    static inline std::function<void(IGameController&, std::string_view levelBytes)> RecoverLevel;
    static inline std::function<Ref<Object>()> CreateGameSaveManager = [] { return Ref<Object>(); };
};

}
