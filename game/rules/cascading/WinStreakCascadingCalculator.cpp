/*
 * Works out the cascading rate from the win streak, using a table of levels and streaks loaded
 * from text. The first call to Data() loads the table. FindEntry() looks up the row, IsActivated()
 * asks whether there is one, and CalculateCascadingRate() draws from it. The drawn rate stays in
 * cachedRate until a move or a new game resets it to -1.
 */
#include "game/rules/cascading/WinStreakCascadingCalculator.h"

#include "foundation/utility/TimeTracker.h"
#include "game/data/Define.h"
#include "game/levels/CurrentGameData.h"
#include "game/levels/PlayerInfo.h"
#include "game/rules/cascading/CascadingData.h"
#include "game/rules/cascading/NarrownessCascadingCalculator.h"
#include "platform/ads/ContinueVideoGuide.h"

namespace Custom
{

CascadingByWinStreakData& WinStreakCascadingCalculator::Data()
{
    [[clang::no_destroy]] static CascadingByWinStreakData data = []
    {
        const auto tracker = Q7NModule::Utility::ANRLoggingTimeTracker::Get("CascadingByWinStreakDataContainer.Load()");
        return CascadingByWinStreakData::LoadFromText();
    }();
    return data;
}

void WinStreakCascadingCalculator::OnGameStart(IPlayGameController&)
{
    cachedRate = -1;
    if (!::Define::IsTesting()) return;
    Resources::Forget("CascadingByWinStreakData"); // testers try other rates from one level to the next
    Guard([] { Data() = CascadingByWinStreakData::LoadFromText(); });
}

CascadingRateByWinStreak* WinStreakCascadingCalculator::FindEntry()
{
    // Both lists ascend.
    const int level = CurrentGameData::LevelIndex(), streak = PlayerInfo::WinStreakWithoutContinue();
    CascadingRateByWinStreakByCurrentLevel* ofLevel = nullptr;
    // The last row that fits wins: with minLevel 1, 50 and 100, level 60 takes 50. If the streak
    // lies below that row's first entry the result is null, as earlier level rows are not tried.
    for (CascadingRateByWinStreakByCurrentLevel& row : Data().data)
        if (row.minLevel <= level) ofLevel = &row;
    if (!ofLevel) return nullptr;

    CascadingRateByWinStreak* ofStreak = nullptr;
    for (CascadingRateByWinStreak& row : ofLevel->dataByWinStreak)
        if (row.minWinStreak <= streak) ofStreak = &row;
    return ofStreak;
}

bool WinStreakCascadingCalculator::IsActivated(int allowedMove) const
{
    return allowedMove > disabledTurnLeft && Guard([] { return FindEntry() != nullptr; });
}

int WinStreakCascadingCalculator::CalculateCascadingRate(IPlayGameController& controller)
{
    const CascadingByWinStreakData& data = Data();
    // Tested before the cache, so a count of 1 or more overrides a rate already drawn in this
    // move.
    if (const int continueCount = Q7NPlatform::Promotion::Guidelines::ContinueVideoGuide::OffersWithoutVideoOnThisPlay();
        continueCount >= 1)
        return CascadingRateOnContinue(data.dataOnContinue, continueCount, data.defaultCascadingRate);
    // Zero is a drawn rate too. Only a negative value means that none is held.
    if (cachedRate >= 0) return cachedRate;
    if (controller.IsMissionCompleted()) return data.defaultCascadingRate;

    const auto tracker = Q7NModule::Utility::ANRLoggingTimeTracker::Get("WinStreakCascadingCalculator.CalculateCascadingRate");
    CascadingRateByWinStreak* entry = FindEntry();
    return cachedRate = entry ? entry->GetRandomValue() : data.defaultCascadingRate;
}

}
