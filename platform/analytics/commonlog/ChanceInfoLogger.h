#pragma once

#include "platform/analytics/commonlog/CommonLog.h"
#include "platform/analytics/core/PlayClock.h"
#include "platform/analytics/How.h"

namespace Q7NPlatform::Store
{
struct PurchaseOutput;
}

namespace Q7NModule::CommonLog
{

/// In which form a chance was taken; CHANCE while it is only shown.
NAMED_ENUM(Classification, REWARD, INTERSTITIAL, IAP, CHANCE, USECOIN)

using ChanceClock = Q7NPlatform::AnalyticsBase::PlayClock;

/// Follows one offer from being shown to its end, and then sends one "Chanceinfo".
class ChanceInfoLogger final : public ICommonLogger
{
public:
    /// A repeated chance that is not taken sends nothing.
    ChanceInfoLogger(std::string where, How how, bool isRepeat);

    const std::string where;
    std::optional<std::string> CustomContent = "";

    Classification CurrentState() const { return currentState; }
    bool IsChanceState() const { return currentState == Classification::CHANCE; }
    bool IsProcessing() const { return !isDone; }

    void ChanceClassfication(Classification classification, std::string detailLocation);
    /// "success", or why not.
    void EndProcessWith(const std::string& userCondition);
    void EndProcessWith(const Q7NPlatform::Store::PurchaseOutput& purchaseOutput);

    /// Being shown stands still in the background; a video or a purchase runs on.
    void OnApplicationPause(bool isPaused) override;

private:
    ChanceClock& ClockOf(Classification classification) { return clocks[size_t(classification)]; }
    void SendLogOf(const std::string& userCondition);

    How how;
    bool isRepeat, isDone = false;
    Classification currentState = Classification::CHANCE;
    std::string detail;
    std::array<ChanceClock, 5> clocks;
};

}
