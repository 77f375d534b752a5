#pragma once

#include "engine/core/OrderedList.h"
#include "game/data/SyncDataContainer.h"

namespace DataSync
{

/// For what a SavedValue cannot say: keys that are computed, and values that a feature keeps in memory. It enters itself in its own .cpp:
///
///     static const DataSyncTarget syncsTheWheel([](SyncDataContainer& container) { container.AddSyncData(SaveKey, DataType::String); },
///                                               [] { record = Record::Load(); });
///
/// One that keeps in memory what it has read gives the second argument, or it would write the old values back. That runs in the frame in
/// which the cloud's data has replaced the device's, when all of it is there.
class DataSyncTarget
{
public:
    explicit DataSyncTarget(std::function<void(SyncDataContainer&)> saveToSyncData, std::function<void()> readAgain = {},
                            std::source_location where = std::source_location::current())
        : SaveToSyncData(std::move(saveToSyncData)), ReadAgain(std::move(readAgain)), Where(where),
          entry(list, 0, [this] { return this; }, where)
    {}

    static std::vector<const DataSyncTarget*> GetDataSyncTargets() { return list.Answers(); }

    const std::function<void(SyncDataContainer&)> SaveToSyncData;
    const std::function<void()> ReadAgain;
    const std::source_location Where;

private:
    using List = OrderedList<const DataSyncTarget*()>;

    static inline List list;
    List::Entry entry;
};

}

using DataSync::DataSyncTarget, DataSync::DataType, DataSync::SyncDataContainer;
