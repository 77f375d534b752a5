/*
 * Turns touched nodes into taps and swaps. Update passes what was touched to HandleTouchData,
 * which takes one node as a tap and two as a swap, and ignores any other number.
 */
#include "game/modes/minigame/spare/MiniGameTouchHandler.h"

#include "game/flow/tutorial/TutorialPopup.h"

using namespace Gildrake;

void MiniGameTouchHandler::Update(IPlayGameController& controller, Custom::PlayGameView&, Ptr<Ability>)
{
    if (!CanTouch()) return;
    if (const std::vector<const Node*> objects = NextTouch(controller); !objects.empty()) HandleTouchData(objects, controller);
}

void MiniGameTouchHandler::HandleTouchData(const std::vector<const Node*>& objects, IPlayGameController& controller)
{
    // Raised before the tiles are looked up, so a touch that meets no tile is told too.
    OnPlayerInput();
    if (objects.size() == 1)
    {
        if (Tile* const tile = TileOf(objects[0], controller)) SelectTile(*tile);
    }
    else if (objects.size() == 2)
    {
        ClearSwitchAbilityCache();
        Tile *const from = TileOf(objects[0], controller), *const to = TileOf(objects[1], controller);
        if (from && to) HandleTwoTilesInput(controller, *from, *to);
    }
}

void MiniGameTouchHandler::SelectTile(Tile& tile)
{
    // Outside a tutorial, only a tile that can be swapped may be selected.
    if (!TutorialPopup::IsProcessingTutorial() && tile.GetSwapState() != Tile::SwapState::Possible) return;
    OnOneTileInput(tile);
    ClearSwitchAbilityCache();
}

bool MiniGameTouchHandler::HandleTwoTilesInput(IPlayGameController& controller, Tile& from, Tile& to)
{
    // While the tutorial waits for a swap, others are dropped before listeners or the board hear
    // of them.
    if (TutorialPopup::IsWaitingPlayerSwap() && !TutorialPopup::CanSwapTile(from, to)) return false;
    OnTwoTileInput(from, to);
    return controller.HandleUserInput({&from, &to});
}
