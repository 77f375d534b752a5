/*
 * Gives the shapes two shared services: the colour for the piece that a match leaves, and a test
 * for whether a shuffle can lay out a possible move around a tile.
 */
#include "match3/matching/MatchCondition.h"

#include "match3/matching/MatchInteraction.h"
#include "match3/matching/ShuffleRule.h"
#include "match3/model/IPlayGameController.h"

using namespace Engine;

namespace Gildrake
{

ColorIndex MatchCondition::GetColor(const MatchInteraction& data, bool hasColor)
{
    if (!hasColor) return ColorIndex::NO_COLOR;
    return Ptr<IColor>(Ptr<Entity>(data.SelectedPiece())->As<IColor>())->Color();
}

bool MatchCondition::CanInjectPattern(IPlayGameController& controller, const std::optional<BoardArea>& boardArea, int targetIndex,
                                      const std::vector<ShuffleHistory>& shuffleHistories, PatternIndices& indices) const
{
    if (pattern.Masks.empty() || !boardArea) return false;
    const Tile* target = controller.GetTile(targetIndex);
    if (!target) return false;

    // Only tiles named in the shuffle's histories qualify, so the pattern never claims one that
    // the shuffle did not touch. The target itself is only checked for existence.
    auto isFree = [&](const Tile* tile)
    {
        return tile && boardArea->IsInside(*tile) && tile->GetSwapState() == Tile::SwapState::Possible && tile->Piece() &&
               tile->Piece()->GetMatchState() == MatchState::READY && tile->CanMatch() &&
               std::ranges::any_of(shuffleHistories,
                                   [&](const ShuffleHistory& history) { return history.from.Get() == tile || history.to.Get() == tile; });
    };
    for (const ConditionPattern::Mask& mask : pattern.Masks)
    {
        indices.clear();
        for (Coordinate offset : mask.Coordinates)
        {
            // For a target at 3,3, an offset of Column -2 and Row 0 gives tile 1,3. Beyond the
            // edge isFree turns a null tile down.
            const Tile* tile = controller.GetTile(target->X() + offset.Column, target->Y() + offset.Row);
            if (!isFree(tile)) break;
            indices.push_back(tile->Index());
        }
        // A smaller count means that a tile was refused; an empty mask never fits.
        if (!indices.empty() && indices.size() == mask.Coordinates.size()) return true;
    }
    indices.clear();
    return false;
}

}
