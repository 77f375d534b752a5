#pragma once

#include "game/rules/entities/KindToCome.h"

namespace Custom
{

class CustomNormalShade : public KindToCome
{
    ENTITY(CustomNormalShade)

public:
    enum class Type { Normal, Special, NormalBlue };
    CustomNormalShade(int durability, Type type) : KindToCome(EntityIndex::NORMAL_SHADE, durability, int(type), Layer::SHADE) {}
};

}
