#pragma once

#include "game/Prelude.h"
#include "match3/abilities/DirectionClearAbility.h"
#include "match3/abilities/ShapeClears.h"

namespace Custom
{

/// Two rainbows that were merged: the whole board. Pieces can be seen going off where they stand, but nothing falls before.
class CustomHitAllAbility : public HitAllAbility
{
    ABILITY(CustomHitAllAbility)

protected:
    TileHold Keep(Tile& tile) const override;
};

/// The same by a cake, which the view shows in another way.
class CustomHitAllByCakeAbility : public CustomHitAllAbility
{
    ABILITY(CustomHitAllByCakeAbility)
};

/// The four neighbours, and then the tile itself.
class CustomRemoveShortCrossAbility : public RemoveShortCrossAbility
{
    ABILITY(CustomRemoveShortCrossAbility)

public:
    using RemoveShortCrossAbility::RemoveShortCrossAbility;
    AFFECTS_TILES

protected:
    TileHold Keep(Tile& tile) const override;
};

/// Also destroys covers and locks where there is no piece.
class CustomDirectionClearAbility : public DirectionClearAbility
{
    ABILITY(CustomDirectionClearAbility)

public:
    using DirectionClearAbility::DirectionClearAbility;

protected:
    bool CanClear(const Tile& tile) const override;
    HitType HitTypeOf(const IPlayGameController& controller) const override;
};

/// All movable pieces of one colour, jam included, as a rainbow does it.
class CustomHitSameColorByColorChangerAbility : public HitSameColorAbility
{
    ABILITY(CustomHitSameColorByColorChangerAbility)

public:
    using HitSameColorAbility::HitSameColorAbility;
    Gildrake::HitType HitType() const override { return HitType::RAINBOW; }
    AFFECTS_TILES
};

}
