/*
 * Measures work in milliseconds and reports it as text. Each check point stores the total so far
 * and the time since the one before, behind a first trace that marks the start. Pooled trackers
 * report when they are given back, the automatic and debug ones when they are destroyed, and those
 * in a holder when their key is ended.
 */
#include "foundation/utility/TimeTracker.h"

#include "engine/core/Calendar.h"
#include "foundation/logging/Debugger.h"
#include "foundation/utility/ColoredDebug.h"
#include "foundation/utility/ProfileHooks.h"
#include "foundation/utility/TimeTracks.h"

namespace Q7NModule::Utility
{

using Q7NPlatform::Diagnostics::Debugger;

int64_t Stopwatch::SteadyNow() { return int64_t(Engine::Monotonic::Seconds() * 1000); }

TimeTracker::TimeTracker(std::string name, int capacity) : name(std::move(name))
{
    traces.reserve(size_t(capacity));
    Begin();
}

// A pooled tracker comes here from its constructor and again from OnPrepared, hence the test: the
// start is marked once. After Forget the list is empty, and the next use marks it anew.
void TimeTracker::Begin()
{
    if (traces.empty()) traces.push_back({0, 0, "Start"});
    stopwatch.Restart();
}

void TimeTracker::CheckPoint(std::string msg)
{
    const int64_t total = stopwatch.ElapsedMilliseconds();
    // Check points at 40 and 100 ms store elapsed times of 40 and 60.
    traces.push_back({total, total - (traces.empty() ? 0 : traces.back().totalTime), std::move(msg)});
}

std::string TimeTracker::ExportDebugLog() const
{
    std::string text = fmt::format("TimeTracker_{}\n", name);
    // Trace 0 is the start and is left out. Twelve check points give one line of ten and one of
    // two.
    for (size_t i = 1; i < traces.size(); ++i)
        text += fmt::format(" {} {}", traces[i].elapsedTime, i + 1 == traces.size() || i % 10 == 0 ? '\n' : '|');
    text += "\n[Detailed]\n";
    for (size_t i = 1; i < traces.size(); ++i) text += fmt::format("[{}] {}: {}ms\n", i, traces[i].message, traces[i].elapsedTime);
    return text;
}

std::vector<std::vector<int64_t>> TimeTracker::ExportDrovaneLog() const
{
    std::vector<std::vector<int64_t>> groups(1);
    for (size_t i = 1; i < traces.size(); ++i)
    {
        // A group is opened only when another time needs it: 15 times make one group, 32 make 15,
        // 15 and 2, and none leave a single empty group.
        if (groups.back().size() == 15) groups.emplace_back();
        groups.back().push_back(traces[i].elapsedTime);
    }
    return groups;
}

SimplePool<ANRLoggingTimeTracker>& ANRLoggingTimeTracker::Pool()
{
    static SimplePool<ANRLoggingTimeTracker> pool;
    return pool;
}

[[clang::no_destroy]] static std::deque<std::string> latest;

const std::deque<std::string>& TimeTracks::Latest() { return latest; }

ANRLoggingTimeTracker::Scope ANRLoggingTimeTracker::Get(std::string name, std::vector<int> checkMilliseconds)
{
    // The pool's pointer would delete the tracker, so it is released into a Scope, whose deleter
    // gives it back. The clock has been running since the pool prepared it, before the name is
    // set.
    Scope tracker(Pool().Get().release());
    tracker->SetName(std::move(name));
    tracker->checkMilliseconds = std::move(checkMilliseconds);
    if (tracker->checkMilliseconds.empty()) tracker->checkMilliseconds = {FirstWarnMilliSeconds, SecondWarnMilliSeconds};
    return tracker;
}

void ANRLoggingTimeTracker::Dispose::operator()(ANRLoggingTimeTracker* tracker) const
{
    Pool().Abandon(std::unique_ptr<ANRLoggingTimeTracker>(tracker));
}

void ANRLoggingTimeTracker::OnAbandoned()
{
    // Guarded, so that a listener that throws does not keep the old traces and thresholds from
    // being cleared for the next user.
    Engine::Guard([&] { TrySendLog(); });
    Forget();
    checkMilliseconds.clear();
}

void ANRLoggingTimeTracker::TrySendLog()
{
    CheckEnd();
    // Highest first, so listeners hear only the largest threshold exceeded: with the defaults,
    // 3000 ms reports 2500 and 1500 ms reports 1250. Exactly 1250 ms reports nothing.
    std::ranges::sort(checkMilliseconds, std::greater());
    const auto exceeded = std::ranges::find_if(checkMilliseconds, [&](int threshold) { return TotalElapsedTime() > threshold; });
    if (exceeded != checkMilliseconds.end())
        for (const auto& listener : listeners) listener->OnWarn(Name(), *exceeded);
    latest.push_back(ExportDebugLog());
    if (latest.size() > 100) latest.pop_front();
    Debugger::Verbose(latest.back());
}

std::string ANRLoggingTimeTracker::ExportDebugLog() const
{
    // The start and the end alone make two traces; the detailed log needs at least one check point
    // between them.
    return Count() > 2 ? TimeTracker::ExportDebugLog() : fmt::format("TimeTracker_{} : Total {}ms", Name(), TotalElapsedTime());
}

AutoTimeTracker::~AutoTimeTracker()
{
    // Done here and not in the base's destructor, where virtual calls would no longer reach this
    // class's overrides.
    CheckEnd();
    if (ProfileHooks::IsEnableCheat()) ColoredDebug::Log(ExportDebugLog(), DebugColor::Cyan);
    else Debugger::Verbose(ExportDebugLog());
}

DebugTimeTracker::DebugTimeTracker(std::string name) : DebugTimeTracker(std::move(name), ProfileHooks::IsEnableCheat()) {}

DebugTimeTracker::~DebugTimeTracker()
{
    if (!isDebugMode) return;
    CheckEnd();
    ColoredDebug::Log(ExportDebugLog(), DebugColor::Cyan);
}

TimeTracker& TimeTrackerHolder::StartTimeCheck(const std::string& key, std::string name)
{
    auto& tracker = trackers[key];
    // A tracker already under this key is destroyed, and references to it die with it.
    tracker = std::make_unique<TimeTracker>(name.empty() ? key : std::move(name));
    return *tracker;
}

TimeTracker* TimeTrackerHolder::GetTimeTracker(const std::string& key) const
{
    // The holder keeps ownership: the pointer is good until the key is started again, ended or
    // cleared.
    const auto found = trackers.find(key);
    return found == trackers.end() ? nullptr : found->second.get();
}

TimeTracker* TimeTrackerHolder::CheckTime(const std::string& key, std::string endTaskName)
{
    TimeTracker* tracker = GetTimeTracker(key);
    if (tracker) tracker->CheckPoint(std::move(endTaskName));
    return tracker;
}

TimeTracker* TimeTrackerHolder::Stop(const std::string& key)
{
    TimeTracker* tracker = GetTimeTracker(key);
    if (tracker) tracker->Stop();
    return tracker;
}

TimeTracker* TimeTrackerHolder::Restart(const std::string& key)
{
    TimeTracker* tracker = GetTimeTracker(key);
    if (tracker) tracker->Restart();
    return tracker;
}

std::unique_ptr<TimeTracker> TimeTrackerHolder::EndTimeTracking(const std::string& key)
{
    // Stop also proves that the key exists, so the extracted node is not empty. It adds no check
    // point: time after the last one shows only in the total. The caller owns the result.
    if (!Stop(key)) return nullptr;
    auto tracker = std::move(trackers.extract(key).mapped());
    Debugger::Verbose(tracker->ExportDebugLog());
    return tracker;
}

}
