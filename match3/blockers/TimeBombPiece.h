#pragma once

#include "match3/abilities/Ability.h"
#include "match3/model/EntityWithParameter.h"

namespace Gildrake
{

/// Matches like a normal piece, and ends the level when its count runs out.
class TimeBombPiece : public Piece<TimeBombParameter>, public IColor
{
    ENTITY(TimeBombPiece)

public:
    explicit TimeBombPiece(ColorIndex color = ColorIndex::RANDOM, int timeCount = 0) : Piece(EntityIndex::TIME_BOMB_PIECE)
    {
        parameter.Color = color;
        parameter.timeCount = timeCount;
    }

    /// Its first turn is not counted.
    bool created = true;

    int TimeCount() const { return parameter.timeCount; }
    void SetTimeCount(int value) { parameter.timeCount = value; }
    ColorIndex Color() const override { return parameter.Color; }
    void SetColor(ColorIndex color) override { parameter.Color = color; }
    ColorIndex GetColor() const override { return Color(); }

    bool CanMatch() const override { return true; }
    bool PreventSendSplashHit() const override { return false; }
    HitResult Hit(IPlayGameController& controller, Tile& parentTile, HitType hitType, Ability* hitAbility) override
    {
        return GetMatchState() == MatchState::READY ? HitResult{true, true} : HitResult::NONE;
    }

    /// In play it starts from the level's count.
    void OnCreateInGame(IPlayGameController& controller) override;

    std::string GetTooltipComment() const override { return "- T + Wheel : Edit TimeCount"; }
    bool OnWheelScrollCombination(IEditGameController& controller, Tile& tile, int scrollAmount, int keyCode) override;
};

}
