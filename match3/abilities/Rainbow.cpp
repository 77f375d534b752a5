/*
 * Finds the tiles that a rainbow takes and passes them on to AffectTiles. TilesOfColor answers
 * with one snapshot, while Search is a generator that reads the board anew on each pass and counts
 * on its consumer to claim or change what it was given. Fire ties the steps to the view's reports.
 */
#include "match3/abilities/Rainbow.h"

#include "match3/model/EditorLogger.h"
#include "match3/play/IPlayGameView.h"

using namespace Engine;

namespace Gildrake
{

std::vector<Tile*> Rainbow::TilesOfColor(const IPlayGameController& controller, ColorIndex color)
{
    std::vector<Tile*> tiles;
    // HasColor tests plain equality, so a negative colour would otherwise gather the pieces that
    // carry the same one.
    if (color.Value() < 0) return tiles;
    for (Tile* tile : controller.PlayingTiles())
        if (HasColor(*tile, color) && !tile->PreventMatch()) tiles.push_back(tile);
    return tiles;
}

bool Rainbow::CanClaim(const Tile& tile)
{
    const Entity* piece = tile.Piece();
    return tile.Visible() && piece && piece->As<IColor>() && piece->GetMatchState() != MatchState::DESTROYED && !tile.IsLockedRainbow() &&
           tile.FlyAwayCount() == 0 && std::ranges::none_of(tile.Entities(), &Entity::PreventMatch);
}

Generator<RainbowTarget> Rainbow::Search(IPlayGameController& controller, ColorIndex searchColor,
                                         std::function<std::optional<RainbowTarget>(Tile&)> find)
{
    if (searchColor.Value() < 0) throw std::out_of_range(fmt::format("searchColor={}", searchColor.Value()));
    // A tile that the consumer leaves as it was comes again on the next pass, without end. With
    // two finds in the first pass and none in the second, the search stops after the second.
    for (bool found = true; found;)
    {
        found = false;
        const std::vector<Tile*> pass = controller.PlayingTiles();
        for (Tile* tile : pass)
        {
            std::optional<RainbowTarget> target = find(*tile);
            if (!target) continue;
            found = true;
            co_yield *target;
        }
    }
}

Tile& Rainbow::TileOf(const std::vector<Tile*>& targets)
{
    for (Tile* tile : targets)
        if (tile->HasEntity(EntityIndex::RAINBOW_PIECE)) return *tile;
    throw std::invalid_argument("a rainbow's merge without a rainbow");
}

Task<> Rainbow::Fire(IPlayGameController& controller, Ability& ability, std::vector<Tile*> targets, Tile& from, std::vector<Tile*> affected,
                     KeepTile keep, TileStep step)
{
    // With affected {a, b} and a view, the steps become {from, a, b}, yet OnPrepareAbility still
    // gets {a, b}.
    std::vector<Tile*> reported = affected;
    if (controller.View()) reported.insert(reported.begin(), &from);
    return AffectTiles(controller, ability, std::move(reported), std::move(keep), std::move(step),
                       [&ability, targets = std::move(targets), affected = std::move(affected)](IPlayGameView& view, TileStep report)
    { return view.OnPrepareAbility(ability, targets, affected, std::move(report)); });
}

void Rainbow::WarnOfNoTiles()
{
    if (EditorLogger::EnableLogWarning()) EditorLogger::LogWarning("<color=yellow>Cannot found valid tiles</color>");
}

}
