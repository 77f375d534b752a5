#pragma once

#include "ui_framework/pools/PoolManager.h"

namespace Q7NModule::VQPool
{

/// Copies of templates, by the template's name in any case, that are used again instead of being made and destroyed:
///     Ptr<Node> spark = Pool::GetItem("Spark", board);
///     …
///     Pool::Abandon(spark);
/// The template carries a Recycler. An item that cannot be had is null, and the log says why.
class Pool
{
public:
    using WarmUpInfos = std::vector<PoolSetting::WarmUpInfo>;
    using Progress = PoolManager::Progress;

    // in the module configuration
    static constexpr const char *RecordModeToDeviceKey = "VQPoolRecordModeToDevice", *RecordSimpleModeKey = "VQPoolRecordSimpleMode";

    enum class ClearFlag { None, DontClear };
    static inline ClearFlag clearFlag = ClearFlag::None; // DontClear: only forced clears count

    static Engine::Ptr<Engine::Node> GetItem(std::string_view itemName, Engine::Ptr<Engine::Node> parent = nullptr)
    {
        return Manager().GetItem(itemName, parent);
    }
    template <class T> static Engine::Ptr<T> GetItem(std::string_view itemName, Engine::Ptr<Engine::Node> parent = nullptr)
    {
        return As<T>(GetItem(itemName, parent));
    }
    /// The item that is named after the class.
    template <class T> static Engine::Ptr<T> GetItem(Engine::Ptr<Engine::Node> parent = nullptr)
    {
        static const std::string name = Engine::ShortName(typeid(T));
        return GetItem<T>(name, parent);
    }
    static Engine::Task<Engine::Ref<Engine::Node>> GetItemAsync(std::string itemName, Engine::Ptr<Engine::Node> parent = nullptr)
    {
        return Manager().GetItemAsync(std::move(itemName), parent);
    }
    template <class T> static Engine::Task<Engine::Ref<T>> GetItemAsync(std::string itemName, Engine::Ptr<Engine::Node> parent = nullptr)
    {
        const Engine::Ref<Engine::Node> item = co_await GetItemAsync(std::move(itemName), parent);
        co_return Engine::Ref<T>(As<T>(item));
    }

    /// The copy may be taken again from the next frame on; until then it stays where it is, out of play.
    static void Abandon(Engine::Ptr<Engine::Node> item);
    static void AbandonImmediate(Engine::Ptr<Engine::Node> item);
    static bool IsOccupied(const Engine::Node& item);

    static bool Contains(std::string_view itemName) { return Manager().Contains(itemName); }
    static bool RegisterPool(std::string_view itemName) { return Manager().CheckPrefab(itemName); }
    static bool RegisterPool(const std::string& itemName, Engine::Ptr<Engine::Node> mold) { return Manager().RegisterPool(itemName, mold); }
    static bool UnregisterPool(std::string_view itemName) { return Manager().UnregisterPool(itemName); }
    static int GetPreparedItemCount(std::string_view itemName) { return Manager().GetPreparedItemCount(itemName); }

    /// What is not idle, of one item or of all.
    static std::vector<Engine::Node*> GetUsingItems(std::string_view itemName = {}) { return Manager().GetUsingItems(itemName); }
    template <class T> static std::vector<Engine::Node*> GetUsingItems(std::string_view itemName = {})
    {
        std::vector<Engine::Node*> items = GetUsingItems(itemName);
        std::erase_if(items, [](const Engine::Node* item) { return !item->Get<T>(); });
        return items;
    }

    // Copies made ahead of use. The tasks make no more in a frame than it has time for, then wait delayFrame frames.
    static void WarmUpItem(std::string_view itemName, int count) { Manager().WarmUpItem(itemName, count); }
    static Engine::Task<> WarmUpItemAsync(std::string itemName, int count, int targetFrameRate = -1, int delayFrame = 1)
    {
        return Manager().WarmUpItemAsync(std::move(itemName), count, targetFrameRate, delayFrame);
    }
    static Engine::Task<> WarmUpByRecordAsync(WarmUpInfos infos, Progress progress = {}, int targetFrameRate = -1, int delayFrame = 1)
    {
        return Manager().WarmUpByRecordAsync(std::move(infos), std::move(progress), targetFrameRate, delayFrame);
    }
    static const WarmUpInfos& GetWarmUpInfosFromSetting() { return Manager().Setting().warmUpInfos; }

    /// Destroys what is idle; withoutWarmUpInfo keeps as many as are made ahead of use. Clear also drops the pools that are left empty.
    static void Clear(bool force = false, bool withoutWarmUpInfo = false);
    static void ClearPool(bool force = false, bool withoutWarmUpInfo = false);

    static Engine::Ptr<IPoolRecorder> GetRecorder() { return Manager().Recorder(); }
    static void Subscribe(Engine::Object& listener) { Manager().Subject().SubscribeSubjects(listener); } // an IPoolEvent
    static void Unsubscribe(Engine::Object& listener) { Manager().Subject().UnsubscribeSubjects(listener); }

private:
    template <class T> static Engine::Ptr<T> As(Engine::Ptr<Engine::Node> item)
    {
        T* const component = item ? item->template Get<T>() : nullptr;
        if (item && !component) ReportOtherKind(*item, typeid(T));
        return component;
    }
    static void ReportOtherKind(const Engine::Node& item, const std::type_info& wanted); // the copy is in use, and nobody has it

    static PoolManager& Manager() { return PoolManager::Instance(); }
};

}
