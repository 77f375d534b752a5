#pragma once

#include "game/rules/cascading/ICascadingCalculator.h"

namespace Gildrake
{
class Configuration;
}

namespace Custom
{

/// As the framework's configuration has it for the difficulty of this attempt.
class GildrakeCascadingCalculator : public ICascadingCalculator
{
public:
    int CalculateCascadingRate(IPlayGameController& controller) override;
    void OnGameStart(IPlayGameController& controller) override;
    std::string CalculatorName() const override { return "GildrakeCascadingCalculator"; }

private:
    Ref<const Configuration> currentConfiguration;
};

}
