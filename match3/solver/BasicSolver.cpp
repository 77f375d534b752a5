/*
 * Plays a level with a solver's strategies through SolverUtility::Start, either once on the given
 * controller or repeatedly on clones of it. The repeated form keeps one weight strategy for all
 * its runs, so what the regulator changes after one run is in place for the next.
 */
#include "match3/solver/BasicSolver.h"

#include "match3/solver/SolverExecutor.h"

using namespace Engine;

namespace Gildrake
{

BasicSolver::BasicSolver(Ref<IScoreStrategy> scoreLogic, Ref<IMoveStrategy> moveStrategy, Ref<IPickStrategy> pickStrategyStrategy,
                         Ref<IWeightStrategy> weightStrategy)
    : scoreStrategy(std::move(scoreLogic)), moveStrategy(std::move(moveStrategy)), pickStrategy(std::move(pickStrategyStrategy)),
      weightStrategy(std::move(weightStrategy))
{
    // The parameter of the same name has been moved from by now, so the member has to be reached
    // through this.
    if (!this->weightStrategy) this->weightStrategy = New<DefaultWeightStrategy>();
}

Task<std::optional<SolverResult>> BasicSolver::StartSolver(IPlayGameController& controller, Cancellation::Token cancellationToken)
{
    return SolverUtility::Start(controller, *this, std::move(cancellationToken));
}

BasicSolverWithWeight::BasicSolverWithWeight(Ref<IScoreStrategy> scoreLogic, Ref<IMoveStrategy> moveStrategyLogic,
                                             Ref<IScoreWeightRegulator> weightRegulator, int repeatCount,
                                             Ref<IPickStrategy> pickStrategyStrategy)
    : BasicSolver(std::move(scoreLogic), std::move(moveStrategyLogic), std::move(pickStrategyStrategy), New<FileWeightStrategy>()),
      weightRegulator(std::move(weightRegulator)), repeatCount(repeatCount)
{}

Task<std::optional<SolverResult>> BasicSolverWithWeight::StartSolver(IPlayGameController& controller, Cancellation::Token cancellationToken)
{
    // Stays empty when repeatCount is 0 or less, as no run takes place.
    std::optional<SolverResult> result;
    for (int run = 0; run < repeatCount; ++run)
    {
        // A fresh clone for each run leaves the given controller unplayed, so that the next clone
        // starts from the same position.
        const Ref<IPlayGameController> copy = controller.Clone();
        copy->StartGame();
        result = co_await SolverUtility::Start(*copy, *this, cancellationToken);
        copy->DestroySelf();
        // The cast is unchecked and relies on the constructor, which hands a FileWeightStrategy to
        // the base. The regulator is also called after a run without a result, so it has to accept
        // an empty one.
        weightRegulator->Regulate(result, static_cast<FileWeightStrategy&>(WeightStrategy()));
    }
    co_return result;
}

}
