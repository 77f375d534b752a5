#pragma once

#include "engine/core/ForEachMacro.h"
#include "engine/core/Json.h"
#include "engine/core/Task.h"

#include <bit>
#include <charconv>
#include <fmt/format.h>
#include <map>
#include <memory>
#include <span>
#include <string>
#include <typeinfo>

/// Lists, once, the members of a class that data files, buttons, animations, hot keys or tools reach by name: fields and
/// operations, in the order in which JSON has them. Base is a described class, or void. What follows in the class is private.
///     class AlarmPopup : public BasePopupHandler
///     {
///         DESCRIBE(AlarmPopup, BasePopupHandler, descText, OnClickClose)
#define DESCRIBE(Class, Base, ...) \
public: \
    using Described = Class; \
    using DescribedBase = Base; \
    [[maybe_unused]] static ::Engine::Description& RegisteredDescription(); \
    [[maybe_unused]] static constexpr const char* DescribedName = #Class; \
    template <class Visitor> static void DescribeMembers([[maybe_unused]] Visitor& visit) \
    { \
        ENGINE_EACH(ENGINE_DESCRIBE_MEMBER, Class, __VA_ARGS__) \
    } \
\
private:
#define ENGINE_DESCRIBE_MEMBER(Class, member) visit(#member, &Class::member);

/// The same for a plain record, whose members are public.
#define DESCRIBE_RECORD(Class, ...) \
    DESCRIBE(Class, void, __VA_ARGS__) \
public:

/// An enumeration whose values are known by their names too, to JSON, templates and logs: NAMED_ENUM(Layer, Piece, Lock = 5, Cover).
/// In a class it is a NAMED_MEMBER_ENUM.
#define NAMED_ENUM(Enum, ...) ENGINE_NAMED_ENUM(extern inline, Enum, __VA_ARGS__) // a class refuses the extern
#define NAMED_MEMBER_ENUM(Enum, ...) ENGINE_NAMED_ENUM(friend, Enum, __VA_ARGS__)
#define ENGINE_NAMED_ENUM(where, Enum, ...) \
    enum class Enum { __VA_ARGS__ }; \
    where const ::Engine::EnumNames& NamesOf(Enum) \
    { \
        static const ::Engine::EnumNames names(#Enum, {ENGINE_EACH(ENGINE_ENUM_VALUE, Enum, __VA_ARGS__)}); \
        return names; \
    }
#define ENGINE_ENUM_VALUE(Enum, value) {(::Engine::EnumNames::Value)Enum::value, #value},

/// Makes a described class known by its name, in its .cpp, with marks that tools look for:
///     REGISTER(AlarmPopup, {"HotKey", "OnClickClose", "Escape"})
/// A class that others name as their Base is registered too: its description is compiled there, once.
#define REGISTER(Class, ...) \
    ::Engine::Description& Class::RegisteredDescription() { return ::Engine::DescriptionOf<Class>(); } \
    static const ::Engine::Registration ENGINE_JOIN(registration, __COUNTER__)(Class::RegisteredDescription(), {__VA_ARGS__});
#define ENGINE_JOIN(a, b) ENGINE_JOIN2(a, b)
#define ENGINE_JOIN2(a, b) a##b

namespace Engine
{

class EnumNames
{
public:
    struct Item
    {
        long long value;
        std::string_view name;
    };

    /// Takes a value as the enumeration's list has it, and leaves out the number that may be given to it there: Lock = 5.
    struct Value
    {
        template <class E> explicit constexpr Value(E value) : number((long long)value) {}
        template <class Number> constexpr const Value& operator=(const Number&) const { return *this; }
        long long number;
    };
    struct Entry
    {
        Value value;
        std::string_view text;
    };

    EnumNames(std::string_view name, std::initializer_list<Entry> entries) : name(name)
    {
        for (const Entry& entry : entries) items.push_back({entry.value.number, entry.text.substr(0, entry.text.find_first_of(" ="))});
    }

    std::string_view Name() const { return name; }
    const std::vector<Item>& Items() const { return items; }
    std::string_view Find(long long value) const; // empty when no name has it
    const Item* Find(std::string_view name) const;

private:
    std::string_view name;
    std::vector<Item> items;
};

template <class E> concept NamedEnum = std::is_enum_v<E> && requires(E value) { NamesOf(value); };

/// The name of a value, or its number when it has none.
template <NamedEnum E> std::string NameOf(E value)
{
    const std::string_view name = NamesOf(value).Find((long long)value);
    return name.empty() ? std::to_string((long long)value) : std::string(name);
}
template <NamedEnum E> std::optional<E> ValueOf(std::string_view name)
{
    const EnumNames::Item* item = NamesOf(E()).Find(name);
    return item ? std::optional(E(item->value)) : std::nullopt;
}
template <NamedEnum E> std::vector<E> AllOf()
{
    std::vector<E> all;
    for (const EnumNames::Item& item : NamesOf(E()).Items()) all.push_back(E(item.value));
    return all;
}

class Description;

/// What can be done with a value whose type is known only at run time. What a type cannot do is empty.
struct ValueType
{
    const std::type_info& type;
    bool (*fromText)(void* value, std::string_view text) = nullptr;
    Json (*toJson)(const void* value) = nullptr;
    void (*fromJson)(void* value, const Json& json) = nullptr; // throws JsonError
    void (*copy)(void* to, const void* from) = nullptr;
    const Description& (*record)() = nullptr; // a described record's members
    const ValueType& (*element)() = nullptr; // of a list
    void* (*append)(void* list) = nullptr; // a new element at the end
    void (*clear)(void* list) = nullptr;
    void (*forEach)(void* list, void (*visit)(void* element, void* with), void* with) = nullptr;
    bool (*refer)(void* reference, Object* target) = nullptr; // Ref or Weak; false when the target is of another class
    Object* (*target)(const void* reference) = nullptr;
    const std::type_info* targetType = nullptr;
    std::string (*check)(const void* value, const Object& owner) = nullptr; // says what is wrong with it there, or nothing
};

template <class T> const ValueType& TypeOf();

/// Reads a value as templates write it. Types of one's own offer a FromText beside them.
bool FromText(bool& value, std::string_view text);
bool FromText(std::string& value, std::string_view text);
template <class T> requires std::is_arithmetic_v<T> bool FromText(T& value, std::string_view text)
{
    if (text.starts_with('+')) text.remove_prefix(1);
    const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), value);
    return error == std::errc() && end == text.data() + text.size();
}
template <class E> requires std::is_enum_v<E> bool FromText(E& value, std::string_view text)
{
    if constexpr (NamedEnum<E>)
        if (const auto found = ValueOf<E>(text))
        {
            value = *found;
            return true;
        }
    std::underlying_type_t<E> number{};
    if (!FromText(number, text)) return false;
    value = E(number);
    return true;
}

template <class T> Json ToJson(const T& value);
template <class T> void FromJson(T& value, const Json& json);

/// One described field.
struct Field
{
    std::string_view name;
    const ValueType& (*type)();
    std::ptrdiff_t offset;
    const Description* owner;

    void* In(void* record) const { return static_cast<char*>(record) + offset; }
    const void* In(const void* record) const { return static_cast<const char*>(record) + offset; }
    void* In(Object& object) const;
};

/// One described operation. Arguments come as text, as in click="OnClickTab(2)".
class Operation
{
public:
    std::string_view name;
    std::vector<const ValueType*> parameters;
    bool isStatic = false;
    virtual ~Operation() = default;

    /// Throws when the arguments do not fit. What the caller knows beyond the written arguments (a toggle's new value) may follow them.
    /// A static operation needs no object. What an operation answers comes as JSON, and null where that has no form for it.
    virtual Task<Json> Call(Ptr<Object> object, std::span<const std::string> arguments) const = 0;

protected:
    void Read(size_t index, std::span<const std::string> arguments, void* value) const;
};

struct Mark
{
    std::string_view kind, member, value;
};

/// A class as the program sees it at run time.
class Description
{
public:
    std::string_view name;
    const std::type_info& type;
    const Description* base = nullptr;
    void* (*toBase)(void* record) = nullptr;
    void* (*as)(Object& object) = nullptr; // the object as this class, or null; empty for plain records
    Ref<Object> (*make)() = nullptr; // empty when it cannot be made without arguments
    std::vector<Field> fields;
    std::vector<std::string_view> staticFields; // constants too
    std::vector<std::unique_ptr<Operation>> operations;
    std::vector<Mark> marks;

    Description(std::string_view name, const std::type_info& type) : name(name), type(type) {}

    /// Here or in a base.
    const Field* FindField(std::string_view name) const;
    const Operation* FindOperation(std::string_view name) const;
    bool IsA(const Description& other) const { return this == &other || (base && base->IsA(other)); }

    /// Bases' members first.
    void ForEachField(void* record, const std::function<void(const Field&, void* value)>& visit) const;

    static const Description* Find(std::string_view name); // among the registered
    static const Description* Of(const Object& object); // the object's own class, if it is described and in use
    static const std::vector<Description*>& Registered();
};

struct Registration
{
    Registration(Description& description, std::initializer_list<Mark> marks);
};

/// Calls a described operation of an object by name: "OnClickTab(2)", "OnClickClose". Throws when there is none.
Task<Json> CallByName(Object& object, std::string_view call, std::span<const std::string> more = {});

/// Splits "OnClickTab(2, left)" into the name and its arguments.
std::pair<std::string_view, std::vector<std::string>> SplitCall(std::string_view call);

template <class T> Description& DescriptionOf();

// ---- what stands behind it

namespace Detail
{

void Know(Description& description);

template <class T> concept IsDescribed = requires { typename T::Described; } && std::same_as<typename T::Described, T>;

template <class T> struct IsReference : std::false_type
{};
template <class T> struct IsReference<Ref<T>> : std::true_type
{
    using Target = T;
};
template <class T> struct IsReference<Weak<T>> : std::true_type
{
    using Target = T;
};

template <class T> concept List = std::ranges::range<T> && requires(T list) {
    list.emplace_back();
    list.clear();
} && !std::same_as<T, std::string>;
template <class T> concept TextMap = requires(T map) {
    typename T::mapped_type;
    requires std::same_as<typename T::key_type, std::string>;
    map.clear();
};
template <class T> concept HasOwnJson = requires(T& value, const T& constant, const Json& json) {
    { WriteOwnJson(constant) } -> std::convertible_to<Json>;
    ReadOwnJson(value, json);
};
template <class T> concept HasText = requires(T& value, std::string_view text) {
    { FromText(value, text) } -> std::same_as<bool>;
};
/// A reference that is more than a Ref or a Weak: it takes its target with Refer.
template <class T> concept OwnReference = requires(T& value, const T& constant, Object* target) {
    { value.Refer(target) } -> std::same_as<bool>;
    { constant.Target() } -> std::convertible_to<const Object*>;
};
template <class T> constexpr bool IsTask = false;
template <class T> constexpr bool IsTask<Task<T>> = true;
template <class T> constexpr bool IsOptional = false;
template <class T> constexpr bool IsOptional<std::optional<T>> = true;

[[noreturn]] void Unexpected(const char* expected, const Json& found, bool isMisshapen = false);
Json RecordToJson(const Description& description, const void* record);
void RecordFromJson(const Description& description, void* record, const Json& json);

template <class T> constexpr bool HasJson()
{
    using std::is_arithmetic_v, std::is_enum_v;
    if constexpr (HasOwnJson<T> || is_arithmetic_v<T> || is_enum_v<T> || std::same_as<T, std::string> || std::same_as<T, Json>) return true;
    else if constexpr (IsOptional<T>) return HasJson<typename T::value_type>();
    else if constexpr (TextMap<T>) return HasJson<typename T::mapped_type>();
    else if constexpr (List<T>) return !std::same_as<T, std::vector<bool>> && HasJson<std::ranges::range_value_t<T>>();
    else return IsDescribed<T>;
}

template <class T> Json AnswerToJson([[maybe_unused]] const T& answer)
{
    if constexpr (HasJson<T>()) return ToJson(answer);
    else return {};
}
template <class T> Task<Json> Answer(Task<T> task)
{
    if constexpr (std::is_void_v<T>)
    {
        co_await task.OrThrow();
        co_return Json();
    }
    else co_return AnswerToJson(co_await task.OrThrow());
}

template <class C, class Function, class R, class... A> class OperationOf final : public Operation
{
public:
    OperationOf(std::string_view name, Function function) : function(function)
    {
        this->name = name;
        parameters = {&TypeOf<std::remove_cvref_t<A>>()...};
        isStatic = !std::is_member_function_pointer_v<Function>;
    }

    Task<Json> Call(Ptr<Object> object, std::span<const std::string> arguments) const override
    {
        std::tuple<std::remove_cvref_t<A>...> values;
        std::apply([&](auto&... value)
        {
            size_t i = 0;
            (Read(i++, arguments, &value), ...);
        }, values);
        const auto call = [&]() -> R
        {
            return std::apply([&](auto&... value) -> R
            {
                if constexpr (std::is_member_function_pointer_v<Function>)
                {
                    C* target = dynamic_cast<C*>(object.Get());
                    if (!target) throw std::invalid_argument(fmt::format("{} was called on another class", name));
                    return (target->*function)(value...);
                }
                else return function(value...);
            }, values);
        };
        if constexpr (IsTask<R>) return Answer(call());
        else if constexpr (std::is_void_v<R>)
        {
            call();
            return Task<Json>::Done(Json());
        }
        else return Task<Json>::Done(AnswerToJson(call()));
    }

private:
    Function function;
};

template <class C> struct Collector
{
    Description& description;

    template <class T, class B> void operator()(std::string_view name, T B::* member)
    {
        if constexpr (!std::is_function_v<T>)
        {
            static_assert(sizeof member == sizeof(std::ptrdiff_t), "a data member is known by its offset");
            T C::* here = member;
            description.fields.push_back({name, &TypeOf<T>, std::bit_cast<std::ptrdiff_t>(here), &description});
        }
    }
    template <class T> requires(!std::is_function_v<T>) void operator()(std::string_view name, T*)
    {
        description.staticFields.push_back(name);
    }
    template <class R, class B, class... A> void operator()(std::string_view name, R (B::*function)(A...))
    {
        Add<B, R, A...>(name, function);
    }
    template <class R, class B, class... A> void operator()(std::string_view name, R (B::*function)(A...) const)
    {
        Add<B, R, A...>(name, function);
    }
    template <class R, class... A> void operator()(std::string_view name, R (*function)(A...)) { Add<C, R, A...>(name, function); }

private:
    template <class B, class R, class... A, class Function> void Add(std::string_view name, Function function)
    {
        description.operations.push_back(std::make_unique<OperationOf<B, Function, R, A...>>(name, function));
    }
};

}

template <class T> Description& DescriptionOf()
{
    static_assert(Detail::IsDescribed<T>, "this class has no DESCRIBE of its own");
    static Description& description = []() -> Description&
    {
        auto* made = new Description(T::DescribedName, typeid(T)); // lives as long as the program
        if constexpr (!std::is_void_v<typename T::DescribedBase>)
        {
            if constexpr (std::derived_from<T, Object>) made->base = &T::DescribedBase::RegisteredDescription();
            else made->base = &DescriptionOf<typename T::DescribedBase>();
            made->toBase = [](void* record) -> void* { return static_cast<typename T::DescribedBase*>(static_cast<T*>(record)); };
        }
        if constexpr (std::derived_from<T, Object>)
        {
            made->as = [](Object& object) -> void* { return dynamic_cast<T*>(&object); };
            if constexpr (!std::is_abstract_v<T> && std::is_default_constructible_v<T>) made->make = [] { return Ref<Object>(New<T>()); };
        }
        Detail::Collector<T> collector{*made};
        T::DescribeMembers(collector);
        Detail::Know(*made);
        return *made;
    }();
    return description;
}

template <class T> Json ToJson(const T& value)
{
    using namespace Detail;
    if constexpr (HasOwnJson<T>) return WriteOwnJson(value);
    else if constexpr (std::same_as<T, Json>) return value;
    else if constexpr (std::same_as<T, float>) return ShortDouble(value);
    else if constexpr (std::is_enum_v<T>) return std::underlying_type_t<T>(value);
    else if constexpr (std::is_arithmetic_v<T>) return value;
    else if constexpr (std::same_as<T, std::string>) return boost::json::string(value);
    else if constexpr (IsOptional<T>) return value ? ToJson(*value) : Json();
    else if constexpr (TextMap<T>)
    {
        JsonObject object;
        for (const auto& [key, item] : value) object[key] = ToJson(item);
        return object;
    }
    else if constexpr (List<T>)
    {
        JsonArray array;
        for (const auto& item : value) array.push_back(ToJson(item));
        return array;
    }
    else return RecordToJson(DescriptionOf<T>(), &value);
}

template <class T> void FromJson(T& value, const Json& json)
{
    using namespace Detail;
    if constexpr (HasOwnJson<T>) ReadOwnJson(value, json);
    else if constexpr (std::same_as<T, Json>) value = json;
    else if constexpr (std::same_as<T, bool>)
    {
        if (!json.is_bool()) Unexpected("true or false", json);
        value = json.get_bool();
    }
    else if constexpr (std::is_enum_v<T>)
    {
        if constexpr (NamedEnum<T>)
            if (json.is_string())
            {
                const auto found = ValueOf<T>(std::string_view(json.get_string()));
                if (!found) Unexpected(fmt::format("a {}", NamesOf(value).Name()).c_str(), json);
                value = *found;
                return;
            }
        std::underlying_type_t<T> number{};
        FromJson(number, json);
        value = T(number);
    }
    else if constexpr (std::is_arithmetic_v<T>)
    {
        boost::system::error_code error;
        if constexpr (std::is_floating_point_v<T>)
            value = T(json.is_number() ? json.to_number<double>(error) : (Unexpected("a number", json), 0.0));
        else
        {
            const T number = json.to_number<T>(error);
            if (error) Unexpected("a whole number", json);
            value = number;
        }
    }
    else if constexpr (std::same_as<T, std::string>)
    {
        if (json.is_null()) return; // as if it were left out
        if (!json.is_string()) Unexpected("a text", json);
        value = std::string_view(json.get_string());
    }
    else if constexpr (IsOptional<T>)
    {
        if (json.is_null()) value.reset();
        else FromJson(value.emplace(), json);
    }
    else if constexpr (TextMap<T>)
    {
        if (!json.is_object() && !json.is_null()) Unexpected("an object", json, true);
        value.clear();
        if (json.is_object())
            for (const auto& member : json.get_object()) FromJson(value[std::string(member.key())], member.value());
    }
    else if constexpr (List<T>)
    {
        if (!json.is_array() && !json.is_null()) Unexpected("a list", json, true);
        value.clear();
        if (json.is_array())
            for (const Json& item : json.get_array()) FromJson(value.emplace_back(), item);
    }
    else RecordFromJson(DescriptionOf<T>(), &value, json);
}

template <class T> const ValueType& TypeOf()
{
    using namespace Detail;
    static const ValueType type = []
    {
        ValueType made{typeid(T)};
        if constexpr (OwnReference<T>)
        {
            made.refer = [](void* reference, Object* target) { return static_cast<T*>(reference)->Refer(target); };
            made.target = [](const void* reference)
            { return const_cast<Object*>(static_cast<const Object*>(static_cast<const T*>(reference)->Target())); };
        }
        else if constexpr (IsReference<T>::value)
        {
            using Target = typename IsReference<T>::Target;
            made.targetType = &typeid(Target);
            made.refer = [](void* reference, Object* object)
            {
                Target* target = dynamic_cast<Target*>(object);
                if (object && !target) return false;
                *static_cast<T*>(reference) = T(Ptr<Target>(target));
                return true;
            };
            if constexpr (requires {
                              { Target::Named(std::string_view()) } -> std::same_as<Ref<Target>>;
                          })
                made.fromText = [](void* reference, std::string_view name) // an asset, which templates name
                {
                    Ref<Target> found = Target::Named(name);
                    *static_cast<T*>(reference) = found;
                    return found.Get() != nullptr;
                };
            made.target = [](const void* reference)
            { return const_cast<Object*>(ObjectOf(Ptr<Target>(*static_cast<const T*>(reference)).Get())); };
        }
        else
        {
            if constexpr (HasText<T>)
                made.fromText = [](void* value, std::string_view text) { return FromText(*static_cast<T*>(value), text); };
            if constexpr (HasJson<T>())
            {
                made.toJson = [](const void* value) { return ToJson(*static_cast<const T*>(value)); };
                made.fromJson = [](void* value, const Json& json) { FromJson(*static_cast<T*>(value), json); };
            }
            if constexpr (IsDescribed<T> && !std::derived_from<T, Object>)
                made.record = []() -> const Description& { return DescriptionOf<T>(); };
            if constexpr (List<T> && !std::same_as<T, std::vector<bool>>)
            {
                made.element = &TypeOf<std::ranges::range_value_t<T>>;
                made.append = [](void* list) -> void* { return &static_cast<T*>(list)->emplace_back(); };
                made.clear = [](void* list) { static_cast<T*>(list)->clear(); };
                made.forEach = [](void* list, void (*visit)(void*, void*), void* with)
                {
                    for (auto& element : *static_cast<T*>(list)) visit(&element, with);
                };
            }
        }
        if constexpr (requires(const T& value, const Object& owner) {
                          { CheckValue(value, owner) } -> std::same_as<std::string>;
                      })
            made.check = [](const void* value, const Object& owner) { return CheckValue(*static_cast<const T*>(value), owner); };
        if constexpr (std::is_copy_assignable_v<T>)
            made.copy = [](void* to, const void* from) { *static_cast<T*>(to) = *static_cast<const T*>(from); };
        return made;
    }();
    return type;
}

}
