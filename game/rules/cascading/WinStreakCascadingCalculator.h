#pragma once

#include "game/rules/cascading/ICascadingCalculator.h"

namespace Custom
{

struct CascadingByWinStreakData;
struct CascadingRateByWinStreak;

/// By the levels won in a row, with some luck, as long as there are many moves left. Each move draws anew.
class WinStreakCascadingCalculator : public ICascadingCalculator
{
public:
    static constexpr int disabledTurnLeft = 15;

    bool IsActivated(int allowedMove) const;

    int CalculateCascadingRate(IPlayGameController& controller) override;
    void OnGameStart(IPlayGameController& controller) override;
    void OnMove(IPlayGameController& controller) override { cachedRate = -1; }
    std::string CalculatorName() const override { return "WinStreakCascadingCalculator"; }

private:
    static CascadingByWinStreakData& Data();

    /// The entry for the player's level and streak, or null.
    static CascadingRateByWinStreak* FindEntry();

    int cachedRate = -1;
};

}
