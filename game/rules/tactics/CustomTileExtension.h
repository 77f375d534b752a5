#pragma once

#include "engine/scene/Node.h"
#include "game/Prelude.h"
#include "match3/model/Tile.h"

namespace Custom
{

/// A board view that can push the pieces on a tile away from an explosion.
class IShockWaveView
{
public:
    virtual float ShockWaveSecondsPerTile() const = 0;

    /// Ends when they have come back.
    virtual Task<> AnimateShockWave(Tile& tile, Tile& originTile, float strengthMultiplier) = 0;

protected:
    ~IShockWaveView() = default;
};

struct CustomTileExtension
{
    /// In steps along rows and columns.
    static int GetDistance(const Tile& current, const Tile& other);

    /// Lets an effect ripple outwards. The delays are in seconds.
    static Task<> DelayFromDistance(IPlayGameController& controller, const Tile& tile, const Tile& originTile, float delayPerDistance,
                                    float maxDelay);

    /// Pushes what stands on a tile away from an explosion, the later the farther it is. The wave covers the first steps at once. While the
    /// pieces are out of their place nothing drops there.
    static Task<> DoShockWaveMove(IPlayGameController& controller, Tile& tile, Ptr<Tile> originTile, int distanceOffset,
                                  float strengthMultiplier);

    static bool IsSpecialPiece(const Entity& entity); // a line, a bomb, a rainbow or a fly-away piece
    static bool HasSpecialPiece(const Tile& tile) { return tile.Piece() && IsSpecialPiece(*tile.Piece()); }

    /// The number of the tile whose view was hit, or what no tile of a board has for its number.
    static constexpr int NoTile = std::numeric_limits<int>::min();
    static int GetTileIndexByObject(const Node* target);

    /// Whether the player may aim a booster there.
    static bool CanUseBooster(const Tile* tile);

    /// Looks at all coloured pieces anew: the board drops and matches.
    static void CheckDropAndMatchForce(IPlayGameController& controller);
};

}
