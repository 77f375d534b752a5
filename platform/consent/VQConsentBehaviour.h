#pragma once

#include "engine/sdk/AppTracking.h"
#include "platform/consent/ConsentWindows.h"
#include "platform/consent/ModalRoot.h"
#include "platform/consent/ump/UmpHelper.h"

namespace Q7NModule::VQConsent
{

enum class WindowType { ConsentKR, ConsentEU, ConsentWorld, TargetingAds, ATT };

/// Runs the steps of consent and records their answers. Each step locks the screen and ends with its callback, also when it fails or
/// the system stays silent; the stored answers are then as they were. An instance is there while one of the windows is.
class VQConsentBehaviour final : public ModalRoot
{
    DESCRIBE(VQConsentBehaviour, ModalRoot)

public:
    static constexpr std::string_view IS_GDPR_REJECTED_KEY = "VQCONSENT_IS_GDPR_REJECTED";
    static bool IsGdprRejected(); // the form was refused at some time

    static VQConsentBehaviour& Instance();
    static inline std::shared_ptr<VQConsent::FennixHandler> FennixHandler;

    // The terms, unless they are agreed: by the region's window, or by the system's alert.
    static void Begin(Callback callback);
    static void BeginWithSystemAlert(Callback callback);
    static void FinishConsent(); // the callback comes in the next frame

    static Engine::Task<> BeginCmp();
    static Engine::Task<> ShowOptOutAdsSetting(Callback callback);

    static bool CanShowATT();
    static void BeginATT(Callback callback);
    static void FinishATT();

    /// One window or the tracking request by itself, with no callback of its own.
    static void ShowWindow(WindowType type);

protected:
    void OnEnabled() override;
    void OnDisabled() override;

private:
    static void BeginStep(Callback callback, void (*step)());
    static WindowType WindowOfTheRegion();
    void ShowConsent(std::string_view resource, std::string_view asker);
    std::string Turned(std::string_view resource) const;

    static Engine::Task<> ShowAlert();
    static Engine::Task<> ShowATT();
    static Engine::Task<> ShowForm(std::string_view step, Engine::Task<Q7NPlatform::Ump::UmpResult> (*show)());

    [[clang::no_destroy]] static inline Callback stepCallback;
    [[clang::no_destroy]] static inline std::optional<Core::ScreenLock> stepLock;
    static inline Engine::Weak<VQConsentBehaviour> instance;
    Engine::Weak<BaseConsent> window;
};

}
