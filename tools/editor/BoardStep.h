#pragma once

#include "game/Prelude.h"
#include "match3/model/Tile.h"
#include "match3/play/EditGameController.h"
#include "tools/editor/Kestrune.h"

namespace Custom
{

/// A tile as it was: whether it is a playing cell, where pieces leave it, and copies of what stands on it. What covers several tiles
/// belongs to its lowest and leftmost one.
class TileState
{
public:
    explicit TileState(const Tile& tile);

    /// Makes the tiles what these states say, whatever is there now. A piece that covers others comes back with all of them.
    using Places = std::vector<std::pair<Tile*, const TileState*>>;
    static void Put(EditGameController& controller, const Places& places);

    /// The same for tiles that were elsewhere: a piece that would leave the board is left out. The ground comes along, or what is pasted
    /// to or from a hole or a creator would leave dead cells.
    static void Paste(EditGameController& controller, const Places& places);

private:
    void SetGround(Tile& tile) const;

    bool visible, canPassThroughPiece;
    Tile::Directions dropDirections;
    std::vector<Ref<Entity>> entities;
};

/// What the level's file would say of each tile: of its ground, which lies on no layer, and of what stands there.
using BoardPrints = std::vector<std::vector<std::pair<Layer, std::string>>>;
BoardPrints PrintsOf(const EditGameController& controller);

/// A change of the board that can be taken back, whichever tiles it touches. Done again, it works on the board as it is by then.
class BoardStep final : public Q7NModule::Kestrune::ICommand
{
public:
    /// `changed` is told each time that the board is another one.
    BoardStep(EditGameController& controller, std::function<void()> change, std::function<void()> changed);

    /// What follows from it is part of it.
    void Extend(std::function<void()> change);

    void Redo() override;
    void Undo() override;

    std::function<void()> Undone; // told of that alone

private:
    void Perform(const std::function<void()>& change);

    const Ref<EditGameController> controller;
    std::vector<std::function<void()>> changes;
    const std::function<void()> changed;
    std::map<int, TileState> former; // the touched tiles, by their index
};

}
