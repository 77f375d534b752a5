#include "engine/core/Log.h"

#include "engine/core/Guard.h"

#include <cstdio>
#include <cxxabi.h>
#include <dlfcn.h>
#include <execinfo.h>

namespace Engine
{

namespace
{

constexpr std::array severities{LogLevel::Log, LogLevel::Warning, LogLevel::Error};
constinit std::array<std::atomic<bool>, severities.size()> wantsCallStack{false, false, true};

std::string Demangled(const char* name)
{
    int status = 0;
    char* text = abi::__cxa_demangle(name, nullptr, nullptr, &status);
    const std::string result = text ? text : name;
    std::free(text);
    return result;
}

}

void Log::Say(LogLevel level, std::string_view text)
{
    if (!Enabled) return;
    if (Sink) Sink(level, text);
    if (!Heard.HasListeners()) return;
    const auto severity = std::ranges::find(severities, level) - severities.begin();
    const bool isTraced = size_t(severity) < severities.size() && wantsCallStack[size_t(severity)];
    Heard(level, text, isTraced ? CallStack(1) : "");
}

void Log::SetCallStack(LogLevel level, bool isWanted)
{
    for (size_t i = 0; i < severities.size(); ++i) if (severities[i] == level) wantsCallStack[i] = isWanted;
}

void Log::ToStandardError(LogLevel level, std::string_view text)
{
    fmt::print(stderr, "{}{}\n", level == LogLevel::Error ? "Error: " : level == LogLevel::Warning ? "Warning: " : "", text);
}

std::string CallStack(int skipped)
{
    std::array<void*, 64> frames;
    const auto end = frames.begin() + backtrace(frames.data(), int(frames.size()));
    const auto caller = std::find(frames.begin(), end, __builtin_return_address(0));
    return CallStack(std::span<void* const>(caller + std::min<std::ptrdiff_t>(skipped, end - caller), end));
}

std::string CallStack(std::span<void* const> frames)
{
    std::string text;
    for (void* frame : frames)
    {
        Dl_info place{};
        if (dladdr(frame, &place) && place.dli_sname) text += Demangled(place.dli_sname);
        else text += fmt::format("{}+{:#x}", std::filesystem::path(place.dli_fname ? place.dli_fname : "?").filename().string(),
                                 uintptr_t(frame) - uintptr_t(place.dli_fbase));
        text += '\n';
    }
    return text;
}

std::string Describe(const std::exception_ptr& failure)
{
    try { std::rethrow_exception(failure); }
    catch (const std::exception& known) { return fmt::format("{}: {}", FullName(typeid(known)), known.what()); }
    catch (const Cancelled&) { return "cancelled"; }
    catch (...) { return "an unknown failure"; }
}

std::string Describe(const std::exception_ptr& failure, const std::source_location& where)
{
    return fmt::format("{} in {} ({}:{})", Describe(failure), PlainName(where), SourceFile(where), where.line());
}

std::string FullName(const std::type_info& type) { return Demangled(type.name()); }

std::string ShortName(const std::type_info& type)
{
    const std::string name = FullName(type);
    return name.substr(name.rfind(':') + 1);             // from the start when there is none
}

std::string_view SourceFile(const std::source_location& where)
{
    constexpr std::string_view here = __FILE__, root = here.substr(0, here.size() - std::string_view("engine/core/Log.cpp").size());
    const std::string_view file = where.file_name();
    return file.starts_with(root) ? file.substr(root.size()) : file;
}

std::string_view PlainName(const std::source_location& where)
{
    // "Task<T> Board::Fill(int)::(lambda)::operator()(int) const [T = int]" is Fill
    std::string_view name = where.function_name();
    if (name.ends_with(']')) name = name.substr(0, name.rfind(" ["));
    while (true)
    {
        const size_t close = name.rfind(')');
        if (close == name.npos) break;
        size_t open = close;
        for (int depth = 1; depth > 0 && open > 0;)
        {
            --open;
            depth += name[open] == ')' ? 1 : name[open] == '(' ? -1 : 0;
        }
        name = name.substr(0, open);
        if (!name.ends_with("::operator()") && !name.ends_with("::")) break;
        name = name.substr(0, name.rfind("::"));
    }
    const size_t start = name.find_last_of(": *&");
    return start == name.npos ? name : name.substr(start + 1);
}

void Reports::Log(const std::exception_ptr& failure, const std::source_location& where) noexcept
{
    Engine::Log::Warning(Describe(failure, where));
}

}
