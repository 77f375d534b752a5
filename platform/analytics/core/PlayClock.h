#pragma once

#include "engine/core/Calendar.h"
#include "engine/core/Object.h"
#include "foundation/utility/PlayerPrefs.h"
#include "platform/core/ApplicationEventHelper.h"

namespace Q7NPlatform::AnalyticsBase
{

/// A stopwatch of real seconds that adds up over its pauses. It is made stopped.
class PlayClock
{
public:
    void WorkOn()
    {
        if (!since) since = Engine::Monotonic::Seconds();
    }
    void Stop()
    {
        before = GetSeconds();
        since.reset();
    }
    void OnApplicationPause(bool paused) { paused ? Stop() : WorkOn(); }
    void ResetAll() { *this = {}; }

    bool IsTicking() const { return since.has_value(); }
    double GetSeconds() const { return before + (since ? Engine::Monotonic::Seconds() - *since : 0); }
    std::string CalcTime() const { return fmt::format("{:.2f}", GetSeconds()); }

private:
    double before = 0;
    std::optional<double> since;
};

/// The time in the foreground over all runs, stored under a key at each pause.
class StoredPlayTime final : public Engine::Object, public Base::IApplicationEventListener
{
public:
    explicit StoredPlayTime(std::string key) : stored(std::move(key)) {}

    void Start()
    {
        Base::ApplicationEventHelper::AddListener(*this);
        earlierRuns = stored.Get();
        clock.WorkOn();
    }
    float GetTotalSeconds() const { return earlierRuns + float(clock.GetSeconds()); }

    void OnApplicationPause(bool paused) override
    {
        clock.OnApplicationPause(paused);
        if (paused) stored.Set(GetTotalSeconds());
    }

private:
    Q7NModule::Core::FloatPlayerPrefs stored;
    float earlierRuns = 0;
    PlayClock clock;
};

}
