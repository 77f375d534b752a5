#pragma once

#include "game/levels/LevelKind.h"

/// The one road into a level and out of it, for the lobby, popups and events alike:
///     LevelRoad::Start(PlayPageParam::OfLevel(12));
class LevelRoad
{
public:
    /// Plays it on the page of its kind: the one that is shown, or behind the loading screen. False for an empty one, which is reported.
    static bool Start(Ref<Custom::PlayPageParam> level);

    /// Shows what comes after a level, and goes where that leads. The last popup also closes when somebody else starts a level or changes
    /// the page, and then there is nothing left to do.
    static Task<> FollowPopups(Custom::LevelKind::Popups show, Custom::GameEndResult result, Cancellation::Token whileInLevel);

    /// From a level that is over, or given up.
    static void GoOn(const Custom::PlayPageParam& played, Custom::WayOn way);
};
