#include "game/modes/minigame/MiniGameController.h"

#include "game/analytics/LogHelper.h"
#include "game/rules/board/CustomShuffleRule.h"
#include "game/rules/definition/AfterMoveSteps.h"
#include "game/rules/overlays/CustomCheckChurrosStep.h"
#include "match3/model/CameraGlobalSetting.h"
#include "match3/play/IPlayGameView.h"
#include "match3/play/ReadyGameState.h"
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
        if (!game || !game->IsMissionCompleted() || game->IsOnLastPart()) co_return StepResult::FINISHED;
        game->GoToNextPart();
        co_await game->OnChangeCamera(*game->CreateCurrentCameraBoardArea(), true);
        co_return StepResult::FINISHED;
    }
};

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
    : PlayGameController(rules, view, -1), secondsInAll(seconds), secondsLeft(seconds)
{}

void MiniGameController::OnLoadCompleted()
{
    PlayGameController::OnLoadCompleted();
    for (Tile* tile : PlayingTiles()) tile->OnEntityChanged();
}

void MiniGameController::StartGame()
{
    SetAllowedMove(MoveCount);
    PlayGameController::StartGame();
}

void MiniGameController::OnChangeAllowedMove(int newAllowedMove)
{
    if (newAllowedMove < 2) SetAllowedMove(MoveCount);
    for (Tile* tile : PlayingTiles()) tile->ClearAbilityResistance();
}

bool MiniGameController::PassTime(double seconds)
{
    const bool wasLeft = secondsLeft > 0;
    secondsLeft = std::max(secondsLeft - seconds, 0.0);
    return wasLeft && secondsLeft <= 0;
}

bool MiniGameController::IsMoving() const
{
    const GameStateIndex state = GetCurrentStateIndex();
    if (state == GameStateIndex::PLAY || state == GameStateIndex::AFTER_PLAY) return true;
    const auto* ready = state == GameStateIndex::READY ? dynamic_cast<const ReadyGameState*>(CurrentStates().back().Get()) : nullptr;
    return ready && ready->OnSwapOfMerge();
}

// ---- the parts

std::vector<CameraDetailParameter>* MiniGameController::Parts() const
{
    auto* setting = GetGlobalSetting<CameraGlobalSetting>(GlobalSettingIndex::CAMERA);
    return setting && !setting->parameter.cameraDetails.empty() ? &setting->parameter.cameraDetails : nullptr;
}

bool MiniGameController::IsOnLastPart() const
{
    const auto* parts = Parts();
    return !parts || doneParts + 1 >= int(parts->size());
}

void MiniGameController::GoToNextPart()
{
    CameraDetailParameter& next = Parts()->at(size_t(++doneParts));
    ChangeCamera(next);
    secondsLeft = secondsInAll;
    std::vector<Ref<Mission>> goals;
    if (!next.missions.empty()) goals.push_back(next.missions.front()->Clone());
    else LogHelper::SendAssertLog("MiniGameCameraMoveStep.FindNextCamera", "Mission is null on this step!!");
    SetMissions(std::move(goals)); // the view shows it when the board moves
}
