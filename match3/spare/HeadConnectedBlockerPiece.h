#pragma once

#include "match3/model/PathExtension.h"
#include "match3/spare/ChainLink.h"

namespace Gildrake
{

/// A link that breaks takes all beyond it along, counted from the head. Every hit counts, even while the last one is still shown.
class HeadConnectedBlockerPiece : public ChainLink<Durable<EntityWithParameter<DurabilityPathParameter>, ChainHits>>
{
    ENTITY(HeadConnectedBlockerPiece)

public:
    explicit HeadConnectedBlockerPiece(int durability = 1, PathType type = PathType::SINGLE, Direction input = Direction::LEFT,
                                       Direction output = Direction::RIGHT)
        : ChainLink(EntityIndex::HEAD_CONNECTED_BLOCKER_PIECE, {type, input, output})
    {
        parameter.durability = durability;
    }

protected:
    HitResult CheckHit(const IncomingHit& hit) override
    {
        const HitResult result = WearDown();
        if (!result.Destroyed) return result;
        const std::vector<Tile*> chain = PathExtension::GetSortedConnectedTiles(*this, hit.controller);
        for (auto tile = std::ranges::find(chain, &hit.parentTile); tile != chain.end(); ++tile)
            if (auto* link = (*tile)->GetEntity<HeadConnectedBlockerPiece>(); link && link != this) (*tile)->DestroyEntity(*link);
        return result;
    }
};

}
