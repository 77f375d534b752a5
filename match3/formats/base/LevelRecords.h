#pragma once

#include "foundation/serialization/FixedRecordBase.h"

// A level as files have it. What is described here, in this order, is the binary form: files exist that hold it, so new fields go to
// the end, and none ever leaves or changes its type. The JSON form has names and members of its own for the same records.

namespace Gildrake::BaseSerializer
{

/// The record of an entity, mission or setting, encoded in the file's form: bytes or a JSON text. Absent when it could not be written.
using Payload = Q7NModule::FixedRecords::ByteArray;

struct EntityData : Q7NModule::FixedRecords::FixedRecordBase<EntityData>
{
    int index = 0, displayType = 0; // index: an EntityIndex
    Payload extraParameter;
    DESCRIBE_RECORD(EntityData, index, displayType, extraParameter)
};

struct MissionData : Q7NModule::FixedRecords::FixedRecordBase<MissionData>
{
    int missionIndex = 0;
    std::optional<EntityData> entityData; // only JSON texts can go without
    Payload extraParameter;
    DESCRIBE_RECORD(MissionData, missionIndex, entityData, extraParameter)
};

struct GlobalSettingData : Q7NModule::FixedRecords::FixedRecordBase<GlobalSettingData>
{
    int index = 0;
    Payload extraParameter;
    DESCRIBE_RECORD(GlobalSettingData, index, extraParameter)
};

struct TileData : Q7NModule::FixedRecords::FixedRecordBase<TileData>
{
    bool visible = false, canPassThroughPiece = false;
    Q7NModule::FixedRecords::Array<int> dropDirections;
    int dropDirection = 0; // of JSON texts without dropDirections
    std::vector<EntityData> entities;
    DESCRIBE_RECORD(TileData, visible, canPassThroughPiece, dropDirections, entities)
};

struct LevelData : Q7NModule::FixedRecords::FixedRecordBase<LevelData>
{
    int width = 0, height = 0;
    std::vector<TileData> tiles; // row by row, whatever the height says
    int allowedMove = 0;
    std::vector<MissionData> missions;
    std::vector<GlobalSettingData> globalSettings;
    Q7NModule::FixedRecords::NullableText author, description; // the description is the editor's, and only in JSON texts
    DESCRIBE_RECORD(LevelData, width, height, tiles, allowedMove, missions, globalSettings, author)

    std::string ToString() const { return fmt::format("(LevelData: {}, {}, moves: {})", width, height, allowedMove); }
};

}
