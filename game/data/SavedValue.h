#pragma once

#include "engine/core/OrderedList.h"
#include "game/data/PlayerPrefsHelper.h"

namespace DataSync
{
/// As what a value lies in the player's store. The numbers are the cloud record's.
enum class DataType { Int = 0, Bool = 0, Float = 1, String = 2, DateTime = 2, JsonObject = 2 };
DESCRIBE_ENUM(DataType, Int, Float, String)
}

/// Whether a value follows the player to his other phones.
enum class SavedWhere { InCloud, OnPhone };
using enum SavedWhere;

/// A key of the player's store that one feature has declared. Those of the cloud save are found here.
class SavedKey
{
public:
    SavedKey(const SavedKey&) = delete;
    SavedKey& operator=(const SavedKey&) = delete;

    static std::vector<const SavedKey*> All() { return list.Answers(); }

    bool IsStored() const { return PlayerPrefsHelper::HasKey(Key); }
    void Forget() const { PlayerPrefsHelper::DeleteKey(Key); } // the default again

    const std::string Key;
    const SavedWhere Where;
    const DataSync::DataType Type;

protected:
    SavedKey(std::string key, SavedWhere where, DataSync::DataType type, std::source_location declared)
        : Key(std::move(key)), Where(where), Type(type), entry(list, 0, [this] { return this; }, declared)
    {}
    ~SavedKey() = default;

private:
    using List = Engine::OrderedList<const SavedKey*()>;

    static inline List list;
    List::Entry entry;
};

/// A value of the player's, declared once: its key, whether it goes into the cloud save, its default, and what is sound.
///
///     static inline SavedValue<int> Tier{"APPLES_TIER", InCloud, 0, Within<0, 19>};
///
///     if (Tier() < 3) Tier = 3;
///
/// It is read from the store each time, so nothing has to be read again after a sync. What indexes a table names its bounds: the number
/// may come from the cloud.
template <class T> class SavedValue final : public SavedKey
{
    using Prefs = PlayerPrefsHelper;
    using Sound = T (*)(T);

public:
    SavedValue(std::string key, SavedWhere where, T defaultValue = {}, Sound sound = [](T value) { return value; },
               std::source_location declared = std::source_location::current())
        : SavedKey(std::move(key), where, TypeInStore(), declared), defaultValue(std::move(defaultValue)), sound(sound)
    {}

    T operator()() const { return sound(Read()); }

    SavedValue& operator=(const T& value)
    {
        Write(sound(value));
        return *this;
    }
    SavedValue& operator+=(const T& more) { return *this = T((*this)() + more); }

private:
    static constexpr DataSync::DataType TypeInStore()
    {
        if (std::same_as<T, int> || std::same_as<T, bool>) return DataSync::DataType::Int;
        return std::same_as<T, float> ? DataSync::DataType::Float : DataSync::DataType::String;
    }

    T Read() const
    {
        if constexpr (std::same_as<T, bool>) return Prefs::GetBool(Key, defaultValue);
        else if constexpr (std::same_as<T, int>) return Prefs::GetInt(Key, defaultValue);
        else if constexpr (std::same_as<T, float>) return Prefs::GetFloat(Key, defaultValue);
        else if constexpr (std::same_as<T, std::string>) return Prefs::GetString(Key, defaultValue);
        else if constexpr (std::same_as<T, Engine::DateTime>) return Prefs::GetDateTime(Key, defaultValue);
        else return Prefs::Get<T>(Key, defaultValue);
    }
    void Write(const T& value) const
    {
        if constexpr (std::same_as<T, bool>) Prefs::SetBool(Key, value);
        else if constexpr (std::same_as<T, int>) Prefs::SetInt(Key, value);
        else if constexpr (std::same_as<T, float>) Prefs::SetFloat(Key, value);
        else if constexpr (std::same_as<T, std::string>) Prefs::SetString(Key, value);
        else if constexpr (std::same_as<T, Engine::DateTime>) Prefs::SetDateTime(Key, value);
        else Prefs::Set(Key, value);
    }

    const T defaultValue;
    const Sound sound;
};

template <auto Least, auto Most> constexpr auto Within(decltype(Least) value) { return std::clamp(value, Least, Most); }
