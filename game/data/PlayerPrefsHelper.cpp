#include "game/data/PlayerPrefsHelper.h"

#include "engine/store/Store.h"

using namespace Engine;

static constexpr std::string_view dateFormat = "yyyy/MM/dd HH:mm:ss";

static DateTime GetDate(std::string_view key)
{
    return DateTime::ParseExact(Store::Main().GetString(key), dateFormat).value_or(DateTime()).Date();
}
static DateTime MondayOf(DateTime date) { return date.AddDays(-((date.DayOfWeek() + 6) % 7)); }

DateTime PlayerPrefsHelper::Today() { return DateTime::Today(); }
bool PlayerPrefsHelper::GetBool(std::string_view key, bool defaultValue) { return Store::Main().GetInt(key, defaultValue) == 1; }
void PlayerPrefsHelper::SetBool(std::string_view key, bool value) { Store::Main().SetInt(key, value); }
bool PlayerPrefsHelper::GetDidToday(std::string_view key) { return GetDate(key) == Today(); }

bool PlayerPrefsHelper::GetDidThisWeek(std::string_view key)
{
    const DateTime date = GetDate(key);
    return date.Year() >= 2000 && Today().Year() >= 2000 && MondayOf(date) == MondayOf(Today());
}

void PlayerPrefsHelper::SetDidToday(std::string_view key, bool value)
{
    Store::Main().SetString(key, (value ? Today() : DateTime()).ToString(dateFormat));
}

void PlayerPrefsHelper::DeleteKey(std::string_view key) { Store::Main().DeleteKey(key); }
