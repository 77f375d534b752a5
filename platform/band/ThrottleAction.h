#pragma once

#include "engine/core/Calendar.h"
#include "engine/core/Clock.h"
#include "engine/core/Event.h"

namespace Q7NPlatform::Band
{

/// News that come in bursts: listeners hear the latest once, a moment after the first of a burst. Each further call cuts what is left
/// of that moment by a fifth. As with every event, a screen that fails does not cost the others their news.
template <class... T> class ThrottleAction : public Engine::Object, public Engine::Event<T...>
{
public:
    explicit ThrottleAction(double delay) : delay(delay) {}

    void ThrottleInvoke(T... values)
    {
        latest = {std::move(values)...};
        if (std::exchange(isWaiting, true)) left *= 0.8;
        else Wait().Start();
    }

    /// What is on its way comes nevertheless.
    void InvokeImmediately(T... values)
    {
        latest = {std::move(values)...};
        TellLatest();
    }

private:
    Engine::Task<> Wait()
    {
        left = delay;
        for (double before = Engine::Monotonic::Seconds(); left > 0;)
        {
            co_await Engine::Frame.Next();
            const double now = Engine::Monotonic::Seconds();
            left -= now - std::exchange(before, now);
        }
        TellLatest();
        isWaiting = false;
    }

    void TellLatest()
    {
        std::apply([this](const T&... values) { (*this)(values...); }, latest);
    }

    double delay, left = 0;
    std::tuple<T...> latest;
    bool isWaiting = false;
};

}
