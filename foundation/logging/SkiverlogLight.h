#pragma once

#include <string>
#include <vector>

namespace Q7NPlatform::Diagnostics
{

/// Sends critical logs to the log server. The first of its kind goes out at once; those of the next five seconds are counted,
/// and the next one after that carries their number.
struct SkiverlogLight
{
    static void SendCriticalLog(const std::vector<std::string>& values);

    /// An https address that ends in "/". Nothing is sent while there is none.
    static inline std::string ServerAddress;
};

}
