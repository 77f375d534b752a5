/*
 * Leads one bubble at a time through showing, waiting and hiding. The shared isShowing turns
 * further requests away, while current names the bubble that still has to be hidden. A Showing
 * object sets both and clears them when the coroutine ends. HideAsync may also be called from
 * outside during the wait; it empties current, and the waiting coroutine then skips its own
 * hiding.
 */
#include "game/ui/bubbles/MessageBubbleHelper.h"

#include "engine/core/Clock.h"
#include "engine/input/Input.h"
#include "game/data/SimpleSound.h"
#include "game/Prelude.h"
#include "ui_framework/input_locks/ScreenLock.h"
#include "ui_framework/pools/Pool.h"

using namespace Custom;
using Q7NModule::VQPool::Pool;

namespace MessageBubble
{

/// However a bubble ends, the screen is free again and the next one may come.
class MessageBubbleHelper::Showing
{
public:
    Showing(MessageBubble& bubble, bool lockScreen)
    {
        isShowing = true;
        current = &bubble;
        if (lockScreen) lock.emplace();
    }
    ~Showing()
    {
        lock.reset();
        current = nullptr;
        isShowing = false;
    }

private:
    std::optional<Q7NModule::Core::ScreenMultiLock> lock;
};

Task<> MessageBubbleHelper::NextPress() { co_await Frame.Until(Input::IsAnyDown); }

Task<> MessageBubbleHelper::ShowAsync(std::string message, Location location, float tailX, TailLocation tailLocation,
                                      BubbleLength bubbleLength, Ptr<Node> parent, Vector3 localPosition, Task<> waitFor, bool lockScreen,
                                      float fontSize, float bodyHeight)
{
    // An early HideAsync does not lift this: isShowing stays true until the first call has
    // finished waiting.
    if (isShowing) co_return;
    const Ref<MessageBubble> bubble = Pool::GetItem<MessageBubble>("MessageBubble", parent);
    if (!bubble)
    {
        Q7NLogger::LogError("(ShowAsync) Current is null!");
        co_return;
    }
    Node& node = bubble->GetNode();
    // A pooled bubble may still carry the transform of its last use.
    node.SetScale(1);
    node.SetLocalRotation({});
    node.SetLocalPosition(localPosition);
    SimpleSound::Play("sinker_get");
    // Made after the null check, so a failed request leaves no flag set. It lives as long as the
    // coroutine, across the waits below.
    const Showing showing(*bubble, lockScreen);
    co_await bubble->ShowAsync(std::move(message), location, tailX, tailLocation, bubbleLength, bodyHeight, fontSize);
    co_await waitFor;
    if (current) co_await HideAsync(); // else it went with its parent, or was hidden early
}

Task<> MessageBubbleHelper::ShowAsync(std::string message, BubbleLength bubbleLength, Ptr<Node> parent)
{
    return ShowAsync(std::move(message), Location::Middle, 0, TailLocation::Below, bubbleLength, parent, {0, 150, 0});
}

Task<> MessageBubbleHelper::ShowAsyncWithoutSetting(MessageBubble& instance, Task<> waitFor, bool lockScreen)
{
    if (isShowing) co_return;
    const Showing showing(instance, lockScreen);
    co_await instance.ShowAsyncWithoutSetting();
    co_await waitFor;
    // Calls the bubble itself, not the helper's HideAsync, which deals with the pool; this one
    // stays with its caller.
    if (current) co_await instance.HideAsync();
}

Task<> MessageBubbleHelper::HideAsync()
{
    // Kept apart from current, which may change during the wait below.
    const Weak<MessageBubble> bubble = current;
    if (!Assertion::Check(bool(bubble), "")) co_return;
    co_await bubble->HideAsync();
    // The bubble may have died while it faded, or another HideAsync finished first; going on could
    // return it twice.
    if (!bubble || current.IfAlive() != bubble.IfAlive()) co_return;
    current = nullptr;
    // A bubble owned by a caller can be current too, and only one taken from the pool may go back
    // there.
    if (Pool::IsOccupied(bubble->GetNode())) Pool::AbandonImmediate(bubble->GetNode());
}

}
