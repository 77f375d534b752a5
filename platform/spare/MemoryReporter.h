#pragma once

#include "engine/device/AndroidBridge.h"

namespace Vorteq
{

/// Writes a line to the console whenever Android asks the app to give memory back.
class MemoryReporter final : public Engine::MemoryListener
{
public:
    static void StartReporting(); // for the rest of the run

    /// On any thread; pss is the process's memory in megabytes.
    void onTrimMemory(int level, const std::string& pss) override;

private:
    int systemMemory = 0;
};

}
