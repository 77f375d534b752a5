#pragma once

#include "match3/model/CachedCast.h"
#include "match3/model/Declarations.h"

#include <typeinfo>

namespace Gildrake
{

/// An object that is used again and again, as interactions are, of which every move makes dozens.
class IPoolable
{
public:
    virtual void OnPrepared() = 0; // each time it is handed out, and when it is made
    virtual void OnAbandoned() = 0; // each time it is given back

protected:
    ~IPoolable() = default;
};

class IPool
{
public:
    virtual ~IPool() = default;
    virtual void Abandon(Object& used) = 0;
};

/// The idle objects of one class. An object is given back once at most for each time it was handed out.
template <class T> requires std::derived_from<T, IPoolable> && std::derived_from<T, Object> class PoolOf : public IPool
{
public:
    explicit PoolOf(int capacity = 0) { Reserve(capacity); }

    Ref<T> Get()
    {
        if (reserved.empty()) return Create();
        Ref<T> object = std::move(reserved.back());
        reserved.pop_back();
        object->OnPrepared();
        return object;
    }

    /// Nothing for an object of another class.
    void Abandon(Object& used) override
    {
        T* own = CachedCast<T>(&used);
        if (!own) return;
        Ref<T> kept(own);
        own->OnAbandoned();
        reserved.push_back(std::move(kept));
    }

    int Count() const { return int(reserved.size()); }
    void Reserve(int capacity) { WarmUp(capacity - Count()); }
    void WarmUp(int count)
    {
        for (; count > 0; --count) reserved.push_back(Create());
    }
    void Clear() { auto dropped = std::exchange(reserved, {}); }

protected:
    virtual Ref<T> Create()
    {
        Ref<T> object = New<T>();
        object->OnPrepared();
        return object;
    }

private:
    std::vector<Ref<T>> reserved;
};

/// One pool for each class, made when it is first asked for.
class PoolHelper
{
public:
    template <class T> static PoolOf<T>& GetPool()
    {
        std::unique_ptr<IPool>& pool = Pools()[&typeid(T)];
        if (!pool) pool = std::make_unique<PoolOf<T>>();
        return static_cast<PoolOf<T>&>(*pool);
    }
    template <class T> static Ref<T> Get() { return GetPool<T>().Get(); }
    template <class T> static void Reserve(int capacity) { GetPool<T>().Reserve(capacity); }
    template <class T> static void WarmUp(int count) { GetPool<T>().WarmUp(count); }

    /// Gives an object back to the pool of its own class. False when there is none.
    static bool Abandon(Ptr<Object> used);

private:
    static std::unordered_map<const std::type_info*, std::unique_ptr<IPool>>& Pools();
};

/// An object that goes back to its pool by itself when its last owner lets go of it.
class Poolable : public Object, public IPoolable
{
public:
    void OnPrepared() override { isDisposed = false; }
    void OnAbandoned() override { isDisposed = true; }
    void Dispose();

    /// Only an object that was abandoned is deleted; another one goes to its pool.
    static void operator delete(Poolable* object, std::destroying_delete_t);

protected:
    Poolable() = default;

private:
    bool isDisposed = false;
};

}
