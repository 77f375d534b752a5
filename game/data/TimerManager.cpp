/*
 * Words the time left in a countdown and caches the translated units, so that a text shown every
 * second is not looked up each time. Initialize registers a listener that empties the cache when
 * the language changes; without it the old words would stay.
 */
#include "game/data/TimerManager.h"

#include "foundation/localization/LocalizationHelper.h"

namespace Utility
{

[[clang::no_destroy]] static std::map<std::string, std::string, std::less<>> localizationCache;

void TimerManager::Initialize()
{
    struct InterfaceHandler final : Q7NModule::Localization::ILocalizationListener
    {
        void OnChangeLanguage(DeviceLanguage, DeviceLanguage) override { localizationCache.clear(); }
    };
    // Static, so that the listener outlives this call.
    static InterfaceHandler handler;
    LocalizationHelper::AddListener(handler);
}

std::string TimerManager::GetOrAddKey(std::string_view key)
{
    if (const auto found = localizationCache.find(key); found != localizationCache.end()) return found->second;
    return localizationCache.emplace(key, LocalizationHelper::GetString(key)).first->second;
}

std::string TimerManager::ToStringByCommonFormat(TimeSpan span, bool isShort)
{
    // Minutes are dropped from a day on: 1 day, 0 hours and 50 minutes reads "1d 0h".
    if (span.Days() >= 1) return fmt::format("{0}{1} {2}{3}", span.Days(), DayUnit(), span.Hours(), HourUnit());
    if (span.Hours() >= 1) return span.ToString(isShort ? "hh\\:mm" : "hh\\:mm\\:ss");
    return span.ToString("mm\\:ss");
}

std::string TimerManager::DayUnit() { return GetOrAddKey("dd"); }
std::string TimerManager::HourUnit() { return GetOrAddKey("hh"); }
std::string TimerManager::MinuteUnit() { return GetOrAddKey("mm"); }
std::string TimerManager::SecondUnit() { return GetOrAddKey("ss"); }

}
