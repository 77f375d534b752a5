/*
 * Works out which tiles a clear hits, for crosses, lines, diamonds, wide crosses, single runs and
 * squares. GetTileGroups builds the groups around targets[0], while CalculateAffectedTiles, where
 * a clear has it, gives a flat list for any start tile. Colours come from the merged pieces in
 * OnMerge and are kept in the ability. The square has no groups: its Run floods outwards from the
 * activated tile, notes for each tile whether the hit leaves spread, and passes the list to
 * AffectTiles.
 */
#include "match3/abilities/SpreadingClears.h"

#include "match3/abilities/AffectTiles.h"
#include "match3/matching/MergeCondition.h"
#include "match3/model/EditorLogger.h"
#include "match3/model/IPlayGameController.h"
#include "match3/model/TileSearchUtility.h"
#include "match3/play/GildrakeRandom.h"

using namespace Engine;

namespace Gildrake
{

std::vector<ColorIndex> ColoredRemoveWithSpread::ColorsOf(const MergeCondition& mergeCondition)
{
    // Tiles without a piece and pieces without a colour are skipped, so the list can be shorter
    // than mergeTiles, or empty. Equal colours stay in twice.
    std::vector<ColorIndex> colors;
    for (const Tile* tile : mergeCondition.mergeTiles)
        if (const Entity* piece = tile->Piece(); piece && piece->As<IColor>()) colors.push_back(piece->As<IColor>()->Color());
    return colors;
}

ColorIndex ColoredRemoveWithSpread::DrawColor(IPlayGameController& controller, const MergeCondition& mergeCondition)
{
    const std::vector<ColorIndex> colors = ColorsOf(mergeCondition);
    // The checked at() turns an empty list into an exception instead of a read past the end.
    return colors.at(size_t(controller.Random().Next(0, int(colors.size()))));
}

void ColoredRemoveWithSpread::OnMerge(IPlayGameController& controller, MergeCondition& mergeCondition)
{
    // If the draw throws, SetColor is not reached and the earlier colour stays.
    Guard([&] { SetColor(DrawColor(controller, mergeCondition)); });
}

bool RemoveCrossWithSpreadAbility::CanUseAbility(IPlayGameController& controller, const std::vector<Tile*>& targets)
{
    // The base check must come first: targets[0] is read only after it has accepted the targets.
    return RemoveWithSpread::CanUseAbility(controller, targets) && !targets[0]->HasCreator();
}

void RemoveCrossWithSpreadAbility::OnMerge(IPlayGameController& controller, MergeCondition& mergeCondition)
{
    // Replaces the colours of an earlier merge. All of them are kept here, where the coloured
    // clears draw one.
    colors = ColoredRemoveWithSpread::ColorsOf(mergeCondition);
}

std::vector<TileGroup> RemoveCrossWithSpreadAbility::GetTileGroups(IPlayGameController& controller, const std::vector<Tile*>& targets)
{
    std::vector<TileGroup> groups;
    if (hitCenter) groups.push_back({{targets[0]}});
    for (Direction direction : {Direction::LEFT, Direction::RIGHT, Direction::UP, Direction::DOWN})
        groups.push_back(CreateTileGroup(controller, *targets[0], direction));
    return groups;
}

std::span<const Direction> RemoveLineWithSpreadAbility::Arms() const
{
    // The arrays are static because the returned span only points to them; locals would be gone
    // when the caller reads it.
    static constexpr Direction Horizontal[] = {Direction::LEFT, Direction::RIGHT}, Vertical[] = {Direction::UP, Direction::DOWN};
    if (lineDirection == LineDirection::HORIZONTAL) return Horizontal;
    if (lineDirection == LineDirection::VERTICAL) return Vertical;
    return {};
}

std::vector<TileGroup> RemoveLineWithSpreadAbility::GetTileGroups(IPlayGameController& controller, const std::vector<Tile*>& targets)
{
    std::vector<TileGroup> groups;
    if (includeCenter) groups.push_back({{targets[0]}});
    // Without a valid direction there are no arms, so the result is the centre group alone, or
    // nothing if includeCenter is false. CalculateAffectedTiles then returns an empty list without
    // logging.
    if (Arms().empty()) EditorLogger::LogError(fmt::format("INVALID LineDirection: {}", NameOf(lineDirection)));
    for (Direction direction : Arms()) groups.push_back(CreateTileGroup(controller, *targets[0], direction));
    return groups;
}

std::vector<Tile*> RemoveLineWithSpreadAbility::CalculateAffectedTiles(IPlayGameController& controller, Tile& startTile)
{
    std::vector<Tile*> tiles;
    for (Direction direction : Arms()) TileSearchUtility::FindAdjacentTile(controller, startTile, direction, tiles, -1);
    return tiles;
}

std::vector<TileGroup> RemoveRhombusBombWithSpreadAbility::GetTileGroups(IPlayGameController& controller, const std::vector<Tile*>& targets)
{
    std::vector<TileGroup> groups;
    if (includeCenter) groups.push_back({{targets[0]}});
    for (Direction direction : {Direction::LEFT, Direction::RIGHT, Direction::UP, Direction::DOWN})
        groups.push_back(CreateTileGroup(controller, *targets[0], direction, explosionRange));

    // What lies between the arms goes with the first group.
    std::vector<Tile*> between = CalculateAffectedTiles(controller, *targets[0]);
    // Tiles that a group already holds are taken out, so that the first group is not given what an
    // arm hits as well.
    for (const TileGroup& group : groups)
        for (const Tile* tile : group.affectedTiles) std::erase(between, tile);
    // groups[0] exists in any case, since the four arms are always added. It is the centre if
    // includeCenter is set, otherwise the left arm.
    groups[0].affectedTiles.insert(groups[0].affectedTiles.end(), between.begin(), between.end());
    return groups;
}

std::vector<Tile*> RemoveRhombusBombWithSpreadAbility::CalculateAffectedTiles(IPlayGameController& controller, Tile& startTile)
{
    std::vector<Tile*> tiles;
    TileSearchUtility::FindTileWithRange(controller, startTile, tiles, explosionRange, isRhombus);
    return tiles;
}

std::vector<TileGroup> RemoveWideCrossWithSpreadAbility::GetTileGroups(IPlayGameController& controller, const std::vector<Tile*>& targets)
{
    // Gives at most 13 groups: the centre, three rows with two directions each and three columns
    // with two each. At an edge the missing neighbour is null and its two groups drop out, which
    // leaves 11.
    Tile* center = targets[0];
    std::vector<TileGroup> groups = {{{center}}};
    for (Direction direction : {Direction::LEFT, Direction::RIGHT})
        for (Tile* row : {center, center->Up(), center->Down()})
            if (row) groups.push_back(CreateTileGroup(controller, *row, direction));
    for (Direction direction : {Direction::UP, Direction::DOWN})
        for (Tile* column : {center, center->Left(), center->Right()})
            if (column) groups.push_back(CreateTileGroup(controller, *column, direction));
    return groups;
}

std::vector<Tile*> RemoveWideCrossWithSpreadAbility::CalculateAffectedTiles(IPlayGameController& controller, Tile& startTile)
{
    std::vector<Tile*> tiles;
    auto line = [&](const Tile* from, Direction direction)
    {
        // Neighbours beyond the edge come in as null and add nothing. The runs that exist all
        // append to the same list.
        if (from) TileSearchUtility::FindAdjacentTile(controller, *from, direction, tiles, -1);
    };
    for (Tile* row : {&startTile, startTile.Up(), startTile.Down()})
        for (Direction direction : {Direction::LEFT, Direction::RIGHT}) line(row, direction);
    line(&startTile, Direction::UP);
    line(&startTile, Direction::DOWN);
    // The outer columns start from the diagonal neighbours and not from the tiles beside the
    // start, because the row runs already lead over those.
    line(startTile.UpLeft(), Direction::UP);
    line(startTile.DownLeft(), Direction::DOWN);
    line(startTile.UpRight(), Direction::UP);
    line(startTile.DownRight(), Direction::DOWN);
    return tiles;
}

std::vector<TileGroup> HitDirectionalAbility::GetTileGroups(IPlayGameController& controller, const std::vector<Tile*>& targets)
{
    return {{.affectedTiles = CalculateAffectedTiles(controller, *targets[0]), .isLine = true}};
}

std::vector<Tile*> HitDirectionalAbility::CalculateAffectedTiles(IPlayGameController& controller, Tile& startTile)
{
    std::vector<Tile*> tiles;
    if (includeStartPoint) tiles.push_back(&startTile);
    TileSearchUtility::FindAdjacentTile(controller, startTile, direction, tiles, -1);
    return tiles;
}

void RemoveSquareWithSpreadAbility::OnMerge(IPlayGameController& controller, MergeCondition& mergeCondition)
{
    Guard([&] { color = ColoredRemoveWithSpread::DrawColor(controller, mergeCondition); });
}

Task<> RemoveSquareWithSpreadAbility::Run(IPlayGameController& controller, std::vector<Tile*> targets)
{
    if (targets.empty()) co_return;
    FireOnFirst(targets);
    // The flood begins at TileOnActivated(), so FireOnFirst has to come before it.
    std::vector<SpreadData> data = GetAffectedTilesData();
    std::vector<Tile*> affected;
    for (const SpreadData& each : data) affected.push_back(each.tile);
    // The hits are started and not awaited, so Run can end while they go on. The lambda owns the
    // data and looks up each tile's flag there; it relies on getting only tiles from affected,
    // which was filled from the same data before the move.
    AffectTiles(controller, *this, targets, std::move(affected), KeepFromDropping, [this, &controller, data = std::move(data)](Tile& tile)
    {
        tile.Hit(controller, HitType(), *this, std::ranges::find(data, &tile, &SpreadData::tile)->hasSpread).Start();
    }).Start();
}

std::vector<RemoveSquareWithSpreadAbility::SpreadData> RemoveSquareWithSpreadAbility::GetAffectedTilesData()
{
    std::vector<SpreadData> data;
    // The full square is the upper limit, as the flood adds a tile only once: a range of 2 gives 5
    // * 5 = 25.
    data.reserve(size_t((2 * explosionRange + 1) * (2 * explosionRange + 1)));
    GetAffectedTilesDataRecursively(TileOnActivated(), HasSpread(), data);
    return data;
}

void RemoveSquareWithSpreadAbility::GetAffectedTilesDataRecursively(Tile* current, bool hasSpread, std::vector<SpreadData>& data)
{
    const Tile& origin = *TileOnActivated();
    if (!current || std::abs(current->X() - origin.X()) > explosionRange || std::abs(current->Y() - origin.Y()) > explosionRange) return;

    // A known tile is entered again only when spread now reaches it for the first time, so each is
    // worked through at most twice and the flood ends. With the origin at (4,4) and a tile at
    // (4,5) that can infect, (5,5) may first be reached from (5,4) without spread; coming from
    // (4,5) later, the flood sets its flag and carries spread on. Its place in the list stays.
    if (const auto known = std::ranges::find(data, current, &SpreadData::tile); known != data.end())
    {
        if (!hasSpread || known->hasSpread) return;
        known->hasSpread = true;
    }
    else
    {
        hasSpread = hasSpread || current->CanInfectSpread();
        data.push_back({current, hasSpread});
    }

    // Steps only lead away from the origin, and on its row or column to both sides. From (5,5)
    // with the origin at (4,4) they go right and up; from (5,4) right, up and down.
    if (current->X() >= origin.X()) GetAffectedTilesDataRecursively(current->Right(), hasSpread, data);
    if (current->X() <= origin.X()) GetAffectedTilesDataRecursively(current->Left(), hasSpread, data);
    if (current->Y() >= origin.Y()) GetAffectedTilesDataRecursively(current->Up(), hasSpread, data);
    if (current->Y() <= origin.Y()) GetAffectedTilesDataRecursively(current->Down(), hasSpread, data);
}

std::vector<Tile*> RemoveSquareWithSpreadAbility::CalculateAffectedTiles(IPlayGameController& controller, Tile& startTile)
{
    std::vector<Tile*> tiles;
    // Asks for the square around startTile and not for the flood, so it needs no activated tile
    // and may name tiles that the flood does not reach.
    TileSearchUtility::FindSquareTiles(controller, tiles, explosionRange, startTile.X(), startTile.Y(), 1, 1, TileSearchUtility::None);
    return tiles;
}

}
