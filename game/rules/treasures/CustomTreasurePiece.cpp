/*
 * Handles hits on a treasure that may be closed at first. While it is closed, hits and fitting
 * splash hits cost it durability; once open, direct hits go to the base class. Opening and
 * recovery both tell the tiles under it, since either can change whether it may move.
 */
#include "game/rules/treasures/CustomTreasurePiece.h"

#include "game/rules/definition/BlockerKind.h"
#include "match3/model/IPlayGameController.h"

namespace Custom
{

HitResult CustomTreasurePiece::Hit(IPlayGameController& controller, Tile& parentTile, HitType hitType, Ability* hitAbility)
{
    if (!IsClosed()) return TreasurePiece::Hit(controller, parentTile, hitType, hitAbility);
    --durability;
    if (hitAbility) AddResistanceFromAbility(controller, hitAbility);
    if (durability == 0)
    {
        // Durability is already 0 here, so CanMove is true by the time the tiles are told.
        TellTiles(controller);
        SendDestroyToComingFlyaway(controller);
    }
    return {true, false, true};
}

HitResult CustomTreasurePiece::SplashHit(IPlayGameController& controller, Tile& caller, HitType hitType, Entity* hitEntity,
                                         Tile& parentTile, Ability* hitAbility)
{
    // An open one ignores splash hits, so a match beside it does nothing.
    return IsClosed() && CanSplashHitByHitType(hitType) ? Hit(controller, parentTile, hitType, hitAbility) : HitResult::NONE;
}

void CustomTreasurePiece::OnRecoverPlay(IPlayGameController& controller)
{
    // The small one offers no recovery parameter, and its durability decides nothing.
    if (!IsBig()) return;
    durability = recoveryParameter.Durability;
    TellTiles(controller);
}

void CustomTreasurePiece::TellTiles(const IGameController& controller) const
{
    for (Tile* tile : controller.GetRectAreaTiles(*this))
        if (tile) tile->OnEntityChanged();
}

static const ListEntry pudding(BlockerKind::All, EntityIndex::TREASURE_PIECE, []
{
    return BlockerKind{.words = {{"pudding", 0}, {"big-pudding", 1}},
                       .prototype = New<CustomTreasurePiece>(CustomTreasurePiece::TYPE::R1X1),
                       .worthToRockets = [](const FlyawayCandidate& candidate) -> FlyawayRating
    { return candidate.As<CustomTreasurePiece>().IsClosed() ? FlyawayPriorityGroup::MovableBlocker : FlyawayPriorityGroup::NeverTarget; }};
});

}
