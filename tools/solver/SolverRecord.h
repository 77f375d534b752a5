#pragma once

#include "engine/core/Describe.h"

#include <set>

NAMED_ENUM(SolverEnd, WIN, MOVE, TIME_BOMB, CANCEL, SHUFFLE_FAILED, INVALID_SOLVER)

/// How a solver has played one level: a row of a sheet. SolverHandler::Solve makes it of the SolverResult.
struct SolverRecord
{
    using Counts = std::vector<std::pair<std::string, int>>;

    int LevelIndex = 0, TryNumber = 1; // which play of the level in its run
    SolverEnd EndResult = SolverEnd::CANCEL;
    int InitialMoveCount = 0, UsedMoveCount = 0, ShuffleCount = 0;
    Counts LeftMissions, LeftEntities;
    int CascadeCount = 0, MaxCascadeCount = 0, DynamicDifficulty = 0, CharacterBoosterCount = 0;
    std::string CharacterBoosterName = "-";

    /// By their names. A new one goes to the end: the solvers' log knows them by their place, and a sheet keeps the rows that it has.
    std::vector<std::pair<std::string, std::string>> Columns() const;
    static std::vector<std::string> Header();
    std::vector<std::string> GetValue() const;
};

/// How a run has gone so far.
struct SolverTally
{
    int ended = 0, won = 0; // plays
    std::set<int> cancelled; // levels

    void Add(const SolverRecord& record);
    std::string Plays() const;
    std::string Cancelled() const; // empty when there are none
};
