#pragma once

#include "match3/abilities/Ability.h"
#include "match3/model/EntityIndex.h"

namespace Gildrake
{

/// Where a shade can be laid.
class AddShadeAbilityStrategy : public Object
{
public:
    virtual bool CanAffectTile(const IPlayGameController& controller, const Tile& tile) const;
};

/// Lays a shade on some tiles, or thickens the one that is there.
class AddShadeAbility : public Ability
{
    ABILITY(AddShadeAbility)

public:
    /// Without tiles it takes the targets of its run. Throws for a durability below 1.
    AddShadeAbility(int maxDurability, int addDurability, std::vector<Tile*> affectedTiles)
        : AddShadeAbility(maxDurability, addDurability, 0, std::move(affectedTiles))
    {}
    AddShadeAbility(int maxDurability, int addDurability, int displayType, std::vector<Tile*> affectedTiles);

    const AddShadeAbilityStrategy& Strategy() const { return *strategy; }
    void SetStrategy(Ref<AddShadeAbilityStrategy> value) { strategy = std::move(value); }

    bool CanUseAbility(IPlayGameController& controller, const std::vector<Tile*>& targets) override { return !affectedTiles.empty(); }
    Task<> Run(IPlayGameController& controller, std::vector<Tile*> targets) override;

private:
    int maxDurability, addDurability, displayType;
    std::vector<Tile*> affectedTiles;
    Ref<AddShadeAbilityStrategy> strategy = New<AddShadeAbilityStrategy>();
};

/// Lays a cover on the coloured pieces of the targets, or thickens those that are there.
class AddCoverAbility : public Ability
{
    ABILITY(AddCoverAbility)

public:
    explicit AddCoverAbility(int maxDurability) : maxDurability(maxDurability) {}
    bool CanUseAbility(IPlayGameController& controller, const std::vector<Tile*>& targets) override { return !targets.empty(); }
    Task<> Run(IPlayGameController& controller, std::vector<Tile*> targets) override;

protected:
    virtual bool CanCover(const Tile* tile) const; // a new one

private:
    int maxDurability;
};

/// Locks the coloured pieces of the targets so that they can still move, or thickens the locks.
class AddMovableLockAbility : public Ability
{
    ABILITY(AddMovableLockAbility)

public:
    explicit AddMovableLockAbility(int maxDurability) : maxDurability(maxDurability) {}
    bool CanUseAbility(IPlayGameController& controller, const std::vector<Tile*>& targets) override { return !targets.empty(); }
    Task<> Run(IPlayGameController& controller, std::vector<Tile*> targets) override;

protected:
    virtual bool CanTarget(const Tile* tile) const;

private:
    int maxDurability;
};

}
