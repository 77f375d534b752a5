/*
 * Hands the capture piece's index to KindToCome, with durability 0 and the caller's display type.
 */
#pragma once

#include "game/rules/entities/KindToCome.h"

namespace Custom
{

class CustomCapturePiece : public KindToCome
{
    ENTITY(CustomCapturePiece)

public:
    explicit CustomCapturePiece(int displayType) : KindToCome(EntityIndex::CAPTURE_PIECE, 0, displayType) {}
};

}
