/*
 * Sends a used object back to the pool of its exact runtime class, whether Dispose is called or
 * the last owner lets go, and isDisposed keeps one hand-out from being returned twice.
 */
#include "match3/model/Pool.h"

using namespace Engine;

namespace Gildrake
{

std::unordered_map<const std::type_info*, std::unique_ptr<IPool>>& PoolHelper::Pools()
{
    static auto& pools = *new std::unordered_map<const std::type_info*, std::unique_ptr<IPool>>; // outlives everything that is pooled
    return pools;
}

bool PoolHelper::Abandon(Ptr<Object> used)
{
    if (!used.Get()) return false;
    const Object& object = *used.Get();
    static std::pair<const std::type_info*, IPool*> last; // dozens of one class come back, one after the other
    if (last.first != &typeid(object))
    {
        const auto pool = Pools().find(&typeid(object));
        if (pool == Pools().end()) return false;
        last = {pool->first, pool->second.get()};
    }
    last.second->Abandon(*used.Get());
    return true;
}

void Poolable::Dispose()
{
    if (!std::exchange(isDisposed, true)) PoolHelper::Abandon(this);
}

// A destroying delete runs before the destructor, so an object that goes to its pool stays whole.
void Poolable::operator delete(Poolable* object, std::destroying_delete_t)
{
    if (!std::exchange(object->isDisposed, true) && PoolHelper::Abandon(object)) return;
    // Taken while the object lives, as the destructor call ends it.
    void* const memory = dynamic_cast<void*>(object);
    object->~Poolable();
    ::operator delete(memory);
}

}
