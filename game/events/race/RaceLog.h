#pragma once

#include "game/events/race/Race.h"

namespace Custom
{

/// What analytics hears of the race.
class RaceLog
{
public:
    static void Joined(const Race& race); // mostly before his group is known
    static void Finished(const Race& race); // while he is still in its group
    static void SeasonEnded(const Race& race); // and he can race no more in it
};

}
