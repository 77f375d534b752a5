/*
 * Hides or restores the entities of a fixed list of tiles, then waits while the view shows it. Run
 * picks one of two virtual steps by a flag, ignores the targets it is given and reports a failure
 * of either step through an assertion. Both steps change the model first and then share
 * ShowOnTiles, which differs only in the view method it calls.
 */
#include "match3/abilities/HideOrRestoreAbility.h"

#include "engine/core/Calls.h"
#include "engine/core/Format.h"
#include "engine/core/TellFailure.h"
#include "foundation/logging/Debugger.h"
#include "match3/abilities/AffectTiles.h"
#include "match3/model/IPlayGameController.h"
#include "match3/play/IPlayGameView.h"

using namespace Engine;
using Q7NPlatform::Diagnostics::Debugger;

namespace Gildrake
{

Task<> HideOrRestoreAbility::Run(IPlayGameController& controller, std::vector<Tile*> targets)
{
    co_await TellFailure(isHide ? RunHide(controller) : RunRestore(controller), [this](const std::exception& failure)
    {
        Debugger::Assert(false, Format("HideOrRestoreAbility.Run({0}) :: {1} | {2} | {3}", isHide, FullName(typeid(failure)),
                                       failure.what(), CallStack(failure)));
    });
}

Task<> HideOrRestoreAbility::RunHide(IPlayGameController& controller)
{
    for (Tile* tile : targetTiles) tile->HideEntities(controller);
    co_await ShowOnTiles(controller, &IPlayGameView::OnHideEntities);
}

Task<> HideOrRestoreAbility::RunRestore(IPlayGameController& controller)
{
    for (Tile* tile : targetTiles) tile->RestoreEntities(controller);
    co_await ShowOnTiles(controller, &IPlayGameView::OnRestoreHideEntities);
}

Task<> HideOrRestoreAbility::ShowOnTiles(IPlayGameController& controller, Task<> (IPlayGameView::*show)(Tile&, HideReason))
{
    // Declared outside the lambda because that returns as soon as the shows are gathered. In there
    // the locks would be gone before the shows had ended.
    std::vector<TileHold> holds;
    co_await Show(controller, [&](IPlayGameView& view)
    {
        std::vector<Task<>> shown;
        // A loop of its own, so that all tiles are locked before the view is called for the first
        // of them.
        for (Tile* tile : targetTiles) holds.push_back(tile->Hold(LockType::HideOrRestore));
        for (Tile* tile : targetTiles) shown.push_back((view.*show)(*tile, reason));
        return All(std::move(shown));
    });
}

}
