#pragma once

#include "match3/verification/ILevelVerify.h"

namespace Gildrake
{

/// Every path leads from a beginning to an end. One that closes into a ring has neither.
class PathEntityVerify : public ILevelVerify
{
protected:
    void Check(IGameController& controller, LevelVerifyResult& result) override;
};

/// Portals come in pairs, have one way out, and send no piece round for ever.
class PortalVerify : public ILevelVerify
{
protected:
    void Check(IGameController& controller, LevelVerifyResult& result) override;
};

}
