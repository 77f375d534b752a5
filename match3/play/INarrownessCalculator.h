#pragma once

#include "match3/model/Declarations.h"

namespace Gildrake
{

/// Tells how narrowly a level was won or lost. It is made when the level has loaded, and measures from there.
class INarrownessCalculator : public Object
{
public:
    virtual float CalculateNarrowness(bool isWin, int remainMove) = 0;
};

/// Weighs what is left of missions that the calculator does not understand by itself.
class INarrownessCalculationStrategy : public Object
{
public:
    /// Nothing for a mission that is none of its own.
    virtual std::optional<int> TryCalculateMissionScore(const Mission& mission, const IPlayGameController& controller) const = 0;
};

/// Hears of the end of a level that is played for the solver.
class ISolverListener : public Object
{
public:
    virtual void OnGameEnd(bool isWin, int score, bool isForced) = 0;
};

}
