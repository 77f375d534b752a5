/*
 * Loads the level's bytes into a board made only for reading, and takes the missions and the moves
 * from it.
 */
#include "game/flow/level_popups/widgets/LevelGoals.h"

#include "game/flow/level_popups/widgets/MissionsHolder.h"
#include "game/levels/LevelDownloadHelper.h"
#include "game/levels/LevelKind.h"
#include "game/rules/definition/CustomGameInitializer.h"
#include "match3/play/EditGameController.h"

using namespace Custom;

REGISTER(LevelGoals)

void LevelGoals::Show(const PlayPageParam& level)
{
    // Without bytes, whatever was shown before stays.
    if (!level.levelBytes) return;
    const auto board = New<EditGameController>(*New<CustomGameInitializer>(), nullptr);
    LevelDownloadHelper::LoadGameDataImmediate(*board, *level.levelBytes);
    missions->UpdateMissions(board);
    const LevelKind kind = LevelKind::Of(level.LevelPlayMode);
    // A kind with a rule of its own for moves changes the level's number; otherwise it is shown as
    // it is.
    movesText->SetText(std::to_string(kind.Moves ? kind.Moves(board->GetAllowedMove()) : board->GetAllowedMove()));
}

void LevelGoals::Clear() { missions->Clear(); }
