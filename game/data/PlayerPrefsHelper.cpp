/*
 * Does the work on the store that takes more than one call: parsing dates and JSON, clearing, and
 * the rules of day and week. A daily count rests on two keys, the number and the date of its day,
 * which SetCountToday writes together.
 */
#include "game/data/PlayerPrefsHelper.h"

#include "foundation/logging/Q7NLogger.h"
#include "foundation/utility/PlayerPrefs.h"
#include "game/data/TimeHelper.h"
#include "game/data/UserLevelData.h"

using Q7NPlatform::Diagnostics::Assertion, Q7NPlatform::Diagnostics::Q7NLogger;

DateTime PlayerPrefsHelper::GetDateTime(Key key, DateTime defaultValue)
{
    return DateTime::ParseExact(GetString(key), SavedDateFormat).value_or(defaultValue);
}

PlayerPrefsHelper::Reading PlayerPrefsHelper::Read(Key key, const ValueType& type, void* value)
{
    std::optional<Json> json;
    try
    {
        // If ParseJson throws, json is still empty; if fromJson throws, it is already filled. The
        // handler tells the two failures apart by that.
        type.fromJson(value, json.emplace(ParseJson(GetString(key))));
        return Reading::Sound;
    }
    catch (const std::exception& error)
    {
        const std::string message = fmt::format("{}: {}", key, error.what());
        if (json) Assertion::Check(false, message);
        else Q7NLogger::LogWarning(message);
        return json ? Reading::OtherShape : Reading::NoJson;
    }
}

void PlayerPrefsHelper::Write(Key key, const Json& json)
{
    // With the key gone, a later Get answers its caller's default instead of parsing a stored
    // null.
    if (json.is_null()) DeleteKey(key);
    else SetString(key, WriteJson(json));
}

void PlayerPrefsHelper::DeleteAll()
{
    Store::Main().DeleteAll();
    ClearCache();
}

void PlayerPrefsHelper::ClearCache()
{
    Q7NModule::Utility::PlayerPrefsCacher::Clear();
    Custom::LevelInfoWrapper::ClearPool();
}

DateTime PlayerPrefsHelper::Now() { return ServerTimeManager::GetLocalTime(true); }

bool PlayerPrefsHelper::GetDidThisWeek(Key key) { return TimeHelper::AreDatesAreInTheSameWeek(GetDateTime(key), Today()); }

bool PlayerPrefsHelper::GetDidWithinTime(Key key, TimeSpan timeElapsed)
{
    // The end is not included: for 10:00 and one hour, 10:59 is within and 11:00 is not. A stored
    // time in the future counts as within.
    return Guard([&] { return GetDateTime(key) + timeElapsed > Now(); });
}

int PlayerPrefsHelper::GetCountToday(Key key, int defaultValue)
{
    // Reading can write: an older date, or none, stores the default and today's date first.
    // AddCountToday relies on this to start the new day before it adds.
    if (GetDateTime(GetLastCheckTimeKey(key)) < Today()) SetCountToday(key, defaultValue);
    return GetInt(key, defaultValue);
}

void PlayerPrefsHelper::SetCountToday(Key key, int value)
{
    SetDidToday(GetLastCheckTimeKey(key));
    SetInt(key, value);
}
