#pragma once

#include "platform/analytics/core/EventSchemas.h"
#include "platform/analytics/core/IAnalyticsSender.h"

namespace Q7NPlatform::AnalyticsAppsflyer
{

/// Reports to the attribution service. Events wait until its SDK has started, but for no later event, which may not come; revenue never
/// waits.
class AnalyticsAppsflyerSender final : public AnalyticsBase::IAnalyticsSender,
                                       public AnalyticsBase::IPurchaseEventSender,
                                       public AnalyticsBase::IAdEventSender
{
public:
    static constexpr size_t MostWaiting = 5000; // then the oldest give way: without consent the SDK never starts

    AnalyticsBase::ANALYTICS_TYPE AnalyticsType() const override { return AnalyticsBase::ANALYTICS_TYPE::APPSFLYER; }
    void SendLog(const std::string& eventName, AnalyticsBase::EventParameters eventParameters, AnalyticsBase::ANALYTICS_TYPE) override;
    void SendPurchaseEventRequest(const AnalyticsBase::EventParameters& purchaseEventParam) override;
    void SendAdEventRequest(const AnalyticsBase::EventParameters& adEventParam) override;

    void SendWhatWaits();

private:
    static Engine::Task<> SendAdRevenue(AnalyticsBase::AdEventSchema schema, std::string received);

    std::deque<std::pair<std::string, AnalyticsBase::StringMap>> BeforeSendLog;
};

}
