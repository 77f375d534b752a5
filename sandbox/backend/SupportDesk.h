#pragma once

#include <string>
#include <vector>

namespace Sandbox
{

/// Support's side of the help desk: one conversation with each device. "sandbox support" shows them, "sandbox answer" replies.
struct SupportDesk
{
    struct Message
    {
        bool isFromPlayer;
        std::string text;
    };

    /// With what the game has told of the player. The first message is answered by itself.
    static void Write(const std::string& device, const std::string& text, const std::string& metadata);

    static std::vector<Message> Read(const std::string& device); // oldest first; they count as read then
    static int UnreadCount(const std::string& device);
};

}
