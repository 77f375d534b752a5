#pragma once

#include "engine/core/Describe.h"
#include "engine/device/Service.h"

#include <optional>
#include <string>

namespace Engine
{

/// The app's Java class that has the phone show a notification later, whether the game runs then or not. Any call may throw.
class LocalNotification
{
public:
    static constexpr const char *JavaClass = "com.vorteq.LocalNotification", *TimeFormat = "MM/dd/yyyy HH:mm:ss";

    static LocalNotification& instance() { return Service<LocalNotification>::Get(); }
    virtual ~LocalNotification() = default;

    /// The time is the device's local one. An index holds one notification.
    virtual bool registNotification(const std::string& message, const std::string& title, const std::string& fireTime, bool isSoundEnabled,
                                    int index, bool bigText, const std::optional<std::string>& pictureName,
                                    const std::optional<std::string>& background) = 0;
    virtual bool unregistNotification(int index) = 0;
};

NAMED_ENUM(NotificationPermission, NotRequested, Allowed, Denied, DeniedDontAskAgain, RequestPending, NotificationsBlockedForApp)

/// The system's side of an app's notifications. Any call may throw.
class NotificationCenter
{
public:
    enum Presentation { Alert = 1, Badge = 2, Sound = 4, Vibrate = 8 };
    struct Channel
    {
        std::string id, name, description;
    };

    static NotificationCenter& Get() { return Service<NotificationCenter>::Get(); }
    virtual ~NotificationCenter() = default;

    virtual void Initialize(int presentationOptions, const Channel& channel) = 0;
    virtual void OpenNotificationSettings(const std::string& channelId) = 0;
    virtual NotificationPermission UserPermissionToPost() = 0;
};

}
