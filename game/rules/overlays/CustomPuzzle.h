#pragma once

#include "game/rules/entities/KindToCome.h"

namespace Custom
{

class CustomPuzzle : public KindToCome
{
    ENTITY(CustomPuzzle)

public:
    CustomPuzzle(int /*width*/, int /*height*/) : KindToCome(EntityIndex::PUZZLE, 0, 0, Layer::PUZZLE) {}
};

}
