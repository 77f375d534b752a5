#pragma once

#include "game/rules/entities/KindToCome.h"

namespace Custom
{

class CustomSpread : public KindToCome
{
    ENTITY(CustomSpread)

public:
    CustomSpread() : KindToCome(EntityIndex::SPREAD, 0, 0, Layer::SPREAD) {}
};

}
