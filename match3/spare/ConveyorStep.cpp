/*
 * Moves what lies on closed conveyor loops on by one tile. Activate starts from the end tiles of
 * the belts; FindLoop walks upstream from an end and returns either the whole loop or nothing, and
 * Shift moves the riders in the model. The view gets all shifted loops together afterwards, and
 * their tiles stay held until it is done.
 */
#include "match3/spare/ConveyorStep.h"

#include "match3/model/EditorLogger.h"
#include "match3/model/IPlayGameController.h"
#include "match3/model/TileWalk.h"
#include "match3/play/IPlayGameView.h"

using namespace Engine;

namespace Gildrake
{

Task<StepResult> ConveyorStep::Activate(IPlayGameController& controller, bool timePaused)
{
    if (timePaused || controller.GetBoard().Count<IConveyor>() == 0) co_return StepResult::FINISHED;
    std::vector<Tile*> endTiles = ValidTiles(controller.Tiles());
    std::erase_if(endTiles, [](const Tile* tile) { return tile->Conveyor()->Type() != PathType::END; });
    if (endTiles.empty()) co_return StepResult::FINISHED;

    std::vector<std::vector<Tile*>> tileArrList;
    std::vector<TileHold> holds;
    // Goes over a copy because FindLoop erases from endTiles.
    for (Tile* end : std::vector(endTiles)) // a loop that cannot run may take an earlier end off the list, and holds up no other
    {
        if (!std::ranges::count(endTiles, end)) continue; // it was part of an earlier loop
        std::vector<Tile*> loop = FindLoop(*end, endTiles);
        if (loop.empty()) continue;
        Shift(loop);
        for (Tile* tile : loop) holds.push_back(tile->Hold(LockType::Conveyor));
        tileArrList.push_back(std::move(loop));
    }
    if (controller.View()) co_await controller.View()->OnConveyor(std::move(tileArrList));
    co_return StepResult::WAIT_UPDATE;
}

std::vector<Tile*> ConveyorStep::FindLoop(Tile& end, std::vector<Tile*>& endTiles)
{
    const int firstIndex = end.Conveyor()->TargetIndex();
    bool isComplete = false;
    std::vector<Tile*> loop = TileWalk::Chain(&end, [&](const Tile& tile) -> Tile*
    {
        const IConveyor* conveyor = CanConveyor(&tile) ? tile.Conveyor() : nullptr;
        if (!conveyor) return nullptr;
        if (conveyor->Type() != PathType::BEGIN) return tile.PrevConveyorTile();

        const int link = conveyor->TargetIndex();
        // Index 0 on either side closes the loop at this belt. From an end with index 1 whose belt
        // begins with link 2, the walk goes on at the end with index 2, and is complete when that
        // belt begins with link 1.
        isComplete = link == firstIndex || firstIndex == 0 || link == 0;
        if (isComplete) return nullptr;
        const auto linked = std::ranges::find(endTiles, link, [](const Tile* other) { return other->Conveyor()->TargetIndex(); });
        if (linked == endTiles.end())
        {
            if (EditorLogger::EnableLogError()) EditorLogger::LogError(fmt::format("Conveyor Not Found: {}", link));
            return nullptr;
        }
        Tile* next = *linked;
        endTiles.erase(linked);
        return next;
    });
    // A tile that cannot run or a broken chain also stops the walk, but with isComplete still
    // false, so the part found so far is dropped.
    if (!isComplete) loop.clear();
    return loop;
}

void ConveyorStep::Shift(const std::vector<Tile*>& loop)
{
    // The list runs upstream, so each tile takes from the one after it. For A, B, C: A gets the
    // riders of B, B those of C, and C those of A, which are set aside here before A is filled.
    const std::vector<Ref<Entity>> goingRound = loop[0]->DetachCanMoveOnConveyorEntities();
    for (size_t i = 0; i < loop.size(); ++i)
    {
        const std::vector<Ref<Entity>> riders = i + 1 < loop.size() ? loop[i + 1]->DetachCanMoveOnConveyorEntities() : goingRound;
        for (const Ref<Entity>& rider : riders)
            if (IRect* rect = rider->As<IRect>()) rect->SetPivot(*loop[i]);
        loop[i]->AddOrUpdateEntities(riders);
    }
}

}
