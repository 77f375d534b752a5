/*
 * Decides where a thrown cover may land and which tile gets it. CanThrow rejects tiles that cannot
 * take the cover. SetCandidateOrder narrows a list of candidates to a single tile: it draws a kind
 * by weight, uses IsOfType to find tiles of that kind, and drops the kind if there are none.
 */
#include "game/rules/abilities/CustomSpreadDurableCoverAbility.h"

#include "foundation/utility/EnumerableExtension.h"
#include "foundation/utility/ProbabilityCalculator.h"
#include "foundation/utility/TimeTracker.h"
#include "game/data/Extensions.h"

namespace Custom
{

double CustomSpreadDurableCoverAbility::SpreadDelay() const { return Extensions::ToMilliseconds(spreadDelay) / 1000.0; }

bool CustomSpreadDurableCoverAbility::CanThrow(Tile& destTile, const Entity& throwEntity)
{
    // A tile that already has something in the cover's own layer cannot take another.
    if (destTile.HasLayer(throwEntity.GetLayer()) || destTile.IsLocked() || destTile.IsLockedDrop()) return false;
    if (destTile.HasEntity(EntityIndex::ROLL_UP) || destTile.HasEntity(EntityIndex::PERMANENT_NORMAL_PIECE_SPREADER)) return false;
    // A tile without a piece passes; a piece that cannot be destroyed does not.
    if (destTile.Piece() && !destTile.Piece()->CanDestroy()) return false;
    for (const Entity* entity : destTile.Entities())
        if (const IRect* rect = entity->As<IRect>(); rect && !rect->IsOneCell()) return false;
    return true;
}

// Asks whether any entity on the tile is of the kind, so a normal piece above an immovable entity
// counts both as NormalPiece and as FixedBlocker. EmptyPiece fits only a tile with no entities at
// all.
bool CustomSpreadDurableCoverAbility::IsOfType(const Tile& tile, CandidateType type)
{
    const auto typeOf = [](const Entity& entity)
    {
        if (entity.Index() == EntityIndex::NORMAL_PIECE) return CandidateType::NormalPiece;
        return entity.CanMove() ? CandidateType::MovableBlocker : CandidateType::FixedBlocker;
    };
    bool isEmpty = true;
    for (const Entity* entity : tile.Entities())
    {
        if (typeOf(*entity) == type) return true;
        isEmpty = false;
    }
    return isEmpty && type == CandidateType::EmptyPiece;
}

std::vector<Tile*> CustomSpreadDurableCoverAbility::SetCandidateOrder(std::vector<Tile*> candidates, IPlayGameController& controller)
{
    const auto tracked = Q7NModule::Utility::ANRLoggingTimeTracker::Get("CustomSpreadDurableCoverAbility.SetCandidateOrder");
    // The weights add up to 10, of which blockers hold 8. They apply to kinds and not to tiles, so
    // one movable blocker among many normal pieces still has the weight 5.
    std::vector<std::pair<int, CandidateType>> probabilities{{5, CandidateType::MovableBlocker},
                                                             {3, CandidateType::FixedBlocker},
                                                             {1, CandidateType::NormalPiece},
                                                             {1, CandidateType::EmptyPiece}};
    while (!probabilities.empty())
    {
        const CandidateType type = Q7NModule::Utility::ProbabilityCalculator::Calculate(probabilities);
        std::vector<Tile*> ofType = candidates;
        std::erase_if(ofType, [type](const Tile* tile) { return !IsOfType(*tile, type); });
        if (!ofType.empty()) return {Q7NModule::Utility::PickRandom(ofType)};
        // Without this the same empty kind could be drawn again and again. If there are only
        // normal pieces, the other kinds drop out as they are drawn, and NormalPiece is found by
        // the fourth draw at the latest.
        std::erase_if(probabilities, [type](const auto& entry) { return entry.second == type; });
    }
    Q7NLogger::Log("CustomSpreadDurableCoverAbility.SetCandidateOrder::probabilities are Empty.");
    // Reached when no candidate is of any kind, as with an empty list.
    return {};
}

}
