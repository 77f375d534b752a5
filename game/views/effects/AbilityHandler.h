#pragma once

#include "game/Prelude.h"
#include "match3/abilities/Ability.h"
#include "match3/view/PlayGameView.h"

namespace Custom
{

using View::PlayGameView;

/// Shows one kind of ability on a board, and reports each tile when the effect gets there: that is when it is hit. Between runs it keeps
/// nothing, so that one serves all boards and all runs.
class AbilityHandler : public Object
{
public:
    using TileCallback = std::function<void(Tile&)>;

    /// Ends when every affected tile was reported. What it leaves out because something is missing is hit then.
    virtual Task<> HandleAbility(PlayGameView& view, Ability& ability, std::vector<Tile*> targetTiles, std::vector<Tile*> affectedTiles,
                                 TileCallback onTileComplete) = 0;

    /// For abilities of exactly this class; or null. A level shows more of them than a mini game.
    static Ptr<AbilityHandler> For(const Ability& ability);
    static Ptr<AbilityHandler> ForLevel(const Ability& ability);

protected:
    static constexpr float MaxDelay = 0.9f; // however far a tile is

    static Tile& OriginOf(const std::vector<Tile*>& targetTiles); // where the effect begins
    bool HasTarget(const std::vector<Tile*>& targetTiles) const; // reports it when there is none

    /// A blast goes from the origin over these tiles, the same time for each step, and does this to each.
    static Task<> Spread(PlayGameView& view, Tile& origin, std::vector<Tile*> tiles, float secondsPerTile, TileCallback reach);
    static Task<> Reach(PlayGameView& view, Tile& tile, Tile& origin, float secondsPerTile, TileCallback reach);

    /// Pieces beside a blast give way for a moment. A tile that isn't there has none.
    static void Push(PlayGameView& view, Tile* tile, Tile& from, int distanceOffset = 1);
    static void PushBeside(PlayGameView& view, Tile& tile, bool isHorizontal); // a beam that passes here

    /// A piece that resists stops the part of the effect that has come to it.
    static void StopAt(PlayGameView& view, const Tile& tile, const Weak<Node>& part);

    static Vector3 PlaceOf(const PlayGameView& view, const Tile& tile);
};

}
