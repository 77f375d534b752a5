/*
 * Turns accepted hits on a follower into steps in HitCount; hits outside the READY state or from a
 * DirectionClearAbility earn none.
 */
#include "match3/gimmicks/Followers.h"

#include "match3/abilities/DirectionClearAbility.h"

using namespace Engine;

namespace Gildrake
{

HitResult FollowerBlockerPiece::CheckHit(Tile& parentTile, HitType hitType, Ability* hitAbility, bool isSplash)
{
    if (GetMatchState() != MatchState::READY) return HitResult::PREVENT;
    if (dynamic_cast<DirectionClearAbility*>(hitAbility)) return HitResult::NONE;
    ++HitCount;
    return {true, false, true};
}

}
