#pragma once

#include <string>
#include <string_view>
#include <vector>

/// What the game has reported since it started, for testers. For others it keeps nothing. CustomLogDrawer shows it.
struct TesterLog
{
    enum class Kind { Custom, Marrowby, PushAlarm, All };

    static void Add(std::string_view message, Kind kind);
    static const std::vector<std::string>& Lines(Kind kind); // the oldest first
};
