#pragma once

#include "match3/abilities/Ability.h"
#include "match3/model/EntityWithParameter.h"
#include "match3/model/parameters/RectParameters.h"

namespace Gildrake
{

/// Collects the pieces of its colour that are destroyed anywhere, and clears the line before it when it has enough. Blockers of
/// one colour collect one after the other, by their order. No hit harms it.
class DirectionClearBlockerPiece : public EntityWithRect<DirectionClearParameter>, public IColor
{
    ENTITY(DirectionClearBlockerPiece)

public:
    explicit DirectionClearBlockerPiece(int durability = 1, ColorIndex color = ColorIndex::NONE,
                                        Gildrake::Direction direction = Gildrake::Direction::UP, int width = 1, int height = 1);

    int Durability() const { return parameter.Durability; }
    int MaxDurability() const { return maxDurability; } // when it came into play
    Gildrake::Direction Direction() const { return parameter.Direction; }
    int Order() const { return parameter.Order; }
    ColorIndex Color() const override { return parameter.Color; }
    void SetColor(ColorIndex color) override { parameter.Color = color; }

    bool PreventSwap() const override { return true; }
    bool PreventMatch() const override { return true; }
    bool PreventSpread() const override { return true; }
    bool CanPlacePiece() const override { return false; }

    void InitializeAfterCreateEntityInGame(IPlayGameController& controller, Tile& tile) override;
    bool OnDestroyEntity(IPlayGameController& controller, Tile& parentTile, Tile& destroyedEntityTile, Entity& destroyedEntity) override;
    void OnBeforeDestroy(IPlayGameController& controller) override;

    /// Whether the next piece of its colour is its own.
    bool IsNextPiece(IPlayGameController& controller) const;

    std::string GetTooltipComment() const override;
    bool OnWheelScrollCombination(IEditGameController& controller, Tile& tile, int scrollAmount, int keyCode) override;

private:
    struct Turned
    {
        Gildrake::Direction direction;
        int x, y, width, height;
    };

    DirectionClearBlockerPiece* FirstInQueue(IPlayGameController& controller) const;
    Task<> DecreaseDurability(IPlayGameController& controller, Tile& parentTile, Tile& destroyedEntityTile, Entity& destroyedEntity);
    bool TryRotate(IEditGameController& controller, bool isClockwise);
    std::optional<Turned> FindRoom(IEditGameController& controller, bool isClockwise) const;

    bool isQueued = false; // it came into play, with an order of its own
    int maxDurability = 0, collectOrder = 0, collectingOperationCount = 0;
    int64_t lastCollectFrame = 0;
    Weak<Entity> taken; // went to the blocker before this one, as its last piece
};

}
