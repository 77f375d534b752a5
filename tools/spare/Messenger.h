#pragma once

#include "engine/core/Calls.h"
#include "engine/core/Guard.h"
#include "engine/core/Object.h"
#include "foundation/logging/Q7NLogger.h"

#include <functional>
#include <map>
#include <optional>

namespace Toolkit
{

/// What is called. Keep it, to take it away again.
template <class... T> class Callback final : public Engine::Object
{
public:
    explicit Callback(std::function<void(T...)> call) : call(std::move(call)) {}
    void operator()(T... arguments) const { call(arguments...); }

private:
    std::function<void(T...)> call;
};

enum class MessengerMode { DONT_REQUIRE_LISTENER, REQUIRE_LISTENER }; // whether a broadcast that nobody hears is reported

class MessengerInternal
{
public:
    static inline MessengerMode DEFAULT_MODE = MessengerMode::REQUIRE_LISTENER;

protected:
    struct Listeners : Engine::Object
    {};
    using Log = Q7NPlatform::Diagnostics::Q7NLogger;

    /// All that are told of events, whatever their arguments. An entry may be empty.
    [[clang::no_destroy]] static inline std::map<std::string, Engine::Ref<Listeners>, std::less<>> eventTable;
};

/// Events that go by a text, for those who don't know each other's classes; who does uses Engine::Event. One event has one kind of
/// listener: the first decides on the arguments. What does not fit is refused with a warning.
///     const auto hears = New<Callback<int>>([](int coins) { … });
///     Messenger<int>::AddListener("CoinsChanged", hears);
///     Messenger<int>::Broadcast("CoinsChanged", 300);
template <class... T> class Messenger : public MessengerInternal
{
public:
    using Handler = Engine::Ref<Callback<T...>>;

    static bool AddListener(const std::string& eventType, Handler handler)
    {
        Engine::Ref<Listeners>& entry = eventTable[eventType];
        if (!handler)
        {
            if (entry) Log::LogWarning("Attempting to add an absent listener for event type {}", eventType);
            return true;
        }
        if (!entry) entry = Engine::New<Fitting>();
        Fitting* const listeners = dynamic_cast<Fitting*>(entry.Get());
        if (!listeners)
        {
            Log::LogWarning(
                "Attempting to add listener with inconsistent signature for event type {0}. Current listeners have type {1} and "
                "listener being added has type {2}",
                eventType, NameOf(*entry), Engine::FullName(typeid(Fitting)));
            return false;
        }
        listeners->handlers.push_back(std::move(handler));
        return true;
    }

    /// One that was added twice stays once.
    static bool RemoveListener(const std::string& eventType, const Handler& handler)
    {
        const auto entry = eventTable.find(eventType);
        if (entry == eventTable.end())
        {
            Log::LogWarning("Attempting to remove listener for type {0} but Messenger doesn't know about this event type.", eventType);
            return false;
        }
        if (!entry->second)
        {
            Log::LogWarning("Attempting to remove listener with for event type {0} but current listener is null.", eventType);
            eventTable.erase(entry);
            return true;
        }
        Fitting* const listeners = dynamic_cast<Fitting*>(entry->second.Get());
        if (!listeners)
        {
            Log::LogWarning("Attempting to remove listener with inconsistent signature for event type {0}. Current listeners have type {1} "
                            "and listener being removed has type {2}",
                            eventType, NameOf(*entry->second), Engine::FullName(typeid(Fitting)));
            return false;
        }
        auto& handlers = listeners->handlers;
        const auto last = std::find_if(handlers.rbegin(), handlers.rend(), [&](const Handler& one) { return one.Get() == handler.Get(); });
        if (last != handlers.rend()) handlers.erase(std::next(last).base());
        if (handlers.empty()) eventTable.erase(entry);
        return true;
    }

    /// False when the event has other arguments, or when a listener fails: those after it are not called then.
    static bool Broadcast(std::string_view eventType, T... arguments, std::optional<MessengerMode> mode = {})
    {
        const auto entry = eventTable.find(eventType);
        if (entry == eventTable.end())
        {
            if (mode.value_or(DEFAULT_MODE) == MessengerMode::REQUIRE_LISTENER)
                Log::LogWarning("Broadcasting message {0} but no listener found.", eventType);
            return true;
        }
        const Fitting* const listeners = dynamic_cast<const Fitting*>(entry->second.Get());
        if (!listeners)
        {
            Log::LogWarning("Broadcasting message {0} but listeners have a different signature than the broadcaster.", eventType);
            return false;
        }
        return Engine::Guard([&]
        {
            for (const Handler& handler : std::vector(listeners->handlers)) (*handler)(arguments...);
            return true;
        });
    }

private:
    struct Fitting final : Listeners
    {
        std::vector<Handler> handlers;
    };
    static std::string NameOf(const Listeners& listeners) { return Engine::FullName(typeid(listeners)); }
};

}
