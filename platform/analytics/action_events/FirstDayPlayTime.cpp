/*
 * Measures play time during the first 24 hours and reports it as a rising series of conversion
 * values. UpdatePlayTime is the shared loop: it computes the value reached and passes each missing
 * step to a callback. FirstDayPlayTimeEvent feeds these steps to SetValue, while Skan sends them
 * itself and stores its progress under its own key.
 */
#include "platform/analytics/action_events/FirstDayPlayTime.h"

#include "foundation/logging/Q7NLogger.h"
#include "platform/analytics/core/AnalyticsHelper.h"

namespace Q7NPlatform::AnalyticsBase
{

using Diagnostics::Q7NLogger;

static constexpr int highestConversionValue = 63;

/// Hands each value after the last one to `reach`, until the day is over or there is none left.
static Engine::Task<> UpdatePlayTime(int last, std::function<void(int)> reach)
{
    const auto playTime = Engine::New<StoredPlayTime>("24SessionTime");
    playTime->Start();
    for (;; co_await Engine::Frame.Delay(1))
    {
        if (const double hours = ActionEventBase::SinceInstallTime().TotalHours(); hours > 24)
            co_return Q7NLogger::Log("ConversionValue: {0} : {1}", hours, 24);
        if (last >= highestConversionValue) co_return;

        const float seconds = playTime->GetTotalSeconds();
        // No step is skipped: from 3 to 6 it hands over 4, 5 and 6. The increment sits in the log
        // call's arguments, so the loop would not end without that call.
        for (const int reached = FirstDayPlayTimeEvent::GetPlayConversionValue(seconds); last < std::min(reached, highestConversionValue);)
        {
            Q7NLogger::Log("SendConversionValue: {0}, {1}, {2}", ++last, reached, seconds);
            reach(last);
        }
    }
}

static ActionEventRule FirstDayRule()
{
    std::vector<int> values(highestConversionValue);
    std::iota(values.begin(), values.end(), 1);
    return {.Key = Constants::AEO_Events::FIRSTDAY_PLAY_TIME,
            .AllowedPostfixes = values,
            .Type = ActionEventType::INST,
            .UseSendWithOnChangeValue = false};
}

FirstDayPlayTimeEvent::FirstDayPlayTimeEvent() : ActionEventBase(FirstDayRule()) {}

void FirstDayPlayTimeEvent::Start()
{
    // Resumes after the stored value. The captured reference keeps the event alive while the task
    // runs.
    UpdatePlayTime(Value(), [self = Engine::Ref<ActionEventBase>(this)](int value) { self->SetValue(value); }).Start();
}

int FirstDayPlayTimeEvent::GetPlayConversionValue(float totalSeconds)
{
    const float minutes = std::floor(totalSeconds / 60);
    if (minutes <= 10) return int(minutes);
    // Logarithm to base 1.1, shifted by 14 to join the straight part: 11 minutes give 11, 20 give
    // 17 and 60 give 28.
    return int(std::floor(float(std::log(double(minutes)) / std::log(double(1.1f))) - 14));
}

void Skan::Begin()
{
    static constexpr const char* nextValueKey = "ConversionValue";
    Q7NLogger::Log("ConversionValue: Begin");
    if (!Engine::Store::Main().HasKey(nextValueKey)) SendConversionValue(0);
    // The store holds the next value, so the last one is one less: 6 stored means 5 was sent, and
    // no entry means 0.
    UpdatePlayTime(Engine::Store::Main().GetInt(nextValueKey, 1) - 1, [](int value)
    {
        SendConversionValue(value);
        Engine::Store::Main().SetInt(nextValueKey, value + 1);
    }).Start();
}

void Skan::SendConversionValue(int value)
{
    const std::string name = fmt::format("AEO_SKAN_{0}", value);
    Q7NLogger::Log("ConversionValue: " + name);
    AnalyticsHelper::LogEvent(name, ANALYTICS_TYPE::ALL, {1});
}

}
