#pragma once

#include "match3/abilities/Ability.h"
#include "match3/model/ColorIndex.h"
#include "match3/model/Direction.h"
#include "match3/model/EntityEnums.h"
#include "match3/model/EntityRoles.h"

namespace Gildrake
{

class TileHold;

/// Hits each of some tiles. The kinds differ only in which tiles these are.
class HitAbility : public Ability, public ICalculableRangeAbility
{
public:
    /// In the order in which they are hit. Nothing when it cannot fire on these targets.
    virtual std::optional<std::vector<Tile*>> GetAffectedTiles(IPlayGameController& controller, const std::vector<Tile*>& targets) = 0;
    virtual Gildrake::HitType HitType() const { return HitType::ABILITY; }

    /// Hits one of them.
    virtual void Activate(Tile& target, IPlayGameController& controller);

    std::vector<Tile*> CalculateAffectedTiles(IPlayGameController& controller, Tile& startTile) override;
    bool CanUseAbility(IPlayGameController& controller, const std::vector<Tile*>& targets) override;
    Task<> Run(IPlayGameController& controller, std::vector<Tile*> targets) override;

protected:
    /// How a tile is kept until the effect gets there: locked, unless a kind lets more go on.
    virtual TileHold Keep(Tile& tile) const;
};

/// Every tile in play.
class HitAllAbility : public HitAbility
{
    ABILITY(HitAllAbility)

public:
    std::optional<std::vector<Tile*>> GetAffectedTiles(IPlayGameController& controller, const std::vector<Tile*>& targets) override;
};

/// Some tiles anywhere. Asking whether it can be used draws random numbers too.
class HitRandomAbility : public HitAbility
{
    ABILITY(HitRandomAbility)

public:
    explicit HitRandomAbility(int hitTileCount) : hitTileCount(hitTileCount) {}
    int HitTileCount() const { return hitTileCount; }

    std::optional<std::vector<Tile*>> GetAffectedTiles(IPlayGameController& controller, const std::vector<Tile*>& targets) override;
    Task<> Run(IPlayGameController& controller, std::vector<Tile*> targets) override;

protected:
    static bool CanHit(const Tile& tile);

private:
    int hitTileCount;
};

/// All movable pieces of one colour.
class HitSameColorAbility : public HitAbility, public IColor
{
    ABILITY(HitSameColorAbility)

public:
    explicit HitSameColorAbility(ColorIndex color) : color(color) {}
    ColorIndex Color() const override { return color; }
    void SetColor(ColorIndex value) override { color = value; }

    std::optional<std::vector<Tile*>> GetAffectedTiles(IPlayGameController& controller, const std::vector<Tile*>& targets) override;
    bool CanUseAbility(IPlayGameController& controller, const std::vector<Tile*>& targets) override;

protected:
    bool CanHit(const Entity& entity) const;

private:
    ColorIndex color;
};

/// The first target alone.
class HitOneTileAbility : public Ability
{
    ABILITY(HitOneTileAbility)

public:
    HitOneTileAbility(bool hasSpread, HitType hitType) : hitWithSpread(hasSpread), hitType(hitType) {}

    bool CanUseAbility(IPlayGameController& controller, const std::vector<Tile*>& targets) override;
    Task<> Run(IPlayGameController& controller, std::vector<Tile*> targets) override;

private:
    bool hitWithSpread;
    HitType hitType;
};

}
