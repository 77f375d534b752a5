#pragma once

#include "foundation/logging/Q7NLogger.h"

namespace Q7NPlatform::Talvor::Q7KXCommon
{

/// Writes "prefix::message".
struct InternalLogger
{
    std::string LogPrefix;
    bool DisableLog = false; // errors are written all the same

    std::string MakeMessage(std::string_view message) const { return fmt::format("{}::{}", LogPrefix, message); }

    void Log(std::string_view message) const
    {
        if (!DisableLog) Diagnostics::Q7NLogger::Log(MakeMessage(message));
    }

    /// A warning, unless it is an alert.
    void LogError(std::string_view message, bool alert) const
    {
        if (alert) Diagnostics::Q7NLogger::LogError(MakeMessage(message));
        else Diagnostics::Q7NLogger::LogWarning(MakeMessage(message));
    }
};

}
