#pragma once

#include "match3/model/BoardArea.h"
#include "match3/model/Direction.h"
#include "match3/play/ChangeReasons.h"

namespace Gildrake
{

class IInteraction;
class MatchInteraction;
class MergeCondition;

/// What all who move pieces share.
struct InteractionHelper
{
    static Ref<MatchInteraction> CreateMatchData(IPlayGameController& controller, Tile& tile, bool byInput);
    static bool MayMatch(IPlayGameController& controller, const Tile& tile);
    static bool HasMatch(IPlayGameController& controller, Tile& tile);

    /// Whether there is a move at all.
    static bool IsInteractable(IPlayGameController& controller, const std::optional<BoardArea>& boardArea);

    static bool CanSwap(IPlayGameController& controller, Tile& a, Tile& b);

    /// Swaps, and ends when that was shown.
    static Task<> SwapAsync(IPlayGameController& controller, Tile& a, Tile& b, SwapReason reason);

    /// What can move changes places, at once and unseen. Done twice, everything is as it was.
    static void SwapMovableEntity(Tile& first, Tile& second);

    /// Shows a merge, counts it for the missions and spends the move. The condition is executed afterwards.
    static Task<> Merge(IPlayGameController& controller, Tile& a, Tile& b, MergeCondition& mergeCondition);

    /// The same for a whole group of pieces that come together on pivot.
    static Task<> Merge(IPlayGameController& controller, Tile& pivot, Tile& a, Tile& b, MergeCondition& mergeCondition);

    /// Leaves a spread on a tile, and shows it.
    static void MakeSpread(IPlayGameController& controller, Tile& tile);

    /// Where the partner of the first input tile lies; NONE for a tap.
    static Direction GetInputDirection(const IInteraction& interaction);
    static std::string GetInputIndexString(const IInteraction& interaction);

private:
    static void CheckMergeSpecialPieceMission(IPlayGameController& controller, Tile& a, Tile& b, const MergeCondition& mergeCondition);
};

}
