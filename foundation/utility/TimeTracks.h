#pragma once

#include <deque>
#include <string>

namespace Q7NModule::Utility
{

/// For whoever wants to read what the ANRLoggingTimeTrackers have measured: the last hundred, the oldest first.
struct TimeTracks
{
    static const std::deque<std::string>& Latest();
};

}
