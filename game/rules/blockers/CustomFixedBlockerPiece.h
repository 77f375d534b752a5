/*
 * Makes a fixed blocker that wears down with each hit reaching CheckHit, whatever ability or hit
 * type caused it.
 */
#pragma once

#include "game/Prelude.h"
#include "match3/blockers/PlainBlockers.h"

namespace Custom
{

/// A waffle.
class CustomFixedBlockerPiece : public FixedBlockerPiece
{
    ENTITY(CustomFixedBlockerPiece)

public:
    explicit CustomFixedBlockerPiece(int durability) : FixedBlockerPiece(durability) {}

protected:
    HitResult CheckHit(const IncomingHit&) override { return WearDown(); }
};

}
