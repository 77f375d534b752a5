#pragma once

#include "match3/abilities/Ability.h"
#include "match3/model/Tile.h"

namespace Gildrake
{

/// How a tile is kept for an effect that is on its way to it, so that the board neither moves nor settles there.
using KeepTile = std::function<TileHold(Tile&)>;
inline TileHold KeepLocked(Tile& tile) { return tile.Hold(LockType::Ability); }
inline TileHold KeepFromDropping(Tile& tile) { return tile.HoldDrop(); }

using TileStep = std::function<void(Tile&)>;

/// Does a step once for every entry of a list of tiles, when the view reports that the effect has got there. What the view left
/// out follows in order when it has finished, or has gone; a report that comes too late or twice is ignored. Without a view all
/// happens at once, in order. Ends when everything is done and shown.
///
/// The controller and the ability live as long as the step can be called: it may capture them by reference.
Task<> AffectTiles(IPlayGameController& controller, Ability& ability, std::vector<Tile*> targets, std::vector<Tile*> affected,
                   KeepTile keep, TileStep step);

/// The same for an effect that is shown by something else than the view's OnPrepareAbility. Without a view `show` is not called.
Task<> AffectTiles(IPlayGameController& controller, Ability& ability, std::vector<Tile*> affected, KeepTile keep, TileStep step,
                   std::function<Task<>(IPlayGameView& view, TileStep report)> show);

/// Has the view show something, and waits until it has, or is gone. Without a view it ends at once.
Task<> Show(IPlayGameController& controller, std::function<Task<>(IPlayGameView& view)> show);

}
