#pragma once

#include "game/Prelude.h"
#include "match3/abilities/SpreadEntityAbility.h"

namespace Custom
{

class CustomSpecialHitAdjacentPieceSpreader;

/// Reserves all its tiles at once, and then throws to one after the other. Other spreads leave them alone meanwhile.
class CustomAbstractSpreadEntityAbility : public AbstractSpreadEntityAbility
{
public:
    Task<> Run(IPlayGameController& controller, std::vector<Tile*> targets) override;

protected:
    using AbstractSpreadEntityAbility::AbstractSpreadEntityAbility;
    void OnTileComplete(IPlayGameController& controller, Tile& tile) override;
    double Interval() const override { return 0.1; }
    virtual double SpreadDelay() const { return 0; } // the seconds between the reservation and the first throw, where they are seen

private:
    /// The entity itself stands on the tile as long as its copy is on its way. A copy of the ability has reserved nothing.
    struct Reservation
    {
        Tile* tile;
        TileHold hold;
    };
    struct Reservations : std::vector<Reservation>
    {
        Reservations() = default;
        Reservations(const Reservations&) : vector() {}
    };

    std::vector<Tile*> CreateEntities(IPlayGameController& controller, const std::vector<Tile*>& targets);
    Task<> SpreadEntities(IPlayGameController& controller, Tile& tile, std::vector<Tile*> targets);
    void Release(Tile& tile);

    Reservations reservations;
};

/// Throws pieces onto coloured ones and where there is none, and goes on trying until all have a tile. Then the board drops and matches.
class CustomSpreadPieceAnywayAbility : public AbstractSpreadPieceAbility
{
    ABILITY(CustomSpreadPieceAnywayAbility)

public:
    using Condition = std::function<bool()>;

    CustomSpreadPieceAnywayAbility(int pieceCount, Ref<Entity> createEntity, std::vector<Tile*> ignoreTiles, float timeOut,
                                   Condition cancelIf = nullptr)
        : AbstractSpreadPieceAbility(pieceCount, std::move(createEntity), std::move(ignoreTiles), timeOut), cancelIf(std::move(cancelIf))
    {}

    Task<> Run(IPlayGameController& controller, std::vector<Tile*> targets) override;

protected:
    bool CanThrowTile(Tile& destTile, IPlayGameController& controller) override;
    bool CanThrow(Tile& destTile, const Entity& throwEntity) override;
    std::vector<Tile*> SetCandidateOrder(std::vector<Tile*> candidates, IPlayGameController& controller) override;

private:
    Condition cancelIf; // asked before each search
};

/// The same with a sound for each landing.
class CustomSpreadPieceBalloonAbility : public CustomSpreadPieceAnywayAbility
{
    ABILITY(CustomSpreadPieceBalloonAbility)

public:
    CustomSpreadPieceBalloonAbility(int pieceCount, Ref<Entity> createEntity, std::vector<Tile*> ignoreTiles, float timeOut)
        : CustomSpreadPieceAnywayAbility(pieceCount, std::move(createEntity), std::move(ignoreTiles), timeOut)
    {}

protected:
    void OnTileComplete(IPlayGameController& controller, Tile& tile) override;
};

/// To the tops of the columns first.
class CustomSpreadPieceTopAbility : public CustomSpreadPieceAnywayAbility
{
    ABILITY(CustomSpreadPieceTopAbility)

public:
    CustomSpreadPieceTopAbility(int pieceCount, Ref<Entity> createEntity, std::vector<Tile*> ignoreTiles, float timeOut)
        : CustomSpreadPieceAnywayAbility(pieceCount, std::move(createEntity), std::move(ignoreTiles), timeOut)
    {}

protected:
    std::vector<Tile*> SearchDestination(IPlayGameController& controller, int searchCount, const std::vector<Tile*>& ignoreTiles) override;
    std::vector<Tile*> SetCandidateOrder(std::vector<Tile*> candidates, IPlayGameController& controller) override;
};

/// To given tiles, whatever stands there.
class CustomSpreadPieceSpecificAbility : public AbstractSpreadPieceAbility
{
    ABILITY(CustomSpreadPieceSpecificAbility)

public:
    CustomSpreadPieceSpecificAbility(int pieceCount, Ref<Entity> createEntity, std::vector<Tile*> candidateTiles)
        : AbstractSpreadPieceAbility(pieceCount, std::move(createEntity), {}, 0), candidateTiles(std::move(candidateTiles))
    {}
    const std::vector<Tile*>& CandidateTiles() const { return candidateTiles; }

protected:
    std::vector<Tile*> GetCandidateTiles(IPlayGameController&, const std::vector<Tile*>&) override { return candidateTiles; }
    std::vector<Tile*> SetCandidateOrder(std::vector<Tile*> candidates, IPlayGameController&) override { return candidates; }

private:
    std::vector<Tile*> candidateTiles;
};

/// To the neighbours of a spreader, whose own view shows it, and also that it was the last time.
class CustomSpreadPieceAdjacentAbility : public SpreadPieceAdjacentAbility
{
    ABILITY(CustomSpreadPieceAdjacentAbility)

public:
    CustomSpreadPieceAdjacentAbility(CustomSpecialHitAdjacentPieceSpreader& spreader, int pieceCount, Ref<Entity> createEntity,
                                     std::vector<Tile*> ignoreTiles, float timeOut);

protected:
    Task<> SpreadAsync(IPlayGameController& controller, std::vector<Tile*> targets, std::vector<Tile*> affectedTiles) override;

private:
    Weak<Entity> spreader;
};

/// Treasures to the highest rows.
class CustomSpreadTreasurePieceAbility : public SpreadTreasurePieceAbility
{
    ABILITY(CustomSpreadTreasurePieceAbility)

public:
    CustomSpreadTreasurePieceAbility(int pieceCount, Ref<Entity> treasurePiece)
        : SpreadTreasurePieceAbility(pieceCount, std::move(treasurePiece), {}, 60)
    {}

protected:
    std::vector<Tile*> SearchDestination(IPlayGameController& controller, int searchCount, const std::vector<Tile*>& ignoreTiles) override;
    bool CanThrowTile(Tile& destTile, IPlayGameController& controller) override;
    std::vector<Tile*> SetCandidateOrder(std::vector<Tile*> candidates, IPlayGameController& controller) override;
};

}
