/*
 * Wears a blocker down with each hit and answers the blast with a resistance ability.
 */
#pragma once

#include "game/rules/blockers/BlockerHits.h"
#include "game/rules/board/ResistanceUtility.h"
#include "match3/blockers/RemovalBlockers.h"

namespace Custom
{

/// A pretzel, which stops every blast that hits it.
class CustomResistanceBlocker : public LineResistancePiece, public IResistancePiece
{
    ENTITY(CustomResistanceBlocker)

public:
    explicit CustomResistanceBlocker(int durability) : LineResistancePiece(durability) {}

    bool CanSplashHitByHitType(HitType hitType) const override { return IsMatchOrRainbow(hitType); }

protected:
    HitResult CheckHit(const IncomingHit& hit) override
    {
        // A worn-out piece neither wears further nor raises another shield.
        if (Durability() < 1) return HitResult::NONE;
        const HitResult result = WearDown();
        // A hit that has a caller is looked up without its ability. The shield is started but not
        // awaited, so the wear result goes back whatever the shield does.
        if (const Ref<Ability> shield = ResistanceUtility::GetResistanceAbility(hit.caller ? nullptr : hit.ability, hit.parentTile))
            shield->Run(hit.controller, {&hit.parentTile}).Start();
        return result;
    }
};

}
