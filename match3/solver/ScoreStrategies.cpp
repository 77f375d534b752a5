/*
 * Turns one possible move into a score and the position that it is judged by. The hint strategy
 * takes the move's own priority and hands back the live controller. The simulation strategy has
 * the move played on a clone, reads the score gathered there and returns a further clone of the
 * outcome, from which a deeper search can go on.
 */
#include "match3/solver/ScoreStrategies.h"

#include "foundation/utility/ColoredDebug.h"
#include "match3/matching/IInteractionStrategy.h"
#include "match3/matching/InteractionHelper.h"
#include "match3/model/IGameInitializer.h"
#include "match3/solver/Simulation.h"
#include "match3/solver/SolverExecutor.h"

using namespace Engine;

namespace Gildrake
{

using Q7NModule::Utility::ColoredDebug, Q7NModule::Utility::DebugColor;

IScoreStrategy::Scored GetScoreByHintStrategy::GetScore(IInteraction& interaction, IPlayGameController& controller, Ptr<IWeightStrategy>)
{
    return {interaction.Priority(), Ref(&controller)};
}

static void TraceStep(int step, const IInteraction& interaction, int score, const SimulationResult& result, DebugColor color)
{
    if (!SolverUtility::EnableLog) return;
    ColoredDebug::Log(fmt::format("Step {0} [{1}] : {2}", step, InteractionHelper::GetInputIndexString(interaction), score), color);
    Log::Info(result.Histories());
}

IScoreStrategy::Scored GetScoreBySimulationStrategy::GetScore(IInteraction& interaction, IPlayGameController& controller,
                                                              Ptr<IWeightStrategy> weightStrategy)
{
    return Guard([&]() -> Scored
    {
        const Ref<SimulationResult> result = SimulationUtility::Simulate(controller, interaction, weightStrategy);
        // A win replaces the gathered score, so that a caller can tell it by comparing with
        // ClearScore.
        const int score = result->IsCleared() ? ClearScore() : result->Score();
        if (score >= 1) TraceStep(CurrentDimension, interaction, score, *result, DebugColor::White);
        // The result destroys its own copy of the level when it goes, so the position handed out
        // has to be a clone.
        return {score, result->Controller().Clone()};
    });
}

IScoreStrategy::Scored GetScoreBySimulationStrategy::GetScoreByTwoDepth(IInteraction& interaction, IPlayGameController& controller,
                                                                        Ptr<IWeightStrategy> weightStrategy)
{
    return Guard([&]() -> Scored
    {
        const Ref<SimulationResult> first = SimulationUtility::Simulate(controller, interaction, weightStrategy);
        const int score = first->IsCleared() ? ClearScore() : first->Score();
        TraceStep(1, interaction, score, *first, DebugColor::White);
        const Ref<IPlayGameController> position = first->Controller().Clone();

        int best = 0;
        // The moves come from the board before the first move but are played on the position after
        // it; ProgressOneStep finds their tiles again by coordinates.
        for (const Ref<IInteraction>& next :
             controller.Initializer().InteractionStrategy().CreateInteractionInfos(controller, std::nullopt))
        {
            const Ref<SimulationResult> second = SimulationUtility::Simulate(*position, *next, weightStrategy);
            const int nextScore = second->IsCleared() ? ClearScore() : second->Score();
            TraceStep(2, interaction, nextScore, *second, DebugColor::Purple);
            best = std::max(best, nextScore);
            if (best == ClearScore()) break;
        }
        // With a multiple of 0.5, a first score of 200 and a best of 300 give 200 + 150 = 350. As
        // best starts at 0, negative follow-ups take nothing away.
        const int extra = int(SolverUtility::SimulationMultiple * float(best));
        ColoredDebug::Log(fmt::format("Step1 {0} + Step2*{1} {2} = {3}", score, SolverUtility::SimulationMultiple, extra, score + extra),
                          DebugColor::Cyan);
        return {score + extra, position};
    });
}

}
