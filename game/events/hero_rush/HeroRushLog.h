#pragma once

#include "game/events/hero_rush/HeroRush.h"

namespace Custom
{

/// What analytics hears of the rush: each once a season.
class HeroRushLog
{
public:
    static void Started(const HeroRush& rush); // once he is in a group
    static void Finished(const HeroRush& rush); // before it is confirmed
};

}
