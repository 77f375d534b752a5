/*
 * Flattens a JSON value into form entries by walking it depth first, with the path to each leaf as
 * its key. ToKeyValue gives the raw pairs, ToUriStrings escapes the values and ToUriString joins
 * them into one line.
 */
#include "platform/cloud_save/ObjectExt.h"

#include "engine/core/Encoding.h"
#include "engine/core/Format.h"

#include <fmt/ranges.h>

namespace Q7NPlatform::Lustrane
{

// The first level has no brackets: "a" stays "a", and "b" below it becomes "a[b]".
static std::string FormatValueWithPath(const std::string& path, std::string_view member)
{
    return path.empty() ? std::string(member) : fmt::format("{}[{}]", path, member);
}

// Array items keep their own index even when a null is skipped: {"a":["x",null,"y"]} gives a[0]=x
// and a[2]=y.
static void AddFormValues(Engine::OrderedMap<std::string, std::string>& values, const std::string& path, const Engine::Json& token)
{
    if (const Engine::JsonObject* object = token.if_object())
        for (const auto& member : *object) AddFormValues(values, FormatValueWithPath(path, member.key()), member.value());
    else if (const Engine::JsonArray* array = token.if_array())
        for (size_t i = 0; i < array->size(); ++i) AddFormValues(values, fmt::format("{}[{}]", path, i), (*array)[i]);
    else if (token.is_string()) values[path] = std::string_view(token.get_string());
    else if (token.is_bool()) values[path] = Engine::FormatValue(token.get_bool()).ToString();
    else if (token.is_double()) values[path] = Engine::FormatValue(token.get_double()).ToString();
    else if (!token.is_null()) values[path] = Engine::WriteJson(token);
}

Engine::OrderedMap<std::string, std::string> ObjectExt::ToKeyValue(const Engine::Json& obj)
{
    Engine::OrderedMap<std::string, std::string> values;
    AddFormValues(values, "", obj);
    return values;
}

std::vector<std::string> ObjectExt::ToUriStrings(const Engine::Json& obj)
{
    std::vector<std::string> entries;
    for (const auto& [key, value] : ToKeyValue(obj)) entries.push_back(key + "=" + Engine::EscapeUrl(value, Engine::UrlStyle::Form));
    return entries;
}

// The '&' can separate entries because one inside a value has already been escaped.
std::string ObjectExt::ToUriString(const Engine::Json& obj) { return fmt::format("{}", fmt::join(ToUriStrings(obj), "&")); }

}
