/*
 * Changes all playing tiles that meet the condition to a normal piece of one colour, and then
 * pushes the PLAY state. Run collects the tiles once, before anything changes, and gives
 * AffectTiles a step that calls Activate for a tile. The targets passed in do not decide which
 * tiles change.
 */
#include "game/rules/abilities/CustomChangeColorAbility.h"

#include "game/rules/pieces/SpecialPieces.h"
#include "match3/abilities/AffectTiles.h"
#include "match3/model/IPlayGameController.h"
#include "match3/play/GameState.h"
#include "match3/play/IPlayGameView.h"

namespace Custom
{

Task<> CustomChangeColorAbility::Run(IPlayGameController& controller, std::vector<Tile*> targets)
{
    const std::vector<Tile*> affected = GetAffectedTiles(controller);
    {
        // None of them moves before all have changed.
        std::vector<TileHold> holds;
        if (controller.View())
            for (Tile* tile : affected) holds.push_back(tile->Hold(LockType::Ability));
        const TileStep change = [this, &controller](Tile& tile) { Activate(controller, tile); };
        co_await AffectTiles(controller, *this, targets, affected, nullptr, change);
    }
    // The holds ended with the scope above, so no tile is still held by this ability when play
    // resumes.
    controller.PushState(GameStateIndex::PLAY);
}

std::vector<Tile*> CustomChangeColorAbility::GetAffectedTiles(IPlayGameController& controller) const
{
    std::vector<Tile*> tiles;
    std::ranges::copy_if(controller.PlayingTiles(), std::back_inserter(tiles), [this](const Tile* tile) { return findCondition(*tile); });
    return tiles;
}

void CustomChangeColorAbility::Activate(IPlayGameController& controller, Tile& tile)
{
    // Each tile needs a new piece of its own, with its colour set before OnCreateInGame and the
    // conversion see it.
    const Ref<CustomNormalPiece> piece = controller.CreateEntity<CustomNormalPiece>(EntityIndex::NORMAL_PIECE);
    piece->SetColor(colorToChange);
    piece->OnCreateInGame(controller);
    tile.Convert(controller, piece).Start();
}

}
