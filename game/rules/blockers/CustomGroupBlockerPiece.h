#pragma once

#include "game/rules/blockers/BlockerHits.h"
#include "match3/blockers/GroupBlockers.h"

namespace Custom
{

/// A cup for cocoa. A full one stands until all of its group are full, and then they go together.
class CustomGroupBlockerPiece : public GroupBlockerPiece
{
    ENTITY(CustomGroupBlockerPiece)

public:
    explicit CustomGroupBlockerPiece(int durability) : GroupBlockerPiece(durability) {}

    bool CanSplashHitByHitType(HitType hitType) const override { return IsMatchOrRainbow(hitType); }
    bool OnDestroyEntity(IPlayGameController& controller, Tile& parentTile, Tile& destroyedEntityTile, Entity& destroyedEntity) override;

protected:
    HitResult CheckHit(const IncomingHit& hit) override;

private:
    bool IsGroupSpent(IPlayGameController& controller) const;

    int64_t hitFrame = 0; // it takes one hit a frame
};

}
