/*
 * Runs a board against a clock that is driven from outside, and leads it part by part to its end.
 * PassTime lowers the seconds and fires the events; PassRealTime feeds it with measured time. The
 * ready state takes the player's swap and pushes PLAY, and the AFTER_PLAY steps follow with the
 * board's upkeep. There GoToNextPartStep brings in the goals and the full time of the next part
 * once the present goals are met. If none follows, the completed mission is left for the ready
 * state to find.
 */
#include "game/modes/minigame/MiniGameController.h"

#include "engine/core/Calendar.h"
#include "game/analytics/NamedFailure.h"
#include "game/play/CustomReadyGameState.h"
#include "game/rules/board/CustomShuffleRule.h"
#include "game/rules/definition/AfterMoveSteps.h"
#include "game/rules/overlays/CustomCheckChurrosStep.h"
#include "match3/model/CameraGlobalSetting.h"
#include "match3/play/IPlayGameView.h"
#include "match3/play/TurnChangeSteps.h"

using namespace Gildrake;

namespace
{

/// Waits for the player as in any level, but it is the time that runs out.
class MiniGameReadyState final : public Custom::CustomReadyGameState
{
public:
    Ref<GameState> Clone() const override { return New<MiniGameReadyState>(*this); }

    void OnRestoreState(IPlayGameController& controller, GameStateIndex previousStateIndex, const StateResult& result) override
    {
        const auto* game = dynamic_cast<const MiniGameController*>(&controller);
        // Here a loss is pushed only on the way back from a state other than PLAY. A completed
        // mission goes to the base class even with 0 seconds left, so a win beats the clock.
        const bool isTimeOver = game && game->SecondsLeft() <= 0 && previousStateIndex != GameStateIndex::PLAY;
        if (isTimeOver && !controller.IsMissionCompleted()) controller.PushState(GameStateIndex::FAIL);
        else CustomReadyGameState::OnRestoreState(controller, previousStateIndex, result);
    }
    void Update(IPlayGameController&) override {}

protected:
    Task<> Interact(IPlayGameController& controller, std::vector<Tile*> tiles) override
    {
        // The flag lets one interaction through at a time: a swap that comes while another is
        // awaited returns at once. PLAY is pushed before the flag is lowered, and not at all when
        // no interactions come back.
        if (OnSwapOfMerge()) co_return;
        SetOnSwapOfMerge(true);
        const std::optional<Interactions> interactions =
            co_await NameFailure("MiniGameReadyState.Interact : ", controller.Interact(std::move(tiles)));
        if (interactions) controller.PushState(PlayParam{*interactions});
        SetOnSwapOfMerge(false);
    }
};

/// When a part's goals are reached the board moves on. After the last one the ready state ends the game, as any level: the board settles
/// after each step, and a win that was decided here would be covered by that.
class GoToNextPartStep final : public AfterMatchStep
{
public:
    Task<StepResult> Activate(IPlayGameController& controller, bool) override
    {
        auto* game = dynamic_cast<MiniGameController*>(&controller);
        // The order of the tests matters: GoToNextPart changes goals and clock, so it may be
        // called only when the present mission is known to be complete.
        if (!game || !game->IsMissionCompleted() || !game->GoToNextPart()) co_return StepResult::FINISHED;
        co_await NameFailure("MiniGameCameraMoveStep.MoveToNextCamera : ",
                             game->OnChangeCamera(*game->CreateCurrentCameraBoardArea(), true));
        co_return StepResult::FINISHED;
    }
};

/// Copies that count what is done. A level's file may leave entries empty.
std::vector<Ref<Mission>> GoalsOf(const CameraDetailParameter& part)
{
    std::vector<Ref<Mission>> goals;
    for (const Ref<Mission>& goal : part.missions)
        if (goal.Get()) goals.push_back(goal->Clone());
    return goals;
}

/// The step of every level that sees to it that there is a move.
Ref<AfterMatchStep> ShuffleStep()
{
    const std::optional<Ref<AfterMatchStep>> step = Custom::AfterMoveSteps.Call(Custom::AfterMove::Shuffle);
    return step.value_or(nullptr);
}

}

// The qualified call takes the base's table, as the override would return the very member that is
// being built here. It is copied, so the changes below stay with this object.
MiniGameRules::MiniGameRules() : states(CustomGameInitializer::States())
{
    states.erase(GameStateIndex::BONUS);
    states.erase(GameStateIndex::SHOW_COMBO);
    states[GameStateIndex::READY] = New<MiniGameReadyState>();
    // The shuffle stands after the change of part, so that it deals with the board on which the
    // player moves next.
    states[GameStateIndex::AFTER_PLAY] = New<AfterPlayGameState>(std::vector<Ref<AfterMatchStep>>{
        New<CheckTurnChangeStep>(), New<Custom::CustomCheckChurrosStep>(), New<GoToNextPartStep>(), ShuffleStep()});
}

MiniGameController::MiniGameController(IGameInitializer& rules, Ptr<IPlayGameView> view, double seconds)
    : PlayGameController(rules, view, -1), secondsInAll(seconds), secondsLeft(seconds), lastSecond(int(seconds))
{}

void MiniGameController::OnLoadCompleted()
{
    PlayGameController::OnLoadCompleted();
    for (Tile* tile : PlayingTiles()) tile->OnEntityChanged();
}

void MiniGameController::StartGame()
{
    SetAllowedMove(MoveCount);
    const CameraDetailParameter* const part = CurrentCameraDetailParameter();
    // A part's own goals replace the missions only when it has some; otherwise those already set
    // stay. Either way they are in place before the base starts the game.
    if (const std::vector<Ref<Mission>> goals = part ? GoalsOf(*part) : std::vector<Ref<Mission>>(); !goals.empty())
    {
        SetMissions(goals);
        for (const Ref<Mission>& goal : goals) OnCreateMission(*goal);
    }
    PlayGameController::StartGame();
}

void MiniGameController::OnChangeAllowedMove(int newAllowedMove)
{
    // Refilled at 1, before the count can reach 0. Should the refill itself be reported here,
    // 99999 is not below 2, so it does not go round again.
    if (newAllowedMove < 2) SetAllowedMove(MoveCount);
    for (Tile* tile : PlayingTiles()) tile->ClearAbilityResistance();
}

Task<> MiniGameController::SendDestroyEntity(Tile& tile, Entity& destroyedEntity, bool ignoreMission, bool ignoreEffect, HitType hitType)
{
    if (Initializer().ScoreCount() == 0) destroyedEntity.SetDidCalculatedScore(true); // without stars it earns no points
    return PlayGameController::SendDestroyEntity(tile, destroyedEntity, ignoreMission, ignoreEffect, hitType);
}

// Once the time is over, further calls do nothing, so OnEndTimer fires once unless seconds are
// added again. A long step tells only the newest second: 10.5 less 3 leaves 7.5, and 7 is told
// without 9 and 8.
void MiniGameController::PassTime(double seconds)
{
    if (secondsLeft <= 0) return;
    secondsLeft = std::max(secondsLeft - seconds, 0.0);
    const int left = int(secondsLeft);
    if (std::exchange(lastSecond, left) != left) OnElapseSecond(left);
    if (secondsLeft <= 0) OnEndTimer();
}

void MiniGameController::PassRealTime()
{
    const double now = Monotonic::Seconds();
    // With no earlier reading, now is taken from itself. Calls at 100.0, 100.5 and 103.0 therefore
    // pass 0, 0.5 and 2.5 seconds.
    PassTime(now - std::exchange(countedUntil, now).value_or(now));
}

void MiniGameController::SetPaused(bool value)
{
    // Dropping the last reading keeps the length of the pause out of the next PassRealTime. The
    // event fires only on a change, so this may be called on every frame.
    if (value) countedUntil.reset();
    if (std::exchange(isPaused, value) != value) OnPause(secondsLeft, value);
}

bool MiniGameController::IsMoving() const
{
    const GameStateIndex state = GetCurrentStateIndex();
    // The swap is asked for separately, because PLAY is pushed only after the interaction has been
    // awaited.
    return state == GameStateIndex::PLAY || state == GameStateIndex::AFTER_PLAY || IsBoardStateSwap();
}

// ---- the parts

std::vector<CameraDetailParameter>* MiniGameController::Parts() const
{
    auto* setting = GetGlobalSetting<CameraGlobalSetting>(GlobalSettingIndex::CAMERA);
    return setting && !setting->parameter.cameraDetails.empty() ? &setting->parameter.cameraDetails : nullptr;
}

bool MiniGameController::GoToNextPart()
{
    auto* parts = Parts();
    // doneParts is also the index of the present part, and skipped parts count too. With three
    // parts and doneParts 0, index 1 is tried; if it has no goals, index 2; after that 2 + 1 is
    // not below 3, and the answer is false.
    while (parts && doneParts + 1 < int(parts->size()))
    {
        CameraDetailParameter& next = parts->at(size_t(++doneParts));
        const std::vector<Ref<Mission>> goals = GoalsOf(next);
        if (goals.empty())
        {
            LogHelper::SendAssertLog("MiniGameCameraMoveStep.FindNextCamera", "Mission is null on this step!!");
            continue; // there is nothing to do in it
        }
        ChangeCamera(next);
        secondsLeft = secondsInAll;
        SetMissions(goals); // the view shows them when the board moves
        return true;
    }
    return false;
}
