#pragma once

#include "engine/core/OrderedList.h"
#include "game/cloud_save/SyncDataContainer.h"

namespace DataSync
{

/// A feature's share of the cloud save. It enters itself in its own .cpp, with the keys that are to travel:
///
///     static const DataSyncTarget syncsTheWheel(DataSyncTarget::DailySpin,
///                                               [](SyncDataContainer& container) { container.AddSyncData(SaveKey, DataType::String); },
///                                               [] { record = Record::Load(); });
///
/// One that keeps in memory what it has read of them gives the third argument, or it would write the old values back. That runs in the
/// frame in which the cloud's data has replaced the device's, when all of it is there.
class DataSyncTarget
{
public:
    /// In the order of the record.
    enum Place {
        RichUser,
        PlayerProgress,
        Episodes,
        Hearts,
        DailyReward,
        DailySpin,
        ChallengeLevels,
        DailyEvent,
        PiggyBank,
        SeasonPass,
        SeasonPassCalendar,
        ZurIvore,
        WinStreak,
        Tutorials,
        PopupHistory,
        Team,
        Race,
        EndlessTreasure,
        MiniGame,
        MiniGame2,
        Survey,
        HeroRush,
        UltimateSundae,
        EntityGuides,
        MarshmallowCup,
        Boosters,
        Community,
        RewardAdFailures,
        GiftRewards,
        TeamCandyJar,
        VizudAzere,
        VizudAzereCalendar,
        Match3DEvent,
        Match3DEventCalendar,
        Bundles,
        DailyDiceQuest
    };

    DataSyncTarget(Place place, std::function<void(SyncDataContainer&)> saveToSyncData, std::function<void()> readAgain = {},
                   std::source_location where = std::source_location::current())
        : SaveToSyncData(std::move(saveToSyncData)), ReadAgain(std::move(readAgain)), Where(where),
          entry(list, place, [this] { return this; }, where)
    {}

    static std::vector<const DataSyncTarget*> GetDataSyncTargets() { return list.Answers(); }
    /// Whenever all that is stored was replaced or wiped.
    static void ReadAllAgain()
    {
        for (const DataSyncTarget* target : GetDataSyncTargets())
            if (target->ReadAgain) Engine::Guard(target->ReadAgain, target->Where);
    }

    const std::function<void(SyncDataContainer&)> SaveToSyncData;
    const std::function<void()> ReadAgain;
    const std::source_location Where;

private:
    using List = Engine::OrderedList<const DataSyncTarget*(), Place>;

    static inline List list;
    List::Entry entry;
};

}

using DataSync::DataSyncTarget, DataSync::DataType, DataSync::SyncDataContainer;
