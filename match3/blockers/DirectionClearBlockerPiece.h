#pragma once

#include "match3/blockers/Collector.h"

namespace Gildrake
{

/// Collects the pieces of its colour that are destroyed anywhere, and clears the line before it when it has enough. Blockers of
/// one colour collect one after the other, by their order. No hit harms it.
class DirectionClearBlockerPiece : public Obstacle<ColorCollector<DirectionClearParameter>>
{
    ENTITY(DirectionClearBlockerPiece)

public:
    explicit DirectionClearBlockerPiece(int durability = 1, ColorIndex color = ColorIndex::NONE,
                                        Gildrake::Direction direction = Gildrake::Direction::UP, int width = 1, int height = 1);

    int MaxDurability() const { return maxDurability; } // when it came into play
    Gildrake::Direction Direction() const { return parameter.Direction; }

    void InitializeAfterCreateEntityInGame(IPlayGameController& controller, Tile& tile) override;
    void OnBeforeDestroy(IPlayGameController& controller) override;

    std::string GetTooltipComment() const override;
    bool OnWheelScrollCombination(IEditGameController& controller, Tile& tile, int scrollAmount, int keyCode) override;

protected:
    /// In the editor: whether it may take this tile when it is turned. What stands there on its layer goes.
    virtual bool CanTurnOnto(const Tile& tile) const { return !tile.HasLayer(GetLayer()); }

private:
    struct Turned
    {
        Gildrake::Direction direction;
        int x, y, width, height;
    };

    void SetTargetDirection(IEditGameController& controller, Tile& tile, int scrollAmount);
    bool TryRotate(IEditGameController& controller, bool isClockwise);
    std::optional<Turned> FindRoom(IEditGameController& controller, bool isClockwise) const;

    int maxDurability = 0;
};

}
