/*
 * A treasure goal that keeps its type in the base class's display type, so there is no second
 * field to disagree.
 */
#pragma once

#include "game/Prelude.h"
#include "match3/gimmicks/Treasure.h"

namespace Custom
{

class CustomTreasureGoal : public TreasureGoal
{
    ENTITY(CustomTreasureGoal)

public:
    enum class TYPE { Visible, Invisible };
    CustomTreasureGoal(Gildrake::Direction direction, TYPE type) : TreasureGoal(direction) { SetDisplayType(int(type)); }
    TYPE Type() const { return TYPE(DisplayType()); }
};

}
