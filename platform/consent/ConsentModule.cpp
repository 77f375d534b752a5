/*
 * Waits for an answer that comes later, by asking a predicate until it holds or the time is up. A
 * listener added before the first scene keeps the app's focus in a static flag. The wait for the
 * player reads that flag, so its time stands still while something covers the game.
 */
#include "platform/consent/ConsentModule.h"

#include "engine/core/Clock.h"
#include "engine/core/Patience.h"
#include "engine/core/Program.h"
#include "platform/core/ApplicationEventHelper.h"

namespace Q7NModule::VQConsent
{

using namespace Engine;

namespace
{

struct FocusWatch final : Object, Q7NPlatform::Base::IApplicationEventListener
{
    void OnApplicationFocus(bool focused) override { hasFocus = focused; }
    static inline bool hasFocus = true;
};

const AtStart watchesTheFocus(StartStage::BeforeFirstScene,
                              [] { Q7NPlatform::Base::ApplicationEventHelper::AddListener(*New<FocusWatch>()); });

}

Task<bool> WaitForTheSdk(std::function<bool()> hasAnswered)
{
    if (!hasAnswered()) co_await AtMostRealTime(SdkPatienceSeconds, hasAnswered);
    co_return hasAnswered();
}

// A round ends on an answer, on lost focus or on ten seconds of silence with the focus here; only
// the last of these gives false.
Task<bool> WaitForThePlayer(std::function<bool()> hasAnswered)
{
    // The focus may also have gone to a call or another app, so whenever it is back the SDK's time runs anew.
    while (co_await WaitForTheSdk([hasAnswered] { return hasAnswered() || !FocusWatch::hasFocus; }).OrThrow())
    {
        if (hasAnswered()) co_return true;
        co_await Frame.Until([&] { return hasAnswered() || FocusWatch::hasFocus; });
    }
    co_return false;
}

}
