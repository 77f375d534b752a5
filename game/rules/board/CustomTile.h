#pragma once

#include "game/rules/board/FlyawayPriority.h"
#include "match3/model/Tile.h"

namespace Custom
{

/// The game's cell. In real play it keeps its rating as a target of flyers up to date; copies for simulations do without.
class CustomTile : public Tile
{
public:
    CustomTile(IGameController& controller, int x, int y);
    CustomTile(IGameController& controller, const Tile& source);

    const FlyawayPriority& CurrentFlyawayPriority() const { return currentFlyawayPriority; }
    void SetCurrentFlyawayPriority(const FlyawayPriority& priority);
    FlyawayPriorityGroup GetFlyawayGroup() const { return currentFlyawayPriority.group; }

    /// The number by which targets are ordered.
    int CurrentFlyawayPriorityValue() const { return currentFlyawayPriorityValue; }
    void SetCurrentFlyawayPriorityValue(int value) { currentFlyawayPriorityValue = value; }

    /// What a flyer that lands here should hit, or null.
    Entity* CurrentFlyawayTarget() const;

    /// The tile lies under a treasure and was rated up for it.
    bool CalculatedByTreasure() const { return calculatedByTreasure; }
    void SetCalculatedByTreasure(bool value) { calculatedByTreasure = value; }

    void ApplyAdditionalFlyawayPriority(int priority);

    /// Rates the tile anew. A change of its stack does it by itself; a turn of the level, for all tiles.
    void Rate(IPlayGameController& playing);
    bool IsInsideCamera() const;

    void OnEntityChanged() override;
    void OnLoadComplete(IPlayGameController& controller) override;
    bool CanMatch() const override { return !IsLockedDrop() && Tile::CanMatch(); }
    bool CanShow(DrawMode mode) const override;
    bool CanInfectSpread() const override { return !PreventSpread() && Tile::CanInfectSpread(); }

protected:
    bool HasResistanceFrom(Ability* ability) const override;

private:
    Weak<IPlayGameController> level; // in which the tile is rated
    const Entity* currentFlyawayTarget = nullptr; // one that stands here, or is gone
    FlyawayPriority currentFlyawayPriority;
    int currentFlyawayPriorityValue = 0;
    bool calculatedByTreasure = false;
};

}
