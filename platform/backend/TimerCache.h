#pragma once

#include "engine/core/Calendar.h"
#include "engine/core/Event.h"

namespace Q7NPlatform::Talvor::Q7KXCommon
{

/// A value of a server that is kept for a while. Who asks for it waits until a load that is due or running has ended, and gets what there
/// is then. T is a Ref or an optional: a load that fails gives an empty one, which leaves the old value, and the next who asks loads again.
/// A fallback may have another value in place of the empty one. How old a value is goes by a clock that the player cannot set.
template <class T> class TimerCache : public Engine::Object
{
public:
    using Loader = std::function<Engine::Task<T>()>;
    using Fallback = std::function<T()>;

    TimerCache(Engine::TimeSpan expireTime, Loader loader, Fallback fallback = {})
        : expireTime(expireTime.TotalSeconds()), loader(std::move(loader)), fallback(std::move(fallback))
    {}

    Engine::Event<const T&> OnUpdateCache; // with each new value

    const T& CachedData() const { return cachedData; }
    bool IsNeedUpdate() const { return !cachedData || Engine::Monotonic::Seconds() - updatedTime > expireTime; } // it is old
    bool IsReservedUpdate() const { return reserved != served; } // somebody wants it anew, however fresh it is
    bool IsWillUpdate() const { return IsNeedUpdate() || IsReservedUpdate(); }
    bool IsReady() const { return load.IsDone(); } // no load is running
    bool HasFailed() const { return IsReady() && hasFailed; } // the last one brought nothing

    /// The next who asks has it loaded, however fresh it is.
    void ReserveUpdate() { ++reserved; }

    Engine::Task<T> GetDataAsync()
    {
        if (IsWillUpdate() || !load.IsDone()) co_await Update();
        co_return cachedData;
    }

    /// Loads it now. There is one load at a time: whoever comes meanwhile waits for that.
    Engine::Task<> Update()
    {
        if (load.IsDone()) load = Load();
        return load;
    }

    /// Takes a value that came with another answer, unless a load is running, which brings a newer one.
    void ForceUpdate(const T& data)
    {
        if (!load.IsDone()) return;
        served = reserved;
        Store(data);
    }

private:
    Engine::Task<> Load()
    {
        const int asked = reserved; // what is reserved meanwhile takes another load
        hasFailed = true; // also when it throws
        T data = co_await loader();
        if (!data && fallback) data = fallback();
        hasFailed = !data;
        if (data) served = asked;
        Store(data);
    }

    void Store(const T& data)
    {
        if (!data) return;
        cachedData = data;
        updatedTime = Engine::Monotonic::Seconds();
        OnUpdateCache(data);
    }

    double expireTime, updatedTime = 0;
    Loader loader;
    Fallback fallback;
    T cachedData{};
    Engine::Task<> load = Engine::Task<>::Done();
    int reserved = 0, served = 0; // how many updates were asked for, and up to which they have come
    bool hasFailed = false;
};

}
