/*
 * Passes hits to the base class and adjusts the result through AddPreventIfCan, and matches
 * missions by colour.
 */
#pragma once

#include "game/rules/blockers/BlockerHits.h"
#include "match3/blockers/ColorBlockers.h"

namespace Custom
{

/// A biscuit, iced in one colour.
class CustomFixedColorBlockerPiece : public FixedColorBlockerPiece
{
    ENTITY(CustomFixedColorBlockerPiece)

public:
    explicit CustomFixedColorBlockerPiece(ColorIndex color) : FixedColorBlockerPiece(color) {}

    HitResult Hit(IPlayGameController& controller, Tile& parentTile, HitType hitType, Ability* hitAbility) override
    {
        return AddPreventIfCan(FixedColorBlockerPiece::Hit(controller, parentTile, hitType, hitAbility));
    }
    bool IsValidMission(const Tile* tile, const Entity& missionEntity) const override
    {
        // A goal for another kind of entity leaves this null and is refused. A goal of colour
        // RANDOM accepts a biscuit of any colour.
        const IColor* wanted = missionEntity.Index() == Index() ? missionEntity.As<IColor>() : nullptr;
        return wanted && (wanted->Color() == ColorIndex::RANDOM || IsMissionOfColor(missionEntity, Color()));
    }
};

}
