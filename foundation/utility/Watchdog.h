#pragma once

#include "engine/device/HangDetector.h"

namespace Orlath
{

/// Notices when the main thread hangs, and can tell after the next start where.
class Watchdog
{
public:
    static constexpr float DefaultTimeout = 9; // seconds

    /// The first one counts. It starts by itself after the first scene.
    static void Start(std::unique_ptr<Engine::HangDetector> detector);

    static float Timeout();
    static void SetTimeout(float value);
    static bool TryGetStacktrace(std::string& stacktrace);

private:
    static void KeepTimeout(float value);
    static int64_t Milliseconds(float seconds) { return int64_t(seconds * 1000); }
    static inline std::unique_ptr<Engine::HangDetector> watchdog;
    static inline float timeout = 0;
};

}
