#pragma once

#include "match3/solver/ISolver.h"

namespace Gildrake
{

/// As the hint ranks moves. Nothing is played.
class GetScoreByHintStrategy : public IScoreStrategy
{
public:
    int ClearScore() const override { return std::numeric_limits<int>::max(); }
    Scored GetScore(IInteraction& interaction, IPlayGameController& controller, Ptr<IWeightStrategy> weightStrategy) override;
};

/// Plays the move on a copy and weighs all that it does.
class GetScoreBySimulationStrategy : public IScoreStrategy
{
public:
    explicit GetScoreBySimulationStrategy(int dimension) : dimension(dimension) {}

    int CurrentDimension = 1; // for the log

    /// How many moves a run looks ahead, with the first.
    int Dimension() const { return dimension; }

    int ClearScore() const override { return 10'000'000; }
    Scored GetScore(IInteraction& interaction, IPlayGameController& controller, Ptr<IWeightStrategy> weightStrategy = nullptr) override;

    /// With a share of the best that one of the moves that there are now would bring after it.
    Scored GetScoreByTwoDepth(IInteraction& interaction, IPlayGameController& controller, Ptr<IWeightStrategy> weightStrategy = nullptr);

private:
    int dimension;
};

}
