#pragma once

#include "game/rules/entities/PlainPieceCollector.h"
#include "match3/gimmicks/RectLocks.h"

namespace Custom
{

/// Sweet paper over some of the board, with a jar that wants pieces of its colour.
class CustomCollectColorLock : public PlainPieceCollector<CollectColorLock>
{
    ENTITY(CustomCollectColorLock)

public:
    CustomCollectColorLock(int durability, ColorIndex color) : PlainPieceCollector(durability, color) {}
};

}
