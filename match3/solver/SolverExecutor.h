#pragma once

#include "match3/matching/ShuffleRule.h"
#include "match3/play/PlayEvents.h"
#include "match3/solver/ISolver.h"

namespace Gildrake
{

/// Where every run begins, and the settings of all runs.
struct SolverUtility
{
    static inline bool EnableLog = false;
    static inline float MoveLimitSeconds = 3; // for looking further ahead before one move
    static inline float SimulationMultiple = 0.5f; // how much the best next move counts

    /// For those who hear ISolverMoveEvent.
    static Gildrake::SubjectManager& SubjectManager();

    /// Plays this very controller. Without a view the run is over when the call returns, unless a break point holds it up.
    static Task<std::optional<SolverResult>> Start(IPlayGameController& controller, ISolver& solver,
                                                   Engine::Cancellation::Token cancellationToken = {});

    /// No further move will be made. The last one may still be under way.
    static bool IsGameEnd(IPlayGameController& controller);

    /// Nothing more happens by itself.
    static bool IsAtRest(const IPlayGameController& controller);
};

/// One run of a solver: it lists the moves, has them scored, has one picked, plays it and lets the level go on, until that is over.
class SolverExecutor : public Object, public IShuffleEvent, public IPlayGameShuffleEvent, public IPlayGameCascadeEvent
{
public:
    Task<std::optional<SolverResult>> ExecuteSolver(IPlayGameController& controller, ISolver& solver,
                                                    Engine::Cancellation::Token cancellationToken);

    /// A single move outside a run. It looks two moves ahead where it simulates.
    static Task<std::vector<int>> MoveOne(IPlayGameController& controller, ISolver& solver, bool withMove = true);

    static bool IsFinished(IPlayGameController& controller, const Engine::Cancellation::Token& cancellationToken);

    /// The best first.
    static std::vector<SolverChoice> GetAvailableChoices(IPlayGameController& controller, IScoreStrategy& scoreStrategy,
                                                         IWeightStrategy& weightStrategy);

    /// Adds a share of what the best following moves bring, as far ahead as the solver simulates and the time allows.
    static void CalculateExtraScores(ISolver& solver, std::vector<SolverChoice>& availableChoices);

    static SolverResult::Counts GetLeftEntities(const IPlayGameController& controller);
    static SolverResult::Counts GetLeftMissions(const IPlayGameController& controller);
    static std::vector<int> ConvertTilesToIndexes(const std::vector<Tile*>& tiles);
    static std::vector<Tile*> ConvertIndexesToTiles(const IPlayGameController& controller, const std::vector<int>& indexes);

    void OnShuffleFailed() override { shuffleFailed = true; }
    void OnShuffle() override { ++shuffleCount; }
    void OnCascade(int count) override;

private:
    static constexpr int MaximumIdlePasses = 1001, MaximumInputsPerMove = 10;

    static Task<> WaitForRest(IPlayGameController& controller, Engine::Cancellation::Token cancellationToken);
    void WriteResult(IPlayGameController& controller, SolverResult& result, bool invalidSolver) const;

    int shuffleCount = 0, cascadeCount = 0, maxCascadeCount = 0;
    bool shuffleFailed = false;
};

}
