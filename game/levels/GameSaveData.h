#pragma once

#include "engine/core/OrderedMap.h"
#include "foundation/serialization/FixedRecordBase.h"
#include "game/Prelude.h"

// What is kept of an interrupted level. Phones hold these records: new fields go to the end.

/// What a saved level keeps of its character.
struct CharacterBoosterGameSaveData
{
    DESCRIBE_RECORD(CharacterBoosterGameSaveData, createdBoosterCount, collectedMissionBlockCount, selectedBoosterIndex,
                    currentRemainedMissionCount, maxMissionGoal)
    int createdBoosterCount = 0, collectedMissionBlockCount = 0, selectedBoosterIndex = 0, currentRemainedMissionCount = 0,
        maxMissionGoal = 0;
    bool operator==(const CharacterBoosterGameSaveData&) const = default;
};

namespace GameSave
{

using Q7NModule::FixedRecords::FixedRecordBase;

struct PlayControllerGameSaveData : FixedRecordBase<PlayControllerGameSaveData>
{
    int oneBasedLevelIndex = 0, levelPlayMode = 0; // a LevelPlayMode
    Q7NModule::FixedRecords::ByteArray playRecoveryData; // the snapshot of the board
    DESCRIBE_RECORD(PlayControllerGameSaveData, oneBasedLevelIndex, levelPlayMode, playRecoveryData)
};

struct CharacterRecord : FixedRecordBase<CharacterRecord>, CharacterBoosterGameSaveData
{
    explicit CharacterRecord(const CharacterBoosterGameSaveData& counts = {}) : CharacterBoosterGameSaveData(counts) {}
};

/// What is reported of the level when it ends.
struct ClearInfoLogGameSaveData : FixedRecordBase<ClearInfoLogGameSaveData>
{
    std::vector<Q7NModule::FixedRecords::NullableText> usedItemLog;
    int usedCoinCountByPlayBooster = 0;
    float spendItemValueOnThisLevel = 0; // dollars
    int earnMoveCount = 0, continueCount = 0, shuffleCount = 0;
    DESCRIBE_RECORD(ClearInfoLogGameSaveData, usedItemLog, usedCoinCountByPlayBooster, spendItemValueOnThisLevel, earnMoveCount,
                    continueCount, shuffleCount)
};

// ---- what the running events have counted in this level

struct CollectEventGameSaveData : FixedRecordBase<CollectEventGameSaveData>
{
    int collectCount = 0;
    DESCRIBE_RECORD(CollectEventGameSaveData, collectCount)
};

struct HitNormalPieceQuestParameterData : FixedRecordBase<HitNormalPieceQuestParameterData>
{
    OrderedMap<int, int> hitNormalPiecesDict; // by colour
    DESCRIBE_RECORD(HitNormalPieceQuestParameterData, hitNormalPiecesDict)
};

struct MakeBoosterQuestParameterData : FixedRecordBase<MakeBoosterQuestParameterData>
{
    OrderedMap<int, int> createdBoosterPiecesDict; // by EntityIndex
    DESCRIBE_RECORD(MakeBoosterQuestParameterData, createdBoosterPiecesDict)
};

struct MergeConditionIndexesData : FixedRecordBase<MergeConditionIndexesData>
{
    int entityIndex1 = 0, entityIndex2 = 0;
    DESCRIBE_RECORD(MergeConditionIndexesData, entityIndex1, entityIndex2)

    bool operator==(const MergeConditionIndexesData& other) const
    {
        return entityIndex1 == other.entityIndex1 && entityIndex2 == other.entityIndex2;
    }
};

}

template <> struct std::hash<GameSave::MergeConditionIndexesData>
{
    size_t operator()(const GameSave::MergeConditionIndexesData& pair) const
    {
        return size_t(pair.entityIndex1) * 397 ^ size_t(pair.entityIndex2);
    }
};

namespace GameSave
{

struct MergeBoosterQuestParameterData : FixedRecordBase<MergeBoosterQuestParameterData>
{
    OrderedMap<MergeConditionIndexesData, int> questMergeCounts;
    DESCRIBE_RECORD(MergeBoosterQuestParameterData, questMergeCounts)
};

struct DailyDiceQuestGameSaveData : FixedRecordBase<DailyDiceQuestGameSaveData>
{
    HitNormalPieceQuestParameterData hitNormalPieceQuestParameterData;
    MakeBoosterQuestParameterData makeBoosterQuestParameterData;
    MergeBoosterQuestParameterData mergeBoostersQuestParameterData;
    DESCRIBE_RECORD(DailyDiceQuestGameSaveData, hitNormalPieceQuestParameterData, makeBoosterQuestParameterData,
                    mergeBoostersQuestParameterData)
};

struct InGameCollectEventGameSaveData : FixedRecordBase<InGameCollectEventGameSaveData>
{
    CollectEventGameSaveData zurIvore, marshmallowCup, anniversary;
    DailyDiceQuestGameSaveData dailyDiceQuest;
    OrderedMap<Q7NModule::FixedRecords::NullableText, int> otherEvents;
    DESCRIBE_RECORD(InGameCollectEventGameSaveData, zurIvore, marshmallowCup, anniversary, dailyDiceQuest, otherEvents)

    /// By the event's name. The first three have a record each in the levels that phones hold.
    int& CollectCount(const std::string& event)
    {
        if (event == "ZurIvore") return zurIvore.collectCount;
        if (event == "MarshmallowCup") return marshmallowCup.collectCount;
        if (event == "Anniversary") return anniversary.collectCount;
        return otherEvents[event];
    }
};

/// How the level was continued so far.
struct ContinueGameSaveData : FixedRecordBase<ContinueGameSaveData>
{
    int offerCount = 0, videoCount = 0, usedCoin = 0;
    bool continuedWithVideo = false;
    bool owesVideoMoves = false; // videos were watched, and their moves are still to come
    bool owesPassMoves = false; // likewise, of a season pass that was bought
    DESCRIBE_RECORD(ContinueGameSaveData, offerCount, videoCount, usedCoin, continuedWithVideo, owesVideoMoves, owesPassMoves)
};

struct GameSaveData : FixedRecordBase<GameSaveData>
{
    PlayControllerGameSaveData playControllerData;
    CharacterRecord characterBoosterData;
    ClearInfoLogGameSaveData clearInfoData;
    InGameCollectEventGameSaveData inGameCollectEventData;
    std::vector<int> waitingBoosters; // each a BoosterIndex: paid for, and not on the board yet
    ContinueGameSaveData continueData;
    DESCRIBE_RECORD(GameSaveData, playControllerData, characterBoosterData, clearInfoData, inGameCollectEventData, waitingBoosters,
                    continueData)
};

}
