#include "platform/consent/ConsentModule.h"

#include "engine/core/Clock.h"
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
    const double end = Frame.RealTime + SdkPatienceSeconds;
    if (!hasAnswered()) co_await Frame.Until([&] { return hasAnswered() || Frame.RealTime >= end; });
    co_return hasAnswered();
}

Task<bool> WaitForThePlayer(std::function<bool()> hasAnswered)
{
    if (!co_await WaitForTheSdk([hasAnswered] { return hasAnswered() || !FocusWatch::hasFocus; }).OrThrow()) co_return false;
    if (!hasAnswered()) co_await Frame.Until(hasAnswered);
    co_return true;
}

}
