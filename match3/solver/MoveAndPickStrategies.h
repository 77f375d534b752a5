#pragma once

#include "match3/solver/ISolver.h"

namespace Gildrake
{

class MoveAnyTimeStrategy : public IMoveStrategy
{
public:
    bool MoveWhen(const IPlayGameController& controller) const override { return true; }
};

/// Waits for its turn, as a patient player does.
class MoveReadyStateStrategy : public IMoveStrategy
{
public:
    bool MoveWhen(const IPlayGameController& controller) const override;
};

/// The first of the best.
class PickOnlyBestStrategy : public IPickStrategy
{
public:
    std::vector<int> Pick(std::span<const SolverChoice> choices) override;
};

/// Draws a rank from a normal distribution: around the worst choice with a mean of 0, around the best with 1.
class PickStandardTableStrategy : public IPickStrategy
{
public:
    PickStandardTableStrategy(float mean, float stdDeviation) : mean(mean), stdDeviation(stdDeviation) {}

    float Mean() const { return std::clamp(mean, 0.f, 1.f); }
    float StdDeviation() const { return std::clamp(stdDeviation, 0.f, 1.f); }
    void SetMean(float value) { mean = value; }
    void SetStdDeviation(float value) { stdDeviation = value; }

    std::vector<int> Pick(std::span<const SolverChoice> choices) override;

private:
    float mean, stdDeviation;
};

}
