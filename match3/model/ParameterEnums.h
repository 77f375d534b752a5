#pragma once

#include "match3/model/Declarations.h"

namespace Gildrake
{

enum class HitAvailableType : int { Normal = 1, Splash = 2 };
enum class PathType : int { NONE = -1, BEGIN, MIDDLE, END, SINGLE };
enum class LineDirection : int { ALL = -2, RANDOM = -1, HORIZONTAL = 0, VERTICAL = 1, END = 2 };
enum class CameraType : int { STATIC, CHASE_MISSION };
enum class SearchDirection : int { DOWN_TO_TOP, TOP_TO_DOWN, LEFT_TO_RIGHT, RIGHT_TO_LEFT };
enum class NormalPieceColorPriority : int { NONE, LOW, HIGH };

DESCRIBE_ENUM(HitAvailableType, Normal, Splash)
DESCRIBE_ENUM(PathType, NONE, BEGIN, MIDDLE, END, SINGLE)
DESCRIBE_ENUM(LineDirection, ALL, RANDOM, HORIZONTAL, VERTICAL, END)
DESCRIBE_ENUM(CameraType, STATIC, CHASE_MISSION)
DESCRIBE_ENUM(SearchDirection, DOWN_TO_TOP, TOP_TO_DOWN, LEFT_TO_RIGHT, RIGHT_TO_LEFT)
DESCRIBE_ENUM(NormalPieceColorPriority, NONE, LOW, HIGH)

}
