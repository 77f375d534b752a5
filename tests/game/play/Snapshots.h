#pragma once

#include "match3/formats/recovery/PlayRecoverySerializationManager.h"
#include "match3/model/GlobalSetting.h"

namespace Custom
{

using Snapshots = Gildrake::PlayRecoverySerializer::PlayRecoverySerializationManager;

/// What a restored level must have as it was: all but the points for its stars, which like its score are counted anew.
inline std::string KeptOf(std::string_view snapshot)
{
    auto level = Snapshots::Read(snapshot);
    std::erase_if(level.globalSettings, [](const auto& setting) { return setting.index == int(Gildrake::GlobalSettingIndex::SCORE); });
    return Q7NModule::FixedRecords::Serialize(level);
}

}
