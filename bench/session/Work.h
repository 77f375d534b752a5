#pragma once

#include <ctime>

/// What this thread has worked: other programs on the machine do not count.
inline double WorkedSeconds()
{
    timespec time{};
    clock_gettime(CLOCK_THREAD_CPUTIME_ID, &time);
    return double(time.tv_sec) + double(time.tv_nsec) / 1e9;
}
