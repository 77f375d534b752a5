/*
 * Gives the blocker its colour, changes it with the turn, and lets that colour decide which
 * splashes count and what the break clears.
 */
#include "match3/blockers/ChangeColorBlockerPiece.h"

#include "match3/abilities/HitAbility.h"
#include "match3/model/IPlayGameController.h"

using namespace Engine;

namespace Gildrake
{

void ChangeColorBlockerPiece::OnCreateInGame(IPlayGameController& controller)
{
    Entity::OnCreateInGame(controller);
    InitColor(controller);
}

void ChangeColorBlockerPiece::InitColor(IPlayGameController& controller)
{
    // Both creation hooks may lead here. The second finds a colour already drawn and keeps it.
    if (Color() == ColorIndex::RANDOM) SetColor(controller.CalculateRandomColor());
}

bool ChangeColorBlockerPiece::OnChangeTurn(IPlayGameController& controller)
{
    SetColor(controller.CalculateRandomColor({Color()}));
    return true;
}

bool ChangeColorBlockerPiece::AcceptsSplash(const IncomingHit& splash) const
{
    // Compares with what was hit, not with the piece now on the neighbour's tile. If nothing is
    // left of it, the splash does not count.
    const IColor* hit = splash.hitEntity ? splash.hitEntity->As<IColor>() : nullptr;
    return hit && hit->Color() == Color();
}

HitResult ChangeColorBlockerPiece::CheckHit(const IncomingHit& hit)
{
    const HitResult result = EntityWithRectBlockerPiece::CheckHit(hit);
    // The colour is read at the break, after the wear.
    if (result.Destroyed) SetAbility(New<HitSameColorAbility>(Color()));
    return result;
}

}
