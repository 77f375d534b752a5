/*
 * Carries out what Alarm decides, on the phone or as log lines only. Alarm picks one of the two
 * structs at compile time and calls it by name, so both need the same static functions. The
 * Android one passes each request to LocalNotification and logs refusals and exceptions instead of
 * returning them, so Alarm's list does not depend on the phone's answer.
 */
#include "platform/notifications/AlarmBackends.h"

#include "engine/device/Notifications.h"
#include "foundation/logging/Q7NLogger.h"

namespace Vorteq
{

using Engine::LocalNotification;
using Q7NPlatform::Diagnostics::Assertion, Q7NPlatform::Diagnostics::Q7NLogger;

void AlarmAndroid::Register(int index, Alarm::Text title, Alarm::Text message, Engine::DateTime date, const AlarmStyle& style)
{
    Assertion::Check(!title.empty(), "AlarmAndroid.Register title instance is null or empty");
    Assertion::Check(!message.empty(), "AlarmAndroid.Register messgae instance is null or empty");
    Engine::Guard([&]
    {
        const std::string time = date.ToString(LocalNotification::TimeFormat);
        // The message goes before the title here, the reverse of this method's own parameters;
        // both are strings, so a swap would still compile. The index is the number that cancelling
        // uses later.
        const bool isScheduled = LocalNotification::instance().registNotification(message, title, time, style.isSoundEnabled, index,
                                                                                  style.bigText, style.pictureName, style.background);
        Q7NLogger::Log("AlarmRegister : {}  ({} - {})", isScheduled ? "Success" : "Fail", title, time);
    });
}

void AlarmAndroid::Unregister(std::span<const Alarm::Entry> entries, int index)
{
    // The index is only checked; what gets cancelled is decided by the entries, and with none of
    // them nothing is logged as failed.
    Assertion::Check(index >= 0, "AlarmAndroid.Unregister index instance is less than 0");
    if (const int failCount = UnregisterEntries(entries); failCount > 0) Q7NLogger::Log("AlarmUnregister failCnt : {0}", failCount);
}

void AlarmAndroid::AllUnregister(std::span<const Alarm::Entry> entries)
{
    if (const int failCount = UnregisterEntries(entries); failCount > 0) Q7NLogger::Log("AllUnregister failCnt : {0}", failCount);
}

int AlarmAndroid::UnregisterEntries(std::span<const Alarm::Entry> entries)
{
    int failCount = 0;
    for (const Alarm::Entry& entry : entries)
    {
        // Guarded one by one, so that an exception for one entry counts as its failure and the
        // rest are still cancelled.
        const bool isCancelled = Engine::Guard([&] { return LocalNotification::instance().unregistNotification(entry.index); });
        Q7NLogger::Log("AlarmUnregister : {}", isCancelled ? "Success" : "Fail");
        failCount += !isCancelled;
    }
    return failCount;
}

// Alarm keeps its list and store entries around these calls too, so its count and keys work
// without a phone.
void AlarmDummy::Register(int, Alarm::Text, Alarm::Text, Engine::DateTime, const AlarmStyle&) { Q7NLogger::Log("Vorteq.Alarm - Register"); }
void AlarmDummy::Unregister(std::span<const Alarm::Entry>, int) { Q7NLogger::Log("Vorteq.Alarm - Unregister"); }
void AlarmDummy::AllUnregister(std::span<const Alarm::Entry>) { Q7NLogger::Log("Vorteq.Alarm - AllUnregister"); }

}
