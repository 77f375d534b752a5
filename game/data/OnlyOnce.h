#pragma once

#include <functional>
#include <string_view>

/// True the first time for a key. The key is spent before the action runs; an action that fails is logged and makes the answer false.
struct OnlyOnce
{
    // Once ever. These two share their keys.
    static bool IsOnlyOnce(std::string_view key);
    static bool DoOnlyOnce(std::string_view key, const std::function<void()>& action = {});

    /// Once until the game is started again.
    static bool DoOnlyOnceThisSession(std::string_view key, const std::function<void()>& action = {});
};
