// The action events that do more than count. ActionEvents.cpp has the table of them all.
#pragma once

#include "platform/analytics/action_events/ActionEventBase.h"
#include "platform/analytics/core/PlayClock.h"

namespace Q7NPlatform::AnalyticsBase
{

/// Counts the cents of a running total.
class PriceEvent : public ActionEventBase
{
public:
    using ActionEventBase::ActionEventBase;
    float TotalPrice() const;
    virtual void AddPrice(float price);
};

/// The worth of coins, which must have one.
class CoinPriceEvent final : public PriceEvent
{
public:
    using PriceEvent::PriceEvent;
    void AddPrice(float price) override;
};

/// Counts the minutes played, in tens.
class PlayTimeEvent final : public ActionEventBase
{
public:
    using ActionEventBase::ActionEventBase;
    void Start() override;

private:
    Engine::Task<> Update();

    Engine::Ref<StoredPlayTime> playTime = Engine::New<StoredPlayTime>(Key() + "_Accumultated");
};

/// Goes out once, when another counter reaches a threshold on the first day.
class ActionEventCV30Base final : public ActionEventBase
{
public:
    explicit ActionEventCV30Base(const std::string& relatedEventKey);
    void Start() override;

private:
    int BoundaryForSend() const;
    void OnChangeRelatedEvent(std::string key, int value);

    std::string RelatedEventKey;
    Engine::Weak<ActionEventBase> relatedEvent;
};

}
