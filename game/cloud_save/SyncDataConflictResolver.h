#pragma once

#include "game/data/SyncDataContainer.h"
#include "platform/cloud_save/IDataConflictResolver.h"

namespace DataSync
{

using Q7NPlatform::Lustrane::ResolveDataConflictResult;

enum class SelectOption { None, Server, Client };

/// The two records of a conflict and the player's choice, shared with the popups.
class ConflictDataSelector final : public Object
{
public:
    ConflictDataSelector(Ref<SyncDataContainer> serverData, Ref<SyncDataContainer> clientData)
        : ServerData(std::move(serverData)), ClientData(std::move(clientData))
    {}

    const Ref<SyncDataContainer> ServerData, ClientData;

    DataSync::SelectOption SelectOption() const { return option; }
    void Select(DataSync::SelectOption value) { option = value; }
    void Unselect() { option = DataSync::SelectOption::None; }
    ResolveDataConflictResult ConflictResult() const;

private:
    DataSync::SelectOption option = DataSync::SelectOption::None;
};

/// Asks the player, in the lobby. Where it makes no difference to his level, coins and boosters, the device's data wins unasked.
class SyncDataConflictResolver final : public Q7NPlatform::Lustrane::IDataConflictResolver
{
    using DataObjects = Q7NPlatform::Lustrane::DataObjects;

public:
    bool IsReadyToResolve() const override;
    bool IsPlayerBusy() const override;
    Task<ResolveDataConflictResult> Execute(std::string clientLastUpdatedAt, DataObjects clientData, std::string serverLastUpdatedAt,
                                            DataObjects serverData) override;

    static int BoostersIn(const SyncDataContainer& save);
};

}
