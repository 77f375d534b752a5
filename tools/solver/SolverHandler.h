#pragma once

#include "game/levels/PlayPageParam.h"
#include "match3/play/PlayGameController.h"
#include "match3/solver/ISolver.h"
#include "tools/solver/SolverRecord.h"

namespace Custom
{

/// Lets a solver play levels of one kind, on the screen or, when the setting "SolverConfig_WithView" is off, unseen.
class SolverHandler : public Object
{
public:
    virtual int GetLastLevelIndex() const;

    /// The level from its beginning, with so many times its moves. A level that does not open, or does not end, has the result CANCEL.
    Task<SolverRecord> Play(int levelIndex, float moveMultiplier, Cancellation::Token token);

    /// The level that is on the screen, from where it is.
    Task<SolverRecord> PlayOn(Cancellation::Token token);

    virtual std::string Name() const { return "LegacySolver"; }

    static bool WithView();

protected:
    virtual Ref<ISolver> GetSolver() const;
    virtual Ref<PlayPageParam> GetLevel(int levelIndex) const; // empty when there is none

private:
    static constexpr double OpeningPatience = 30, PlayPatience = 600; // seconds of real time

    Task<Ref<PlayGameController>> Open(int levelIndex, Cancellation::Token token) const;
    Task<SolverRecord> Solve(Ref<PlayGameController> controller, int levelIndex, Cancellation::Token token) const;
};

class SmartSolverHandler final : public SolverHandler
{
public:
    std::string Name() const override { return "SmartSolver"; }

protected:
    Ref<ISolver> GetSolver() const override;
};

}
