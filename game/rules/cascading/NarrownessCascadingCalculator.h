#pragma once

#include "game/rules/cascading/ICascadingCalculator.h"

namespace Custom
{

class NarrownessCalculator;
struct CascadingByNarrownessData;

/// By a table: the fewer moves are left for the more that remains to be done, the more the pieces help.
class NarrownessCascadingCalculator : public ICascadingCalculator
{
public:
    NarrownessCascadingCalculator();
    ~NarrownessCascadingCalculator() override;

    int CalculateCascadingRate(IPlayGameController& controller) override;
    void OnGameStart(IPlayGameController& controller) override;
    void OnMove(IPlayGameController& controller) override { cachedNarrowness = -1; }
    void OnDestroyEntity(IPlayGameController& controller, Tile& tile, Entity& entity) override { cachedNarrowness = -1; }
    std::string CalculatorName() const override { return "NarrownessCascadingCalculator"; }

protected:
    virtual std::string DataName() const { return "CascadingByNarrownessData"; }

private:
    const CascadingByNarrownessData& Data() const;

    int cachedNarrowness = -1; // the rate as the board stands now
    Ref<NarrownessCalculator> narrownessCalculator; // of the level that is played, from its start
};

/// The same with a table of its own, for a time in which the player gets more help.
class OccasionalCascadingCalculator : public NarrownessCascadingCalculator
{
public:
    virtual bool IsActivated() const = 0;
};

/// The first wins with the master character.
class CharacterBoosterCascadingCalculator : public OccasionalCascadingCalculator
{
public:
    bool IsActivated() const override;
    std::string CalculatorName() const override { return "CharacterBoosterCascadingCalculator"; }

protected:
    std::string DataName() const override { return "CascadingByCharacterBoosterData"; }
};

/// From the day after a lost level until the next win.
class FailResumeCascadingCalculator : public OccasionalCascadingCalculator
{
public:
    static constexpr const char* LastFailedDateKey = "LastFailedDateForCascading";

    bool IsActivated() const override;
    void OnGameEnd(bool isWin) override;
    std::string CalculatorName() const override { return "FailResumeCascadingCalculator"; }

protected:
    std::string DataName() const override { return "CascadingByFailResumeData"; }
};

/// The day after a purchase.
class PurchaseCascadingCalculator : public OccasionalCascadingCalculator
{
public:
    bool IsActivated() const override;
    std::string CalculatorName() const override { return "PurchaseCascadingCalculator"; }

protected:
    std::string DataName() const override { return "CascadingByPurchaseData"; }
};

/// The rate for this many continues; the last entry holds for all further ones.
int CascadingRateOnContinue(const std::vector<int>& dataOnContinue, int continueCount, int defaultCascadingRate);

}
