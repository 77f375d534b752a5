/*
 * Plays a level with a solver until it is won, lost or stuck. Each pass of the run asks whether a
 * move may be made; if so, it lists and scores the moves, looks further ahead, has one picked and
 * enters it, and then the level goes on by one step. The run ends only after the board has come to
 * rest, and then the result is written. Shuffles and cascades are counted on the side by events
 * that the executor subscribes to before the first pass. MoveOne is a separate path for a single
 * move and uses none of these counters.
 */
#include "match3/solver/SolverExecutor.h"

#include "engine/core/Calendar.h"
#include "engine/core/Program.h"
#include "foundation/utility/ColoredDebug.h"
#include "match3/matching/IInteractionStrategy.h"
#include "match3/model/IGameInitializer.h"
#include "match3/play/GameState.h"
#include "match3/play/IPlayGameView.h"
#include "match3/play/Mission.h"
#include "match3/solver/ScoreStrategies.h"

using namespace Engine;

namespace Gildrake
{

using Q7NModule::Utility::ColoredDebug, Q7NModule::Utility::DebugColor;

Gildrake::SubjectManager& SolverUtility::SubjectManager()
{
    // Made at the first call and never destroyed, so those who still use it while the program
    // shuts down find it alive.
    [[clang::no_destroy]] static Gildrake::SubjectManager hub;
    return hub;
}

Task<std::optional<SolverResult>> SolverUtility::Start(IPlayGameController& controller, ISolver& solver,
                                                       Cancellation::Token cancellationToken)
{
    // Each run gets an executor of its own, because the shuffle and cascade counters are never
    // reset.
    return New<SolverExecutor>()->ExecuteSolver(controller, solver, std::move(cancellationToken));
}

bool SolverUtility::IsGameEnd(IPlayGameController& controller)
{
    // This turns true as soon as the last move is spent, even while pieces still fall. Whoever
    // needs the outcome has to wait for rest and ask again.
    return controller.GetCurrentStateIndex() == GameStateIndex::FAIL || controller.AllowedMove() == 0 || controller.IsMissionCompleted() ||
           controller.DidTimeBombExploded();
}

bool SolverUtility::IsAtRest(const IPlayGameController& controller)
{
    using enum GameStateIndex;
    const GameStateIndex state = controller.GetCurrentStateIndex();
    return state == NONE || state == READY || state == FAIL || state == SUCCESS;
}

// ---- a run

static void ComplainOfTooManyInputs(const IPlayGameController& controller)
{
    const auto locked = std::ranges::count_if(controller.PlayingTiles(), [](const Tile* tile) { return tile->IsLocked(); });
    ColoredDebug::Log(fmt::format("It's wrong!!! | State: {0}", NameOf(controller.GetCurrentStateIndex())), DebugColor::Cyan);
    ColoredDebug::Log(fmt::format("It's wrong!!! | Lock Tiles: {0}", locked), DebugColor::Cyan);
    Log::Error("It's wrong!!!");
}

/// False when the position is to be looked at again.
static Task<bool> PauseAt(IBreakPoint& breakPoint, SolverStatus status, Cancellation::Token cancellationToken)
{
    // The listener is told before Pause is read, so it can clear the flag at once and let the run
    // go on without waiting.
    Guard([&] { breakPoint.OnPaused(status); });
    if (breakPoint.Pause) co_await Frame.Until([&breakPoint] { return !breakPoint.Pause; }, cancellationToken);
    // Set again so that the next move stops here too. ResumeWithSimulation likewise holds for one
    // stop only, as the exchange clears it.
    breakPoint.Pause = true;
    co_return !std::exchange(breakPoint.ResumeWithSimulation, false);
}

Task<std::optional<SolverResult>> SolverExecutor::ExecuteSolver(IPlayGameController& controller, ISolver& solver,
                                                                Cancellation::Token cancellationToken)
{
    SolverResult result(controller);
    // Subscribed before the first step, or early shuffles and cascades would be missing from the
    // result.
    controller.GetSubjectManager().SubscribeSubjects(*this);
    bool invalidSolver = false;
    for (double idlePasses = 0;;)
    {
        bool canMove = solver.MoveStrategyStrategy().MoveWhen(controller);
        const bool isUnderWay = !canMove && !controller.View() && !SolverUtility::IsAtRest(controller); // soon it will not be
        // Without a view, a board in motion is not tested at all but just gets its next update. A
        // cancelled run thus also plays out the current move before it stops.
        if (!isUnderWay && IsFinished(controller, cancellationToken))
        {
            // What a move has done is known only when the board is at rest: the last one may still win, and a goal may come back.
            co_await WaitForRest(controller, cancellationToken).OrThrow();
            if (IsFinished(controller, cancellationToken)) break;
            // Waiting let the board move on, so the earlier answer is out of date. It is asked
            // again when the game turned out not to be over.
            canMove = solver.MoveStrategyStrategy().MoveWhen(controller);
        }
        if (canMove)
        {
            std::vector<SolverChoice> choices = GetAvailableChoices(controller, solver.ScoreStrategy(), solver.WeightStrategy());
            // Extra scores are added after the sorting and the list is not sorted again, so the
            // picker gets the moves in the order of their first scores.
            Guard([&] { CalculateExtraScores(solver, choices); });
            // Leaving here does not mark the solver as invalid; the fail reason then comes from
            // the shuffle, the bomb or, failing these, OutOfMoves.
            if (choices.empty()) break;
            const std::vector<int> bestInputs = solver.PickStrategyStrategy().Pick(choices);
            // When the position is to be looked at again, nothing is entered and the level does
            // not advance. The next pass scores the moves anew, which takes in settings changed
            // during the pause.
            if (const Ptr<IBreakPoint> breakPoint = solver.BreakPoint())
                if (!co_await PauseAt(*breakPoint, {choices, bestInputs, Ref(&controller)}, cancellationToken).OrThrow())
                {
                    ++idlePasses;
                    continue;
                }

            // Only an accepted input is recorded and resets the idle count. A refused one leaves
            // the count growing, so a solver that keeps picking it is stopped in the end.
            if (controller.HandleUserInput(ConvertIndexesToTiles(controller, bestInputs)))
            {
                idlePasses = 0;
                result.moveInfos.insert(result.moveInfos.end(), bestInputs.begin(), bestInputs.end());
                SolverUtility::SubjectManager().Send(&ISolverMoveEvent::Move, bestInputs, controller);
            }
            const int moves = std::max(controller.InitialAllowedMove(), result.initialMoveCount); // it may have been given more for the run
            // moveInfos is one flat list of tile indexes, so a move of two tiles adds two. With 25
            // moves the limit is 25 * 10 = 250 entries, and the 251st ends the run. The product is
            // made in 64 bits so that a huge move count cannot overflow.
            invalidSolver = std::ssize(result.moveInfos) > int64_t(MaximumInputsPerMove) * moves;
            if (invalidSolver)
            {
                ComplainOfTooManyInputs(controller);
                break;
            }
        }

        const double before = controller.GetClock().Time;
        if (controller.View()) co_await Frame.Next();
        else controller.Update();
        // Tested before this pass is added. Without a view each pass counts as 1, so 1001 idle
        // ones are let through and the next one ends the run. With a view a pass counts by the
        // game time that went by: half a step adds 0.5, a stopped clock adds 0, and more than a
        // step still adds 1.
        invalidSolver = idlePasses >= MaximumIdlePasses;
        // On the screen, somebody may have stopped the game or slowed it down.
        idlePasses += controller.View() ? std::min((controller.GetClock().Time - before) / Program::StepLength, 1.) : 1;
        if (invalidSolver)
        {
            Log::Error("Infinity Loop!!!");
            break;
        }
    }
    // Some of the breaks above leave the loop while the board may still be moving, and the counts
    // below have to be taken from a settled one.
    co_await WaitForRest(controller, cancellationToken).OrThrow();
    WriteResult(controller, result, invalidSolver);
    co_return result;
}

Task<> SolverExecutor::WaitForRest(IPlayGameController& controller, Cancellation::Token cancellationToken)
{
    // With a view the frames drive the level, so this only waits. The loop below then finds the
    // board at rest and does nothing.
    if (controller.View() && !SolverUtility::IsAtRest(controller))
        co_await Frame.Until([&controller] { return SolverUtility::IsAtRest(controller); }, cancellationToken);
    // The cap keeps a board that never settles from hanging the run, so the caller may get it back
    // still in motion.
    for (int pass = 0; pass < MaximumIdlePasses && !SolverUtility::IsAtRest(controller); ++pass) controller.Update();
}

bool SolverExecutor::IsFinished(IPlayGameController& controller, const Cancellation::Token& cancellationToken)
{
    // Cancelling counts as finished, so the loop ends in the usual way and still gives a result.
    return Guard([&] { return SolverUtility::IsGameEnd(controller) || cancellationToken.IsCancelled() || !controller.CanPlay(); });
}

void SolverExecutor::OnCascade(int count)
{
    // Cascades of 3, 5 and 2 make a total of 10 and a maximum of 5.
    cascadeCount += count;
    maxCascadeCount = std::max(maxCascadeCount, count);
}

// ---- choices

/// In the order in which the board lists its moves, up to one that clears the level.
template <class Score> static std::vector<SolverChoice> ListChoices(IPlayGameController& controller, int clearScore, Score&& scoreOf)
{
    std::vector<SolverChoice> choices;
    choices.reserve(32);
    for (const Ref<IInteraction>& move : controller.Initializer().InteractionStrategy().CreateInteractionInfos(controller, std::nullopt))
    {
        auto [score, position] = scoreOf(*move);
        // Moves are kept as tile indexes, not as tiles, so a choice found on a simulated copy can
        // be told and entered on another board.
        choices.push_back({SolverExecutor::ConvertTilesToIndexes(move->InputTiles()), score, std::move(position)});
        // The clearing move is already in the list when the loop stops. The moves after it are
        // neither scored nor offered to the picker.
        if (score >= clearScore) break;
    }
    return choices;
}

std::vector<SolverChoice> SolverExecutor::GetAvailableChoices(IPlayGameController& controller, IScoreStrategy& scoreStrategy,
                                                              IWeightStrategy& weightStrategy)
{
    std::vector<SolverChoice> choices = ListChoices(controller, scoreStrategy.ClearScore(), [&](IInteraction& move)
    { return scoreStrategy.GetScore(move, controller, weightStrategy); });
    if (!std::ranges::is_sorted(choices, std::greater(), &SolverChoice::score)) // as they are for who likes all moves alike
        std::ranges::stable_sort(choices, std::greater(), &SolverChoice::score);
    return choices;
}

void SolverExecutor::CalculateExtraScores(ISolver& solver, std::vector<SolverChoice>& availableChoices)
{
    auto* simulation = dynamic_cast<GetScoreBySimulationStrategy*>(&solver.ScoreStrategy());
    if (!simulation || simulation->Dimension() < 2) return;
    // A move that wins at once needs no look ahead, and nothing added to the others should cost
    // time or blur its lead.
    if (std::ranges::any_of(availableChoices, [&](const SolverChoice& choice) { return choice.score >= simulation->ClearScore(); })) return;

    // One time budget serves all depths and choices of this call. It is checked before each
    // choice, so the scoring under way may still run over it, and when it ends the remaining
    // choices keep the scores they have.
    const double begun = Monotonic::Seconds();
    // Depth is the outer loop so that every choice is taken one step further before any goes two;
    // a timeout then leaves them at most one step apart.
    for (int depth = 2; depth <= simulation->Dimension(); ++depth)
        for (SolverChoice& choice : availableChoices)
        {
            if (const double passed = Monotonic::Seconds() - begun; passed > SolverUtility::MoveLimitSeconds)
            {
                if (SolverUtility::EnableLog) ColoredDebug::Log(fmt::format("Time out! Stopped {0}", int(passed)), DebugColor::Cyan);
                return;
            }
            simulation->CurrentDimension = depth;
            const std::vector<SolverChoice> next = GetAvailableChoices(*choice.controller, *simulation, solver.WeightStrategy());
            // A position without moves keeps its score and its controller, and the other choices
            // go on.
            if (next.empty()) continue;
            const SolverChoice& best = next.front();
            // Each depth adds the same share, not a shrinking one. With 0.5, a score of 100
            // followed by bests of 60 and 40 becomes 130 and then 150.
            choice.score += int(float(best.score) * SolverUtility::SimulationMultiple);
            // The choice now stands at the position after its best follow-up, from which the next
            // depth starts.
            choice.controller = best.controller;
            if (SolverUtility::EnableLog)
                ColoredDebug::Log(fmt::format("[{0}], BestStep2 [{1}], score: {2}, result: {3}", choice.GetInputIndexString(),
                                              best.GetInputIndexString(), best.score, choice.score),
                                  DebugColor::Purple);
        }
}

Task<std::vector<int>> SolverExecutor::MoveOne(IPlayGameController& controller, ISolver& solver, bool withMove)
{
    constexpr int MaximumPasses = 100;
    IScoreStrategy& scores = solver.ScoreStrategy();
    auto* simulation = dynamic_cast<GetScoreBySimulationStrategy*>(&scores);
    const std::vector<int> picked = solver.PickStrategyStrategy().Pick(ListChoices(controller, scores.ClearScore(), [&](IInteraction& move)
    {
        // The second move is already weighed in here, so CalculateExtraScores is not called. A win
        // by the second move adds only half of ClearScore at a multiple of 0.5, which by itself
        // does not stop the listing; a win by the first does.
        return simulation ? simulation->GetScoreByTwoDepth(move, controller, solver.WeightStrategy())
                          : scores.GetScore(move, controller, solver.WeightStrategy());
    }));
    // Without withMove this is pure advice: the scoring ran on copies and the level has had no
    // input.
    if (!withMove) co_return picked;

    controller.HandleUserInput(ConvertIndexesToTiles(controller, picked));
    // Goes on until the solver could move again or the game is over, so that calls can follow one
    // another. After 100 passes it gives up and still returns the move.
    for (int pass = 0; !solver.MoveStrategyStrategy().MoveWhen(controller) && !SolverUtility::IsGameEnd(controller); ++pass)
    {
        if (pass == MaximumPasses)
        {
            for (int line = 0; line < 3; ++line) ColoredDebug::Log("It's infinity Loop!!", DebugColor::Cyan);
            break;
        }
        if (controller.View()) co_await Frame.Next();
        else controller.Update();
    }
    co_return picked;
}

std::vector<int> SolverExecutor::ConvertTilesToIndexes(const std::vector<Tile*>& tiles)
{
    std::vector<int> indexes(tiles.size());
    std::ranges::transform(tiles, indexes.begin(), &Tile::Index);
    return indexes;
}

std::vector<Tile*> SolverExecutor::ConvertIndexesToTiles(const IPlayGameController& controller, const std::vector<int>& indexes)
{
    std::vector<Tile*> tiles(indexes.size());
    // The order of the inputs is kept. Each index has to name a tile of this board, as the tile
    // found is dereferenced.
    std::ranges::transform(indexes, tiles.begin(), [&](int index) { return &*Ptr(controller.GetTile(index)); });
    return tiles;
}

// ---- the result

void SolverExecutor::WriteResult(IPlayGameController& controller, SolverResult& result, bool invalidSolver) const
{
    result.isCleared = controller.IsMissionCompleted();
    // The first reason that holds wins, so a failed shuffle hides a bomb that went off. OutOfMoves
    // is also what remains for a cancelled run.
    if (!result.isCleared)
        result.failReason = invalidSolver                      ? FailReason::InvalidSolver
                            : shuffleFailed                    ? FailReason::ShuffleFailed
                            : controller.DidTimeBombExploded() ? FailReason::TimeBombExploded
                                                               : FailReason::OutOfMoves;
    // With 25 moves at the start and 4 left, 21 were used.
    result.usedMoveCount = result.initialMoveCount - controller.AllowedMove();
    result.leftEntities = GetLeftEntities(controller);
    result.leftMissions = GetLeftMissions(controller);
    result.shuffleCount = shuffleCount;
    result.cascadeCount = cascadeCount;
    result.maxCascadeCount = maxCascadeCount;
}

SolverResult::Counts SolverExecutor::GetLeftEntities(const IPlayGameController& controller)
{
    SolverResult::Counts counts;
    for (const Tile* tile : controller.PlayingTiles())
        for (const Entity* entity : tile->Entities())
        {
            // A linear search keeps the kinds in the order in which they are first met on the
            // board. An entity counts once for each tile that lists it.
            const auto known = std::ranges::find(counts, entity->Index(), &SolverResult::Counts::value_type::first);
            if (known == counts.end()) counts.emplace_back(entity->Index(), 1);
            else ++known->second;
        }
    return counts;
}

SolverResult::Counts SolverExecutor::GetLeftMissions(const IPlayGameController& controller)
{
    SolverResult::Counts counts;
    // Missions that are empty or met are left out. Two open missions for the same kind give two
    // entries, as nothing is merged here.
    for (const Ref<Mission>& mission : controller.Missions())
        if (const int left = mission ? mission->GetRemainCount(controller) : 0; left > 0)
            counts.emplace_back(Ptr(mission->MissionEntity())->Index(), left);
    return counts;
}

}
