#include "engine/core/DateTime.h"
#include "game/lobby/CheatElements.h"
#include "game/lobby/LevelPage.h"
#include "tools/solver/SolverConfig.h"
#include "tools/solver/SolverManager.h"
#include "ui_framework/makers/FennixManager.h"
#include "ui_framework/makers/GameSpeed.h"

using namespace Custom;
using Q7NModule::Fennix::FennixManager, Q7NModule::Fennix::PanelTab, Q7NModule::Fennix::SliderRange;

// ---- what the tab remembers

static const auto label = PanelValue<std::string>::Stored("SolverLabel"), operatorName = PanelValue<std::string>::Stored("SolverOperator"),
                  levels = PanelValue<std::string>::Stored("SolverLevels");
static const auto randomCount = PanelValue<float>::Stored("SolverRandomCount", 10),
                  moveMultiplier = PanelValue<float>::Stored("SolverMoveMultiplier", 1);
static const auto isRandom = PanelValue<bool>::Stored("SolverIsRandom"), advances = PanelValue<bool>::Stored("SolverAdvances");
static const auto jobNumber = PanelValue<int>::Stored("SolverJobNumber", 1), playCount = PanelValue<int>::Stored("SolverPlayCount", 1);

static std::string Today() { return DateTime::Now().ToString("yyyyMMdd"); }
static std::string date; // of the sheet, when it is not today's

static std::string AllLevels() { return fmt::format("1-{}", SolverManager::Handler()->GetLastLevelIndex()); }

static std::string SheetName()
{
    return fmt::format("{}#{}&{}@{}", date.empty() ? Today() : date, jobNumber.get(), label.get(), operatorName.get());
}

static void Solve()
{
    SolverManager::StartSolver({.sheetName = SheetName(),
                                .levels = levels.get().empty() ? AllLevels() : levels.get(),
                                .randomMode = isRandom.get(),
                                .randomModeCount = int(randomCount.get()),
                                .advanceAfterWinning = advances.get(),
                                .playCount = playCount.get(),
                                .allowedMoveMultiplier = moveMultiplier.get()});
    jobNumber.set(jobNumber.get() + 1);
}

static std::vector<PanelRow> SolverRows()
{
    const auto isIdle = [] { return !SolverManager::IsActive(); };
    const PanelValue<std::string> shownLevels{[] { return levels.get().empty() ? AllLevels() : levels.get(); }, levels.set};
    const PanelValue<float> speed{GameSpeed::Get, GameSpeed::Set};
    return {
        PanelRow::Info([] { return fmt::format("Sheet: {}", SheetName()); }),
        PanelRow::Text("Date", {[] { return date.empty() ? Today() : date; }, [](const std::string& text) { date = text; }}).While(isIdle),
        PanelRow::Value("Job", jobNumber).While(isIdle),
        PanelRow::Text("Label", label).While(isIdle),
        PanelRow::Text("Who runs it", operatorName).While(isIdle),
        PanelRow::Text("Levels", shownLevels).While(isIdle),
        PanelRow::Switch("Only some of them", isRandom).While(isIdle),
        PanelRow::Slider("How many", {1, 300, 1, "{:.0f}"}, randomCount).While([=] { return isIdle() && isRandom.get(); }),
        PanelRow::Switch("On after a win", advances).While(isIdle),
        PanelRow::FreeSlider("Plays of each level", {1, 100}, playCount).While(isIdle),
        PanelRow::Slider("Moves", {1, 10, 1, "x{:.0f}"}, moveMultiplier).While(isIdle),
        PanelRow::Slider("Speed of the game", {0.1f, 20, 0.1f, "x{:.1f}"}, speed),
        PanelRow::Info(
            []
    {
        return fmt::format("At level {}, which it has played {} times. {} levels in all", SolverManager::CurrentLevelIndex(),
                           SolverManager::CurrentPlayCount(), SolverManager::TotalLevelCount());
    }).ShownWhile(SolverManager::IsActive),
        PanelRow::Buttons({{"Solve", Solve}}).While(isIdle),
        PanelRow::Buttons({{"Stop", SolverManager::StopSolver}}).While(SolverManager::IsActive),
    };
}

static const ListEntry solverTab(FennixManager::Tabs, 50, [] { return PanelTab{"Solver", SolverRows}; });

// ---- which solver: a choice holds until the lobby is entered again
static const ListEntry isTheOrdinaryOne(LevelPage::AfterSetup, LevelPage::Setup::Others,
                                        [](LevelPage&) { SolverManager::SetSolverHandler(New<SolverHandler>()); });

static const ListEntry solverCheats(CheatElements::All, CheatGroup::Solver, []
{
    std::vector rows{
        PanelRow::Info([] { return SolverManager::Handler()->Name(); }),
        PanelRow::Buttons({{"Legacy", [] { SolverManager::SetSolverHandler(New<SolverHandler>()); }},
                           {"As set below", [] { SolverManager::SetSolverHandler(New<ConfiguredSolverHandler>()); }},
                           {"Smart", [] { SolverManager::SetSolverHandler(New<SmartSolverHandler>()); }},
                           {"Smart, step by step", [] { SolverManager::SetSolverHandler(New<SmartSolverHandler>(true)); }}}),
    };
    std::ranges::copy(SolverConfigHelper::Rows(), std::back_inserter(rows));
    return rows;
});
