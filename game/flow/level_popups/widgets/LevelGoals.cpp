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
    if (!level.levelBytes) return;
    const auto board = New<EditGameController>(*New<CustomGameInitializer>(), nullptr);
    LevelDownloadHelper::LoadGameDataImmediate(*board, *level.levelBytes);
    if (const LevelKind kind = LevelKind::Of(level.LevelPlayMode); kind.Prepare) kind.Prepare(*board);
    missions->UpdateMissions(board);
    movesText->SetText(fmt::format("{}", board->GetAllowedMove()));
}

void LevelGoals::Clear() { missions->Clear(); }
