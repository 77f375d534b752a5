/*
 * Works out which tiles each kind of clear affects, without hitting them. Most kinds start a
 * Shape, let Lines append arm after arm to its list, and return that list; the bomb and the two
 * square kinds hand the search to TileSearchUtility. Without a usable target the result is an
 * empty optional, which differs from an optional that holds an empty list. The lists are put
 * together so that arms do not overlap, since Shape itself does not look for repeats.
 */
#include "match3/abilities/ShapeClears.h"

#include "match3/model/EditorLogger.h"
#include "match3/model/IPlayGameController.h"

using namespace Engine;

namespace Gildrake
{

namespace
{

// The order of the directions is also the order in which the arms stand in the list.
constexpr std::initializer_list<Direction> Straight = {Direction::UP, Direction::DOWN, Direction::LEFT, Direction::RIGHT};
constexpr std::initializer_list<Direction> Diagonal = {Direction::DOWN_LEFT, Direction::UP_RIGHT, Direction::DOWN_RIGHT,
                                                       Direction::UP_LEFT};

/// A shape that is put together from tiles and lines.
struct Shape
{
    IPlayGameController& controller;
    std::vector<Tile*> tiles;

    Shape(IPlayGameController& controller, Tile* first = nullptr) : controller(controller)
    {
        // Lines does not add the tile it starts from, so a centre that is to be affected has to be
        // put in here or pushed by the caller.
        if (first) tiles.push_back(first);
    }

    Shape& Lines(Tile* from, std::initializer_list<Direction> directions, int limit = -1)
    {
        // A null start adds nothing, which lets callers pass a neighbour beyond the edge of the
        // board without checking it first.
        if (from)
            for (Direction direction : directions) TileSearchUtility::FindAdjacentTile(controller, *from, direction, tiles, limit);
        return *this;
    }
};

}

std::optional<std::vector<Tile*>> RemoveLineAbility::GetAffectedTiles(IPlayGameController& controller, const std::vector<Tile*>& targets)
{
    if (targets.empty()) return {};
    Shape shape(controller, includeCenter ? targets[0] : nullptr);
    // RANDOM must have been settled before, as LinePiece does. Any value but the two directions is
    // logged, and the result then holds the centre at most.
    if (lineDirection == LineDirection::HORIZONTAL) shape.Lines(targets[0], {Direction::LEFT, Direction::RIGHT});
    else if (lineDirection == LineDirection::VERTICAL) shape.Lines(targets[0], {Direction::UP, Direction::DOWN});
    else if (EditorLogger::EnableLogError()) EditorLogger::LogError(fmt::format("INVALID LineDirection: {}", NameOf(lineDirection)));
    return shape.tiles;
}

std::optional<std::vector<Tile*>> RemoveCrossAbility::GetAffectedTiles(IPlayGameController& controller, const std::vector<Tile*>& targets)
{
    if (targets.empty()) return {};
    // Lines returns a reference, so the list is copied into the result before the temporary Shape
    // ends with this statement.
    return Shape(controller, includeCenter ? targets[0] : nullptr).Lines(targets[0], Straight).tiles;
}

std::optional<std::vector<Tile*>> RemoveWideCrossAbility::GetAffectedTiles(IPlayGameController& controller,
                                                                           const std::vector<Tile*>& targets)
{
    if (targets.empty()) return {};
    Tile* center = targets[0];
    Shape shape(controller, center);
    // These rows already contain the inner three by three tiles, except for the two tiles straight
    // above and below the centre, which the middle column adds.
    for (Tile* row : {center, center->Up(), center->Down()}) shape.Lines(row, {Direction::LEFT, Direction::RIGHT});
    shape.Lines(center, {Direction::UP, Direction::DOWN});
    // The outer columns start at the corners, which belong to the rows above and below, and run
    // outwards from there. On a full board of 9 by 9 with the centre in its middle that makes 1 +
    // 24 + 8 + 12 = 45 tiles, none of them twice.
    shape.Lines(center->UpLeft(), {Direction::UP}).Lines(center->DownLeft(), {Direction::DOWN});
    shape.Lines(center->UpRight(), {Direction::UP}).Lines(center->DownRight(), {Direction::DOWN});
    return shape.tiles;
}

std::optional<std::vector<Tile*>> RemoveDiagonalCrossAbility::GetAffectedTiles(IPlayGameController& controller,
                                                                               const std::vector<Tile*>& targets)
{
    if (targets.empty()) return {};
    return Shape(controller).Lines(targets[0], Diagonal).tiles;
}

std::optional<std::vector<Tile*>> RemoveLineAndDiagonalCrossAbility::GetAffectedTiles(IPlayGameController& controller,
                                                                                      const std::vector<Tile*>& targets)
{
    if (targets.empty()) return {};
    Shape shape(controller);
    shape.Lines(targets[0], Diagonal);
    // The flags are separate bits, so a value of 3 adds both the row and the column. The casts are
    // needed because an enum class has no & of its own.
    if (int(line) & int(FlagLineDirection::HORIZONTAL)) shape.Lines(targets[0], {Direction::LEFT, Direction::RIGHT});
    if (int(line) & int(FlagLineDirection::VERTICAL)) shape.Lines(targets[0], {Direction::UP, Direction::DOWN});
    return shape.tiles;
}

std::optional<std::vector<Tile*>> RemoveWideDiagonalCrossAbility::GetAffectedTiles(IPlayGameController& controller,
                                                                                   const std::vector<Tile*>& targets)
{
    if (targets.empty()) return {};
    Tile* center = targets[0];
    Shape shape(controller);
    shape.Lines(center, Diagonal).tiles.push_back(center);
    // Adds a neighbour of the centre and the two diagonals that lead away from it. Its other two
    // diagonals would run through the neighbours at its sides and repeat their tiles: one step
    // down and right from the upper neighbour is the right neighbour.
    auto beside = [&](Tile* neighbour, std::initializer_list<Direction> away)
    {
        if (!neighbour) return;
        shape.tiles.push_back(neighbour);
        shape.Lines(neighbour, away);
    };
    beside(center->Up(), {Direction::UP_RIGHT, Direction::UP_LEFT});
    beside(center->Left(), {Direction::UP_LEFT, Direction::DOWN_LEFT});
    beside(center->Down(), {Direction::DOWN_LEFT, Direction::DOWN_RIGHT});
    beside(center->Right(), {Direction::DOWN_RIGHT, Direction::UP_RIGHT});
    return shape.tiles;
}

std::optional<std::vector<Tile*>> RemoveLineAndCrossAbility::GetAffectedTiles(IPlayGameController& controller,
                                                                              const std::vector<Tile*>& targets)
{
    if (targets.empty()) return {};
    return Shape(controller, targets[0]).Lines(targets[0], Straight).Lines(targets[0], Diagonal).tiles;
}

std::optional<std::vector<Tile*>> RemoveShortCrossAbility::GetAffectedTiles(IPlayGameController& controller,
                                                                            const std::vector<Tile*>& targets)
{
    // Several targets give no result here, whereas most of the other kinds just take the first
    // one.
    if (targets.size() != 1) return {};
    return Shape(controller).Lines(targets[0], Straight, 1).tiles;
}

std::optional<std::vector<Tile*>> RemoveSameAdjacentPieceAbility::GetAffectedTiles(IPlayGameController& controller,
                                                                                   const std::vector<Tile*>& targets)
{
    if (targets.empty()) return {};
    return Shape(controller).Lines(targets[0], Straight, 1).tiles;
}

std::optional<std::vector<Tile*>> RemoveShortDiagonalAbility::GetAffectedTiles(IPlayGameController& controller,
                                                                               const std::vector<Tile*>& targets)
{
    if (targets.size() != 1) return {};
    // At most eight tiles: two steps on each of four diagonals, without the centre.
    return Shape(controller).Lines(targets[0], Diagonal, 2).tiles;
}

std::string RemoveRhombusBombAbility::ToString() const
{
    return fmt::format("(RemoveRhombusBombAbility: {}, {})", explosionRange, isRhombus ? "True" : "False");
}

std::optional<std::vector<Tile*>> RemoveRhombusBombAbility::GetAffectedTiles(IPlayGameController& controller,
                                                                             const std::vector<Tile*>& targets)
{
    if (targets.empty()) return {};
    // The centre goes in before the search, so it is affected whatever the range is.
    std::vector<Tile*> tiles = {targets[0]};
    TileSearchUtility::FindTileWithRange(controller, *targets[0], tiles, explosionRange, isRhombus);
    return tiles;
}

std::optional<std::vector<Tile*>> RemoveAroundAbility::GetAffectedTiles(IPlayGameController& controller, const std::vector<Tile*>& targets)
{
    if (targets.empty()) return {};
    return Guard([&]
    {
        // The square lies around the tile of activation, not around targets[0]; the targets are
        // merely checked for being there. That tile is not known before the ability has fired,
        // hence the lookup inside Guard.
        const Ptr<Tile> center = TileOnActivated();
        // Built in place so that it holds an empty list from the start; a plain optional would
        // have nothing to append to.
        std::optional<std::vector<Tile*>> tiles(std::in_place);
        TileSearchUtility::FindSquareTiles(controller, *tiles, explosionRange, center->X(), center->Y(), 1, 1, option);
        return tiles;
    });
}

std::optional<std::vector<Tile*>> RemoveAroundRectAbility::GetAffectedTiles(IPlayGameController& controller,
                                                                            const std::vector<Tile*>& targets)
{
    if (targets.empty()) return {};
    std::vector<Tile*> tiles;
    // Position and size come from the constructor, so the targets do not shift the result.
    // RemoveAroundAbility makes the same search with a size of 1 by 1.
    TileSearchUtility::FindSquareTiles(controller, tiles, explosionRange, centerX, centerY, width, height, option);
    return tiles;
}

}
