#pragma once

#include "game/Prelude.h"

namespace Custom
{

/// Says how readily new pieces match where they arrive, in percent: with 100 always if they can, with 0 never, with 50 as it comes. Any
/// other number leaves them to chance. The level tells it what happens.
class ICascadingCalculator : public Object
{
public:
    static constexpr int DefaultCascadingRate = 40;
    static constexpr int Failed = -999999999; // of a calculator that could not tell; leaves the pieces to chance

    virtual int CalculateCascadingRate(IPlayGameController& controller) = 0;
    virtual void OnGameStart(IPlayGameController& controller) {}
    virtual void OnMove(IPlayGameController& controller) {}
    virtual void OnGameEnd(bool isWin) {}
    virtual void OnDestroyEntity(IPlayGameController& controller, Tile& tile, Entity& entity) {}
    virtual std::string CalculatorName() const = 0;
};

}
