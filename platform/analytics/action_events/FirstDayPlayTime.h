#pragma once

#include "platform/analytics/action_events/ActionEventBase.h"
#include "platform/analytics/core/PlayClock.h"

namespace Q7NPlatform::AnalyticsBase
{

/// Turns the time played on the first day into a conversion value from 1 to 63: one a minute up to 10, then ever more slowly.
class FirstDayPlayTimeEvent final : public ActionEventBase
{
public:
    FirstDayPlayTimeEvent();
    void Start() override;

    static int GetPlayConversionValue(float totalSeconds);
};

/// The same measurement without an action event, with a progress of its own. It runs only when it is begun.
struct Skan
{
    static void Begin();
    static void SendConversionValue(int value);
};

}
