#pragma once

#include "platform/notifications/Alarm.h"

namespace Vorteq
{

/// Alarms by way of the app's Java class. What it throws is logged.
struct AlarmAndroid
{
    static void Register(int index, Alarm::Text title, Alarm::Text message, Engine::DateTime date, const AlarmStyle& style);
    static void Unregister(std::span<const Alarm::Entry> entries, int index);
    static void AllUnregister(std::span<const Alarm::Entry> entries);

private:
    static int UnregisterEntries(std::span<const Alarm::Entry> entries); // how many the phone refused
};

/// For systems without notifications.
struct AlarmDummy
{
    static void Register(int index, Alarm::Text title, Alarm::Text message, Engine::DateTime date, const AlarmStyle& style);
    static void Unregister(std::span<const Alarm::Entry> entries, int index);
    static void AllUnregister(std::span<const Alarm::Entry> entries);
};

}
