/*
 * Lets each cup take at most one hit a frame and reports destruction only when the whole group is
 * spent. A cup that runs out earlier stays on the board with durability 0. Rockets rate cups by
 * group first and by their neighbours if that settles nothing.
 */
#include "game/rules/blockers/CustomGroupBlockerPiece.h"

#include "game/rules/definition/BlockerKind.h"

namespace Custom
{

bool CustomGroupBlockerPiece::OnDestroyEntity(IPlayGameController& controller, Tile& parentTile, Tile& destroyedEntityTile,
                                              Entity& destroyedEntity)
{
    // The base class is asked first, so it also runs for cups outside the camera.
    return GroupBlockerPiece::OnDestroyEntity(controller, parentTile, destroyedEntityTile, destroyedEntity) &&
           controller.IsInsideCurrentCamera(parentTile);
}

HitResult CustomGroupBlockerPiece::CheckHit(const IncomingHit& hit)
{
    if (Durability() < 1 || hit.controller.FrameCount() == hitFrame) return HitResult::PREVENT;
    hitFrame = hit.controller.FrameCount();
    // This cup wears down before the group is searched; otherwise it would find itself still
    // unspent, and the last cup could never finish the group.
    const bool isSpent = WearDown().Destroyed;
    return {true, isSpent && IsGroupSpent(hit.controller), true};
}

bool CustomGroupBlockerPiece::IsGroupSpent(IPlayGameController& controller) const
{
    return std::ranges::none_of(controller.PlayingTiles(), [&](const Tile* tile)
    {
        const auto* other = tile->Has<IGroup>() ? tile->GetEntity<CustomGroupBlockerPiece>() : nullptr;
        return other && other->Group() == Group() && other->Durability() >= 1;
    });
}

static FlyawayRating WorthOfCup(const FlyawayCandidate& cup)
{
    const auto group = [](const Entity& other) { return other.As<CustomGroupBlockerPiece>()->Group(); };
    if (const auto decided = TileFlyawayCalculator::RateByGroup(cup, group)) return *decided;
    return TileFlyawayCalculator::RateByNeighbours(cup.tile);
}

static const ListEntry cup(BlockerKind::All, EntityIndex::GROUP_BLOCKER_PIECE, []
{ return BlockerKind{.words = {{"cup"}}, .prototype = New<CustomGroupBlockerPiece>(2), .worthToRockets = WorthOfCup}; });

}
