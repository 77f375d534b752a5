#pragma once

#include "game/data/SavedNumbers.h"
#include "game/Prelude.h"

namespace Custom::DailyDiceQuest
{

/// The dice that the player holds, and what each throw of a day shows. A throw is always a pair, and the chest is in reach from the 15th
/// on. Whoever throws all of a day's dice comes to it: no throw leads to where those that are left cannot reach it.
class Dice final : public Object
{
public:
    static constexpr int TotalObtainableCount = 25;
    static constexpr int AvailableThrowingDiceCountToGetToChestReward = 15, AvailableClaimedQuestCountToGetToChestReward = 3;
    using Faces = std::array<int, 2>;

    Dice();

    SavedValue<int> MyDiceCount{"DailyDiceQuest_MyDiceCount", InCloud, 0, Within<0, 999>};
    SavedValue<int> ThrownDiceCountInThisSeason{"DailyDiceQuest_ThrownDiceCountInThisSeason", InCloud, 0, Within<0, 999>};

    void OnGetDice(int count) { MyDiceCount += count; }
    void Reset();

    /// Spends one, which shows this.
    Faces Throw(int distanceToChest, int claimedQuestCount);

    static bool HasQualifiedToGetChestReward(int throwNumber, int claimedQuestCount);
    static int GetMinDiceCountToGetToChestReward(int distance);

    // ---- for testers
    /// As if so many had been thrown without a move. Enough are left for the way to the chest.
    void ForceSetDiceThrownCount(int count, int distanceToChest);
    std::string DescribePredeterminedResults() const; // empty without any

private:
    static int ThrowsAfter(int throwNumber) { return std::max(TotalObtainableCount - throwNumber, 0); }
    void TryPredetermineResult(int throwNumber, int distance, int claimedQuestCount);
    int DrawSum(int throwNumber, int distance, int claimedQuestCount) const;

    /// The last throws of the way to the chest: their numbers, and the sum of each.
    SavedNumbers plannedThrows, plannedSums;
};

/// All ways to add up so many numbers from least to most to a sum, each with its largest number first.
std::vector<std::vector<int>> Combinations(int count, int least, int most, int sum);

}
