#pragma once

#include "engine/core/DateTime.h"
#include "engine/core/Describe.h"
#include "engine/store/Store.h"
#include "game/Prelude.h"

/// The game's values in the player's store, by type, and the rules of "once a day" and "once a week". The store answers from memory,
/// so nothing is kept here: what a cloud save has written is read at once, and a default never passes for a stored value.
struct PlayerPrefsHelper
{
    using Key = std::string_view;
    static constexpr std::string_view SavedDateFormat = "yyyy/MM/dd HH:mm:ss";

    static int GetInt(Key key, int defaultValue = 0) { return Store::Main().GetInt(key, defaultValue); }
    static float GetFloat(Key key, float defaultValue = 0) { return Store::Main().GetFloat(key, defaultValue); }
    static std::string GetString(Key key, std::string_view defaultValue = "") { return Store::Main().GetString(key, defaultValue); }
    static bool GetBool(Key key, bool defaultValue = false) { return GetInt(key, defaultValue) == 1; }
    static DateTime GetDateTime(Key key, DateTime defaultValue = {}); // the default also for a text of another form
    static void SetInt(Key key, int value) { Store::Main().SetInt(key, value); }
    static void SetFloat(Key key, float value) { Store::Main().SetFloat(key, value); }
    static void SetString(Key key, std::string_view value) { Store::Main().SetString(key, value); }
    static void SetBool(Key key, bool value) { SetInt(key, value); }
    static void SetDateTime(Key key, DateTime value) { SetString(key, value.ToString(SavedDateFormat)); }

    /// Anything that has a JSON form. JSON of another shape gives the default, a text that is no JSON an empty T; both are logged.
    template <class T> static T Get(Key key, T defaultValue = {})
    {
        if (!HasKey(key)) return defaultValue;
        T value{};
        const Reading reading = Read(key, TypeOf<T>(), &value);
        return reading == Reading::Sound ? value : reading == Reading::OtherShape ? defaultValue : T{};
    }
    /// An empty optional deletes the key.
    template <class T> static void Set(Key key, const T& value) { Write(key, ToJson(value)); }

    static bool HasKey(Key key) { return Store::Main().HasKey(key); }
    static void DeleteKey(Key key) { Store::Main().DeleteKey(key); }
    static void DeleteAll();
    /// After the store's content was replaced: those who keep what they had read of it forget that.
    static void ClearCache();

    /// The game's clock: local time that the player cannot set. A day begins at midnight, a week on Monday.
    static DateTime Now();
    static DateTime Today() { return Now().Date(); }
    static TimeSpan UntilMidnight() { return Today().AddDays(1) - Now(); }

    static bool GetDidToday(Key key) { return GetDateTime(key).Date() == Today(); }
    static bool GetDidThisWeek(Key key);
    static bool GetDidWithinTime(Key key, TimeSpan timeElapsed);
    static void SetDidToday(Key key, bool value = true) { SetDateTime(key, value ? Today() : DateTime()); }
    static void SetDidNow(Key key, bool value = true) { SetDateTime(key, value ? Now() : DateTime()); }

    /// A count that begins anew, at the default, when it is first read on a later day.
    static int GetCountToday(Key key, int defaultValue = 0);
    static void AddCountToday(Key key, int howMany = 1) { SetInt(key, int(unsigned(GetCountToday(key)) + unsigned(howMany))); }
    static void SetCountToday(Key key, int value);
    static std::string GetLastCheckTimeKey(Key key) { return std::string(key) + "_LAST_DATE_CHECK_KEY"; }

private:
    enum class Reading { Sound, OtherShape, NoJson };
    static Reading Read(Key key, const ValueType& type, void* value);
    static void Write(Key key, const Json& json);
};
