#pragma once

#include "engine/core/Describe.h"
#include "engine/scene/Template.h"
#include "foundation/utility/SingletonScriptableBase.h"
#include "foundation/utility/SubjectManager.h"
#include "ui_framework/pools/Recycler.h"
#include "ui_framework/SingletonComponent.h"

#include <map>
#include <unordered_map>

namespace Q7NModule::VQPool
{

enum class InstantiateReason { GetItem, WarmUp };

/// What happens in the pools. Item names come as the caller wrote them.
class IPoolEvent : public Vessimer::ISubjectEvent
{
public:
    virtual void OnInstantiate(std::string_view itemName, InstantiateReason reason) {}
    virtual void OnGetItem(std::string_view itemName) {}
    virtual void OnAbandon(std::string_view itemName) {}
    virtual void OnClearPool() {}
    virtual void OnBeforeClearPool() {}

protected:
    ~IPoolEvent() = default;
};

/// Counts how many copies the game uses, for the warm-up.
class IPoolRecorder : public Engine::Object, public IPoolEvent
{
public:
    virtual void WriteProfile() = 0;
};

/// Read from assets/VQPoolSetting.json.
class PoolSetting final : public Utility::SingletonScriptableBase<PoolSetting>
{
    DESCRIBE(PoolSetting, void, prefabs, prefabPath, warmUpInfos)

public:
    struct WarmUpInfo
    {
        DESCRIBE_RECORD(WarmUpInfo, itemName, count)
        std::string itemName;
        int count = 0; // made ahead of use, and kept when the pools are cleared
    };

    std::string GetPathUnderResourcesFolder() const override { return "VQPoolSetting"; }

    std::vector<std::string> prefabs; // templates that have a pool from the start
    std::string prefabPath; // the folder where templates are looked for first
    std::vector<WarmUpInfo> warmUpInfos;
};

/// Owns all pools. Features use Pool.
class PoolManager final : public SingletonComponent<PoolManager>
{
    DESCRIBE(PoolManager, Component)

public:
    using Progress = std::function<void(int completed, int total)>;

    struct PoolInfo final : Engine::Object
    {
        std::string itemName;
        Engine::Ref<Engine::Template> prefab; // or a copy of a node that was given
        Engine::Ref<Engine::Node> mold;
        std::vector<Engine::Weak<Recycler>> pooledObjects; // every copy, the oldest first

        const std::string& PrefabName() const { return mold ? mold->Name() : itemName; }
    };

    const PoolSetting& Setting();
    Vessimer::SubjectManager& Subject() { return subject; }
    Engine::Ptr<IPoolRecorder> Recorder() const { return recorder; }
    void ApplyRecordMode();

    bool Contains(std::string_view itemName) const { return GetPool(itemName) != nullptr; }
    bool CheckPrefab(std::string_view itemName); // makes the pool when it is not there yet
    Engine::Task<bool> CheckPrefabAsync(std::string itemName);
    bool RegisterPool(const std::string& poolName, Engine::Ptr<Engine::Node> mold);
    bool UnregisterPool(std::string_view poolName, bool withoutWarmUpInfo = false);
    PoolInfo* GetPool(std::string_view itemName) const;

    Engine::Ptr<Engine::Node> GetItem(std::string_view itemName, Engine::Ptr<Engine::Node> parent);
    Engine::Task<Engine::Ref<Engine::Node>> GetItemAsync(std::string itemName, Engine::Ptr<Engine::Node> parent);
    std::vector<Engine::Node*> GetUsingItems(std::string_view itemName) const;
    int GetPreparedItemCount(std::string_view itemName) const;
    void Abandon(Recycler& recycler);
    void AbandonImmediate(Recycler& recycler);

    void Clear(bool withoutWarmUpInfo);
    void ClearPool(bool withoutWarmUpInfo);

    void WarmUpItem(std::string_view itemName, int count);
    Engine::Task<> WarmUpItemAsync(std::string itemName, int count, int frameRate, int delayFrame);
    Engine::Task<> WarmUpByRecordAsync(std::vector<PoolSetting::WarmUpInfo> infos, Progress progress, int frameRate, int delayFrame);

protected:
    void Init() override;
    void OnLateUpdate() override;

private:
    struct Hash
    {
        using is_transparent = void;
        size_t operator()(std::string_view name) const;
    };
    struct Same
    {
        using is_transparent = void;
        bool operator()(std::string_view a, std::string_view b) const;
    };

    class Pace;
    static std::string_view TemplateName(std::string_view itemName);
    bool CheckPrefab(Engine::Ptr<Engine::Template> prefab, std::string_view itemName);
    Engine::Task<bool> LoadPrefab(std::string itemName);
    PoolInfo& AddPool(std::string itemName, Engine::Ref<Engine::Template> prefab, Engine::Ref<Engine::Node> mold);
    Recycler& Make(PoolInfo& pool, std::string_view itemName, Engine::Ptr<Engine::Node> parent);
    Engine::Ptr<Engine::Node> HandOut(PoolInfo& pool, std::string_view itemName, Engine::Ptr<Engine::Node> parent);
    template <class Visit> void ForEach(std::string_view itemName, Visit&& visit) const;
    void GiveBack(Recycler& recycler);
    void Prepare(Recycler& recycler);
    bool ClearPooledObjects(PoolInfo& pool, bool withoutWarmUpInfo);
    void WarmUpPoolInfo(PoolInfo& pool, std::string_view itemName);
    Engine::Task<> WarmUpItemAsyncIndividually(std::string itemName);

    Vessimer::SubjectManager subject;
    Engine::Ref<IPoolRecorder> recorder;
    std::vector<Engine::Ref<PoolInfo>> pools; // in the order in which they came
    std::unordered_map<std::string, PoolInfo*, Hash, Same> poolInfos; // by name, in any case
    Engine::Weak<Engine::Node> molds; // what nodes that were given are copied from
    std::vector<Engine::Weak<Recycler>> prepareQueue; // given back in this frame
    std::map<std::string, Engine::Task<bool>, std::less<>> loading;
};

}
