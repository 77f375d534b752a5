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

    static Engine::Task<> ShowAsync(std::string message, Location location, float tailX, TailLocation tailLocation,
                                    BubbleLength bubbleLength, Engine::Ptr<Engine::Node> parent, Engine::Vector3 localPosition,
                                    Engine::Task<> waitFor = NextPress(), bool lockScreen = true, float fontSize = DefaultFontSize,
                                    float bodyHeight = DefaultBodyHeight);
    /// Above the parent, with its tail towards it.
    static Engine::Task<> ShowAsync(std::string message, BubbleLength bubbleLength, Engine::Ptr<Engine::Node> parent);
    /// A bubble that the caller owns and has laid out.
    static Engine::Task<> ShowAsyncWithoutSetting(MessageBubble& instance, Engine::Task<> waitFor = NextPress(), bool lockScreen = true);
    static Engine::Task<> HideAsync();

private:
    class Showing;
    static Engine::Task<> NextPress();

    static inline bool isShowing = false;
    static inline Engine::Weak<MessageBubble> current;
};

}
