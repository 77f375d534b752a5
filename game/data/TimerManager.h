#pragma once

#include "engine/core/DateTime.h"
#include "game/Prelude.h"

namespace Utility
{

/// The wording of every countdown.
struct TimerManager
{
    /// From then on the units follow the player's language.
    static void Initialize();
    /// A text that every countdown asks for each second; looked up once in each language.
    static std::string GetOrAddKey(std::string_view key);

    /// "2d 5h" from a day on, "05:07:09" from an hour on, else "07:09". There is no sign.
    static std::string TimeToString(TimeSpan span) { return ToStringByCommonFormat(span, false); }
    /// The same, but "05:07" from an hour on.
    static std::string TimeToShortString(TimeSpan span) { return ToStringByCommonFormat(span, true); }
    static std::string ToStringByCommonFormat(TimeSpan span, bool isShort = false);

    // In the player's language.
    static std::string DayUnit();
    static std::string HourUnit();
    static std::string MinuteUnit();
    static std::string SecondUnit();
};

}
