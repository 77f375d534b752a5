#pragma once

#include "engine/core/DateTime.h"
#include "game/events/common/RewardLadder.h"
#include "game/Prelude.h"

// What is kept of a player's cup, on his phones and in the cloud.

/// Kept with the phone's zone: "2026-12-26T14:36:38.5+09:00".
struct ZonedMoment
{
    DateTime time; // universal
};
Json WriteOwnJson(const ZonedMoment& moment);
void ReadOwnJson(ZonedMoment& moment, const Json& json);

struct MarshmallowCupUserData
{
    DESCRIBE_RECORD(MarshmallowCupUserData, StartedDateTime, TrophyCount, LastRewardedID, LastMaxLevel, LastConfirmedTrophyCount,
                    TotalStageClearCount, IsFinished, IsPlaying, CheckedUpdateNewLevel)

    ZonedMoment StartedDateTime;
    int TrophyCount = 0; // that have bought nothing yet
    int LastRewardedID = -1; // the last prize that he has
    int LastMaxLevel = 0; // of the map, when the cup began
    int LastConfirmedTrophyCount = 0; // as far as the lobby has shown them; below zero, it has prizes to show first
    int TotalStageClearCount = 0; // in all his cups
    bool IsFinished = false;
    bool IsPlaying = false; // it has the map; else he waits for new levels, or plays them
    bool CheckedUpdateNewLevel = false; // he has seen that the map has grown meanwhile
};

struct MarshmallowCupUserStageData
{
    DESCRIBE_RECORD(MarshmallowCupUserStageData, PlayedStageIDs, CurrentLevelID)

    std::vector<int> PlayedStageIDs; // of the map's levels, those that do not come again for now
    int CurrentLevelID = 0; // comes next
};

// What every cup is like: assets/MarshmallowCupData.json and MarshmallowCupStageData.json.

struct MarshmallowCupEventData
{
    DESCRIBE_RECORD(MarshmallowCupEventData, startReward, rewardDatas)

    std::optional<RewardInfo> startReward;
    RewardLadder rewardDatas;
};

/// Sets of levels, each of one difficulty, and the order in which the sets take turns.
struct MarshmallowCupStageData
{
    struct MarshmallowCupStageInfo
    {
        DESCRIBE_RECORD(MarshmallowCupStageInfo, Tier, StageIDList)
        int Tier = 0;
        std::vector<int> StageIDList;
    };
    DESCRIBE_RECORD(MarshmallowCupStageData, TierCycleList, StageSetsList)

    std::vector<int> TierCycleList;
    std::vector<MarshmallowCupStageInfo> StageSetsList;
};
