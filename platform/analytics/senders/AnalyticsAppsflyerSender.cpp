/*
 * Turns analytics events into AppsFlyer calls along two paths. Ordinary events pass through the
 * queue BeforeSendLog, which is emptied as soon as the manager reports that it is initialized.
 * Purchases and ad revenue go directly to the SDK after their schema has been read and checked; ad
 * revenue may first be limited by a cap that is awaited.
 */
#include "platform/analytics/senders/AnalyticsAppsflyerSender.h"

#include "engine/core/Words.h"
#include "engine/sdk/AppsFlyerSdk.h"
#include "foundation/logging/Q7NLogger.h"
#include "platform/analytics/core/AnalyticsUtils.h"
#include "platform/analytics/sdk/AppsFlyerAdRevenueHelper.h"
#include "platform/analytics/sdk/AppsFlyerManager.h"
#include "platform/core/json/JsonConverter.h"

namespace Q7NPlatform::AnalyticsAppsflyer
{

using namespace AnalyticsBase;
using Diagnostics::Q7NLogger;
using Engine::AppsFlyerSdk;
using Q7KXConfig::JsonExtensions;

void AnalyticsAppsflyerSender::SendLog(const std::string& eventName, EventParameters eventParameters, ANALYTICS_TYPE)
{
    // The properties are merged in before the event is queued, so it carries those of the moment
    // it happened, not of the moment it is sent.
    eventParameters.AddUserProperties(IUserPropertyHolder::UserProperty);
    // Room is made before the new event is added: at 5000 waiting the oldest goes, and the count
    // is 5000 again.
    if (BeforeSendLog.size() >= MostWaiting) BeforeSendLog.pop_front();
    BeforeSendLog.emplace_back(eventName, eventParameters.ToStringDictionary());
    // Even with the SDK running an event takes the way through the queue, so it cannot overtake
    // older ones.
    if (const auto manager = AppsFlyerManager::Instance(); manager && manager->IsInitialized()) SendWhatWaits();
}

void AnalyticsAppsflyerSender::SendWhatWaits()
{
    // The entry is removed only after the body, because eventName and data are references into it.
    for (; !BeforeSendLog.empty(); BeforeSendLog.pop_front())
    {
        const auto& [eventName, data] = BeforeSendLog.front();
        AppsFlyerSdk::Get().SendEvent(eventName, data);
        Q7NLogger::Log("AnalyticsAppsflyerSender.SendLogInternal::eventName:{}, data:{}", eventName, JsonExtensions::toJson(data));
    }
}

void AnalyticsAppsflyerSender::SendPurchaseEventRequest(const EventParameters& purchaseEventParam)
{
    using Names = Constants::AFInAppEvents;
    const auto schema = purchaseEventParam.DeserializeFromDict<PurchaseEventSchema>();
    if (!schema) return Q7NLogger::LogError("PurchaseEventSchema not found");
    const auto& product = schema->product;
    // All three are optional and are dereferenced below, so one missing part ends the report
    // before anything is sent.
    if (!product || !product->definition || !product->metadata)
        return Q7NLogger::LogError("AnalyticsAppsflyerSender.SendPurchaseEventRequest :: Error - the product is incomplete");

    StringMap values;
    values["orderID"] = product->transactionID;
    values["item"] = product->definition->id;
    values[Names::CONTENT_ID] = product->definition->id;
    values[Names::CURRENCY] = product->metadata->isoCurrencyCode;
    values[Names::REVENUE] = product->metadata->localizedPrice;
    values[Names::QUANTITY] = "1";
    values[Names::VALIDATED] = "true";
    AppsFlyerSdk::Get().SendEvent(Names::PURCHASE, values);
    // Not all that came: the receipt is in it.
    Q7NLogger::Log("AnalyticsAppsflyerSender.SendLog::eventName: Purchase Event, data: " + JsonExtensions::toJson(values));
}

void AnalyticsAppsflyerSender::SendAdEventRequest(const EventParameters& adEventParam)
{
    const auto schema = adEventParam.DeserializeFromDict<AdEventSchema>();
    if (!schema) return Q7NLogger::LogError("AdEventSchema not found");
    if (schema->adType.empty()) return Q7NLogger::LogError("AnalyticsAppsflyerSender.SendAdEventRequest :: Error - the ad has no type");
    // The task can outlast this call, so it gets its own copies of the schema and of the JSON text
    // for the log.
    SendAdRevenue(*schema, adEventParam.ToJson()).Start();
}

Engine::Task<> AnalyticsAppsflyerSender::SendAdRevenue(AdEventSchema schema, std::string received)
{
    // The cap is a price for a thousand impressions, hence the division. With a cap of 50 one
    // impression counts for at most 0.05: a revenue of 0.08 is lowered to 0.05, while 0.02 stays.
    // Other precision types, and ad types without a cap, keep their revenue.
    if (schema.precisionType == AdEventSchema::PublisherProvided)
        if (const auto cap = co_await AppsFlyerSDK::AppsFlyerAdRevenueHelper::GetECPMCap(schema.adType))
            schema.eventRevenue = std::min(schema.eventRevenue, *cap / 1000);

    const std::pair<const char*, std::string> all[] = {
        {"ad_unit_precision", schema.ad_unit_precision},
        {"ad_imp_id", schema.ad_imp_id},
        {"ad_unit_name", Engine::InSmallLetters(schema.adType)},
        {"ad_unit_id", schema.ad_unit_id},
        {"creative_id", schema.creative_id},
        {"placement", schema.placement},
        {"network_placement", schema.network_placement},
        {"ad_status", schema.ad_status},
        {"ad_unit_network_name", schema.ad_unit_network_name},
        {"mediation", schema.mediation},
        {"ad_unit_format", schema.ad_unit_format},
        {"imp_level_revenue", schema.imp_level_revenue},
        {"af_revenue", schema.af_revenue},
        {"af_currency", schema.af_currency},
    };
    StringMap additional;
    // Fields without a value are left out rather than sent as empty strings.
    for (const auto& [key, value] : all)
        if (!value.empty()) additional[key] = value;
    AppsFlyerSdk::Get().LogAdRevenue({schema.monetizationNetwork, schema.mediationNetwork, schema.revenueCurrency, schema.eventRevenue},
                                     additional);
    Q7NLogger::Log("AnalyticsAppsflyerSender.SendLog::eventName: Impression Event, data: " + received);
}

}
