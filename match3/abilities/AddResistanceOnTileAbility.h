#pragma once

#include "match3/abilities/Ability.h"
#include "match3/model/Coordinate.h"

namespace Gildrake
{

/// A piece stood fast against an ability: the tiles behind it, seen from where that fired, resist it too.
class AddResistanceOnTileAbility : public Ability
{
    ABILITY(AddResistanceOnTileAbility)

public:
    AddResistanceOnTileAbility(Ability& hitAbility, Tile& currentTile);

    bool CanUseAbility(IPlayGameController& controller, const std::vector<Tile*>& targets) override { return true; }
    Task<> Run(IPlayGameController& controller, std::vector<Tile*> targets) override;

protected:
    // Each begins beside the resisting tile and goes on to the first gap in the board. The steps are 1 or -1.
    virtual void AddResistanceHorizontal(IGameController& controller, int dx);
    virtual void AddResistanceVertical(IGameController& controller, int dy);
    virtual void AddResistanceDiagonal(IGameController& controller, int dx, int dy);

    /// From where the ability fired to the resisting tile.
    Coordinate Distance() const;

    /// False where there is no tile. The place counts from the resisting tile.
    bool Resist(IGameController& controller, int dx, int dy);

private:
    Weak<Ability> hitAbility;
    Weak<Tile> currentTile;
};

/// The same for a wedge that widens with every step.
class AddWideResistanceOnTileAbility : public AddResistanceOnTileAbility
{
    ABILITY(AddWideResistanceOnTileAbility)

public:
    using AddResistanceOnTileAbility::AddResistanceOnTileAbility;
    Task<> Run(IPlayGameController& controller, std::vector<Tile*> targets) override;

protected:
    void AddResistanceHorizontal(IGameController& controller, int dx) override;
    void AddResistanceVertical(IGameController& controller, int dy) override;
    void AddResistanceDiagonal(IGameController& controller, int dx, int dy) override;
};

}
