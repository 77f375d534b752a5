/*
 * Lists the moves that a board offers and hands them to the caller one at a time, as they are
 * asked for. Matches come from Search, which copies the coloured pieces into a MatchJob, lets it
 * look for runs cell by cell, and turns its results back into interactions that one of the game's
 * conditions must accept. Swaps that set off a special piece need no equal colours, so they are
 * looked for separately, beside the special pieces. The job's picture is built once per search
 * while tiles are read live, so the board must not change between two results.
 */
#include "match3/matching/Match3InteractionStrategyToJob.h"

#include "match3/abilities/NormalPiece.h"
#include "match3/matching/InteractionHelper.h"
#include "match3/matching/MatchConditions.h"
#include "match3/matching/MatchInteraction.h"
#include "match3/matching/MatchJob.h"
#include "match3/model/IPlayGameController.h"

using namespace Engine;

namespace Gildrake
{

Generator<Ref<IInteraction>> Match3InteractionStrategyToJob::CreateInteractionInfos(IPlayGameController& controller,
                                                                                    std::optional<BoardArea> boardArea)
{
    // The area is settled before the generators take their own copies of it, so all four look at
    // the same part of the board.
    if (!boardArea) boardArea = controller.CreateCurrentCameraBoardArea();
    for (Ref<IInteraction>& tap : GenerateSingleTouchInteractions(controller, boardArea)) co_yield tap;
    for (Ref<IInteraction>& merge : GenerateMergeInteractions(controller, boardArea)) co_yield merge;
    for (Ref<IInteraction>& swap : GenerateSwapInteractions(controller, boardArea)) co_yield swap;
    for (Ref<IInteraction>& match : GenerateMatchInteractions(controller, boardArea)) co_yield match;
}

Generator<Ref<IInteraction>> Match3InteractionStrategyToJob::GenerateSwapInteractions(IPlayGameController& controller, Area boardArea)
{
    // The neighbours must be in the set because the loop below looks only to the right and up,
    // which meets each pair once. With a special piece at 3,3, the pair 2,3 and 3,3 is found from
    // tile 2,3, which holds no special piece itself.
    const CellSet cells = AroundSpecial(controller.GetBoard(), [](const Tile& tile) { return tile.CanSingleTouchActivation(); });
    for (Tile* tile : TileSet(cells, controller.Tiles()))
        for (Tile* adjacent : {tile->Right(), tile->Up()})
            if (Ref<IInteraction> swap = GenerateSwapInteractionData(controller, boardArea, *tile, adjacent)) co_yield swap;
}

Ref<IInteraction> Match3InteractionStrategyToJob::GenerateSwapInteractionData(IPlayGameController& controller, const Area& boardArea,
                                                                              Tile& target, Tile* adjacent)
{
    // The null tests come first because the board's edge has no neighbour there and the later
    // tests read the adjacent piece.
    if (!adjacent || !adjacent->Piece() || adjacent->Piece()->GetColor().Value() >= 0 || !IsInside(boardArea, target) ||
        !IsInside(boardArea, *adjacent) || !(target.CanSingleTouchActivation() || adjacent->CanSingleTouchActivation()) ||
        !adjacent->CanMatch() || !InteractionHelper::CanSwap(controller, target, *adjacent))
        return {}; // some blockers have no colour either, and would swap back

    const Ref<MatchInteraction> swap = MatchInteraction::CreateDefault(true, {adjacent, &target});
    // No run is counted for this swap, so only a NoColorMatchCondition is asked. The first that
    // accepts it is stored in the interaction; when none does, the pair is no move.
    for (const Ref<MatchCondition>& condition : controller.MatchConditions())
        if (CachedCast<NoColorMatchCondition>(condition.Get()) && condition->CanMatch(*swap))
        {
            swap->matchCondition = condition;
            return swap;
        }
    return {};
}

Generator<Ref<IInteraction>> Match3InteractionStrategyToJob::GenerateMatchInteractions(IPlayGameController& controller, Area boardArea)
{
    std::vector<int> cells(controller.Tiles().size());
    std::iota(cells.begin(), cells.end(), 0);
    // Search keeps only a span of the cells. The vector lives in this coroutine's frame, so the
    // span stays valid while both are suspended between two moves.
    for (Ref<MatchInteraction>& match : Search(controller, boardArea, cells, true))
    {
        // Few swaps match, so it is only now that the lower left tile of the two is asked whether anything there can be moved.
        const Tile* first = std::ranges::min(match->InputTiles(), {}, &Tile::Index);
        if (first->CanMove()) co_yield std::move(match);
    }
}

// Search runs to its end before this returns, so the indices need to live only as long as the
// call. Whether the tiles can be moved is not asked here, as GenerateMatchInteractions does.
std::vector<Ref<MatchInteraction>> Match3InteractionStrategyToJob::GenerateMatchInteractionDataInJob(
    IPlayGameController& controller, const std::optional<BoardArea>& boardArea, const std::vector<int>& processTileIndices, bool byInput)
{
    std::vector<Ref<MatchInteraction>> matches;
    for (Ref<MatchInteraction>& match : Search(controller, boardArea, processTileIndices, byInput)) matches.push_back(std::move(match));
    return matches;
}

Generator<Ref<MatchInteraction>> Match3InteractionStrategyToJob::Search(IPlayGameController& controller, Area boardArea,
                                                                        std::span<const int> cells, bool byInput)
{
    // A board is searched in the time that it takes to wake another thread, and this way the moves have a fixed order.
    MatchJob job(byInput, controller.Width(), controller.Height(), boardArea);
    CreateBitBoard(controller, job);
    Ref<MatchInteraction> next;
    for (const int cell : cells)
    {
        if (job.HasNoSwap(cell)) continue;
        for (const JobMatchInteraction& result : job.Execute(cell))
        {
            // A refused candidate stays in next and is overwritten by the following result. A new
            // object is needed only after a yield has given the last one away.
            if (!next) next = MatchInteraction::CreateDefault(byInput, {});
            Fill(*next, controller, result);
            next->ApplyMatchCondition(controller);
            // CanSwap is asked only once a shape fits, and not at all for tiles judged as they
            // stand, since nothing is swapped then.
            if (next->matchCondition && (!byInput || InteractionHelper::CanSwap(controller, *controller.GetTile(result.TargetIndex),
                                                                                *controller.GetTile(result.AdjacentIndex))))
                co_yield std::exchange(next, nullptr);
        }
    }
}

void Match3InteractionStrategyToJob::CreateBitBoard(IPlayGameController& controller, MatchJob& job)
{
    for (const Tile* tile : controller.Tiles())
    {
        const Entity* piece = tile->Piece();
        if (!piece || piece->GetMatchState() != MatchState::READY || !job.BoardArea.IsInside(tile->X(), tile->Y())) continue;
        const ColorIndex color = NormalPiece::ColorOf(*piece);
        if (color == ColorIndex::NONE || color == ColorIndex::NO_COLOR || !tile->CanMatch()) continue;
        job.Set({tile->X(), tile->Y()}, color);
        if (tile->IsLocked()) job.Temporary.push_back(tile->Index());
    }
    // This waits until the loop has set all the tiles, so that no swap is judged on half a board.
    if (job.NeedToSwap) job.FindSwaps();
}

// Tiles, temporary and the runs of all directions are written each time, because Search may pass
// an object that still holds a refused candidate's values.
void Match3InteractionStrategyToJob::Fill(MatchInteraction& interaction, IPlayGameController& controller, const JobMatchInteraction& source)
{
    Tile& target = *controller.GetTile(source.TargetIndex);
    if (source.NeedToSwap) interaction.SetSwap(*controller.GetTile(source.AdjacentIndex), target);
    else interaction.SetTiles({&target});
    interaction.temporary = source.IsTemporary;
    for (int i = 0; i < int(Direction::LENGTH); ++i) interaction.SetRun(Direction(i), source.Counts[size_t(i)]);
}

}
