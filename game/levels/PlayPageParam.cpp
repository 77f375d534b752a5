/*
 * Makes the parameter for a level from its file, and a fresh one for playing it again. The shorter
 * Of only adds the data set; the longer one loads and checks the file, and Anew comes back to it
 * for restored levels.
 */
#include "game/levels/PlayPageParam.h"

#include "game/levels/LevelDownloadHelper.h"
#include "game/levels/LevelKind.h"
#include "match3/formats/binary/FixedRecordsSerializer.h"
#include "platform/datasets/DataSetManager.h"

namespace Custom
{

using FixedRecordSerializer::FixedRecordsSerializationManager;

Ref<PlayPageParam> PlayPageParam::Of(Custom::LevelPlayMode mode, int oneBasedLevelIndex)
{
    return Of(mode, oneBasedLevelIndex, LevelDownloadHelper::OriginLevelPostfix());
}

Ref<PlayPageParam> PlayPageParam::Of(Custom::LevelPlayMode mode, int oneBasedLevelIndex, const std::string& dataSet)
{
    const LevelKind kind = LevelKind::Of(mode);
    const bool hasVariants = kind.levelSet == LevelDownloadHelper::NormalEventName; // a player may be given another map
    // Only the normal level set follows the data set that was asked for; other kinds read from the
    // master set.
    const std::string master = DataSetManager::MasterSetName, &used = hasVariants ? dataSet : master;
    const auto file =
        LevelDownloadHelper::LoadLevelBinaryOrJson(used, oneBasedLevelIndex, std::string(kind.levelSet), std::string(kind.package));
    // Read serves only as a check here, since the raw bytes are what is kept. The second call has
    // used == master, so the fallback ends after one step.
    if (!file.Get() || !FixedRecordsSerializationManager::Read(file->text, fmt::format("level {}", oneBasedLevelIndex)))
        return used == master ? nullptr : Of(mode, oneBasedLevelIndex, master); // a damaged one is as good as none
    const auto level = New<PlayPageParam>();
    level->oneBasedLevelIndex = oneBasedLevelIndex;
    level->levelBytes = file->text;
    level->LevelPlayMode = mode;
    return level;
}

Ref<PlayPageParam> PlayPageParam::Anew() const
{
    if (ReadAgain) return Guard(ReadAgain);
    // A copy keeps the flags. A restored level can't be copied, because its bytes may hold the
    // interrupted state instead of the beginning.
    if (!isRecovery) return New<PlayPageParam>(*this);
    const Ref<PlayPageParam> level = Of(LevelPlayMode, oneBasedLevelIndex, DataSetManager::GetPostfix());
    Assertion::Check(bool(level), "(PlayPage.ShowLevel) PlayPage levelBytes is null");
    return level;
}

}
