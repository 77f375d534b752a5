/*
 * Asks the system for the tracking status and the advertising identifier, and settles what a
 * missing answer means: no status counts as AUTHORIZED, while a missing identifier is logged and
 * passed on as nullopt.
 */
#include "platform/account/ATTChecker.h"

#include "engine/core/Log.h"
#include "engine/device/Phone.h"

namespace Q7NPlatform::Talvor
{

ATTrackingAuthorizationStatus ATTChecker::GetAuthorizationStatus()
{
    return Engine::AppTracking::Get().AuthorizationStatus().value_or(ATTrackingAuthorizationStatus::AUTHORIZED);
}

std::optional<std::string> ATTChecker::GetIdentifierForAdvertising()
{
    const std::optional<std::string> identifier = Engine::AppTracking::Get().IdentifierForAdvertising();
    if (!identifier)
        Engine::Log::Info(fmt::format("TalvorFacebook :: Platform '{}' not supported", Engine::NameOf(Engine::Phone::Get().Runtime())));
    return identifier;
}

}
