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
    static Engine::Task<> BeginAsync();

    /// The terms, in the system's alert. Dismissed, it comes again at the next start.
    static void BeginWithSystemAlert(Callback callback) { VQConsentBehaviour::BeginWithSystemAlert(std::move(callback)); }
    static Engine::Task<> BeginAsyncWithSystemAlert();

    /// The ad network's form, where one is due.
    static Engine::Task<> BeginCmpAsync();

    /// iOS's question about tracking.
    static void BeginATT(Callback callback) { VQConsentBehaviour::BeginATT(std::move(callback)); }
    static Engine::Task<> BeginATTAsync();

    /// For the settings: asks again about targeted ads.
    static void ShowOptOutAdsSetting(Callback callback) { VQConsentBehaviour::ShowOptOutAdsSetting(std::move(callback)).Start(); }
    static Engine::Task<> ShowOptOutAdsSettingAsync();

    static Engine::Task<> BeginAllAsync(bool skipATT);
    static void FinishConsent() { VQConsentBehaviour::FinishConsent(); }
};

}
