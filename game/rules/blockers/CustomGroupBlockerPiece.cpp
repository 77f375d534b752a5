#include "game/rules/blockers/CustomGroupBlockerPiece.h"

namespace Custom
{

bool CustomGroupBlockerPiece::OnDestroyEntity(IPlayGameController& controller, Tile& parentTile, Tile& destroyedEntityTile,
                                              Entity& destroyedEntity)
{
    return GroupBlockerPiece::OnDestroyEntity(controller, parentTile, destroyedEntityTile, destroyedEntity) &&
           controller.IsInsideCurrentCamera(parentTile);
}

HitResult CustomGroupBlockerPiece::CheckHit(const IncomingHit& hit)
{
    if (Durability() < 1 || hit.controller.FrameCount() == hitFrame) return HitResult::PREVENT;
    hitFrame = hit.controller.FrameCount();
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

}
