#pragma once

#include "game/events/common/SeasonEvent.h"
#include "ui_framework/makers/FeatureTest.h"

/// For test drivers: unless a season of the event is on, the clock goes on to where the next begins.
void GoToSeason(const SeasonEvent& event);
