#pragma once

#include "engine/core/Clock.h"
#include "game/Prelude.h"

namespace Optimization
{

/// Hears the system's warnings of low memory. At most once a minute it lets go of what nobody uses, and reports the figures before and
/// after.
class LowMemoryHandler final : public Object
{
public:
    void Initialize();
    void OnLowMemory();
    bool IsLowMemory() const { return isLowMemory; } // from the first warning on

private:
    Task<> Release();

    bool isLowMemory = false;
    double lastApplyTime = Frame.RealTime;
};

}
