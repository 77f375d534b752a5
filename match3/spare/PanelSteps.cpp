/*
 * Two steps that act on tiles with panels: one passes entities round each switch group, the other
 * recolours pieces. Both do nothing while time is paused. Both change the model first, collect the
 * view's tasks on the way and wait for them together at the end.
 */
#include "match3/spare/PanelSteps.h"

#include "match3/play/IPlayGameView.h"

using namespace Engine;

namespace Gildrake
{

// ---- switches

static const SwitchPanel& SwitchPanelOf(const Tile* tile) { return *Ptr(tile->GetEntity<SwitchPanel>()); }

Task<StepResult> CheckSwitchStep::Activate(IPlayGameController& controller, bool timePaused)
{
    if (timePaused) co_return StepResult::FINISHED;
    const std::vector<Tile*> switchTiles = ValidTiles(controller.PlayingTiles());
    std::vector<Task<>> tasks;
    for (Tile* tile : switchTiles)
        if (SwitchPanelOf(tile).Order() == 1) SwitchTiles(controller, *tile, switchTiles, tasks);
    co_await All(std::move(tasks));
    co_return StepResult::FINISHED;
}

void CheckSwitchStep::SwitchTiles(IPlayGameController& controller, Tile& firstTile, const std::vector<Tile*>& switchTiles,
                                  std::vector<Task<>>& tasks)
{
    std::vector<Tile*> group = switchTiles;
    std::erase_if(group, [&](const Tile* tile) { return SwitchPanelOf(tile).Group() != SwitchPanelOf(&firstTile).Group(); });
    // One tile that cannot move holds up its whole group. The test comes before anything is
    // detached, so returning here leaves the board as it was.
    if (!std::ranges::all_of(group, &Tile::CanMove)) return;

    std::vector<Ref<Entity>> carried = firstTile.DetachCanMoveEntities();
    Tile* source = &firstTile;
    const auto moveBySwitch = [&](Tile& toTile)
    {
        // With panels 1, 2 and 3, the load of 1 goes to 2, what stood on 2 goes to 3, and what
        // stood on 3 is left in hand for the closing call on the first tile. A group of one gets
        // its own load back without an animation.
        std::vector<Ref<Entity>> displaced = controller.MoveEntities(toTile, carried);
        if (source != &toTile) tasks.push_back(controller.OnMoveEntitiesAsync(*source, toTile, carried));
        carried = std::move(displaced);
        source = &toTile;
    };
    for (int order = 2;; ++order)
    {
        const auto next = std::ranges::find(group, order, [](const Tile* tile) { return SwitchPanelOf(tile).Order(); });
        // The first missing number ends the round: with orders 1, 2 and 4, the load of 2 returns
        // to 1 and tile 4 is not served.
        if (next == group.end()) break;
        moveBySwitch(**next);
    }
    moveBySwitch(firstTile);
}

// ---- colours

Task<StepResult> CheckChangeColorStep::Activate(IPlayGameController& controller, bool timePaused)
{
    if (timePaused) co_return StepResult::FINISHED;
    std::vector<Task<>> changes;
    for (Tile* tile : ValidTiles(controller.Tiles()))
    {
        IColor* piece = tile->Piece() ? tile->Piece()->As<IColor>() : nullptr;
        if (!piece || piece->Color() == ColorIndex::NO_COLOR) continue;
        const ColorIndex color = tile->GetEntity(EntityIndex::CHANGE_COLOR_PANEL)->GetColor();
        piece->SetColor(color == ColorIndex::ALL ? controller.CalculateRandomColor() : color);
        tile->SetChecked(true);
        if (const Ptr<IPlayGameView> view = controller.View()) changes.push_back(view->OnChangeColor(*tile, *tile->Piece()));
    }
    co_await All(std::move(changes));
    co_return StepResult::FINISHED;
}

}
