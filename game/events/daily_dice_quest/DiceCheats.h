#pragma once

#include "game/events/daily_dice_quest/DiceStage.h"

namespace Custom::DailyDiceQuest
{

/// What testers have in the main popup: how the throws stand, and throws that count for nothing. For others it hides the area.
void ShowPopupCheats(Node& area, DiceStage& stage);

}
