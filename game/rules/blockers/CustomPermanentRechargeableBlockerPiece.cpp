/*
 * Sets up the big oven for the editor and for flyers. Scrolling with the right key held edits its
 * durability on the tile, and the registration supplies a prototype with durability 5 and a rating
 * that depends on whether the oven is expired.
 */
#include "game/rules/blockers/CustomPermanentRechargeableBlockerPiece.h"

#include "game/rules/definition/BlockerKind.h"
#include "match3/model/EditorWheel.h"
#include "match3/model/IEditGameController.h"

namespace Custom
{

bool CustomPermanentRechargeableBlockerPiece::OnWheelScrollCombination(IEditGameController& controller, Tile& tile, int scrollAmount,
                                                                       int keyCode)
{
    if (keyCode != 'r') return false;
    SetDurability(Scrolled(Durability(), scrollAmount, 0));
    // Told after the new durability is set, so that listeners read the new value.
    controller.OnChangeEntity(tile, *this);
    return true;
}

static const ListEntry bigOven(BlockerKind::All, EntityIndex::PERMANENT_RECHARGEABLE_BLOCKER_PIECE, []
{
    return BlockerKind{.words = {{"big-oven"}},
                       .prototype = New<CustomPermanentRechargeableBlockerPiece>(5),
                       .worthToRockets = [](const FlyawayCandidate& candidate) -> FlyawayRating
    {
        // NeverTarget outlasts any group it is combined with, so a spent oven draws no flyer.
        return candidate.As<CustomPermanentRechargeableBlockerPiece>().IsExpired() ? FlyawayPriorityGroup::NeverTarget
                                                                                   : FlyawayPriorityGroup::MovableBlocker;
    }};
});

}
