/*
 * Counts down the durability of a blocker that can't be destroyed, and fills it again from its
 * recharges until none are left and it expires. Each time it runs out, durabilityOverCount goes up
 * by one.
 */
#include "match3/blockers/PermanentBlockers.h"

#include "match3/model/EditorWheel.h"
#include "match3/model/IEditGameController.h"

using namespace Engine;

namespace Gildrake
{

HitResult PermanentRechargeableBlockerPiece::Discharge(const IncomingHit& hit)
{
    if (isExpired) return HitResult::NONE;
    CheckMultiHitByAbility(hit.controller, hit.ability);
    // The lower bound of 1 makes a hit at durability 0 count as emptying it again, instead of
    // giving -1.
    SetDurability(std::max(1, Durability()) - 1);
    if (Durability() >= 1) return {true, false, true};

    if (RechargeCount() >= 1) Recharge();
    else
    {
        isExpired = true;
        ++durabilityOverCount;
    }
    return {true, false, true};
}

void PermanentRechargeableBlockerPiece::Recharge()
{
    if (RechargeCount() < 1 || Durability() >= 1) return;
    SetRechargeCount(RechargeCount() - 1);
    SetDurability(initialDurability);
    ++durabilityOverCount;
}

void PermanentRechargeableBlockerPiece::OnRecoverPlay(IPlayGameController& controller)
{
    durabilityOverCount = recoveryParameter.DurabilityOverCount;
    // Expiry is worked out again from both counts being used up.
    if (Durability() < 1 && RechargeCount() < 1) isExpired = true;
}

bool PermanentRechargeableBlockerPiece::OnWheelScrollCombination(IEditGameController& controller, Tile& tile, int scrollAmount, int keyCode)
{
    if (keyCode != 'r') return false;
    SetRechargeCount(Scrolled(RechargeCount(), scrollAmount, 0));
    controller.OnChangeEntity(tile, *this);
    return true;
}

}
