/*
 * Keeps the solver's settings in the module configuration and builds a solver from them. Each
 * setting is a pair of functions that read and write one key, so the makers' panel and GetSolver
 * work on the same values without a copy between them. GetSolver turns three of the numbers into
 * strategies and puts these together into a BasicSolver. Rows offers the settings as switches,
 * choices and sliders, some of them tied to the value of another.
 */
#include "tools/solver/SolverConfig.h"

#include "foundation/config/Configuration.h"
#include "game/Prelude.h"
#include "match3/solver/BasicSolver.h"
#include "match3/solver/MoveAndPickStrategies.h"
#include "match3/solver/ScoreStrategies.h"
#include "match3/solver/SolverExecutor.h"

namespace Custom
{

using Q7NModule::ConfigurationSystem::Configuration;
using Q7NModule::Fennix::PanelRow, Q7NModule::Fennix::PanelValue;

// The type follows from the default, which is why the shares below are written 1.f and 0.f. "Seed"
// becomes the key "SolverConfig_Seed". Both functions hold their own copy of the key and touch the
// configuration only when called, so nothing is read while the statics are set up.
template <class T> static PanelValue<T> Setting(const char* name, T defaultValue)
{
    const std::string key = std::string("SolverConfig_") + name;
    return {[=] { return Configuration::Get<T>(key, defaultValue); }, [=](const T& value) { Configuration::Set<T>(key, value); }};
}

using Config = SolverConfigHelper;
const Config::Number Config::Seed = Setting("Seed", 0);
const Config::Number Config::SimulationDimension = Setting("SimulationDimension", 1);
const Config::Switch Config::WithView = Setting("WithView", true);
const Config::Number Config::ScoreStrategy = Setting("ScoreStrategy", 0);
const Config::Number Config::MoveStrategy = Setting("MoveStrategy", 0);
const Config::Number Config::PickStrategy = Setting("PickStrategy", 0);
const Config::Share Config::PickAIMean = Setting("PickAIMean", 1.f);
const Config::Share Config::PickAIDeviation = Setting("PickAIDeviation", 0.f);

// ---- the strategies

[[noreturn]] static void ComplainOf(const char* setting, int value)
{
    // Being noreturn, it lets the three functions below end without a return after their switch.
    throw std::out_of_range(fmt::format("{} cannot be {}", setting, value));
}

static Ref<IScoreStrategy> MakeScoreStrategy(int value)
{
    // The setting is a plain number, and the cast lets through one that the enumeration does not
    // have. No case takes it then, and it ends in the complaint: 2 gives "ScoreStrategy cannot be
    // 2".
    switch (Custom::ScoreStrategy(value))
    {
    case ScoreStrategy::HintBased: return New<GetScoreByHintStrategy>();
    // The number of moves is read when the solver is made; a later change counts for the next
    // solver and not for this one.
    case ScoreStrategy::Simulation: return New<GetScoreBySimulationStrategy>(Config::SimulationDimension.get());
    }
    ComplainOf("ScoreStrategy", value);
}

static Ref<IMoveStrategy> MakeMoveStrategy(int value)
{
    switch (Custom::MoveStrategy(value))
    {
    case MoveStrategy::WhenReady: return New<MoveReadyStateStrategy>();
    case MoveStrategy::WhenAnyTime: return New<MoveAnyTimeStrategy>();
    }
    ComplainOf("MoveStrategy", value);
}

static Ref<IPickStrategy> MakePickStrategy(int value)
{
    switch (Custom::PickStrategy(value))
    {
    case PickStrategy::PickBest: return New<PickOnlyBestStrategy>();
    // Mean and deviation are likewise taken at this moment.
    case PickStrategy::PickWithTable: return New<PickStandardTableStrategy>(Config::PickAIMean.get(), Config::PickAIDeviation.get());
    }
    ComplainOf("PickStrategy", value);
}

Ref<ISolver> SolverConfigHelper::GetSolver()
{
    // A number without a strategy throws from one of the Make functions. They are called inside
    // Guard, so that this ends in null and not in an exception for the caller.
    return Guard([]() -> Ref<ISolver>
    {
        return New<BasicSolver>(MakeScoreStrategy(ScoreStrategy.get()), MakeMoveStrategy(MoveStrategy.get()),
                                MakePickStrategy(PickStrategy.get()));
    });
}

// ---- in the makers' panel

std::vector<PanelRow> SolverConfigHelper::Rows()
{
    // 1 is Simulation among the score strategies and PickWithTable among the pick strategies. The
    // reference may be kept in the row because the settings are statics that outlive it.
    const auto isOne = [](const Number& setting) { return [&setting] { return setting.get() == 1; }; };
    // With a single move there is nothing beyond the first to look at, so the two rows that use
    // this also want a dimension above 1.
    const auto looksAhead = [] { return ScoreStrategy.get() == 1 && SimulationDimension.get() > 1; };
    // The slider deals in floats while the setting is a whole number; the cast cuts off the
    // fraction, so 2.9 is stored as 2.
    const PanelValue<float> dimension{[] { return float(SimulationDimension.get()); },
                                      [](float value) { SimulationDimension.set(int(value)); }};
    return {
        PanelRow::Switch("On the screen", WithView),
        PanelRow::Choice("Moves are ranked", {"as hints", "by simulation"}, ScoreStrategy),
        PanelRow::Slider("Moves ahead", {1, 4, 0, "{:.0f}"}, dimension).ShownWhile(isOne(ScoreStrategy)),
        PanelRow::Slider("Seconds to look ahead", {0.5f, 30, 0.5f, "{:.1f}"}, PanelValue<float>::Of(SolverUtility::MoveLimitSeconds))
            .While(looksAhead),
        PanelRow::Slider("What the next move counts", {0, 1}, PanelValue<float>::Of(SolverUtility::SimulationMultiple)).While(looksAhead),
        PanelRow::Choice("It moves", {"on its turn", "at any time"}, MoveStrategy),
        PanelRow::Choice("It takes", {"the best", "one by chance"}, PickStrategy),
        PanelRow::Slider("How good", {0, 1, 0, "{}"}, PickAIMean).ShownWhile(isOne(PickStrategy)),
        PanelRow::Slider("How steady", {0, 1, 0, "{}"}, PickAIDeviation).ShownWhile(isOne(PickStrategy)),
        PanelRow::Switch("Tells the log why", PanelValue<bool>::Of(SolverUtility::EnableLog)),
    };
}

}
