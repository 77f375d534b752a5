#pragma once

#include "engine/core/DateTime.h"

namespace Engine
{

/// Seconds since the program's start. They run on in the background and while the device sleeps, and nobody can set them.
/// Any thread may ask.
class Monotonic
{
public:
    static double Seconds();

    /// Seconds in which the machine was awake, from any beginning, untouched by what a test does to time: for pacing the window and
    /// the sound, and for the watch over the main thread.
    static double MachineSeconds();
};

/// The device's date and time, which its owner can set; DateTime::UtcNow, Now and Today read it. Any thread may ask.
class Calendar
{
public:
    static DateTime UtcNow();

    /// Sets the device's clock, which runs on from there. Monotonic does not notice.
    static void Set(DateTime moment) { SetShift(Shift() + (moment.ToUniversalTime() - UtcNow())); }
    static void SetShift(TimeSpan aheadOfTrueTime);
    static TimeSpan Shift();
    /// The time of the world outside, whatever the device's clock was set to: what the sandbox's servers answer.
    static DateTime TrueUtcNow();

    /// How far local time is ahead of universal time; nothing means the machine's zone.
    static void SetZone(std::optional<TimeSpan> offset);
    static TimeSpan ZoneAt(DateTime utc);

    /// Time goes by without a frame, as it does in the background: the calendar and Monotonic both move on.
    static void Pass(TimeSpan span);

    /// For tests: true time is this moment, the zone is universal time, and both clocks move only with Program::Step and Pass.
    static void FollowFrames(DateTime utc);
    /// Back to the machine's time and zone.
    static void FollowMachine();

private:
    friend class Program;
    static void OnStep(float seconds);
};

}
