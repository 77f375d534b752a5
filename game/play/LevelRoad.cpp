/*
 * Loads numbered levels from their files and picks the one the player should get next.
 */
#include "game/play/LevelRoad.h"

#include "game/data/LevelDownloadHelper.h"
#include "game/data/PlayerInfo.h"
#include "platform/datasets/DataSetManager.h"

namespace Custom
{

Ref<PlayPageParam> LevelRoad::Level(int oneBasedLevelIndex)
{
    const auto file = LevelDownloadHelper::LoadDefaultLevelTextAsset(DataSetManager::GetPostfix(), oneBasedLevelIndex);
    if (!file.Get()) return nullptr;
    const auto level = New<PlayPageParam>();
    level->oneBasedLevelIndex = oneBasedLevelIndex;
    level->levelBytes = file->text;
    return level;
}

Ref<PlayPageParam> LevelRoad::NextLevel()
{
    const int cleared = PlayerInfo::HighestClearedLevelIndex();
    if (const Ref<PlayPageParam> next = Level(cleared + 1)) return next;
    const ThemeInfo* const map = LevelDownloadHelper::LoadThemeInfo();
    // With 40 cleared and a map of 30, level 41 is missing, so the search goes from 30 down to the
    // first that loads. With none cleared it finds nothing.
    for (int last = std::min(cleared, map ? map->MaxLevel : 1); last >= 1; --last)
        if (const Ref<PlayPageParam> level = Level(last)) return level;
    return nullptr;
}

}
