#include "game/ui/bubbles/MessageBubble.h"

namespace CharacterHolder
{

/// Says when a character joins. It fades in and out, and keeps its size.
class UnlockMessageBubble final : public MessageBubble::MessageBubble
{
    DESCRIBE(UnlockMessageBubble, ::MessageBubble::MessageBubble)

public:
    Task<> ShowAsyncWithoutSetting() override { return Fade(1, ShowDur); }
    Task<> HideAsync() override { return Fade(0, HideDur); }
};
REGISTER(UnlockMessageBubble)

}
