#pragma once

#include "game/rules/entities/KindToCome.h"

namespace Custom
{

class CustomCollectColorLock : public KindToCome
{
    ENTITY(CustomCollectColorLock)

public:
    CustomCollectColorLock(int durability, ColorIndex) : KindToCome(EntityIndex::COLLECT_COLOR_LOCK, durability, 0, Layer::LOCK) {}
};

}
