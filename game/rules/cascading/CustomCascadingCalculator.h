#pragma once

#include "game/rules/cascading/CascadingData.h"
#include "game/rules/cascading/NarrownessCascadingCalculator.h"
#include "game/rules/cascading/WinStreakCascadingCalculator.h"

namespace Custom
{

struct CustomDynamicCascadingData
{
    int cascadingChangeMove = 15; // no rule reads it: each calculator has a limit of its own

    /// The highest counts first.
    std::vector<CascadingReduceBySpecialPieces> reduceBySpecialPiecesList{{7, 100}, {6, 30}, {5, 20}, {4, 15}, {3, 10}};

    /// By how much the rate falls with so many special pieces on the board.
    int GetNeedReduceRate(int specialPieceCount) const;

    /// For tools: brings a changed list into its order, and leaves one entry for each count.
    void SortAndValidate();
};

/// Asks the first of its calculators that is meant for the player as he stands. Hard levels give less where he has made special pieces.
class CustomCascadingCalculator : public ICascadingCalculator
{
public:
    int CalculateCascadingRate(IPlayGameController& controller) override;
    void OnGameStart(IPlayGameController& controller) override
    {
        Tell([&](auto& each) { each.OnGameStart(controller); });
    }
    void OnMove(IPlayGameController& controller) override
    {
        Tell([&](auto& each) { each.OnMove(controller); });
    }
    void OnGameEnd(bool isWin) override
    {
        Tell([&](auto& each) { each.OnGameEnd(isWin); });
    }
    void OnDestroyEntity(IPlayGameController& controller, Tile& tile, Entity& entity) override
    {
        Tell([&](auto& each) { each.OnDestroyEntity(controller, tile, entity); });
    }

    /// Of the one that gave the last rate; empty before.
    std::string CalculatorName() const override { return calculatorName; }

private:
    ICascadingCalculator& Choose(const IPlayGameController& controller);
    int DecreaseCascadingRateBySpecialPiece(const IPlayGameController& controller, int rate) const;
    static bool CanApplyBySpecialPieceCount();

    /// Whichever is asked later, all of them follow the level.
    template <class Event> void Tell(Event&& event)
    {
        event(*narrowness);
        event(*winStreak);
        event(*failResume);
        event(*purchase);
        event(*characterBooster);
        cachedRate.reset();
    }

    Ref<NarrownessCascadingCalculator> narrowness = New<NarrownessCascadingCalculator>();
    Ref<WinStreakCascadingCalculator> winStreak = New<WinStreakCascadingCalculator>();
    Ref<FailResumeCascadingCalculator> failResume = New<FailResumeCascadingCalculator>();
    Ref<PurchaseCascadingCalculator> purchase = New<PurchaseCascadingCalculator>();
    Ref<CharacterBoosterCascadingCalculator> characterBooster = New<CharacterBoosterCascadingCalculator>();
    std::optional<int> cachedRate; // until something happens
    std::string calculatorName;
    CustomDynamicCascadingData data;
};

}
