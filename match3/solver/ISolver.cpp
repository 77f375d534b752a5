/*
 * Turns a solver's choices and results into text, and starts a result with the controller's
 * current difficulty and allowed moves, leaving the other fields at their defaults.
 */
#include "match3/solver/ISolver.h"

#include "match3/play/DynamicDifficulty.h"

namespace Gildrake
{

std::string SolverChoice::GetInputIndexString() const
{
    std::string text;
    // Positions count from 1 and nothing separates the entries: inputs 12 and 13 give
    // "Tile(1):(12)Tile(2):(13)".
    for (int position = 0; const int index : inputs) text += fmt::format("Tile({}):({})", ++position, index);
    return text;
}

SolverResult::SolverResult(const IPlayGameController& controller)
    : dynamicDifficulty(controller.CurrentDynamicDifficulty().Value()), initialMoveCount(controller.AllowedMove())
{}

std::string SolverResult::ToString() const
{
    std::vector<std::string> entities, moves;
    // Three left of a kind named X become 'X_3'.
    for (const auto& [index, count] : leftEntities) entities.push_back(fmt::format("'{}_{}'", Engine::NameOf(index), count));
    for (const int input : moveInfos) moves.push_back(fmt::format("({})", input));
    return fmt::format("dd: {}, cl: {}, im: {}, um: {}, sh: {}, cc: {}, Mcc: {}\n{}\n{}\n", dynamicDifficulty, isCleared ? "True" : "False",
                       initialMoveCount, usedMoveCount, shuffleCount, cascadeCount, maxCascadeCount, fmt::join(entities, ","),
                       fmt::join(moves, ","));
}

}
