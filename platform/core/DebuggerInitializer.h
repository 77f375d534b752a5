#pragma once

#include "foundation/logging/LogChannel.h"

namespace Q7NPlatform::Core
{

/// Keeps log lines from those who collect them while a player of the consent region has not agreed to the terms of service.
class DebuggerInitializer final : public Diagnostics::IDebuggerInitializer
{
public:
    /// Other threads get the main thread's last answer.
    bool IsDebuggerBlocked() override;

    /// Describes app and device on the console.
    static void Initialize();
};

}
