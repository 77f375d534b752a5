#pragma once

#include "match3/solver/ISolver.h"
#include "ui_framework/makers/PanelRows.h"

namespace Custom
{

enum class ScoreStrategy { HintBased, Simulation };
enum class MoveStrategy { WhenReady, WhenAnyTime };
enum class PickStrategy { PickBest, PickWithTable };

/// How a solver plays that is asked to follow them: settings of the module configuration, which last until the program ends.
struct SolverConfigHelper
{
    using Number = Q7NModule::Fennix::PanelValue<int>;
    using Share = Q7NModule::Fennix::PanelValue<float>;
    using Switch = Q7NModule::Fennix::PanelValue<bool>;

    static const Number Seed; // for runs that are to be repeated; none is yet
    static const Number SimulationDimension; // how many moves it looks ahead, with the first
    static const Switch WithView; // on the screen
    static const Number ScoreStrategy, MoveStrategy, PickStrategy; // values of the enumerations
    static const Share PickAIMean, PickAIDeviation; // of PickWithTable: MoveAndPickStrategies.h

    /// Null, and said why, when a setting names no strategy.
    static Gildrake::Ref<Gildrake::ISolver> GetSolver();

    static std::vector<Q7NModule::Fennix::PanelRow> Rows(); // in the makers' panel
};

}
