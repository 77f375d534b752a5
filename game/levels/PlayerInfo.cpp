#include "game/levels/PlayerInfo.h"

#include "foundation/utility/Define.h"
#include "game/data/DataSyncTarget.h"
#include "game/data/Define.h"
#include "game/data/TimeHelper.h"
#include "game/levels/LevelDownloadHelper.h"

namespace Custom
{

static const DataSyncTarget syncsTheProgress(DataSyncTarget::PlayerProgress, [](SyncDataContainer& container)
{
    for (const std::string_view key : {PlayerInfo::AttemptedKey, PlayerInfo::ClearedKey, PlayerInfo::EnteredKey, PlayerInfo::ReadyPopupKey,
                                       PlayerInfo::FirstTryKey, PlayerInfo::WinStreakKey})
        container.AddSyncData(key, DataType::Int);
});

void PlayerInfo::SetHighestEnter(int levelIndex)
{
    if (levelIndex <= HighestEnteredLevelIndex()) return;
    SetHighestEnteredLevelIndex(levelIndex);
    SetLastOpenedLevelIndexOnReadyPopup(levelIndex);
}

void PlayerInfo::SetHighestAttempt(int levelIndex)
{
    if (IsFirstAttempt(levelIndex)) SetHighestAttemptedLevelIndex(levelIndex);
}

void PlayerInfo::SetHighestClear(int levelIndex, bool isForced)
{
    if (!isForced && levelIndex <= HighestClearedLevelIndex()) return;
    if (const ThemeInfo* map = LevelDownloadHelper::LoadThemeInfo(); map && !Define::IsTesting())
        Assertion::Check(levelIndex <= map->MaxLevel,
                         fmt::format("(PlayerInfo.SetHighestClear) Set highest level is over max level: {0}", levelIndex));
    SetHighestClearedLevelIndex(levelIndex);
}

void PlayerInfo::UpdateFirstTryObject(int levelIndex, bool isClear)
{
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
    SetWinStreakWithoutContinue(0);
    SetLastSessionQuitOnNormalLevelPlaying(false);
}

void PlayerInfo::UpdateLastOnlineLoginDate()
{
    if (Q7NModule::Utility::Define::IS_EDITOR) SetLastOnlineLoginDate(ServerTimeManager::GetLocalTime(false));
    else if (ServerTimeManager::CanUseServerTime()) SetLastOnlineLoginDate(ServerTimeManager::GetLocalTime(!Define::IsTesting()));
}

}
