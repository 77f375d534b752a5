#pragma once

#include "match3/play/MissionKinds.h"
#include "match3/verification/ILevelVerify.h"

namespace Gildrake
{

// Whether missions can be fulfilled with what stands on the board and what can come in play. Where that cannot be told, the log says why,
// and the other missions are still looked at.

class DestroyEntityMissionVerify : public ILevelVerify
{
protected:
    void Check(IGameController& controller, LevelVerifyResult& result) override;
    virtual void VerifyMission(LevelVerifyResult& result, const IGameController& controller, const DestroyEntityMission& mission);

    /// Reports the mission unless so many are enough for it, or more can come.
    static void VerifyCount(LevelVerifyResult& result, const IGameController& controller, const Mission& mission, int count);
};

class HitEntityMissionVerify : public ILevelVerify
{
protected:
    void Check(IGameController& controller, LevelVerifyResult& result) override;
    virtual void VerifyMission(LevelVerifyResult& result, const IGameController& controller, const HitEntityMission& mission);
};

class FillEntityMissionVerify : public ILevelVerify
{
protected:
    void Check(IGameController& controller, LevelVerifyResult& result) override;
};

/// Whether each goal wants anything: one that doesn't is met before the level begins, and one without a kind is left out.
class GoalCountVerify : public ILevelVerify
{
protected:
    void Check(IGameController& controller, LevelVerifyResult& result) override;
};

/// Whether the parts of a large board have what their own goals want.
class CameraMissionVerify : public ILevelVerify
{
protected:
    void Check(IGameController& controller, LevelVerifyResult& result) override;
};

}
