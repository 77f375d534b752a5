#pragma once

#include "game/Prelude.h"
#include "match3/abilities/HitAbility.h"
#include "match3/model/HitResult.h"

namespace Custom
{

// What the game's blockers have in common where they differ from the framework's.

/// The same answer, but a hit that was taken goes no deeper.
constexpr HitResult AddPreventIfCan(HitResult result) { return {result.Changed, result.Destroyed, result.PreventHit || result.Changed}; }

inline bool HitsOneTile(const Ability* ability) { return dynamic_cast<const HitOneTileAbility*>(ability) != nullptr; }

}
