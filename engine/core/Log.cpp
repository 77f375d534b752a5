#include "engine/core/Log.h"

#include "engine/core/Guard.h"

#include <cstdio>

namespace Engine
{

void Log::ToStandardError(LogLevel level, std::string_view text)
{
    static const char* names[] = {"", "", "Warning: ", "Error: "};
    fmt::print(stderr, "{}{}\n", names[int(level)], text);
}

std::string Describe(const std::exception_ptr& failure)
{
    try { std::rethrow_exception(failure); }
    catch (const std::exception& known) { return known.what(); }
    catch (const Cancelled&) { return "cancelled"; }
    catch (...) { return "an unknown failure"; }
}

static const bool reportsAreLogged = []
{
    Reports::Failed = [](const std::exception_ptr& failure, const std::source_location& where)
    {
        Log::Warning(fmt::format("{}: {}", where.function_name(), Describe(failure)));
    };
    return true;
}();

}
