#pragma once

#include "game/rules/entities/KindToCome.h"

namespace Custom
{

class CustomDurableCover : public KindToCome
{
    ENTITY(CustomDurableCover)

public:
    enum class Type { Fixed, Movable };
    CustomDurableCover(Type type, int durability) : KindToCome(EntityIndex::DURABLE_COVER, durability, int(type), Layer::COVER) {}
    Type EntityType() const { return Type(DisplayType()); }
};

}
