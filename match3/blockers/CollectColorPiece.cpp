#include "match3/blockers/CollectColorPiece.h"

#include "match3/abilities/HitAbility.h"

using namespace Engine;

namespace Gildrake
{

void CollectColorPiece::OnBeforeDestroy(IPlayGameController& controller) { SetAbility(New<HitAllAbility>()); }

}
