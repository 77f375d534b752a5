#include <gtest/gtest.h>

#include "engine/core/Program.h"
#include "engine/net/Http.h"
#include "tests/Ground.h"
#include "tests/screens/ScreensTest.h"

#if __has_feature(address_sanitizer)
#include <sanitizer/lsan_interface.h>

/// Whoever uses a null pointer is told where: cmake/Compiler.cmake. Freed memory is used again after 16 MB instead of 256, and each piece
/// remembers 2 calls instead of 30, the fewest with which leaks are found: so a test needs half the time. To read more of them, run the one
/// that failed with ASAN_OPTIONS=malloc_context_size=30.
extern "C" const char* __asan_default_options()
{
    return "handle_sigill=1:quarantine_size_mb=16:malloc_context_size=2:allocator_release_to_os_interval_ms=-1";
}
#endif

int main(int argc, char** argv)
{
    Ground::Install({argv, argv + argc});
    testing::InitGoogleTest(&argc, argv);
    Engine::Http::WaitsForAnswers = true;
    Engine::AtStart::Run(Engine::StartStage::Earliest);
    RegisterScreenTests();
    const int result = RUN_ALL_TESTS();
    Engine::Program::Finish();
#if __has_feature(address_sanitizer)
    __lsan_do_leak_check(); // now: a graphics driver that unloads at the exit seems to leak
#endif
    return result;
}
