/*
 * Narrows the base condition: a match that it allows is still refused when the selected tile has a
 * Movable cover. No selected tile or no cover passes.
 */
#include "game/rules/definition/CustomNoColorMatchCondition.h"

#include "game/rules/overlays/CustomDurableCover.h"
#include "match3/matching/MatchInteraction.h"

namespace Custom
{

bool CustomNoColorMatchCondition::CanMatch(const MatchInteraction& data) const
{
    if (!NoColorMatchCondition::CanMatch(data)) return false;
    const Tile* selected = data.SelectedTile();
    const auto* cover = selected ? selected->GetEntity<CustomDurableCover>() : nullptr;
    return !cover || cover->EntityType() != CustomDurableCover::Type::Movable;
}

}
