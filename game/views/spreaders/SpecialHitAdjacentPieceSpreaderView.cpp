/*
 * Plays the stages of a piece that is hit, bursts and closes, steered by two flags. OnHit shows
 * the stage and sets willSpread when no durability is left, and a later OnUpdateEntity plays the
 * burst. Once isClose is set, hits and bursts are ignored until OnCreate or OnRecoverPlay sets the
 * flags anew.
 */
#include "game/views/spreaders/SpecialHitAdjacentPieceSpreaderView.h"

#include "game/data/SimpleSound.h"
#include "match3/view/PlayGameView.h"

namespace Custom
{

REGISTER(SpecialHitAdjacentPieceSpreaderView)

void SpecialHitAdjacentPieceSpreaderView::OnCreate(Ptr<Tile> tile, Entity& entity, Gildrake::DrawMode mode, Layer visibleMaxLayer,
                                                   Ref<IEntityMoveStrategy> entityMoveStrategy)
{
    CustomEntityView::OnCreate(tile, entity, mode, visibleMaxLayer, std::move(entityMoveStrategy));
    isClose = willSpread = false; // of its last use
    animator->SetTrigger("00idle");
}

Task<> SpecialHitAdjacentPieceSpreaderView::OnHit(PlayGameView&, Tile&, Entity&, HitType)
{
    if (isClose) co_return;
    const Ptr puff = TypedEntity();
    if (!puff)
    {
        Q7NLogger::LogError("(SpecialHitAdjacentPieceSpreaderView.OnHit) Entity is not SpecialHitAdjacentPieceSpreader piece");
        co_return;
    }
    // Durability has already been lowered here. With a maximum of 2, the first hit leaves 1 and
    // plays "01", the second leaves 0 and plays "02".
    animator->SetTrigger(puff->DurabilityMax() - puff->Durability() == 1 ? "01" : "02");
    SimpleSound::Play("Purple_puff_hit");
    willSpread = puff->Durability() == 0;
}

void SpecialHitAdjacentPieceSpreaderView::OnUpdateEntity(Tile& tile, Entity& entity, Layer visibleMaxLayer)
{
    CustomEntityView::OnUpdateEntity(tile, entity, visibleMaxLayer);
    // While the entity is inactive the burst is held back, and willSpread stays set for a later
    // update.
    if (!willSpread || isClose || TypedEntity()->IsInactive()) return;
    willSpread = false;
    animator->SetTrigger("play");
    SimpleSound::Play("Purple_puff_ Explosion");
    playParticle->Play();
}

void SpecialHitAdjacentPieceSpreaderView::SetClose()
{
    // Only the first call gets past this, so closing again repeats neither sound nor animation.
    if (std::exchange(isClose, true)) return;
    SimpleSound::Play("CandyMachine_Close");
    animator->SetTrigger("close");
}

void SpecialHitAdjacentPieceSpreaderView::OnRecoverPlay(IPlayGameController&)
{
    const Ptr puff = TypedEntity();
    isClose = puff->IsInactive();
    willSpread = puff->Durability() == 0; // it was interrupted before it burst
    // Being inactive is tested first, so a spent piece that is also inactive comes back closed and
    // not about to burst.
    if (isClose) animator->Play("close", 1);
    else if (willSpread) animator->SetTrigger("02");
    else animator->SetTrigger(puff->Durability() < puff->DurabilityMax() ? "01idle" : "00idle");
}

}
