#pragma once

#include "game/levels/LevelKind.h"

/// The one road into a level and out of it, for the lobby, popups and events alike:
///     LevelRoad::Start(PlayPageParam::OfLevel(12));
class LevelRoad
{
public:
    /// Plays it on the page of its kind: the one that is shown, or behind the loading screen. False for an empty one, which is reported.
    static bool Start(Engine::Ref<Custom::PlayPageParam> level);

    /// From a level that is over, or given up.
    static void GoOn(const Custom::PlayPageParam& played, Custom::WayOn way);
};
