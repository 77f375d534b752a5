/*
 * Leads the player through the consent steps: the terms in a window or a system alert, the consent
 * form for ads, and the tracking request of iOS. The steps that take a callback, save for the
 * form, go through BeginStep, which stores the callback, locks the screen and starts the step.
 * They end in FinishConsent or FinishATT, which release the lock and see to the callback, also
 * when the player refuses or the system stays silent. The root, the callback and the lock are
 * shared by all steps, so one step must end before the next begins.
 */
#include "platform/consent/VQConsentBehaviour.h"

#include "engine/core/Log.h"
#include "engine/core/Words.h"
#include "engine/device/DeviceLanguage.h"
#include "platform/analytics/core/AnalyticsHelper.h"
#include "platform/core/ApplicationUtil.h"
#include "platform/core/native/NativeInterface.h"
#include "platform/core/Platform.h"
#include "platform/core/PlayerPrefsUtil.h"
#include "platform/core/tasks/TaskManager.h"

namespace Q7NModule::VQConsent
{

using namespace Engine;
using Core::ScreenLock;
using Q7NPlatform::AnalyticsBase::AnalyticsHelper;
using Q7NPlatform::Core::ApplicationUtil, Q7NPlatform::Core::PlayerPrefsUtil;
using Q7NPlatform::Ump::UmpHelper, Q7NPlatform::Ump::UmpResult, Q7NPlatform::Ump::UmpStatusType;
using Vorteq::Platform;

REGISTER(VQConsentBehaviour)

VQConsentBehaviour& VQConsentBehaviour::Instance()
{
    if (!instance) instance = MakeRoot<VQConsentBehaviour>("VQConsent", "VQConsentBehaviour.Instance");
    return *instance;
}

void VQConsentBehaviour::OnEnabled()
{
    ModalRoot::OnEnabled();
    if (FennixHandler) FennixHandler->AddFennixView();
}

void VQConsentBehaviour::OnDisabled()
{
    ModalRoot::OnDisabled();
    if (FennixHandler) FennixHandler->RemoveFennixView();
}

// If the step throws, Guard gives false and FinishConsent cleans up, so the caller still gets his
// callback and the game goes on.
void VQConsentBehaviour::BeginStep(Callback callback, void (*step)())
{
    stepCallback = std::move(callback);
    const bool hasBegun = Guard([step]
    {
        stepLock.emplace();
        step();
        return true;
    });
    if (!hasBegun) FinishConsent();
}

void VQConsentBehaviour::FinishConsent()
{
    // The instance is cleared before the root goes, so a later Instance() makes a new one. Steps
    // that opened no window have no root to remove.
    if (const Ref<VQConsentBehaviour> ended(std::exchange(instance, nullptr).IfAlive()); ended) ended->Remove();
    stepLock.reset();
    // Called from a window's own event, so the callback is put off to the next frame, when the
    // window that raised it is gone.
    if (stepCallback) Vorteq::TaskManager::DoNextFrame(stepCallback);
}

// ---- the windows

void VQConsentBehaviour::Begin(Callback callback)
{
    BeginStep(std::move(callback), []
    {
        if (Platform::IsTOSAgreed()) FinishConsent();
        else ShowWindow(WindowOfTheRegion());
    });
}

WindowType VQConsentBehaviour::WindowOfTheRegion()
{
    // The region decides, not the language: both ko_KR and en_KR lead to the Korean window.
    if (Vorteq::NativeInterface::GetCurrentLocaleID().find("KR") != std::string::npos) return WindowType::ConsentKR;
    return Platform::IsNeedTargetingAdsAgree() ? WindowType::ConsentEU : WindowType::ConsentWorld;
}

void VQConsentBehaviour::ShowWindow(WindowType type)
{
    // The root carries one window at a time, so the old one goes before the next is made.
    if (instance && instance->window) instance->window->GetNode().DestroyNow();
    if (type == WindowType::ConsentEU && UmpHelper::UmpImplemented()) type = WindowType::ConsentWorld; // the form asks about the ads
    switch (type)
    {
    case WindowType::ConsentKR: return Instance().ShowConsent(Instance().Turned("ConsentKR_"), "VQConsentBehaviour.ShowTOSKR");
    case WindowType::ConsentEU: return Instance().ShowConsent(Instance().Turned("ConsentEU_"), "VQConsentBehaviour.ShowTOSEU");
    case WindowType::ConsentWorld: return Instance().ShowConsent("ConsentWorld", "VQConsentBehaviour.ShowTOSWorld");
    case WindowType::TargetingAds: return Instance().ShowConsent("ConsentTargetingAds", "VQConsentBehaviour.ShowTargetingAds");
    case WindowType::ATT: return ShowATT().Start();
    }
    // Within BeginStep this exception ends the step through FinishConsent.
    throw std::out_of_range("type");
}

// For layouts that come in two shapes. With the default provider, "ConsentKR_" on a screen of 1920
// by 1080 becomes "ConsentKR_Landscape".
std::string VQConsentBehaviour::Turned(std::string_view resource) const
{
    return fmt::format("{}{}", resource, PopupUtility::IsLandscape(Orientation()) ? "Landscape" : "Portrait");
}

void VQConsentBehaviour::ShowConsent(std::string_view resource, std::string_view asker)
{
    BaseConsent& shown = MakeWindow<BaseConsent>(resource, asker);
    window = &shown;
    shown.Initialize(VQConsentSetting::LoadSetting());
    // The handler is stored in the window's own event, so it holds the window weakly; a strong
    // reference would make the window keep itself alive.
    shown.OnDidChoose.Add(*this, [held = Weak<BaseConsent>(&shown)]
    {
        held->Hide();
        FinishConsent();
    });
    shown.Show();
}

// ---- the alert

namespace
{

struct TermsNotice
{
    const char *message, *terms, *privacy;
};

// A language without a case, such as Chinese, gets the English notice. In each entry both link
// titles stand word for word in the message.
TermsNotice TermsNoticeIn(DeviceLanguage language)
{
    switch (language)
    {
    case DeviceLanguage::French:
        return {
            "En appuyant sur \"OK\", vous confirmez que vous acceptez nos Conditions d'utilisation et que vous avez pris connaissance de notre Politique de confidentialité.",
            "Conditions d'utilisation", "Politique de confidentialité"};
    case DeviceLanguage::German:
        return {
            "Durch Tippen auf \"OK\" bestätigen Sie, dass Sie unseren Nutzungsbedingungen zustimmen und unsere Datenschutzrichtlinie zur Kenntnis genommen haben.",
            "Nutzungsbedingungen", "Datenschutzrichtlinie"};
    case DeviceLanguage::Japanese:
        return {"「OK」をタップすることで、利用規約に同意し、プライバシーポリシーを確認したことになります。", "利用規約",
                "プライバシーポリシー"};
    case DeviceLanguage::Korean:
        return {"\"OK\" 버튼을 누르시면 당사의 이용약관과 개인정보 처리방침에 대해 읽고 확인한 것으로 간주합니다.", "이용약관",
                "개인정보 처리방침"};
    case DeviceLanguage::Portuguese:
        return {"Ao tocar em \"OK\", você confirma que concorda com nossos Termos de Serviço e reconhece nossa Política de Privacidade.",
                "Termos de Serviço", "Política de Privacidade"};
    case DeviceLanguage::Spanish:
        return {
            "Al tocar \"OK\", confirma que está de acuerdo con nuestros Términos de Servicio y reconoce nuestra Política de Privacidad.",
            "Términos de Servicio", "Política de Privacidad"};
    default:
        return {"By tapping \"OK,\" you confirm that you agree to our Terms of Service and acknowledge our Privacy Policy.",
                "Terms of Service", "Privacy Policy"};
    }
}

void ShowTermsNotice(std::function<void(bool)> answer)
{
    const VQConsentSetting setting = VQConsentSetting::LoadSetting();
    const TermsNotice notice = TermsNoticeIn(SystemLanguage());
    // In the order of the titles passed below: terms first, then privacy.
    const std::vector<std::string> urls = SystemLanguage() == DeviceLanguage::Korean
                                              ? std::vector{setting.termsOfServiceKRURL, setting.privacyPolicyKRURL}
                                              : std::vector{setting.termsOfServiceURL, setting.privacyPolicyURL};
    Vorteq::NativeInterface::ShowAlertWithLinks("Notice", notice.message, "OK", {notice.terms, notice.privacy}, urls, std::move(answer));
}

/// The system may answer on any thread. Nothing when it does not.
template <class T> Task<std::optional<T>> AskTheSystem(void (*ask)(std::function<void(T)>))
{
    // Shared with the callback, since an answer may still come after the wait has given up and
    // this coroutine has ended.
    const auto answer = std::make_shared<std::optional<T>>();
    // The value is written on the main thread only, whichever thread the system answers on.
    const auto hear = [answer](T value) { Vorteq::TaskManager::ExecuteOnMainThread([answer, value] { *answer = value; }); };
    // The comma makes the lambda give true once the request is out. If asking throws, there is
    // nothing to wait for.
    if (!Guard([&] { return ask(hear), true; })) co_return std::nullopt;
    Assertion::Check(co_await WaitForThePlayer([answer] { return answer->has_value(); }).OrThrow(),
                     "VQConsent : the system does not answer");
    co_return *answer;
}

}

void VQConsentBehaviour::BeginWithSystemAlert(Callback callback)
{
    BeginStep(std::move(callback), []
    {
        // On OSX the step ends without a notice, and nothing is stored as agreed.
        if (Platform::IsTOSAgreed() || ApplicationUtil::IsRuntimeOSX()) FinishConsent();
        else ShowAlert().Start();
    });
}

Task<> VQConsentBehaviour::ShowAlert()
{
    // The answer may be yes, no or missing, and an empty optional does not equal true, so only a
    // yes is stored. Guard sees to it that a failure to store cannot keep the step from finishing.
    if (co_await AskTheSystem<bool>(ShowTermsNotice).OrThrow() == true) Guard([] { Platform::SetTOSAgreed(true); });
    FinishConsent();
}

// ---- the consent form

bool VQConsentBehaviour::IsGdprRejected() { return PlayerPrefsUtil::GetBool(IS_GDPR_REJECTED_KEY); }

Task<> VQConsentBehaviour::BeginCmp()
{
    if (!UmpHelper::UmpImplemented()) co_return;
    const ScreenLock lock;
    co_await ShowForm("BeginCmp", UmpHelper::ShowConsent).OrThrow();
}

Task<> VQConsentBehaviour::ShowOptOutAdsSetting(Callback callback)
{
    // Without the form the module's own toggle window opens, and its callback comes a frame after
    // it closes. With the form the callback runs as soon as the form is done.
    if (!UmpHelper::UmpImplemented()) co_return BeginStep(std::move(callback), [] { ShowWindow(WindowType::TargetingAds); });
    const ScreenLock lock;
    // Awaited without OrThrow, unlike in BeginCmp, so that a failed form does not cost the caller
    // his callback.
    co_await ShowForm("ShowOptOutAdsSetting", UmpHelper::ShowConsentAgain);
    Platform::SafeCallback(callback);
}

Task<> VQConsentBehaviour::ShowForm(std::string_view step, Task<UmpResult> (*show)())
{
    const UmpResult result = co_await show().OrThrow();
    const UmpStatusType status = result.status;
    // Only these two results change the stored choice; the others are just logged. Obtained is a
    // normal result for ShowConsent alone, and after ShowConsentAgain it is logged as not
    // supported.
    if (status == UmpStatusType::Agreed || status == UmpStatusType::Rejected)
    {
        Platform::SetTargetingAdsAgreed(status == UmpStatusType::Agreed);
        // CanShowATT reads this, so a player who has rejected the form is not asked about tracking
        // as well.
        if (status == UmpStatusType::Rejected) PlayerPrefsUtil::SetBool(IS_GDPR_REJECTED_KEY, true);
    }
    else if (status == UmpStatusType::NoInstance || status == UmpStatusType::UpdateError || status == UmpStatusType::ShowError)
        Q7NLogger::Log("{} :: {} : {}", step, NameOf(status), result.message);
    else if (status == UmpStatusType::NotRequired || (status == UmpStatusType::Obtained && show == UmpHelper::ShowConsent))
        Q7NLogger::Log("{} :: {}", step, NameOf(status));
    else Q7NLogger::Log("{} :: result type {} is not supported type", step, NameOf(status));
}

// ---- the tracking request

static ATTrackingAuthorizationStatus CurrentTrackingStatus()
{
    return Guard([] { return AppTracking::Get().AuthorizationStatus().value_or(ATTrackingAuthorizationStatus::NOT_DETERMINED); });
}

static std::string TrackingStatusText(ATTrackingAuthorizationStatus status) { return InSmallLetters(NameOf(status)); }

bool VQConsentBehaviour::CanShowATT()
{
    // The platform comes first, so the tracking interface is not touched elsewhere. An exception
    // inside Guard counts as no.
    return ApplicationUtil::IsIOS() && Guard([]
    {
        if (IsGdprRejected()) return false;
        const auto version = AppTracking::Get().SystemVersion();
        Log::Info(fmt::format("ATT.Begin : CanShowATT:: currentiOSVersion: {}.{}, ATTVersion: 14.5", version.first, version.second));
        // Pairs compare the major number first, then the minor: 14.4 is too old, while 14.5, 14.10
        // and 15.0 pass.
        if (version < std::pair(14, 5)) return false;
        Log::Info("ATT.Begin : Current authorization status: " + NameOf(CurrentTrackingStatus()));
        return true;
    });
}

void VQConsentBehaviour::BeginATT(Callback callback)
{
    BeginStep(std::move(callback), []
    {
        if (CanShowATT()) return ShowATT().Start();
        Q7NLogger::Log("ATT.BeginATT::Could not use ATT");
        FinishATT();
    });
}

Task<> VQConsentBehaviour::ShowATT()
{
    using Status = ATTrackingAuthorizationStatus;
    Log::Info("ATT.ShowATT : Requesting authorization...");
    const auto request = [](std::function<void(Status)> onDone) { AppTracking::Get().RequestAuthorization(std::move(onDone)); };
    // When the system stays silent there is no att_agree event and no stored choice, but the step
    // still finishes.
    if (const std::optional<Status> status = co_await AskTheSystem<Status>(request).OrThrow())
    {
        AnalyticsHelper::LogEvent("att_agree", {TrackingStatusText(*status)});
        Guard([&] { Platform::SetATTAgree(*status == Status::AUTHORIZED); });
    }
    FinishATT();
}

void VQConsentBehaviour::FinishATT()
{
    // Released before the callback runs, because that may begin the next step, which sets a lock
    // of its own here; releasing afterwards would drop that one.
    stepLock.reset();
    AnalyticsHelper::LogEvent("q7n_finish_att", {TrackingStatusText(CurrentTrackingStatus())});
    // Runs a copy at once, not in the next frame. A callback that begins another step overwrites
    // stepCallback, and so would replace the function while it is still running.
    Platform::SafeCallback(Callback(stepCallback));
}

}
