#pragma once

#include "match3/model/IPlayGameController.h"
#include "match3/play/INarrownessCalculator.h"

namespace Gildrake
{

/// For a win, the share of the moves that it took; for a loss, the share of the work that was done. Where there were no moves or there
/// was no work, that is 1.
class NarrownessCalculator : public INarrownessCalculator
{
public:
    /// The given strategies are asked first, then the two below.
    explicit NarrownessCalculator(IPlayGameController& controller, const std::vector<Ref<INarrownessCalculationStrategy>>& strategies = {});

    float CalculateNarrowness(bool isWin, int remainMove) override;

    /// The work that is left.
    int CalculateMissionScore() const;
    int CalculateMissionScore(const Mission& mission) const;

private:
    Weak<IPlayGameController> controller;
    std::vector<Ref<INarrownessCalculationStrategy>> strategies;
    int initialMissionScore = 0;
};

/// The rows that treasures still have to fall.
class TreasurePieceNarrownessCalculationStrategy : public INarrownessCalculationStrategy
{
public:
    std::optional<int> TryCalculateMissionScore(const Mission& mission, const IPlayGameController& controller) const override;
};

/// What remains of a mission; in hits, where it counts things that take several.
class DefaultNarrownessCalculationStrategy : public INarrownessCalculationStrategy
{
public:
    std::optional<int> TryCalculateMissionScore(const Mission& mission, const IPlayGameController& controller) const override;

private:
    static int CalculateDestroyDurabilityEntityMissionScore(const Mission& mission, const IPlayGameController& controller);
};

}
