#pragma once

#include "engine/core/Describe.h"
#include "engine/device/Service.h"

#include <functional>
#include <optional>
#include <string>

namespace Engine
{

NAMED_ENUM(ATTrackingAuthorizationStatus, NOT_DETERMINED, RESTRICTED, DENIED, AUTHORIZED)

/// Apple's App Tracking Transparency: whether the player lets the app track them. On a system without it, status and identifier are
/// nothing.
class AppTracking
{
public:
    static AppTracking& Get() { return Service<AppTracking>::Get(); }
    virtual ~AppTracking() = default;

    virtual std::optional<ATTrackingAuthorizationStatus> AuthorizationStatus() = 0;
    virtual std::optional<std::string> IdentifierForAdvertising() = 0;

    virtual std::pair<int, int> SystemVersion() = 0; // major and minor
    /// Asks the player, unless he has answered before. The answer may come on any thread.
    virtual void RequestAuthorization(std::function<void(ATTrackingAuthorizationStatus)> onDone) = 0;
};

}
