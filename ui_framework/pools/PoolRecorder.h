#pragma once

#include "engine/core/OrderedMap.h"
#include "ui_framework/pools/PoolManager.h"

namespace Q7NModule::VQPool
{

/// Every change of every item, with its time.
class PoolRecorder final : public IPoolRecorder
{
public:
    struct Record
    {
        int activeCount = 0, inactiveCount = 0;
        Engine::DateTime date = Engine::DateTime::Now();
    };
    const Engine::OrderedMap<std::string, std::vector<Record>>& Records() const { return recordsDictionary; }

    void WriteProfile() override;
    void OnInstantiate(std::string_view itemName, InstantiateReason reason) override;
    void OnGetItem(std::string_view itemName) override;
    void OnAbandon(std::string_view itemName) override;
    void OnClearPool() override;

private:
    Engine::OrderedMap<std::string, std::vector<Record>> recordsDictionary;
};

/// Only how many copies of each item are in use at most.
class PoolSimpleRecorder final : public IPoolRecorder
{
public:
    struct Record
    {
        int Count = 0, Min = 0, Max = 0;
    };
    const Engine::OrderedMap<std::string, Record>& Records() const { return recordsDictionary; }

    void WriteProfile() override;
    void OnGetItem(std::string_view itemName) override { Change(itemName, 1); }
    void OnAbandon(std::string_view itemName) override { Change(itemName, -1); }

private:
    void Change(std::string_view itemName, int by);
    Engine::OrderedMap<std::string, Record> recordsDictionary;
};

/// The files of the recorders, in the player's data folder: a new one for each profile, named after the day.
struct PoolRecordManager
{
    static constexpr const char* SummaryPrefix = "pool_warmup_info";

    static void WriteRecord(const std::string& prefix, std::string_view content);
    static void WriteSummary(const std::vector<PoolSetting::WarmUpInfo>& warmUpInfos);
    static std::string GetPath(const std::string& prefix, int index);
    /// Today's last one, in the form of the settings' warm-up list.
    static std::vector<PoolSetting::WarmUpInfo> ReadLatestSummary();
    /// It becomes the warm-up list until the program ends. To stay, it goes into the settings' asset.
    static void ApplyLatestWarmUpInfo();
    static void OpenRecordSavedFolder();
};

}
