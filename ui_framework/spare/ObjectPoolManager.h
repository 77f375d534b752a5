#pragma once

#include "engine/core/Describe.h"
#include "engine/scene/Template.h"
#include "foundation/utility/SingletonScriptableBase.h"
#include "ui_framework/SingletonComponent.h"

#include <deque>
#include <map>
#include <typeindex>

namespace Q7NModule::ObjectPooling
{

/// Pools that are there from the start, from assets/ObjectPoolingPresets.json if there is one.
class ObjectPoolingPresets final : public Utility::SingletonScriptableBase<ObjectPoolingPresets>
{
    DESCRIBE(ObjectPoolingPresets, void, presets)

public:
    struct PresetPoolPrefab
    {
        DESCRIBE_RECORD(PresetPoolPrefab, name, prefab, initialCount)
        std::string name; // the template's own when it is empty
        std::string prefab; // a template
        int initialCount = 0;
    };
    std::string GetPathUnderResourcesFolder() const override { return "ObjectPoolingPresets"; }

    std::vector<PresetPoolPrefab> presets;
};

/// On every copy.
class PoolObject : public Engine::Component
{
    DESCRIBE(PoolObject, Component)

public:
    std::string poolName;
    bool isPooled = false; // idle
};

/// Pools under names of one's own, each with copies of a node that is given to it. Copies keep their local place when they move.
class ObjectPoolManager final : public SingletonComponent<ObjectPoolManager>
{
    DESCRIBE(ObjectPoolManager, Component)

public:
    bool Contains(const std::string& poolName) const { return pools.contains(poolName); }
    /// False when the name is taken. The node itself stays with the caller.
    bool RegisterPool(const std::string& poolName, const Engine::Node& prefab, int initialCount = 0);
    void PreparePool(const std::string& poolName, int prepareCount);

    Engine::Ptr<Engine::Node> GetObject(const std::string& poolName, Engine::Ptr<Engine::Node> parent);
    template <class T> Engine::Ptr<T> GetObject(const std::string& poolName, Engine::Ptr<Engine::Node> parent)
    {
        const Engine::Ptr<Engine::Node> object = GetObject(poolName, parent);
        return object ? object->template Get<T>() : nullptr;
    }
    /// What belongs to no pool is destroyed.
    void ReturnObject(Engine::Ptr<Engine::Node> go);

    void ClearPooledObjects(const std::string& poolName); // what is idle
    void ClearAllPooledObjects();
    void ClearPool(const std::string& poolName); // the pool too; copies in use stay
    void ClearAllPools();

protected:
    void Init() override;

private:
    struct Pool
    {
        Engine::Ref<Engine::Node> prefab;
        Engine::Weak<Engine::Node> poolTr; // idle copies are kept below it
        std::deque<Engine::Weak<PoolObject>> pooledObjs; // the oldest first
    };

    void AddPool(const std::string& poolName, Engine::Ref<Engine::Node> prefab, int initialCount);
    PoolObject& Make(const std::string& poolName, Pool& pool);
    void AddToPool(Pool& pool, PoolObject& poolObj);

    std::map<std::string, Pool> pools;
    Engine::Weak<Engine::Node> originsParentTr;
};

/// Idle plain objects of any type.
class SimplePool
{
public:
    static SimplePool& Instance()
    {
        static SimplePool instance;
        return instance;
    }

    template <class T> std::unique_ptr<T> GetObject()
    {
        auto& idle = Idle<T>();
        if (idle.empty()) return std::make_unique<T>();
        std::unique_ptr<T> oldest = std::move(idle.front());
        idle.pop_front();
        return oldest;
    }
    template <class T> void ReturnObject(std::unique_ptr<T> object) { Idle<T>().push_back(std::move(object)); }

    // The same where a registered class is known only while the program runs.
    Engine::Ref<Engine::Object> GetObject(const Engine::Description& type);
    void ReturnObject(Engine::Ref<Engine::Object> object);

    void Clear()
    {
        pools.clear();
        described.clear();
    }

private:
    template <class T> std::deque<std::unique_ptr<T>>& Idle()
    {
        std::shared_ptr<void>& pool = pools[typeid(T)];
        if (!pool) pool = std::make_shared<std::deque<std::unique_ptr<T>>>();
        return *static_cast<std::deque<std::unique_ptr<T>>*>(pool.get());
    }
    std::map<std::type_index, std::shared_ptr<void>> pools;
    std::map<const Engine::Description*, std::deque<Engine::Ref<Engine::Object>>> described;
};

}
