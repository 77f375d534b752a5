/*
 * Answers with one rate drawn from several calculators: the first that is active for the player's
 * present state gives its rate, and on levels that are not normal the special pieces on the board
 * lower it. The result is kept until the next event of the level, which goes to all the
 * calculators and clears it. Between two events the answer therefore stays the same, whatever
 * changes outside.
 */
#include "game/rules/cascading/CustomCascadingCalculator.h"

#include "game/data/Define.h"
#include "game/levels/CurrentGameData.h"
#include "game/levels/LevelDifficultyHelper.h"
#include "game/rules/tactics/CustomTileExtension.h"
#include "match3/model/IPlayGameController.h"

namespace Custom
{

int CustomDynamicCascadingData::GetNeedReduceRate(int specialPieceCount) const
{
    // This relies on the list standing with its highest counts first, so that the first entry
    // reached is also the greatest one. With the list of the header, 5 pieces pass over 7 and 6
    // and give 20, and 2 pieces reach nothing and give 0.
    const auto reached = std::ranges::find_if(reduceBySpecialPiecesList, [&](const CascadingReduceBySpecialPieces& each)
    { return each.minSpecialCount <= specialPieceCount; });
    // Without special pieces nothing is taken off, even if an entry begins at 0.
    if (specialPieceCount < 1 || reached == reduceBySpecialPiecesList.end()) return 0;
    if (::Define::IsEditor())
        Q7NLogger::Log("[Custom] Reduce Cascading Rate {0}% by {1} Special Piece", reached->reduceRate, specialPieceCount);
    return reached->reduceRate;
}

void CustomDynamicCascadingData::SortAndValidate()
{
    auto& list = reduceBySpecialPiecesList;
    for (CascadingReduceBySpecialPieces& each : list) each.Validate();
    // Equal counts must become neighbours before the next step, as unique compares just those. The
    // stable sort keeps their listed order, so the entry that came first in the list is the one
    // that stays.
    std::ranges::stable_sort(list, std::greater(), &CascadingReduceBySpecialPieces::minSpecialCount);
    const auto repeated = std::ranges::unique(list, {}, &CascadingReduceBySpecialPieces::minSpecialCount);
    list.erase(repeated.begin(), repeated.end());
}

int CustomCascadingCalculator::CalculateCascadingRate(IPlayGameController& controller)
{
    if (cachedRate) return *cachedRate;
    ICascadingCalculator& chosen = Choose(controller);
    const int rate = Guard([&] { return chosen.CalculateCascadingRate(controller); });
    calculatorName = chosen.CalculatorName();
    // What is kept is the lowered rate, while the name remains that of the calculator that gave
    // the full one.
    cachedRate = DecreaseCascadingRateBySpecialPiece(controller, rate);
    return *cachedRate;
}

ICascadingCalculator& CustomCascadingCalculator::Choose(const IPlayGameController& controller)
{
    // Several of these can be active at once, so the order is the priority. The last one has no
    // condition and catches whatever is left.
    if (characterBooster->IsActivated()) return *characterBooster;
    if (winStreak->IsActivated(controller.AllowedMove())) return *winStreak;
    if (failResume->IsActivated()) return *failResume;
    if (purchase->IsActivated()) return *purchase;
    return *narrowness;
}

int CustomCascadingCalculator::DecreaseCascadingRateBySpecialPiece(const IPlayGameController& controller, int rate) const
{
    if (!CanApplyBySpecialPieceCount()) return rate;
    const auto isSpecial = [](const Tile* tile) { return CustomTileExtension::HasSpecialPiece(*tile); };
    const auto count = std::ranges::count_if(controller.PlayingTiles(), isSpecial);
    // The reduction is taken off in points, not as a share of the rate: 40 with 6 pieces becomes
    // 40 - 30 = 10, and with 7 pieces 40 - 100 is held at 0.
    return std::clamp(rate - data.GetNeedReduceRate(int(count)), 0, 100);
}

bool CustomCascadingCalculator::CanApplyBySpecialPieceCount()
{
    return CurrentGameData::Kind().isHard ||
           LevelDifficultyHelper::Instance().GetLevelDifficulty(CurrentGameData::LevelIndex()) != Difficulty::NORMAL;
}

}
