#pragma once

#include "game/levels/GameSaveData.h"
#include "game/levels/PlayPageParam.h"

namespace GameSave
{

/// The level in which the program ended last time, from the start until it runs again or is given up. GameSaveManager reads it.
class InterruptedLevel
{
public:
    static bool IsWaiting() { return saved.has_value(); }
    static const GameSaveData* Saved() { return saved ? &*saved : nullptr; } // whoever keeps something in it takes it from here
    static Ref<Custom::PlayPageParam> CreateParam();

    static void Keep(GameSaveData level) { saved = std::move(level); }
    static bool Forget() { return std::exchange(saved, std::nullopt).has_value(); } // whether there was one

private:
    [[clang::no_destroy]] static inline std::optional<GameSaveData> saved;
};

}
