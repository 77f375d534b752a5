/*
 * Counts towards a mission for normal pieces as well as one for its own kind, as long as the
 * colour it has at that moment passes the mission's colour test.
 */
#pragma once

#include "match3/model/ColoredPiece.h"

namespace Gildrake
{

/// Matches like a normal piece, in another colour each turn.
class ChameleonPiece : public ColoredPiece<>
{
    ENTITY(ChameleonPiece)

public:
    explicit ChameleonPiece(ColorIndex color = ColorIndex::RANDOM) : ColoredPiece(EntityIndex::CHAMELEON_PIECE, color) {}

    bool IsValidMission(const Tile* tile, const Entity& missionEntity) const override
    {
        const bool isItsKind = missionEntity.Index() == EntityIndex::NORMAL_PIECE || missionEntity.Index() == Index();
        return isItsKind && IsMissionOfColor(missionEntity, Color());
    }
};

}
