#pragma once

#include "engine/core/Task.h"
#include "foundation/logging/Q7NLogger.h"

#include <functional>

namespace Q7NModule::VQConsent
{

using Q7NPlatform::Diagnostics::Assertion, Q7NPlatform::Diagnostics::Q7NLogger;
using Callback = std::function<void()>;

/// Lets a debug panel attach a view of its own while one of the module's windows is open.
class FennixHandler
{
public:
    virtual ~FennixHandler() = default;
    virtual void AddFennixView() = 0;
    virtual void RemoveFennixView() = 0;
};

/// Neither the system nor an SDK may keep the game waiting for longer.
inline constexpr double SdkPatienceSeconds = 10;

/// False when the SDK has stayed silent.
Engine::Task<bool> WaitForTheSdk(std::function<bool()> hasAnswered);
/// The same, but while its dialog keeps the focus from the game the player has all the time that he wants.
Engine::Task<bool> WaitForThePlayer(std::function<bool()> hasAnswered);

}
