#pragma once

#include "engine/core/DateTime.h"
#include "engine/core/Describe.h"

namespace Vorteq
{

struct AlarmStyle
{
    bool isSoundEnabled = false, bigText = false;
    std::optional<std::string> pictureName, background;
};

/// The phone knows a notification by a small number. This knows which key has which, also after a restart. Nothing here throws:
/// a failure is logged and answered with false. What the phone refuses is only logged.
class Alarm
{
public:
    using Text = const std::string&;

    struct Entry
    {
        DESCRIBE_RECORD(Entry, key, index, title, msg)
        std::string key; // with the prefix
        int index = 0;
        std::string title, msg;
    };

    static constexpr const char *PREFIX = "VQ_ALARM_", *ListKey = "Alarm";

    /// Runs by itself at the first use. False when the stored list cannot be read.
    static bool Init();

    /// Each takes the place of the key's earlier alarm. A time that is not ahead of the device's clock schedules nothing.
    static bool Register(Text key, Text title, Text message, Engine::DateTime alarmTime, const AlarmStyle& style = {});
    static bool Register(Text key, Text title, Text message, double intervalHours, const AlarmStyle& style = {});

    static bool Unregister(Text key); // false when the key has none
    static bool AllUnregister();
    static int AlarmCount() { return int(Entrys().size()); }

private:
    static std::vector<Entry>& Entrys();
    static void Replace(Text key, Text title, Text message, Engine::DateTime date, const AlarmStyle& style);
    static int RegisterInternal(Text key, Text title, Text message, Engine::DateTime date, const AlarmStyle& style);
    static void UnregisterInternal(int index);
    static void WriteEntrys();

    [[clang::no_destroy]] static inline std::vector<Entry> entrys;
    static inline bool wasUsed = false;
};

}
