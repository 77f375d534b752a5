#include "game/data/TimerManager.h"

#include "foundation/localization/LocalizationHelper.h"

namespace Utility
{

std::string TimerManager::ToStringByCommonFormat(Engine::TimeSpan span, bool isShort)
{
    if (span.Days() >= 1) return fmt::format("{0}{1} {2}{3}", span.Days(), DayUnit(), span.Hours(), HourUnit());
    if (span.Hours() >= 1) return span.ToString(isShort ? "hh\\:mm" : "hh\\:mm\\:ss");
    return span.ToString("mm\\:ss");
}

std::string TimerManager::DayUnit() { return Localized("dd"); }
std::string TimerManager::HourUnit() { return Localized("hh"); }
std::string TimerManager::MinuteUnit() { return Localized("mm"); }
std::string TimerManager::SecondUnit() { return Localized("ss"); }

}
