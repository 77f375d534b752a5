#pragma once

#include "platform/consent/VQConsentBehaviour.h"

namespace Q7NModule::VQConsent
{

/// The way to each step of consent, with a callback or to be awaited. Every step ends; its answers are Vorteq::Platform's flags.
class VQConsentHelper
{
public:
    /// The terms, in a window of the game's.
    static void Begin(Callback callback) { VQConsentBehaviour::Begin(std::move(callback)); }
    static Engine::Task<> BeginAsync() { return UntilCalledBack(Begin); }

    /// The terms, in the system's alert. Dismissed, it comes again at the next start.
    static void BeginWithSystemAlert(Callback callback) { VQConsentBehaviour::BeginWithSystemAlert(std::move(callback)); }
    static Engine::Task<> BeginAsyncWithSystemAlert() { return UntilCalledBack(BeginWithSystemAlert); }

    /// The ad network's form, where one is due.
    static Engine::Task<> BeginCmpAsync() { return VQConsentBehaviour::BeginCmp(); }

    /// iOS's question about tracking.
    static void BeginATT(Callback callback) { VQConsentBehaviour::BeginATT(std::move(callback)); }
    static Engine::Task<> BeginATTAsync() { return UntilCalledBack(BeginATT); }

    /// For the settings: asks again about targeted ads.
    static void ShowOptOutAdsSetting(Callback callback) { VQConsentBehaviour::ShowOptOutAdsSetting(std::move(callback)).Start(); }
    static Engine::Task<> ShowOptOutAdsSettingAsync() { return UntilCalledBack(ShowOptOutAdsSetting); }

    static Engine::Task<> BeginAllAsync(bool skipATT);
    static void FinishConsent() { VQConsentBehaviour::FinishConsent(); }

private:
    static Engine::Task<> UntilCalledBack(void (*step)(Callback));
};

}
