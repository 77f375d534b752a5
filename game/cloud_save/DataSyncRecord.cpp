// How DataSyncMediator fills a record, and writes one into the device.

#include "game/analytics/LogHelper.h"
#include "game/cloud_save/DataSyncMediator.h"
#include "game/cloud_save/DeviceKeys.h"
#include "game/data/DataSyncTarget.h"
#include "game/data/Define.h"
#include "game/data/Items.h"
#include "game/data/Purchases.h"
#include "game/levels/PlayerInfo.h"
#include "game/Prelude.h"
#include "platform/store/Wallet.h"

#include <regex>

using Q7NPlatform::Store::Wallet;

static void CollectFrom(const DataSyncTarget& target, SyncDataContainer& container)
{
    const std::string name = std::filesystem::path(target.Where.file_name()).stem();
    try
    {
        if (target.SaveToSyncData) target.SaveToSyncData(container);
        if (Define::IsTesting()) Q7NLogger::Log("[{}] Complete Data Sync!", name);
    }
    catch (const std::exception& failure)
    {
        LogHelper::SendAssertLog("DataSyncMediator.SaveToSyncData",
                                 fmt::format("[{}] Exception on Save Data!! {}: {}", ShortName(typeid(failure)), name, failure.what()));
    }
}

void DataSyncMediator::SaveToSyncData(SyncDataContainer& dataContainer)
{
    Q7NLogger::Log("Called DataSyncMediator:SaveToSyncData(DataSync.SyncDataContainer)");
    dataContainer.syncTime = PlayerPrefsHelper::Now().ToString(SyncDataContainer::TimeFormat);
    dataContainer.levelIndex = Custom::PlayerInfo::HighestClearedLevelIndex();
    if (!Wallet::IsValid()) return;
    dataContainer.coinCount = Wallet::GetItemCount(ItemId::Coin);
    dataContainer.walletData = Wallet::ToJson();
    if (dataContainer.levelIndex < 1 && Purchases::All().empty()) return; // who has paid has something to lose

    for (const DataSyncTarget* target : DataSyncTarget::GetDataSyncTargets()) CollectFrom(*target, dataContainer);
    for (const SavedKey* saved : SavedKey::All()) // after those who declare theirs only now
        if (saved->Where == InCloud) dataContainer.AddSyncData(saved->Key, saved->Type);
    LogHelper::SendVerboseLog("DataSyncMediator.SaveToSyncData end");
}

/// Old records went through a form that made a blank of the '+' before a time zone.
static std::string RepairDateTimes(std::string text)
{
    static const std::regex InvalidDateTimeRegex1(R"(\d{4}-\d{2}-\d{2}T\d{2}:\d{2}:\d{2}.\d{3}\s\d{2}:\d{2})"),
        InvalidDateTimeRegex2(R"(\d{4}-\d{2}-\d{2}T\d{2}:\d{2}:\d{2}\s\d{2}:\d{2})");
    for (const std::regex* pattern : {&InvalidDateTimeRegex1, &InvalidDateTimeRegex2})
    {
        const std::string found = text;
        for (std::sregex_iterator match(found.begin(), found.end(), *pattern), end; match != end; ++match)
        {
            std::string replacement = match->str();
            std::ranges::replace(replacement, ' ', '+');
            LogHelper::SendCustomLog("repair_datetime", {match->str(), replacement});
            text.replace(size_t(match->position()), replacement.size(), replacement);
        }
    }
    return text;
}

/// False when the value is not of the entry's type, or too large for it.
static bool WriteEntry(const DataSync::SyncTargetData& entry)
{
    const auto& [type, key, value] = entry;
    if (type == DataType::Int && value.is_int64() && std::in_range<int>(value.get_int64())) ValueAt<int>{key} = int(value.get_int64());
    else if (type == DataType::Float && value.is_double() && std::isfinite(float(value.get_double())))
        ValueAt<float>{key} = float(value.get_double());
    else if (type == DataType::String && value.is_string()) ValueAt<std::string>{key} = RepairDateTimes(std::string(value.get_string()));
    else return false;
    return true;
}

static void ApplyEntry(const DataSync::SyncTargetData& entry)
{
    const auto& [type, key, value] = entry;
    if (DataSync::IsDeviceKey(key)) return Q7NLogger::LogError("[DataSync] Refused Key: {}", key);
    if (Define::IsTesting()) Q7NLogger::Log("[DataSync] Sync Data: ({0}) {1} : {2}", NameOf(type), key, WriteJson(value));
    if (WriteEntry(entry)) return;
    const std::string_view kind = value.is_null() ? "" : to_string(value.kind());
    Q7NLogger::LogError("[DataSync] Invalid Type: {0} -> {1} ({2})", NameOf(type), kind, WriteJson(value));
}

/// What a guest has earned in an event must not pay into the account that he signs in to, though that has not met the event yet.
static void ForgetWhatIsNotIn(const std::vector<DataSync::SyncTargetData>& entries)
{
    if (entries.empty()) return; // the record of a player who has neither won a level nor paid
    for (const SavedKey* saved : SavedKey::All())
        if (saved->Where == InCloud && std::ranges::find(entries, saved->Key, &DataSync::SyncTargetData::key) == entries.end())
            saved->Forget();
}

void DataSyncMediator::LoadFromSyncData(const SyncDataContainer& dataContainer)
{
    Q7NLogger::Log("Called DataSyncMediator:LoadFromSyncData(DataSync.SyncDataContainer)");
    if (const std::string wallet = dataContainer.walletData.value_or(""); !wallet.empty())
    {
        if (!Wallet::IsValid()) throw std::runtime_error("there is no wallet to take the cloud's");
        BeforeWalletIsReplaced.Run();
        Wallet::LoadFromJson(wallet, false);
        Purchases::All = {}; // they were paid into the other wallet
    }
    ForgetWhatIsNotIn(dataContainer.GetPlayerPrefsData());
    for (const DataSync::SyncTargetData& entry : dataContainer.GetPlayerPrefsData()) ApplyEntry(entry);

    PlayerPrefsHelper::ClearCache();
    for (const DataSyncTarget* target : DataSyncTarget::GetDataSyncTargets())
        if (target->ReadAgain) Guard(target->ReadAgain, target->Where);
}
