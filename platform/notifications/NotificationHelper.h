#pragma once

#include "foundation/logging/Q7NResult.h"

#include <memory>

namespace Q7NPlatform::LocalNotification
{

class INotificationHandler
{
public:
    virtual ~INotificationHandler() = default;
    virtual bool IsSupportedPlatform() const = 0;
    virtual Diagnostics::Q7NResult<> OpenNotificationSettings(const std::string& channelId) = 0;
    virtual Diagnostics::Q7NResult<bool> GetNotificationSettingsEnabled() = 0;
};

class AndroidNotificationHandler final : public INotificationHandler
{
public:
    bool IsSupportedPlatform() const override { return true; }
    Diagnostics::Q7NResult<> OpenNotificationSettings(const std::string& channelId) override;
    Diagnostics::Q7NResult<bool> GetNotificationSettingsEnabled() override; // the message is the permission's name
};

/// For systems without notifications: its settings are a switch that each opening flips.
class DefaultNotificationHandler final : public INotificationHandler
{
public:
    bool IsSupportedPlatform() const override { return false; }
    Diagnostics::Q7NResult<> OpenNotificationSettings(const std::string& channelId) override;
    Diagnostics::Q7NResult<bool> GetNotificationSettingsEnabled() override { return _localNotificationEnabled; }

private:
    bool _localNotificationEnabled = true;
};

struct NotificationHandlerFactory
{
    static std::unique_ptr<INotificationHandler> Create();
};

/// The system's own settings of the app's notifications, which have the last word.
class NotificationHelper
{
public:
    static INotificationHandler& Handler();
    static bool IsSupportedPlatform() { return Handler().IsSupportedPlatform(); }

    /// Makes the channel. Until that has worked, the other two fail.
    static bool Init();
    static Diagnostics::Q7NResult<> OpenNotificationSettings(const std::string& channelId);
    static Diagnostics::Q7NResult<bool> GetNotificationSettingsEnabled();

private:
    static inline bool _initialized = false;
};

}
