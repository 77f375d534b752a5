#include "engine/core/Throws.h"

#include "engine/core/Guard.h"

#include <dlfcn.h>
#include <execinfo.h>
#include <mutex>
#include <typeinfo>

namespace Engine
{

namespace
{

struct Throw
{
    const void* failure = nullptr;
    std::array<void*, 24> calls{};
    int count = 0;
};

// Many are caught at once; the few that are reported are told soon after.
constinit std::mutex mutex;
constinit std::array<Throw, 32> latest;
size_t next = 0;

void Remember(const void* failure)
{
    Throw seen{failure};
    seen.count = backtrace(seen.calls.data(), int(seen.calls.size()));
    std::lock_guard lock(mutex);
    latest[next++ % latest.size()] = seen;
}

}

std::vector<void*> CallsThatThrew(const std::exception& failure)
{
    const void* object = dynamic_cast<const void*>(&failure);
    std::lock_guard lock(mutex);
    for (size_t i = 0; i < latest.size(); ++i)
    {
        const Throw& seen = latest[(next + latest.size() - 1 - i) % latest.size()];
        if (seen.failure == object) return {seen.calls.begin(), seen.calls.begin() + seen.count};
    }
    return {};
}

}

#if __has_feature(address_sanitizer)
extern "C" void __asan_handle_no_return();
#endif

/// Stands before the language's own, so that a failure that is reported far from its place can be traced back to it.
extern "C" [[noreturn]] void __cxa_throw(void* failure, std::type_info* type, void (*destroy)(void*))
{
    using Function = void (*)(void*, std::type_info*, void (*)(void*));
    static const auto original = Function(dlsym(RTLD_NEXT, "__cxa_throw"));
    if (*type != typeid(Engine::Cancelled)) Engine::Remember(failure);
#if __has_feature(address_sanitizer)
    __asan_handle_no_return();
#endif
    original(failure, type, destroy);
    __builtin_unreachable();
}
