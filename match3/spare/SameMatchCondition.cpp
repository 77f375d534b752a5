/*
 * Decides whether a tapped tile makes a match and which tiles go with it. It reads the group of
 * connected tiles cached on the tapped tile, so that group must be found before these methods are
 * asked; without one the count is 0, and only a coloured rainbow matches.
 */
#include "match3/spare/SameMatchCondition.h"

#include "engine/core/Random.h"
#include "match3/abilities/RainbowPiece.h"
#include "match3/abilities/SpecialPiece.h"
#include "match3/matching/MatchInteraction.h"
#include "match3/model/IPlayGameController.h"

using namespace Engine;

namespace Gildrake
{

static bool IsColoredRainbow(const MatchInteraction& data)
{
    return dynamic_cast<const ColoredRainbowPiece*>(data.SelectedPiece()) != nullptr;
}

int SameMatchCondition::ConnectedCount(const MatchInteraction& data)
{
    const Tile::Region& group = data.SelectedTile()->CachedColorConnectedTiles();
    return group ? int(group->size()) : 0;
}

bool SameMatchCondition::CanMatch(const MatchInteraction& data) const { return IsColoredRainbow(data) || ConnectedCount(data) > 1; }

std::vector<Tile*> SameMatchCondition::GetMatchedTiles(const MatchInteraction& data) const
{
    std::vector<Tile*> matched;
    // A coloured rainbow matches alone, so its list stays empty. The count also guards the
    // dereference of the cached group. The tapped tile is left out: a group of 4 yields 3 tiles.
    if (!IsColoredRainbow(data) && ConnectedCount(data) > 1)
        std::ranges::copy_if(*data.SelectedTile()->CachedColorConnectedTiles(), std::back_inserter(matched),
                             [&](const Tile* tile) { return tile != data.SelectedTile(); });
    return matched;
}

Ref<Entity> SameMatchCondition::MakeLineEntity(IPlayGameController& controller) const
{
    const Ref<LinePiece> line = controller.CreateEntity<LinePiece>(EntityIndex::LINE_PIECE);
    line->SetColor(ColorIndex::NO_COLOR);
    line->SetLineDirection(Random::Range(0, 2) == 0 ? LineDirection::VERTICAL : LineDirection::HORIZONTAL);
    return line;
}

}
