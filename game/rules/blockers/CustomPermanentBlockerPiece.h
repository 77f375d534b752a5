#pragma once

#include "game/Prelude.h"
#include "match3/blockers/PermanentBlockers.h"

namespace Custom
{

/// Gives one for its mission with each hit. The oven stands for ever; machines for candy floss take direct hits only, and all go
/// with the last that is wanted.
class CustomPermanentBlockerPiece : public PermanentBlockerPiece
{
    ENTITY(CustomPermanentBlockerPiece)

public:
    enum class TYPE { Normal, Special };

    explicit CustomPermanentBlockerPiece(TYPE type) { SetDisplayType(int(type)); }

    TYPE Type() const { return TYPE(DisplayType()); }
    bool CanDestroy() const override { return Type() == TYPE::Special; }

    /// A mission that counts it has all that it wanted.
    bool IsDone(const IGameController& controller, const Tile* tile) const;

protected:
    bool AcceptsSplash(const IncomingHit& splash) const override { return Type() != TYPE::Special; }
    HitResult CheckHit(const IncomingHit& hit) override;

private:
    void FeedLocks(const IncomingHit& hit);
    void DestroyOthers(IPlayGameController& controller) const;
};

}
