#pragma once

#include "match3/play/AfterMatchStep.h"
#include "match3/play/GameState.h"

namespace Gildrake
{

/// Runs the steps that follow a move, one after the other, and lets the board settle after each. Then it pops, and the ready state
/// below decides how the level goes on.
class AfterPlayGameState : public GameState
{
public:
    explicit AfterPlayGameState(std::vector<Ref<AfterMatchStep>> steps) : GameState(GameStateIndex::AFTER_PLAY), steps(std::move(steps)) {}
    AfterPlayGameState(const AfterPlayGameState& other);

    const std::vector<Ref<AfterMatchStep>>& Steps() const { return steps; }

    /// Without a view the steps follow each other at once, each a single time. After this the level goes on as one that is shown: it
    /// settles after each step, and repeats those that ask for it. Its copies don't.
    void SettleWithoutView() { settlesWithoutView = true; }

    /// Takes the first step of this class out of the list.
    template <class Step> void RemoveStep()
    {
        const auto found = std::ranges::find_if(steps, [](const Ref<AfterMatchStep>& step) { return dynamic_cast<Step*>(step.Get()); });
        if (found != steps.end()) steps.erase(found);
    }

    Ref<GameState> Clone() const override { return New<AfterPlayGameState>(*this); }
    void OnEnterState(IPlayGameController& controller, const StateEntry& entry) override;
    void OnRestoreState(IPlayGameController& controller, GameStateIndex previousStateIndex, const StateResult& result) override
    {
        stepPaused = false;
    }
    void OnLeaveState(IPlayGameController& controller) override {}
    void HandleUserInput(IPlayGameController& controller, const std::vector<Tile*>& tiles) override {}
    void OnDestroyEntity(Tile& tile, Entity& entity) override;
    void OnHitEntity(Entity& entity) override;
    void Dispose() override;

protected:
    /// The whole run; a game may have another. It ends when its token is cancelled.
    virtual Task<> ActivateStep(IPlayGameController& controller, Engine::Cancellation::Token token);

    bool TimePaused() const { return timePaused; }

private:
    static constexpr double FrameBudget = 0.033; // seconds of work after which the next step waits for the next frame
    static constexpr int MaximumRefreshes = 1000; // no step asks for so many but by a fault

    std::vector<Ref<AfterMatchStep>> steps;
    bool timePaused = false;
    bool wasEntered = false; // in a level that is shown, since the last Dispose. Copies keep no log
    bool settlesWithoutView = false;
    bool stepPaused = false; // the board settles
    Engine::Cancellation run;
};

}
