#pragma once

#include "engine/core/Random.h"

namespace Q7NModule::Utility
{

class IProbabilityItem
{
public:
    virtual ~IProbabilityItem() = default;
    virtual int Probability() const = 0;
};

/// Chooses one of several by their weights. Without any it answers nothing, without a positive sum the first; both are reported.
struct ProbabilityCalculator
{
    /// Draws a number from 0 to below its argument.
    using Draw = std::function<int(int end)>;
    static int DrawByChance(int end) { return Engine::Random::Range(0, end); }

    template <class T> static T Calculate(const std::vector<std::pair<int, T>>& candidates, const Draw& draw = DrawByChance)
    {
        std::vector<int> weights;
        for (const auto& candidate : candidates) weights.push_back(candidate.first);
        const int index = Choose(weights, draw);
        return index < 0 ? T() : candidates[size_t(index)].second;
    }
    template <std::derived_from<IProbabilityItem> T>
    static Engine::Ptr<T> Calculate(const std::vector<Engine::Ref<T>>& candidates, const Draw& draw = DrawByChance)
    {
        std::vector<std::pair<int, Engine::Ref<T>>> weighted;
        for (const auto& candidate : candidates) weighted.emplace_back(candidate->Probability(), candidate);
        return Calculate(weighted, draw);
    }

private:
    static int Choose(std::span<const int> weights, const Draw& draw);
};

}
