#include "game/levels/PlayPageParam.h"

#include "game/levels/LevelDownloadHelper.h"

namespace Custom
{

Ref<PlayPageParam> PlayPageParam::OfLevel(int oneBasedLevelIndex)
{
    const auto file = LevelDownloadHelper::LoadDefaultLevelTextAsset(LevelDownloadHelper::OriginLevelPostfix(), oneBasedLevelIndex);
    if (!file.Get()) return nullptr;
    const auto level = New<PlayPageParam>();
    level->oneBasedLevelIndex = oneBasedLevelIndex;
    level->levelBytes = file->text;
    return level;
}

}
