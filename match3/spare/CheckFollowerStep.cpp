/*
 * Starts a walk for every valid tile in play and then waits for those still under way, so
 * followers walk side by side. Within a walk each pass costs one HitCount and either swaps the
 * follower with the next road tile or hits that tile. A walk ends at the goal, when the count is
 * spent, when the road leads nowhere or when the tile prevents moving.
 */
#include "match3/spare/CheckFollowerStep.h"

#include "match3/matching/InteractionHelper.h"
#include "match3/play/IPlayGameView.h"

using namespace Engine;

namespace Gildrake
{

bool CheckFollowerStep::HasFollower(const Tile& tile) const
{
    return tile.HasEntity(EntityIndex::FOLLOWER_BLOCKER_PIECE) || tile.HasEntity(EntityIndex::FOLLOWER_RECEIVER_PIECE);
}

Task<StepResult> CheckFollowerStep::Activate(IPlayGameController& controller, bool timePaused)
{
    std::vector<Task<bool>> walking;
    // A walk that is over as soon as it is started is not kept; one that is still pending makes
    // the step ask for a refresh.
    for (Tile* tile : ValidTiles(controller.PlayingTiles()))
        if (Task<bool> walk = CheckFollowerTile(controller, *tile); !walk.IsDone()) walking.push_back(std::move(walk));
    for (const Task<bool>& walk : walking) co_await walk;
    co_return walking.empty() ? StepResult::FINISHED : StepResult::NEED_REFRESH;
}

Task<bool> CheckFollowerStep::CheckFollowerTile(IPlayGameController& controller, Tile& start)
{
    bool acted = false;
    // The flag is set between passes, so a break in the first pass leaves it false. With a count
    // of 2 and a barred tile, the first pass hits it and the second looks again from the same
    // place, moving on if the way is now free.
    for (Tile* tile = &start; !tile->PreventMove(); acted = true)
    {
        // Read anew in each pass, since the waits below can change the tile; the reference keeps
        // the follower alive across them.
        const Ref<FollowerPiece> follower(tile->GetEntity<FollowerPiece>());
        Road* road = tile->GetEntity<Road>();
        Tile* nextTile = road ? tile->Neighbour(road->Output()) : nullptr;
        if (!follower || follower->HitCount < 1 || !nextTile) break;

        if (!CanMoveToNextTile(*nextTile))
        {
            co_await HitNextTile(controller, *follower, *nextTile);
            continue;
        }
        if (const Ptr<IPlayGameView> view = controller.View()) view->OnMoveFollower(*tile, *nextTile);
        co_await MoveNextTile(controller, *tile, *follower, *road, *nextTile);
        if (ArriveGoal(*nextTile, *follower)) co_return true;
        tile = nextTile;
    }
    co_return acted;
}

bool CheckFollowerStep::CanMoveToNextTile(const Tile& nextTile) const
{
    return nextTile.HasEntity(EntityIndex::FOLLOWER_GOAL) || nextTile.CanPlacePiece() || nextTile.CanMove();
}

Task<> CheckFollowerStep::MoveNextTile(IPlayGameController& controller, Tile& tile, FollowerPiece& follower, Road& road, Tile& nextTile)
{
    --follower.HitCount;
    if (RemoveRoad(tile, road)) ChangeRoad(controller, nextTile);
    // Raised just for the swap and lowered once it has been waited for.
    follower.CanMoveTemporary = true;
    co_await InteractionHelper::SwapAsync(controller, tile, nextTile, SwapReason::FOLLOWER);
    follower.CanMoveTemporary = false;
}

Task<> CheckFollowerStep::HitNextTile(IPlayGameController& controller, FollowerPiece& follower, Tile& nextTile)
{
    --follower.HitCount;
    co_await nextTile.Hit(controller, HitType::ARRIVED, nullptr);
}

bool CheckFollowerStep::RemoveRoad(Tile& tile, const Road& road)
{
    return road.Index() == EntityIndex::REMOVABLE_ROAD && tile.DestroyEntityForce(road.GetLayer());
}

void CheckFollowerStep::ChangeRoad(IPlayGameController& controller, Tile& nextTile)
{
    Road* road = nextTile.GetEntity<Road>();
    if (!road) return;
    // An end piece keeps its type, as it is all that remains of the road. The change is reported
    // either way.
    if (road->Type() != PathType::END) road->SetType(PathType::BEGIN);
    controller.OnChangeEntity(nextTile, *road);
}

bool CheckFollowerStep::ArriveGoal(Tile& tile, FollowerPiece& follower)
{
    if (!tile.HasEntity(EntityIndex::FOLLOWER_GOAL)) return false;
    tile.DestroyEntity(follower);
    if (const Road* road = tile.GetEntity<Road>()) RemoveRoad(tile, *road);
    // Looked up again, because destroying the follower or the road may have changed the tile.
    if (Entity* goal = tile.GetEntity(EntityIndex::FOLLOWER_GOAL)) tile.DestroyEntity(*goal);
    return true;
}

}
