/*
 * Remembers the colour of the hit that destroys the blocker and leaves behind an entity in that
 * colour.
 */
#include "match3/blockers/AbsorbPiece.h"

#include "match3/abilities/CreateEntityAbility.h"
#include "match3/model/IPlayGameController.h"

using namespace Engine;

namespace Gildrake
{

HitResult AbsorbPiece::CheckHit(const IncomingHit& hit)
{
    const HitResult result = Blocker::CheckHit(hit);
    if (!result.Destroyed) return result;

    // With a caller the colour comes from the hit entity, otherwise from the ability. A source
    // without colour gives NO_COLOR, and CreateAbility then creates nothing.
    const IColor* source = hit.caller ? hit.hitEntity->As<IColor>() : dynamic_cast<const IColor*>(hit.ability);
    absorbedColor = source ? source->Color() : ColorIndex::NO_COLOR;
    return result;
}

Ref<Ability> AbsorbPiece::CreateAbility(IPlayGameController& controller)
{
    if (absorbedColor == ColorIndex::NO_COLOR) return nullptr;
    Ref<Entity> absorbed = controller.CreateEntity(absorbedColorEntityIndex);
    if (!absorbed) return nullptr;
    if (IColor* colored = absorbed->As<IColor>()) colored->SetColor(absorbedColor);
    return New<CreateEntityAbilityWithDelay>(std::move(absorbed));
}

}
