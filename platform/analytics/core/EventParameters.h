#pragma once

#include "engine/core/Describe.h"
#include "engine/core/Json.h"
#include "engine/core/OrderedMap.h"

namespace Q7NPlatform::AnalyticsBase
{

class IAnalyticsSender;
using StringMap = Engine::OrderedMap<std::string, std::string>;

/// One value of an event: a text, a number, a truth value, or none.
struct EventValue
{
    EventValue() = default;
    EventValue(const char* text) : json(text) {}
    EventValue(std::string_view text) : json(text) {}
    EventValue(const std::string& text) : json(text) {}
    EventValue(float number) : json(Engine::ShortDouble(number)) {}
    EventValue(double number) : json(number) {}
    template <std::integral T> EventValue(T number) : json(number) {}
    template <class T> EventValue(const std::optional<T>& value) : json(value ? EventValue(*value).json : Engine::Json()) {}
    template <std::same_as<Engine::Json> T> EventValue(T value) : json(std::move(value)) {}

    /// "1.5", "2", "True"; empty for none.
    std::string ToString() const;

    Engine::Json json;
};
using EventValues = std::vector<EventValue>;

/// What an event carries: values with names, values by position, or both. What it refuses is logged.
class EventParameters
{
public:
    EventParameters() = default;

    Engine::JsonObject dict;
    EventValues array;

    static EventParameters CreateFromStringDict(const StringMap& paramDict);
    /// As texts, under "v1", "v2"…
    static EventParameters CreateDictFromValues(const EventValues& values);
    /// Reads what ToJson wrote, or the record form.
    static std::optional<EventParameters> FromJson(std::string_view json);

    /// A key that is there keeps its value; AddDict stops at it.
    EventParameters& Add(std::string_view key, const EventValue& value);
    EventParameters& AddDict(const Engine::JsonObject& paramDict);
    EventParameters& AddDict(const StringMap& paramDict) { return AddDict(CreateFromStringDict(paramDict).dict); }
    EventParameters& Remove(std::string_view key);
    EventParameters& SetValues(EventValues values);
    void AddUserProperties(const StringMap& userPropertyDict);
    void SafeDictToAlphaNumericOrUnderscore();

    /// A copy in which the positional values have the names that the sender gives them. Nothing when one of those is taken.
    std::optional<EventParameters> Build(const IAnalyticsSender& sender) const;

    std::string GetString(std::string_view key) const;
    StringMap ToStringDictionary() const;
    std::string ToJson() const { return Engine::WriteJson(dict); } // the named values alone

    template <class T> std::optional<T> DeserializeFromDict() const
    {
        try
        {
            T record;
            Engine::FromJson(record, dict);
            return record;
        }
        catch (const std::exception& failure)
        {
            LogUnreadable(failure);
            return std::nullopt;
        }
    }

private:
    bool TryAdd(std::string_view key, const Engine::Json& value);
    static void LogUnreadable(const std::exception& failure);
};

/// The record form: {"dict": {…}, "array": […]}.
Engine::Json WriteOwnJson(const EventParameters& parameters);
void ReadOwnJson(EventParameters& parameters, const Engine::Json& json);

}
