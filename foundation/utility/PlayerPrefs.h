#pragma once

#include "engine/core/DateTime.h"
#include "engine/store/Store.h"

namespace Q7NModule::Core
{

/// One value of the persistent store under a fixed key. Whoever sets it saves the store.
template <class T> class StoredValue
{
public:
    explicit StoredValue(std::string key) : key(std::move(key)) {}

    T Get(const T& defaultValue = {}) const
    {
        if constexpr (std::same_as<T, int>) return Engine::Store::Main().GetInt(key, defaultValue);
        else if constexpr (std::same_as<T, float>) return Engine::Store::Main().GetFloat(key, defaultValue);
        else return Engine::Store::Main().GetString(key, defaultValue);
    }
    void Set(const T& value) const
    {
        if constexpr (std::same_as<T, int>) Engine::Store::Main().SetInt(key, value);
        else if constexpr (std::same_as<T, float>) Engine::Store::Main().SetFloat(key, value);
        else Engine::Store::Main().SetString(key, value);
    }

private:
    std::string key;
};
using IntPlayerPrefs = StoredValue<int>;
using FloatPlayerPrefs = StoredValue<float>;
using StringPlayerPrefs = StoredValue<std::string>;

/// A date, stored as "03/05/2024 07:08:09".
template <class Text> class StoredDate
{
public:
    StoredDate(std::string key, Engine::DateTime defaultValue) : text(std::move(key)), defaultValue(defaultValue) {}

    /// The default value also when what is stored is no date.
    Engine::DateTime Get() const { return Engine::DateTime::Parse(text.Get()).value_or(defaultValue); }
    void Set(Engine::DateTime date) const { text.Set(date.ToString()); }
    void SetNow() const { Set(Engine::DateTime::Now()); }

private:
    Text text;
    Engine::DateTime defaultValue;
};
using DateTimePlayerPrefs = StoredDate<StringPlayerPrefs>;

/// A described record, stored as JSON and read once: all who ask get the same one, with what others have changed in it.
template <class T> class JsonPlayerPrefs
{
public:
    using Record = std::shared_ptr<T>;
    explicit JsonPlayerPrefs(std::string key) : text(std::move(key)) {}

    /// An entry that cannot be read is logged and gives none.
    Record Get(Record defaultValue = nullptr)
    {
        if (cache) return cache;
        const std::string json = text.Get();
        if (json.empty()) return defaultValue;
        return Engine::Guard([&]
        {
            const Record value = std::make_shared<T>();
            Engine::FromJson(*value, Engine::ParseJson(json));
            return cache = value;
        });
    }
    /// None cannot be stored: that is logged, and changes nothing.
    void Set(Record value)
    {
        Engine::Guard([&]
        {
            if (!value) throw Engine::NullReference("there is no record to store");
            text.Set(Engine::WriteJson(Engine::ToJson(*value)));
            cache = std::move(value);
        });
    }

private:
    StringPlayerPrefs text;
    Record cache;
};

}

namespace Q7NModule::Utility
{

/// What has been read from the persistent store, or written to it, through here. It does not notice when others write there:
/// whoever replaces the store's content clears it.
class PlayerPrefsCacher
{
public:
    static int GetInt(const std::string& key, int defaultValue) { return Get(key, defaultValue); }
    static float GetFloat(const std::string& key, float defaultValue) { return Get(key, defaultValue); }
    static std::string GetString(const std::string& key, const std::string& defaultValue) { return Get(key, defaultValue); }
    static void SetInt(const std::string& key, int value) { Set(key, value); }
    static void SetFloat(const std::string& key, float value) { Set(key, value); }
    static void SetString(const std::string& key, const std::string& value) { Set(key, value); }

    static void Clear()
    {
        cached<int>.clear();
        cached<float>.clear();
        cached<std::string>.clear();
    }

    /// A key that is not in the store is kept with the default value of its first reader.
    template <class T> static T Get(const std::string& key, const T& defaultValue)
    {
        const auto found = cached<T>.find(key);
        return found != cached<T>.end() ? found->second : cached<T>[key] = Core::StoredValue<T>(key).Get(defaultValue);
    }
    template <class T> static void Set(const std::string& key, const T& value)
    {
        cached<T>[key] = value;
        Core::StoredValue<T>(key).Set(value);
    }

private:
    template <class T> static inline std::map<std::string, T> cached;
};

/// One value through the cache.
template <class T> class CachedValue
{
public:
    explicit CachedValue(std::string key) : key(std::move(key)) {}
    T Get(const T& defaultValue = {}) const { return PlayerPrefsCacher::Get(key, defaultValue); }
    void Set(const T& value) const { PlayerPrefsCacher::Set(key, value); }

private:
    std::string key;
};
using CachedIntPlayerPrefs = CachedValue<int>;
using CachedFloatPlayerPrefs = CachedValue<float>;
using CachedStringPlayerPrefs = CachedValue<std::string>;
using CachedDateTimePlayerPrefs = Core::StoredDate<CachedStringPlayerPrefs>;

}
