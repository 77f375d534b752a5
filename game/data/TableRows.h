#pragma once

#include "match3/play/ScoreTables.h"

// The rows of the designers' tables, under the names of their sheets.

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
