#pragma once

#include "platform/ads/AdManager.h"
#include "tests/GameTest.h"

/// The first videos are there about a second after the first page; a popup that opens before offers none.
inline void WaitForAVideo(GameTest::Place where = GameTest::Place::current())
{
    GameTest::WaitUntil([] { return AdManager::Instance() && AdManager::Instance()->IsPossibleToShowVideo(); }, where);
}

/// After the tap on a video button. The game hears of the end a second later.
inline void WatchVideo(GameTest::Place where = GameTest::Place::current()) { GameTest::Tap("SheetPositive", where); }
inline void SkipVideo(GameTest::Place where = GameTest::Place::current()) { GameTest::Tap("SheetNegative", where); }
