#pragma once

#include "game/Prelude.h"
#include "match3/blockers/PlainBlockers.h"

namespace Custom
{

/// A basket of eggs, which matches beside it leave alone.
class CustomFixedSpecialBlockerPiece : public FixedSpecialBlockerPiece
{
    ENTITY(CustomFixedSpecialBlockerPiece)

public:
    explicit CustomFixedSpecialBlockerPiece(int durability) : FixedSpecialBlockerPiece(durability) {}

protected:
    HitResult CheckHit(const IncomingHit&) override { return WearDown(); }
};

}
