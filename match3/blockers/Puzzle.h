/*
 * Keeps a picture on the board for as long as shade lies on some tile of its rectangle. The test
 * is made right after the picture is created in a running game, and again when it hears that an
 * entity was destroyed. Both go through Validate, which reads the tiles anew, so there is no count
 * of shades to keep in step.
 */
#pragma once

#include "match3/model/EntityWithParameter.h"
#include "match3/model/IPlayGameController.h"
#include "match3/model/parameters/RectParameters.h"

namespace Gildrake
{

/// A picture under the shades. It is found, and leaves the board, when the last shade on it is gone.
class Puzzle : public EntityWithRect<RectParameter>, public IHearsDestruction
{
    ENTITY(Puzzle)

public:
    explicit Puzzle(int width = 1, int height = 1) : EntityWithRect(EntityIndex::PUZZLE, Layer::PUZZLE)
    {
        parameter.width = width;
        parameter.height = height;
    }

    bool PreventSwap() const override { return false; }
    bool PreventSendSplashHit() const override { return false; }
    bool PreventGrow() const override { return false; }
    bool PreventBossMove() const override { return false; }

    // A null tile counts as bare, so a gap in the rectangle can't hold the picture back.
    static bool HasShade(const Tile* tile) { return tile && tile->HasEntity(EntityIndex::NORMAL_SHADE); }

    /// Whether some of it is still covered.
    bool Validate(const IGameController& controller) const
    {
        for (const Tile* tile : controller.GetRectAreaTiles(*this))
            if (HasShade(tile)) return true;
        return false;
    }

    void InitializeAfterCreateEntityInGame(IPlayGameController& controller, Tile& tile) override
    {
        // A picture created on bare tiles has no shade whose loss could release it, so it goes at
        // once.
        if (!Validate(controller)) tile.DestroyEntity(*this);
    }

    bool OnDestroyEntity(IPlayGameController& controller, Tile& parentTile, Tile& destroyedEntityTile, Entity& destroyedEntity) override
    {
        // The index is compared first, so the loss of anything but a shade is answered without a
        // scan.
        return destroyedEntity.Index() == EntityIndex::NORMAL_SHADE && !Validate(controller);
    }
};

}
