/*
 * Lays or renews special shades on the tiles given at construction, as far as the strategy allows
 * each of them, and then brings the view up to date. The targets passed to Run are not used. The
 * ability's own view, if it has one, is awaited last, when the board has already changed.
 */
#include "game/rules/abilities/CustomSpreadSpecialShadeAbility.h"

#include "game/rules/overlays/CustomNormalShade.h"
#include "match3/abilities/AffectTiles.h"
#include "match3/play/IPlayGameView.h"

namespace Custom
{

static void LaySpecialShade(IPlayGameController& controller, Tile& tile)
{
    constexpr int durability = 2, special = int(CustomNormalShade::Type::Special);
    // A special shade that lies here already is kept and goes back to full durability, say from 1
    // to 2; any other case gets a new shade.
    if (auto* lying = tile.GetEntity<CustomNormalShade>(); lying && lying->DisplayType() == special)
    {
        lying->SetDurability(durability);
        controller.OnChangeEntity(tile, *lying);
        return;
    }
    const Ref<CustomNormalShade> shade = controller.CreateEntity<CustomNormalShade>(EntityIndex::NORMAL_SHADE);
    shade->SetDisplayType(special);
    shade->SetDurability(durability);
    tile.SetEntity(shade);
}

Task<> CustomSpreadSpecialShadeAbility::Run(IPlayGameController& controller, std::vector<Tile*> targets)
{
    // The list may hold null tiles, which are skipped.
    for (Tile* tile : affectedTiles)
        if (tile && strategy->CanAffectTile(controller, *tile)) LaySpecialShade(controller, *tile);

    // Shades are drawn joined, so their neighbours have changed too.
    if (const Ptr<IPlayGameView> view = controller.View())
        for (Tile* tile : controller.PlayingTiles())
            if (Entity* shade = tile->GetEntity(EntityIndex::NORMAL_SHADE)) view->OnUpdateEntity(*tile, *shade);
    if (View())
        co_await Show(controller, [&](IPlayGameView& view) { return View()->OnAfterRun(view, *this, affectedTiles, affectedTiles); });
}

}
