#pragma once

#include "game/events/common/LadderEvent.h"
#include "game/lobby/CheatElements.h"

/// What testers can do to a ladder event:
///     const ListEntry cheats(CheatElements::All, CheatGroup::ZurIvore, [] { return LadderCheats(event); });
std::vector<PanelRow> LadderCheats(LadderEvent& event);
PanelRow EarnCheat(LadderEvent& event); // the one of them that other events have too
