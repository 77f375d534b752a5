#pragma once

#include "engine/core/Generator.h"
#include "match3/model/BoardArea.h"
#include "match3/play/IInteraction.h"

namespace Gildrake
{

class MatchInteraction;

/// How the player's input becomes moves: by swaps, or by taps on groups. One object serves every board.
class IInteractionStrategy : public Object
{
public:
    /// Carries out the player's swap, merge or tap, and gives what is to be executed; the move is spent by then. The list is
    /// empty when the board stands again as it did, and there is none when the input was no move at all.
    virtual Task<std::optional<Interactions>> Interact(IPlayGameController& controller, std::vector<Tile*> tiles) = 0;

    /// The equal colours around a tile, and the shape that they form, if any. Unless byInput, locked tiles end a run.
    virtual Ref<MatchInteraction> CreateMatchData(IPlayGameController& controller, Tile& tile, bool byInput) = 0;

    /// False where CreateMatchData could find neither a shape nor a locked tile that may yet join one. That holds for most tiles, and is
    /// soon found out.
    virtual bool MayMatch(IPlayGameController& controller, const Tile& tile) const { return true; }

    /// Every possible move within the area, or on the whole board. None is executed, and the board does not change.
    virtual Engine::Generator<Ref<IInteraction>> CreateInteractionInfos(IPlayGameController& controller,
                                                                        std::optional<BoardArea> boardArea) = 0;

    /// Whether a match stands ready.
    virtual bool IsUnstable(IPlayGameController& controller, std::optional<BoardArea> boardArea) = 0;
};

}
