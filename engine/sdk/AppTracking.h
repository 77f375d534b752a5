#pragma once

#include "engine/device/Service.h"

#include <optional>
#include <string>

namespace Engine
{

enum class ATTrackingAuthorizationStatus { NOT_DETERMINED, RESTRICTED, DENIED, AUTHORIZED };

/// Apple's App Tracking Transparency: whether the player lets the app track them. On a system without it, both give nothing.
class AppTracking
{
public:
    static AppTracking& Get() { return Service<AppTracking>::Get(); }
    virtual ~AppTracking() = default;

    virtual std::optional<ATTrackingAuthorizationStatus> AuthorizationStatus() = 0;
    virtual std::optional<std::string> IdentifierForAdvertising() = 0;
};

}
