#pragma once

#include <string>

/// What log server and crash reports are told of the app and its device. The platform installs its answers at start-up.
struct AppFacts
{
    static inline std::string (*Identifier)() = [] { return std::string(); }; // "com.company.game"
    static inline std::string (*Version)() = [] { return std::string(); };
    static inline std::string (*OperatingSystem)() = [] { return std::string("Linux"); };
    static inline std::string (*DeviceModel)() = [] { return std::string("PC"); };
    static inline std::string (*Platform)() = [] { return std::string("LinuxPlayer"); }; // or "ANDROID", "IOS" (a Mac too)
    static inline std::string (*InstallTime)() = [] { return std::string(); };
    static inline std::string (*UserId)() = [] { return std::string(); }; // of the player's account, once he has one

    /// Only where there is such an id, on Android. It throws, saying what is missing.
    static inline std::string (*AdvertisingId)() = nullptr;

    /// The version that was installed first, with its prefix.
    static std::string InstallVersion();
};
