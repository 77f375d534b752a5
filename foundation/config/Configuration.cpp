/*
 * Keeps the program's settings as one JSON object in memory, loaded from the text asset FileName
 * when a setting is first read or written. A value stays in the form it was stored in and is
 * converted to the type asked for at each read. A key that is missing is entered with the caller's
 * default. Loading always ends in SetDictionaryFromJson, whether it waits or not.
 */
#include "foundation/config/Configuration.h"

#include "engine/core/Calendar.h"
#include "engine/core/Format.h"
#include "engine/core/Words.h"
#include "engine/resources/Resources.h"
#include "foundation/logging/Debugger.h"

namespace Q7NModule::ConfigurationSystem
{

using Engine::Json, Engine::JsonObject, Engine::Resources, Engine::Task, Engine::TextAsset;

// Empty until a load succeeds. After one that throws it is still empty, so the next access tries
// again.
static std::optional<JsonObject> dictionary;

template <class T>
static constexpr const char* nameOf = std::same_as<T, bool>    ? "bool"
                                      : std::same_as<T, int>   ? "int"
                                      : std::same_as<T, float> ? "float"
                                                               : "string";

// Strings come without the quotes that WriteJson would add, and null as empty text. Whole numbers,
// arrays and objects are written as JSON.
static std::string TextOf(const Json& value)
{
    if (value.is_string()) return std::string(value.get_string());
    if (value.is_bool()) return value.get_bool() ? "True" : "False";
    if (value.is_double()) return Engine::FormatValue(value.get_double()).ToString();
    return value.is_null() ? "" : Engine::WriteJson(value);
}

template <class T> static T Number(double number)
{
    if constexpr (std::same_as<T, int>) number = std::nearbyint(number); // halves go to the even neighbour
    // Tested after rounding, so 2147483647.4 still fits an int. The test must precede the cast,
    // which is undefined for a number out of range. lowest() is needed because min() of a float is
    // its smallest positive value.
    if (number < std::numeric_limits<T>::lowest() || number > std::numeric_limits<T>::max())
        throw std::out_of_range(fmt::format("{} is too large for {}", number, nameOf<T>));
    return T(number);
}

/// Nothing when this kind of value cannot become a T.
template <class T> static std::optional<T> Converted(const Json& value)
{
    // Arrays and objects become nothing, even for a string, and the caller then falls back on its
    // default.
    if (value.is_structured()) return {};
    if constexpr (std::same_as<T, std::string>) return TextOf(value);
    else
    {
        // Null is nothing for a number or a bool, but an empty text for a string, as the branch
        // above has already returned.
        if (value.is_null()) return {};
        if (value.is_bool()) return T(value.get_bool());
        if (!value.is_string())
        {
            const double number = value.to_number<double>();
            // Any number but 0 is true: 0.5 too, which rounding to an int would have made 0.
            if constexpr (std::same_as<T, bool>) return number != 0;
            else return Number<T>(number);
        }
        std::string text(Engine::Trim(TextOf(value)));
        // Makes "True", as TextOf writes it, the same as "true".
        if constexpr (std::same_as<T, bool>) text = Engine::InSmallLetters(text);
        T read{};
        // Unreadable text throws out of Get, while a value of the wrong kind only leads to the
        // default.
        if (!Engine::FromText(read, text)) throw std::invalid_argument(fmt::format("\"{}\" is no {}", text, nameOf<T>));
        return read;
    }
}

// The dictionary must be loaded already; both callers see to that.
template <class T> static T GetValueFromDictionary(const std::string& key, T defaultValue)
{
    const Json* value = dictionary->if_contains(key);
    // The first default sticks: after Get<int>("volume", 5) on a missing key, Get<int>("volume",
    // 8) gives 5 as well.
    if (!value)
    {
        (*dictionary)[key] = Engine::ToJson(defaultValue);
        return defaultValue;
    }
    if (const std::optional<T> converted = Converted<T>(*value)) return *converted;
    // The stored value is left as it is, so another type can still read it.
    Engine::Log::Info(fmt::format("{}로 캐스팅에 실패했습니다 >> key : {}, value : {}", nameOf<T>, key, TextOf(*value)));
    return defaultValue;
}

// type_identity_t keeps T from being deduced from the default, so callers must name it:
// Get<float>(key, 1) reads a float, not an int.
template <Setting T> T Configuration::Get(const std::string& key, std::type_identity_t<T> defaultValue)
{
    if (!dictionary) LoadOrCreate();
    return GetValueFromDictionary<T>(key, std::move(defaultValue));
}

// The key is taken by value, as a reference might not outlive the wait for the file.
template <Setting T> Task<T> Configuration::GetAsync(std::string key, T defaultValue)
{
    const double start = Engine::Monotonic::Seconds();
    if (!dictionary) co_await LoadOrCreateAsync().OrThrow();
    const float passed = float(Engine::Monotonic::Seconds() - start);
    Vorteq::Diagnostics::Debugger::Verbose(fmt::format("Configuration LoadTime : {}", passed));
    co_return GetValueFromDictionary<T>(key, std::move(defaultValue));
}

template <Setting T> void Configuration::Set(const std::string& key, T value)
{
    if (!dictionary) LoadOrCreate();
    (*dictionary)[key] = Engine::ToJson(value);
}

// A missing file counts as an empty object, so every setting starts from its default.
static std::string GetTextOrDefault(const Engine::Ref<TextAsset>& asset) { return asset ? asset->text : "{}"; }

std::string Configuration::LoadJson() { return GetTextOrDefault(Resources::Load<TextAsset>(FileName)); }
Task<std::string> Configuration::LoadJsonAsync() { co_return GetTextOrDefault(co_await Resources::LoadAsync<TextAsset>(FileName)); }

void Configuration::LoadOrCreate() { SetDictionaryFromJson(LoadJson()); }
Task<> Configuration::LoadOrCreateAsync() { SetDictionaryFromJson(co_await LoadJsonAsync()); }

void Configuration::SetDictionaryFromJson(const std::string& text)
{
    // Parsed and checked in a local first: if either step throws, the former settings stay. On
    // success they are replaced as a whole, not merged.
    Json json = Engine::ParseJson(text);
    if (!json.is_object())
    {
        Engine::Log::Error(text + "을 json 역직렬화할 수 없습니다.");
        throw Engine::JsonError("the settings are no object");
    }
    dictionary = std::move(json.get_object());
}

// The template bodies are in this source file, so other files can link only against the types made
// here. A further type needs a line below and a name in nameOf.
#define MAKE_FOR(T) \
    template T Configuration::Get<T>(const std::string&, std::type_identity_t<T>); \
    template Task<T> Configuration::GetAsync<T>(std::string, T); \
    template void Configuration::Set<T>(const std::string&, T);
MAKE_FOR(bool)
MAKE_FOR(int)
MAKE_FOR(float)
MAKE_FOR(std::string)

}
