/*
 * A best-first search over adjacent tiles, with the rules for entering a tile left to the
 * subclasses. FindPath spreads over tiles that could be entered now or later, and notes for each
 * the node it was reached from. When the goal comes out of the queue, Arrival turns those notes
 * into a route and works out how much of it is open now. When the queue runs dry first,
 * FindPathFallback settles for the reached tile closest to the goal.
 */
#include "match3/spare/PathfinderStrategy.h"

#include "foundation/spare/PriorityQueue.h"
#include "match3/model/TileWalk.h"

using namespace Engine;

namespace Gildrake
{

/// Whether all tiles pass that the pathfinder would cover from this one.
static bool AllOfFootprint(const Tile& root, IPathfinderEntity& pathfinder, const auto& passes)
{
    const IRect* rect = pathfinder.GetEntity().As<IRect>();
    if (!rect) return passes(&root);
    const std::vector<Tile*> tiles = root.GetTilesInRect(rect->Width(), rect->Height());
    // The count catches a footprint that is not complete: a 2 by 2 pathfinder that gets only two
    // tiles is refused, even if both would pass.
    return std::ssize(tiles) == rect->Width() * rect->Height() && std::ranges::all_of(tiles, passes);
}

bool BasePathfinderStrategy::CanMovePathfinderNow(IPlayGameController& controller, const Tile& targetTile,
                                                  IPathfinderEntity& pathfinder) const
{
    return AllOfFootprint(targetTile, pathfinder, [&](const Tile* tile) { return CanMoveNow(*tile, pathfinder); });
}

bool BasePathfinderStrategy::CanPathfinderPotentiallyMove(IPlayGameController& controller, const Tile& targetTile,
                                                          IPathfinderEntity& pathfinder) const
{
    return AllOfFootprint(targetTile, pathfinder, [&](const Tile* tile) { return CanMoveNowOrPotentially(*tile, pathfinder); });
}

bool BasePathfinderStrategy::IsOnGoal(IPlayGameController& controller, IPathfinderEntity& pathfinder, const Tile& current,
                                      const Tile& destination) const
{
    const IRect* rect = pathfinder.GetEntity().As<IRect>();
    if (!rect) return &current == &destination;
    // The distance is a cheap test that spares building the rectangle for far tiles. For 2 by 3
    // the limit is 5, while the farthest covered tile, 1 and 2 away, has distance 2.
    return GetDistance(current, destination) <= rect->Width() + rect->Height() &&
           std::ranges::count(current.GetTilesInRect(rect->Width(), rect->Height()), &destination);
}

int BasePathfinderStrategy::GetDistance(const Tile& current, const Tile& other) const
{
    const float dx = float(current.X() - other.X()), dy = float(current.Y() - other.Y());
    // The fraction is cut off: an offset of 3 and 4 gives 5, but 1 and 1 gives 1, the same as a
    // straight neighbour.
    return int(std::sqrt(dx * dx + dy * dy));
}

int BasePathfinderStrategy::GetMoveCost(const Tile& current, const Tile& destination) const
{
    constexpr int detourFirst = 10000;
    // A blocker 3 away from the goal costs 10003 to enter, so a way round it wins unless its
    // summed distances come to more than that.
    return GetDistance(current, destination) + (current.HasEntity(EntityIndex::PATHFINDER_BLOCKER) ? detourFirst : 0);
}

std::vector<Tile*> BasePathfinderStrategy::Traces::RouteTo(Tile& end) const
{
    // The start never gets a parent, so the chain ends there. For a way from A over B to C it
    // yields C, B, A; dropping A and reversing leaves B, C.
    std::vector<Tile*> route = TileWalk::Chain(&end, [this](const Tile& tile) { return parents[size_t(tile.Index())].tile; });
    route.pop_back(); // the start
    std::ranges::reverse(route);
    return route;
}

std::optional<PathfindingResult> BasePathfinderStrategy::FindPath(IPlayGameController& controller, IPathfinderEntity& pathfinder,
                                                                  Tile& from, Tile& to) const
{
    if (&from == &to) return {};
    const auto cheapestFirst = [](const TileNode& a, const TileNode& b) { return b.cost - a.cost; };
    Q7NModule::Utility::PriorityQueue<TileNode, decltype(cheapestFirst)> queue(cheapestFirst);
    Traces traces{std::vector<TileNode>(controller.Tiles().size()), {}};

    queue.Enqueue({&from, 0});
    while (queue.Count() > 0)
    {
        const TileNode node = queue.Dequeue();
        if (IsOnGoal(controller, pathfinder, *node.tile, to)) return Arrival(pathfinder, node, traces);
        for (Tile* next : node.tile->AdjacentTiles())
        {
            // Costs only grow, so the first way to a tile is the one to keep.
            TileNode& parent = traces.parents[size_t(next->Index())];
            // A filled parent slot also serves as the mark for visited tiles. The start's slot
            // stays empty, so it needs its own test, or the chain back would run in a circle. What
            // a step costs depends on the tile entered and not on where it came from, which is why
            // a later way cannot be cheaper.
            if (next == &from || parent.tile || !CanPathfinderPotentiallyMove(controller, *next, pathfinder)) continue;
            parent = node;
            traces.reached.push_back(next);
            queue.Enqueue({next, node.cost + GetMoveCost(*next, to)});
        }
    }
    return FindPathFallback(controller, pathfinder, from, to, traces);
}

std::optional<PathfindingResult> BasePathfinderStrategy::Arrival(IPathfinderEntity& pathfinder, const TileNode& goal,
                                                                 const Traces& traces) const
{
    PathfindingResult result{.Path = traces.RouteTo(*goal.tile), .Cost = goal.cost};
    const std::vector<Tile*>& route = result.Path;
    // Happens when a rectangle already covers the goal from where it stands, though its root is
    // another tile.
    if (route.empty()) return {};

    const auto isBarred = [&](const Tile* tile) { return !CanMoveNow(*tile, pathfinder); };
    const auto barred = std::find_if(route.begin() + 1, route.end(), isBarred);
    result.CanGoGoalNow = barred == route.end() && !isBarred(route[0]);
    // On a route A, B, C, D where only C is barred, this gives B, and the goal counts as out of
    // reach for now.
    if (result.CanGoGoalNow || barred != route.end()) result.CurrentDest = *(barred - 1);
    return result;
}

std::optional<PathfindingResult> BasePathfinderStrategy::FindPathFallback(IPlayGameController& controller, IPathfinderEntity& pathfinder,
                                                                          Tile& from, Tile& to, const Traces& traces) const
{
    const auto nearest = std::ranges::min_element(traces.reached, {}, [&](const Tile* tile) { return GetDistance(*tile, to); });
    // The end test must come first, since nothing may have been reached at all. A tile that is
    // merely as near as the start is refused, so the pathfinder does not wander without gain.
    if (nearest == traces.reached.end() || GetDistance(**nearest, to) >= GetDistance(from, to)) return {};

    PathfindingResult result{
        .Path = traces.RouteTo(**nearest), .CurrentDest = &from, .Cost = traces.parents[size_t((*nearest)->Index())].cost};
    for (Tile* tile : result.Path)
        if (CanMoveNow(*tile, pathfinder)) result.CurrentDest = tile;
    return result;
}

// ---- the kinds

bool OnlyPiecePathfinderStrategy::CanMoveNow(const Tile& targetTile, IPathfinderEntity& pathfinder) const
{
    const auto isInTheWay = [](const Entity* entity) { return entity->GetLayer() != Layer::PIECE && entity->CanDestroy(); };
    if (!targetTile.Visible() || std::ranges::any_of(targetTile.Entities(), isInTheWay)) return false;
    const Entity* piece = targetTile.Piece();
    // The pathfinder's own piece does not bar the way, because a rectangle that moves by one tile
    // overlaps the tiles it already covers.
    return !piece || piece == &pathfinder.GetEntity() || std::ranges::count(allowedPiece, piece->Index());
}

bool TraceGuidePathfinderStrategy::CanMoveNow(const Tile& targetTile, IPathfinderEntity& pathfinder) const
{
    // A blocker makes a tile passable later but not now, even if a guide lies on the same tile.
    return !targetTile.HasEntity(EntityIndex::PATHFINDER_BLOCKER) && CanMoveNowOrPotentially(targetTile, pathfinder);
}

bool TraceGuidePathfinderStrategy::CanMoveNowOrPotentially(const Tile& targetTile, IPathfinderEntity& pathfinder) const
{
    return targetTile.HasEntity(EntityIndex::PATHFINDER_BLOCKER) || targetTile.HasEntity(EntityIndex::PATHFINDER_GOAL) ||
           targetTile.HasEntity(EntityIndex::PATHFINDER_GUIDE);
}

}
