#pragma once

#include "engine/core/Vector.h"
#include "game/Prelude.h"
#include "match3/model/ColorIndex.h"
#include "match3/model/Tile.h"

namespace Custom
{

/// Which of a tile's eight neighbours are as somebody asked for.
struct AdjacentEntityInfo
{
    bool left = false, right = false, up = false, down = false, upLeft = false, upRight = false, downLeft = false, downRight = false;
    bool operator==(const AdjacentEntityInfo&) const = default;
};

/// What rules and views ask about tiles, colours and missions.
struct GildrakeCustomExtension
{
    /// Asks only about neighbours that there are. Without a tile there are none.
    template <class Test> static AdjacentEntityInfo GetAdjacentEntityInfo(const Tile* tile, Test&& test)
    {
        if (!tile) return {};
        const auto ask = [&](const Tile* neighbour) { return neighbour && test(*neighbour); };
        AdjacentEntityInfo info;
        info.upLeft = ask(tile->UpLeft());
        info.upRight = ask(tile->UpRight());
        info.downLeft = ask(tile->DownLeft());
        info.downRight = ask(tile->DownRight());
        info.up = ask(tile->Up());
        info.down = ask(tile->Down());
        info.left = ask(tile->Left());
        info.right = ask(tile->Right());
        return info;
    }

    /// False for those that stand for any colour or none.
    static bool IsConcreteColor(ColorIndex colorIndex);

    /// A plain colour for it; white for what is no colour of a piece.
    static Color ToDisplayColor(ColorIndex colorIndex);

    /// Whether a mission still needs such an entity.
    static bool HasRemainMission(const Entity& entity, const IGameController& controller);

    /// False on the further tiles of an entity that covers several.
    static bool IsOnRoot(const Entity& entity, const Tile& tile);

    /// Whether the player has to spread something over the board.
    static bool HasSpreadMission(const IGameController& controller);
    static const Mission* FindSpreadMission(const IGameController& controller); // null when there is none
};

}
