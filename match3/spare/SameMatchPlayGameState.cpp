/*
 * Keeps the colour groups up to date in a game where matches come from taps. Groups are found anew
 * after interactions are executed and whenever the step runs, both through UpdateConnectedTiles.
 */
#include "match3/spare/SameMatchPlayGameState.h"

#include "match3/model/IPlayGameController.h"
#include "match3/play/IPlayGameView.h"

using namespace Engine;

namespace Gildrake
{

void SameMatchPlayGameState::FindMatch(IPlayGameController& controller)
{
    // Only the checked marks are reset; no match is looked for here.
    for (Tile* tile : controller.PlayingTiles()) tile->SetChecked(false);
}

void SameMatchPlayGameState::ExecuteInteractionInfos(IPlayGameController& controller, const Interactions& interactions)
{
    PlayGameState::ExecuteInteractionInfos(controller, interactions);
    UpdateConnectedTiles(controller);
}

void SameMatchPlayGameState::UpdateConnectedTiles(IPlayGameController& controller)
{
    const std::vector<Tile*>& tiles = controller.PlayingTiles();
    // All caches are cleared before the first search, so that no search can meet a group from the
    // earlier board.
    for (Tile* tile : tiles) tile->ClearCachedColorConnectedTiles();
    for (Tile* tile : tiles) tile->FindColorConnectedTiles(false);
    if (const Ptr<IPlayGameView> view = controller.View())
        for (Tile* tile : tiles)
            if (Entity* piece = tile->Piece()) view->OnUpdateEntity(*tile, *piece);
}

Task<StepResult> CheckColorConnectedStep::Activate(IPlayGameController& controller, bool timePaused)
{
    Guard([&] { SameMatchPlayGameState::UpdateConnectedTiles(controller); });
    co_return StepResult::FINISHED;
}

}
