/*
 * Turns hits on this blocker into mission progress and, at the end, destruction. A hit enters
 * through CheckHit, which splits by type: a Normal piece passes it on to the collecting locks,
 * while a Special one asks IsLastFloss whether the whole set should go. Progress is read from the
 * controller's missions, so nothing here keeps a counter of its own.
 */
#include "game/rules/blockers/CustomPermanentBlockerPiece.h"

#include "game/rules/definition/BlockerKind.h"
#include "match3/play/GameState.h"
#include "match3/play/MissionKinds.h"

namespace Custom
{

static bool IsFlossMachine(const Entity* entity)
{
    const auto* piece = entity ? entity->As<CustomPermanentBlockerPiece>() : nullptr;
    return piece && piece->Type() == CustomPermanentBlockerPiece::TYPE::Special;
}

static bool IsLastFloss(const IGameController& controller)
{
    // The first mission that fits decides. With 2 remaining this is false, with 1 or 0 it is true.
    for (const Ref<Mission>& mission : controller.Missions())
        if (dynamic_cast<const HitEntityMission*>(mission.Get()) && IsFlossMachine(mission->MissionEntity()))
            return mission->GetRemainCount(controller) < 2;
    return false;
}

HitResult CustomPermanentBlockerPiece::CheckHit(const IncomingHit& hit)
{
    if (Type() == TYPE::Normal) FeedLocks(hit);
    else if (Type() == TYPE::Special && IsLastFloss(hit.controller))
    {
        // This skips the piece itself, which goes by the result returned next.
        DestroyOthers(hit.controller);
        return {true, true, true};
    }
    // Once a mission is filled the hit reports no change, though a Normal piece has fed the locks
    // by then.
    return {!IsDone(hit.controller, &hit.parentTile), false, true};
}

bool CustomPermanentBlockerPiece::IsDone(const IGameController& controller, const Tile* tile) const
{
    return std::ranges::any_of(controller.Missions(), [&](const Ref<Mission>& mission)
    { return mission.Get() && mission->IsValid(tile, *this) && mission->GetRemainCount(controller) < 1; });
}

/// To a lock that collects ovens, each hit is one that was destroyed.
void CustomPermanentBlockerPiece::FeedLocks(const IncomingHit& hit)
{
    // Spares the walk over the board when no lock stands on it.
    if (hit.controller.GetEntityCount(EntityIndex::COLLECT_ENTITY_LOCK) < 1) return;
    for (Tile* tile : hit.controller.PlayingTiles())
        if (Entity* lock = tile->GetEntity(EntityIndex::COLLECT_ENTITY_LOCK))
            Ptr(lock->As<IHearsDestruction>())->OnDestroyEntity(hit.controller, *tile, hit.parentTile, *this);
}

void CustomPermanentBlockerPiece::DestroyOthers(IPlayGameController& controller) const
{
    // Tiles without a piece pass through here too; IsFlossMachine answers false for null.
    for (Tile* tile : controller.PlayingTiles())
        if (Entity* other = tile->Piece(); other != this && IsFlossMachine(other)) tile->DestroyEntity(*other);
}

static FlyawayRating WorthOfOven(const FlyawayCandidate& oven)
{
    if (oven.controller.GetCurrentStateIndex() == GameStateIndex::BONUS || !oven.IsWanted()) return {};
    return IsFlossMachine(&oven.entity) ? FlyawayPriorityGroup::SpecialBlocker : FlyawayPriorityGroup::MovableBlocker;
}

static const ListEntry oven(BlockerKind::All, EntityIndex::PERMANENT_BLOCKER_PIECE, []
{
    // The numbers follow the order of TYPE, so the two must change together.
    return BlockerKind{.words = {{"oven", 0}, {"special-oven", 1}},
                       .prototype = New<CustomPermanentBlockerPiece>(CustomPermanentBlockerPiece::TYPE::Normal),
                       .worthToRockets = WorthOfOven};
});

}
