/*
 * Answers three separate questions: the store the app was made for, read from PlatformContext; the
 * system it runs on, read from Phone; and the system it was built for, fixed at compile time by
 * Define. The private Is overloads do the first two comparisons, and methods such as
 * IsRuntimeGoogleStore join both.
 */
#pragma once

#include "engine/device/Phone.h"
#include "foundation/utility/Define.h"
#include "platform/core/PlatformContext.h"

namespace Q7NPlatform::Core
{

/// For which store and system the app was made, and on which it runs.
class ApplicationUtil
{
    using Runtime = Engine::RuntimePlatform;
    using Define = Q7NModule::Utility::Define;

public:
    static bool IsGoogleStore() { return Is(StoreType::GoogleStore); }
    static bool IsAmazonStore() { return Is(StoreType::AmazonStore); }
    static bool IsAppleStore() { return Is(StoreType::AppleStore); }
    static bool IsMacAppStore() { return Is(StoreType::MacAppStore); }
    static bool IsWindowsStore() { return Is(StoreType::WindowsStore); }
    static bool IsWindowsStandAlone() { return Is(StoreType::WindowsStandAlone); }
    static bool IsLinuxStandAlone() { return Is(StoreType::LinuxStandAlone); }
    static bool HasNotStore() { return Is(StoreType::None); }

    static bool IsRuntimeAndroid() { return Is(Runtime::Android); }
    static bool IsRuntimeIOS() { return Is(Runtime::IPhonePlayer); }
    static bool IsRuntimeOSX() { return Is(Runtime::OSXPlayer); }
    static bool IsRuntimeLinux() { return Is(Runtime::LinuxPlayer); }
    static bool IsRuntimeWindows()
    {
        // Windows may report one of four runtimes, the WSA ones by processor type, so a test for
        // WindowsPlayer alone would miss three of them.
        return Is(Runtime::WindowsPlayer) || Is(Runtime::WSAPlayerX86) || Is(Runtime::WSAPlayerX64) || Is(Runtime::WSAPlayerARM);
    }

    // True only where system and store agree: on Android with AmazonStore, IsRuntimeAmazonStore is
    // true and IsRuntimeGoogleStore false.
    static bool IsRuntimeGoogleStore() { return IsRuntimeAndroid() && IsGoogleStore(); }
    static bool IsRuntimeAmazonStore() { return IsRuntimeAndroid() && IsAmazonStore(); }
    static bool IsRuntimeAppleStore() { return IsRuntimeIOS() && IsAppleStore(); }
    static bool IsRuntimeMacAppStore() { return IsRuntimeOSX() && IsMacAppStore(); }
    static bool IsRuntimeWindowsStore() { return IsRuntimeWindows() && IsWindowsStore(); }

    /// The app's name on the maker's servers: the last word of its identifier.
    static std::string GetRepositoryId()
    {
        const std::string identifier = Engine::Phone::Get().AppIdentifier();
        // "com.maker.game" has its last dot at 9, so this takes from 10 on: "game". Without a dot
        // rfind gives npos, npos + 1 wraps to 0 and the whole identifier is returned.
        return identifier.substr(identifier.rfind('.') + 1);
    }

    // Usable in constant expressions, unlike the IsRuntime methods, which ask Phone at each call.
    static constexpr bool IsAndroid() { return Define::IS_ANDROID; }
    static constexpr bool IsIOS() { return Define::IS_IOS; }
    static constexpr bool IsOSX() { return Define::Target == Define::BuildTarget::OSX; }
    static constexpr bool IsWindows() { return Define::Target == Define::BuildTarget::Windows; }
    static constexpr bool IsLinux() { return Define::Target == Define::BuildTarget::Linux; }

private:
    static bool Is(StoreType store) { return Vorteq::PlatformContext::storeType() == store; }
    static bool Is(Runtime runtime) { return Engine::Phone::Get().Runtime() == runtime; }
};

}
