/*
 * Moves the player's progress forward when levels end. Three entries in LevelRecords drive it: a
 * clear raises the highest levels and then lengthens the row of wins, while another end on the map
 * breaks that row. UpdateFirstTryObject is the common path for wins and losses and calls the
 * single setters in a fixed order.
 */
#include "game/levels/PlayerInfo.h"

#include "foundation/utility/Define.h"
#include "game/data/Define.h"
#include "game/data/TimeHelper.h"
#include "game/data/UserLevelData.h"
#include "game/levels/LevelDownloadHelper.h"
#include "game/levels/LevelKind.h"
#include "game/levels/LevelRecords.h"
#include "platform/ads/ContinueVideoGuide.h"

namespace Custom
{

static const ListEntry raisesTheHighestClear(LevelRecords::Cleared, LevelRecords::Phase::Progress, [](const GameEndResult& result)
{ PlayerInfo::UpdateFirstTryObject(result.playPageParam->oneBasedLevelIndex, true); });

static const ListEntry countsTheRowOfWins(LevelRecords::Cleared, LevelRecords::Phase::Earns, [](const GameEndResult& result)
{
    using Q7NPlatform::Promotion::Guidelines::ContinueVideoGuide;
    const PlayPageParam& level = *result.playPageParam;
    // Stands before the return below, so that replaying an old level clears its fails too.
    FailCount::Reset(level.oneBasedLevelIndex);
    // Progress has already raised the highest clear by now. A first win of level 30 finds 30 and
    // counts; a replay of level 12 finds 12 < 30 and doesn't.
    if (level.LevelPlayMode == LevelPlayMode::Normal && level.oneBasedLevelIndex < PlayerInfo::HighestClearedLevelIndex()) return;
    if (ContinueVideoGuide::ContinuePopupEnterCountOnThisPlay() == 0) PlayerInfo::WinStreakWithoutContinue += 1;
});

static const ListEntry endsTheRowOfWins(LevelRecords::Ended, LevelRecords::Phase::Progress,
                                        [](const GameEndResult& result, Ptr<PlayGameController>)
{
    if (result.IsCleared() || !LevelKind::Of(result.playPageParam->LevelPlayMode).isOfTheMap) return;
    PlayerInfo::WinStreakWithoutContinue = 0;
    // A cancelled level breaks the row but is not noted as an attempt, so a later win can still be
    // one at the first try.
    if (result.endReason != GameEndReason::CANCEL) PlayerInfo::UpdateFirstTryObject(result.playPageParam->oneBasedLevelIndex, false);
});

void PlayerInfo::SetHighestEnter(int levelIndex)
{
    if (levelIndex <= HighestEnteredLevelIndex()) return;
    HighestEnteredLevelIndex = levelIndex;
    LastOpenedLevelIndexOnReadyPopup = levelIndex;
}

void PlayerInfo::SetHighestAttempt(int levelIndex)
{
    if (IsFirstAttempt(levelIndex)) HighestAttemptedLevelIndex = levelIndex;
}

void PlayerInfo::SetHighestClear(int levelIndex, bool isForced)
{
    // Forcing skips the comparison, so it can also lower the stored level.
    if (isForced || levelIndex > HighestClearedLevelIndex())
    {
        if (const ThemeInfo* map = LevelDownloadHelper::LoadThemeInfo(); map && !Define::IsTesting())
            Assertion::Check(levelIndex <= map->MaxLevel,
                             fmt::format("(PlayerInfo.SetHighestClear) Set highest level is over max level: {0}", levelIndex));
        HighestClearedLevelIndex = levelIndex;
    }
    AfterSetHighestClear.Run();
}

void PlayerInfo::UpdateFirstTryObject(int levelIndex, bool isClear)
{
    // Must be read before SetHighestAttempt. With 7 as the highest attempt, level 8 is a first one
    // (7 < 8); once 8 is stored, it no longer is.
    const bool isFirst = IsFirstAttempt(levelIndex);
    SetHighestEnter(levelIndex);
    SetHighestAttempt(levelIndex);
    if (!isClear) return;
    SetHighestClear(levelIndex);
    if (isFirst) SetLevelFirstTryClear(levelIndex);
}

bool PlayerInfo::IsClearedMaxLevel()
{
    const ThemeInfo* const map = LevelDownloadHelper::LoadThemeInfo();
    return map && HighestClearedLevelIndex() >= map->MaxLevel;
}

void PlayerInfo::CheckQuitApplicationOnPlaying()
{
    if (!LastSessionQuitOnNormalLevelPlaying()) return;
    WinStreakWithoutContinue = 0;
    // Cleared once it is dealt with, so that one quit costs the streak only once.
    LastSessionQuitOnNormalLevelPlaying = false;
}

void PlayerInfo::UpdateLastOnlineLoginDate()
{
    // Outside the editor the old date stays when the server's time can't be used.
    if (Q7NModule::Utility::Define::IS_EDITOR) LastOnlineLoginDate = ServerTimeManager::GetLocalTime(false);
    else if (ServerTimeManager::CanUseServerTime()) LastOnlineLoginDate = ServerTimeManager::GetLocalTime(!Define::IsTesting());
}

}
