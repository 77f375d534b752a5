/*
 * Plain records, one struct for each kind of table row, whose members are named to DESCRIBE_RECORD
 * so that a new column needs both a member and a place in that list.
 */
#pragma once

#include "match3/model/EntityIndex.h"
#include "match3/play/Mission.h"
#include "match3/play/ScoreTables.h"

// The rows of the designers' tables, under the names of their sheets.

struct Difficulties
{
    DESCRIBE_RECORD(Difficulties, difficulty)
    std::vector<int> difficulty;
};

struct EntityScores_Match3
{
    // The type below needs its Gildrake:: because the member of the same name hides it inside the
    // struct.
    DESCRIBE_RECORD(EntityScores_Match3, EntityIndex, DifficultyPoint, DestroyScore, HitScore, CreateScore)
    Gildrake::EntityIndex EntityIndex{};
    float DifficultyPoint = 0;
    int DestroyScore = 0, HitScore = 0, CreateScore = 0;
};

struct MissionScores_Match3
{
    DESCRIBE_RECORD(MissionScores_Match3, MissionIndex, EntityIndex1, EntityIndex2, DifficultyPoint)
    Gildrake::MissionIndex MissionIndex{};
    Gildrake::EntityIndex EntityIndex1{}, EntityIndex2{};
    float DifficultyPoint = 0;
};

struct ScoreVariables_Match3
{
    DESCRIBE_RECORD(ScoreVariables_Match3, Key, Value)
    Gildrake::ScoreVariableKey Key{};
    float Value = 0;
};

struct seasonpass
{
    // The two rewards differ in their first capital; the list and the members must keep the same
    // spelling.
    DESCRIBE_RECORD(seasonpass, goal, premiumReward, NormalReward)
    int goal = 0;
    std::string premiumReward, NormalReward;
};

struct StringTableExt
{
    DESCRIBE_RECORD(StringTableExt, key, values)
    std::string key;
    std::vector<std::string> values;
};
