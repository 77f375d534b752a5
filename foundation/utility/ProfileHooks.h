#pragma once

#include <string>

/// What the foundation asks of the player's profile. The platform installs its answers at start-up.
struct ProfileHooks
{
    static inline std::string (*Vid)() = [] { return std::string(); }; // the device's vendor identifier
    static inline bool (*IsEnableCheat)() = [] { return false; };
};
