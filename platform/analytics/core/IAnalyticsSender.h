#pragma once

#include "engine/core/Object.h"
#include "platform/analytics/core/Constants.h"
#include "platform/analytics/core/EventParameters.h"

namespace Q7NPlatform::AnalyticsBase
{

/// One channel. The manager finds what else a sender can do by the other interfaces here.
class IAnalyticsSender : public Engine::Object
{
public:
    virtual ANALYTICS_TYPE AnalyticsType() const = 0;
    virtual EventParameters MakeParamsFromValues(const EventValues& values) const { return EventParameters::CreateDictFromValues(values); }
    virtual void SendLog(const std::string& eventName, EventParameters eventParameters, ANALYTICS_TYPE analyticsType) = 0;
};

/// Sends in batches.
class IAnalyticsRequestableSender : public IAnalyticsSender
{
public:
    virtual void SetInterval(int milliseconds) = 0;
    virtual void SetRequestCountAtOnce(int count) = 0;
};

class IAdEventSender
{
public:
    virtual ~IAdEventSender() = default;
    virtual void SendAdEventRequest(const EventParameters& adEventParam) = 0; // an AdEventSchema
};

class IPurchaseEventSender
{
public:
    virtual ~IPurchaseEventSender() = default;
    virtual void SendPurchaseEventRequest(const EventParameters& purchaseEventParam) = 0; // a PurchaseEventSchema
};

class IUserPropertyListener
{
public:
    virtual ~IUserPropertyListener() = default;
    virtual void OnSetUserProperty(const std::string& key, const std::string& value) = 0;
};

/// The manager writes them, and senders read them.
struct IUserPropertyHolder
{
    [[clang::no_destroy]] static inline StringMap UserProperty;
};

struct InvalidAnalyticsSenderException : std::runtime_error
{
    explicit InvalidAnalyticsSenderException(const std::string& message = "invalid analytics sender") : std::runtime_error(message) {}
};

/// Only writes to the console. The start does not add it.
class AnalyticsMockSender final : public IAnalyticsSender
{
public:
    StringMap userProperty;

    ANALYTICS_TYPE AnalyticsType() const override { return ANALYTICS_TYPE::NONE; }
    void SendLog(const std::string& eventName, EventParameters eventParameters, ANALYTICS_TYPE) override
    {
        eventParameters.AddUserProperties(userProperty);
        Engine::Log::Info("AnalyticsMockSender.SendLog::eventName:" + eventName + ", data:" + eventParameters.ToJson());
    }
};

}
