#pragma once

#include <string>
#include <string_view>

namespace Q7NModule::Utility
{

enum class DebugColor { Cyan, Lime, Yellow, White, Orange, Purple, Red };

/// Lines that developers look for on the console, whatever the logger's level. A stored banner can go before each.
struct ColoredDebug
{
    static bool EnablePrefix();
    static void SetEnablePrefix(bool value);
    static std::string Prefix();
    static void SetPrefix(std::string_view value);

    static void Log(std::string_view message, DebugColor color);
    static void Log(std::string_view message, std::string_view colorCode);

    /// Six hexadecimal digits. A colour that there is not is logged and has none.
    static std::string GetHtmlColorCode(DebugColor color);
};

/// What WrapLog puts around log texts.
struct GlobalLogWrapper
{
    static inline std::string Prefix, Postfix;
    static void Reset()
    {
        Prefix.clear();
        Postfix.clear();
    }
};

}
