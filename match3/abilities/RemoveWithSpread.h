#pragma once

#include "match3/abilities/Ability.h"
#include "match3/model/Direction.h"
#include "match3/model/EntityEnums.h"

namespace Gildrake
{

/// One run of tiles that are hit together, in order.
struct TileGroup
{
    std::vector<Tile*> affectedTiles;
    bool hasSpread = false; // its hits leave spread
    bool isLine = false; // an arm: from its first tile with spread on, the rest gets it too
};

/// A clear that leaves spread on its tiles when it carries some, and picks it up along its arms. The kinds differ only in their
/// groups; a tile that several hold belongs to the first.
class RemoveWithSpread : public Ability
{
public:
    virtual std::vector<TileGroup> GetTileGroups(IPlayGameController& controller, const std::vector<Tile*>& targets) = 0;
    virtual Gildrake::HitType HitType() const { return HitType::LINE; }

    Task<> Run(IPlayGameController& controller, std::vector<Tile*> targets) override;

    /// The arm that begins beside the tile; a negative limit is none.
    static TileGroup CreateTileGroup(IPlayGameController& controller, const Tile& target, Direction direction, int limit = -1);

protected:
    /// Hits every tile of the groups once.
    void HitGroups(IPlayGameController& controller, std::vector<Tile*> targets, std::vector<TileGroup> tileGroups);

    /// Who hit them, for the pieces.
    virtual Ability& HittingAbility() { return *this; }
};

}
