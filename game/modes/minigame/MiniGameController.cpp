#include "game/modes/minigame/MiniGameController.h"

#include "game/analytics/NamedFailure.h"
#include "game/rules/board/CustomShuffleRule.h"
#include "game/rules/definition/AfterMoveSteps.h"
#include "game/rules/overlays/CustomCheckChurrosStep.h"
#include "match3/model/CameraGlobalSetting.h"
#include "match3/play/IPlayGameView.h"
#include "match3/play/TurnChangeSteps.h"

using namespace Gildrake;

namespace
{

/// When a part's goal is reached the board moves on. After the last one the game is won, as any level.
class GoToNextPartStep final : public AfterMatchStep
{
public:
    Task<StepResult> Activate(IPlayGameController& controller, bool) override
    {
        auto* game = dynamic_cast<MiniGameController*>(&controller);
        if (!game || !game->IsMissionCompleted() || !game->GoToNextPart()) co_return StepResult::FINISHED;
        co_await NameFailure("MiniGameCameraMoveStep.MoveToNextCamera : ",
                             game->OnChangeCamera(*game->CreateCurrentCameraBoardArea(), true));
        co_return StepResult::FINISHED;
    }
};

/// A copy that counts what is done. A level's file may leave the entry empty.
Ref<Mission> GoalOf(const CameraDetailParameter& part)
{
    return part.missions.empty() || !part.missions.front().Get() ? nullptr : part.missions.front()->Clone();
}

/// The step of every level that sees to it that there is a move.
Ref<AfterMatchStep> ShuffleStep()
{
    const std::optional<Ref<AfterMatchStep>> step = Custom::AfterMoveSteps.Call(Custom::AfterMove::Shuffle);
    return step.value_or(nullptr);
}

}

MiniGameRules::MiniGameRules() : states(CustomGameInitializer::States())
{
    states.erase(GameStateIndex::BONUS);
    states.erase(GameStateIndex::SHOW_COMBO);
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
    if (const Ref<Mission> goal = part ? GoalOf(*part) : nullptr; goal.Get())
    {
        SetMissions({goal});
        OnCreateMission(*goal);
    }
    PlayGameController::StartGame();
}

void MiniGameController::OnChangeAllowedMove(int newAllowedMove)
{
    if (newAllowedMove < 2) SetAllowedMove(MoveCount);
    for (Tile* tile : PlayingTiles()) tile->ClearAbilityResistance();
}

Task<> MiniGameController::SendDestroyEntity(Tile& tile, Entity& destroyedEntity, bool ignoreMission, bool ignoreEffect, HitType hitType)
{
    if (Initializer().ScoreCount() == 0) destroyedEntity.SetDidCalculatedScore(true); // without stars it earns no points
    return PlayGameController::SendDestroyEntity(tile, destroyedEntity, ignoreMission, ignoreEffect, hitType);
}

void MiniGameController::PassTime(double seconds)
{
    if (secondsLeft <= 0) return;
    secondsLeft = std::max(secondsLeft - seconds, 0.0);
    const int left = int(secondsLeft);
    if (std::exchange(lastSecond, left) != left) OnElapseSecond(left);
    if (secondsLeft <= 0) OnEndTimer();
}

void MiniGameController::SetPaused(bool value)
{
    if (std::exchange(isPaused, value) != value) OnPause(secondsLeft, value);
}

bool MiniGameController::IsMoving() const
{
    const GameStateIndex state = GetCurrentStateIndex();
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
    while (parts && doneParts + 1 < int(parts->size()))
    {
        CameraDetailParameter& next = parts->at(size_t(++doneParts));
        const Ref<Mission> goal = GoalOf(next);
        if (!goal.Get())
        {
            LogHelper::SendAssertLog("MiniGameCameraMoveStep.FindNextCamera", "Mission is null on this step!!");
            continue; // there is nothing to do in it
        }
        ChangeCamera(next);
        secondsLeft = secondsInAll;
        SetMissions({goal}); // the view shows it when the board moves
        return true;
    }
    return false;
}
