/*
 * Turns pool events into counts per item and writes them out as a profile and a summary for the
 * warm-up. PoolRecorder keeps a record of each change, PoolSimpleRecorder only a running count
 * with its extremes. Both write through PoolRecordManager, which numbers the files of a day.
 * ApplyLatestWarmUpInfo reads the newest summary of the day back into PoolSetting.
 */
#include "ui_framework/pools/PoolRecorder.h"

#include "engine/core/Format.h"
#include "engine/device/FileBrowser.h"
#include "engine/store/Folders.h"

namespace Q7NModule::VQPool
{

using namespace Engine;
using Q7NPlatform::Diagnostics::Debugger;

// ---- every change

void PoolRecorder::OnInstantiate(std::string_view itemName, InstantiateReason)
{
    std::vector<Record>& records = recordsDictionary[std::string(itemName)];
    // Copied, not referenced, since push_back may move the records. From 1 active and 0 inactive,
    // a new copy gives 1 and 1, and the OnGetItem after it 2 and 0.
    const Record last = records.empty() ? Record{} : records.back();
    records.push_back({last.activeCount, last.inactiveCount + 1});
}

void PoolRecorder::OnGetItem(std::string_view itemName)
{
    std::vector<Record>* records = recordsDictionary.Find(std::string(itemName));
    Debugger::Assert(records, fmt::format("item이 없습니다. {}", itemName));
    if (!records) return;
    Debugger::Assert(!records->empty(), fmt::format("OnInstantiate이 되지 않았습니다! {}", itemName));
    if (records->empty()) return;
    const Record last = records->back();
    Debugger::Assert(last.inactiveCount > 0, fmt::format("IsPrepared 상태의 아이템이 없습니다! {}", itemName));
    records->push_back({last.activeCount + 1, last.inactiveCount - 1});
}

void PoolRecorder::OnAbandon(std::string_view itemName)
{
    std::vector<Record>& records = recordsDictionary[std::string(itemName)];
    if (records.empty()) records.push_back({0, -1});
    else records.push_back({records.back().activeCount - 1, records.back().inactiveCount + 1});
}

void PoolRecorder::OnClearPool()
{
    // The zeros are added as a new record, so a peak from before the clear still reaches
    // WriteProfile.
    for (auto& [itemName, records] : recordsDictionary)
        if (!records.empty()) records.push_back({0, 0});
}

void PoolRecorder::WriteProfile()
{
    std::vector<std::pair<std::string_view, const Record*>> rows;
    for (const auto& [itemName, records] : recordsDictionary)
        for (const Record& record : records) rows.emplace_back(itemName, &record);
    // The rows come grouped by item and are put in order of time; being stable, the sort keeps
    // records of equal date in the order in which they were made.
    std::ranges::stable_sort(rows, {}, [](const auto& row) { return row.second->date; });

    std::string text = "date,itemName,activeCount,inactiveCount\n";
    OrderedMap<std::string, int> totals;
    for (const auto& [itemName, record] : rows)
    {
        text += fmt::format("{},{},{},{}\n", record->date.ToString("hh:mm:ss"), itemName, record->activeCount, record->inactiveCount);
        // Taking or abandoning only moves a copy between the two counts. Totals of 1, 2, 2, then 0
        // after a clear, leave 2 for the summary: the most copies that existed at once.
        const int total = record->activeCount + record->inactiveCount;
        const std::string name(itemName);
        totals[name] = totals.Contains(name) ? std::max(totals[name], total) : total;
    }
    PoolRecordManager::WriteRecord("pool_deep_profile", text);
    std::vector<PoolSetting::WarmUpInfo> summary;
    for (const auto& [itemName, most] : totals) summary.push_back({itemName, most});
    PoolRecordManager::WriteSummary(summary);
}

// ---- only the most

void PoolSimpleRecorder::Change(std::string_view itemName, int by)
{
    // From a count of 0, the steps +1, +1, -1 end with Count 1, Max 2 and Min 0.
    Record& record = recordsDictionary[std::string(itemName)];
    record.Count += by;
    record.Max = std::max(record.Max, record.Count);
    record.Min = std::min(record.Min, record.Count);
}

void PoolSimpleRecorder::WriteProfile()
{
    std::string text = "itemName,minTotal,maxTotal\n";
    std::vector<PoolSetting::WarmUpInfo> summary;
    for (const auto& [itemName, record] : recordsDictionary)
    {
        text += fmt::format("{},{},{}\n", itemName, record.Min, record.Max);
        if (record.Max > 0) summary.push_back({itemName, record.Max});
    }
    PoolRecordManager::WriteRecord("pool_simple_profile", text);
    PoolRecordManager::WriteSummary(summary);
}

// ---- the files

std::string PoolRecordManager::GetPath(const std::string& prefix, int index)
{
    const std::string name = fmt::format("{}_{}", prefix, DateTime::Now().ToString("yyyyMMdd"));
    // Index 0 gives prefix_yyyyMMdd.csv, index 2 prefix_yyyyMMdd_2.csv.
    return (Folders::Works() / (index < 1 ? name + ".csv" : fmt::format("{}_{}.csv", name, index))).string();
}

void PoolRecordManager::WriteRecord(const std::string& prefix, std::string_view content)
{
    // Takes the first free index, so earlier files of the day are not overwritten.
    int index = 0;
    while (std::filesystem::exists(GetPath(prefix, index))) ++index;
    WriteFile(GetPath(prefix, index), content);
}

void PoolRecordManager::WriteSummary(const std::vector<PoolSetting::WarmUpInfo>& warmUpInfos)
{
    WriteRecord(SummaryPrefix, WriteJson(ToJson(warmUpInfos), 2));
}

std::vector<PoolSetting::WarmUpInfo> PoolRecordManager::ReadLatestSummary()
{
    // Counts up to the first missing index, so the numbers must have no gap: with indexes 0, 1 and
    // 2 present, count is 3 and index 2 is read.
    int count = 0;
    while (std::filesystem::exists(GetPath(SummaryPrefix, count))) ++count;
    std::vector<PoolSetting::WarmUpInfo> infos;
    Debugger::Assert(count > 0, "생성된 프로파일이 하나도 없습니다. 레코더를 먼저 실행해주세요.");
    if (count > 0) FromJson(infos, ParseJson(ReadFile(GetPath(SummaryPrefix, count - 1))));
    return infos;
}

void PoolRecordManager::ApplyLatestWarmUpInfo()
{
    std::vector<PoolSetting::WarmUpInfo> latest = ReadLatestSummary();
    // With no summary from today, the settings stay as they are.
    if (!latest.empty()) PoolSetting::Instance()->warmUpInfos = std::move(latest);
}

void PoolRecordManager::OpenRecordSavedFolder() { FileBrowser::OpenInFileBrowser(Folders::Works()); }

}
