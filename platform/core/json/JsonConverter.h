#pragma once

#include "engine/core/Describe.h"
#include "engine/core/JsonNames.h"
#include "engine/core/OrderedMap.h"
#include "platform/core/json/JsonValidator.h"

namespace Q7NPlatform::Q7KXConfig
{

/// JSON as the platform's services write it: member names count in any letter case.
struct JsonConverter
{
    template <class T> static std::string Serialize(const T& o) { return Engine::WriteJson(Engine::ToJson(o)); }
    template <class T> static std::string SerializePretty(const T& o) { return Engine::WriteJson(Engine::ToJson(o), 2); }

    /// A text that does not fit is logged and gives nothing.
    template <class T> static std::optional<T> Deserialize(std::string_view jsonString)
    {
        return Engine::Guard([&] { return std::optional<T>(Read<T>(jsonString)); });
    }

    /// Throws JsonError instead.
    template <class T> static T Read(std::string_view jsonString)
    {
        const Engine::IgnoreCaseOfJsonNames anyCase;
        T value{};
        Engine::FromJson(value, Engine::ParseJson(jsonString));
        return value;
    }
};

struct JsonExtensions
{
    /// Nothing unless the text is an array, of whatever values.
    static std::optional<std::vector<Engine::Json>> arrayListFromJson(std::string_view json) { return listFromJson<Engine::Json>(json); }

    /// One compact object, in the map's order.
    static std::string toJson(const Engine::OrderedMap<std::string, std::string>& obj) { return JsonConverter::Serialize(obj); }

    /// Nothing unless the text is an array of T.
    template <class T> static std::optional<std::vector<T>> listFromJson(std::string_view json)
    {
        return Json::JsonValidator::Validate(json) ? JsonConverter::Deserialize<std::vector<T>>(json) : std::nullopt;
    }
};

}
