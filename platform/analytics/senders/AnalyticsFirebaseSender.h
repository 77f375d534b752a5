#pragma once

#include "engine/sdk/FirebaseSdk.h"
#include "platform/analytics/core/IAnalyticsSender.h"
#include "platform/core/ApplicationEventHelper.h"

namespace Q7NPlatform::AnalyticsFirebase
{

/// Hands Firebase the user properties, and of the events only those that it recommends and the action events.
class AnalyticsFirebaseSender final : public AnalyticsBase::IAnalyticsSender,
                                      public AnalyticsBase::IUserPropertyListener,
                                      public Base::IApplicationEventListener
{
public:
    AnalyticsBase::ANALYTICS_TYPE AnalyticsType() const override { return AnalyticsBase::ANALYTICS_TYPE::FIREBASE; }
    void SendLog(const std::string& eventName, AnalyticsBase::EventParameters eventParameters, AnalyticsBase::ANALYTICS_TYPE) override;
    void OnSetUserProperty(const std::string& key, const std::string& value) override;

    int callbackOrder() const override { return 32; } // after those who log a last event
    void OnApplicationQuit() override;

    static bool IsRecommendedEventName(std::string_view eventName);
    static std::vector<Engine::FirebaseAnalytics::Parameter> CreateFirebaseLogData(std::string_view eventName,
                                                                                   const Engine::JsonObject& paramDict);
};

}
