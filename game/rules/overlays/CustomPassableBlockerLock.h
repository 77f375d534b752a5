#pragma once

#include "game/rules/entities/KindToCome.h"

namespace Custom
{

class CustomPassableBlockerLock : public KindToCome
{
    ENTITY(CustomPassableBlockerLock)

public:
    enum class TYPE { Normal, Special };
    CustomPassableBlockerLock(int durability, TYPE type)
        : KindToCome(EntityIndex::PASSABLE_BLOCKER_LOCK, durability, int(type), Layer::LOCK)
    {}
};

}
