/*
 * Reports what players gain, spend and buy, and follows the offers made to them. Logs of gains and
 * uses first settle the place by VerifiedWhere, then go to Marrowby and to the testers' log;
 * purchases put "iap_" before the place instead. A few levels and shop items also count as
 * campaign events. Each offer zone has one logger in ChanceInfoLoggers, from its creation through
 * its classifications until it is ended or removed. Initialize hands over the unit prices on which
 * GetDollarValue rests.
 */
#include "engine/core/Words.h"
#include "game/analytics/LogHelper.h"
#include "game/analytics/TesterLog.h"
#include "game/data/Define.h"
#include "game/data/EventStanding.h"
#include "game/levels/CurrentGameData.h"
#include "game/levels/PlayerInfo.h"
#include "platform/analytics/core/AnalyticsHelper.h"
#include "platform/analytics/core/AnalyticsUtils.h"
#include "platform/store/MarrowbyInstance.h"
#include "platform/store/Wallet.h"

using namespace Custom;
namespace Analytics = Q7NPlatform::AnalyticsBase;
namespace CommonLog = Q7NModule::CommonLog;
using CommonLog::MarrowbyLogger;
using Q7NPlatform::Store::Wallet;

namespace
{

// Compared with the place in small letters up to its first underscore, so an entry with a capital
// or an underscore would never match.
constexpr std::string_view AllowedPrefix[] = {"initial", "shop",     "mainscene", "packagescene", "levelscene", "playscene", "teamscene",
                                              "ready",   "clear",    "fail",      "life",         "sync",       "quest",     "notification",
                                              "daily",   "continue", "event",     "iap",          "season"};
constexpr int CampaignLogTargetLevels[] = {22, 75, 102};
constexpr std::string_view CampaignLogTargetShopItems[] = {"piggybank", "beginnerbundle", "coin1000"};
// The order gives each number in the owned text of custom_iap its meaning; a new entry in the
// middle would shift those behind it.
constexpr std::string_view CoinAndBoostersId[] = {"coin", "liner", "bomb", "rainbow", "hammer", "honey_brush", "honey_stick", "minibomb"};

[[clang::no_destroy]] std::map<std::string, Ref<CommonLog::ChanceInfoLogger>> ChanceInfoLoggers; // by zone

void ShowItemsToTester(std::string_view status, std::string_view where, std::string_view itemId, const auto& amount)
{
    TesterLog::Add(fmt::format("{0} / {1} / {2} / {3}", status, where, itemId, amount), TesterLog::Kind::Marrowby);
}

void SendUseLog(std::string_view where, const std::string& itemId, int count)
{
    // Settled once, so the sent log and the testers' line name the same place.
    const std::string location = LogHelper::VerifiedWhere(where);
    MarrowbyLogger::InventoryLog(CommonLog::MarrowbyStatus::USE, location, itemId, count);
    ShowItemsToTester("USE", location, itemId, count);
}

void SendCampaignLog(std::string_view name)
{
    // In testing nothing is sent, only logged; otherwise the name goes out twice, as af_coin1000
    // and fb_coin1000.
    if (Define::IsTesting()) return Q7NLogger::Log("Send Campaign Log: af/fb_{}", name);
    Analytics::AnalyticsHelper::LogEvent(fmt::format("af_{}", name), Analytics::ANALYTICS_TYPE::APPSFLYER);
    Analytics::AnalyticsHelper::LogEvent(fmt::format("fb_{}", name), Analytics::ANALYTICS_TYPE::FIREBASE);
}

}

void LogHelper::Initialize()
{
    for (const auto& item : Q7NPlatform::Store::MarrowbyInstance::Instance()->inventoryItems())
        MarrowbyLogger::SetValue(item.id, item.unitPrice);
}

float LogHelper::GetDollarValue(std::string_view itemId) { return MarrowbyLogger::GetTotalPrice(std::string(itemId), 1); }

std::string LogHelper::VerifiedWhere(std::string_view where)
{
    const std::string lower = InSmallLetters(where);
    // "Shop_Coin" becomes "shop_coin" and needs no more, its first word being allowed. Without an
    // underscore the whole text is compared.
    if (lower.empty() || std::ranges::count(AllowedPrefix, lower.substr(0, lower.find('_')))) return lower;
    const std::optional<std::string> page = CurrentPageName();
    // "booster" is not in the list, so it becomes "playscene_booster" on PlayPage and stays bare
    // when the page is neither of these two or there is none.
    return (page == "LevelPage" ? "levelscene_" : page == "PlayPage" ? "playscene_" : "") + lower;
}

// ---- gains and uses

void LogHelper::SendGainLog(const RewardInfo& info, Status status, std::string_view where, const Transaction& logger)
{
    SendGainLog(std::span(&info, 1), status, where, logger);
}

void LogHelper::SendGainLog(std::span<const RewardInfo> rewardInfo, Status status, std::string_view where, const Transaction& logger)
{
    // One place for the whole list, so all rewards of one gain are logged under the same name.
    const std::string location = VerifiedWhere(where);
    for (const RewardInfo& info : rewardInfo)
    {
        logger.SendInventoryLog(status, location, info.itemId, info.count);
        ShowItemsToTester(status.ToString(), location, info.itemId, info.count);
    }
}

void LogHelper::SendUseCoinLog(std::string_view where, int count) { SendUseLog(where, std::string(ItemId::Coin), count); }

void LogHelper::SendUseBoosterLog(std::string_view itemId)
{
    SendUseLog("booster", std::string(itemId), 1);
    // Adds the price of one unit to the level's sum, which WriteTo saves for an interrupted level
    // and OnEndGame sets back to 0.
    SpendItemValueOnThisLevel += GetDollarValue(itemId);
    AddUsedItemOnClearInfoLogger(std::string(itemId));
}

// ---- purchases and campaigns

void LogHelper::SendIapLog(std::string_view where, const Q7NPlatform::Store::ShopItem& shopItem)
{
    // "shop" becomes "iap_shop", while "iap_shop" is left as it is.
    const std::string location = fmt::format("{}{}", where.starts_with("iap") ? "" : "iap_", where);
    // A purchase made in testing is not logged as a sale; its price and each of its rewards become
    // lines in the testers' log.
    if (!Define::IsTesting()) return MarrowbyLogger::SendIapLog(location, shopItem.id);
    ShowItemsToTester("Buy", location, shopItem.id, shopItem.price);
    for (const auto& package : shopItem.rewards) ShowItemsToTester("Earn_iap", location, package.itemId, package.count);
}

void LogHelper::SendWinStreakInfoOnBuy(std::string_view shopItemId, std::string_view where, std::string_view price)
{
    // A failure while gathering the report becomes an assert log and does not reach the caller.
    try
    {
        // Eight counts with slashes between them: "1200/3/0/1/0/0/2/5" stands for 1200 coins, 3
        // liners, no bomb and so on.
        std::string owned;
        for (const std::string_view id : CoinAndBoostersId)
            owned += fmt::format("{}{}", owned.empty() ? "" : "/", Wallet::GetItemCount(id));
        const int cleared = PlayerInfo::HighestClearedLevelIndex();
        SendCustomLog("custom_iap", {shopItemId, cleared, price, EventStanding::WinStreakAfter(cleared), EventStanding::HighestWinStreak(),
                                     CurrentPageName(), MarrowbyLogger::PurchasingCount() + 1, where, owned});
    }
    catch (const std::exception& failure)
    {
        SendAssertLog("LogHelper.SendWinStreakInfoOnBuy", ShortName(typeid(failure)));
    }
}

void LogHelper::SendActionLogOnClear(int clearedLevel)
{
    // Level 22 of the map sends level22_cleared; a level 22 of another kind sends nothing.
    if (CurrentGameData::Kind().isOfTheMap && std::ranges::count(CampaignLogTargetLevels, clearedLevel))
        SendCampaignLog(fmt::format("level{0}_cleared", clearedLevel));
}

void LogHelper::SendActionLogOnBuy(std::string_view shopItemId)
{
    if (std::ranges::count(CampaignLogTargetShopItems, shopItemId)) SendCampaignLog(shopItemId);
}

// ---- offers

bool LogHelper::IsZoneNullOrEmpty(std::string_view zone)
{
    // Does more than answer: an empty zone also leaves an assert log, so callers need not report
    // it themselves.
    if (zone.empty()) SendAssertLog("LogHelper.IsChanceLogZoneExist", "chance zone is Not exist");
    return zone.empty();
}

void LogHelper::CreateChanceLoggerIfNotExist(const std::string& zone, CommonLog::How how)
{
    // A zone that is already open keeps its logger and its first how; a second call changes
    // nothing.
    if (IsZoneNullOrEmpty(zone) || ChanceInfoLoggers.contains(zone)) return;
    ChanceInfoLoggers[zone] = New<CommonLog::ChanceInfoLogger>(zone, how, false);
    Q7NLogger::Log("ChanceLogger Created: {0}, logger count: {1}", zone, ChanceInfoLoggers.size());
}

void LogHelper::ChanceClassification(const std::string& zone, CommonLog::Classification classification, std::string action)
{
    if (IsZoneNullOrEmpty(zone)) return;
    // Asked with contains first, as operator[] would add an empty Ref for an unknown zone and the
    // call would go through it.
    if (ChanceInfoLoggers.contains(zone)) ChanceInfoLoggers[zone]->ChanceClassfication(classification, std::move(action));
    else Q7NLogger::LogError("ChanceLogger is null!!: " + zone);
}

void LogHelper::EndChanceProcessIfExist(const std::string& zone, const std::string& chanceResult)
{
    CloseChance(zone, chanceResult, "End");
}

// Differs from an end only in the empty result and the word in the log.
void LogHelper::RemoveChanceProcessIfExist(const std::string& zone) { CloseChance(zone, "", "Removed"); }

void LogHelper::CloseChance(const std::string& zone, const std::string& chanceResult, std::string_view how)
{
    if (IsZoneNullOrEmpty(zone) || !ChanceInfoLoggers.contains(zone)) return;
    // Taken out of the map before it ends, so the zone can be created anew and the count logged
    // below no longer includes it. The extracted node holds the logger until the call is over.
    ChanceInfoLoggers.extract(zone).mapped()->EndProcessWith(chanceResult);
    Q7NLogger::Log("ChanceLogger {0}: {1}, logger count: {2}", how, zone, ChanceInfoLoggers.size());
}
