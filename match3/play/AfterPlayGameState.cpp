/*
 * Runs the list of after-match steps as one coroutine. OnEnterState starts it; each step is
 * awaited, then the play state is pushed on top so that the board settles, and OnRestoreState
 * clears stepPaused to let the loop go on. When the list is through, the state pops itself. Each
 * await is followed by a look at the token, because Dispose may have cancelled the run in the
 * meantime.
 */
#include "match3/play/AfterPlayGameState.h"

#include "engine/core/Calendar.h"
#include "engine/core/GuardEach.h"
#include "foundation/logging/Debugger.h"
#include "match3/model/IPlayGameController.h"
#include "match3/play/IPlayGameView.h"
#include "match3/play/PlayGameState.h"

using namespace Engine;

namespace Gildrake
{

using Q7NPlatform::Diagnostics::Debugger;

// Only the steps and timePaused are taken over. The other fields keep their defaults, so a copy
// has no run in progress and begins one when it is entered.
AfterPlayGameState::AfterPlayGameState(const AfterPlayGameState& other) : GameState(other), timePaused(other.timePaused)
{
    steps.reserve(other.steps.size());
    for (const Ref<AfterMatchStep>& step : other.steps) steps.push_back(step->Clone());
}

void AfterPlayGameState::OnEnterState(IPlayGameController& controller, const StateEntry& entry)
{
    const auto* pass = entry.Given<AfterPlayParam>();
    timePaused = pass && pass->timePaused;
    if (controller.View())
    {
        // A job that has ended counts too, so each entry but the first says this.
        if (std::exchange(wasEntered, true)) Debugger::Warning("AfterPlayGameState.ActivateStep Previous Job Exist!!!");
        Debugger::Verbose("AfterPlayGameState.ActivateStep START!");
    }
    // The token must be taken after Renew, so that it belongs to this run, the one that Dispose
    // cancels.
    run.Renew();
    ActivateStep(controller, run.GetToken()).Start();
}

Task<> AfterPlayGameState::ActivateStep(IPlayGameController& controller, Cancellation::Token token)
{
    // Measures how long the machine works, which no game clock knows; it only decides in which frame a step runs.
    double begun = Engine::Monotonic::Seconds();
    auto elapsed = [&begun] { return Engine::Monotonic::Seconds() - begun; };
    int refreshes = 0;
    // The index moves only at the end of the body, so that continue runs the same step again.
    for (size_t i = 0; i < steps.size();)
    {
        if (controller.View() && elapsed() > FrameBudget)
        {
            Debugger::Verbose("AfterPlayGameState.ActivateStep Too Long: {}", elapsed());
            co_await controller.GetClock().Next(token);
            begun = Engine::Monotonic::Seconds();
            Debugger::Verbose("AfterPlayGameState.ActivateStep Restart: {}", elapsed());
        }

        AfterMatchStep& step = *steps[i];
        // Taken before the step runs, so that isUntouched can tell whether the step changed the
        // board.
        const int64_t changesBefore = controller.GetBoard().Changes();
        const auto running = Guard([&] { return std::optional(step.Activate(controller, timePaused)); });
        StepResult result = StepResult::FINISHED; // also of a step that fails
        if (running) result = co_await *running;
        if (token.IsCancelled()) co_return;
        // Still reaches PopState below, so only the remaining steps are lost. GAME_OVER returns
        // instead and leaves this state on the stack under the one it pushes.
        if (result == StepResult::ERROR) break;
        if (result == StepResult::GAME_OVER)
        {
            controller.PushState(FailParam{.isForced = true});
            co_return;
        }

        bool again = false;
        // Most steps find nothing to do, and where nobody looks on, a board that is at rest need not be searched again.
        const auto isUntouched = [&]
        {
            // The first step is never passed over, so the board settles at least once after the
            // move. A step that asks for a refresh isn't either, as its result isn't FINISHED.
            return i > 0 && result == StepResult::FINISHED && controller.GetBoard().Changes() == changesBefore &&
                   std::ranges::none_of(controller.GetBoard().Checked(),
                                        [&](const Tile* tile) { return controller.IsInsideCurrentCamera(*tile); });
        };
        if (controller.View() || (settlesWithoutView && !isUntouched()))
        {
            // Set before the push, because the play state may finish within the call and clear the
            // flag through OnRestoreState. Set afterwards, it would stay true and the wait would
            // never end.
            stepPaused = true;
            controller.PushState(result == StepResult::WAIT_UPDATE ? StateEntry(PlayParam{}) : GameStateIndex::PLAY);
            if (stepPaused) co_await controller.GetClock().Until([this] { return !stepPaused; }, token);
            again = result == StepResult::NEED_REFRESH;
        }
        if (token.IsCancelled()) co_return;
        // The count belongs to one step and is reset when the next begins. With a limit of 1000 a
        // step can run 1001 times: the request after the last run is refused and the list goes on.
        if (again && ++refreshes > MaximumRefreshes)
        {
            Log::Error(fmt::format("{} never finishes", typeid(step).name()));
            again = false;
        }
        if (again) continue;
        refreshes = 0;
        ++i;
    }
    if (controller.View()) Debugger::Verbose("AfterPlayGameState.ActivateStep END: {}, {}", elapsed(), controller.CurrentStates().size());
    controller.PopState();
}

void AfterPlayGameState::OnDestroyEntity(Tile& tile, Entity& entity)
{
    GuardEach(steps, [&](const Ref<AfterMatchStep>& step) { step->OnDestroyEntity(tile, entity); });
}

void AfterPlayGameState::OnHitEntity(Entity& entity)
{
    GuardEach(steps, [&](const Ref<AfterMatchStep>& step) { step->OnHitEntity(entity); });
}

void AfterPlayGameState::Dispose()
{
    if (std::exchange(wasEntered, false)) Debugger::Verbose("AfterPlayGameState.Dispose");
    // The run ends at its next look at the token and leaves without popping the state.
    run.Cancel();
}

}
