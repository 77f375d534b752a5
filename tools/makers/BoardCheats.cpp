/*
 * Builds the rows of the testers' panel for cascades, game parameters and tutorials. Each static
 * entry ties a cheat group to a function that returns its rows. The rows hold functions that read
 * and write the game's own settings, so a change made in the panel needs no further step to be
 * stored there.
 */
#include "game/flow/tutorial/TutorialManager.h"
#include "game/levels/PlayerInfo.h"
#include "game/lobby/CheatElements.h"
#include "game/rules/cascading/DynamicCascadingHelper.h"
#include "game/views/pieces/GameParametersManager.h"
#include "platform/datasets/DataSetManager.h"

using namespace Custom;

static const ListEntry cascading(CheatElements::All, CheatGroup::CascadingCheat, []
{
    return std::vector{
        PanelRow::Switch("Help as after a loss", CheatElements::Of(CheatData::IsCascadingTestMode)),
        PanelRow::Info(
            []
    {
        // Both numbered arguments are used twice, once for the Korean lines and once for the
        // English ones.
        return fmt::format("현재 데이터 셋 : {0}\n계산기 이름 : {1}\nData set: {0}\nIt cascades by: {1}",
                           Q7NModule::DataSetManager::DataSetManager::GetPostfix(), DynamicCascadingHelper::GetCalculatorName());
    }),
    };
});

static const ListEntry dynamicCascade(CheatElements::All, CheatGroup::DynamicCascade, []
{
    using Type = DynamicCascadingHelper::CalculatorType;
    std::vector<std::string> types;
    // A choice is handled as its index, which is cast straight to CalculatorType. The names must
    // therefore stand in the order of the enum's values, counted from 0.
    for (const Type type : AllOf<Type>()) types.push_back(NameOf(type));
    return std::vector{
        PanelRow::Choice("Calculator", std::move(types),
                         {[] { return int(DynamicCascadingHelper::CurrentCalculatorType()); },
                          [](int type) { DynamicCascadingHelper::SetCalculatorTypeOnDebug(Type(type)); }}),
        PanelRow::Info([] { return fmt::format("Win Streak (for cascade): {}", PlayerInfo::WinStreakWithoutContinue()); }),
        PanelRow::Buttons({
            {"One win more", [] { PlayerInfo::WinStreakWithoutContinue += 1; }},
            {"Reset", [] { PlayerInfo::WinStreakWithoutContinue = 0; }},
        }),
    };
});

/// For this run, in whole numbers.
static PanelRow Speed(const char* name, float& setting, float most)
{
    // Both functions keep a reference to the setting, which must outlive the row. Moved to 1234.7,
    // the slider stores 1234.
    return PanelRow::Slider(name, {0, most, 0, "{:g}"},
                            {[&setting] { return setting; }, [&setting](float moved) { setting = std::trunc(moved); }});
}

static const ListEntry gameParameter(CheatElements::All, CheatGroup::GameParameter, []
{
    // Static, so that it keeps its value after this function has returned.
    static bool useNewFlyawayStrategy = false; // is for the next one: flyers have only one so far
    GameParametersManager& parameters = GameParameters();
    return std::vector{
        Speed("Fall: at first", parameters.startDropSpeed, 3000),
        Speed("Fall: at most", parameters.endDropSpeed, 3000),
        Speed("Fall: faster by", parameters.dropAcceleration, 5000),
        Speed("Flyer: faster by", parameters.flyAwayLastAcceleration, 10000),
        Speed("Flyer: at most", parameters.flyAwayLastMaxSpeed, 8000),
        PanelRow::Switch("Columns fall at one speed", CheatElements::Of(CheatData::SetDropSpeedEqual)),
        PanelRow::Switch("Show what flyers want", CheatElements::Of(CheatData::ShowFlyawayPriority)),
        PanelRow::Switch("New flyer strategy (to come)", PanelValue<bool>::Of(useNewFlyawayStrategy)),
    };
});

static const ListEntry tutorial(CheatElements::All, CheatGroup::Tutorial, []
{
    // The index of the words below is cast to Showing, so they must follow its values: choosing
    // the second word stores Showing(1).
    const PanelValue<int> showing{[] { return int(TutorialManager::showing); },
                                  [](int choice) { TutorialManager::showing = TutorialManager::Showing(choice); }};
    return std::vector{
        PanelRow::Slider("Wait before a hint", {0, 5, 0, "{:.1f}s"}, PanelValue<float>::Of(GameParameters().tutorialWaitTime)),
        PanelRow::Choice("Each lesson comes", {"once", "always", "never"}, showing),
    };
});
