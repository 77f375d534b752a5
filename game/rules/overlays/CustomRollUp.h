#pragma once

#include "game/rules/entities/KindToCome.h"

namespace Custom
{

class CustomRollUp : public KindToCome
{
    ENTITY(CustomRollUp)

public:
    enum class EntityType { Normal, Churros, Regenerate };
    explicit CustomRollUp(EntityType type) : KindToCome(EntityIndex::ROLL_UP, 0, int(type), Layer::PASS_THROUGH) {}
    PathType Type() const { return PathType::NONE; }
};

}
