#pragma once

#include "match3/matching/ProbabilityCounter.h"
#include "match3/model/ColorIndex.h"
#include "match3/model/Declarations.h"

namespace Gildrake
{

/// Draws colours as often as the level wants each.
struct ColorCalculator
{
    using ExcludedColors = std::span<const ColorIndex>;

    /// Another colour than those excluded, unless there is no other; NONE when the level has no colours.
    static ColorIndex CalculateRandomColor(IPlayGameController& controller, ExcludedColors excludeColors = {});

    /// The weight of each colour in this level now.
    static const std::vector<int>& Probabilities(const IPlayGameController& controller);

    /// The level's weights, each as the modifier changes it: it takes the weight and the colour. Colours that the level does not
    /// have are left out.
    template <class Modifier>
    static void CalculateProbabilityCounter(const std::vector<int>& probabilities, Modifier&& probabilityModifier,
                                            ProbabilityCounter<ColorIndex>& result)
    {
        result.Clear();
        for (int i = 0; i < int(probabilities.size()); ++i)
            if (probabilities[size_t(i)] != 0) result.Add(probabilityModifier(probabilities[size_t(i)], ColorIndex(i)), ColorIndex(i));
    }
    static void CalculateProbabilityCounter(const std::vector<int>& probabilities, ProbabilityCounter<ColorIndex>& result)
    {
        CalculateProbabilityCounter(probabilities, [](int probability, ColorIndex) { return probability; }, result);
    }
};

}
