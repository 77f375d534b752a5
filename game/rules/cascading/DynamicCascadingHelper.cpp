/*
 * Passes the level's events and its question about the rate to one calculator, chosen by the
 * current type. The calculators are shared by the whole program and keep their state from one
 * level to the next, so each level has to begin with OnGameStart.
 */
#include "game/rules/cascading/DynamicCascadingHelper.h"

#include "game/data/Define.h"
#include "game/levels/LevelRecords.h"
#include "game/rules/cascading/CustomCascadingCalculator.h"
#include "game/rules/cascading/GildrakeCascadingCalculator.h"
#include "match3/model/Configuration.h"
#include "match3/model/IPlayGameController.h"

namespace Custom
{

// A level that is given up ends as a lost one, so the calculators that remember losses learn of it
// too.
static const ListEntry countsALevelThatIsGivenUp(LevelRecords::Quit, LevelRecords::Phase::Counts,
                                                 [](const GameEndResult&) { DynamicCascadingHelper::OnGameEnd(false); });

ICascadingCalculator& DynamicCascadingHelper::Calculator()
{
    // Made together at the first call and kept until the program ends. Events reach just the one
    // that is current.
    [[clang::no_destroy]] static const Ref<ICascadingCalculator> byConfiguration = New<GildrakeCascadingCalculator>(),
                                                                 byWinStreak = New<WinStreakCascadingCalculator>(),
                                                                 byNarrowness = New<NarrownessCascadingCalculator>(),
                                                                 custom = New<CustomCascadingCalculator>();
    switch (currentCalculatorType)
    {
    case CalculatorType::WinStreak: return *byWinStreak;
    case CalculatorType::Narrowness: return *byNarrowness;
    case CalculatorType::Custom: return *custom;
    default: return *byConfiguration;
    }
}

int DynamicCascadingHelper::GetCascadingRate(Ptr<IPlayGameController> controller)
{
    if (!controller) return ICascadingCalculator::DefaultCascadingRate;
    return Guard([&] { return Calculator().CalculateCascadingRate(*controller); });
}

void DynamicCascadingHelper::SetCalculatorTypeOnDebug(CalculatorType type)
{
    // A calculator chosen in the middle of a level has not had that level's OnGameStart.
    if (::Define::IsTesting()) currentCalculatorType = type;
}

}
