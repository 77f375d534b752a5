/*
 * Converts dates, switches and JSON records to the texts and integers that the store can hold, and
 * back. SafeConvertUtil does the date conversion inside Guard, so bad text ends in a log entry and
 * a fallback value. PlayerPrefsUtil checks the key, picks the stored form and decides what a
 * missing key means. The JSON pair serves the SetObject and GetObject templates of the header.
 */
#include "platform/core/PlayerPrefsUtil.h"

#include "engine/store/Store.h"
#include "foundation/logging/Q7NLogger.h"

namespace Q7NPlatform::Core
{

using namespace Engine;
using Diagnostics::Assertion;
using Diagnostics::Q7NLogger;

// Writing and reading share this pattern; a change would make dates already stored unreadable.
// Fractions of a second are lost, and no zone is kept, so reader and writer must agree on one.
static constexpr std::string_view storedDatePattern = "yyyy-MM-dd HH:mm:ss";

static void CheckDateKey(std::string_view key)
{
    Assertion::Check(!key.empty(), "PlayerPrefsUtil.GedDateTime key instance is null or empty");
}

std::string SafeConvertUtil::DateTimeToString(DateTime dateTime, std::string_view format)
{
    return Guard([&] { return dateTime.ToString(format); });
}

DateTime SafeConvertUtil::StringToDateTime(std::string_view dateTimeStr, std::string_view format)
{
    return Guard([&]
    {
        if (const auto parsed = DateTime::ParseExact(dateTimeStr, format)) return *parsed;
        // Thrown for Guard to catch: this is how a misfit text gets reported before the caller
        // receives the least date.
        throw std::invalid_argument(fmt::format("\"{}\" is no date of the form {}", dateTimeStr, format));
    });
}

std::optional<DateTime> SafeConvertUtil::TryStringToDateTime(std::string_view dateTimeStr, std::string_view format)
{
    const auto parsed = Guard([&] { return DateTime::ParseExact(dateTimeStr, format); });
    if (!parsed) Q7NLogger::LogWarning(fmt::format("SafeConvertUtil.TryStringToDateTime parse Error : {}", dateTimeStr));
    return parsed;
}

void PlayerPrefsUtil::SetDateTime(std::string_view key, DateTime dateTime)
{
    CheckDateKey(key);
    Engine::Store::Main().SetString(key, SafeConvertUtil::DateTimeToString(dateTime, storedDatePattern));
}

DateTime PlayerPrefsUtil::GetDateTime(std::string_view key)
{
    CheckDateKey(key);
    return SafeConvertUtil::StringToDateTime(Engine::Store::Main().GetString(key), storedDatePattern);
}

DateTime PlayerPrefsUtil::GetDateTime(std::string_view key, DateTime defaultValue)
{
    CheckDateKey(key);
    // A missing key gives the default silently, an unreadable text gives it with a warning. The
    // default is not written to the store in either case.
    if (!Engine::Store::Main().HasKey(key)) return defaultValue;
    return SafeConvertUtil::TryStringToDateTime(Engine::Store::Main().GetString(key), storedDatePattern).value_or(defaultValue);
}

void PlayerPrefsUtil::SetBool(std::string_view key, bool value)
{
    Assertion::Check(!key.empty(), "PlayerPrefsUtil.SetBool key instance is null or empty");
    Engine::Store::Main().SetInt(key, value);
}

bool PlayerPrefsUtil::GetBool(std::string_view key, bool defaultValue)
{
    Assertion::Check(!key.empty(), "PlayerPrefsUtil.GetBool key instance is null or empty");
    // Any number but 0 reads as true; SetBool writes 1 or 0.
    return Engine::Store::Main().HasKey(key) ? Engine::Store::Main().GetInt(key) != 0 : defaultValue;
}

void PlayerPrefsUtil::SetJson(std::string_view key, const Engine::Json& json)
{
    Assertion::Check(!key.empty(), "PlayerPrefsUtil.SetObject key instance is null or empty");
    // A null must not be stored, because GetObject takes a null to mean no record and would not
    // return its default.
    Assertion::Check(!json.is_null(), "PlayerPrefsUtil.SetObject obj instance is null");
    Engine::Store::Main().SetString(key, WriteJson(json));
}

std::optional<Engine::Json> PlayerPrefsUtil::GetJson(std::string_view key)
{
    if (!Engine::Store::Main().HasKey(key)) return std::nullopt;
    const std::string text = Engine::Store::Main().GetString(key);
    // Keeps three cases apart for GetObject: no key gives nothing, and so the default; an empty
    // text gives a JSON null, and so no record; other text is parsed, and a parse failure is
    // caught by the Guard there.
    return text.empty() ? Engine::Json() : ParseJson(text);
}

}
