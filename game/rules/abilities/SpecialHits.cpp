/*
 * Adjusts which tiles some large clears affect, how they hit and how tiles are held meanwhile. The
 * methods override steps of the base abilities, which still do the clearing.
 */
#include "game/rules/abilities/SpecialHits.h"

#include "match3/abilities/AffectTiles.h"
#include "match3/model/IPlayGameController.h"
#include "match3/play/IPlayGameView.h"

namespace Custom
{

TileHold CustomHitAllAbility::Keep(Tile& tile) const { return KeepFromDropping(tile); }
TileHold CustomRemoveShortCrossAbility::Keep(Tile& tile) const { return KeepFromDropping(tile); }

std::optional<std::vector<Tile*>> CustomRemoveShortCrossAbility::GetAffectedTiles(IPlayGameController& controller,
                                                                                  const std::vector<Tile*>& targets)
{
    std::optional<std::vector<Tile*>> tiles = RemoveShortCrossAbility::GetAffectedTiles(controller, targets);
    // The centre goes last, after its neighbours. If the base gives no list, there is none here
    // either.
    if (tiles) tiles->push_back(targets[0]);
    return tiles;
}

bool CustomDirectionClearAbility::CanClear(const Tile& tile) const
{
    // One destructible entity in any layer is enough, with or without a piece.
    return std::ranges::any_of(tile.Entities(), [](const Entity* entity) { return entity->CanDestroy(); });
}

HitType CustomDirectionClearAbility::HitTypeOf(const IPlayGameController& controller) const
{
    // The hit is INFINITE when a view is present and ABILITY on a board without one.
    return controller.View() ? HitType::INFINITE : HitType::ABILITY;
}

std::optional<std::vector<Tile*>> CustomHitSameColorByColorChangerAbility::GetAffectedTiles(IPlayGameController& controller,
                                                                                            const std::vector<Tile*>& targets)
{
    std::vector<Tile*> tiles;
    for (Tile* tile : controller.PlayingTiles())
    {
        // Tiles that prevent matches are skipped as if they had no piece. The targets are not
        // read, and the result is always a list, though it may be empty.
        const Entity* piece = tile->PreventMatch() ? nullptr : tile->Piece();
        const IColor* colored = piece ? piece->As<IColor>() : nullptr;
        if (colored && colored->Color() == Color() && piece->CanDestroy() && piece->CanMove()) tiles.push_back(tile);
    }
    return tiles;
}

}
