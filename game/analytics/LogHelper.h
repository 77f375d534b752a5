#pragma once

#include "engine/core/Event.h"
#include "foundation/logging/Q7NResult.h"
#include "game/data/RewardInfo.h"
#include "game/Prelude.h"
#include "platform/analytics/commonlog/ChanceInfoLogger.h"
#include "platform/analytics/commonlog/ClearInfoData.h"
#include "platform/analytics/commonlog/MarrowbyLogger.h"

namespace Gildrake
{
class IPlayGameController;
class PlayGameController;
}

namespace GameSave
{
struct ClearInfoLogGameSaveData;
}

namespace Custom
{
class PlayPageParam;
struct GameEndResult;
enum class GameEndReason : int;
}

/// The game's door to analytics: levels (LevelLogs.cpp), the economy (EconomyLogs.cpp), and all else (DiagnosticLogs.cpp).
///     LogHelper::SendCustomLog("reward_ad_failed", {zone, failCount});
class LogHelper
{
    using Status = Q7NModule::CommonLog::MarrowbyStatus;
    using Transaction = Q7NModule::CommonLog::MarrowbyTransactionLogger;
    using GameEndResult = Custom::GameEndResult;
    using Controller = Ptr<Gildrake::PlayGameController>;

public:
    static constexpr size_t ParamMaxLength = 99;

    /// Learns what the catalogue's items are worth.
    static void Initialize();
    static void SendLoadingTime();

    // ---- a level. Nothing is recorded of one that a solver plays
    static void OnStartGame(const Custom::PlayPageParam& playParam, Gildrake::IPlayGameController& controller);
    static void OnContinueGame(int addMove);
    static void OnPauseGame(const GameEndResult& result, Controller controller);
    static void SendNarrownessLog(const GameEndResult& result, Controller controller); // not after an offer to continue
    static void OnEndGame(const GameEndResult& result, Controller controller);
    /// Empty, with a warning, for a mode that has none.
    static std::string GetStageName(const Custom::PlayPageParam& playParam, const Gildrake::IPlayGameController& controller);

    /// What has gone into the level, since the last one ended.
    static inline std::vector<std::string> UsedItemLog;
    static inline int UsedCoinCountByPlayBooster = 0;
    static inline float SpendItemValueOnThisLevel = 0; // dollars
    static void AddUsedItemOnClearInfoLogger(std::string itemName) { UsedItemLog.push_back(std::move(itemName)); }
    static int GetUsedItemCount(std::string_view itemName) { return int(std::ranges::count(UsedItemLog, itemName)); }
    static void OnBuyPlayBooster(int usedCoinCount) { UsedCoinCountByPlayBooster += usedCoinCount; }
    static void WriteTo(GameSave::ClearInfoLogGameSaveData& saved); // a level that is restored starts with it

    // ---- the economy, after the wallet has changed. A `where` that does not begin with a known place gets the page's before it
    static void SendGainLog(const RewardInfo& info, Status status, std::string_view where, const Transaction& logger = {});
    static void SendGainLog(std::span<const RewardInfo> rewardInfo, Status status, std::string_view where, const Transaction& logger = {});
    static void SendUseCoinLog(std::string_view where, int count);
    static void SendUseBoosterLog(std::string_view itemId);
    static std::string VerifiedWhere(std::string_view where);
    static float GetDollarValue(std::string_view itemId);

    // ---- purchases and campaigns. A tester's are not sent, but for the circumstances of a purchase
    static void SendIapLog(std::string_view where, const Q7NPlatform::Store::ShopItem& shopItem);
    static void SendWinStreakInfoOnBuy(std::string_view shopItemId, std::string_view where, std::string_view price);
    static void SendActionLogOnClear(int clearedLevel);
    static void SendActionLogOnBuy(std::string_view shopItemId);

    // ---- offers, one at a time in each zone: shown, perhaps taken, and ended or removed
    static void CreateChanceLoggerIfNotExist(const std::string& zone, Q7NModule::CommonLog::How how);
    static void ChanceClassification(const std::string& zone, Q7NModule::CommonLog::Classification classification, std::string action);
    static void EndChanceProcessIfExist(const std::string& zone, const std::string& chanceResult);
    static void RemoveChanceProcessIfExist(const std::string& zone);

    // ---- all else
    /// The values have no names: the log server has them in their order, as v1, v2…
    static void SendCustomLog(std::string_view eventName, Q7NPlatform::AnalyticsBase::EventValues ps = {});
    /// A step on the way into the game. "TOS_Agreed" is sent once on a device.
    static void SendConnectionLog(std::string_view eventName);
    static void SendVerboseLog(std::string_view message, bool usedMemory = false);
    /// An error "(where) msg", of which a tester gets a message box; so he does of any error that is written in this form.
    static void SendAssertLog(std::string_view where, std::string_view msg, bool sendCrashlyticsLog = true);
    /// In place of the error, an event that tells what the game was doing.
    static void SendAssertLogAndRecordVerboseLog(std::string_view where, std::string_view msg, bool sendCrashlyticsLog = true);
    [[clang::no_destroy]] static inline Event<std::string> OnAssertOfTester; // with its place
    static inline int PageChanges = 0; // since the program started
    static bool Validate(bool condition, std::string_view message, Q7NPlatform::Diagnostics::Q7NResult<>& result);
    static std::vector<std::string> GetSplit99Length(std::string_view str);

private:
    static Q7NModule::CommonLog::ClearMissionInfos CreateMissionInfos(const Gildrake::IPlayGameController& controller);
    static Q7NModule::CommonLog::WinInfo ToWinInfo(Custom::GameEndReason reason);
    static std::string GetCustom(Controller gameController);
    static std::optional<std::string> CurrentPageName();
    static bool IsZoneNullOrEmpty(std::string_view zone);
    static void CloseChance(const std::string& zone, const std::string& chanceResult, std::string_view how);
};
