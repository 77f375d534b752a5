#pragma once

#include "engine/resources/Resources.h"
#include "game/data/Difficulty.h"
#include "game/Prelude.h"

namespace Custom
{

/// What loading and holding a level needs to know from other rooms. Each installs its answer at start-up; these hold without it.
struct LevelServices
{
    // ---- data sets
    static constexpr const char* MasterSetName = "MASTER";
    static inline std::function<std::string()> CurrentLevelSetName = [] { return MasterSetName; };

    /// A file of an asset bundle. Downloaded copies come before those that ship with the game.
    template <class T> static Ref<T> LoadAsset(const std::string& bundleName, const std::string& path) { return Resources::Load<T>(path); }

    // ---- the player and the lobby
    static inline std::function<void(int)> SetMaxLevel = [](int) {}; // the last level of the map

    // ---- interrupted levels
    static inline std::function<bool()> NeedToRecoverGameData = [] { return false; };
    static inline std::function<void(IGameController&, std::string_view levelBytes)> RecoverLevel;
    static inline std::function<Ref<Object>()> CreateGameSaveManager = [] { return Ref<Object>(); };

    // ---- views
    /// Makes copies of the template with this name ahead of their use.
    static inline std::function<Task<>(std::string name, int count)> WarmUpViews = [](std::string, int) { return Task<>::Done(); };
};

}
