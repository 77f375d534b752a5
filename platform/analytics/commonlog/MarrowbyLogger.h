// The economy log: a row for each change of what the player owns. Whoever logs has changed the wallet before.
#pragma once

#include "engine/core/Encoding.h"
#include "platform/analytics/MarrowbyStatus.h"

#include <map>

namespace Q7NModule::CommonLog
{

/// The level that was begun last, and the id of the attempt while it is played.
struct MarrowbyStage
{
    static std::string StageName();
    static void SetStageName(std::string_view stageName);
    static inline std::string Session;
    static std::string StageNameWithSession() { return Session.empty() ? StageName() : StageName() + "&" + Session; }
};

/// The usual words for where a change happened.
struct MarrowbyWhere
{
    static constexpr const char *SHOP = "shop", *MAINSCENE = "mainscene", *PACKAGESCENE = "packagescene", *LEVELSCENE = "levelscene",
                                *PLAYSCENE = "playscene", *TEAMSCENE = "teamscene", *READY = "ready", *CLEAR = "clear", *FAIL = "fail",
                                *LIFE = "life", *SYNC = "sync", *QUEST = "quest", *DAILY_REWARD = "daily_reward",
                                *CONTINUE_1 = "continue_1", *CONTINUE_2 = "continue_2", *CONTINUE_3 = "continue_3",
                                *EVENT_UNLOCK = "EVENT_UNLOCK", *EVENT_SURPRISE = "EVENT_SURPRISE", *EVENT_DAILYFREE7 = "EVENT_DAILYFREE7",
                                *EVENT_FREEBOOSTER = "EVENT_FREEBOOSTER", *IAP_BEGINNER = "IAP_BEGINNER", *IAP_WEEKEND = "IAP_WEEKEND",
                                *IAP_DONTGIVEUP1 = "IAP_DONTGIVEUP1", *IAP_DONTGIVEUP2 = "IAP_DONTGIVEUP2",
                                *SEASON_SUMMER_CHALLENGEREWARD = "SEASON_SUMMER_CHALLENGEREWARD",
                                *SEASON_SUMMER_NIGHT = "SEASON_SUMMER_NIGHT", *SEASON_SUMMER_SERIA = "SEASON_SUMMER_SERIA",
                                *NOTIFICATION = "notification", *DAILY = "daily", *CONTINUE = "continue", *IAP = "iap", *BANK = "bank",
                                *PREMIUMPASS = "premiumpass", *SEASON = "season", *EVENT = "event", *WELCOME = "welcome", *ETC = "etc";
};

/// The rows of one operation, which share an id; a copy shares it too. Nothing here throws.
class MarrowbyTransactionLogger
{
public:
    void SendInventoryLog(MarrowbyStatus status, std::string_view where, const std::string& itemId, int count) const;
    void SendBuyLog(std::string_view where, const std::string& shopItemId, std::string_view shopItemPriceString) const;
    void SendLog(MarrowbyStatus status, std::string_view where, const std::string& itemId, int count, float totalPrice,
                 int totalCount) const;

private:
    std::string transactionId = Engine::NewGuid();
};

/// What items are worth and are called, and the usual transactions.
class MarrowbyLogger
{
public:
    static constexpr const char* PurchasingCountKey = "MARROWBYLOG.V9";

    static void SetValue(const std::string& itemId, float value) { inventoryValues[itemId] = value; }
    static void SetAlias(const std::string& itemId, const std::string& alias) { inventoryAliases[itemId] = alias; }
    static std::string GetAlias(const std::string& itemId);
    static float GetTotalPrice(const std::string& itemId, int count);
    static int PurchasingCount();

    static void InventoryLog(MarrowbyStatus status, std::string_view where, const std::string& itemId, int count);
    static void SendIapLog(std::string_view where, const std::string& shopItemId);
    static void ExchangeLog(std::string_view where, const std::string& useItemId, int useCount, const std::string& earnItemId,
                            int earnCount);
    /// For what an ad has given and is spent at once.
    static void ExchangeLogByAd(std::string_view where, const std::string& useItemId, int useCount);

private:
    static inline std::map<std::string, float> inventoryValues;
    static inline std::map<std::string, std::string> inventoryAliases;
};

}
