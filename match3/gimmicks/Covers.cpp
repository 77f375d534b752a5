/*
 * Puts a cover on each uncovered, coloured piece that stands on a cover panel and passes
 * CanMakeCover, then waits until the view has shown them all.
 */
#include "match3/gimmicks/Covers.h"

#include "match3/play/IPlayGameView.h"

using namespace Engine;

namespace Gildrake
{

Task<StepResult> CheckCoverPanelStep::Activate(IPlayGameController& controller, bool timePaused)
{
    if (timePaused) co_return StepResult::FINISHED;
    std::vector<Task<>> shown;
    for (Tile* tile : controller.Tiles())
    {
        if (!tile->HasEntity(EntityIndex::MAKE_DURABLE_COVER_PANEL) || tile->HasEntity(EntityIndex::DURABLE_COVER)) continue;
        if (!tile->Piece() || !CanMakeCover(*tile) || !tile->Piece()->As<IColor>()) continue;
        const Ref<Entity> cover = controller.CreateEntity(EntityIndex::DURABLE_COVER);
        // The cover is on its tile before the view hears of it, and is made even without a view.
        tile->SetEntity(cover);
        if (const Ptr<IPlayGameView> view = controller.View())
            shown.push_back(view->OnMakeEntity(*tile, *cover, MakeEntityReason::MAKE_COVER));
    }
    co_await All(std::move(shown));
    co_return StepResult::FINISHED;
}

}
