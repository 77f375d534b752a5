#pragma once

#include "match3/model/Tile.h"

namespace Gildrake
{

/// Walks a path of entities across the board: conveyors, roads, roll-ups. Each leads out of its tile into the next, whose entity
/// faces back. T is their class. A path that is broken ends there; one that makes no sense is reported and walked as far as it does.
class PathExtension
{
public:
    /// Null at the end, and at the beginning.
    template <class T> static Tile* NextTileOrDefault(const T& pathEntity, const Tile& currentTile)
    {
        return Step(KindOf<T>(), pathEntity, currentTile, true);
    }
    template <class T> static Tile* PrevTileOrDefault(const T& pathEntity, const Tile& currentTile)
    {
        return Step(KindOf<T>(), pathEntity, currentTile, false);
    }

    /// The last and first tile of the path. Null when the entity does not stand on the tile.
    template <class T> static Tile* GetEndTileOf(const T* pathEntity, Tile* currentTile)
    {
        return Walk(KindOf<T>(), pathEntity, currentTile, true);
    }
    template <class T> static Tile* GetEndTileOf(Tile* currentTile)
    {
        return GetEndTileOf<T>(currentTile ? currentTile->GetEntity<T>() : nullptr, currentTile);
    }
    template <class T> static Tile* GetStartTileOf(const T* pathEntity, Tile* currentTile)
    {
        return Walk(KindOf<T>(), pathEntity, currentTile, false);
    }
    template <class T> static Tile* GetStartTileOf(Tile* currentTile)
    {
        return GetStartTileOf<T>(currentTile ? currentTile->GetEntity<T>() : nullptr, currentTile);
    }

    /// The steps to the end of the straight run that leaves this tile; -1 without an entity there.
    template <class T> static int GetDistanceFromEnd(const Tile* currentTile) { return Distance(KindOf<T>(), currentTile); }

    /// All tiles of the path, the first one first.
    template <class T> static std::vector<Tile*> GetSortedConnectedTiles(const T& pathEntity, IGameController& controller)
    {
        return Connected(KindOf<T>(), pathEntity, controller);
    }

private:
    struct Kind
    {
        const Entity* (*on)(const Tile& tile); // the tile's entity of the class, or null
        bool (*is)(const Entity& entity);
        const std::type_info& type;
    };
    template <class T> static Kind KindOf()
    {
        return {[](const Tile& tile) -> const Entity* { return tile.GetEntity<T>(); },
                [](const Entity& entity) { return entity.As<T>() != nullptr; }, typeid(T)};
    }

    static Tile* Step(const Kind& kind, const Entity& entity, const Tile& tile, bool forward);
    static Tile* Walk(const Kind& kind, const Entity* entity, Tile* tile, bool forward);
    static int Distance(const Kind& kind, const Tile* tile);
    static std::vector<Tile*> Connected(const Kind& kind, const Entity& entity, IGameController& controller);
};

}
