#pragma once

#include "match3/abilities/Ability.h"
#include "match3/model/Entity.h"
#include "match3/model/Tile.h"

namespace Gildrake
{

/// Throws copies of an entity from the tile on which it fires onto others. It throws what it can at once and goes on trying with
/// the rest, until all have found a tile or its time is over. The kinds say which tiles come first.
class AbstractSpreadEntityAbility : public Ability
{
public:
    /// Tiles that are never chosen.
    std::vector<Tile*> IgnoreTiles;

    int PieceCount() const { return pieceCount; } // what is still to be thrown
    Entity& CreateEntity() const { return *createEntity; }

    Task<> Run(IPlayGameController& controller, std::vector<Tile*> targets) override;

protected:
    /// The time counts in seconds; 0 for a single try.
    AbstractSpreadEntityAbility(int pieceCount, Ref<Entity> createEntity, std::vector<Tile*> ignoreTiles, float timeOut)
        : IgnoreTiles(std::move(ignoreTiles)), pieceCount(pieceCount), timeOut(timeOut), createEntity(std::move(createEntity))
    {}

    /// One try. It has chosen its tiles when it returns, and ends when everything has landed.
    virtual Task<> CreateSpreadEntities(IPlayGameController& controller, std::vector<Tile*> targets);

    /// At most searchCount tiles to throw to.
    virtual std::vector<Tile*> SearchDestination(IPlayGameController& controller, int searchCount, const std::vector<Tile*>& ignoreTiles);

    /// Everywhere that a copy may go now, in the order of this ability.
    virtual std::vector<Tile*> GetCandidateTiles(IPlayGameController& controller, const std::vector<Tile*>& ignoreTiles);
    virtual bool CanThrowTile(Tile& destTile, IPlayGameController& controller); // the tile can take anything
    virtual bool CanThrow(Tile& destTile, const Entity& throwEntity); // and this
    virtual std::vector<Tile*> SetCandidateOrder(std::vector<Tile*> candidates, IPlayGameController& controller) = 0;

    /// Before the copies fly to these tiles.
    virtual void OnBeforeSpread(Tile& destTile) {}
    virtual Task<> SpreadAsync(IPlayGameController& controller, std::vector<Tile*> targets, std::vector<Tile*> affectedTiles);

    Ref<Entity> CreateCopy() const;

    /// One copy lands.
    virtual void OnTileComplete(IPlayGameController& controller, Tile& tile);

    /// The seconds between two tries; the next frame at the earliest.
    virtual double Interval() const { return 0; }
    bool IsTimeOut(IPlayGameController& controller, double startTime, const char* name) const;

    /// For the catch of a run. A throw that is cut short is no warning: the copies that are left stay away, and the level goes on. Only a
    /// cancellation is thrown on.
    static void TellWhatEnded(const char* name);

    int pieceCount;
    float timeOut;
    Ref<Entity> createEntity;
};

/// Throws pieces. Each takes the place of a coloured piece at once, so that the tile is taken, and is reported when it lands.
class AbstractSpreadPieceAbility : public AbstractSpreadEntityAbility
{
protected:
    AbstractSpreadPieceAbility(int pieceCount, Ref<Entity> createEntity, std::vector<Tile*> ignoreTiles, float timeOut);

    void OnBeforeSpread(Tile& destTile) override;
    void OnTileComplete(IPlayGameController& controller, Tile& tile) override;
    double Interval() const override { return 0.1; }

private:
    /// The tiles to which pieces are flying, and what stood there. A copy of the ability has none.
    struct Claims
    {
        struct Claim
        {
            Tile* tile;
            Ref<Entity> removedEntity, thrownEntity;
            TileHold hold;
        };
        std::vector<Claim> list;

        Claims() = default;
        Claims(const Claims&) {}
    };
    Claims claims;
};

/// To the four neighbours, as far as they can take a piece at that moment.
class SpreadPieceAdjacentAbility : public AbstractSpreadPieceAbility
{
    ABILITY(SpreadPieceAdjacentAbility)

public:
    SpreadPieceAdjacentAbility(int pieceCount, Ref<Entity> createEntity, std::vector<Tile*> ignoreTiles, float timeOut)
        : AbstractSpreadPieceAbility(pieceCount, std::move(createEntity), std::move(ignoreTiles), timeOut)
    {}

    Task<> Run(IPlayGameController& controller, std::vector<Tile*> targets) override;

protected:
    bool CanThrowTile(Tile& destTile, IPlayGameController& controller) override;
    bool CanThrow(Tile& destTile, const Entity& throwEntity) override;
    std::vector<Tile*> SetCandidateOrder(std::vector<Tile*> candidates, IPlayGameController& controller) override;
};

/// To the nearest tiles.
class SpreadPieceNearbyAbility : public AbstractSpreadPieceAbility
{
    ABILITY(SpreadPieceNearbyAbility)

public:
    SpreadPieceNearbyAbility(int pieceCount, Ref<Entity> createEntity, std::vector<Tile*> ignoreTiles, float timeOut)
        : AbstractSpreadPieceAbility(pieceCount, std::move(createEntity), std::move(ignoreTiles), timeOut)
    {}

protected:
    std::vector<Tile*> SetCandidateOrder(std::vector<Tile*> candidates, IPlayGameController& controller) override;
};

/// To any tiles; it has none to ignore.
class SpreadPieceRandomAbility : public AbstractSpreadPieceAbility
{
    ABILITY(SpreadPieceRandomAbility)

public:
    SpreadPieceRandomAbility(int pieceCount, Ref<Entity> createEntity, const std::vector<Tile*>& ignoreTiles, float timeOut)
        : AbstractSpreadPieceAbility(pieceCount, std::move(createEntity), {}, timeOut)
    {}

protected:
    std::vector<Tile*> SetCandidateOrder(std::vector<Tile*> candidates, IPlayGameController& controller) override;
};

/// Treasures go to the top, if possible of columns that have a goal for them.
class SpreadTreasurePieceAbility : public AbstractSpreadPieceAbility
{
    ABILITY(SpreadTreasurePieceAbility)

public:
    SpreadTreasurePieceAbility(int pieceCount, Ref<Entity> treasurePiece, std::vector<Tile*> ignoreTiles, float timeOut)
        : AbstractSpreadPieceAbility(pieceCount, std::move(treasurePiece), std::move(ignoreTiles), timeOut)
    {}

    Task<> Run(IPlayGameController& controller, std::vector<Tile*> targets) override;

protected:
    std::vector<Tile*> SearchDestination(IPlayGameController& controller, int searchCount, const std::vector<Tile*>& ignoreTiles) override;
    std::vector<Tile*> SetCandidateOrder(std::vector<Tile*> candidates, IPlayGameController& controller) override;
};

}
