/*
 * Gives each text key a small number under which its alarm is scheduled, and remembers both.
 * Registering cancels the key's earlier alarm, takes the lowest free number, passes the alarm to
 * AlarmBackend, and saves the list and the key's number in the Store. The list is static and has
 * no lock, so calls must not overlap. Entrys() loads it at first use; code that names entrys
 * directly relies on an earlier call of that.
 */
#include "platform/notifications/Alarm.h"

#include "engine/core/Format.h"
#include "engine/store/Store.h"
#include "foundation/logging/Q7NLogger.h"
#include "foundation/utility/Define.h"
#include "platform/core/json/JsonConverter.h"
#include "platform/notifications/AlarmBackends.h"
#include "platform/notifications/NotificationHelper.h"

namespace Vorteq
{

using Engine::DateTime, Engine::Store;
using Q7NPlatform::Diagnostics::Assertion, Q7NPlatform::Diagnostics::Q7NLogger, Q7NPlatform::Q7KXConfig::JsonConverter;
using AlarmBackend = std::conditional_t<Q7NModule::Utility::Define::IS_ANDROID, AlarmAndroid, AlarmDummy>;

static void CheckAlarmTexts(Alarm::Text key, Alarm::Text title, Alarm::Text message)
{
    Assertion::Check(!key.empty(), "Alarm.Register key instance is null or empty");
    Assertion::Check(!title.empty(), "Alarm.Register title instance is null or empty");
    Assertion::Check(!message.empty(), "Alarm.Resgister message instance is null or empty");
}

std::vector<Alarm::Entry>& Alarm::Entrys()
{
    // The flag is set before Init runs, so loading is tried once per run; if it fails, the list
    // starts empty.
    if (std::exchange(wasUsed, true)) return entrys;
    Q7NLogger::Log("Alarm static initializer called");
    Init();
    return entrys;
}

bool Alarm::Init()
{
    Q7NPlatform::LocalNotification::NotificationHelper::Init();
    if (!Store::Main().HasKey(ListKey)) return true;
    const std::string stored = Store::Main().GetString(ListKey);
    if (!Q7NPlatform::Json::JsonValidator::Validate(stored)) return false;
    return Engine::Guard([&] { return entrys = JsonConverter::Read<std::vector<Entry>>(stored), true; });
}

void Alarm::WriteEntrys() { Store::Main().SetString(ListKey, JsonConverter::Serialize(entrys)); }

bool Alarm::Register(Text key, Text title, Text message, DateTime alarmTime, const AlarmStyle& style)
{
    CheckAlarmTexts(key, title, message);
    // A time that has already come counts as success and leaves the key's earlier alarm as it is.
    return alarmTime <= DateTime::Now() || Engine::Guard([&] { return Replace(key, title, message, alarmTime, style), true; });
}

bool Alarm::Register(Text key, Text title, Text message, double intervalHours, const AlarmStyle& style)
{
    CheckAlarmTexts(key, title, message);
    return Engine::Guard([&] { return Replace(key, title, message, DateTime::Now().AddHours(intervalHours), style), true; });
}

void Alarm::Replace(Text key, Text title, Text message, DateTime date, const AlarmStyle& style)
{
    // Must come first: it frees the old number for reuse, and after SetInt it would delete the
    // number just written.
    Unregister(key);
    Store::Main().SetInt(PREFIX + key, RegisterInternal(PREFIX + key, title, message, date, style));
}

int Alarm::RegisterInternal(Text key, Text title, Text message, DateTime date, const AlarmStyle& style)
{
    // The search below needs the entries in order of index, while a filled gap is appended at the
    // end. With 0, 1 and 3 in use it stops at position 2, where index 3 stands, and gives 2.
    std::ranges::stable_sort(Entrys(), {}, &Entry::index);
    int index = 0;
    while (index < std::ssize(entrys) && entrys[size_t(index)].index == index) ++index;

    Q7NLogger::Log(
        Engine::Format("Alarm.Register index : {0} title:{1} message:{2} date:{3} isSoundEnabled:{4} bigText:{5} pictureName:{6}", index,
                       title, message, date.ToString(), style.isSoundEnabled, style.bigText, style.pictureName.value_or("")));
    entrys.push_back({key, index, title, message});
    AlarmBackend::Register(index, title, message, date, style);
    WriteEntrys();
    return index;
}

bool Alarm::Unregister(Text key)
{
    if (!Store::Main().HasKey(PREFIX + key)) return false;
    UnregisterInternal(Store::Main().GetInt(PREFIX + key));
    // Only now, since the number to cancel was read from this key.
    Store::Main().DeleteKey(PREFIX + key);
    return true;
}

void Alarm::UnregisterInternal(int index)
{
    // Moves the entries to cancel behind the others, which keep their order; the range stays valid
    // until the erase.
    const auto cancelled = std::ranges::stable_partition(Entrys(), [&](const Entry& entry) { return entry.index != index; });
    Q7NLogger::Log("Alarm.Unregister index:{}", index);
    AlarmBackend::Unregister(cancelled, index);
    entrys.erase(cancelled.begin(), cancelled.end());
    WriteEntrys();
}

bool Alarm::AllUnregister()
{
    Q7NLogger::Log("Alarm.AllUnregister");
    // The backend reads the entries, so the list is emptied only afterwards. Their keys already
    // carry the prefix and so are the store keys.
    AlarmBackend::AllUnregister(Entrys());
    for (const Entry& entry : std::exchange(entrys, {}))
        if (entry.key.starts_with(PREFIX)) Store::Main().DeleteKey(entry.key);
    WriteEntrys();
    return true;
}

}
