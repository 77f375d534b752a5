/*
 * Named choices that parameter records store and path code branches on.
 */
#pragma once

#include "match3/model/Declarations.h"

namespace Gildrake
{

/* Has no enumerator for 0, so a value-initialized HitAvailableType is neither Normal nor Splash. */
NAMED_ENUM(HitAvailableType, Normal = 1, Splash = 2)
NAMED_ENUM(PathType, NONE = -1, BEGIN, MIDDLE, END, SINGLE)
NAMED_ENUM(LineDirection, ALL = -2, RANDOM = -1, HORIZONTAL = 0, VERTICAL = 1, END = 2)
NAMED_ENUM(CameraType, STATIC, CHASE_MISSION)
NAMED_ENUM(SearchDirection, DOWN_TO_TOP, TOP_TO_DOWN, LEFT_TO_RIGHT, RIGHT_TO_LEFT)
NAMED_ENUM(NormalPieceColorPriority, NONE, LOW, HIGH)

}
