/*
 * Declares the recorder that game code feeds while a level is played. The small setters only write
 * into the record and send nothing; the start and finish calls fill in the rest, and the finish
 * sends it all at once. Whatever is set after FinishProcessWith therefore misses the event.
 */
#pragma once

#include "platform/analytics/commonlog/ClearInfoData.h"
#include "platform/analytics/commonlog/CommonLog.h"

namespace Q7NModule::CommonLog
{

// The phases follow in this order; FINISHING lasts only while FinishProcessWith is sending and
// tidying up.
enum class ClearTimeStamp { PENDING, PLAYING, FINISHING, DONE };

/// Records one attempt at a level and sends it as "Clearinfo". One that was killed in the background is sent when the next is made.
class ClearInfoLogger final : public ICommonLogger
{
public:
    // The leftover must go out first, because a pause of the new attempt saves under the same keys
    // and would overwrite it.
    ClearInfoLogger() { SendSavedLog(); }

    ClearTimeStamp CurrentPhaseOn() const { return phase; }
    // This is true before the start as well, while the phase is still PENDING.
    bool IsProcessing() const { return phase != ClearTimeStamp::DONE; }

    void StartProcessWith(int previousStar, bool isFirstTryLevel, int givenMove, ClearMissionInfos startMissionInfos);
    // The first argument is ignored; the rest is forwarded.
    [[deprecated("The stage's name comes from MarrowbyStage")]]
    void StartProcessWith(std::string_view, int previousStar, bool isFirstTryLevel, int givenMove, ClearMissionInfos startMissionInfos)
    {
        StartProcessWith(previousStar, isFirstTryLevel, givenMove, std::move(startMissionInfos));
    }
    /// How it stands as the game goes to the background.
    void PauseProcessWith(int currentStar, int leftMove, ClearMissionInfos currentMissionInfos, int endScore);
    void FinishProcessWith(WinInfo winInfo, int currentStar, int leftMove, ClearMissionInfos finishMissionInfos, int endScore);

    void SetFailReason(std::string newFailReason) { clearInfoData.main.failReason = std::move(newFailReason); }
    // Stored as text with two decimals, so 0.5 becomes "0.50".
    void SetNarrowness(float narrowness) { clearInfoData.main.narrowness = fmt::format("{:.2f}", narrowness); }
    void SendNarrowness(WinInfo winInfo, float narrowness);
    void SetDynamicDifficulty(std::string dynamicDifficulty) { clearInfoData.main.dynamicDifficulty = std::move(dynamicDifficulty); }
    void SetAssetBundleVersion(std::string assetBundleVersion) { clearInfoData.main.assetBundleVersion = std::move(assetBundleVersion); }
    void SetCustom(std::string value) { clearInfoData.main.customData = std::move(value); }
    // Repeats are kept, so an item used twice is listed twice.
    void AddUsedItem(std::string itemId) { clearInfoData.main.usedItems.push_back(std::move(itemId)); }
    void AddInventoryItem(std::string itemId);
    // Adds up over the attempt: 5 and then 3 make 8, which also raises the used moves that
    // MoveInfo derives.
    void OnEarnMoveCount(int moveCount) { clearInfoData.main.earnMoveCount += moveCount; }
    void OnContinue() { ++clearInfoData.main.continueCount; }

    void OnApplicationPause(bool isPaused) override;

private:
    static void SendSavedLog();
    void Save();

    ClearInfoData clearInfoData;
    ClearTimeStamp phase = ClearTimeStamp::PENDING;
};

}
