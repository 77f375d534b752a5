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

template <class EntityRecord> struct TileRecord : Q7NModule::FixedRecords::FixedRecordBase<TileRecord<EntityRecord>>
{
    bool visible = false, canPassThroughPiece = false;
    Q7NModule::FixedRecords::Array<int> dropDirections;
    int dropDirection = 0; // of JSON texts without dropDirections
    Q7NModule::FixedRecords::NullableList<EntityRecord> entities;
    DESCRIBE_RECORD(TileRecord, visible, canPassThroughPiece, dropDirections, entities)
};
using TileData = TileRecord<EntityData>;

template <class EntityRecord, class MissionRecord>
struct LevelRecord : Q7NModule::FixedRecords::FixedRecordBase<LevelRecord<EntityRecord, MissionRecord>>
{
    int width = 0, height = 0;
    Q7NModule::FixedRecords::NullableList<TileRecord<EntityRecord>> tiles; // row by row, whatever the height says
    int allowedMove = 0;
    Q7NModule::FixedRecords::NullableList<MissionRecord> missions;
    std::vector<GlobalSettingData> globalSettings;
    Q7NModule::FixedRecords::NullableText author, description; // the description is the editor's, and only in JSON texts
    DESCRIBE_RECORD(LevelRecord, width, height, tiles, allowedMove, missions, globalSettings, author)

    std::string ToString() const { return fmt::format("(LevelData: {}, {}, moves: {})", width, height, allowedMove); }
};
using LevelData = LevelRecord<EntityData, MissionData>;

// ---- the snapshot of a level in play: the same, and what has happened since it began

struct PlayRecoveryEntityData : Q7NModule::FixedRecords::FixedRecordBase<PlayRecoveryEntityData, EntityData>
{
    Payload recoveryParameter;
    DESCRIBE_RECORD(PlayRecoveryEntityData, index, displayType, extraParameter, recoveryParameter)
};

struct PlayRecoveryMissionData : Q7NModule::FixedRecords::FixedRecordBase<PlayRecoveryMissionData, MissionData>
{
    int initialGoalCount = 0;
    DESCRIBE_RECORD(PlayRecoveryMissionData, missionIndex, entityData, extraParameter, initialGoalCount)
};

using PlayRecoveryTileData = TileRecord<PlayRecoveryEntityData>;

struct PlayRecoveryLevelData
    : Q7NModule::FixedRecords::FixedRecordBase<PlayRecoveryLevelData, LevelRecord<PlayRecoveryEntityData, PlayRecoveryMissionData>>
{
    int initialAllowedMove = 0;
    DESCRIBE_RECORD(PlayRecoveryLevelData, width, height, tiles, allowedMove, missions, globalSettings, author, initialAllowedMove)

    std::string ToString() const { return fmt::format("(PlayRecoveryLevelData: {}, {}, moves: {})", width, height, allowedMove); }
};

}
