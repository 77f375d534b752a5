/*
 * Turns the callback steps of consent into tasks that can be awaited, and runs them in a row for a
 * caller who wants the whole flow.
 */
#include "platform/consent/VQConsentHelper.h"

#include "engine/core/Clock.h"

namespace Q7NModule::VQConsent
{

using namespace Engine;

// The flag is shared because the callback may come long after this function has returned its wait.
// A step that calls back at once has set it before the wait begins.
static Clock::Wait UntilCalledBack(void (*step)(Callback))
{
    const auto finished = std::make_shared<bool>(false);
    step([finished] { *finished = true; });
    return Frame.Until([finished] { return *finished; });
}

// Each is a task of its own, so that the log has its name when it takes long.
Task<> VQConsentHelper::BeginAsync() { co_await UntilCalledBack(Begin); }
Task<> VQConsentHelper::BeginAsyncWithSystemAlert() { co_await UntilCalledBack(BeginWithSystemAlert); }
// BeginCmp is a task already, so it needs no flag.
Task<> VQConsentHelper::BeginCmpAsync() { co_await VQConsentBehaviour::BeginCmp(); }
Task<> VQConsentHelper::BeginATTAsync() { co_await UntilCalledBack(BeginATT); }
Task<> VQConsentHelper::ShowOptOutAdsSettingAsync() { co_await UntilCalledBack(ShowOptOutAdsSetting); }

Task<> VQConsentHelper::BeginAllAsync(bool skipATT)
{
    co_await BeginAsync();
    co_await BeginCmpAsync();
    // Skipping tracking leaves out this step alone; FinishConsent follows either way.
    if (!skipATT) co_await BeginATTAsync();
    FinishConsent();
}

}
