#pragma once

#include "game/data/SavedValue.h"
#include "platform/cloud_save/DataConverterBase.h"

namespace DataSync
{

struct SyncTargetData
{
    DESCRIBE_RECORD(SyncTargetData, type, key, value)
    DataType type = DataType::Int;
    std::string key;
    Json value;
};

/// All of a player that the cloud keeps: his wallet and copies of values in his store, with a header to be shown.
class SyncDataContainer final : public Q7NPlatform::Lustrane::DataObjectBase
{
public:
    static constexpr std::string_view TimeFormat = "yyyy-MM-dd HH:mm:ss";

    std::string syncTime; // local
    int levelIndex = 0; // the highest that is cleared
    int coinCount = 0;
    std::optional<std::string> walletData;

    /// Throws JsonError when the text is no such record, or its wallet cannot be read.
    static Ref<SyncDataContainer> FromJsonStr(std::string_view jsonStr);
    std::string ToJsonStr() const override;

    /// Copies the stored value, in place of an earlier copy. False when the store has none: another device then keeps its own.
    bool AddSyncData(std::string_view key, DataType dataType);
    const std::vector<SyncTargetData>& GetPlayerPrefsData() const { return playerPrefsData; }
    std::string TextOf(std::string_view key) const; // empty when it has none
    int NumberOf(std::string_view key) const; // or 0
    std::map<std::string, int> Items() const; // in the wallet

private:
    std::vector<SyncTargetData> playerPrefsData;
};

}
