#include "match3/model/SerializeHelper.h"

using namespace Engine;

namespace Gildrake
{

static void RemoveNulls(Json& json)
{
    if (json.is_array())
        for (Json& item : json.get_array()) RemoveNulls(item);
    if (!json.is_object()) return;
    JsonObject kept(json.storage());
    for (auto& [key, value] : json.get_object())
    {
        if (value.is_null()) continue;
        RemoveNulls(value);
        kept.emplace(key, std::move(value));
    }
    json = std::move(kept);
}

std::string SerializeHelper::Write(Json json)
{
    RemoveNulls(json);
    return WriteJson(json, 2);
}

std::optional<Json> SerializeHelper::Read(const std::string& text)
{
    if (text.find_first_not_of(" \t\r\n") == std::string::npos) return {};
    Json json = ParseJson(text);
    if (json.is_null()) return {};
    RemoveNulls(json);
    return json;
}

}
