/*
 * Implements play by swapping neighbours, with taps and merges besides. Interact sends one tile to
 * a tap and two to SwapOrMerge, which either merges, or swaps and looks for matches, and then
 * spends the move or swaps back. CreateMatchData measures the runs of equal colour around a tile,
 * and MayMatch is a quick test in front of it. The generators list possible moves without touching
 * the real board: taps and merges are read off it, while swaps are tried on a clone.
 */
#include "match3/matching/Match3InteractionStrategy.h"

#include "match3/abilities/NormalPiece.h"
#include "match3/matching/InteractionHelper.h"
#include "match3/matching/MatchInteraction.h"
#include "match3/matching/MergeCondition.h"
#include "match3/matching/SingleTouchInteraction.h"
#include "match3/model/IGameInitializer.h"
#include "match3/model/IPlayGameController.h"

using namespace Engine;

namespace Gildrake
{

Task<std::optional<Interactions>> Match3InteractionStrategy::Interact(IPlayGameController& controller, std::vector<Tile*> tiles)
{
    // Two tiles are a swap or merge and one is a tap; any other number is no move and costs
    // nothing.
    if (tiles.size() == 2) co_return co_await SwapOrMerge(controller, *tiles[0], *tiles[1]);
    if (tiles.size() != 1) co_return std::nullopt;

    Interactions tap{SingleTouchInteraction::Get(controller, *tiles[0])};
    controller.DecreaseAllowedMove(true);
    co_return tap;
}

Task<std::optional<Interactions>> Match3InteractionStrategy::SwapOrMerge(IPlayGameController& controller, Tile& a, Tile& b)
{
    // A refused swap gives no list at all, which callers can tell from the empty list of a swap
    // that was taken back.
    if (!InteractionHelper::CanSwap(controller, a, b)) co_return std::nullopt;

    Interactions moves;
    Ref<MergeCondition> merge;
    // The merge is worked out before the swap, while both pieces are still where the player found
    // them.
    if (a.CanMerge() && b.CanMerge()) merge = Guard([&] { return MergeCondition::Generate(controller, &a, &b); });
    if (merge) moves.push_back(merge);

    if (OnlyMerge(controller, merge.Get(), {&a, &b}))
    {
        co_await InteractionHelper::Merge(controller, a, b, *merge);
        co_return moves;
    }

    co_await InteractionHelper::SwapAsync(controller, a, b, SwapReason::USER_INPUT);
    // Matches are sought on the swapped board, and their absence decides whether the swap is taken
    // back.
    const auto matches = MatchInteraction::Generate(controller, a, b);
    co_await AfterSwap(controller, a, b, IsRollBack(controller, merge.Get(), matches));
    const bool addSpread = a.CanInfectSpread() || b.CanInfectSpread();
    for (const Ref<MatchInteraction>& match : matches)
    {
        // Or-ed in, so a match that already adds a spread keeps doing so.
        match->AddSpread |= addSpread;
        moves.push_back(match);
    }
    co_return moves;
}

bool Match3InteractionStrategy::OnlyMerge(IPlayGameController& controller, MergeCondition* mergeCondition, const std::vector<Tile*>& tiles)
{
    if (!mergeCondition || !std::ranges::all_of(tiles, [](const Tile* tile) { return tile->CanMerge(); })) return false;
    // If merges exclude swaps, having a merge is enough. If the two can go together, a pair with a
    // normal piece is swapped as well, because that piece may also complete a match.
    return !controller.Initializer().EnableMergeWithSwap() ||
           std::ranges::none_of(tiles, [](const Tile* tile) { return tile->HasEntity(EntityIndex::NORMAL_PIECE); });
}

bool Match3InteractionStrategy::IsRollBack(IPlayGameController& controller, MergeCondition* mergeCondition,
                                           std::span<const Ref<MatchInteraction>> matches)
{
    // A merge that goes along with the swap justifies the move even without a match. Any other
    // merge has returned by way of OnlyMerge before this is asked, so a swap that is taken back
    // leaves the list of moves empty.
    return matches.empty() && !(mergeCondition && controller.Initializer().EnableMergeWithSwap());
}

Task<> Match3InteractionStrategy::AfterSwap(IPlayGameController& controller, Tile& a, Tile& b, bool isRollBack)
{
    // The tiles are passed in reverse order for the way back, and no move is spent.
    if (isRollBack) co_await InteractionHelper::SwapAsync(controller, b, a, SwapReason::ROLLBACK);
    else controller.DecreaseAllowedMove(true);
}

/// How many tiles of the same colour follow from a tile in one direction, limit at most.
static int CountRun(IPlayGameController& controller, MatchInteraction& data, const Tile& start, ColorIndex color, Direction direction,
                    int limit)
{
    int length = 0;
    // The start tile is not counted: from the third of four reds in a row the run is 2 to the left
    // and 1 to the right.
    for (const Tile* tile = start.Neighbour(direction); tile && length < limit; tile = tile->Neighbour(direction))
    {
        const Entity* piece = tile->Piece();
        if (!piece || NormalPiece::ColorOf(*piece) != color || piece->GetMatchState() != MatchState::READY ||
            !controller.IsInsideCurrentCamera(*tile))
            break;
        // Asked after the colour and before CanMatch, so a locked tile marks the data as temporary
        // only if it has the right colour, and does so whatever CanMatch says.
        if (!data.byInput && tile->IsLocked())
        {
            data.temporary = true;
            break;
        }
        if (!tile->CanMatch()) break;
        ++length;
    }
    return length;
}

Ref<MatchInteraction> Match3InteractionStrategy::CreateMatchData(IPlayGameController& controller, Tile& tile, bool byInput)
{
    Ref<MatchInteraction> data = MatchInteraction::CreateDefault(byInput, {&tile});
    // The result is never null. A tile that cannot match gets data without runs, and callers look
    // at matchCondition to learn whether there is a shape.
    if (!tile.CanMatch()) return data;
    const ColorIndex color = tile.Piece() ? NormalPiece::ColorOf(*tile.Piece()) : ColorIndex::NONE;
    // Pieces without a colour would otherwise count as equal to each other.
    if (color != ColorIndex::NONE && color != ColorIndex::NO_COLOR)
        for (int i = 0; i < int(Direction::LENGTH); ++i)
        {
            const Direction direction = Direction(i);
            // Lines may be long, while a diagonal neighbour matters only as the corner of a
            // square, so one step is enough there.
            data->SetRun(direction, CountRun(controller, *data, tile, color, direction, IsStraight(direction) ? 99 : 1));
        }
    if (data->CanHaveShape()) data->ApplyMatchCondition(controller);
    return data;
}

bool Match3InteractionStrategy::MayMatch(IPlayGameController& controller, const Tile& tile) const
{
    using enum Direction;
    if (!tile.Piece()) return false;
    // Compares colours only and ignores match state and camera. That may let a tile through which
    // CreateMatchData then turns down, but the reverse must not happen, or a match would be
    // missed.
    const auto next = [color = NormalPiece::ColorOf(*tile.Piece())](const Tile& from, Direction direction) -> const Tile*
    {
        const Tile* other = from.Neighbour(direction);
        return other && other->Piece() && NormalPiece::ColorOf(*other->Piece()) == color ? other : nullptr;
    };

    // Every shape has three in line, or is a square.
    const Tile *up = next(tile, UP), *down = next(tile, DOWN), *left = next(tile, LEFT), *right = next(tile, RIGHT);
    // The tile may be the middle of three or either end: up and down, two up, or two down. The
    // next line does the same sideways.
    if ((up && (down || next(*up, UP))) || (down && next(*down, DOWN))) return true;
    if ((left && (right || next(*left, LEFT))) || (right && next(*right, RIGHT))) return true;
    // One side is enough to look at. If left and right both had the colour, the line above would
    // have returned already.
    if (const Tile* beside = left ? left : right; beside && ((up && next(*beside, UP)) || (down && next(*beside, DOWN)))) return true;

    // What remains is a locked neighbour of the same colour. One that lies two steps away in line,
    // behind an equal tile, was already found as three in line. Without locks on the board the
    // eight lookups are saved.
    if (controller.GetBoard().Locks() == 0) return false;
    return std::ranges::any_of(std::array{UP, DOWN, LEFT, RIGHT, UP_LEFT, UP_RIGHT, DOWN_LEFT, DOWN_RIGHT}, [&](Direction direction)
    {
        const Tile* other = next(tile, direction);
        return other && other->IsLocked();
    });
}

bool Match3InteractionStrategy::IsUnstable(IPlayGameController& controller, std::optional<BoardArea> boardArea)
{
    return std::ranges::any_of(controller.Tiles(),
                               [&](Tile* tile) { return IsInside(boardArea, *tile) && InteractionHelper::HasMatch(controller, *tile); });
}

Generator<Ref<IInteraction>> Match3InteractionStrategy::CreateInteractionInfos(IPlayGameController& controller,
                                                                               std::optional<BoardArea> boardArea)
{
    // Without an area the search covers what the current camera shows.
    if (!boardArea) boardArea = controller.CreateCurrentCameraBoardArea();
    // The order matters for speed. A caller that stops at the first move, as IsInteractable does,
    // gets to the clone of the last generator only if there is neither a tap nor a merge.
    for (Ref<IInteraction>& tap : GenerateSingleTouchInteractions(controller, boardArea)) co_yield tap;
    for (Ref<IInteraction>& merge : GenerateMergeInteractions(controller, boardArea)) co_yield merge;
    for (Ref<IInteraction>& match : GenerateMatchInteractions(controller, boardArea)) co_yield match;
}

Generator<Ref<IInteraction>> Match3InteractionStrategy::GenerateSingleTouchInteractions(IPlayGameController& controller, Area boardArea)
{
    for (Tile* tile : controller.GetBoard().Special())
        if (IsInside(boardArea, *tile) && tile->CanSingleTouchActivation()) co_yield SingleTouchInteraction::Get(controller, *tile);
}

Generator<Ref<IInteraction>> Match3InteractionStrategy::GenerateMergeInteractions(IPlayGameController& controller, Area boardArea)
{
    const auto& rules = controller.Initializer().MergeConditions();
    // If two normal pieces can merge, a merge may lie anywhere, and every tile is searched.
    // Otherwise the tiles around special pieces that some rule takes are enough.
    const bool normalOnesMerge = std::ranges::any_of(rules, [](const Ref<MergeCondition>& rule)
    { return rule.Get()->CanMerge(EntityIndex::NORMAL_PIECE, EntityIndex::NORMAL_PIECE); });
    const auto canMerge = [&](const Tile& tile)
    { return std::ranges::any_of(rules, [&](const Ref<MergeCondition>& rule) { return rule.Get()->Takes(tile.Piece()->Index()); }); };

    CellSet cells = AroundSpecial(controller.GetBoard(), canMerge);
    if (normalOnesMerge)
        for (const Tile* tile : controller.Tiles()) cells.Set(tile->Index(), true);
    for (Tile* tile : TileSet(cells, controller.Tiles()))
    {
        if (tile->GetSwapState() != Tile::SwapState::Possible) continue;
        // All four sides are tried because the order of the two tiles counts in a merge. A pair
        // can thus come up twice, once with each tile as the target.
        for (Tile* adjacent : {tile->Right(), tile->Up(), tile->Left(), tile->Down()})
            if (adjacent && (normalOnesMerge || tile->HasSpecialPiece() || adjacent->HasSpecialPiece()))
                if (Ref<IInteraction> merge = GenerateMergeInteractionData(controller, boardArea, *tile, adjacent)) co_yield merge;
    }
}

Ref<IInteraction> Match3InteractionStrategy::GenerateMergeInteractionData(IPlayGameController& controller, const Area& boardArea,
                                                                          Tile& target, Tile* adjacent)
{
    // The null test has to come first, as the others use the tile. An empty result makes the
    // caller go on to the next neighbour.
    if (!adjacent || !IsInside(boardArea, target) || !IsInside(boardArea, *adjacent) ||
        !MergeCondition::FindRule(controller, target, *adjacent) || !target.CanMerge() || !adjacent->CanMerge() ||
        !InteractionHelper::CanSwap(controller, target, *adjacent))
        return {};
    return Guard([&] { return MergeCondition::Generate(controller, &target, adjacent); });
}

Generator<Ref<IInteraction>> Match3InteractionStrategy::GenerateMatchInteractions(IPlayGameController& controller, Area boardArea)
{
    // Swaps are tried on a copy, since the board itself may be on the screen.
    const Ref<IPlayGameController> clone = controller.Clone();
    // The locks are carried over so that a run on the copy ends where it would end on the board.
    for (const Tile* tile : controller.Tiles())
        if (tile->IsLocked()) clone->GetTile(tile->Index())->Lock(); // a copy starts without
    for (Tile* tile : controller.Tiles())
    {
        if (!IsInside(boardArea, *tile) || tile->GetSwapState() != Tile::SwapState::Possible) continue;
        // A swap gives the same board from either side, so right and up suffice: the pair with the
        // left neighbour had its turn when that neighbour was the tile.
        for (Tile* adjacent : {tile->Right(), tile->Up()})
        {
            if (!adjacent || !IsInside(boardArea, *adjacent) || !InteractionHelper::CanSwap(controller, *tile, *adjacent)) continue;
            // Whether the swap is allowed was asked of the real board; from here on only the
            // copy's tiles are moved.
            Tile &a = *clone->GetTile(tile->Index()), &b = *clone->GetTile(adjacent->Index());
            InteractionHelper::SwapMovableEntity(a, b);
            const auto matches = MatchInteraction::Generate(*clone, a, b);
            // Swapped back before anything is yielded. The next pair needs the copy as it was, and
            // the matches have been collected already.
            InteractionHelper::SwapMovableEntity(a, b);
            for (const Ref<MatchInteraction>& match : matches)
            {
                // The match was found on the copy and is given the real tiles here, the one where
                // it forms first and its partner second.
                if (match->SelectedTile() == &a) match->SetSwap(*tile, *adjacent);
                else match->SetSwap(*adjacent, *tile);
                co_yield match;
            }
        }
    }
}

}
