/*
 * Holds two ways to shuffle the board. One hands the work to the shared shuffle implementation;
 * the other tries a shuffle itself, holds the tiles it moved and leads its view through prepare,
 * run and after-run.
 */
#include "match3/spare/ShuffleAbility.h"

#include "match3/model/IPlayGameController.h"
#include "match3/play/IPlayGameView.h"

using namespace Engine;

namespace Gildrake
{

Task<> ShuffleAllAbility::Run(IPlayGameController& controller, std::vector<Tile*>)
{
    co_await ShuffleImplementation::Shuffle(controller, ShuffleReason::ABILITY, canMatch);
}

bool ShuffleAllAbility::CanUseAbility(IPlayGameController& controller, const std::vector<Tile*>&)
{
    return std::ranges::any_of(controller.PlayingTiles(), &Tile::CanShuffle);
}

Task<> ShuffleAbility::Run(IPlayGameController& controller, std::vector<Tile*> targets)
{
    // A shuffle is accepted when the clone is playable within the current camera area. With no
    // histories the run ends before any tile is held.
    shuffleHistories = BaseShuffleRule::Try(controller, [](IPlayGameController& clone, Gildrake::ShuffleHistories&)
    { return BaseShuffleRule::IsPlayable(clone, clone.CreateCurrentCameraBoardArea(), false); });
    if (shuffleHistories.empty() || !View() || !controller.View()) co_return;

    // The view lets go of each tile when it is done with it; what it forgets is let go at the end.
    auto holds = std::make_shared<std::map<Tile*, TileHold>>();
    std::vector<Tile*> moved;
    for (const ShuffleHistory& history : shuffleHistories)
    {
        moved.push_back(history.from.Get());
        holds->emplace(moved.back(), moved.back()->Hold(LockType::Shuffle));
    }
    const Ref<IAbilityView> view(View());
    // The callback shares ownership of the map, so it stays valid however long the view keeps it.
    co_await view->OnPrepareAbility(*controller.View(), *this, targets, moved, [holds](Tile& tile) { holds->erase(&tile); });
    // The view is looked up again after each wait, since it may have gone in the meantime.
    if (controller.View()) co_await view->OnRun(*controller.View(), *this, targets, moved);
    if (controller.View()) co_await view->OnAfterRun(*controller.View(), *this, targets, moved);
    holds->clear();
}

}
