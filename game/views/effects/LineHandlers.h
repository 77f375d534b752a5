#pragma once

#include "game/views/effects/AbilityHandler.h"

namespace Custom
{

#define HANDLES_ABILITY \
    Task<> HandleAbility(PlayGameView& view, Ability& ability, std::vector<Tile*> targetTiles, std::vector<Tile*> affectedTiles, \
                         TileCallback onTileComplete) override;

// What clears straight stretches of the board.

class RemoveLineWithSpreadAbilityHandler final : public AbilityHandler
{
public:
    HANDLES_ABILITY
};

/// Two lines that were merged. A booster's cross is drawn by the booster.
class RemoveCrossWithSpreadAbilityHandler final : public AbilityHandler
{
public:
    HANDLES_ABILITY
};

class RemoveDiagonalCrossWithColorAbilityHandler final : public AbilityHandler
{
public:
    HANDLES_ABILITY
};

/// The shot of a blocker, whose own view fires.
class DirectionClearAbilityHandler final : public AbilityHandler
{
public:
    HANDLES_ABILITY
};

/// A fly-away piece that takes off.
class RemoveShortCrossAbilityHandler final : public AbilityHandler
{
public:
    HANDLES_ABILITY
};

/// A row or a column from end to end, which the booster draws.
class CustomPlayBoosterLineAbilityHandler final : public AbilityHandler
{
public:
    HANDLES_ABILITY
};

/// Something climbs, or cannot.
class CheckingActivatedAbilityHandler final : public AbilityHandler
{
public:
    HANDLES_ABILITY
};

/// A blocker's view that takes its time to fire.
class IFiringView
{
public:
    virtual float FireAnimDelay() const = 0; // seconds

protected:
    ~IFiringView() = default;
};

}
