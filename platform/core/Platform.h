#pragma once

#include "engine/core/Describe.h"
#include "engine/core/Event.h"
#include "platform/core/NamedSubscribers.h"
#include "platform/core/tasks/AsyncUtility.h"

namespace Vorteq
{

/// The names are the keys under which the answers are stored.
NAMED_ENUM(CONSENT, TOS_Agreed, Targeting_Ads_Agreed)
NAMED_ENUM(CONSENT_DEPRECATED, GDPR_Agreed, VQ_TermsAgree)

/// Starts the platform and tells of its milestones; keeps the player's consent and what he has brought in.
class Platform
{
public:
    using CONSENT = Vorteq::CONSENT;
    using CONSENT_DEPRECATED = Vorteq::CONSENT_DEPRECATED;

    // ---- the start. Services subscribe before the first scene

    /// Once, after the consent screens. A step that fails costs the others nothing.
    static Engine::Task<> InitAsync(Progress progress = {});
    static bool IsInitialized() { return isInitialized; }

    static inline NamedSubscribers<void(CONSENT type, bool isAgreed)> OnChangeConsentAgree; // at the start too
    static inline Engine::Event<> InitBAAS; // the SDKs of the backend services may start
    static inline NamedSubscribers<Engine::Task<>(Progress progress)> OnCompleteInitialize; // awaited one after the other

    static inline Engine::Event<bool> ATTAgree; // the answer to the system's question about tracking
    static inline Engine::Event<> OnEnterFromApplicationPause; // not when the app itself had sent the player away
    static inline Engine::Event<> OnShowPushPermission;
    static inline bool AutoPushPermission = true;

    static void InvokeOnEnterFromApplicationPause() { OnEnterFromApplicationPause(); }
    static void ShowPushPermission() { OnShowPushPermission(); }

    // ---- small services

    /// The system's own dialog, with one button when negativeButton is empty. The callback hears whether it was the positive one.
    static void SystemAlert(const std::string& title, const std::string& message, const std::string& positiveButton,
                            const std::string& negativeButton = "", std::function<void(bool)> callback = {});

    /// Calls it when it is there. False when it failed, which is logged.
    template <class... Parameters, class... Arguments>
    static bool SafeCallback(const std::function<void(Parameters...)>& func, Arguments&&... arguments)
    {
        return !func || Engine::Guard([&] { return func(std::forward<Arguments>(arguments)...), true; });
    }

    /// Calls the described operation of this name on every component in play that has one.
    static void BroadcastMessage(std::string_view msg, const std::vector<std::string>& param = {});

    /// Says that the next pause is the app's own doing.
    static void SetRecoverPoint(const std::string& name);

    // ---- consent

    static bool IsTOSAgreed();
    static void SetTOSAgreed(bool value) { SetConsentAgree(CONSENT::TOS_Agreed, value); }
    static bool IsTargetingAdsAgreed() { return GetConsentAgree(CONSENT::Targeting_Ads_Agreed); }
    static void SetTargetingAdsAgreed(bool value) { SetConsentAgree(CONSENT::Targeting_Ads_Agreed, value); }
    static bool IsShownTargetingAdsAgreed(); // either answer was given
    static std::string GetTargetingAdsAgreedTime(); // empty while it is not agreed
    static void SetConsentAgree(CONSENT type, bool isAgree);
    static void SetATTAgree(bool isAgree);

    /// Whether players of this country must be asked; without a code, those of the device's.
    static bool IsNeedTargetingAdsAgree(std::optional<std::string> cc = std::nullopt);
    static bool IsEU(std::optional<std::string> cc = std::nullopt) { return IsNeedTargetingAdsAgree(std::move(cc)); }
    /// Whether anything about the player may leave the device: he has agreed to the terms, or need not be asked.
    static bool MayCollectData() { return !IsNeedTargetingAdsAgree() || IsTOSAgreed(); }

    // ---- revenue

    static constexpr const char *TARGETING_ADS_AGREED_TIME_KEY = "targeting_ads_agreed_time",
                                *TOTAL_PURCHASE_COUNT_KEY = "total_purchase_count", *TOTAL_PURCHASE_AMOUNT_KEY = "total_purchase_amount",
                                *LTV_KEY = "ltv", *IAA_REWARD_IMP_KEY = "iaa_reward_imp", *IAA_REVENUE_KEY = "iaa_revenue",
                                *IAA_REWARD_REVENUE_KEY = "iaa_reward_revenue";

    static int TotalPurchaseCount();
    static void SetTotalPurchaseCount(int value);
    static int TotalPurchaseAmount();
    static void SetTotalPurchaseAmount(int value);
    static float LTV();
    static void SetLTV(float value);
    static int IAARewardImp();
    static void SetIAARewardImp(int value);
    static float IAARevenue();
    static void SetIAARevenue(float value);
    static float IAARewardRevenue();
    static void SetIAARewardRevenue(float value);

private:
    static Engine::Task<> PreventInvalidCalendarException(Progress progress);
    static Engine::Task<> InitConsentAsync(Progress progress);
    static Engine::Task<> InvokeInitBass(Progress progress);
    static Engine::Task<> InvokeOnCompleteInitializeAsync(Progress progress);

    static bool GetConsentAgree(CONSENT type);
    static void InvokeOnChangeConsentAgree(CONSENT type, bool isAgree);
    static Engine::Task<> InvokeOnChangeConsentAgreeAsync(CONSENT type, bool isAgree, Progress progress);

    static inline bool isInitialized = false;
};

}
