#pragma once

#include "engine/core/DateTime.h"
#include "engine/core/Describe.h"

namespace Sandbox
{

struct Notification
{
    DESCRIBE_RECORD(Notification, index, time, title, message)
    int index = 0;
    Engine::DateTime time; // on the phone's clock
    std::string title, message;
};

/// The phone's notifications. They lie in a file of the data folder, so they outlive the game and go with the app.
struct NotificationTray
{
    DESCRIBE_RECORD(NotificationTray, waiting, shown)
    std::vector<Notification> waiting, shown; // the earliest first; of those shown, the last fifty

    static constexpr const char* Permission = "android.permission.POST_NOTIFICATIONS";

    /// As the last frame left it. A file that cannot be read is an empty tray.
    static NotificationTray Read();
    void Write() const;

    /// For what does not wait for a time: it comes now, if the player allows notifications.
    static void Post(std::string title, std::string message);
};

}
