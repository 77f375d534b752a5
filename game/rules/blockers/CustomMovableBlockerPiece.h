/*
 * Stores the kind of sweet as the display type and lets only matches and rainbows splash it.
 */
#pragma once

#include "game/rules/blockers/BlockerHits.h"
#include "game/rules/pieces/ICustomThrowTarget.h"
#include "match3/blockers/PlainBlockers.h"

namespace Custom
{

/// A sweet that falls and is swapped like a piece, but matches nothing.
class CustomMovableBlockerPiece : public MovableBlockerPiece, public ICustomThrowTarget
{
    ENTITY(CustomMovableBlockerPiece)

public:
    // Counting starts at -1 so that Chocolate is 0. These numbers also stand in the word list and
    // must keep in step with it.
    enum class TYPE { None = -1, Chocolate, Donut, Cookie, Candy };

    CustomMovableBlockerPiece(int durability, TYPE displayType) : MovableBlockerPiece(durability) { SetDisplayType(int(displayType)); }

    bool SeparateSpawnSettingByDisplayType() const override { return true; }
    bool CanSplashHitByHitType(HitType hitType) const override { return IsMatchOrRainbow(hitType); }
    HitResult Hit(IPlayGameController& controller, Tile& parentTile, HitType hitType, Ability* hitAbility) override
    {
        // The base class settles the hit first; only its result is then adjusted.
        return AddPreventIfCan(MovableBlockerPiece::Hit(controller, parentTile, hitType, hitAbility));
    }
};

}
