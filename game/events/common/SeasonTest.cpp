/*
 * Sets the clock's jump for tests so that the next season of an event is on.
 */
#include "game/events/common/SeasonTest.h"

#include "platform/time/ServerTime.h"

using Q7NModule::TimeUtility::ClientTime;

void GoToSeason(const SeasonEvent& event)
{
    constexpr int days = 40;
    if (event.Season.Current()) return;
    const std::optional<Season> next = event.Season.Dates.Of(event.Season.NextIndex(days));
    if (!next) throw std::runtime_error(fmt::format("no season of {} begins within {} days", event.Name, days));
    const DateTime now = PlayerPrefsHelper::Now().AddSeconds(-ClientTime::JumpSec()); // without the jump that this one replaces
    // Rounded up, since a fraction of a second cut off would stop the clock just before the start.
    ClientTime::SetJumpSec(std::max(int(std::ceil((next->start - now).TotalSeconds())), 0));
}
