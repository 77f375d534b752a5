/*
 * Picks an index by adding up the weights until the running total exceeds a number drawn below
 * their sum.
 */
#include "foundation/utility/ProbabilityCalculator.h"

#include "foundation/logging/Debugger.h"

namespace Q7NModule::Utility
{

using Q7NPlatform::Diagnostics::Debugger;

int ProbabilityCalculator::Choose(std::span<const int> weights, const Draw& draw)
{
    Debugger::Assert(!weights.empty(), "아이템이 없습니다. 체크하고 수정해주세요.");
    if (weights.empty()) return -1;

    const int sum = int(std::accumulate(weights.begin(), weights.end(), 0u));
    Debugger::Assert(sum >= 1, "확률 합계가 0이어서 첫 번째 아이템을 반환합니다. 체크하고 수정해주세요!");
    if (sum < 1) return 0;

    const int drawn = draw(sum);
    int64_t total = 0;
    // With weights 10, 0, 30 and 25 drawn, the totals run 10, 10, 40 and give index 2; a zero
    // weight adds nothing and is passed over.
    for (size_t i = 0; i < weights.size(); ++i)
        if (total += weights[i]; drawn < total) return int(i);
    return -1;
}

}
