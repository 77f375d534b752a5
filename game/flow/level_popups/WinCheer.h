#pragma once

#include "game/levels/GameEndResult.h"
#include "match3/model/IGameController.h"

/// How much of a feast a win is. Most are a short cheer; what was hard to get is told by its name.
enum class WinCheer { Short, HardLevel, Narrow, Streak };

/// Once the win is booked.
WinCheer CheerFor(const Custom::GameEndResult& win);

/// With this one. It is the number on the badge of his streak, as soon as he has one.
int WinsInARow();

/// Whether a lost level lacked little.
bool WasClose(const Gildrake::IGameController& level);

/// For pictures of the screens: the level at hand lacks so many of each goal.
void PretendLeft(int count);
