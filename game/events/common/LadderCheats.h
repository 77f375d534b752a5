#pragma once

#include "game/events/common/LadderEvent.h"
#include "game/lobby/CheatElements.h"

/// What testers read of an event's dates: those of the season that is on, or of the next.
Season SeasonForTesters(const SeasonEvent& event);
std::string DatesOf(const Season& season); // 25/01/31 - 25/02/27

/// What testers can do to a ladder event:
///     const ListEntry cheats(CheatElements::All, CheatGroup::ZurIvore, [] { return LadderCheats(event); });
std::vector<PanelRow> LadderCheats(LadderEvent& event);
