#pragma once

#include "match3/gimmicks/Treasure.h"

namespace Gildrake
{

/// Matches like a normal piece, and rises against gravity after each move.
class ClimberPiece : public ColoredPiece<>
{
    ENTITY(ClimberPiece)

public:
    explicit ClimberPiece(ColorIndex color = ColorIndex::RANDOM) : ColoredPiece(EntityIndex::CLIMBER_PIECE, color) {}

    bool IsValidMission(const Tile* tile, const Entity& missionEntity) const override
    {
        return missionEntity.Index() == Index() && IsMissionOfColor(missionEntity, Color());
    }
};

/// A normal piece that stands on it becomes a climber.
class ClimberChanger : public Underlay<Goal<DirectionParameter>>
{
    ENTITY(ClimberChanger)

public:
    explicit ClimberChanger(Gildrake::Direction direction = Gildrake::Direction::DOWN)
        : Underlay(EntityIndex::CLIMBER_CHANGER, Layer::CLIMBER_CHANGER)
    {
        parameter.direction = direction;
    }

    Gildrake::Direction Direction() const { return parameter.direction; } // for those who show it
    bool CanDestroy() const override { return false; }
};

}
