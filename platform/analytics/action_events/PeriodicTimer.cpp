/*
 * Runs callbacks grouped by period and stores for each group the midnight it counts from. Add
 * files a callback under a key made from the period; Start begins a loop that calls Check again
 * and again for as long as the app runs.
 */
#include "platform/analytics/action_events/PeriodicTimer.h"

#include "engine/core/Clock.h"
#include "engine/core/OrderedMap.h"
#include "engine/store/Store.h"
#include "platform/core/PlayerPrefsUtil.h"
#include "platform/core/Profile.h"

namespace Q7NPlatform::AnalyticsBase
{

using Engine::DateTime, Engine::TimeSpan;

namespace
{

struct PeriodicCondition
{
    static constexpr const char* pattern = "yyyy-MM-dd HH:mm:ss";

    std::string FromKey;
    TimeSpan Period;
    std::vector<std::function<void()>> OnTimeCallback;

    DateTime From() const
    {
        const Engine::Store& store = Engine::Store::Main();
        // Before the first round the count starts at the midnight of the installation day.
        if (!store.HasKey(FromKey)) return Vorteq::Profile::InstallTime().Date();
        return Core::SafeConvertUtil::StringToDateTime(store.GetString(FromKey), pattern);
    }

    void Check() const
    {
        // With a period of one day, a start on Monday 00:00 is due just after Tuesday 00:00. After
        // three days away the callbacks run once, not three times, because the start then jumps to
        // today.
        if (DateTime::Now() - From() <= Period) return;
        for (const auto& callback : OnTimeCallback) callback();
        Engine::Store::Main().SetString(FromKey, DateTime::Today().ToString(pattern));
    }
};

[[clang::no_destroy]] Engine::OrderedMap<std::string, PeriodicCondition> conditions;

Engine::Task<> KeepChecking()
{
    while (true)
    {
        PeriodicTimer::Check();
        co_await Engine::Frame.Delay(10);
    }
}

}

void PeriodicTimer::Add(TimeSpan period, std::function<void()> callback)
{
    const std::string key = PeriodToKey(period);
    if (!conditions.Contains(key)) conditions[key] = {key + "_From", period};
    conditions[key].OnTimeCallback.push_back(std::move(callback));
}

std::string PeriodicTimer::PeriodToKey(TimeSpan period)
{
    // Part of the stored name: one day gives PC_1_0_0, and a changed format would lose the
    // remembered start.
    return fmt::format("PC_{0}_{1}_{2}", period.Days(), period.Hours(), period.Minutes());
}

void PeriodicTimer::Start() { KeepChecking().Start(); }

void PeriodicTimer::Check()
{
    // Guarded singly, so a failing period doesn't hold up the rest.
    for (const auto& [key, condition] : conditions) Engine::Guard([&] { condition.Check(); });
}

}
