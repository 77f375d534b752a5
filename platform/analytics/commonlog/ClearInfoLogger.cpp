/*
 * Drives one attempt from its start, which registers the logger for news of pauses, to its finish,
 * which sends the record and unregisters. A pause puts a copy of the record into the store, and
 * resuming or finishing deletes it. A copy left behind therefore marks an attempt that was neither
 * resumed nor finished.
 */
#include "platform/analytics/commonlog/ClearInfoLogger.h"

#include "foundation/logging/Q7NLogger.h"
#include "platform/analytics/commonlog/MarrowbyLogger.h"

namespace Q7NModule::CommonLog
{

using Engine::Frame;
using Q7NPlatform::Diagnostics::Q7NLogger;

void ClearInfoLogger::StartProcessWith(int previousStar, bool isFirstTryLevel, int givenMove, ClearMissionInfos startMissionInfos)
{
    phase = ClearTimeStamp::PLAYING;
    // Economy rows append this id to the stage name until the finish clears it, which ties them to
    // this attempt.
    MarrowbyStage::Session = Engine::NewGuid();
    clearInfoData.start = {previousStar, isFirstTryLevel, givenMove, std::move(startMissionInfos), float(Frame.Time)};
    CommonLogEventSender::Register(*this);
}

void ClearInfoLogger::PauseProcessWith(int currentStar, int leftMove, ClearMissionInfos currentMissionInfos, int endScore)
{
    // If the game never comes back, this is the result that gets sent: with 4 moves left a CANCEL,
    // with 0 a FAIL.
    const WinInfo winInfo = leftMove > 0 ? WinInfo::CANCEL : WinInfo::FAIL;
    clearInfoData.finish = {winInfo, currentStar, leftMove, std::move(currentMissionInfos), endScore, float(Frame.Time)};
    Save();
}

void ClearInfoLogger::FinishProcessWith(WinInfo winInfo, int currentStar, int leftMove, ClearMissionInfos finishMissionInfos, int endScore)
{
    phase = ClearTimeStamp::FINISHING;
    clearInfoData.finish = {winInfo, currentStar, leftMove, std::move(finishMissionInfos), endScore, float(Frame.Time)};
    Engine::Guard([&] { clearInfoData.SendLog(); });
    ClearInfoDataSerializer::RemoveSavedLog(); // on a desktop a level may end while it counts as paused
    phase = ClearTimeStamp::DONE;
    MarrowbyStage::Session.clear();
    CommonLogEventSender::Unregister(*this);
}

void ClearInfoLogger::SendNarrowness(WinInfo winInfo, float narrowness)
{
    SetNarrowness(narrowness);
    clearInfoData.SendNarrownessLog(winInfo);
}

void ClearInfoLogger::AddInventoryItem(std::string itemId)
{
    std::vector<std::string>& items = clearInfoData.main.inventoryItems;
    // Each id is kept once, because its count is looked up by id when the log is sent.
    if (std::ranges::find(items, itemId) == items.end()) items.push_back(std::move(itemId));
}

void ClearInfoLogger::OnApplicationPause(bool isPaused)
{
    if (!isPaused) return ClearInfoDataSerializer::RemoveSavedLog();
    // A finish already given, as by PauseProcessWith, is kept. Otherwise a bare CANCEL with the
    // end time makes the play time computable.
    if (!clearInfoData.finish) clearInfoData.finish = {.playEnd = float(Frame.Time)};
    Save();
}

void ClearInfoLogger::Save()
{
    // The name is fixed in the copy, because the current stage may be another one by the time the
    // copy is sent.
    clearInfoData.main.stageName = clearInfoData.StageName();
    ClearInfoDataSerializer::SaveLog(clearInfoData);
}

void ClearInfoLogger::SendSavedLog()
{
    if (!ClearInfoDataSerializer::HasSavedLog()) return;
    Q7NLogger::Log("SendSavedLog Start");
    if (const auto saved = ClearInfoDataSerializer::LoadSavedLog()) Engine::Guard([&] { saved->SendLog(); });
    else Q7NLogger::LogWarning("SendSavedLog: Cannot Load!!!");
    // The copy goes even when it could not be read, so a broken one is not tried again at each new
    // logger.
    ClearInfoDataSerializer::RemoveSavedLog();
}

}
