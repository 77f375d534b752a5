/*
 * Picks the tiles for a strike at random places, the best rated ones first. GetAffectedTiles takes
 * rated tiles from the top, fills up with random ones that can be hit, and mixes the result. Run
 * switches on the merging of spread before the base class does the rest.
 */
#include "game/rules/board/CustomHitRandomPiece.h"

#include "game/rules/board/CustomTile.h"
#include "game/rules/board/GildrakeCustomExtension.h"
#include "game/rules/definition/BlockerKind.h"
#include "match3/model/IPlayGameController.h"
#include "match3/model/Shuffle.h"

namespace Custom
{

Task<> CustomHitRandomAbility::Run(IPlayGameController& controller, std::vector<Tile*> targets)
{
    Q7NLogger::Log("CustomHitRandomAbility.Run");
    if (GildrakeCustomExtension::HasSpreadMission(controller)) MergeSpread(true);
    return HitRandomAbility::Run(controller, std::move(targets));
}

std::optional<std::vector<Tile*>> CustomHitRandomAbility::GetAffectedTiles(IPlayGameController& controller,
                                                                           const std::vector<Tile*>& targets)
{
    std::vector<CustomTile*> rated;
    // Groups None and NeverTarget stay out of the rated list, but such tiles can still be drawn as
    // fillers below.
    for (Tile* each : controller.PlayingTiles())
        if (auto* tile = dynamic_cast<CustomTile*>(each); tile && tile->GetFlyawayGroup() > FlyawayPriorityGroup::None)
            rated.push_back(tile);
    // Sorts by the stored number, highest first. Calling GetIntValue here would draw chance anew
    // in each comparison and break the order.
    std::ranges::stable_sort(rated, std::greater(), &CustomTile::CurrentFlyawayPriorityValue);

    const size_t count = size_t(std::max(0, HitTileCount()));
    // With a count of 20 and 6 rated tiles, all 6 are taken and 14 are left to fill.
    std::vector<Tile*> chosen(rated.begin(), rated.begin() + std::ptrdiff_t(std::min(count, rated.size())));
    if (chosen.size() < count)
    {
        std::vector<Tile*> others;
        std::ranges::copy_if(controller.PlayingTiles(), std::back_inserter(others),
                             [&](Tile* tile) { return CanHit(*tile) && std::ranges::find(chosen, tile) == chosen.end(); });
        others = Shuffle(others, controller.Random());
        // The subtraction cannot wrap, since chosen is smaller than count here.
        others.resize(std::min(others.size(), count - chosen.size()));
        chosen.insert(chosen.end(), others.begin(), others.end());
    }
    Q7NLogger::Log("CustomHitRandomAbility.GetAffectedTiles");
    // Mixed once more, so that the order does not give away the ratings.
    return Shuffle(chosen, controller.Random());
}

static const ListEntry hitsAtRandom(BlockerKind::All, EntityIndex::HIT_RANDOM_PIECE,
                                    [] { return BlockerKind{.prototype = New<CustomHitRandomPiece>(20)}; });

}
