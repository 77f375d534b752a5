/*
 * Keeps uptime and calendar in one Times, shared by all threads under its mutex. Time is moved by
 * changing offsets, and a switch between machine and frames works them out anew. The owner's shift
 * is held apart from true time and added only in UtcNow.
 */
#include "engine/core/Calendar.h"

#include <ctime>

namespace Engine
{

namespace
{

TimeSpan ReadSystemClock(clockid_t clock)
{
    timespec now{};
    clock_gettime(clock, &now);
    return TimeSpan(now.tv_sec * TimeSpan::TicksPerSecond + now.tv_nsec / 100);
}

TimeSpan MachineUptime()
{
    // CLOCK_BOOTTIME counts through the device's sleep, which CLOCK_MONOTONIC does not on Linux.
    static const TimeSpan start = ReadSystemClock(CLOCK_BOOTTIME);
    return ReadSystemClock(CLOCK_BOOTTIME) - start;
}

/// Each time is what the machine says, or nothing while frames are followed, plus its offset.
struct Times
{
    std::mutex mutex;
    bool followsFrames = false;
    TimeSpan uptimeOffset, dateOffset, shift;
    std::optional<TimeSpan> zone;

    TimeSpan Uptime() const { return followsFrames ? uptimeOffset : MachineUptime() + uptimeOffset; }
    TimeSpan SinceEpoch() const { return followsFrames ? dateOffset : ReadSystemClock(CLOCK_REALTIME) + dateOffset; }
    void Pass(TimeSpan span)
    {
        uptimeOffset = uptimeOffset + span;
        dateOffset = dateOffset + span;
    }
};

[[clang::no_destroy]] constinit Times deviceTimes;
// Makes the first call at start-up, which fixes the zero point; otherwise uptime would count from
// the first question.
[[maybe_unused]] const TimeSpan uptimeAtStart = MachineUptime();

}

double Monotonic::Seconds()
{
    const std::lock_guard lock(deviceTimes.mutex);
    return deviceTimes.Uptime().TotalSeconds();
}

double Monotonic::MachineSeconds() { return ReadSystemClock(CLOCK_MONOTONIC).TotalSeconds(); }

// Each of the two takes the mutex for itself. It is not recursive, so neither may be called while
// it is held.
DateTime Calendar::UtcNow() { return TrueUtcNow() + Shift(); }

DateTime Calendar::TrueUtcNow()
{
    const std::lock_guard lock(deviceTimes.mutex);
    return DateTime::UnixEpoch() + deviceTimes.SinceEpoch();
}

void Calendar::SetShift(TimeSpan aheadOfTrueTime)
{
    const std::lock_guard lock(deviceTimes.mutex);
    deviceTimes.shift = aheadOfTrueTime;
}

TimeSpan Calendar::Shift()
{
    const std::lock_guard lock(deviceTimes.mutex);
    return deviceTimes.shift;
}

void Calendar::SetZone(std::optional<TimeSpan> offset)
{
    const std::lock_guard lock(deviceTimes.mutex);
    deviceTimes.zone = offset;
}

TimeSpan Calendar::ZoneAt(DateTime utc)
{
    const std::lock_guard lock(deviceTimes.mutex);
    if (deviceTimes.zone) return *deviceTimes.zone;
    const time_t seconds = (utc.Ticks() - DateTime::UnixEpochTicks) / TimeSpan::TicksPerSecond;
    tm local{};
    localtime_r(&seconds, &local);
    return TimeSpan(local.tm_gmtoff * TimeSpan::TicksPerSecond);
}

void Calendar::Pass(TimeSpan span)
{
    if (span < TimeSpan()) throw std::invalid_argument("time does not pass backwards; set the calendar instead");
    const std::lock_guard lock(deviceTimes.mutex);
    deviceTimes.Pass(span);
}

void Calendar::FollowFrames(DateTime utc)
{
    const std::lock_guard lock(deviceTimes.mutex);
    // Uptime() depends on followsFrames, so it is read before the flag changes; Monotonic then
    // stands still at the value it had reached.
    deviceTimes.uptimeOffset = deviceTimes.Uptime();
    deviceTimes.dateOffset = utc - DateTime::UnixEpoch();
    deviceTimes.shift = {};
    deviceTimes.zone = TimeSpan();
    deviceTimes.followsFrames = true;
}

void Calendar::FollowMachine()
{
    const std::lock_guard lock(deviceTimes.mutex);
    // Keeps Monotonic from jumping: with 50 s reached by frames and 20 s on the machine, the
    // offset becomes 30 s and it goes on from 50.
    deviceTimes.uptimeOffset = deviceTimes.Uptime() - MachineUptime();
    deviceTimes.dateOffset = deviceTimes.shift = {};
    deviceTimes.zone.reset();
    deviceTimes.followsFrames = false;
}

void Calendar::OnStep(float seconds)
{
    const std::lock_guard lock(deviceTimes.mutex);
    // Rounds to whole ticks of 100 ns, so a step of 1/60 s passes 166,667 of them.
    if (deviceTimes.followsFrames) deviceTimes.Pass(TimeSpan(std::llround(double(seconds) * TimeSpan::TicksPerSecond)));
}

}
