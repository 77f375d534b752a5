#pragma once

#include "engine/core/Describe.h"

namespace Q7NPlatform::Core
{

/// The app store for which a build is made.
NAMED_ENUM(StoreType, None, AppleStore, GoogleStore, AmazonStore, MacAppStore, WindowsStore, WindowsStandAlone, LinuxStandAlone)

struct StoreTypeExtensions
{
    using Texts = std::array<std::string_view, 8>; // by store type
    static constexpr Texts storeLabels{"none", "ios", "android", "amazon", "macosx", "windows", "windowsstandalone", "linux"};
    static constexpr Texts storeAbbr{"none", "ap", "go", "am", "ma", "ms", "windowsstandalone", "linux"};

    /// Empty for a number that is no store.
    static std::string ToLabel(StoreType key);
    static std::string ToAbbr(StoreType key);

    /// In any case of letters. A text that names no store is reported and gives None.
    static StoreType FromLabel(std::string_view argLabel);
    static StoreType FromAbbr(std::string_view argAbbr);
};

}
