#pragma once

#include "match3/model/CameraParameter.h"
#include "match3/model/Direction.h"
#include "match3/play/AfterMatchStep.h"

namespace Gildrake
{

/// Moves the camera on a board that is larger than the screen: to the next stage when all is done in this one, or along its stage
/// after what is left to do.
class CameraMoveStep : public AfterMatchStep
{
public:
    using AfterMatchStep::IsValidForStep;

    Task<StepResult> Activate(IPlayGameController& controller, bool timePaused) override;
    bool IsValidForStep(IPlayGameController& controller) const override;

protected:
    using Stages = std::span<CameraDetailParameter>;

    /// Leaves the window where it is when the stage has no region or no known direction.
    virtual Task<> MoveChaseMissionCamera(IPlayGameController& controller);
    virtual void CheckCameraMission(IPlayGameController& controller, Stages options);

    /// The stage after the current one; the last one stays. Null when the level has none.
    virtual CameraDetailParameter* FindNextCamera(IPlayGameController& controller, Stages options);
    virtual Task<> MoveToNextCamera(IPlayGameController& controller, Stages options);

    /// On which side of the current stage the next one lies.
    static Direction GetMoveDirection(const CameraDetailParameter& currentCamera, const CameraDetailParameter& nextCamera);
};

/// Clears away what prevents matching and moving in a stage that is done, before the camera leaves it.
class DestroyPreventEntityBeforeCameraMoveStep : public AfterMatchStep
{
public:
    explicit DestroyPreventEntityBeforeCameraMoveStep(double delay) : delay(delay) {}

    Task<StepResult> Activate(IPlayGameController& controller, bool timePaused) override;

private:
    static bool CheckMission(IPlayGameController& controller);
    Task<> DestroyDurabilityEntities(IPlayGameController& controller);

    double delay; // between two tiles, in seconds
};

}
