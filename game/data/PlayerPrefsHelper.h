#pragma once

#include "engine/core/DateTime.h"

#include <string_view>

/// Values in the player's store that the game's features share: flags, and days on which something was done.
struct PlayerPrefsHelper
{
    static Engine::DateTime Today(); // the player's local date

    static bool GetBool(std::string_view key, bool defaultValue = false);
    static void SetBool(std::string_view key, bool value);

    static bool GetDidToday(std::string_view key);
    static bool GetDidThisWeek(std::string_view key); // a week begins on Monday
    static void SetDidToday(std::string_view key, bool value);
    static void DeleteKey(std::string_view key);
};
