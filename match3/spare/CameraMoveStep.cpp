/*
 * Moves the camera through a level's stages as their missions are done, and clears leftover
 * obstacles from a finished stage. Each turn the step may switch to the next stage and then either
 * shows that stage's area or, for a chase, slides a window to the nearest row or column with work
 * left. The window is written back into the stage's own parameters, so these carry state from turn
 * to turn. Clearing works on the stage that is still current, so it has to run before the switch.
 */
#include "match3/spare/CameraMoveStep.h"

#include "match3/model/CameraGlobalSetting.h"
#include "match3/model/IPlayGameController.h"
#include "match3/play/IPlayGameView.h"
#include "match3/play/Mission.h"

using namespace Engine;

namespace Gildrake
{

static constexpr int WindowLength = 9; // rows or columns that a moving window shows

// Gives null for an empty list as well as for a missing setting, so callers may take front or back
// of what they get. The pointer leads to the setting's own list, which lets stages be compared by
// address.
static std::vector<CameraDetailParameter>* StagesOf(IPlayGameController& controller)
{
    auto* camera = controller.GetGlobalSetting<CameraGlobalSetting>(GlobalSettingIndex::CAMERA);
    return camera && !camera->parameter.cameraDetails.empty() ? &camera->parameter.cameraDetails : nullptr;
}

static bool IsDone(const CameraDetailParameter& stage, IPlayGameController& controller)
{
    // Empty mission references count as done, and so does a stage without missions, which is left
    // at the first check.
    return std::ranges::all_of(stage.missions,
                               [&](const Ref<Mission>& mission) { return !mission.Get() || mission->IsFulfilled(controller); });
}

bool CameraMoveStep::IsValidForStep(IPlayGameController& controller) const { return StagesOf(controller); }

Task<StepResult> CameraMoveStep::Activate(IPlayGameController& controller, bool timePaused)
{
    auto* const stages = StagesOf(controller);
    if (!stages || controller.IsMissionCompleted() || controller.GetAllowedMove() <= 0) co_return StepResult::FINISHED;
    Guard([&] { CheckCameraMission(controller, *stages); });
    // Read after the mission check, so it is the stage just switched to, if there was a switch.
    const CameraDetailParameter* const current = controller.CurrentCameraDetailParameter();
    // Taken before the move, to tell afterwards whether a chase has changed its window.
    const std::optional<BoardArea> window = controller.CreateCurrentCameraBoardArea();
    co_await MoveToNextCamera(controller, *stages);

    // A chase moves the camera only with its window. One that has just begun, or goes on after a restart, may have it in the right place.
    if (current && current->cameraType == CameraType::CHASE_MISSION && window == current->CreateBoardArea())
        co_await controller.OnChangeCamera(*window, true);
    co_return StepResult::FINISHED;
}

void CameraMoveStep::CheckCameraMission(IPlayGameController& controller, Stages options)
{
    const CameraDetailParameter* current = controller.CurrentCameraDetailParameter();
    // Without a current stage the check falls through, and FindNextCamera supplies the first one.
    if (current && !IsDone(*current, controller)) return;
    if (CameraDetailParameter* next = FindNextCamera(controller, options)) controller.ChangeCamera(*next);
}

CameraDetailParameter* CameraMoveStep::FindNextCamera(IPlayGameController& controller, Stages options)
{
    CameraDetailParameter* const current = controller.CurrentCameraDetailParameter();
    if (!current) return options.empty() ? nullptr : &options.front();
    // Compares addresses, so the current stage must be an element of this very list and not a
    // copy. The last stage has no successor and is returned itself.
    for (size_t i = 0; i + 1 < options.size(); ++i)
        if (&options[i] == current) return &options[i + 1];
    return current;
}

Task<> CameraMoveStep::MoveToNextCamera(IPlayGameController& controller, Stages options)
{
    const CameraDetailParameter* current = controller.CurrentCameraDetailParameter();
    if (!current) return Task<>::Done();
    if (current->cameraType == CameraType::CHASE_MISSION) return MoveChaseMissionCamera(controller);
    return controller.OnChangeCamera(current->CreateBoardArea(), true);
}

Direction CameraMoveStep::GetMoveDirection(const CameraDetailParameter& current, const CameraDetailParameter& next)
{
    // The horizontal difference decides first. A stage that lies both right and up gives RIGHT,
    // and UP stands for the larger Y.
    if (next.initialX.min != current.initialX.min) return next.initialX.min > current.initialX.min ? Direction::RIGHT : Direction::LEFT;
    if (next.initialY.min != current.initialY.min) return next.initialY.min > current.initialY.min ? Direction::UP : Direction::DOWN;
    return Direction::NONE;
}

// ---- a window that follows what is left to do

static bool HasMissionEntity(const CameraDetailParameter& stage, const Tile& tile)
{
    for (const Ref<Mission>& mission : stage.missions)
        if (mission.Get())
            for (const Entity* entity : tile.Entities())
                if (mission->IsValid(&tile, *entity)) return true;
    return false;
}

/// The first row or column of the region with something to do, in the direction of the search; the last one when nothing is left.
static int FindTarget(IPlayGameController& controller, const CameraDetailParameter& stage, bool isVertical, bool isAscending)
{
    // Along the search the initial range limits the region, across it the stage's present range
    // does: a vertical search takes its rows from initialY and its columns from x.
    const MinMax columns = isVertical ? stage.x : stage.initialX, rows = isVertical ? stage.initialY : stage.y;
    const MinMax region = isVertical ? rows : columns;
    // Starts at the far end and moves just for an earlier line. Ascending over 0 to 20 with work
    // in rows 12 and 7 gives 7; with none it stays 20.
    int target = isAscending ? region.max : region.min;
    for (const Tile* tile : controller.Tiles())
    {
        const int line = isVertical ? tile->Y() : tile->X();
        const bool isEarlier = isAscending ? line < target : line > target;
        // The cheap comparisons stand in front, so the missions are checked just for tiles that
        // could improve the result.
        if (isEarlier && columns.Contains(tile->X()) && rows.Contains(tile->Y()) && Guard([&] { return HasMissionEntity(stage, *tile); }))
            target = line;
    }
    return target;
}

Task<> CameraMoveStep::MoveChaseMissionCamera(IPlayGameController& controller)
{
    using enum SearchDirection;
    // Not const, because the new window is stored in the stage below.
    CameraDetailParameter& stage = *Ptr(controller.CurrentCameraDetailParameter());
    const SearchDirection direction = stage.searchDirection;
    const bool isVertical = direction == DOWN_TO_TOP || direction == TOP_TO_DOWN;
    const bool isAscending = direction == DOWN_TO_TOP || direction == LEFT_TO_RIGHT;
    if (!isVertical && !isAscending && direction != RIGHT_TO_LEFT)
        throw std::logic_error(fmt::format("The camera's search direction {} is not implemented", int(direction)));
    const MinMax region = isVertical ? stage.initialY : stage.initialX;
    if (region.min > region.max) throw std::out_of_range(fmt::format("The camera's region from {} to {} is empty", region.min, region.max));

    // The window keeps inside its region; the upper bound counts more. A level's numbers can be of any size.
    const int64_t target = FindTarget(controller, stage, isVertical, isAscending), reach = WindowLength - 1;
    // The offset leaves finished lines in view behind the target. Ascending, target 7 and offset 2
    // show 5 to 13; descending, target 20 and offset 2 begin at 20 + 2 - 8 = 14 and show 14 to 22.
    int64_t begin = isAscending ? target - stage.offset : target + stage.offset - reach;
    // The upper bound is applied last and so wins when the region is shorter than the window: 0 to
    // 5 gives a begin of -3 and a window from -3 to 5.
    begin = std::min(std::max<int64_t>(begin, region.min), region.max - reach);
    const MinMax window(int(begin), int(begin + reach));

    MinMax& current = isVertical ? stage.y : stage.x;
    // An unchanged window sends no camera move from here; Activate deals with that case.
    if (current == window) co_return;
    current = window;
    co_await controller.OnChangeCamera(stage.CreateBoardArea(), true);
}

// ---- clearing a stage before the camera leaves it

bool DestroyPreventEntityBeforeCameraMoveStep::CheckMission(IPlayGameController& controller)
{
    const auto* stages = StagesOf(controller);
    const CameraDetailParameter* current = controller.CurrentCameraDetailParameter();
    // The last stage is left out because no camera move follows it. The address comparison needs
    // the current stage to be an element of the list.
    return stages && current && current != &stages->back() && IsDone(*current, controller);
}

Task<StepResult> DestroyPreventEntityBeforeCameraMoveStep::Activate(IPlayGameController& controller, bool timePaused)
{
    if (CheckMission(controller)) co_await DestroyDurabilityEntities(controller);
    co_return StepResult::FINISHED;
}

Task<> DestroyPreventEntityBeforeCameraMoveStep::DestroyDurabilityEntities(IPlayGameController& controller)
{
    // Walks by index and fetches the tiles anew each round, so no iterator is held across the
    // wait, during which the board can change.
    for (size_t i = 0; i < controller.Tiles().size(); ++i)
    {
        Tile& tile = *controller.Tiles()[i];
        if (!controller.IsInsideCurrentCamera(tile) || !tile.HasPreventMatchOrMoveEntity()) continue;
        // Started without waiting for its end. The delay below spaces the hits apart, so several
        // may still be running at once, also when this method returns.
        tile.HitInfinite(controller, HitType::INFINITE, nullptr).Start();
        if (delay >= 0.001 && controller.View()) co_await controller.GetClock().Delay(delay); // a copy's clock may stand
    }
}

}
