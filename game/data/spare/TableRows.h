#pragma once

#include "engine/core/Describe.h"

// The rows of the designers' tables, under the names of their sheets. Those of the scores are in match3/play/ScoreTables.cpp.

struct Difficulties
{
    DESCRIBE_RECORD(Difficulties, difficulty)
    std::vector<int> difficulty;
};

struct seasonpass
{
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
