/*
 * Finds paths that break off and portals that are badly joined. The path check walks back to a
 * beginning and onwards to an end from each tile not yet marked, and the walks share one set of
 * marks so that a complete path is judged once. The portal check looks for loops, counts portals
 * by number and allows one drop direction; numbers that do not match give warnings, the rest
 * errors.
 */
#include "match3/verification/PathVerifiers.h"

#include "match3/gimmicks/Portals.h"
#include "match3/model/TileWalk.h"

using namespace Engine;

namespace Gildrake
{

// ---- paths

/// Follows a path backwards to its beginning or onwards to its end, and marks the tiles on the way.
static bool PathReaches(PathType goal, Tile& start, std::set<const Tile*>& checkedTiles)
{
    bool isReached = false;
    TileWalk::Chain(&start, [&](const Tile& tile) -> Tile*
    {
        const IPath* path = tile.GetEntity<IPath>();
        if (!path) return nullptr;
        checkedTiles.insert(&tile);
        // A SINGLE tile is both ends at once. A walk that leaves the path stops before this line,
        // so isReached keeps the false of the last path tile.
        isReached = path->Type() == goal || path->Type() == PathType::SINGLE;
        return isReached ? nullptr : tile.Neighbour(goal == PathType::BEGIN ? path->Input() : path->Output());
    });
    return isReached;
}

void PathEntityVerify::Check(IGameController& controller, LevelVerifyResult& result)
{
    std::set<const Tile*> checkedTiles;
    for (Tile* tile : controller.Tiles())
    {
        if (!tile->Has<IPath>() || checkedTiles.contains(tile)) continue;
        // When a path of three tiles is entered in the middle, the two walks mark all three and
        // its ends are skipped later. If the way back fails, the way onwards is not walked, so
        // tiles there stay unmarked and can bring errors of their own.
        if (!PathReaches(PathType::BEGIN, *tile, checkedTiles) || !PathReaches(PathType::END, *tile, checkedTiles))
            result.AddError(fmt::format("[Tile({0},{1})] 연결이 끊어진 장치가 있습니다.", tile->X(), tile->Y()),
                            "A path breaks off there.");
    }
}

// ---- portals

static bool HaveInfiniteLoop(const IGameController& controller)
{
    return std::ranges::any_of(controller.Tiles(), [](const Tile* tile)
    {
        if (!tile->GetEntity<EntrancePortal>()) return false;
        const std::vector<Tile*> way = tile->DropDirectionTilesInARow();
        // Calling back() on an empty vector is undefined, hence the first test.
        return !way.empty() && !way.back()->DropDirectionTiles().empty(); // it ended by coming back on itself
    });
}

static void CheckPair(const IGameController& controller, LevelVerifyResult& result)
{
    // Two entrances numbered 3 without an exit make a total of 2, which passes the pair test
    // below, so entrances and exits are also counted apart. Their warnings come when a count
    // reaches 2, and a third does not repeat them.
    std::map<int, int> portals, entrances, exits;
    for (const Tile* tile : controller.Tiles())
    {
        const Portal* portal = tile->GetEntity<Portal>();
        if (!portal) continue;
        const int index = portal->TargetIndex();
        ++portals[index];
        if (portal->As<EntrancePortal>() && ++entrances[index] == 2)
            result.AddWarning("같은 인덱스인 EntrancePortal이 두개 이상 있음", "Two entrances of portals have one number.");
        if (portal->As<ExitPortal>() && ++exits[index] == 2)
            result.AddWarning("같은 인덱스인 ExitPortal이 두개 이상 있음", "Two exits of portals have one number.");
    }
    if (std::ranges::any_of(portals, [](const auto& counted) { return counted.second != 2; }))
        result.AddWarning("포탈 짝이 맞지 않음!!", "A portal has no other end.");
}

void PortalVerify::Check(IGameController& controller, LevelVerifyResult& result)
{
    if (controller.GetEntityCount(EntityIndex::ENTRANCE_PORTAL) + controller.GetEntityCount(EntityIndex::EXIT_PORTAL) == 0) return;
    if (HaveInfiniteLoop(controller)) result.AddError("Portal infinite loop!!");
    CheckPair(controller, result);
    for (const Tile* tile : controller.Tiles())
        if (tile->HasLayer(Layer::PORTAL) && tile->DropDirections().size() > 1)
            result.AddError(fmt::format("인덱스 {0} 타일이 포탈인데 드랍 방향이 두 개 이상임", tile->Index()),
                            "Pieces leave a portal in several directions.");
}

}
