#pragma once

#include "match3/abilities/Ability.h"
#include "match3/model/ColoredPiece.h"
#include "match3/model/parameters/ColorAndPathParameters.h"

namespace Gildrake
{

/// Matches like a normal piece, and ends the level when its count runs out.
class TimeBombPiece : public ColoredPiece<TimeBombParameter>
{
    ENTITY(TimeBombPiece)

public:
    explicit TimeBombPiece(ColorIndex color = ColorIndex::RANDOM, int timeCount = 0) : ColoredPiece(EntityIndex::TIME_BOMB_PIECE, color)
    {
        parameter.timeCount = timeCount;
    }

    /// Its first turn is not counted.
    bool created = true;

    int TimeCount() const { return parameter.timeCount; }
    void SetTimeCount(int value) { parameter.timeCount = value; }

    /// In play it starts from the level's count.
    void OnCreateInGame(IPlayGameController& controller) override;

    std::string GetTooltipComment() const override { return "- T + Wheel : Edit TimeCount"; }
    bool OnWheelScrollCombination(IEditGameController& controller, Tile& tile, int scrollAmount, int keyCode) override;
};

}
