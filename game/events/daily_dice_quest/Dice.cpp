/*
 * Each throw's sum is picked first, and faces that add up to it are found afterwards. Throw drives
 * the rest: TryPredetermineResult may fix the sums of the last way to the chest, and a throw
 * without a planned sum gets one from DrawSum. Both rely on GetMinDiceCountToGetToChestReward to
 * tell whether the throws that are left suffice. The plan is saved as two lists that belong
 * together by index, so they are written and emptied together.
 */
#include "game/events/daily_dice_quest/Dice.h"

#include "foundation/utility/EnumerableExtension.h"
#include "game/events/daily_dice_quest/DiceBoard.h"

#include <fmt/ranges.h>

using Q7NModule::Utility::PickRandomOrDefault, Q7NModule::Utility::Reversed;

namespace Custom::DailyDiceQuest
{

static constexpr int minResult = 2, maxResult = 12;

Dice::Dice()
    : plannedThrows("DailyDiceQuest_ThrowingDiceCountIdListToPredeterminedResult", 1, 999),
      plannedSums("DailyDiceQuest_PredeterminedResultList", minResult, maxResult)
{}

void Dice::Reset()
{
    MyDiceCount = 0;
    ThrownDiceCountInThisSeason = 0;
    plannedThrows = {};
    plannedSums = {};
}

static void Combine(int count, int least, int most, int sum, std::vector<int>& chosen, std::vector<std::vector<int>>& all)
{
    if (count == 0 && sum == 0) all.push_back(Reversed(chosen));
    if (count == 0) return;
    // Each number is at least as large as the one before, so no combination comes twice in another
    // order. That is also why the loop may stop once next times count exceeds the sum. For two
    // dice and a sum of 7 it finds 1+6, 2+5 and 3+4, and stops at 4 because 4 * 2 is 8.
    for (int next = least; next <= most && next * count <= sum; ++next)
    {
        chosen.push_back(next);
        Combine(count - 1, next, most, sum - next, chosen, all);
        chosen.pop_back();
    }
}

std::vector<std::vector<int>> Combinations(int count, int least, int most, int sum)
{
    std::vector<int> chosen;
    std::vector<std::vector<int>> all;
    Combine(count, least, most, sum, chosen, all);
    return all;
}

bool Dice::HasQualifiedToGetChestReward(int throwNumber, int claimedQuestCount)
{
    return throwNumber >= AvailableThrowingDiceCountToGetToChestReward && claimedQuestCount >= AvailableClaimedQuestCountToGetToChestReward;
}

// A multiple of 12 takes exactly that many double sixes, so 24 gives 2, while 14 gives 14 / 12 + 1
// = 2. From one tile ahead the way is 29, which gives 3, since a pair cannot show 1.
int Dice::GetMinDiceCountToGetToChestReward(int distance)
{
    if (distance % maxResult == 0) return distance / maxResult;
    const int way = distance < minResult ? distance + DiceBoard::TileCount : distance; // one tile ahead leads once more around
    return way / maxResult + 1;
}

Dice::Faces Dice::Throw(int distance, int claimedQuestCount)
{
    const int number = ThrownDiceCountInThisSeason() + 1;
    // This must come before the lists are read, because the plan may begin with this very throw.
    TryPredetermineResult(number, distance, claimedQuestCount);
    const std::vector<int> throws = plannedThrows(), sums = plannedSums();
    const size_t planned = size_t(std::ranges::find(throws, number) - throws.begin());
    const bool isPlanned = planned < std::min(throws.size(), sums.size());
    if (isPlanned) Q7NLogger::Log("DailyDiceQuest_GetDiceResult : IsAlreadyPredeterminedResult is true -> {0}", number);
    const int sum = isPlanned ? sums[planned] : DrawSum(number, distance, claimedQuestCount);
    const std::vector<int> faces = PickRandomOrDefault(Combinations(2, 1, 6, sum));
    Q7NLogger::Log("DailyDiceQuest_GetDiceResult_{}: {}", number, fmt::join(faces, " + "));
    MyDiceCount += -1;
    ThrownDiceCountInThisSeason = number;
    return {faces.at(0), faces.at(1)};
}

/// As soon as the throws that are left are only just enough.
void Dice::TryPredetermineResult(int throwNumber, int distance, int claimedQuestCount)
{
    const int needed = GetMinDiceCountToGetToChestReward(distance), left = ThrowsAfter(throwNumber);
    if (!HasQualifiedToGetChestReward(throwNumber, claimedQuestCount) || !plannedSums().empty()) return;
    // A plan is made only if the throws from this one on suffice with at most one to spare. At
    // throw 23 and distance 14, two are needed and two come after, so throws 23 and 24 are
    // planned, for instance as 12 and 2.
    if (left > needed || left + 1 < needed) return;
    const int way = distance < minResult ? distance + DiceBoard::TileCount : distance;
    const std::vector<int> sums = PickRandomOrDefault(Combinations(needed, minResult, maxResult, way));
    std::vector<int> throws(sums.size());
    std::iota(throws.begin(), throws.end(), throwNumber);
    plannedThrows = throws;
    plannedSums = sums;
    for (size_t i = 0; i < sums.size(); ++i)
        Q7NLogger::Log("DailyDiceQuest_GetDiceResult : PredetermineResult pickedResult {0} when? {1}", sums[i], throws[i]);
}

/// Each sum is as likely as the others.
int Dice::DrawSum(int throwNumber, int distance, int claimedQuestCount) const
{
    const bool canReachChest = HasQualifiedToGetChestReward(throwNumber, claimedQuestCount);
    if (!canReachChest) Q7NLogger::Log("DailyDiceQuest_GetDiceResult : HasQualifiedToGetChestReward is false");
    std::vector<int> others, good;
    for (int sum = minResult; sum <= maxResult; ++sum)
    {
        const bool isChest = sum == distance;
        if (isChest && !canReachChest) continue;
        others.push_back(sum);
        // Passing the chest costs another round. With one throw left after this one and a distance
        // of 8, a 6 leaves 2 and is good, but a 7 leaves 1, which takes three throws.
        const int then = distance > sum ? distance - sum : distance - sum + DiceBoard::TileCount;
        if (isChest || GetMinDiceCountToGetToChestReward(then) <= ThrowsAfter(throwNumber)) good.push_back(sum);
    }
    // On the last throw without qualification no sum is good, so any sum that misses the chest may
    // come.
    const int sum = PickRandomOrDefault(good.empty() ? others : good);
    Q7NLogger::Log("GetRandomDiceResultCombination pickedResultSum is {0}", sum);
    return sum;
}

// ---- for testers

void Dice::ForceSetDiceThrownCount(int count, int distanceToChest)
{
    const int thrown = ThrownDiceCountInThisSeason(),
              mostThrown = TotalObtainableCount - GetMinDiceCountToGetToChestReward(distanceToChest);
    const int more = std::min({count, MyDiceCount(), mostThrown - thrown}); // below 0 he gets some back
    ThrownDiceCountInThisSeason += more;
    MyDiceCount += -more;
    // The plan names throws by number, and the changed count would no longer match it.
    plannedThrows = {};
    plannedSums = {};
}

std::string Dice::DescribePredeterminedResults() const
{
    if (plannedSums().empty()) return "";
    std::string text;
    for (const int number : plannedThrows()) text += fmt::format("{0}번째 ", number);
    text += "에 ";
    for (const int sum : plannedSums()) text += fmt::format("{0} ", sum);
    return text + fmt::format("가 나와서 체스트 리워드 밟을 예정.\nThrows {} will be {}, and reach it", fmt::join(plannedThrows(), ", "),
                              fmt::join(plannedSums(), ", "));
}

}
