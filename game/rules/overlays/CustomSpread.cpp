/*
 * Redraws the neighbours when a spread tile is created during play, and ties the word honey to the
 * kind.
 */
#include "game/rules/overlays/CustomSpread.h"

#include "game/rules/definition/BlockerKind.h"
#include "match3/model/IPlayGameController.h"
#include "match3/play/IPlayGameView.h"

namespace Custom
{

void CustomSpread::OnCreateInGame(IPlayGameController& controller, Tile& tile)
{
    const Ptr<IPlayGameView> view = controller.View();
    if (!view) return;
    // For a tile at (4, 4) the area runs from 3 to 5 both ways. Its entries may be null, and the
    // new tile itself is left out.
    for (Tile* around : controller.GetRectAreaTiles(tile.X() - 1, tile.Y() - 1, 3, 3))
        if (around && around != &tile && around->HasSpread()) view->OnUpdateEntity(*around, *around->GetEntity(EntityIndex::SPREAD));
}

static const ListEntry honey(BlockerKind::All, EntityIndex::SPREAD,
                             [] { return BlockerKind{.words = {{"honey"}}, .prototype = New<CustomSpread>()}; });

}
