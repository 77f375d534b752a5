#pragma once

#include "engine/core/Random.h"
#include "game/Prelude.h"

namespace Custom
{

/// What kind of target a tile is, from never to most wanted. Kinds that are wanted alike share a value.
enum class FlyawayPriorityGroup : int {
    NeverTarget = -1,
    None = 0,
    NormalPiece = 1,
    Cover = 1,
    Layer = 1,
    Spread = 1,
    MovableBlocker = 2,
    FixedBlocker = 2,
    ColorBlocker = 3,
    SpecialBlocker = 4,
    MostTarget = 5
};

/// How much a flyer wants to land on a tile: first by the group, within it by the number, which begins by chance and takes up bonuses.
struct FlyawayPriority
{
    static constexpr int RandomRange = 10;

    FlyawayPriorityGroup group = FlyawayPriorityGroup::None;
    int priority = 0;

    FlyawayPriority() = default;
    explicit FlyawayPriority(FlyawayPriorityGroup group) : group(group), priority(Random::Range(0, RandomRange)) {}
    FlyawayPriority(FlyawayPriorityGroup group, int priority) : group(group), priority(priority) {}

    auto operator<=>(const FlyawayPriority&) const = default;

    // NeverTarget stays, whatever it meets.
    FlyawayPriority& Combine(const FlyawayPriority& other);
    FlyawayPriority& ApplyGroup(FlyawayPriorityGroup targetGroup); // never above MostTarget
    FlyawayPriority& AddPriority(int value)
    {
        priority += value;
        return *this;
    }
    FlyawayPriority& ApplyPriority(int value)
    {
        priority = value;
        return *this;
    }
    FlyawayPriority& RemoveRandomValue()
    {
        priority = priority / RandomRange * RandomRange;
        return *this;
    }

    /// One number to sort targets by. It draws anew each time, so that equal targets take turns.
    int GetIntValue() const;
};

}
