#pragma once

#include "foundation/utility/SubjectManager.h"
#include "match3/model/EntityIndex.h"
#include "match3/model/IPlayGameController.h"

namespace Gildrake
{

// A solver plays a level by itself. It is put together from strategies; SolverExecutor runs it.

/// A move that could be made now.
struct SolverChoice
{
    std::vector<int> inputs; // the numbers of the tiles that a player would touch
    int score = 0;
    Ref<IPlayGameController> controller; // where the move leads, as far as the score strategy has played it

    std::string GetInputIndexString() const;
};

struct SolverStatus
{
    std::vector<SolverChoice> currentChoices;
    std::vector<int> pickedInput;
    Ref<IPlayGameController> controller;
};

NAMED_ENUM(FailReason, OutOfMoves, TimeBombExploded, ShuffleFailed, InvalidSolver)

struct SolverResult
{
    using Counts = std::vector<std::pair<EntityIndex, int>>;

    int dynamicDifficulty = 0, initialMoveCount = 0;
    bool isCleared = false;
    int usedMoveCount = 0, shuffleCount = 0, cascadeCount = 0, maxCascadeCount = 0;
    FailReason failReason = FailReason::OutOfMoves; // unless it is cleared
    Counts leftMissions, leftEntities;
    std::vector<int> moveInfos; // the inputs of all moves, one after the other

    SolverResult() = default;
    explicit SolverResult(const IPlayGameController& controller); // before the first move

    std::string ToString() const;
};

/// What the things that happen in a simulated move are worth.
class IWeightStrategy : public Object
{
public:
    virtual int MissionWeight() = 0;
    virtual int ExtraWeight() = 0;
    virtual int GetEntityHitWeight(const Entity& entity) = 0;
    virtual int GetEntityCreateWeight(EntityIndex entityIndex) = 0;
    virtual float GetMissionEntityWeight(const Entity& entity) = 0; // a factor of the mission weight
    virtual float GetTimeBombScore(int leftCount) = 0;
    virtual int GetMergeWeight(EntityIndex index1, EntityIndex index2) = 0;
};

class IScoreStrategy : public Object
{
public:
    struct Scored
    {
        int score = 0;
        Ref<IPlayGameController> controller;
    };

    /// A move with this score clears the level, and no further one is looked at.
    virtual int ClearScore() const = 0;
    virtual Scored GetScore(IInteraction& interaction, IPlayGameController& controller, Ptr<IWeightStrategy> weightStrategy) = 0;
};

class IMoveStrategy : public Object
{
public:
    virtual bool MoveWhen(const IPlayGameController& controller) const = 0;
};

class IPickStrategy : public Object
{
public:
    /// The inputs of one of the choices. Throws when there is none.
    virtual std::vector<int> Pick(std::span<const SolverChoice> choices) = 0;
};

/// Holds a run up before each move, for somebody who wants to look at the choices.
class IBreakPoint : public Object
{
public:
    bool Pause = true;
    bool ResumeWithSimulation = false; // the position is looked at again instead

    virtual void OnPaused(const SolverStatus& currentStatus) = 0;
    virtual void Resume() { Pause = false; }
    virtual void ResumeWithSimulate()
    {
        ResumeWithSimulation = true;
        Resume();
    }
};

struct ISolverMoveEvent : Q7NModule::Vessimer::ISubjectEvent
{
    virtual void OnStart(IPlayGameController& controller, int levelIndex) {}
    virtual void Move(const std::vector<int>& moveInfo, IPlayGameController& controller) = 0;
    virtual void OnEnd(IPlayGameController& controller) {}
};

class ISolver : public Object
{
public:
    virtual IScoreStrategy& ScoreStrategy() const = 0;
    virtual IMoveStrategy& MoveStrategyStrategy() const = 0;
    virtual IPickStrategy& PickStrategyStrategy() const = 0;
    virtual IWeightStrategy& WeightStrategy() const = 0;
    virtual Ptr<IBreakPoint> BreakPoint() const { return nullptr; }

    /// There is no result when the run broke down, or was cancelled while it waited.
    virtual Task<std::optional<SolverResult>> StartSolver(IPlayGameController& controller,
                                                          Engine::Cancellation::Token cancellationToken = {}) = 0;
};

}
