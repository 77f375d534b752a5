/*
 * Reads and writes the player's consent and revenue totals in Store::Main() and tells the
 * OnChangeConsentAgree subscribers of the answers. A change goes through SetConsentAgree, which
 * stores it and calls them within the same call; at the start InitConsentAsync tells the stored
 * answers through RunActions instead. Both ways work on a copy of the subscriber list.
 */
#include "platform/core/Platform.h"

#include "engine/core/Format.h"
#include "engine/store/Store.h"
#include "foundation/logging/Q7NLogger.h"
#include "platform/core/native/NativeInterface.h"

namespace Vorteq
{

using namespace Engine;
using Q7NPlatform::Diagnostics::Q7NLogger;

bool Platform::GetConsentAgree(CONSENT type) { return Store::Main().GetString(NameOf(type)) == "yes"; }

bool Platform::IsTOSAgreed()
{
    Store& store = Store::Main();
    const auto olderFlags = AllOf<CONSENT_DEPRECATED>();
    // Older answers are ints, with 1 for yes. One of them is enough: VQ_TermsAgree at 1 writes
    // "yes" under TOS_Agreed, so this getter may write to the store before it reads.
    if (std::ranges::any_of(olderFlags, [&](CONSENT_DEPRECATED flag) { return store.GetInt(NameOf(flag)) == 1; }))
    {
        store.SetString(NameOf(CONSENT::TOS_Agreed), "yes");
        for (const CONSENT_DEPRECATED flag : olderFlags) store.SetInt(NameOf(flag), 1);
    }
    return GetConsentAgree(CONSENT::TOS_Agreed);
}

// Tests for the key, not its value, since GetConsentAgree gives false both for a stored "no" and
// for no answer.
bool Platform::IsShownTargetingAdsAgreed() { return Store::Main().HasKey(NameOf(CONSENT::Targeting_Ads_Agreed)); }

std::string Platform::GetTargetingAdsAgreedTime() { return Store::Main().GetString(TARGETING_ADS_AGREED_TIME_KEY); }

void Platform::SetConsentAgree(CONSENT type, bool isAgree)
{
    Store& store = Store::Main();
    // Stored before anyone is told, because subscribers read it back: DebuggerInitializer calls
    // MayCollectData from its callback and would otherwise decide on the old answer.
    store.SetString(NameOf(type), isAgree ? "yes" : "no");
    if (type == CONSENT::Targeting_Ads_Agreed)
    {
        // The time is that of the first yes since the last no: yes on Monday and again on Tuesday
        // keeps Monday; a no deletes it, and a yes on Friday stores Friday.
        if (!isAgree) store.DeleteKey(TARGETING_ADS_AGREED_TIME_KEY);
        else if (!store.HasKey(TARGETING_ADS_AGREED_TIME_KEY)) store.SetString(TARGETING_ADS_AGREED_TIME_KEY, DateTime::Now().ToString());
    }
    Log::Info(Format("Vorteq.GDPR.Promotion.GDPRAgreeAdvertisement::GDPRAgree : {0}", isAgree));
    InvokeOnChangeConsentAgree(type, isAgree);
}

// Stores nothing; the answer only goes to the log and the ATTAgree subscribers.
void Platform::SetATTAgree(bool isAgree)
{
    Log::Info(Format("Vorteq.Promotion.ATTAgree : {0}", isAgree));
    ATTAgree(isAgree);
}

bool Platform::IsNeedTargetingAdsAgree(std::optional<std::string> cc)
{
    // The 27 EU countries with GB and BR, so IsEU is true for Brazil as well. The match is exact:
    // "DE" is found, "de" is not.
    static constexpr std::string_view region[] = {"BE", "FR", "IT", "LU", "NL", "DE", "DK", "IE", "GB", "GR", "PT", "ES", "AT", "FI", "SE",
                                                  "HU", "CY", "CZ", "EE", "LV", "LT", "MT", "PL", "SK", "SI", "BG", "RO", "HR", "BR"};
    if (!cc) cc = NativeInterface::GetCurrentLocaleID();
    return std::ranges::find(region, *cc) != std::end(region);
}

Task<> Platform::InitConsentAsync(Progress progress)
{
    Log::Info(Format("Vorteq.GDPR.Promotion.GDPRAgreeAdvertisement::IsTOSAgreed: {0}", IsTOSAgreed()));
    co_await InvokeOnChangeConsentAgreeAsync(CONSENT::TOS_Agreed, IsTOSAgreed(), progress.OfStep(0, 2));
    // Outside the region subscribers hear nothing of the ads answer at the start.
    if (IsNeedTargetingAdsAgree())
    {
        Log::Info(Format("Vorteq.GDPR.Promotion.GDPRAgreeAdvertisement::IsTargetingAdsAgreed: {0}", IsTargetingAdsAgreed()));
        co_await InvokeOnChangeConsentAgreeAsync(CONSENT::Targeting_Ads_Agreed, IsTargetingAdsAgreed(), progress);
    }
    progress.Report(1);
}

/// All hear it, though one of them fails: who missed a refusal would go on collecting.
void Platform::InvokeOnChangeConsentAgree(CONSENT type, bool isAgree)
{
    for (const auto& subscriber : OnChangeConsentAgree.Present()) SafeCallback(subscriber.call, type, isAgree);
}

Task<> Platform::InvokeOnChangeConsentAgreeAsync(CONSENT type, bool isAgree, Progress progress)
{
    const auto subscribers = OnChangeConsentAgree.Present();
    const int count = int(subscribers.size());
    co_await AsyncUtility::RunActions("InvokeOnChangeConsentAgreeAsync", count, [&](int i)
    {
        // An empty call is skipped, with neither a log line nor progress of its own.
        if (const auto& [name, call] = subscribers[size_t(i)]; call)
        {
            Q7NLogger::Log("RunActions: Platform.InvokeOnChangeConsentAgreeAsync: Called {}: {}", i, name);
            call(type, isAgree);
            progress.OfStep(i, count).Report(1);
        }
        return Task<>::Done();
    });
}

// The setters here overwrite and add nothing up, so a caller passes the new total: with 2
// purchases stored, one more is SetTotalPurchaseCount(3).
int Platform::TotalPurchaseCount() { return Store::Main().GetInt(TOTAL_PURCHASE_COUNT_KEY); }
void Platform::SetTotalPurchaseCount(int value) { Store::Main().SetInt(TOTAL_PURCHASE_COUNT_KEY, value); }
int Platform::TotalPurchaseAmount() { return Store::Main().GetInt(TOTAL_PURCHASE_AMOUNT_KEY); }
void Platform::SetTotalPurchaseAmount(int value) { Store::Main().SetInt(TOTAL_PURCHASE_AMOUNT_KEY, value); }
float Platform::LTV() { return Store::Main().GetFloat(LTV_KEY); }
void Platform::SetLTV(float value) { Store::Main().SetFloat(LTV_KEY, value); }
int Platform::IAARewardImp() { return Store::Main().GetInt(IAA_REWARD_IMP_KEY); }
void Platform::SetIAARewardImp(int value) { Store::Main().SetInt(IAA_REWARD_IMP_KEY, value); }
float Platform::IAARevenue() { return Store::Main().GetFloat(IAA_REVENUE_KEY); }
void Platform::SetIAARevenue(float value) { Store::Main().SetFloat(IAA_REVENUE_KEY, value); }
float Platform::IAARewardRevenue() { return Store::Main().GetFloat(IAA_REWARD_REVENUE_KEY); }
void Platform::SetIAARewardRevenue(float value) { Store::Main().SetFloat(IAA_REWARD_REVENUE_KEY, value); }

}
