#pragma once

#include "game/Prelude.h"
#include "match3/solver/ISolver.h"

namespace Custom
{

/// Stops a solver before each move, with its choices written on the board: the score of the best one from each tile and its direction
/// (right, left, top, bottom, or S for a touch). The one that it will take is red.
class SolverBreakPoint final : public IBreakPoint
{
public:
    ~SolverBreakPoint() override { Clear(); }

    void OnPaused(const SolverStatus& currentStatus) override;
    void Resume() override;

    static std::string LabelOf(const SolverChoice& choice); // "70\nL"

private:
    void Clear();
    std::vector<Weak<Node>> labels;
};

}
