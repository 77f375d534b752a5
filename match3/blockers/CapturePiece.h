/*
 * Removes a piece from its tile once neither kind of capture lock is left there. Word of a
 * destruction and validation both put the same question to NeedDestroy: the first hands the answer
 * back to its caller, the second destroys the piece itself.
 */
#pragma once

#include "match3/abilities/Ability.h"
#include "match3/model/EntityWithParameter.h"

namespace Gildrake
{

/// Nothing can hit it, but it goes with the capture lock above it.
class CapturePiece : public Piece<ZeroParameter>, public IValidateEntity, public IHearsDestruction
{
    ENTITY(CapturePiece)

public:
    CapturePiece() : Piece(EntityIndex::CAPTURE_PIECE) {}

    bool PreventMatch() const override { return true; }
    bool CanMatch() const override { return false; }

    bool OnDestroyEntity(IPlayGameController& controller, Tile& parentTile, Tile& destroyedEntityTile, Entity& destroyedEntity) override
    {
        return NeedDestroy(parentTile);
    }
    void Validate(Tile& tile, IPlayGameController& controller) override
    {
        if (NeedDestroy(tile)) tile.DestroyEntity(*this);
    }

private:
    bool NeedDestroy(const Tile& parentTile) const
    {
        // The piece must still be on the tile, or one that has already gone would ask to go again.
        return parentTile.HasEntity(*this) && !parentTile.HasEntity(EntityIndex::CAPTURE_LOCK) &&
               !parentTile.HasEntity(EntityIndex::MOVABLE_CAPTURE_LOCK);
    }
};

}
