/*
 * Turns the kept record of an interrupted level into a PlayPageParam and leaves the record in
 * place.
 */
#include "game/levels/InterruptedLevel.h"

#include "foundation/utility/TimeTracker.h"
#include "game/Prelude.h"

using namespace Custom;

namespace GameSave
{

Ref<PlayPageParam> InterruptedLevel::CreateParam()
{
    const auto tracker = Q7NModule::Utility::ANRLoggingTimeTracker::Get("GameSaveManager.GetPlayPageParamOnRestore");
    if (!Assertion::Check(saved.has_value(), "(CreatePlayPageParamOnRestore) LoadedPastData is null!")) return nullptr;
    const PlayControllerGameSaveData& board = saved->playControllerData;
    const auto level = New<PlayPageParam>();
    level->isRecovery = true;
    // This is a board snapshot, not a level file, and LoadGameDataImmediate picks the matching
    // reader only while the record is kept.
    level->levelBytes = *board.playRecoveryData;
    level->oneBasedLevelIndex = board.oneBasedLevelIndex;
    level->LevelPlayMode = LevelPlayMode(board.levelPlayMode);
    return level;
}

}
