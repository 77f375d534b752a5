/*
 * Ties a lives controller to analytics: HeartLogger subscribes to two of its events and turns each
 * into one "HeartInfo" entry of amount, source and resulting total.
 */
#pragma once

#include "platform/analytics/core/AnalyticsHelper.h"
#include "platform/lives/IHeartController.h"

namespace Q7NModule::HeartSystem
{

class IHeartLogger
{
public:
    virtual ~IHeartLogger() = default;
    virtual void SendGainHeartLog(IHeartController& controller, int gainCount, GainFrom from) = 0;
    virtual void SendGainInfinityHeartLog(IHeartController& controller, int gainSeconds, GainFrom from) = 0;
};

/// While it lives, analytics hears of each change of a controller's lives, and of what there is afterwards.
class HeartLogger final : public Engine::Object
{
public:
    static constexpr const char* LogKey = "HeartInfo";

    // The callbacks keep a reference to the controller and ask it for the total when the event
    // comes, not when they are added.
    explicit HeartLogger(IHeartController& controller)
    {
        controller.OnGainHeart.Add(*this,
                                   [&controller](int count, GainFrom from) { Send(count, from, controller.GetCurrentHeartCount()); });
        // Amount and total are seconds here but lives above, under the same key. The cast cuts the
        // total to whole seconds: 90.7 becomes 90.
        controller.OnGainInfinityHeart.Add(*this, [&controller](int seconds, GainFrom from)
        { Send(seconds, from, int(controller.GetInfinityTimeSpan().TotalSeconds())); });
    }

private:
    static void Send(int amount, GainFrom from, int total)
    {
        Q7NPlatform::AnalyticsBase::AnalyticsHelper::LogEvent(LogKey, {amount, Engine::NameOf(from), total});
    }
};

}
