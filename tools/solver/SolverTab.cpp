/*
 * Adds a "Solver" tab to the panel and a group of cheats that choose the solver, both through
 * static list entries made at program start. The rows edit settings held in memory; pressing Solve
 * stores them, builds a SolverSetting and hands it to SolverManager, whose IsActive then decides
 * which rows can be used. The sheet name is put together from date, job, label and operator, and
 * is composed anew whenever one of these is edited.
 */
#include "engine/core/DateTime.h"
#include "engine/core/TellFailure.h"
#include "engine/core/Words.h"
#include "game/lobby/CheatElements.h"
#include "game/lobby/Lobby.h"
#include "game/ui/MessageBoxAnim.h"
#include "tools/solver/SolverConfig.h"
#include "tools/solver/SolverManager.h"
#include "ui_framework/makers/FennixManager.h"
#include "ui_framework/makers/GameSpeed.h"

using namespace Custom;
using Q7NModule::Fennix::FennixManager, Q7NModule::Fennix::PanelTab, Q7NModule::Fennix::SliderRange;

// ---- what the tab remembers

namespace
{

/// As the last run was started with it, until somebody changes it.
template <class T> class TabSetting
{
public:
    explicit TabSetting(const char* key, T atFirst = {}) : kept(PanelValue<T>::Stored(key, atFirst)) {}

    // The optional tells "not touched" from a choice of false or empty text, so clearing a field
    // does not bring the stored value back.
    T Get() const { return chosen ? *chosen : kept.get(); }
    void Set(const T& value) { chosen = value; }
    // Writes whatever is in force, so a setting nobody touched gets its own value again.
    void Keep() const { kept.set(Get()); }
    // Both functions hold this object's address, so it has to outlive the rows; the settings below
    // are static and do.
    PanelValue<T> Shown()
    {
        return {[this] { return Get(); }, [this](const T& value) { Set(value); }};
    }

private:
    const PanelValue<T> kept;
    std::optional<T> chosen;
};

}

static TabSetting<std::string> label("SolverLabel"), operatorName("SolverOperator"), levels("SolverLevels"), plays("SolverPlays", "1");
static TabSetting<float> randomCount("SolverRandomCount", 10), moveMultiplier("SolverMoveMultiplier", 1);
static TabSetting<bool> isRandom("SolverIsRandom"), advances("SolverAdvances");
// Has no unsaved state like the settings above: a number typed as the job is stored at once.
static const auto jobNumber = PanelValue<int>::Stored("SolverJobNumber", 1);

// ---- the name of the sheet: runs that are started without leaving the tab share one

static std::string date, job, sheetName;

// Job 4, label "easy" and operator "qa" give the date followed by "#4&easy@qa".
static void ComposeSheetName() { sheetName = fmt::format("{}#{}&{}@{}", date, job, label.Get(), operatorName.Get()); }

static PanelValue<std::string> InSheetName(PanelValue<std::string> part)
{
    // The new part has to be set first, because composing reads it back. The setter is copied into
    // the function, as the parameter is gone by the time somebody types.
    return {part.get, [set = part.set](const std::string& text)
    {
        set(text);
        ComposeSheetName();
    }};
}

static void SetJob(const std::string& text)
{
    job = text;
    // Any text may name the job in the sheet name, but only a number moves the stored count:
    // "rerun" is shown and leaves the count as it was.
    if (int number = 0; FromText(number, Trim(text))) jobNumber.set(number);
}

static void BeginSheetName()
{
    static bool isNew = true;
    // Only the first time in a program run, so a date edited by hand survives when the rows are
    // built again. The job, by contrast, is taken afresh from the stored number each time.
    if (std::exchange(isNew, false)) date = DateTime::Now().ToString("yyyyMMdd");
    job = std::to_string(jobNumber.get());
    ComposeSheetName();
}

// ---- the tab

static void Solve()
{
    // Three loops, because settings of different value types cannot share one list. They are
    // stored before the start, so they are kept even if it fails.
    for (const auto* setting : {&label, &operatorName, &levels, &plays}) setting->Keep();
    for (const auto* setting : {&randomCount, &moveMultiplier}) setting->Keep();
    for (const auto* setting : {&isRandom, &advances}) setting->Keep();
    // Stands when the text holds no number; Play raises anything below 1 to 1.
    int playCount = 1;
    FromText(playCount, Trim(plays.Get()));
    const SolverSetting setting{.sheetName = sheetName,
                                .levels = levels.Get(),
                                .randomMode = isRandom.Get(),
                                .randomModeCount = int(randomCount.Get()),
                                .advanceAfterWinning = advances.Get(),
                                .playCount = playCount,
                                .allowedMoveMultiplier = moveMultiplier.Get()};
    // Mistakes in the level text arrive as exceptions, and their words are shown to whoever
    // pressed the button.
    TellFailure([&] { SolverManager::StartSolver(setting); },
                [](const std::exception& failure) { MessageBoxAnim::ShowText(failure.what(), 3000, 1); });
    // Leaves job and the sheet name alone. With job 7, two presses store 9 while both runs go to
    // the sheet with #7; 9 appears once the rows are built again.
    jobNumber.set(jobNumber.get() + 1);
}

static std::vector<PanelRow> SolverRows()
{
    BeginSheetName();
    // Fills the field only in memory; it is stored with the next Solve.
    if (levels.Get().empty()) levels.Set(fmt::format("1-{}", SolverManager::GetLastLevelIndex()));
    // Used by the rows that shape a run. The speed row goes without it, so the game can be sped up
    // or slowed while the solver plays.
    const auto isIdle = [] { return !SolverManager::IsActive(); };
    const PanelValue<std::string> shownJob{[] { return job; }, SetJob};
    const PanelValue<float> speed{GameSpeed::Get, GameSpeed::Set};
    return {
        PanelRow::Info([] { return fmt::format("Sheet: {}", sheetName); }),
        PanelRow::Text("Date", InSheetName(PanelValue<std::string>::Of(date))).While(isIdle),
        PanelRow::Text("Job", InSheetName(shownJob)).While(isIdle),
        PanelRow::Text("Label", InSheetName(label.Shown())).While(isIdle),
        PanelRow::Text("Who runs it", InSheetName(operatorName.Shown())).While(isIdle),
        PanelRow::Text("Levels", levels.Shown()).While(isIdle),
        PanelRow::Switch("Only some of them", isRandom.Shown()).While(isIdle),
        PanelRow::Slider("How many", {1, 300, 1, "x{:.0f}"}, randomCount.Shown()).While(isIdle),
        PanelRow::Switch("On after a win", advances.Shown()).While(isIdle),
        PanelRow::Text("Plays of each level", plays.Shown()).While(isIdle),
        PanelRow::Slider("Moves", {1, 10, 1, "x{:.0f}"}, moveMultiplier.Shown()).While(isIdle),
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
static const ListEntry isTheOrdinaryOne(Lobby::AfterSetup, Lobby::Setup::Views,
                                        [] { SolverManager::SetSolverHandler(New<SolverHandler>()); });

static const ListEntry solverCheats(CheatElements::All, CheatGroup::Solver, []
{
    // These buttons replace the handler for later runs; a run in progress keeps the one it began
    // with.
    std::vector rows{
        PanelRow::Info([] { return SolverManager::Handler() ? SolverManager::Handler()->Name() : "None"; }),
        PanelRow::Buttons({{"Legacy", [] { SolverManager::SetSolverHandler(New<SolverHandler>()); }},
                           {"As set below", [] { SolverManager::SetSolverHandler(New<ConfiguredSolverHandler>()); }},
                           {"Smart", [] { SolverManager::SetSolverHandler(New<SmartSolverHandler>()); }},
                           {"Smart, step by step", [] { SolverManager::SetSolverHandler(New<SmartSolverHandler>(true)); }}}),
    };
    // Appended last, so the settings stand beneath the button "As set below" that refers to them.
    std::ranges::copy(SolverConfigHelper::Rows(), std::back_inserter(rows));
    return rows;
});
