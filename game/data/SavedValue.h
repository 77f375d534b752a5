#pragma once

#include "engine/core/OrderedList.h"
#include "game/data/PlayerPrefsHelper.h"

namespace DataSync
{
/// As what a value lies in the player's store. The numbers are the cloud record's.
NAMED_ENUM(DataType, Int = 0, Bool = 0, Float = 1, String = 2, DateTime = 2, JsonObject = 2)
}

/// Whether a value follows the player to his other phones.
enum class SavedWhere { InCloud, OnPhone };
using enum SavedWhere;

/// A key of the player's store, and what lies there. Those that features have declared are found here, for the cloud save.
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
    SavedKey(std::string key, DataSync::DataType type) : Key(std::move(key)), Where(OnPhone), Type(type) {}
    SavedKey(std::string key, SavedWhere where, DataSync::DataType type, std::source_location declared)
        : Key(std::move(key)), Where(where), Type(type), entry(std::in_place, list, 0, [this] { return this; }, declared)
    {}
    ~SavedKey() = default;

private:
    using List = OrderedList<const SavedKey*()>;

    static inline List list;
    std::optional<List::Entry> entry;
};

/// A value of the player's whose key is made when it is needed: one for each booster, or for each season. If it travels to his other
/// phones, a DataSyncTarget says so.
///
///     static ValueAt<bool> HasSeen(BoosterType type) { return ValueAt<bool>("HAS_SEEN_" + NameOf(type)); }
///
///     if (!HasSeen(type)()) HasSeen(type) = true;
template <class T> class ValueAt : public SavedKey
{
    using Prefs = PlayerPrefsHelper;
    static constexpr bool IsDate = std::same_as<T, DateTime>;

public:
    using Sound = T (*)(T);

    explicit ValueAt(std::string key, T defaultValue = {})
        : SavedKey(std::move(key), TypeInStore()), defaultValue(std::move(defaultValue)), sound(AsItIs)
    {}

    T operator()() const { return sound(Read()); }

    const ValueAt& operator=(const T& value) const
    {
        Write(sound(value));
        return *this;
    }
    const ValueAt& operator+=(const T& more) const { return *this = T((*this)() + more); }

    // What is done once a day, or a week, has the date when it was done last. The game's clock decides.
    bool IsToday() const requires IsDate { return Prefs::GetDidToday(Key); }
    bool IsThisWeek() const requires IsDate { return Prefs::GetDidThisWeek(Key); }
    void SetToday() const requires IsDate { Prefs::SetDidToday(Key); }
    void SetNow() const requires IsDate { Prefs::SetDidNow(Key); }

protected:
    ValueAt(std::string key, SavedWhere where, T defaultValue, Sound sound, std::source_location declared)
        : SavedKey(std::move(key), where, TypeInStore(), declared), defaultValue(std::move(defaultValue)), sound(sound)
    {}
    static T AsItIs(T value) { return value; }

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
        else if constexpr (IsDate) return Prefs::GetDateTime(Key, defaultValue);
        else return Prefs::Get<T>(Key, defaultValue);
    }
    void Write(const T& value) const
    {
        if constexpr (std::same_as<T, bool>) Prefs::SetBool(Key, value);
        else if constexpr (std::same_as<T, int>) Prefs::SetInt(Key, value);
        else if constexpr (std::same_as<T, float>) Prefs::SetFloat(Key, value);
        else if constexpr (std::same_as<T, std::string>) Prefs::SetString(Key, value);
        else if constexpr (IsDate) Prefs::SetDateTime(Key, value);
        else Prefs::Set(Key, value);
    }

    const T defaultValue;
    const Sound sound;
};

/// A value of the player's, declared once: its key, whether it goes into the cloud save, its default, and what is sound.
///
///     static inline SavedValue<int> Tier{"APPLES_TIER", InCloud, 0, Within<0, 19>};
///
///     if (Tier() < 3) Tier = 3;
///
/// It is read from the store each time, so nothing has to be read again after a sync. What indexes a table names its bounds: the number
/// may come from the cloud.
template <class T> class SavedValue final : public ValueAt<T>
{
public:
    SavedValue(std::string key, SavedWhere where, T defaultValue = {}, typename ValueAt<T>::Sound sound = ValueAt<T>::AsItIs,
               std::source_location declared = std::source_location::current())
        : ValueAt<T>(std::move(key), where, std::move(defaultValue), sound, declared)
    {}
    using ValueAt<T>::operator=;
};

/// How often something was done today. The next day begins at 0.
class CountToday
{
public:
    explicit CountToday(const std::string& key) : Count(key), Day(PlayerPrefsHelper::GetLastCheckTimeKey(key)) {}

    int operator()() const { return PlayerPrefsHelper::GetCountToday(Count.Key); }
    void operator=(int count) const { PlayerPrefsHelper::SetCountToday(Count.Key, count); }
    void operator+=(int more) const { PlayerPrefsHelper::AddCountToday(Count.Key, more); }

    const ValueAt<int> Count; // of that day
    const ValueAt<DateTime> Day;
};

template <auto Least, auto Most> constexpr auto Within(decltype(Least) value) { return std::clamp(value, Least, Most); }
