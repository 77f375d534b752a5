#pragma once

#include "match3/solver/ISolver.h"

// Two simple players, as strategies of the solver. Neither tries a move out.

/// To a careless player one move is as good as another.
class CarelessScoreStrategy : public Gildrake::IScoreStrategy
{
public:
    int ClearScore() const override { return std::numeric_limits<int>::max(); }
    Scored GetScore(Gildrake::IInteraction& move, Gildrake::IPlayGameController& level, Engine::Ptr<Gildrake::IWeightStrategy>) override
    {
        return {0, Engine::Ref(&level)};
    }
};

/// A careful player looks at what a move takes, hits from the side or sets off. What the goals need counts most: the thing itself, what
/// lets it out, what a lock asks for, the way of a treasure, a cell without the spread. Then come special pieces, in the hint's order, and
/// then whatever else stands in the way. He does not think of what falls afterwards.
class CarefulScoreStrategy : public Gildrake::IScoreStrategy
{
public:
    CarefulScoreStrategy();
    ~CarefulScoreStrategy() override;

    int ClearScore() const override { return std::numeric_limits<int>::max(); }
    Scored GetScore(Gildrake::IInteraction& move, Gildrake::IPlayGameController& level, Engine::Ptr<Gildrake::IWeightStrategy>) override;

private:
    class Look;

    std::unique_ptr<Look> look; // at the board of this turn
};

/// Chance decides between the best.
class PickAnyBestStrategy : public Gildrake::IPickStrategy
{
public:
    std::vector<int> Pick(std::span<const Gildrake::SolverChoice> choices) override;
};
