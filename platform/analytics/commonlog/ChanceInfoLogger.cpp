/*
 * Follows one offer from its showing to its outcome and writes a single log record at the end. The
 * constructor registers the logger and starts the CHANCE clock; ChanceClassfication stops that
 * clock and starts the one for what the player chose; EndProcessWith sends the record and
 * unregisters.
 */
#include "platform/analytics/commonlog/ChanceInfoLogger.h"

#include "engine/core/Words.h"
#include "platform/analytics/commonlog/MarrowbyLogger.h"
#include "platform/analytics/core/AnalyticsUtils.h"
#include "platform/store/Outputs.h"

namespace Q7NModule::CommonLog
{

ChanceInfoLogger::ChanceInfoLogger(std::string where, How how, bool isRepeat) : where(std::move(where)), how(how), isRepeat(isRepeat)
{
    CommonLogEventSender::Register(*this);
    ClockOf(Classification::CHANCE).WorkOn();
}

void ChanceInfoLogger::ChanceClassfication(Classification classification, std::string detailLocation)
{
    if (isDone) return;
    currentState = classification;
    detail = std::move(detailLocation);
    ClockOf(Classification::CHANCE).Stop();
    if (!IsChanceState()) ClockOf(classification).WorkOn();
}

void ChanceInfoLogger::EndProcessWith(const std::string& userCondition)
{
    // Marks it done before sending, so a second end does nothing.
    if (std::exchange(isDone, true)) return;
    // A repeated offer that wasn't taken up leaves no record. The guard lets Unregister run even
    // if sending fails.
    if (!IsChanceState() || !isRepeat) Engine::Guard([&] { SendLogOf(userCondition); });
    CommonLogEventSender::Unregister(*this);
}

void ChanceInfoLogger::EndProcessWith(const Q7NPlatform::Store::PurchaseOutput& purchaseOutput)
{
    // SendLogOf compares with the exact text "success", so this word must match there.
    EndProcessWith(purchaseOutput.ok ? "success" : Engine::NameOf(purchaseOutput.reason));
}

void ChanceInfoLogger::OnApplicationPause(bool isPaused)
{
    if (IsChanceState()) ClockOf(Classification::CHANCE).OnApplicationPause(isPaused);
}

void ChanceInfoLogger::SendLogOf(const std::string& userCondition)
{
    const auto lower = [](auto value) { return Engine::InSmallLetters(Engine::NameOf(value)); };
    const auto when = [](bool isTold, const std::string& text) { return isTold ? text : ""; };
    // An interstitial counts as not offered: how, where, detail and waiting time stay blank, but
    // the condition is told. An offer left in CHANCE reads "fail", with its waiting time and no
    // time of its own. The fields go by position, so blanks hold their places.
    const bool isTaken = !IsChanceState(), wasOffered = currentState != Classification::INTERSTITIAL;
    LogHelper::Log(Constants::ChanceInfoEventName,
                   {lower(currentState), isTaken && userCondition == "success" ? "success" : "fail", when(wasOffered, lower(how)),
                    when(wasOffered, where), when(wasOffered && isTaken, detail),
                    when(wasOffered, ClockOf(Classification::CHANCE).CalcTime()),
                    when(!wasOffered || currentState == Classification::IAP, userCondition),
                    when(isTaken, ClockOf(currentState).CalcTime()), MarrowbyStage::StageName(), CustomContent.value_or("NULL")});
}

}
