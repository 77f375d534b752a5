#pragma once

#include "engine/core/OrderedMap.h"
#include "foundation/serialization/FixedRecordBase.h"

// What is kept of an interrupted level. Phones hold these records: new fields go to the end.

namespace Custom
{
/// What the events' hooks have counted in a level, each under names of its own.
using InGameCounts = Engine::OrderedMap<Q7NModule::FixedRecords::NullableText, int>;
}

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

/// How the level was continued so far.
struct ContinueGameSaveData : FixedRecordBase<ContinueGameSaveData>
{
    int offerCount = 0, videoCount = 0, usedCoin = 0;
    bool continuedWithVideo = false;
    bool owesVideoMoves = false; // videos were watched, and their moves are still to come
    DESCRIBE_RECORD(ContinueGameSaveData, offerCount, videoCount, usedCoin, continuedWithVideo, owesVideoMoves)
};

struct GameSaveData : FixedRecordBase<GameSaveData>
{
    PlayControllerGameSaveData playControllerData;
    CharacterRecord characterBoosterData;
    ClearInfoLogGameSaveData clearInfoData;
    Custom::InGameCounts inGameCounts;
    std::vector<int> waitingBoosters; // each a BoosterIndex: paid for, and not on the board yet
    ContinueGameSaveData continueData;
    DESCRIBE_RECORD(GameSaveData, playControllerData, characterBoosterData, clearInfoData, inGameCounts, waitingBoosters, continueData)
};

}
