/*
 * Reads the rate from the configuration that was current when the level started, by the difficulty
 * of the attempt and the moves left.
 */
#include "game/rules/cascading/GildrakeCascadingCalculator.h"

#include "match3/model/Configuration.h"
#include "match3/model/IPlayGameController.h"

namespace Custom
{

void GildrakeCascadingCalculator::OnGameStart(IPlayGameController& controller)
{
    currentConfiguration = ConfigurationUtility::GetCurrentConfiguration();
}

int GildrakeCascadingCalculator::CalculateCascadingRate(IPlayGameController& controller)
{
    if (!currentConfiguration) return DefaultCascadingRate;
    const CascadingConfiguration* ofDifficulty = currentConfiguration->GetCascadingConfig(controller.CurrentDynamicDifficulty());
    if (!ofDifficulty) return Failed;
    // The first option that fits wins, so their order matters: with limits 5 and 10 in this order,
    // 7 moves left take the second.
    for (const CascadingConfiguration::Option& option : ofDifficulty->options)
        if (option.remainMove >= controller.AllowedMove()) return option.rate;
    return std::numeric_limits<int>::min();
}

}
