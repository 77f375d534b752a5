#pragma once

#include "match3/abilities/Ability.h"
#include "match3/matching/ShuffleRule.h"

namespace Gildrake
{

/// Shuffles the whole board by the game's rule.
class ShuffleAllAbility : public Ability
{
    ABILITY(ShuffleAllAbility)

public:
    /// With canMatch the new board has a match ready.
    explicit ShuffleAllAbility(bool canMatch) : canMatch(canMatch) {}
    bool CanMatch() const { return canMatch; }

    Task<> Run(IPlayGameController& controller, std::vector<Tile*> targets) override;
    bool CanUseAbility(IPlayGameController& controller, const std::vector<Tile*>& targets) override;

private:
    bool canMatch;
};

/// Shuffles by itself, and has its own view show it.
class ShuffleAbility : public Ability
{
    ABILITY(ShuffleAbility)

public:
    Task<> Run(IPlayGameController& controller, std::vector<Tile*> targets) override;
    bool CanUseAbility(IPlayGameController& controller, const std::vector<Tile*>& targets) override { return true; }

    /// What the last run did; none when it found no playable board.
    const Gildrake::ShuffleHistories& ShuffleHistories() const { return shuffleHistories; }

private:
    Gildrake::ShuffleHistories shuffleHistories;
};

}
