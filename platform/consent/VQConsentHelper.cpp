#include "platform/consent/VQConsentHelper.h"

#include "engine/core/Clock.h"

namespace Q7NModule::VQConsent
{

using namespace Engine;

Task<> VQConsentHelper::UntilCalledBack(void (*step)(Callback))
{
    const auto finished = std::make_shared<bool>(false);
    step([finished] { *finished = true; });
    co_await Frame.Until([finished] { return *finished; });
}

Task<> VQConsentHelper::BeginAllAsync(bool skipATT)
{
    co_await BeginAsync();
    co_await BeginCmpAsync();
    if (!skipATT) co_await BeginATTAsync();
    FinishConsent();
}

}
