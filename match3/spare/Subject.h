#pragma once

#include "engine/core/Object.h"

namespace Gildrake
{

/// The observers of one event interface, told in the order in which they were added. An observer may come or go
/// at any time, also while an event is on its way: it costs nobody else theirs.
template <class T> class Subject
{
public:
    /// The same observer may be added more than once, and is then told as often.
    void Add(T* observer) { observers.emplace_back(observer); }

    /// Takes off the first place of this observer, if it has one.
    void Remove(const T* observer)
    {
        auto place = std::ranges::find_if(observers, [&](const auto& other) { return other.IfAlive() == observer; });
        if (place != observers.end()) observers.erase(place);
    }

    /// Calls the event on everybody who observes now and is still there when it reaches him.
    template <class... Parameters, class... Arguments> void Send(void (T::*event)(Parameters...), Arguments&&... arguments)
    {
        for (const Engine::Weak<T>& observer : std::vector(observers))
            if (observer && Observes(observer.IfAlive())) Engine::Guard([&] { (observer.IfAlive()->*event)(arguments...); });
    }

    size_t Count() const { return observers.size(); }

private:
    bool Observes(const T* observer) const
    {
        return std::ranges::any_of(observers, [&](const auto& other) { return other.IfAlive() == observer; });
    }

    std::vector<Engine::Weak<T>> observers;
};

}
