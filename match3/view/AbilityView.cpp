/*
 * Gives ability views their defaults: preparing reports each affected tile and finishes at once,
 * running throws, and nothing follows the run.
 */
#include "match3/view/AbilityView.h"

#include "match3/play/IPlayGameView.h"

using namespace Engine;

namespace Gildrake::View
{

Task<> AbilityView::OnPrepareAbility(IPlayGameView&, Ability&, std::vector<Tile*>, std::vector<Tile*> affected,
                                     std::function<void(Tile&)> onTileComplete)
{
    for (Tile* tile : affected) onTileComplete(*tile);
    return Task<>::Done();
}

Task<> AbilityView::OnRun(IPlayGameView&, Ability& ability, std::vector<Tile*>, std::vector<Tile*>)
{
    throw std::logic_error(fmt::format("{} does not show how its ability runs", ShortName(typeid(*this))));
    // Never reached, but it makes the function a coroutine, so the exception goes through the
    // Task's promise.
    co_return;
}

Task<> AbilityView::OnAfterRun(IPlayGameView&, Ability&, std::vector<Tile*>, std::vector<Tile*>) { return Task<>::Done(); }

}
