#pragma once

#include "match3/matching/IInteractionStrategy.h"
#include "match3/model/Board.h"
#include "match3/model/Tile.h"

namespace Gildrake
{

class MergeCondition;

/// The player swaps two neighbours, which match or merge, or taps a special piece.
class Match3InteractionStrategy : public IInteractionStrategy
{
public:
    Task<std::optional<Interactions>> Interact(IPlayGameController& controller, std::vector<Tile*> tiles) override;
    Ref<MatchInteraction> CreateMatchData(IPlayGameController& controller, Tile& tile, bool byInput) override;
    bool MayMatch(IPlayGameController& controller, const Tile& tile) const override;
    Engine::Generator<Ref<IInteraction>> CreateInteractionInfos(IPlayGameController& controller,
                                                                std::optional<BoardArea> boardArea) override;
    bool IsUnstable(IPlayGameController& controller, std::optional<BoardArea> boardArea) override;

protected:
    using Area = std::optional<BoardArea>;

    virtual Engine::Generator<Ref<IInteraction>> GenerateSingleTouchInteractions(IPlayGameController& controller, Area boardArea);
    virtual Engine::Generator<Ref<IInteraction>> GenerateMergeInteractions(IPlayGameController& controller, Area boardArea);
    virtual Ref<IInteraction> GenerateMergeInteractionData(IPlayGameController& controller, const Area& boardArea, Tile& target,
                                                           Tile* adjacent);
    virtual Engine::Generator<Ref<IInteraction>> GenerateMatchInteractions(IPlayGameController& controller, Area boardArea);

    /// The decision for two tiles: merge where they stand, or swap, and swap back when nothing comes of it.
    virtual Task<std::optional<Interactions>> SwapOrMerge(IPlayGameController& controller, Tile& a, Tile& b);
    virtual Task<> AfterSwap(IPlayGameController& controller, Tile& a, Tile& b, bool isRollBack);
    virtual bool OnlyMerge(IPlayGameController& controller, MergeCondition* mergeCondition, const std::vector<Tile*>& tiles);
    virtual bool IsRollBack(IPlayGameController& controller, MergeCondition* mergeCondition,
                            std::span<const Ref<MatchInteraction>> matches);

    static bool IsInside(const Area& boardArea, const Tile& tile) { return !boardArea || boardArea->IsInside(tile); }

    /// Some of the special pieces, and all tiles beside them. Most boards are nearly all normal pieces, and what only others do need not
    /// be looked for between two of these.
    template <class Test> static CellSet AroundSpecial(const Board& board, Test&& test)
    {
        CellSet found;
        found.Reserve(int(board.Tiles().size()));
        for (const Tile* tile : board.Special())
        {
            if (!test(*tile)) continue;
            found.Set(tile->Index(), true);
            for (const Tile* next : tile->AdjacentTiles()) found.Set(next->Index(), true);
        }
        return found;
    }
};

}
