/*
 * Writes objects of registered classes as JSON and makes them again, naming the class in $type
 * where it differs from the declared one. Both directions find the description of the actual class
 * and convert the members by it. Nulls are pruned from the whole tree before a text is written and
 * after one is parsed.
 */
#include "foundation/serialization/SerializeHelper.h"

#include "foundation/logging/Q7NLogger.h"

namespace Utility
{

using namespace Engine;
using Q7NPlatform::Diagnostics::Q7NLogger;

Json SerializeHelper::WithoutNulls(Json json)
{
    // Nulls in a list stay, since dropping them would shift the items behind:
    // {"a":null,"b":[null]} becomes {"b":[null]}.
    if (json.is_array())
        for (Json& item : json.get_array()) item = WithoutNulls(std::move(item));
    if (!json.is_object()) return json;
    JsonObject kept;
    for (auto& [key, value] : json.get_object())
        if (!value.is_null()) kept.emplace(key, WithoutNulls(std::move(value)));
    return kept;
}

Json SerializeHelper::WriteObject(Object& object, const Description& declared)
{
    // The objects being written now, outermost first. One met again inside itself gives null,
    // which ends a cycle; one met twice side by side is written twice.
    static std::vector<const Object*> open;
    if (std::ranges::find(open, &object) != open.end()) return {};
    const Description* const actual = Description::Of(object);
    if (!actual) throw JsonError(fmt::format("{} is not registered", ShortName(typeid(object))));

    open.push_back(&object);
    // Deletes nothing, but takes the object off the list on every way out. Left there after an
    // exception, it would come out as null next time.
    const std::unique_ptr<Object, void (*)(Object*)> close(&object, [](Object*) { open.pop_back(); });
    JsonObject written;
    if (actual != &declared) written["$type"] = actual->name;
    const Json members = Detail::RecordToJson(*actual, actual->as(object));
    written.insert(members.get_object().begin(), members.get_object().end());
    return written;
}

Ref<Object> SerializeHelper::ReadObject(const Json& json, const Description& declared)
{
    if (json.is_null()) return nullptr;
    const Json& type = Member(json, "$type");
    const Description* const actual = type.is_null() ? &declared : type.is_string() ? Description::Find(type.get_string()) : nullptr;
    if (!actual || !actual->IsA(declared) || !actual->make)
        throw JsonError(fmt::format("{} is no kind of {}", WriteJson(type), declared.name), true);
    Ref<Object> object = actual->make();
    Detail::RecordFromJson(*actual, actual->as(*object), json);
    return object;
}

void SerializeHelper::LogSerializeError(const std::exception& error, const std::type_info& type)
{
    Q7NLogger::LogError("Json Serialize Error!!: {0}, {1}", error.what(), ShortName(type));
}

void SerializeHelper::LogDeserializeError(const std::exception& error, std::string_view text)
{
    Q7NLogger::LogError("Json Deserialize Error!!: {0}, {1}", error.what(), text);
}

}
