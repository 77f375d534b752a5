/*
 * Lets the base blocker judge a hit and, when that hit destroys the piece, prepares an ability
 * that holds a new entity in the hit's colour.
 */
#include "match3/spare/AbsorbPiece.h"

#include "match3/abilities/CreateEntityAbility.h"
#include "match3/model/IPlayGameController.h"

using namespace Engine;

namespace Gildrake
{

HitResult AbsorbPiece::CheckHit(const IncomingHit& hit)
{
    const HitResult result = Blocker::CheckHit(hit);
    if (!result.Destroyed) return result;

    // With a caller the colour comes from the entity that was hit, without one from the ability
    // itself. A source with no colour leaves nothing behind.
    const IColor* source = hit.caller ? hit.hitEntity->As<IColor>() : dynamic_cast<const IColor*>(hit.ability);
    if (!source || source->Color() == ColorIndex::NO_COLOR) return result;
    Ref<Entity> absorbed = hit.controller.CreateEntity(absorbedColorEntityIndex);
    if (!absorbed) return result;
    if (IColor* colored = absorbed->As<IColor>()) colored->SetColor(source->Color());
    SetAbility(New<CreateEntityAbilityWithDelay>(std::move(absorbed)));
    return result;
}

}
