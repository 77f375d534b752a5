#pragma once

#include <string>
#include <vector>

namespace Optimization
{

/// Knows the weak devices. Nothing is remembered: each question looks at the device.
struct QualitySettingHandler
{
    static constexpr int LowRamSize = 3072, CheckRamSize = 4096, ExtraLowRamMemorySize = 2048; // megabytes

    static bool IsLowSpecAndroidDevice();
    static bool IsAdFreeTarget();
    static bool IsExtraLowRamMemory();

    /// A tester's switch that makes any device a weak one.
    static bool IsLowMemoryTestNow();
    static void SetLowMemoryTestNow(bool value);

    /// Whether all words of one of the targets occur in the device's name: "galaxy,a12".
    static bool ContainsDevice(const std::vector<std::string_view>& targets, std::string_view myDevice);
    static std::string LowerCaseDeviceModel();
};

}
