#pragma once

#include "game/ui/bubbles/MessageBubble.h"

namespace MessageBubble
{

/// Shows one bubble at a time, by default until the next tap or key, which does nothing else: else a second tap on what a hint explains
/// would open it again. One that opens unasked locks no screen. A bubble that is asked for meanwhile is dropped.
///     MessageBubbleHelper::ShowAsync(Localized("Locked"), BubbleLength::Short, GetNode()).Start();
class MessageBubbleHelper
{
public:
    static constexpr float DefaultFontSize = 28, DefaultBodyHeight = 150;

    static bool IsShowing() { return isShowing; }

    static Task<> ShowAsync(std::string message, Location location, float tailX, TailLocation tailLocation, BubbleLength bubbleLength,
                            Ptr<Node> parent, Vector3 localPosition, Task<> waitFor = NextPress(), bool lockScreen = true,
                            float fontSize = DefaultFontSize, float bodyHeight = DefaultBodyHeight);
    /// Above the parent, with its tail towards it.
    static Task<> ShowAsync(std::string message, BubbleLength bubbleLength, Ptr<Node> parent);
    /// A bubble that the caller owns and has laid out.
    static Task<> ShowAsyncWithoutSetting(MessageBubble& instance, Task<> waitFor = NextPress(), bool lockScreen = true);
    static Task<> HideAsync();

private:
    class Showing;
    static Task<> NextPress();

    static inline bool isShowing = false;
    static inline Weak<MessageBubble> current;
};

}
