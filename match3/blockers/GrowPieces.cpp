/*
 * Keeps a new grow piece unharmed in the frame in which it was created, and lets a MakeGrowPiece
 * leave one behind through its ability.
 */
#include "match3/blockers/GrowPieces.h"

#include "match3/abilities/CreateEntityAbility.h"
#include "match3/model/IPlayGameController.h"

using namespace Engine;

namespace Gildrake
{

void GrowPiece::OnCreateInGame(IPlayGameController& controller)
{
    justCreated = true;
    createdFrame = controller.FrameCount();
}

/// The hit that made room for it must not harm it as well.
HitResult GrowPiece::CheckHit(const IncomingHit& hit)
{
    return createdFrame == hit.controller.FrameCount() ? HitResult::NONE : Durable::CheckHit(hit);
}

HitResult MakeGrowPiece::CheckHit(const IncomingHit& hit)
{
    const HitResult result = Blocker::CheckHit(hit);
    if (!result.Destroyed) return result;
    Ref<GrowPiece> left = hit.controller.CreateEntity<GrowPiece>(EntityIndex::GROW_PIECE);
    // Only a hit that destroys the blocker gets here, and what it leaves starts at 1.
    left->SetDurability(1);
    SetAbility(New<CreateEntityAbility>(std::move(left)));
    return result;
}

}
