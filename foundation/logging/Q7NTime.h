#pragma once

namespace Q7NPlatform::Diagnostics
{

/// The stopwatch by which operations are timed. It runs from its first use and stands still while the app is in the background.
class Q7NTime
{
public:
    static float UnscaledTime(); // seconds; any thread may ask
    static void UpdateStopwatch(bool isPaused);
    static void ListenForPauses(); // once, after the first scene is there

    /// Where the seconds come from. A failure puts the stopwatch back to zero until the app is resumed.
    static double SteadySeconds();
    static inline double (*Source)() = SteadySeconds;
};

}
