#pragma once

#include "engine/core/Json.h"
#include "engine/device/Service.h"

namespace Engine
{

class IHelpshiftEventsListener
{
public:
    virtual ~IHelpshiftEventsListener() = default;
    virtual void HandleHelpshiftEvent(const std::string& eventName, const JsonObject& eventData) = 0;
    virtual void AuthenticationFailedForUser(const std::string& reason) = 0;
};

/// The help desk. Its screens are another app's: the game is paused while they show. Any call may throw.
class HelpshiftSdk
{
public:
    static HelpshiftSdk& GetInstance() { return Service<HelpshiftSdk>::Get(); }
    virtual ~HelpshiftSdk() = default;

    virtual void Install(const std::string& appId, const std::string& domainName, const JsonObject& config) = 0;
    virtual void SetEventsListener(std::shared_ptr<IHelpshiftEventsListener> listener) = 0;

    virtual void ShowFAQs(const JsonObject& configMap) = 0;
    virtual void ShowConversation(const JsonObject& configMap) = 0;

    /// The listener hears "receivedUnreadMessageCount" later.
    virtual void RequestUnreadMessageCount(bool shouldFetchFromServer) = 0;
    virtual void RegisterPushToken(const std::string& token) = 0;
    virtual void HandlePushNotification(const JsonObject& pushNotificationData) = 0;
};

}
