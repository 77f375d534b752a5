/*
 * Puts the module's prefixes on messages for the common logger; Error goes out as a warning, and a
 * failed Assert logs an error but lets the caller continue.
 */
#pragma once

#include "foundation/logging/Q7NLogger.h"

namespace Q7NPlatform::RemoteConfig
{

struct InternalLog
{
    static void Verbose(std::string_view message) { Diagnostics::Q7NLogger::Log("Q7NRemoteConfig.Log::{}", message); }
    static void Error(std::string_view message) { Diagnostics::Q7NLogger::LogWarning("Q7NRemoteConfig.Error::{}", message); }
    static void Assert(bool condition, std::string_view message)
    {
        if (!condition) Diagnostics::Q7NLogger::LogError("Q7NRemoteConfig.Assert::{}", message);
    }
};

}
