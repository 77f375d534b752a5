/*
 * Gives the special pieces their abilities and limits which hits set them off. The bomb gets its
 * ability when built; the line and rainbow pieces choose theirs in OnBeforeDestroy, where the
 * flyer also replaces the one it was built with. The flyer's Hit records whether a rainbow made it
 * go, and OnBeforeDestroy reads that mark.
 */
#include "game/rules/pieces/SpecialPieces.h"

#include "game/rules/abilities/SpecialHits.h"
#include "game/rules/abilities/SpecialMerges.h"
#include "match3/abilities/RainbowConvertStrategy.h"
#include "match3/abilities/RainbowHitAbilities.h"
#include "match3/abilities/SpreadingClears.h"
#include "match3/model/IGameInitializer.h"
#include "match3/model/IPlayGameController.h"

namespace Custom
{

void CustomLinePiece::OnBeforeDestroy(IPlayGameController& controller)
{
    // Built this late, the ability takes the direction and colour that the piece has at the end.
    SetAbility(New<RemoveLineWithSpreadAbility>(LineDirection(), Color(), true));
}

CustomBombPiece::CustomBombPiece() : TappedPiece(ColorIndex::NO_COLOR)
{
    SetAbility(New<RemoveRhombusBombWithSpreadAbility>(ColorIndex::NO_COLOR, 2, false, true));
}

HitResult CustomRainbowPiece::Hit(IPlayGameController& controller, Tile& parentTile, HitType hitType, Ability* hitAbility)
{
    if (controller.FrameCount() == frameCount) return HitResult::NONE;
    // Noted before the type is looked at, so a hit of an ignored type uses up the frame too.
    frameCount = controller.FrameCount();
    switch (hitType)
    {
    case HitType::ABILITY:
    case HitType::LINE: return {.Changed = true};
    case HitType::RAINBOW:
    case HitType::SINGLE_TOUCH_ACTIVATION: return {.Changed = true, .Destroyed = true};
    default: return HitResult::NONE;
    }
}

void CustomRainbowPiece::OnBeforeDestroy(IPlayGameController& controller)
{
    // The colour is picked as the piece goes, not when it is made.
    SetAbility(New<RainbowTargetColorAbility>(controller.Initializer().RainbowConvertStrategy().PickColor(controller), true));
}

CustomFlyAwayPiece::CustomFlyAwayPiece() : TappedPiece(ColorIndex::NO_COLOR, New<CustomRemoveShortCrossAbility>(true)) {}

Ref<CustomFlyAwayPiece> CustomFlyAwayPiece::CreateByRainbow()
{
    auto piece = New<CustomFlyAwayPiece>();
    piece->madeByRainbow = true;
    return piece;
}

HitResult CustomFlyAwayPiece::Hit(IPlayGameController& controller, Tile& parentTile, HitType hitType, Ability* hitAbility)
{
    const HitResult result = TappedPiece::Hit(controller, parentTile, hitType, hitAbility);
    // The |= keeps a mark that CreateByRainbow has set, whatever hits follow.
    madeByRainbow |= hitType == HitType::RAINBOW_CONVERT && result.Destroyed;
    return result;
}

void CustomFlyAwayPiece::OnBeforeDestroy(IPlayGameController& controller)
{
    const Ref<Ability> departureAbility(madeByRainbow ? nullptr : DepartureAbility());
    SetAbility(New<CustomDynamicFlyAwayAbility>(controller.Initializer().FlyCount(), departureAbility, nullptr));
}

}
