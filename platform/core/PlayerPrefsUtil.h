#pragma once

#include "engine/core/DateTime.h"
#include "engine/core/Describe.h"

namespace Q7NPlatform::Core
{

/// Dates as texts of a fixed pattern, whatever the device's culture. Nothing here throws.
struct SafeConvertUtil
{
    static std::string DateTimeToString(Engine::DateTime dateTime, std::string_view format);
    static Engine::DateTime StringToDateTime(std::string_view dateTimeStr, std::string_view format); // an error and the least date
    static std::optional<Engine::DateTime> TryStringToDateTime(std::string_view dateTimeStr, std::string_view format); // a warning
};

/// Dates, switches and records in the player's store.
class PlayerPrefsUtil
{
public:
    /// To the second and without a zone.
    static void SetDateTime(std::string_view key, Engine::DateTime dateTime);
    static Engine::DateTime GetDateTime(std::string_view key); // it is an error when there is none
    static Engine::DateTime GetDateTime(std::string_view key, Engine::DateTime defaultValue);

    static void SetBool(std::string_view key, bool value);
    static bool GetBool(std::string_view key, bool defaultValue = false);

    /// A described record, as JSON.
    template <class T> static void SetObject(std::string_view key, const T& obj) { SetJson(key, Engine::ToJson(obj)); }

    /// The default is for a key that is not there. An empty text gives nothing; so does one that does not fit, which is logged.
    template <class T> static std::optional<T> GetObject(std::string_view key, std::optional<T> defaultValue = std::nullopt)
    {
        return Engine::Guard([&]() -> std::optional<T>
        {
            const std::optional<Engine::Json> json = GetJson(key);
            if (!json) return defaultValue;
            if (json->is_null()) return std::nullopt;
            T object{};
            Engine::FromJson(object, *json);
            return object;
        });
    }

private:
    static void SetJson(std::string_view key, const Engine::Json& json);
    static std::optional<Engine::Json> GetJson(std::string_view key);
};

}
