/*
 * Runs the bonus time as a state of the board, in two stages. Entering it evens out the colours
 * and starts a task that turns the remaining moves into special pieces, with this object as the
 * listener that permits, makes and counts them. Once that task is through, Update sets off one
 * special piece per beat and lets the board drop and match, until a beat finds none on a stable
 * board. Leaving restores the colours and settles what was not placed.
 */
#include "game/play/CustomBonusTimeGameState.h"

#include "engine/core/Random.h"
#include "game/play/CustomPlayGameController.h"
#include "game/rules/definition/CustomColorIndex.h"
#include "game/rules/tactics/CustomTileExtension.h"
#include "game/views/pieces/GameParametersManager.h"
#include "match3/model/NormalPieceGlobalSetting.h"

namespace Custom
{

void CustomBonusTimeGameState::OnEnterState(IPlayGameController& playGameController, const StateEntry&)
{
    Initialize();
    controller = &playGameController;
    started = false;
    boosterCreationCount = 0;
    hitBoosterDelay = 0;
    // Has its counterpart in OnLeaveState. While the lock holds,
    // CustomPlayGameController::GetCascadingRate answers 0.
    playGameController.LockCascade();
    if (auto* level = dynamic_cast<CustomPlayGameController*>(&playGameController)) level->UpdateBoosterHint();

    if (auto* colors = playGameController.GetGlobalSetting<NormalPieceGlobalSetting>(GlobalSettingIndex::NORMAL_PIECE))
    {
        cachedColorProbability = colors->Probabilities();
        // Every colour gets the same weight except orange, which keeps the level's own. A level
        // without orange thus doesn't gain it here.
        std::vector<int> even(cachedColorProbability.size(), NormalPieceGlobalSetting::DEFAULT_PROBABILITY);
        constexpr size_t orange = size_t(CustomColorIndex::ORANGE.Value());
        if (orange < even.size()) even[orange] = cachedColorProbability[orange];
        colors->SetProbabilities(std::move(even));
    }
    StartBonusTime(playGameController).Start();
}

void CustomBonusTimeGameState::OnLeaveState(IPlayGameController& playGameController)
{
    playGameController.UnlockCascade();
    auto* colors = playGameController.GetGlobalSetting<NormalPieceGlobalSetting>(GlobalSettingIndex::NORMAL_PIECE);
    // The exchange empties the cache, so the level's probabilities are put back once for each time
    // they were taken.
    if (colors && !cachedColorProbability.empty()) colors->SetProbabilities(std::exchange(cachedColorProbability, {}));
    // Moves that found no place still score: with 3 left over, three times the bonus score is
    // added. This comes before OnEndBonusTime, which adds up the coins.
    if (boosterCreationCount >= 1) playGameController.AddScore(boosterCreationCount * GetBonusScore());
    if (auto* level = dynamic_cast<CustomPlayGameController*>(&playGameController)) level->OnEndBonusTime();
}

// ---- the moves that are left

Task<> CustomBonusTimeGameState::StartBonusTime(IPlayGameController& playGameController)
{
    // Must be set before the creator runs, since CanCreate refuses as soon as this count is below
    // 1.
    boosterCreationCount = playGameController.AllowedMove();
    co_await BoosterCreator::Create(playGameController, *this, CreateBoosterReason::BONUS_TIME);
    started = true;
}

Ref<Entity> CustomBonusTimeGameState::GetCreateEntity(IPlayGameController& playGameController, Tile& tile)
{
    const Ref<Entity> booster =
        playGameController.CreateEntity(Random::Range(0, 2) == 1 ? EntityIndex::BOMB_PIECE : EntityIndex::LINE_PIECE);
    booster->OnCreateInGame(playGameController);
    // A piece whose colour is still open takes that of the piece it replaces, or a calculated one
    // where the tile has no coloured piece.
    if (IColor* colored = booster->As<IColor>(); colored && colored->Color() == ColorIndex::RANDOM)
    {
        const IColor* former = tile.Piece() ? tile.Piece()->As<IColor>() : nullptr;
        colored->SetColor(former ? former->Color() : playGameController.CalculateRandomColor());
    }
    return booster;
}

/// Who skips the bonus time has been paid for the moves that are left, and the board is gone.
bool CustomBonusTimeGameState::CanCreate(IPlayGameController& playGameController)
{
    return boosterCreationCount >= 1 && !playGameController.CancellationToken().IsCancelled();
}

Task<> CustomBonusTimeGameState::AfterCreateBooster(Cancellation::Token cancellationToken)
{
    --boosterCreationCount;
    // Both counts go down together, so that a move is paid either as a move or as the piece made
    // from it. After 2 of 5 are placed, BonusCoins::ForTheRest finds 3 moves and the 2 pieces, if
    // they are still there.
    controller->SetAllowedMove(controller->AllowedMove() - 1);
    try
    {
        co_await controller->GetClock().Delay(0.1, cancellationToken);
    }
    catch (const Cancelled&)
    {
        Q7NLogger::Log("AfterCreateBooster Cancelled: {0}", "the level is over");
    }
}

int CustomBonusTimeGameState::GetBonusScore() { return GameParameters().bonusScore; }

// ---- the special pieces

void CustomBonusTimeGameState::Update(IPlayGameController& playGameController)
{
    if (!started) return;
    const bool isStable = IsBoardStable(playGameController); // before a hit, which stirs its tile also when it does nothing
    // HitBooster also returns true while it waits for its beat, so the state can end only on a
    // frame when a hit was due.
    if (!HitBooster(playGameController) && isStable) return playGameController.PopState();
    ValidateEntities(playGameController);
    DropAndMatch(playGameController);
}

bool CustomBonusTimeGameState::HitBooster(IPlayGameController& playGameController)
{
    hitBoosterDelay += playGameController.GetClock().Delta;
    if (hitBoosterDelay < PER_HIT_BOOSTER_SECONDS) return true;
    // The remainder is carried over to keep the rhythm: at 0.52 seconds a hit is due and 0.02
    // count towards the next.
    hitBoosterDelay -= PER_HIT_BOOSTER_SECONDS;
    for (Tile* tile : playGameController.PlayingTiles())
    {
        if (!tile->Piece() || !CustomTileExtension::IsSpecialPiece(*tile->Piece())) continue;
        // One that no tap reaches, as in ice, is passed over, or the bonus time would never end.
        const size_t entityCount = tile->Entities().size();
        tile->Hit(playGameController, HitType::SINGLE_TOUCH_ACTIVATION, nullptr).Start();
        // A hit has worked if the tile's entities have changed in number or the tile is now
        // locked. Then the search stops, which makes it one piece per beat; otherwise the next
        // piece is tried.
        if (tile->Entities().size() != entityCount || tile->IsLocked() || tile->IsLockedDrop()) return true;
    }
    return false;
}

}
