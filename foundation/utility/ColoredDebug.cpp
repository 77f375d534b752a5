/*
 * Writes messages to the engine's log, each after a banner line when that is switched on. The
 * switch and the banner's text lie in the store under two keys and are read at the time of the
 * message, so a change shows at the next one.
 */
#include "foundation/utility/ColoredDebug.h"

#include "engine/store/Store.h"

namespace Q7NModule::Utility
{

using Engine::Store;

static constexpr std::string_view enableKey = "ColoredDebug_EnablePrefix", prefixKey = "ColoredDebug_Prefix";

bool ColoredDebug::EnablePrefix() { return Store::Main().GetInt(enableKey) == 1; }
// Stores true as 1, the one value that EnablePrefix takes for on.
void ColoredDebug::SetEnablePrefix(bool value) { Store::Main().SetInt(enableKey, value); }
std::string ColoredDebug::Prefix() { return Store::Main().GetString(prefixKey, "#####################"); }
void ColoredDebug::SetPrefix(std::string_view value) { Store::Main().SetString(prefixKey, value); }

void ColoredDebug::Log(std::string_view message, DebugColor color) { Log(message, GetHtmlColorCode(color)); }

void ColoredDebug::Log(std::string_view message, std::string_view colorCode)
{
    if (EnablePrefix()) Engine::Log::Info(Prefix());
    Engine::Log::Info(message);
}

std::string ColoredDebug::GetHtmlColorCode(DebugColor color)
{
    // In the order of DebugColor, whose value is the index: Lime is 1 and gives 00FF22. A new
    // colour needs its code at the same place.
    static constexpr std::array codes{"00FFFF", "00FF22", "FFFF00", "FFFFFF", "FAD656", "C99BFF", "D77265"};
    return Engine::Guard([&]
    {
        // The cast makes a negative value huge, so one comparison covers both ends.
        if (size_t(color) >= codes.size()) throw std::out_of_range("color");
        return std::string(codes[size_t(color)]);
    });
}

}
