#include "match3/blockers/DurableBlockers.h"

#include "match3/abilities/AddMoveAbility.h"
#include "match3/abilities/ShapeClearAbilities.h"

namespace Gildrake
{

Ref<Ability> AddMovePiece::CreateAbility(IPlayGameController& controller) { return New<AddMoveAbility>(Move()); }
Ref<Ability> ChainObstaclePiece::CreateAbility(IPlayGameController& controller) { return New<RemoveSameAdjacentPieceAbility>(Index()); }
Ref<Ability> CrossExplosionPiece::CreateAbility(IPlayGameController& controller) { return New<RemoveShortDiagonalAbility>(); }

}
