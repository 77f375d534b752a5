/*
 * Data records for settings that hold for a whole level rather than for one piece. They contain
 * only fields with their starting values, and those values are what a record has when nothing else
 * is set. Nothing here checks ranges or that fields agree with each other, so code that reads them
 * has to.
 */
#pragma once

#include "match3/model/Direction.h"
#include "match3/model/Entity.h"

namespace Gildrake
{

// Records of the settings of a level.

struct CascadingOption
{
    // An element of the options list below and not a Parameter itself, so it has neither hooks nor
    // an entry in the RECORDS list.
    DESCRIBE_RECORD(CascadingOption, startMove, endMove, rate)
    int startMove = 0, endMove = 0, rate = 0;
};

struct CascadingOptionParameter : Parameter
{
    PARAMETER(CascadingOptionParameter, Parameter, options)
    std::vector<CascadingOption> options;
};

struct DifficultyParameter : Parameter
{
    // Hard and VeryHard are separate flags, and nothing in the record keeps both from being set.
    PARAMETER(DifficultyParameter, Parameter, Hard, VeryHard, ExpectedFailCount, IsTutorial)
    bool Hard = false, VeryHard = false;
    float ExpectedFailCount = 0;
    bool IsTutorial = false;
};

struct NormalPieceGlobalSettingParameter : Parameter
{
    PARAMETER(NormalPieceGlobalSettingParameter, Parameter, ColorPriorities)
    std::vector<NormalPieceColorPriority> ColorPriorities; // one for each colour
};

struct ReverseGravityGlobalSettingParameter : Parameter
{
    // Starts at 1, unlike the other whole numbers in these settings, which start at 0.
    PARAMETER(ReverseGravityGlobalSettingParameter, Parameter, fillLength)
    int fillLength = 1;
};

struct ScoreParameter : Parameter
{
    PARAMETER(ScoreParameter, Parameter, scores, isAuto)
    std::vector<int> scores; // of the first star, the second, …
    bool isAuto = false; // they are calculated at load
};

struct SpawnConditionParameter : Parameter
{
    PARAMETER(SpawnConditionParameter, Parameter, minCount, maxCount, generateInterval, spawnCountPerTurn, creatorEntity, maxRate,
              spawnProbability)
    int minCount = 0, maxCount = 0, generateInterval = 0, spawnCountPerTurn = 0;
    Ref<Entity> creatorEntity;
    // Both start at 1 while the counts above start at 0. They are fractional, so 0.5 fits here but
    // not in directionChangeProbability of the boss settings, which is an int.
    float maxRate = 1, spawnProbability = 1;
};

struct TimeBombGlobalSettingParameter : Parameter
{
    PARAMETER(TimeBombGlobalSettingParameter, Parameter, creationTimeCount)
    int creationTimeCount = 0;
};

struct BossGlobalSettingParameter : Parameter
{
    PARAMETER(BossGlobalSettingParameter, Parameter, health, spawnEvenIfNotInMission, spawnDirection, abilityInterval,
              abilityTargetTileCount, attackEntityIndex, maxAttackEntityOnScreen, moveTiles, moveInterval, directionChangeProbability)
    int health = 0;
    bool spawnEvenIfNotInMission = false;
    Direction spawnDirection = Direction::DOWN;
    int abilityInterval = 0, abilityTargetTileCount = 0, attackEntityIndex = 0, maxAttackEntityOnScreen = 0, moveTiles = 0,
        moveInterval = 0, directionChangeProbability = 0;
};

}
