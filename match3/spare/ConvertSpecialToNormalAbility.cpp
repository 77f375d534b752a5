/*
 * Picks random tiles with special pieces and puts normal pieces of the same colour in their place.
 * Run chooses from the whole board with CanTarget, whatever targets it is given, and passes those
 * on to the view alone. With a view, AffectTiles gets Convert as the work to do on a tile; without
 * one, Run calls it directly.
 */
#include "match3/spare/ConvertSpecialToNormalAbility.h"

#include "foundation/utility/CollectionExtension.h"
#include "match3/abilities/AffectTiles.h"
#include "match3/abilities/FlyAwayAbility.h"
#include "match3/abilities/NormalPiece.h"
#include "match3/model/IPlayGameController.h"

using namespace Engine;

namespace Gildrake
{

Task<> ConvertSpecialToNormalAbility::Run(IPlayGameController& controller, std::vector<Tile*> targets)
{
    std::vector<Tile*> tiles;
    std::ranges::copy_if(controller.Tiles(), std::back_inserter(tiles), [this](const Tile* tile) { return CanTarget(*tile); });
    if (tiles.empty()) co_return;
    tiles = Q7NModule::Utility::Shuffle(tiles);
    // Cutting after the shuffle makes the choice random: of 10 candidates and a count of 3, the
    // first 3 of the new order stay. A negative count becomes 0 before the cast to an unsigned
    // size.
    if (int(tiles.size()) > targetTileCount) tiles.resize(size_t(std::max(0, targetTileCount)));

    if (!View())
    {
        for (Tile* tile : tiles) Guard([&] { Convert(controller, *tile); });
        co_return;
    }
    co_await AffectTiles(controller, *this, tiles, KeepLocked, [this, &controller](Tile& tile) { Convert(controller, tile); },
                         [this, targets, tiles](IPlayGameView& view, TileStep report)
    { return View()->OnPrepareAbility(view, *this, targets, tiles, std::move(report)); });
    co_await Show(controller, [&](IPlayGameView& view) { return View()->OnAfterRun(view, *this, targets, tiles); });
}

void ConvertSpecialToNormalAbility::Convert(IPlayGameController& controller, Tile& tile)
{
    const Ref<Entity> piece = controller.CreateEntity(EntityIndex::NORMAL_PIECE);
    // The colour is read while the special piece is still on the tile, so this has to come before
    // SetEntity.
    Ptr<IColor>(piece->As<IColor>())->SetColor(tile.GetColor());
    tile.SetEntity(piece, true, true);
}

bool ConvertSpecialToNormalAbility::CanTarget(const Tile& tile)
{
    const Entity* piece = tile.Piece();
    return piece && !tile.IsLocked() &&
           (piece->As<LinePiece>() || piece->As<BombPiece>() || piece->As<FlyAwayPiece>() || piece->As<CrossPiece>());
}

}
