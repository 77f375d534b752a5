/*
 * Names the pages, among them those that a LevelKind plays on and returns to.
 */
#pragma once

#include "engine/core/Describe.h"

NAMED_ENUM(PageType, None, Level, Play, Edit, MiniGame, MiniGame2, Match3DPlay, Match3DLevelEdit, Match3DSizeEdit, Match3DLevel)
