/*
 * Draws a random colour by the weights in the level's global setting for normal pieces.
 */
#include "match3/matching/ColorCalculator.h"

#include "match3/model/IPlayGameController.h"
#include "match3/model/NormalPieceGlobalSetting.h"

using namespace Engine;

namespace Gildrake
{

const std::vector<int>& ColorCalculator::Probabilities(const IPlayGameController& controller)
{
    return Ptr<NormalPieceGlobalSetting>(controller.GetGlobalSetting<NormalPieceGlobalSetting>(GlobalSettingIndex::NORMAL_PIECE))
        ->Probabilities();
}

ColorIndex ColorCalculator::CalculateRandomColor(IPlayGameController& controller, ExcludedColors excludeColors)
{
    const std::vector<int>& probabilities = Probabilities(controller);
    ProbabilityCounter<ColorIndex> counter(controller.Random());
    // Excluded colours get weight 0. With weights 3, 0, 2 and colour 0 excluded, only colour 2 can
    // be drawn; with 0 and 2 excluded nothing is left, and the next line goes back to the full
    // weights.
    CalculateProbabilityCounter(probabilities, [&](int probability, ColorIndex color)
    { return std::ranges::find(excludeColors, color) == excludeColors.end() ? probability : 0; }, counter);
    if (!counter.IsValid()) CalculateProbabilityCounter(probabilities, counter);
    return counter.IsValid() ? counter.Get() : ColorIndex::NONE;
}

}
