#pragma once

#include "match3/abilities/Ability.h"
#include "match3/abilities/SpecialPiece.h"
#include "match3/model/ColorIndex.h"
#include "match3/model/parameters/ColorAndPathParameters.h"

namespace Gildrake
{

/// What the fly-away abilities share: something happens where they start, and then flyers leave.
class FlyAwayDeparture : public Ability
{
public:
    /// Runs once where the flyers leave, or null.
    Ability* DepartureAbility() const { return departureAbility.Get(); }

protected:
    explicit FlyAwayDeparture(Ref<Ability> departureAbility) : departureAbility(std::move(departureAbility)) {}

    void Depart(IPlayGameController& controller, std::vector<Tile*> targets);

    // A merge has three targets: where it happens, and the tiles of the two pieces, the fly-away piece last.

    /// Fires on the first target, taking along the spread of the others.
    void FireOnMerge(const std::vector<Tile*>& targets);

    /// Removes the two pieces, and hits what lay over and under them.
    static void DestroyMergedPieces(const std::vector<Tile*>& targets);
    void HitMergedTiles(IPlayGameController& controller, const std::vector<Tile*>& targets);

    /// Has the first piece prepare its own ability, which a flyer will carry, in the colour of the fly-away piece.
    Ref<Ability> TakeCarriedAbility(IPlayGameController& controller, const std::vector<Tile*>& targets);

private:
    Ref<Ability> departureAbility;
};

/// Sends flyers to tiles that are chosen as they leave. Whatever stands there when one arrives gets what it brings.
class AbstractFlyAwayAbility : public FlyAwayDeparture
{
public:
    /// The tiles to fly to, the best first.
    virtual std::vector<Tile*> SearchFlyReceiver(IPlayGameController& controller, int searchCount, const std::vector<Tile*>& ignoreTiles);

    /// One flight from the first target to a tile, and what it brings there. The order counts the flyers that leave together.
    virtual Task<> FlyAwayAsync(IPlayGameController& controller, std::vector<Tile*> targets, Tile& tile, ColorIndex color,
                                Ref<Ability> entityAbility, int order);

protected:
    explicit AbstractFlyAwayAbility(Ref<Ability> departureAbility) : FlyAwayDeparture(std::move(departureAbility)) {}

    /// The colour of the piece on the tile, else one of the level's. It always draws.
    static ColorIndex DrawColor(IPlayGameController& controller, const Tile& tile);
};

/// Of a fly-away piece that goes off alone.
class FlyAwayAbility : public AbstractFlyAwayAbility
{
    ABILITY(FlyAwayAbility)

public:
    explicit FlyAwayAbility(int flyCount, Ref<Ability> departureAbility = {})
        : AbstractFlyAwayAbility(std::move(departureAbility)), flyCount(flyCount)
    {}
    Task<> Run(IPlayGameController& controller, std::vector<Tile*> targets) override;

private:
    int flyCount;
};

/// Of two fly-away pieces that are merged.
class FlyAwayByMergeAbility : public AbstractFlyAwayAbility
{
    ABILITY(FlyAwayByMergeAbility)

public:
    explicit FlyAwayByMergeAbility(int flyCount, Ref<Ability> departureAbility = {})
        : AbstractFlyAwayAbility(std::move(departureAbility)), flyCount(flyCount)
    {}
    int FlyCount() const { return flyCount; }
    Task<> Run(IPlayGameController& controller, std::vector<Tile*> targets) override;

private:
    int flyCount;
};

/// Of a fly-away piece that is merged with another special piece: its one flyer carries the other's ability.
class FlyAwayWithEntityAbility : public AbstractFlyAwayAbility
{
    ABILITY(FlyAwayWithEntityAbility)

public:
    explicit FlyAwayWithEntityAbility(Ref<Ability> departureAbility = {}) : AbstractFlyAwayAbility(std::move(departureAbility)) {}
    Task<> Run(IPlayGameController& controller, std::vector<Tile*> targets) override;
    Task<> FlyAwayAsync(IPlayGameController& controller, std::vector<Tile*> targets, Tile& tile, ColorIndex color,
                        Ref<Ability> entityAbility, int order) override;
};

/// Sends flyers across the board when it is destroyed, as many as the game lets it.
class FlyAwayPiece : public ColoredSpecialPiece<ColorParameter>
{
    ENTITY(FlyAwayPiece)

public:
    explicit FlyAwayPiece(ColorIndex color = ColorIndex::RANDOM, Ref<Ability> departureAbility = {});
    FlyAwayPiece(const FlyAwayPiece& other); // with a departure ability of its own

    Ability* DepartureAbility() const { return departureAbility.Get(); }
    void OnBeforeDestroy(IPlayGameController& controller) override;

private:
    Ref<Ability> departureAbility;
};

}
