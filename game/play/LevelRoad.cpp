#include "game/play/LevelRoad.h"

#include "game/data/LevelDownloadHelper.h"
#include "game/data/PlayerInfo.h"

namespace Custom
{

Ref<PlayPageParam> LevelRoad::Level(int oneBasedLevelIndex)
{
    const auto file = LevelDownloadHelper::LoadDefaultLevelTextAsset(LevelDownloadHelper::OriginLevelPostfix(), oneBasedLevelIndex);
    if (!file.Get()) return nullptr;
    const auto level = New<PlayPageParam>();
    level->oneBasedLevelIndex = oneBasedLevelIndex;
    level->levelBytes = file->text;
    return level;
}

Ref<PlayPageParam> LevelRoad::NextLevel()
{
    const int cleared = PlayerInfo::HighestClearedLevelIndex();
    const Ref<PlayPageParam> next = Level(cleared + 1);
    return next.Get() || cleared < 1 ? next : Level(cleared);
}

}
