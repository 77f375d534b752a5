/*
 * Keeps two counters of hits, one for each hit type, and a current type that says which of them a
 * hit lowers. The type flips when the turn changes, and also when an INFINITE hit empties the
 * current counter. Splash hits can get through only while the current type is Splash. Destruction
 * depends on the sum of both counters, so emptying one is not enough while the other still has
 * some left.
 */
#include "match3/blockers/FixedRectTurnChangeHitAvailableTypePiece.h"

#include "foundation/logging/Debugger.h"
#include "match3/model/EditorWheel.h"
#include "match3/model/IEditGameController.h"

using namespace Engine;

namespace Gildrake
{

using Q7NPlatform::Diagnostics::Debugger;

// Both counters start full and direct hits come first, so Durability() begins at 4 + 4 = 8.
FixedRectTurnChangeHitAvailableTypePiece::FixedRectTurnChangeHitAvailableTypePiece()
    : Obstacle(EntityIndex::FIXED_RECT_TURN_CHANGE_HIT_TYPE, Layer::PIECE)
{
    parameter.width = parameter.height = 3;
    parameter.currentHitAvailableType = HitAvailableType::Normal;
    parameter.durabilityWithType = {{HitAvailableType::Normal, MaxDurability()}, {HitAvailableType::Splash, MaxDurability()}};
}

int FixedRectTurnChangeHitAvailableTypePiece::Durability() const
{
    int sum = 0;
    for (const DurabilityWithHitAvailableType& entry : parameter.durabilityWithType) sum += entry.Durability;
    return sum;
}

bool FixedRectTurnChangeHitAvailableTypePiece::CanSplashHitByHitType(HitType hitType) const
{
    return parameter.currentHitAvailableType == HitAvailableType::Splash && Obstacle::CanSplashHitByHitType(hitType);
}

HitResult FixedRectTurnChangeHitAvailableTypePiece::CheckHit(const IncomingHit& hit)
{
    CheckMultiHitByAbility(hit.controller, hit.ability);
    return DecreaseDurability(hit.type);
}

HitResult FixedRectTurnChangeHitAvailableTypePiece::DecreaseDurability(HitType hitType)
{
    DurabilityWithHitAvailableType* current = parameter.CurrentDurability();
    if (!current) return HitResult::NONE;
    // An empty counter refuses ordinary hits until the type flips, even if the other still has
    // some left.
    if (hitType != HitType::INFINITE && current->Durability < 1) return HitResult::PREVENT;
    // The decrement stands in the condition, so it happens for every hit that gets here. An
    // INFINITE hit that goes from 1 to 0 flips the type, and the next one works on the other
    // counter; an ordinary hit leaves the flip to the turn change.
    if (--current->Durability < 1 && hitType == HitType::INFINITE) ChangeHitAvailableType();
    return {true, IsDestroyed(), true};
}

bool FixedRectTurnChangeHitAvailableTypePiece::OnChangeTurn(IPlayGameController& controller)
{
    ChangeHitAvailableType();
    return true;
}

void FixedRectTurnChangeHitAvailableTypePiece::ChangeHitAvailableType()
{
    HitAvailableType& type = parameter.currentHitAvailableType;
    type = type == HitAvailableType::Normal ? HitAvailableType::Splash : HitAvailableType::Normal;
}

bool FixedRectTurnChangeHitAvailableTypePiece::OnWheelScrollCombination(IEditGameController& controller, Tile& tile, int scrollAmount,
                                                                        int keyCode)
{
    if (keyCode == 'd') SetTargetDurability(controller, tile, scrollAmount);
    else if (keyCode == 't') ChangeHitAvailableType(controller, tile);
    else return false;
    return true;
}

void FixedRectTurnChangeHitAvailableTypePiece::SetTargetDurability(IEditGameController& controller, Tile& tile, int scrollAmount)
{
    // The wheel edits only the counter of the current type, so the type has to be switched with T
    // to reach the other.
    if (DurabilityWithHitAvailableType* current = parameter.CurrentDurability())
    {
        current->Durability = Scrolled(current->Durability, scrollAmount, 1, MaxDurability());
        Debugger::Debug(fmt::format("SetTargetDurability {}", current->Durability));
    }
    controller.OnChangeEntity(tile, *this);
}

void FixedRectTurnChangeHitAvailableTypePiece::ChangeHitAvailableType(IEditGameController& controller, Tile& tile)
{
    ChangeHitAvailableType();
    Debugger::Debug(fmt::format("ChangeHitAvailableType {}", NameOf(parameter.currentHitAvailableType)));
    controller.OnChangeEntity(tile, *this);
}

}
