#pragma once

#include "game/Prelude.h"
#include "match3/solver/BasicSolver.h"

namespace Custom
{

/// What a move is worth in this game.
class CustomWeightStrategy : public IWeightStrategy
{
public:
    int MissionWeight() override { return 10000; }
    int ExtraWeight() override { return 100; }
    int GetEntityHitWeight(const Entity& entity) override;
    int GetEntityCreateWeight(EntityIndex entityIndex) override;
    float GetMissionEntityWeight(const Entity& entity) override;
    float GetTimeBombScore(int leftCount) override { return 1; }
    int GetMergeWeight(EntityIndex index1, EntityIndex index2) override;

    static bool IsSpecialPiece(EntityIndex entityIndex);
};

/// The game's best player: it tries each move out on a copy, and takes the one that does most.
class SmartSolver : public BasicSolver
{
    DESCRIBE(SmartSolver, void, Resume, ResumeWithSimulate)

public:
    explicit SmartSolver(Ref<IBreakPoint> breakPoint = {});
    ~SmartSolver() override;

    Ptr<IBreakPoint> BreakPoint() const override { return breakPoint; }

    // Without a break point they do nothing.
    void Resume();
    void ResumeWithSimulate();

private:
    Ref<IBreakPoint> breakPoint;
};

}
