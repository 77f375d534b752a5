#pragma once

#include "match3/solver/WeightStrategies.h"

namespace Gildrake
{

/// Plays the level that it is given, once.
class BasicSolver : public ISolver
{
public:
    /// Without a weight strategy it has the default one.
    BasicSolver(Ref<IScoreStrategy> scoreLogic, Ref<IMoveStrategy> moveStrategy, Ref<IPickStrategy> pickStrategyStrategy,
                Ref<IWeightStrategy> weightStrategy = {});

    IScoreStrategy& ScoreStrategy() const override { return *scoreStrategy; }
    IMoveStrategy& MoveStrategyStrategy() const override { return *moveStrategy; }
    IPickStrategy& PickStrategyStrategy() const override { return *pickStrategy; }
    IWeightStrategy& WeightStrategy() const override { return *weightStrategy; }

    Task<std::optional<SolverResult>> StartSolver(IPlayGameController& controller,
                                                  Engine::Cancellation::Token cancellationToken = {}) override;

private:
    Ref<IScoreStrategy> scoreStrategy;
    Ref<IMoveStrategy> moveStrategy;
    Ref<IPickStrategy> pickStrategy;
    Ref<IWeightStrategy> weightStrategy;
};

/// Tunes weights by how a run with them went.
class IScoreWeightRegulator : public Object
{
public:
    virtual void Regulate(const std::optional<SolverResult>& result, FileWeightStrategy& strategy) = 0;
};

/// Plays copies of a level that has not begun, and has its weights tuned after each. Its result is that of the last.
class BasicSolverWithWeight : public BasicSolver
{
public:
    BasicSolverWithWeight(Ref<IScoreStrategy> scoreLogic, Ref<IMoveStrategy> moveStrategyLogic, Ref<IScoreWeightRegulator> weightRegulator,
                          int repeatCount, Ref<IPickStrategy> pickStrategyStrategy);

    IScoreWeightRegulator& WeightRegulator() const { return *weightRegulator; }
    int RepeatCount() const { return repeatCount; }

    Task<std::optional<SolverResult>> StartSolver(IPlayGameController& controller,
                                                  Engine::Cancellation::Token cancellationToken = {}) override;

private:
    Ref<IScoreWeightRegulator> weightRegulator;
    int repeatCount;
};

}
