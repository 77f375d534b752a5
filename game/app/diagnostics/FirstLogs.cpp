/*
 * Adds two steps to Director::WithPlatform: one runs LogHelper::Initialize, the other logs the
 * coins and hearts held on a first run as gains.
 */
#include "game/analytics/LogHelper.h"
#include "game/app/Director.h"
#include "game/Prelude.h"
#include "platform/core/PlatformContext.h"
#include "platform/store/Wallet.h"

using Q7NModule::CommonLog::MarrowbyStatus, Q7NPlatform::Store::Wallet;

static const ListEntry learnsThePrices(Director::WithPlatform, Director::Late::Analytics, LogHelper::Initialize);

static const ListEntry logsWhatANewPlayerHas(Director::WithPlatform, Director::Late::FirstRunLogs, []
{
    // On later runs the balance is not new, so logging it again would count it as earned twice.
    if (const auto context = Vorteq::PlatformContext::Instance(); !context || !context->isFirstRun) return;
    LogHelper::SendGainLog(RewardInfo::Coin(Wallet::GetItemCount(ItemId::Coin)), MarrowbyStatus::EARN, "initial");
    LogHelper::SendGainLog(RewardInfo::HeartCount(Wallet::GetItemCount(ItemId::Heart)), MarrowbyStatus::EARN, "initial");
});
