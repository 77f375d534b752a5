/*
 * Runs a step on a list of tiles at the pace of the view that shows the effect. AffectTiles holds
 * the tiles, hands the view a callback that reports arrivals, and waits through Show, which also
 * ends when the view disappears. The list in AwaitedTiles is shared between the waiting task and
 * that callback, and an entry leaves it before its step runs.
 */
#include "match3/abilities/AffectTiles.h"

#include "match3/model/IPlayGameController.h"
#include "match3/play/IPlayGameView.h"

using namespace Engine;

namespace Gildrake
{

namespace
{

/// The tiles that an effect has still to reach. The view may keep its way to report for longer than anybody waits for it.
struct AwaitedTiles : Object
{
    struct Awaited
    {
        Tile* tile;
        TileHold hold;
    };
    std::vector<Awaited> tiles;
    TileStep step;

    // Uses up one entry per call. A tile listed twice therefore needs two reports, or one report
    // and ReachAll, to get both its steps; with no entry left the call does nothing.
    void Reach(Tile& tile)
    {
        const auto found = std::ranges::find(tiles, &tile, &Awaited::tile);
        if (found == tiles.end()) return;
        found->hold.Release();
        // The entry goes before the step runs, so a step that leads to another report for this
        // tile cannot use the same entry again.
        tiles.erase(found);
        Guard([&] { step(tile); });
    }

    void ReachAll()
    {
        while (!tiles.empty()) Reach(*tiles.front().tile);
    }
};

/// However the wait for an effect ends, nobody reaches its tiles afterwards.
struct Closing
{
    AwaitedTiles& awaited;
    ~Closing() { awaited.tiles.clear(); }
};

/// It does not keep the view.
Task<> CallView(IPlayGameController& controller, std::function<Task<>(IPlayGameView& view)> show) { co_await show(*controller.View()); }

Task<> UntilViewIsGone(IPlayGameController& controller, Task<> shown)
{
    co_await controller.GetClock().Until([&controller, shown] { return shown.IsDone() || !controller.View(); },
                                         controller.CancellationToken());
}

}

Task<> Show(IPlayGameController& controller, std::function<Task<>(IPlayGameView& view)> show)
{
    if (!controller.View()) co_return;
    const Task<> shown = CallView(controller, std::move(show));
    // A show that is already over needs no watch on the view.
    if (shown.IsDone()) co_return;

    // Whichever ends first ends the wait, so a view that goes away in mid-show cannot leave the
    // caller hanging.
    const Task<> gone = UntilViewIsGone(controller, shown);
    if (co_await First(shown, gone) == 1) co_await gone.OrThrow();
}

Task<> AffectTiles(IPlayGameController& controller, Ability& ability, std::vector<Tile*> affected, KeepTile keep, TileStep step,
                   std::function<Task<>(IPlayGameView& view, TileStep report)> show)
{
    if (!controller.View())
    {
        for (Tile* tile : affected) Guard([&] { step(*tile); });
        co_return;
    }

    const Ref<AwaitedTiles> awaited = New<AwaitedTiles>();
    // Clears the list on every way out, exceptions included. The callback may still own the list
    // then, but finds nothing in it.
    const Closing closing{*awaited};
    awaited->step = std::move(step);
    awaited->tiles.reserve(affected.size());
    // All tiles are held before the show starts. Without a keep function the entry gets an empty
    // hold.
    for (Tile* tile : affected) awaited->tiles.push_back({tile, keep ? keep(*tile) : TileHold()});

    co_await Show(controller, [&](IPlayGameView& view) { return show(view, [awaited](Tile& tile) { awaited->Reach(tile); }); }).OrThrow();
    awaited->ReachAll();
}

Task<> AffectTiles(IPlayGameController& controller, Ability& ability, std::vector<Tile*> targets, std::vector<Tile*> affected,
                   KeepTile keep, TileStep step)
{
    // The lambda has copies of both lists because this function returns before the task need be
    // finished. The list is copied rather than moved into the call, since arguments have no fixed
    // order of evaluation and the lambda needs it too.
    return AffectTiles(controller, ability, affected, std::move(keep), std::move(step),
                       [&ability, targets, affected](IPlayGameView& view, TileStep report)
    { return view.OnPrepareAbility(ability, targets, affected, std::move(report)); });
}

}
