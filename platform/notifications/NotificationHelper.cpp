/*
 * Asks the system for the app's notification settings through one handler, chosen by platform. The
 * Android handler goes to NotificationCenter and turns exceptions into Fail results, while the
 * default one flips a switch in memory. NotificationHelper::Init has to succeed before the helper
 * passes the other two calls on.
 */
#include "platform/notifications/NotificationHelper.h"

#include "engine/device/Notifications.h"
#include "engine/device/Phone.h"
#include "foundation/utility/Define.h"

namespace Q7NPlatform::LocalNotification
{

using Diagnostics::Q7NResult, Diagnostics::Q7NResultType;
using Engine::NotificationCenter;

Q7NResult<> AndroidNotificationHandler::OpenNotificationSettings(const std::string& channelId)
{
    try
    {
        NotificationCenter::Get().OpenNotificationSettings(channelId);
        return {};
    }
    catch (const std::exception& failure)
    {
        return {Q7NResultType::Fail, failure.what()};
    }
}

Q7NResult<bool> AndroidNotificationHandler::GetNotificationSettingsEnabled()
{
    try
    {
        const Engine::NotificationPermission permission = NotificationCenter::Get().UserPermissionToPost();
        // Success means only that the system answered. A permission other than Allowed gives
        // Success with the value false, while an exception gives Fail with false, so callers must
        // look at both.
        return {Q7NResultType::Success, Engine::NameOf(permission), permission == Engine::NotificationPermission::Allowed};
    }
    catch (const std::exception& failure)
    {
        return {Q7NResultType::Fail, failure.what(), false};
    }
}

Q7NResult<> DefaultNotificationHandler::OpenNotificationSettings(const std::string&)
{
    // The switch starts as true, so the first opening turns it off and the second on again. It is
    // not saved.
    _localNotificationEnabled = !_localNotificationEnabled;
    return {};
}

std::unique_ptr<INotificationHandler> NotificationHandlerFactory::Create()
{
    if (Q7NModule::Utility::Define::IS_ANDROID) return std::make_unique<AndroidNotificationHandler>();
    return std::make_unique<DefaultNotificationHandler>();
}

INotificationHandler& NotificationHelper::Handler()
{
    // Created at the first call and kept, so the default handler's switch lasts between calls.
    static const std::unique_ptr<INotificationHandler> handler = NotificationHandlerFactory::Create();
    return *handler;
}

bool NotificationHelper::Init()
{
    // Where the handler reports no support, the flag stays false and the other two calls answer
    // Fail.
    if (!IsSupportedPlatform()) return false;
    if (_initialized) return true;
    try
    {
        const std::string name = Engine::Phone::Get().ProductName();
        NotificationCenter::Get().Initialize(NotificationCenter::Badge | NotificationCenter::Sound, {name, name, name});
        // Set only after Initialize has returned: a failed attempt can be repeated, and a
        // successful one is not made twice.
        return _initialized = true;
    }
    catch (const std::exception&)
    {
        return false;
    }
}

Q7NResult<> NotificationHelper::OpenNotificationSettings(const std::string& channelId)
{
    if (!_initialized) return {Q7NResultType::Fail, ""};
    return Handler().OpenNotificationSettings(channelId);
}

Q7NResult<bool> NotificationHelper::GetNotificationSettingsEnabled()
{
    if (!_initialized) return {Q7NResultType::Fail, "", false};
    return Handler().GetNotificationSettingsEnabled();
}

}
