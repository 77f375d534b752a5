/*
 * Declares the converter through which the sync gets the game's record and gives one back.
 */
#pragma once

#include "game/data/SyncDataContainer.h"
#include "platform/cloud_save/DataConverterBase.h"

namespace DataSync
{

/// The game's one converter.
class SyncDataConverter final : public Q7NPlatform::Lustrane::DataConverterBase
{
    using DataObjectBase = Q7NPlatform::Lustrane::DataObjectBase;

public:
    std::string Key() const override;
    bool IsReadyToSync() const override;
    Ref<DataObjectBase> LoadFromClient(int) override { return CurrentData(); }
    // Nothing is cleared this early, because SaveToClient still has to gather the old record, and
    // does its own wiping after that.
    void ClearDataBeforeSaveToClient(const Q7NPlatform::Lustrane::DataObjects&) override {}
    void SaveToClient(const DataObjectBase& data) override;
    Ref<DataObjectBase> LoadFromJsonStr(std::string_view jsonStr) override;

    static Ref<SyncDataContainer> CurrentData();
};

}
