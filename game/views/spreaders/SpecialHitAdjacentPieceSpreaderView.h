#pragma once

#include "engine/drawing/Particles.h"
#include "game/rules/spreaders/CustomSpecialHitAdjacentPieceSpreader.h"
#include "game/views/pieces/CustomEntitySubView.h"

namespace Custom
{

/// A cream puff that swells with each hit, bursts after the move, and is flat when nothing more is wanted of it.
class SpecialHitAdjacentPieceSpreaderView : public TypedEntityView<CustomSpecialHitAdjacentPieceSpreader>, public IRecover
{
    DESCRIBE(SpecialHitAdjacentPieceSpreaderView, CustomEntityView, animator, playParticle)

public:
    void OnCreate(Ptr<Tile> tile, Entity& entity, Gildrake::DrawMode mode, Layer visibleMaxLayer,
                  Ref<IEntityMoveStrategy> entityMoveStrategy) override;
    Task<> OnHit(PlayGameView& view, Tile& tile, Entity& entity, HitType hitType) override;
    void OnUpdateEntity(Tile& tile, Entity& entity, Layer visibleMaxLayer) override;
    void OnRecoverPlay(IPlayGameController& controller) override;
    void SetClose();

private:
    Animator animator{"00idle", "01idle", "01", "02", "play", "close"};
    Weak<Particles> playParticle;
    bool isClose = false;
    bool willSpread = false; // it bursts at the next update
};

}
