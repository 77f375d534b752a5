#pragma once

#include "tools/solver/SolverHandler.h"

namespace Custom
{

struct SolverSetting
{
    std::string sheetName; // of the rows; without one there are none
    std::string levels = "1"; // "1-50,75"; an open end is the last level there is
    bool randomMode = false;
    int randomModeCount = 0; // so many of them, drawn by chance
    bool advanceAfterWinning = false; // a level that was won is not played again
    int playCount = 1; // of each level
    float allowedMoveMultiplier = 1;
};

/// Has the solver play a list of levels, one after the other, and hands on what became of each.
class SolverManager
{
public:
    using Report = std::function<void(const SolverRecord&)>;

    static const Ref<SolverHandler>& Handler() { return handler; } // none until the lobby or a tool brings one
    static void SetSolverHandler(Ref<SolverHandler> value) { handler = std::move(value); }

    static int GetLastLevelIndex() { return handler ? handler->GetLastLevelIndex() : -1; }

    /// Ends with the last level, or when it is stopped; a run that has been stopped reports nothing more. Throws what LevelList does.
    static Task<> StartSolver(SolverSetting setting, Report report);
    /// With the rows in a sheet. Throws what CheckLevels does, and when there is none of these levels.
    static void StartSolver(SolverSetting setting);
    static void StopSolver() { run.Cancel(); }
    static bool IsActive() { return hasRun && !run.IsCancelled(); }

    // Of the run that is on, or of the last one.
    static int CurrentLevelIndex() { return progress.level; }
    static int CurrentPlayCount() { return progress.plays; } // of this level, to its end
    static int TotalLevelCount() { return progress.levels; }

    static std::string SheetId(); // of the spreadsheet in which each run has its sheet

    static void CheckLevels(const std::string& levels); // throws when they are none, in words for who has written them
    /// Throws std::out_of_range for a range that ends before it begins.
    static std::vector<int> LevelList(const std::string& levels, int last);

private:
    static std::vector<int> Drawn(const SolverSetting& setting);
    static Task<> Play(SolverSetting setting, std::vector<int> levels, Report report);
    static Task<> PlayIntoSheet(SolverSetting setting, std::vector<int> levels);

    [[clang::no_destroy]] static inline Ref<SolverHandler> handler;
    [[clang::no_destroy]] static inline Cancellation run;
    static inline bool hasRun = false;
    static inline struct
    {
        int levels, level, plays;
    } progress{};
};

}
