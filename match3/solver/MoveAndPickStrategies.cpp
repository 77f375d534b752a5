/*
 * Decides when a solver may move and which of the scored choices it takes. Both pickers throw on
 * an empty list before they look at a score, and return the inputs of one choice.
 */
#include "match3/solver/MoveAndPickStrategies.h"

#include "foundation/utility/ColoredDebug.h"
#include "foundation/utility/GaussianRandom.h"
#include "match3/play/ReadyGameState.h"
#include "match3/solver/SolverExecutor.h"

using namespace Engine;

namespace Gildrake
{

using Q7NModule::Utility::ColoredDebug, Q7NModule::Utility::DebugColor;

bool MoveReadyStateStrategy::MoveWhen(const IPlayGameController& controller) const
{
    // The index is compared first, so the front state is cast only while READY is current.
    return controller.GetCurrentStateIndex() == GameStateIndex::READY &&
           Guard([&] { return !dynamic_cast<const ReadyGameState&>(*controller.CurrentStates().front()).OnSwapOfMerge(); });
}

std::vector<int> PickOnlyBestStrategy::Pick(std::span<const SolverChoice> choices)
{
    if (choices.empty()) throw std::invalid_argument("there is nothing to pick");
    const SolverChoice& best = *std::ranges::max_element(choices, {}, &SolverChoice::score);
    if (SolverUtility::EnableLog)
        ColoredDebug::Log(fmt::format("Pick [{0}] >> Score: {1}", best.GetInputIndexString(), best.score), DebugColor::Orange);
    return best.inputs;
}

std::vector<int> PickStandardTableStrategy::Pick(std::span<const SolverChoice> choices)
{
    if (choices.empty()) throw std::invalid_argument("there is nothing to pick");
    std::vector<const SolverChoice*> table;
    for (const SolverChoice& choice : choices) table.push_back(&choice);
    // Ascending, so that rank 0 is the worst choice; equal scores keep the order in which they
    // were given.
    std::ranges::stable_sort(table, {}, &SolverChoice::score);
    const float count = float(table.size());
    // With 10 choices, a mean of 0.5 and a deviation of 0.25, the draw gets 5 and 5 within 0 to
    // 10. A draw of 7.4 takes index 7; one of exactly 10 would be past the end, hence the min
    // below.
    const double drawn = Q7NModule::Utility::GaussianRandom::NextClamped(Mean() * count, StdDeviation() * 2 * count, 0, count);
    return table[std::min(size_t(drawn), table.size() - 1)]->inputs;
}

}
