/*
 * Follows paths that entities on neighbouring tiles form together. A connection counts only if
 * both sides agree: the side where one entity leaves must be opposite to the side where the other
 * one enters. Step decides this for one tile, Walk repeats it up to an end, and Connected gathers
 * a whole path in order with checks of its own. Rings are possible, so the loops remember the
 * tiles they have been on, and broken input is reported through an assertion before a fallback is
 * returned.
 */
#include "match3/model/PathExtension.h"

#include "engine/core/Calls.h"
#include "foundation/logging/Debugger.h"
#include "match3/model/IGameController.h"

using namespace Engine;
using Q7NPlatform::Diagnostics::Debugger;

namespace Gildrake
{

// The entity must be an IPath, as the result is dereferenced at once.
static const IPath& PathOf(const Entity& entity) { return *Ptr<const IPath>(entity.As<IPath>()); }

/// The side towards the next tile of the path, or the one before.
static Direction Exit(const Entity& entity, bool forward) { return forward ? PathOf(entity).Output() : PathOf(entity).Input(); }

static std::string TextOf(const Tile* tile) { return tile ? tile->ToString() : ""; }

Tile* PathExtension::Step(const Kind& kind, const Entity& entity, const Tile& tile, bool forward)
{
    const PathType type = PathOf(entity).Type();
    const Direction exit = Exit(entity, forward);
    // An END has nothing after it, a BEGIN nothing before it, and a SINGLE has no neighbour either
    // way.
    if (type == PathType::SINGLE || type == (forward ? PathType::END : PathType::BEGIN) || !IsReal(exit)) return nullptr;
    Tile* next = tile.Neighbour(exit);
    const Entity* other = next ? kind.on(*next) : nullptr;
    // If this entity leaves to the RIGHT, the next one must enter from the LEFT; a path that
    // merely passes by is not joined.
    return other && Exit(*other, !forward) == Opposite(exit) ? next : nullptr;
}

Tile* PathExtension::Walk(const Kind& kind, const Entity* entity, Tile* tile, bool forward)
{
    const char* end = forward ? "End" : "Start";
    if (!entity || !tile || !tile->HasEntity(*entity))
    {
        Debugger::Assert(false, fmt::format("IPath.Get{}TileOf :: CurrentTile({}) is null or not has {} Entity!!", end, TextOf(tile),
                                            ShortName(kind.type)));
        return nullptr;
    }
    const Layer layer = entity->GetLayer();
    // Holds the tiles entered, not the first one. In a ring A, B, C started at A, the walk enters
    // B, C and A, meets B again and returns A.
    std::set<int> visited;
    while (Tile* next = Step(kind, *entity, *tile, forward))
    {
        if (!visited.insert(next->Index()).second)
        {
            Debugger::Assert(false, fmt::format("IPath.Get{}TileInternal :: Detected infinite loop on {} : {} returned", end,
                                                entity->ClassName(), *tile));
            return tile;
        }
        // Step may have found its entity on another layer; the walk stays on the layer where it
        // began and otherwise stops at the last good tile.
        const Entity* following = next->GetEntity(layer);
        if (!following || !kind.is(*following))
        {
            Debugger::Assert(false, fmt::format("IPath.Get{}TileInternal :: Cannot Find {} on {} : {} returned", end, entity->ClassName(),
                                                *next, *tile));
            return tile;
        }
        entity = following;
        tile = next;
    }
    return tile;
}

int PathExtension::Distance(const Kind& kind, const Tile* tile)
{
    const Entity* entity = tile ? kind.on(*tile) : nullptr;
    if (!entity)
    {
        Debugger::Assert(
            false, fmt::format("IPath.EndOrDefault :: CurrentTile({}) is null or not has {} Entity!!", TextOf(tile), ShortName(kind.type)));
        // Not 0, which is the answer for a tile that is the end itself.
        return -1;
    }
    std::set<int> visited;
    while (const Tile* next = Step(kind, *entity, *tile, true))
    {
        if (!visited.insert(next->Index()).second)
        {
            Debugger::Assert(false, fmt::format("IPath.GetDistanceFromEndInternal :: Detected infinite loop on {} : {} returned on {}",
                                                entity->ClassName(), visited.size(), *tile));
            break;
        }
        tile = next;
    }
    return int(visited.size());
}

std::vector<Tile*> PathExtension::Connected(const Kind& kind, const Entity& entity, IGameController& controller)
{
    Tile* start = entity.GetTile(controller);
    if (!start)
    {
        Debugger::Assert(false, "IPath.GetSortedConnectedTiles :: Entity.GetTile() == null!!");
        return {};
    }
    std::vector<Tile*> connected{start};
    const auto collect = [&](bool forward)
    {
        Direction side = Exit(entity, forward);
        for (Tile* tile = start->Neighbour(side); tile; tile = tile->Neighbour(side))
        {
            const Entity* next = kind.on(*tile);
            // In a ring the backward pass takes in all tiles, and the forward pass then stops at
            // its first one.
            const bool closesRing = std::ranges::find(connected, tile) != connected.end();
            if (!next || closesRing || !IsReal(Exit(*next, !forward)) || Opposite(Exit(*next, !forward)) != side) return;
            // Added before the type is checked, so the end or beginning itself belongs to the
            // result.
            connected.push_back(tile);
            if (PathOf(*next).Type() == (forward ? PathType::END : PathType::BEGIN)) return;
            side = Exit(*next, forward);
        }
    };
    // For a path A, B, C, D and an entity on C, the backward pass gives C, B, A; reversed that is
    // A, B, C, and the forward pass adds D.
    collect(false);
    std::ranges::reverse(connected);
    collect(true);
    return connected;
}

}
