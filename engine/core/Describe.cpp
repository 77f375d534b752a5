#include "engine/core/Describe.h"

#include "engine/core/JsonNames.h"
#include "engine/core/Marks.h"
#include "engine/core/Words.h"

#include <typeindex>

namespace Engine
{

namespace
{

constinit std::mutex byTypeMutex; // a record is entered by the thread that first reads or writes one

std::unordered_map<std::type_index, Description*>& ByType()
{
    static std::unordered_map<std::type_index, Description*> all;
    return all;
}

std::vector<Description*>& ByName()
{
    static std::vector<Description*> all; // sorted
    return all;
}

}

std::string_view EnumNames::Find(long long value) const
{
    const auto found = std::ranges::find(items, value, &Item::value);
    return found == items.end() ? std::string_view() : found->name;
}

const EnumNames::Item* EnumNames::Find(std::string_view name) const
{
    const auto found = std::ranges::find(items, name, &Item::name);
    return found == items.end() ? nullptr : &*found;
}

bool FromText(bool& value, std::string_view text)
{
    if (text != "true" && text != "false") return false;
    value = text == "true";
    return true;
}

bool FromText(std::string& value, std::string_view text)
{
    value = text;
    return true;
}

void* Field::In(Object& object) const
{
    void* record = owner->as ? owner->as(object) : nullptr;
    if (!record) throw std::invalid_argument(fmt::format("{} belongs to {}", name, owner->name));
    return In(record);
}

void Operation::Read(size_t index, std::span<const std::string> arguments, void* value) const
{
    if (index >= arguments.size())
        throw std::invalid_argument(fmt::format("{} takes {} arguments, not {}", name, parameters.size(), arguments.size()));
    const ValueType& type = *parameters[index];
    if (!type.fromText || !type.fromText(value, arguments[index]))
        throw std::invalid_argument(fmt::format("{} cannot take \"{}\"", name, arguments[index]));
}

const Field* Description::FindField(std::string_view wanted) const
{
    for (const Description* at = this; at; at = at->base)
        for (const Field& field : at->fields)
            if (field.name == wanted) return &field;
    return nullptr;
}

const Operation* Description::FindOperation(std::string_view wanted) const
{
    for (const Description* at = this; at; at = at->base)
        for (const auto& operation : at->operations)
            if (operation->name == wanted) return operation.get();
    return nullptr;
}

std::vector<MarkedOperation> MarkedOperations(const Description& description, std::string_view kind)
{
    std::vector<MarkedOperation> marked;
    for (const Description* at = &description; at; at = at->base)
        for (const Mark& mark : at->marks)
            if (mark.kind == kind) marked.push_back({&mark, at->FindOperation(mark.member)});
    return marked;
}

void Description::ForEachField(void* record, const std::function<void(const Field&, void*)>& visit) const
{
    if (base) base->ForEachField(toBase(record), visit);
    for (const Field& field : fields) visit(field, field.In(record));
}

const Description* Description::Find(std::string_view name)
{
    const auto found = std::ranges::lower_bound(ByName(), name, {}, &Description::name);
    return found != ByName().end() && (*found)->name == name ? *found : nullptr;
}

const Description* Description::Of(const Object& object)
{
    const std::lock_guard lock(byTypeMutex);
    const auto found = ByType().find(typeid(object));
    return found == ByType().end() ? nullptr : found->second;
}

const std::vector<Description*>& Description::Registered() { return ByName(); }

void Detail::Know(Description& description)
{
    const std::lock_guard lock(byTypeMutex);
    ByType()[description.type] = &description;
}

Registration::Registration(Description& description, std::initializer_list<Mark> marks)
{
    description.marks = marks;
    for (const Mark& mark : marks)
        if (!description.FindOperation(mark.member))
            throw std::logic_error(fmt::format("{} has no operation {}, which it marks", description.name, mark.member));
    const auto place = std::ranges::lower_bound(ByName(), description.name, {}, &Description::name);
    if (place != ByName().end() && (*place)->name == description.name && *place != &description)
        throw std::logic_error(fmt::format("two classes are registered as {}", description.name));
    ByName().insert(place, &description);
}

std::pair<std::string_view, std::vector<std::string>> SplitCall(std::string_view call)
{
    const size_t open = call.find('(');
    std::vector<std::string> arguments;
    if (open == call.npos) return {call, arguments};
    std::string_view list = call.substr(open + 1, call.rfind(')') - open - 1);
    while (!list.empty())
    {
        const size_t end = std::min(list.find(','), list.size());
        arguments.emplace_back(Trim(list.substr(0, end)));
        list.remove_prefix(std::min(end + 1, list.size()));
    }
    return {call.substr(0, open), arguments};
}

Task<Json> CallByName(Object& object, std::string_view call, std::span<const std::string> more)
{
    auto [name, arguments] = SplitCall(call);
    const Description* description = Description::Of(object);
    const Operation* operation = description ? description->FindOperation(name) : nullptr;
    if (!operation) throw std::invalid_argument(fmt::format("{} has no operation {}", description ? description->name : "an object", name));
    arguments.insert(arguments.end(), more.begin(), more.end());
    return operation->Call(object, arguments);
}

void Detail::Unexpected(const char* expected, const Json& found, bool isMisshapen)
{
    throw JsonError(fmt::format("{} was expected, not {}", expected, WriteJson(found).substr(0, 60)), isMisshapen);
}

Json Detail::RecordToJson(const Description& description, const void* record)
{
    JsonObject object;
    description.ForEachField(const_cast<void*>(record), [&](const Field& field, void* value)
    {
        if (field.type().toJson) object[field.name] = field.type().toJson(value);
    });
    return object;
}

static const Json* FindMember(const JsonObject& object, std::string_view name)
{
    if (const Json* exact = object.if_contains(name); exact || !IgnoreCaseOfJsonNames::IsOn()) return exact;
    for (const auto& member : object)
        if (IsSameWord(member.key(), name)) return &member.value();
    return nullptr;
}

void Detail::RecordFromJson(const Description& description, void* record, const Json& json)
{
    if (json.is_null()) return;
    if (!json.is_object()) Unexpected("an object", json, true);
    description.ForEachField(record, [&](const Field& field, void* value)
    {
        const Json* member = FindMember(json.get_object(), field.name);
        if (!member || !field.type().fromJson) return;
        try
        {
            field.type().fromJson(value, *member);
        }
        catch (const JsonError& error)
        {
            throw JsonError(fmt::format("{}: {}", field.name, error.what()), error.isMisshapen);
        }
    });
}

}
