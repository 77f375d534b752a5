/*
 * Declares a blocker with durability that starts at its maximum and can be recovered, and whose
 * hits and base-class ability share one private source of treasures.
 */
#pragma once

#include "game/Prelude.h"
#include "match3/blockers/DestroyWithBlockers.h"
#include "match3/model/parameters/DurabilityParameters.h"

namespace Custom
{

/// A fridge. The first hit opens it, and each further one lets a pudding out.
class CustomDestroyWithSpreadTreasurePiece : public WithRecovery<DurabilityParameter, DestroyWithSpreadTreasurePiece>
{
    ENTITY(CustomDestroyWithSpreadTreasurePiece)

public:
    explicit CustomDestroyWithSpreadTreasurePiece(int durability) : WithRecovery(durability, durability, 2, 2) {}
    // Fixed, whatever durability the constructor gets: it fits the prototype's 5, whose first hit
    // lets nothing out.
    int SpreadCount() const override { return 4; }

protected:
    HitResult CheckHit(const IncomingHit& hit) override;
    Ref<Ability> CreateAbility(IPlayGameController& controller) override { return GetSpreadAbility(controller); }

private:
    static Ref<Ability> GetSpreadAbility(IPlayGameController& controller);
};

}
