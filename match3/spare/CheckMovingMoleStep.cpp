/*
 * Remembers the tile of each mole destroyed without counting, and on the next active turn puts as
 * many moles as possible on random suitable tiles. For those left over it reports a destroyed mole
 * to the controller, once the new ones have been shown.
 */
#include "match3/spare/CheckMovingMoleStep.h"

#include "match3/model/IPlayGameController.h"
#include "match3/model/Shuffle.h"
#include "match3/play/IPlayGameView.h"
#include "match3/spare/MovingMolePiece.h"

using namespace Engine;

namespace Gildrake
{

void CheckMovingMoleStep::OnDestroyEntity(Tile& tile, Entity& entity)
{
    const auto* mole = entity.Index() == EntityIndex::MOVING_MOLE_PIECE ? entity.As<MovingMolePiece>() : nullptr;
    // A mole already marked as valid for the mission is not noted, so it does not come back.
    if (mole && !mole->isValidMission) hidingMoleTiles.push_back(tile.Index());
}

bool CheckMovingMoleStep::CanPlaceMovingMolePiece(const Tile& tile) const
{
    if (tile.HasLock() || !tile.HasEntity(EntityIndex::NORMAL_SHADE) || !tile.HasEntity(EntityIndex::NORMAL_PIECE)) return false;
    return std::ranges::none_of(tile.Entities(), [](const Entity* entity) { return entity->GetLayer() > Layer::PIECE; });
}

Task<StepResult> CheckMovingMoleStep::Activate(IPlayGameController& controller, bool timePaused)
{
    if (timePaused || hidingMoleTiles.empty()) co_return StepResult::FINISHED;
    // Empties the list first, so moles destroyed while this turn runs are kept for a later one.
    const std::vector<int> hiding = std::exchange(hidingMoleTiles, {});

    std::vector<Tile*> candidates;
    for (Tile* tile : controller.PlayingTiles())
        if (CanPlaceMovingMolePiece(*tile)) candidates.push_back(tile);
    candidates = Shuffle(candidates, controller.Random());
    // With three hiding moles and two free tiles, two come up and the loop below reports one.
    const size_t createCount = std::min(hiding.size(), candidates.size());

    std::vector<Task<>> tasks;
    for (Tile* tile : std::span(candidates).first(createCount))
    {
        const auto mole = New<MovingMolePiece>();
        tile->SetEntity(mole, true, true);
        if (const Ptr<IPlayGameView> view = controller.View()) tasks.push_back(view->OnMakeEntity(*tile, *mole, MakeEntityReason::NONE));
    }
    co_await All(std::exchange(tasks, {}));

    // Never placed on the board; this one mole serves for all the reports.
    const auto caught = New<MovingMolePiece>();
    caught->isValidMission = true;
    for (const int index : std::span(hiding).first(hiding.size() - createCount))
        tasks.push_back(controller.SendDestroyEntity(*controller.GetTile(index), *caught, false, true, HitType::NONE));
    co_await All(std::move(tasks));
    co_return StepResult::FINISHED;
}

}
