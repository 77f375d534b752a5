#pragma once

#include "engine/core/Guard.h"
#include "engine/core/Object.h"

#include <functional>

namespace Engine
{

/// Something that others listen to. A subscription ends with its owner; a listener that fails does not cost the
/// others their call; listeners may come and go while the event is raised, and who comes then is called next time.
template <class... Arguments> class Event
{
    using Place = std::source_location;

public:
    Event() = default;
    Event(const Event&) {} // a copy has no listeners yet
    Event& operator=(const Event&) { return *this; }

    void Add(Object& owner, std::function<void(Arguments...)> listener, Place where = Place::current())
    {
        listeners.push_back({Weak<Object>(&owner), std::move(listener), where});
    }

    template <class Owner, class Base> void Add(Owner& owner, void (Base::*operation)(Arguments...), Place where = Place::current())
    {
        Add(owner, [to = &owner, operation](Arguments... arguments) { (to->*operation)(arguments...); }, where);
    }

    /// For listeners that live as long as the program.
    void Add(std::function<void(Arguments...)> listener, Place where = Place::current())
    {
        static Object everybody;
        Add(everybody, std::move(listener), where);
    }

    void Remove(const Object& owner)
    {
        for (Listener& listener : listeners)
            if (listener.owner.IfAlive() == &owner) listener.owner = nullptr;
        Sweep();
    }
    void Clear()
    {
        for (Listener& listener : listeners) listener.owner = nullptr;
        Sweep();
    }

    void operator()(Arguments... arguments)
    {
        ++raising;
        for (size_t i = 0, count = listeners.size(); i < count; ++i)
            if (listeners[i].owner) Guard([&, call = listeners[i].call] { call(arguments...); }, listeners[i].where);
        --raising;
        Sweep();
    }

    bool HasListeners() const
    {
        return std::ranges::any_of(listeners, [](const Listener& listener) { return bool(listener.owner); });
    }

private:
    struct Listener
    {
        Weak<Object> owner;
        std::function<void(Arguments...)> call;
        Place where; // its failures are reported with the place at which it was added
    };

    void Sweep()
    {
        if (raising == 0) std::erase_if(listeners, [](const Listener& listener) { return !listener.owner; });
    }

    std::vector<Listener> listeners;
    int raising = 0;
};

}
