#pragma once

#include "game/rules/entities/KindToCome.h"

namespace Custom
{

class CustomTreasureGoal : public KindToCome
{
    ENTITY(CustomTreasureGoal)

public:
    enum class TYPE { Visible, Invisible };
    CustomTreasureGoal(Direction, TYPE type) : KindToCome(EntityIndex::TREASURE_GOAL, 0, int(type), Layer::TREASURE_GOAL) {}
};

}
