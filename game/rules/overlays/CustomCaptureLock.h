#pragma once

#include "game/rules/entities/KindToCome.h"

namespace Custom
{

class CustomCaptureLock : public KindToCome
{
    ENTITY(CustomCaptureLock)

public:
    enum class TYPE { R1X1, R2X2 };
    CustomCaptureLock(int durability, TYPE type) : KindToCome(EntityIndex::CAPTURE_LOCK, durability, int(type), Layer::LOCK) {}
};

}
