/*
 * Keeps idle copies of nodes for reuse, in pools found by name, and idle plain objects by their
 * type. Each pool owns an original below an inactive node; GetObject hands out the oldest idle
 * copy or makes a new one, and ReturnObject finds the way back through the name that Make wrote on
 * the copy. The isPooled mark and the queue change together, so a copy is either idle in its pool
 * or in use. Init creates the parent of the originals and has to come before pools are registered.
 */
#include "ui_framework/spare/ObjectPoolManager.h"

#include "engine/core/Words.h"

namespace Q7NModule::ObjectPooling
{

using namespace Engine;
using Q7NPlatform::Diagnostics::Debugger;

REGISTER(PoolObject)
REGISTER(ObjectPoolManager)

void ObjectPoolManager::Init()
{
    const Ref<Node> origins = Node::Create("Original Objects", GetNode());
    // Inactive, so that the originals below it stay out of play.
    origins->SetActive(false);
    originsParentTr = origins;
    const Ptr<ObjectPoolingPresets> presets = ObjectPoolingPresets::Instance();
    if (!presets) return;
    for (const ObjectPoolingPresets::PresetPoolPrefab& preset : presets->presets)
    {
        const Ref<Template> prefab = Template::Named(preset.prefab);
        AddPool(IsBlank(preset.name) ? preset.prefab : preset.name, Ptr<Template>(prefab)->Make(origins), preset.initialCount);
    }
}

bool ObjectPoolManager::RegisterPool(const std::string& poolName, const Node& prefab, int initialCount)
{
    if (Contains(poolName))
    {
        Debugger::Info("Already registered pool.");
        return false;
    }
    // The pool copies from its own original, so later changes to the caller's node do not reach
    // it.
    AddPool(poolName, prefab.Copy(originsParentTr), initialCount);
    return true;
}

void ObjectPoolManager::AddPool(const std::string& poolName, Ref<Node> prefab, int initialCount)
{
    const auto [place, isNew] = pools.try_emplace(poolName, Pool{prefab, Node::Create(poolName + " Object Pool", GetNode()).Get(), {}});
    // RegisterPool has checked the name before, so this stops two presets with the same one.
    if (!isNew) throw std::invalid_argument(fmt::format("there are two pools {}", poolName));
    while (initialCount-- > 0) AddToPool(place->second, Make(poolName, place->second));
}

PoolObject& ObjectPoolManager::Make(const std::string& poolName, Pool& pool)
{
    PoolObject& made = pool.prefab->Copy(pool.poolTr)->GetOrAdd<PoolObject>();
    made.poolName = poolName;
    return made;
}

Ptr<Node> ObjectPoolManager::GetObject(const std::string& poolName, Ptr<Node> parent)
{
    const auto found = pools.find(poolName);
    if (found == pools.end())
    {
        Debugger::Info("Unregistered pool. " + poolName);
        return nullptr;
    }
    Pool& pool = found->second;
    PoolObject* taken = nullptr;
    // The step also runs after a hit, so the copy that was taken leaves the queue. From a
    // destroyed one, A and B, it takes A and leaves B.
    for (; !taken && !pool.pooledObjs.empty(); pool.pooledObjs.pop_front()) taken = pool.pooledObjs.front().IfAlive();
    if (!taken) taken = &Make(poolName, pool);
    taken->isPooled = false;
    Node& object = taken->GetNode();
    object.SetParent(parent ? parent : Ptr<Node>(Scenes::Active().Root()), false);
    object.SetActive(true);
    return object;
}

void ObjectPoolManager::AddToPool(Pool& pool, PoolObject& poolObj)
{
    // A second entry in the queue would hand the same node to two users.
    if (poolObj.isPooled)
    {
        Debugger::Error("Cannot add already pooled object!");
        return;
    }
    poolObj.GetNode().SetActive(false);
    poolObj.GetNode().SetParent(pool.poolTr, false);
    pool.pooledObjs.emplace_back(&poolObj);
    poolObj.isPooled = true;
}

void ObjectPoolManager::ReturnObject(Ptr<Node> go)
{
    if (!go) return;
    PoolObject* const object = go->Get<PoolObject>();
    // Looked up by name on each return: a copy whose pool was cleared in the meantime is destroyed
    // below, unless a new pool bears that name.
    const auto pool = object ? pools.find(object->poolName) : pools.end();
    if (pool != pools.end())
    {
        go->EndUse();
        AddToPool(pool->second, *object);
        return;
    }
    Debugger::Error(go->Name() + (object ? " has not pool" : " Object is not pooling object"));
    go->DestroyNow();
}

void ObjectPoolManager::PreparePool(const std::string& poolName, int prepareCount)
{
    if (!Contains(poolName)) return Debugger::Info("Unregistered pool. " + poolName);
    while (prepareCount-- > 0) ReturnObject(GetObject(poolName, GetNode()));
}

void ObjectPoolManager::ClearPooledObjects(const std::string& poolName)
{
    const auto found = pools.find(poolName);
    if (found == pools.end()) return;
    // The queue is emptied before anything is destroyed, so none of these copies can be handed out
    // again.
    for (const Weak<PoolObject>& object : std::exchange(found->second.pooledObjs, {}))
        if (object) object->GetNode().Destroy();
}

void ObjectPoolManager::ClearAllPooledObjects()
{
    for (const auto& [poolName, pool] : pools) ClearPooledObjects(poolName);
}

void ObjectPoolManager::ClearPool(const std::string& poolName)
{
    ClearPooledObjects(poolName);
    const auto found = pools.find(poolName);
    if (found == pools.end()) return;
    found->second.prefab->Destroy();
    if (found->second.poolTr) found->second.poolTr->Destroy();
    pools.erase(found);
}

// ClearPool erases the entry that holds the name, so it is given a copy of it.
void ObjectPoolManager::ClearAllPools()
{
    while (!pools.empty()) ClearPool(std::string(pools.begin()->first));
}

// ---- plain objects

Ref<Object> SimplePool::GetObject(const Description& type)
{
    // The first request for a type leaves an empty queue behind, and the object is made anew.
    auto& idle = described[&type];
    if (idle.empty()) return type.make ? type.make() : throw std::invalid_argument(fmt::format("{} cannot be made", type.name));
    const Ref<Object> oldest = idle.front();
    idle.pop_front();
    return oldest;
}

void SimplePool::ReturnObject(Ref<Object> object)
{
    // An object without a description is not kept.
    if (const Description* type = Description::Of(*object)) described[type].push_back(std::move(object));
}

}
