/*
 * Hands each blocker the ability that carries out its effect: the move count or the piece's own
 * index goes along, and the diagonal hit needs neither.
 */
#include "match3/blockers/DurableBlockers.h"

#include "match3/abilities/CreateEntityAbility.h"
#include "match3/abilities/ShapeClears.h"

using namespace Engine;

namespace Gildrake
{

Ref<Ability> AddMovePiece::CreateAbility(IPlayGameController& controller) { return New<AddMoveAbility>(Move()); }
Ref<Ability> ChainObstaclePiece::CreateAbility(IPlayGameController& controller) { return New<RemoveSameAdjacentPieceAbility>(Index()); }
Ref<Ability> CrossExplosionPiece::CreateAbility(IPlayGameController& controller) { return New<RemoveShortDiagonalAbility>(); }

}
