#pragma once

#include "engine/core/Describe.h"
#include "engine/store/Folders.h"
#include "game/rules/cascading/ICascadingCalculator.h"

namespace Custom
{

/// The level's one question about new pieces, and the calculator that answers it. It helps players who are about to lose, or who had bad
/// luck, and leaves the others to their skill.
class DynamicCascadingHelper
{
public:
    NAMED_MEMBER_ENUM(CalculatorType, Default, WinStreak, Narrowness, Custom)

    /// The folder of the calculators' tables, for tools that write them. A level finds them by their names.
    static std::filesystem::path DataPath() { return Folders::Assets(); }

    static int GetCascadingRate(Ptr<IPlayGameController> controller);
    static void OnGameStart(IPlayGameController& controller)
    {
        Guard([&] { Calculator().OnGameStart(controller); });
    }
    static void OnMove(IPlayGameController& controller)
    {
        Guard([&] { Calculator().OnMove(controller); });
    }
    static void OnDestroyEntity(IPlayGameController& controller, Tile& tile, Entity& entity)
    {
        Guard([&] { Calculator().OnDestroyEntity(controller, tile, entity); });
    }
    static void OnGameEnd(bool isWin)
    {
        Guard([&] { Calculator().OnGameEnd(isWin); });
    }

    static std::string GetCalculatorName() { return Calculator().CalculatorName(); }
    static CalculatorType CurrentCalculatorType() { return currentCalculatorType; }

    /// For testers; without effect for anybody else.
    static void SetCalculatorTypeOnDebug(CalculatorType type);

private:
    static ICascadingCalculator& Calculator();
    static inline CalculatorType currentCalculatorType = CalculatorType::Custom;
};

}
