#pragma once

#include "engine/sdk/AppTracking.h"

namespace Q7NPlatform::Talvor
{

using Engine::ATTrackingAuthorizationStatus;

/// Whether the player lets the app track them. A system that never asks counts as a yes.
struct ATTChecker
{
    static ATTrackingAuthorizationStatus GetAuthorizationStatus();
    static std::optional<std::string> GetIdentifierForAdvertising();
};

}
