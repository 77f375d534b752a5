/*
 * Lets a climbing piece throw cookies over the board when it is destroyed. The base class judges
 * each hit, and the first one that destroys the piece marks it as arrived; from then on it neither
 * moves nor takes hits. OnBeforeDestroy then hands over the ability that spreads the cookies, and
 * the list entry makes the piece known under its word.
 */
#include "game/rules/treasures/CustomClimbingTreasurePiece.h"

#include "game/rules/abilities/CustomRiseRectEntityAbility.h"
#include "game/rules/abilities/SpreadAbilities.h"
#include "game/rules/blockers/CustomMovableBlockerPiece.h"
#include "game/rules/definition/BlockerKind.h"
#include "match3/model/IPlayGameController.h"

namespace Custom
{

HitResult CustomClimbingTreasurePiece::Hit(IPlayGameController& controller, Tile& parentTile, HitType hitType, Ability* hitAbility)
{
    // Without this, a hit during the throw would go through the base class a second time.
    if (IsArrived) return HitResult::NONE;
    const HitResult result = ClimbingTreasurePiece::Hit(controller, parentTile, hitType, hitAbility);
    IsArrived = result.Destroyed;
    return result;
}

void CustomClimbingTreasurePiece::OnBeforeDestroy(IPlayGameController& controller)
{
    // Two separate threes: how many cookies are thrown, and the durability of each.
    constexpr int cookies = 3, durability = 3;
    constexpr float timeOut = 30;
    const Ref<Entity> cookie = New<CustomMovableBlockerPiece>(durability, CustomMovableBlockerPiece::TYPE::Cookie);
    cookie->OnCreateInGame(controller);
    Q7NLogger::Log("[Custom] ClimbingTreasure Invoke Ability on ({0},{1})", X(), Y());
    SetAbility(New<CustomSpreadPieceBalloonAbility>(cookies, cookie, std::vector<Tile*>(), timeOut));
}

Ref<Ability> CustomClimbingTreasurePiece::CreateRiseAbility() { return New<CustomRiseRectEntityAbility>(*this); }

static const ListEntry climber(BlockerKind::All, EntityIndex::CLIMBING_TREASURE_PIECE, []
{
    return BlockerKind{.words = {{"climber"}},
                       .prototype = New<CustomClimbingTreasurePiece>(1, 2),
                       // not simply a group: a rocket that comes there by chance still hits it
                       .worthToRockets = [](const FlyawayCandidate&) -> FlyawayRating { return FlyawayPriorityGroup::NeverTarget; }};
});

}
