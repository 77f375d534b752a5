/*
 * Keeps the values of an event, turns them into text or JSON and reads them back. Named values lie
 * in dict and positional ones in array; Build asks a sender for names for the positional ones and
 * joins both into one dict. Adding goes through a check that never overwrites a key. There are two
 * JSON forms: the named values alone, and a record with both parts, which keeps the positional
 * values too.
 */
#include "platform/analytics/core/EventParameters.h"

#include "foundation/logging/Q7NLogger.h"
#include "platform/analytics/core/AnalyticsUtils.h"
#include "platform/analytics/core/IAnalyticsSender.h"
#include "platform/core/json/JsonValidator.h"

namespace Q7NPlatform::AnalyticsBase
{

using Diagnostics::Assertion, Diagnostics::Q7NLogger;

// The order matters for none, which must become empty text before WriteJson could spell it out.
// Texts are returned without JSON quotes. Whole numbers, lists and objects reach the last line.
std::string EventValue::ToString() const
{
    if (json.is_null()) return "";
    if (json.is_string()) return std::string(json.get_string());
    if (json.is_bool()) return json.get_bool() ? "True" : "False";
    // Gives the shortest digits that read back as the same number, so 0.1 stays "0.1".
    if (json.is_double()) return fmt::format("{}", json.get_double());
    return Engine::WriteJson(json);
}

EventParameters EventParameters::CreateFromStringDict(const StringMap& paramDict)
{
    EventParameters record;
    for (const auto& [key, value] : paramDict) record.dict[key] = value;
    return record;
}

EventParameters EventParameters::CreateDictFromValues(const EventValues& values)
{
    EventParameters record;
    // Positions count from 1, so the values 7 and true become "v1" = "7" and "v2" = "True". A
    // value of none still takes its number, with empty text.
    for (size_t i = 0; i < values.size(); ++i) record.dict[fmt::format("v{0}", i + 1)] = values[i].ToString();
    return record;
}

std::optional<EventParameters> EventParameters::FromJson(std::string_view json)
{
    try
    {
        // Thrown inside the try, so text that fails validation ends like text that fails to parse:
        // a warning and an empty optional.
        if (!Q7NPlatform::Json::JsonValidator::Validate(json))
            throw Engine::JsonError(fmt::format("EventParameters FromJson JSON validation Failed {}", json));
        const Engine::Json read = Engine::ParseJson(json);
        if (!read.is_object()) throw Engine::JsonError(fmt::format("EventParameters FromJson Failed {}", json));
        EventParameters record;
        // The key "dict" decides the form. {"a":1} is taken as the named values themselves,
        // {"dict":{"a":1},"array":[2]} as a record.
        if (read.get_object().contains("dict")) ReadOwnJson(record, read);
        else record.dict = read.get_object();
        return record;
    }
    catch (const Engine::JsonError& failure)
    {
        Q7NLogger::LogWarning("EventParameters ToJson Failed {0}", failure.what());
        return std::nullopt;
    }
}

bool EventParameters::TryAdd(std::string_view key, const Engine::Json& value)
{
    // emplace leaves an existing entry as it is and reports false, so the first value wins.
    if (dict.emplace(key, value).second) return true;
    Q7NLogger::LogError("EventParameters: the key \"{}\" is there already", key);
    return false;
}

EventParameters& EventParameters::Add(std::string_view key, const EventValue& value)
{
    TryAdd(key, value.json);
    return *this;
}

EventParameters& EventParameters::AddDict(const Engine::JsonObject& paramDict)
{
    // Entries before the clash stay added. With b already there, adding a, b, c adds a and leaves
    // out c.
    for (const auto& entry : paramDict)
        if (!TryAdd(entry.key(), entry.value())) break;
    return *this;
}

EventParameters& EventParameters::Remove(std::string_view key)
{
    // Keeps the order of the entries that remain.
    dict.stable_erase(key);
    return *this;
}

EventParameters& EventParameters::SetValues(EventValues values)
{
    array = std::move(values);
    return *this;
}

void EventParameters::AddUserProperties(const StringMap& userPropertyDict)
{
    // The event's own parameter wins over a user property of the same name. Unlike AddDict, the
    // loop goes on after a clash.
    for (const auto& [key, value] : userPropertyDict)
        if (!dict.emplace(key, value).second) Q7NLogger::LogWarning("UserProperty Key {}가 이미 존재합니다. 기존에 값을 유지합니다.", key);
}

void EventParameters::SafeDictToAlphaNumericOrUnderscore()
{
    // The entries are moved out and put back one by one, while given still answers which keys
    // existed before.
    const Engine::JsonObject given = std::exchange(dict, {});
    bool hasFailed = false;
    for (const auto& entry : given)
    {
        // A key that the conversion leaves unchanged is in given by its own doing, so only a
        // changed key is tested for a clash.
        const std::string key = AnalyticsUtils::Convert2AlphanumericOrUnderscore(entry.key());
        if (hasFailed) dict[entry.key()] = entry.value();
        else if (key != std::string_view(entry.key()) && (given.contains(key) || dict.contains(key)))
        {
            Q7NLogger::LogError("EventParameters: the key \"{}\" is there already", key);
            hasFailed = true;
        }
        else dict[key] = entry.value().is_null() ? Engine::Json("") : entry.value();
    }
}

std::optional<EventParameters> EventParameters::Build(const IAnalyticsSender& sender) const
{
    EventParameters copy;
    copy.dict = dict;
    // With the default naming, a dict that already has "v1" and one positional value clash, and
    // nothing is built. On success the copy's array stays empty, since its values now lie in dict.
    const EventParameters named = sender.MakeParamsFromValues(array);
    for (const auto& entry : named.dict)
        if (!copy.TryAdd(entry.key(), entry.value())) return std::nullopt;
    // The values may be ids or a token, which the log must not keep.
    Q7NLogger::Log("EventParameters Build. sender: {0}, value:{1} params", format_as(sender.AnalyticsType()), copy.dict.size());
    return copy;
}

std::string EventParameters::GetString(std::string_view key) const
{
    const Engine::Json* value = dict.if_contains(key);
    // A missing key and a value of none both give empty text, so the caller cannot tell them
    // apart.
    return value ? EventValue(*value).ToString() : "";
}

StringMap EventParameters::ToStringDictionary() const
{
    StringMap texts;
    for (const auto& entry : dict)
    {
        // ToString would turn a null into empty text without a sign, so it is checked for here.
        Assertion::Check(!entry.value().is_null(), "EventParameters.ToStringDictionary param.Value is null");
        texts[entry.key()] = EventValue(entry.value()).ToString();
    }
    return texts;
}

// Lets the template in the header report a failure without including the logger there.
void EventParameters::LogUnreadable(const std::exception& failure)
{
    Q7NLogger::Log("EventParameters DeserializeFromDict Failed {0}", failure.what());
}

Engine::Json WriteOwnJson(const EventParameters& parameters)
{
    Engine::JsonArray array;
    // Stores the JSON value and not its text, so a number comes back as a number.
    for (const EventValue& value : parameters.array) array.push_back(value.json);
    return Engine::JsonObject{{"dict", parameters.dict}, {"array", array}};
}

void ReadOwnJson(EventParameters& parameters, const Engine::Json& json)
{
    const Engine::Json &dict = Engine::Member(json, "dict"), &array = Engine::Member(json, "array");
    // Checked before the parameters are cleared, so they keep their content when this throws.
    if (!array.is_null() && !array.is_array()) throw Engine::JsonError("\"array\" is no list");
    parameters = {};
    if (dict.is_object()) parameters.dict = dict.get_object();
    if (array.is_array()) parameters.array.assign(array.get_array().begin(), array.get_array().end());
}

}
