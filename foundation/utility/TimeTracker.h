#pragma once

#include "foundation/utility/SimplePool.h"

#include <map>

namespace Q7NModule::Utility
{

/// Counts milliseconds.
class Stopwatch
{
public:
    Stopwatch() { Restart(); }
    void Stop()
    {
        passed = ElapsedMilliseconds();
        isRunning = false;
    }
    void Restart()
    {
        passed = 0;
        start = Now();
        isRunning = true;
    }
    int64_t ElapsedMilliseconds() const { return passed + (isRunning ? Now() - start : 0); }

    static int64_t SteadyNow();
    static inline int64_t (*Now)() = SteadyNow; // a test has a clock of its own

private:
    int64_t start = 0, passed = 0;
    bool isRunning = false;
};

/// Measures a piece of work from check point to check point.
class TimeTracker
{
public:
    struct TimeTrace
    {
        int64_t totalTime, elapsedTime; // milliseconds from the start, and from the check point before
        std::string message;
    };

    explicit TimeTracker(std::string name, int capacity = 15);
    virtual ~TimeTracker() = default;

    const std::string& Name() const { return name; }
    void SetName(std::string value) { name = std::move(value); }
    int Count() const { return int(traces.size()); }
    int64_t LastElapsedTime() const { return traces.empty() ? 0 : traces.back().elapsedTime; }
    int64_t TotalElapsedTime() const { return stopwatch.ElapsedMilliseconds(); }
    const std::vector<TimeTrace>& GetTimeTraces() const { return traces; } // the first marks the start

    virtual void CheckPoint(std::string msg);
    void Stop() { stopwatch.Stop(); }
    void Restart() { stopwatch.Restart(); }

    /// The times in a row, ten to a line, then each with its message.
    virtual std::string ExportDebugLog() const;
    /// The times in groups of fifteen.
    std::vector<std::vector<int64_t>> ExportDrovaneLog() const;

protected:
    void Begin();
    void CheckEnd() { CheckPoint(name + " :: End Process"); }
    void Forget() { traces.clear(); }

private:
    std::string name;
    Stopwatch stopwatch;
    std::vector<TimeTrace> traces;
};

class IWarnEvent
{
public:
    virtual ~IWarnEvent() = default;
    virtual void OnWarn(const std::string& name, int milliSecond) = 0;
};

/// Watches a long piece of work on the main thread, and says when it took so long that the system may think that the game hangs:
///     const auto tracker = ANRLoggingTimeTracker::Get("LoadLevel");
///     tracker->CheckPoint("Parsed");
class ANRLoggingTimeTracker final : public TimeTracker, public IPoolable
{
public:
    static constexpr int FirstWarnMilliSeconds = 2500, SecondWarnMilliSeconds = 1250;

    struct Dispose
    {
        void operator()(ANRLoggingTimeTracker* tracker) const;
    };
    using Scope = std::unique_ptr<ANRLoggingTimeTracker, Dispose>;

    /// One from the pool, which has it back when the scope ends.
    static Scope Get(std::string name, std::vector<int> checkMilliseconds = {});
    static SimplePool<ANRLoggingTimeTracker>& Pool();
    static inline std::vector<std::unique_ptr<IWarnEvent>> listeners;

    ANRLoggingTimeTracker() : TimeTracker("Temp") {}
    void AddCheckMillisecond(int milliseconds) { checkMilliseconds.push_back(milliseconds); }
    const std::vector<int>& CheckMilliseconds() const { return checkMilliseconds; }
    std::string ExportDebugLog() const override;

    void OnPrepared() override { Begin(); }
    void OnAbandoned() override;

private:
    void TrySendLog();
    std::vector<int> checkMilliseconds;
};

/// Writes its times when it ends.
class AutoTimeTracker final : public TimeTracker
{
public:
    using TimeTracker::TimeTracker;
    ~AutoTimeTracker() override;
};

/// The same, but it measures only for developers.
class DebugTimeTracker final : public TimeTracker
{
public:
    explicit DebugTimeTracker(std::string name);
    DebugTimeTracker(std::string name, bool isDebug) : TimeTracker(std::move(name), isDebug ? 15 : 1), isDebugMode(isDebug) {}
    ~DebugTimeTracker() override;

    bool IsDebugMode() const { return isDebugMode; }
    void CheckPoint(std::string msg) override
    {
        if (isDebugMode) TimeTracker::CheckPoint(std::move(msg));
    }
    std::string ExportDebugLog() const override { return isDebugMode ? TimeTracker::ExportDebugLog() : ""; }

private:
    bool isDebugMode;
};

/// Trackers that are begun in one place and ended in another. Null where there is none of that key.
class TimeTrackerHolder
{
public:
    TimeTracker& StartTimeCheck(const std::string& key, std::string name = "");
    TimeTracker* CheckTime(const std::string& key, std::string endTaskName);
    TimeTracker* GetTimeTracker(const std::string& key) const;
    TimeTracker* Stop(const std::string& key);
    TimeTracker* Restart(const std::string& key);
    std::unique_ptr<TimeTracker> EndTimeTracking(const std::string& key);
    void Clear() { trackers.clear(); }

private:
    std::map<std::string, std::unique_ptr<TimeTracker>> trackers;
};

}
