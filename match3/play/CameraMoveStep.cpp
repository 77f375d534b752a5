/*
 * Moves the camera through the stages of a level as their missions are fulfilled. CameraMoveStep
 * first picks the stage, the next one if the current is done, and then moves the view to it. A
 * stage of type CHASE_MISSION has a window that slides within its region towards the first line
 * that still holds something to do. DestroyPreventEntityBeforeCameraMoveStep clears what blocks
 * matches or moves in a finished stage, and has to run before the camera step, which makes the
 * next stage the current one.
 */
#include "match3/play/CameraMoveStep.h"

#include "match3/model/CameraGlobalSetting.h"
#include "match3/model/IPlayGameController.h"
#include "match3/play/IPlayGameView.h"
#include "match3/play/Mission.h"

using namespace Engine;

namespace Gildrake
{

static constexpr int WindowLength = 9; // rows or columns that a moving window shows

// Gives null both without a camera setting and with an empty list, so callers that get a list may
// use front() and back(). It is the setting's own list, not a copy.
static std::vector<CameraDetailParameter>* StagesOf(IPlayGameController& controller)
{
    auto* camera = controller.GetGlobalSetting<CameraGlobalSetting>(GlobalSettingIndex::CAMERA);
    return camera && !camera->parameter.cameraDetails.empty() ? &camera->parameter.cameraDetails : nullptr;
}

// A stage without missions, or with null ones only, counts as done at once.
static bool IsDone(const CameraDetailParameter& stage, IPlayGameController& controller)
{
    return std::ranges::all_of(stage.missions,
                               [&](const Ref<Mission>& mission) { return !mission.Get() || mission->IsFulfilled(controller); });
}

bool CameraMoveStep::IsValidForStep(IPlayGameController& controller) const { return StagesOf(controller); }

Task<StepResult> CameraMoveStep::Activate(IPlayGameController& controller, bool timePaused)
{
    Stages* const stages = StagesOf(controller);
    if (!stages || controller.IsMissionCompleted() || controller.GetAllowedMove() <= 0) co_return StepResult::FINISHED;
    // The order matters: the move reads the current stage afresh, so it sees a change made by the
    // check. The move also follows when the stage stays the same, since a chasing window may need
    // a new place.
    Guard([&] { CheckCameraMission(controller, *stages); });
    co_await MoveToNextCamera(controller);
    co_return StepResult::FINISHED;
}

void CameraMoveStep::CheckCameraMission(IPlayGameController& controller, Stages& options)
{
    const CameraDetailParameter* current = controller.CurrentCameraDetailParameter();
    // Without a current stage this goes on, and FindNextCamera then gives the first one.
    if (current && !IsDone(*current, controller)) return;
    if (CameraDetailParameter* next = FindNextCamera(controller, options)) controller.ChangeCamera(*next);
}

// Finds the current stage by address, so it must be an element of options and not a copy. Of three
// stages, the first leads to the second, and the third leads to itself.
CameraDetailParameter* CameraMoveStep::FindNextCamera(IPlayGameController& controller, Stages& options)
{
    CameraDetailParameter* const current = controller.CurrentCameraDetailParameter();
    if (!current) return options.empty() ? nullptr : &options.front();
    // Written as i + 1 < size() because size() - 1 would wrap around on an empty list.
    for (size_t i = 0; i + 1 < options.size(); ++i)
        if (&options[i] == current) return &options[i + 1];
    return current;
}

Task<> CameraMoveStep::MoveToNextCamera(IPlayGameController& controller)
{
    const CameraDetailParameter* current = controller.CurrentCameraDetailParameter();
    if (!current) return Task<>::Done();
    if (current->cameraType == CameraType::CHASE_MISSION) return MoveChaseMissionCamera(controller);
    return controller.OnChangeCamera(current->CreateBoardArea(), true);
}

Direction CameraMoveStep::GetMoveDirection(const CameraDetailParameter& current, const CameraDetailParameter& next)
{
    // A difference in x decides before y is looked at: from a minimum of 0 to one of 9 is RIGHT,
    // whatever y does. Larger y is UP.
    if (next.initialX.min != current.initialX.min) return next.initialX.min > current.initialX.min ? Direction::RIGHT : Direction::LEFT;
    if (next.initialY.min != current.initialY.min) return next.initialY.min > current.initialY.min ? Direction::UP : Direction::DOWN;
    return Direction::NONE;
}

// ---- a window that follows what is left to do

static bool HasMissionEntity(IPlayGameController& controller, const CameraDetailParameter& stage, const BoardArea& area)
{
    // Both ends of the area are part of it, hence the + 1: 0 to 8 is nine columns.
    for (Tile* tile : controller.GetRectAreaTiles(area.minX, area.minY, area.maxX - area.minX + 1, area.maxY - area.minY + 1))
        for (const Ref<Mission>& mission : stage.missions)
            if (tile && mission.Get())
                for (const Entity* entity : tile->Entities())
                    if (mission->IsValid(tile, *entity)) return true;
    return false;
}

/// The first row or column with something to do, in the direction of the search; the last one when nothing is left.
static int FindTarget(IPlayGameController& controller, const CameraDetailParameter& stage, bool isVertical, bool isAscending)
{
    const MinMax region = isVertical ? stage.initialY : stage.initialX;
    const int first = isAscending ? region.min : region.max, last = isAscending ? region.max : region.min, step = isAscending ? 1 : -1;
    for (int line = first; line != last; line += step)
    {
        // One line thick along the search, and as wide as the stage's present window across it.
        const BoardArea area =
            isVertical ? BoardArea(stage.x.min, stage.x.max, line, line) : BoardArea(line, line, stage.y.min, stage.y.max);
        if (HasMissionEntity(controller, stage, area)) return line;
    }
    return last;
}

Task<> CameraMoveStep::MoveChaseMissionCamera(IPlayGameController& controller)
{
    CameraDetailParameter& stage = *Ptr(controller.CurrentCameraDetailParameter());
    const bool isVertical = stage.searchDirection == SearchDirection::DOWN_TO_TOP || stage.searchDirection == SearchDirection::TOP_TO_DOWN;
    const bool isAscending =
        stage.searchDirection == SearchDirection::DOWN_TO_TOP || stage.searchDirection == SearchDirection::LEFT_TO_RIGHT;
    const MinMax region = isVertical ? stage.initialY : stage.initialX;
    const int target = FindTarget(controller, stage, isVertical, isAscending);

    // The window keeps inside its region; the upper bound counts more.
    int begin = isAscending ? target - stage.offset : target + stage.offset - (WindowLength - 1);
    // In a region of 0 to 19 with offset 2, searching upwards, target 12 gives the window 10 to
    // 18; target 15 would begin at 13 but is held at 11, giving 11 to 19. Searching downwards,
    // target 12 gives 6 to 14. In a region shorter than nine lines the window begins before the
    // minimum.
    begin = std::min(std::max(begin, region.min), region.max - (WindowLength - 1));
    const MinMax window(begin, begin + WindowLength - 1);

    // A reference into the stage itself: the new window is stored there before CreateBoardArea
    // reads it, and the next call compares with it. An unchanged window starts no camera move.
    MinMax& current = isVertical ? stage.y : stage.x;
    if (current == window) return Task<>::Done();
    current = window;
    return controller.OnChangeCamera(stage.CreateBoardArea(), true);
}

// ---- clearing a stage before the camera leaves it

bool DestroyPreventEntityBeforeCameraMoveStep::CheckMission(IPlayGameController& controller)
{
    const auto* stages = StagesOf(controller);
    const CameraDetailParameter* current = controller.CurrentCameraDetailParameter();
    // The last stage is left out, as no other follows it. The comparison is by address, so the
    // current stage has to be an element of the same list.
    return stages && current && current != &stages->back() && IsDone(*current, controller);
}

Task<StepResult> DestroyPreventEntityBeforeCameraMoveStep::Activate(IPlayGameController& controller, bool timePaused)
{
    if (CheckMission(controller)) co_await DestroyDurabilityEntities(controller);
    co_return StepResult::FINISHED;
}

Task<> DestroyPreventEntityBeforeCameraMoveStep::DestroyDurabilityEntities(IPlayGameController& controller)
{
    // Goes by index and asks for the tiles anew each time, because the wait in the body lets other
    // code run between two tiles.
    for (size_t i = 0; i < controller.Tiles().size(); ++i)
    {
        Tile& tile = *controller.Tiles()[i];
        if (!controller.IsInsideCurrentCamera(tile) || !tile.HasPreventMatchOrMoveEntity()) continue;
        // Started but not awaited, so hits on several tiles overlap and delay only spaces out
        // their beginnings. Without a view there is no pause at all.
        tile.HitInfinite(controller, HitType::INFINITE, nullptr).Start();
        if (delay >= 0.001 && controller.View()) co_await controller.GetClock().Delay(delay);
    }
}

}
