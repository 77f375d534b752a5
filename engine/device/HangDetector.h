#pragma once

#include <cstdint>
#include <filesystem>
#include <memory>
#include <string>

namespace Engine
{

/// The device's watch over the main thread.
class HangDetector
{
public:
    virtual ~HangDetector() = default;
    virtual void Start(int64_t timeout) = 0; // milliseconds; once, on the main thread
    virtual void SetTimeout(int64_t timeout) = 0;

    /// The calls in which the main thread hung last, in this run or the one before. Empty when it did not.
    virtual std::string Stacktrace() = 0;

    /// From a main thread that waits without playing frames, as behind a minimised window, and does not hang.
    static void StillHere();

    /// One that works on any desktop. It keeps what it finds in the file, for the next run.
    static std::unique_ptr<HangDetector> Local(std::filesystem::path file);
};

}
