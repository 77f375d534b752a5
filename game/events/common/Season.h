#pragma once

#include "engine/core/DateTime.h"
#include "game/Prelude.h"

#include <functional>

/// One round of an event, in local time on the trusted clock.
struct Season
{
    int index = -1;
    DateTime start, end;
};

/// The dates of an event: which season a moment lies in, and what season has a number. Both are computed, so any event can be asked for
/// any time. Whether a season still holds its last moment is the event's own affair.
struct Seasons
{
    std::function<std::optional<Season>(DateTime)> At;
    std::function<std::optional<Season>(int)> Of; // any number: it may come from the cloud

    /// From the first start on, one in each period: Every(first, TimeSpan::FromDays(7), TimeSpan::FromDays(4)) is four days a week.
    static Seasons Every(DateTime firstStart, TimeSpan period, TimeSpan length);
};

/// How the player stands in a season. What the lobby shows of an event follows from it.
NAMED_ENUM(SeasonPhase, Closed, // there is nothing to begin, to play or to get
           Locked, // the player has not cleared enough levels
           MayBegin, Running,
           Owing, // over, but what was earned in it is still to be settled
           Settled)
