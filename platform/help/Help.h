#pragma once

#include <functional>
#include <string>

namespace Q7NPlatform
{

/// The help desk, whichever service stands behind it. Nothing here throws: a failure is logged and answered with false.
struct Help
{
    static bool ShowHelp(); // the questions that many have
    static bool ShowContact(); // the conversation with support

    /// What support sees of the player at each opening from now on.
    static bool SetCustomMetaData(const std::string& metaKey, const std::string& metaValue);

    // The service sets these.
    [[clang::no_destroy]] static inline std::function<void()> OnShowHelp, OnShowContact;
    [[clang::no_destroy]] static inline std::function<void(const std::string& key, const std::string& value)> OnSetCustomMetaData;
};

}
