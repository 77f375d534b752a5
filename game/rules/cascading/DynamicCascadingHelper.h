#pragma once

#include "engine/core/Describe.h"
#include "game/rules/cascading/ICascadingCalculator.h"

namespace Custom
{

/// The level's one question about new pieces, and the calculator that answers it. It helps players who are about to lose, or who had bad
/// luck, and leaves the others to their skill.
class DynamicCascadingHelper
{
public:
    enum class CalculatorType : int { Default, WinStreak, Narrowness, Custom };

    static int GetCascadingRate(Ptr<IPlayGameController> controller);
    static void OnGameStart(IPlayGameController& controller) { Calculator().OnGameStart(controller); }
    static void OnMove(IPlayGameController& controller) { Calculator().OnMove(controller); }
    static void OnDestroyEntity(IPlayGameController& controller, Tile& tile, Entity& entity)
    {
        Calculator().OnDestroyEntity(controller, tile, entity);
    }
    static void OnGameEnd(bool isWin) { Calculator().OnGameEnd(isWin); }

    static std::string GetCalculatorName() { return Calculator().CalculatorName(); }
    static CalculatorType CurrentCalculatorType() { return currentCalculatorType; }

    /// For developers; without effect in the shipped game.
    static void SetCalculatorTypeOnDebug(CalculatorType type);

private:
    static ICascadingCalculator& Calculator();
    static inline CalculatorType currentCalculatorType = CalculatorType::Custom;
};
DESCRIBE_ENUM(DynamicCascadingHelper::CalculatorType, Default, WinStreak, Narrowness, Custom)

}
