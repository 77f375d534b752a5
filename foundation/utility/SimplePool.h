#pragma once

#include "engine/core/Guard.h"
#include "engine/core/Object.h"

#include <mutex>

namespace Q7NModule::Utility
{

class IPoolable
{
public:
    virtual ~IPoolable() = default;
    virtual void OnPrepared() = 0; // about to be used
    virtual void OnAbandoned() = 0; // given back
};

/// For whoever gives back an object without knowing its class.
class IPool
{
public:
    virtual ~IPool() = default;
    virtual void Abandon(std::unique_ptr<IPoolable> used) = 0; // one that is not the pool's kind is let go
};

/// Idle objects of one kind (IPoolable), used again instead of made anew. Any thread may take one and give it back. What fails is logged.
template <class T> class SimplePool : public IPool
{
public:
    explicit SimplePool(int capacity = 0) { Reserve(capacity); }

    /// Makes new ones until so many are idle. The first that cannot be made ends it: nothing is kept that Get could not hand out.
    void Reserve(int capacity)
    {
        Engine::Guard([&]
        {
            while (IdleCount() < capacity) Keep(Create());
        });
    }
    /// Makes so many more.
    void WarmUp(int count)
    {
        Engine::Guard([&]
        {
            while (count-- > 0) Keep(Create());
        });
    }

    std::unique_ptr<T> Get()
    {
        return Engine::Guard([&]
        {
            std::unique_ptr<T> taken = Take();
            if (!taken) return Create();
            taken->OnPrepared();
            return taken;
        });
    }

    void Abandon(std::unique_ptr<T> used)
    {
        Engine::Guard([&]
        {
            if (!used) throw Engine::NullReference("nothing was given back");
            used->OnAbandoned();
            Keep(std::move(used));
        });
    }
    void Abandon(std::unique_ptr<IPoolable> used) override
    {
        T* const own = dynamic_cast<T*>(used.get());
        if (own && used.release()) Abandon(std::unique_ptr<T>(own));
    }

    void Clear()
    {
        while (Take())
        {}
    }

    int IdleCount() const
    {
        const std::lock_guard lock(mutex);
        return int(reserved.size());
    }

protected:
    /// For a pool whose objects need more. It calls Reserve in its own constructor, since this class's does not reach the override.
    virtual std::unique_ptr<T> Create()
    {
        auto made = std::make_unique<T>();
        made->OnPrepared();
        return made;
    }

private:
    void Keep(std::unique_ptr<T> idle)
    {
        const std::lock_guard lock(mutex);
        reserved.push_back(std::move(idle));
    }
    std::unique_ptr<T> Take()
    {
        const std::lock_guard lock(mutex);
        if (reserved.empty()) return nullptr;
        std::unique_ptr<T> taken = std::move(reserved.back());
        reserved.pop_back();
        return taken;
    }

    mutable std::mutex mutex;
    std::vector<std::unique_ptr<T>> reserved;
};

}
