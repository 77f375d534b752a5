#pragma once

#include "game/levels/PlayPageParam.h"
#include "match3/play/PlayGameController.h"
#include "match3/solver/ISolver.h"
#include "tools/solver/SolverConfig.h"
#include "tools/solver/SolverRecord.h"

namespace Custom
{

/// Lets a solver play levels of one kind, on the screen or, when the setting "SolverConfig_WithView" is off, unseen.
class SolverHandler : public Object
{
public:
    virtual int GetLastLevelIndex() const;
    bool HasLevel(int levelIndex) const { return levelIndex >= 1 && levelIndex <= GetLastLevelIndex() && GetLevel(levelIndex); }

    /// The level from its beginning, with so many times its moves: 2.7 are 2. A level that does not open, or does not end, has the result
    /// CANCEL.
    Task<SolverRecord> Play(int levelIndex, float moveMultiplier, Cancellation::Token token);

    /// The level that is on the screen, from where it is. Unseen, a copy of it is played.
    Task<SolverRecord> PlayOn(Cancellation::Token token, bool isSeen = SolverConfigHelper::WithView.get());

    virtual std::string Name() const { return "LegacySolver"; }

protected:
    virtual Ref<ISolver> GetSolver() const; // takes the move that the game would hint at
    virtual Ref<PlayPageParam> GetLevel(int levelIndex) const; // empty when there is none. Unseen, it is the master set's
    virtual LevelPlayMode WhoseCharacters() const { return LevelPlayMode::Normal; } // by whose recommendations one comes along
    virtual double PlayPatience() const { return 600; } // seconds, which have to pass in the game too

private:
    static constexpr double OpeningPatience = 30; // seconds of real time

    Task<Ref<PlayGameController>> Open(int levelIndex, Cancellation::Token token) const;
    Task<SolverRecord> Solve(Ref<PlayGameController> controller, int levelIndex, Cancellation::Token token) const;
};

/// Plays as the settings in SolverConfig.h say.
class ConfiguredSolverHandler final : public SolverHandler
{
protected:
    Ref<ISolver> GetSolver() const override;
};

/// Step by step, it waits before each move for somebody who looks at its choices.
class SmartSolverHandler final : public SolverHandler
{
public:
    explicit SmartSolverHandler(bool withBreakPoint = false) : withBreakPoint(withBreakPoint) {}
    std::string Name() const override { return withBreakPoint ? "SmartSolver(Debug)" : "SmartSolver"; }

protected:
    Ref<ISolver> GetSolver() const override;
    double PlayPatience() const override { return withBreakPoint ? 24 * 3600 : SolverHandler::PlayPatience(); }

private:
    const bool withBreakPoint;
};

class ChallengeLevelSolverHandler final : public SolverHandler
{
public:
    int GetLastLevelIndex() const override; // as many as there are

protected:
    Ref<PlayPageParam> GetLevel(int levelIndex) const override { return PlayPageParam::Of(LevelPlayMode::Challenge, levelIndex); }
    LevelPlayMode WhoseCharacters() const override { return LevelPlayMode::Challenge; }
};

class DailyEventSolverHandler final : public SolverHandler
{
public:
    int GetLastLevelIndex() const override { return 75; }

protected:
    Ref<PlayPageParam> GetLevel(int levelIndex) const override;
    LevelPlayMode WhoseCharacters() const override { return LevelPlayMode::DailyEvent; }
};

}
