/*
 * Follows a level from start to end with one ClearInfoLogger and sends its outcome to analytics.
 * The list entries hook into LevelRecords: a start makes the logger, a continue adds to it, and an
 * end takes it away and finishes it. Pauses and narrowness logs use the same logger in between.
 * While it is null, as for a solver, these handlers send nothing. WriteTo saves the counts that
 * OnRecoverPlay puts back when an interrupted level starts again.
 */
#include "engine/core/Words.h"
#include "game/analytics/LogHelper.h"
#include "game/levels/CurrentGameData.h"
#include "game/levels/GameSaveData.h"
#include "game/levels/InterruptedLevel.h"
#include "game/levels/LevelDownloadHelper.h"
#include "game/levels/LevelRecords.h"
#include "game/levels/PlayerInfo.h"
#include "match3/model/Entity.h"
#include "match3/model/IGameInitializer.h"
#include "match3/play/DynamicDifficulty.h"
#include "match3/play/Mission.h"
#include "match3/play/PlayGameController.h"
#include "platform/ads/ContinueVideoGuide.h"
#include "platform/analytics/action_events/ActionEventManager.h"
#include "platform/analytics/commonlog/ClearInfoLogger.h"
#include "platform/analytics/core/AnalyticsHelper.h"
#include "platform/analytics/core/AnalyticsUtils.h"
#include "platform/asset_bundles/AssetBundleHelper.h"
#include "platform/lives/HeartSystemHelper.h"
#include "platform/store/Wallet.h"

using namespace Custom;
namespace Analytics = Q7NPlatform::AnalyticsBase;
namespace CommonLog = Q7NModule::CommonLog;

namespace
{

constexpr int noFunnelLevel = std::numeric_limits<int>::max(); // the stage's name tells the level

/// From a level's start to its end.
[[clang::no_destroy]] Ref<CommonLog::ClearInfoLogger> clearInfoLogger;
// The same counts as the logger is given, kept here as well for WriteTo to save.
int earnMoveCount = 0, continueCount = 0;

const ListEntry logsTheStart(LevelRecords::Started, 10,
                             [](const PlayPageParam& level, PlayGameController& controller) { LogHelper::OnStartGame(level, controller); });
const ListEntry logsAContinue(LevelRecords::Continued, 10, LogHelper::OnContinueGame);
const ListEntry countsTheClear(LevelRecords::Cleared, LevelRecords::Phase::Reports, [](const GameEndResult&)
{ Analytics::ActionEventManager::AddValue(Analytics::Constants::AEO_Events::CLEAR_LEVEL, 1); });
const ListEntry tellsTheCampaigns(LevelRecords::Cleared, LevelRecords::Phase::Reports, [](const GameEndResult& result)
{ LogHelper::SendActionLogOnClear(result.playPageParam->oneBasedLevelIndex); });
const ListEntry logsTheEnd(LevelRecords::Ended, LevelRecords::Phase::Reports,
                           [](const GameEndResult& result, Ptr<PlayGameController> controller)
{ LogHelper::OnEndGame(result, controller); });

// MOVE has a wording of its own; other reasons give their enum name in small letters, as
// time_bomb.
std::string FailReasonOf(GameEndReason reason) { return reason == GameEndReason::MOVE ? "use_all_moves" : InSmallLetters(NameOf(reason)); }

}

/// Takes over what was counted before the level was interrupted.
static void OnRecoverPlay(const GameSave::ClearInfoLogGameSaveData& saved)
{
    constexpr int mostContinues = 1000; // a damaged count must not hold the game up
    // The saved list replaces what is there; appending alone would mix in items logged before.
    LogHelper::UsedItemLog.clear();
    // A saved entry without a value becomes an empty string, so the number of used items stays the
    // same.
    for (const auto& item : saved.usedItemLog) LogHelper::UsedItemLog.push_back(item.value_or(""));
    LogHelper::UsedCoinCountByPlayBooster = saved.usedCoinCountByPlayBooster;
    LogHelper::SpendItemValueOnThisLevel = saved.spendItemValueOnThisLevel;
    earnMoveCount = saved.earnMoveCount;
    // 5000 becomes 1000 and -3 becomes 0.
    continueCount = std::clamp(saved.continueCount, 0, mostContinues);
    clearInfoLogger->OnEarnMoveCount(earnMoveCount);
    // The logger takes one continue per call, so a saved count of 3 needs three calls, while the
    // moves above go over as one sum.
    for (int i = 0; i < continueCount; ++i) clearInfoLogger->OnContinue();
}

void LogHelper::OnStartGame(const PlayPageParam& playParam, IPlayGameController& controller)
{
    // One that was begun again has had no end, and must not be saved at a pause.
    if (const auto former = std::exchange(clearInfoLogger, nullptr)) CommonLog::CommonLogEventSender::Unregister(*former);
    // Only after the former logger is dropped: a solver's level then leaves none in place, and the
    // later handlers return at once.
    if (playParam.isSolver) return;
    clearInfoLogger = New<CommonLog::ClearInfoLogger>();

    const std::string stage = GetStageName(playParam, controller);
    const std::string bundle = LevelDownloadHelper::GetDatasetBundleName(LevelDownloadHelper::GetCurrentLevelPostfix());
    const DynamicDifficulty difficulty = controller.CurrentDynamicDifficulty();
    clearInfoLogger->SetDynamicDifficulty(difficulty == DynamicDifficulty::HARD   ? "Hard"
                                          : difficulty == DynamicDifficulty::EASY ? "Easy"
                                                                                  : "Normal");
    clearInfoLogger->SetAssetBundleVersion(std::to_string(Q7NModule::AssetBundleManager::AssetBundleHelper::GetAssetBundleVersion(bundle)));
    Analytics::AnalyticsHelper::StartStageEvent(stage, noFunnelLevel);
    CommonLog::MarrowbyStage::SetStageName(stage);
    // The missions carry what remains of them now; a pause and the end build the list again with
    // the numbers of their own moment.
    clearInfoLogger->StartProcessWith(0, PlayerInfo::IsFirstAttempt(playParam.oneBasedLevelIndex), controller.InitialAllowedMove(),
                                      CreateMissionInfos(controller));
    // Zeroed before the recovery, which overwrites both and also needs the logger made above. With
    // nothing saved, the level begins at 0.
    earnMoveCount = continueCount = 0;
    if (const auto* saved = GameSave::InterruptedLevel::Saved()) OnRecoverPlay(saved->clearInfoData);
}

std::string LogHelper::GetStageName(const PlayPageParam& playParam, const IPlayGameController& controller)
{
    const LevelKind kind = LevelKind::Of(playParam.LevelPlayMode);
    // A missing author leaves the "@" at the end, so the name can still be split into its two
    // parts.
    if (kind.StageName) return fmt::format("{0}@{1}", kind.StageName(playParam), controller.Author().value_or(""));
    Q7NLogger::LogWarning("LogHelper.GetStageName: the play mode {} has no stage name", int(playParam.LevelPlayMode));
    return "";
}

CommonLog::ClearMissionInfos LogHelper::CreateMissionInfos(const IPlayGameController& controller)
{
    const auto& known = controller.Initializer().Missions();
    CommonLog::ClearMissionInfos infos;
    for (const Ref<Mission>& mission : controller.Missions())
    {
        if (!mission) continue;
        // A mission takes the key of the first known one that it equals, which CompareTo tells by
        // 0. One that equals none is named after the index of its entity.
        const auto named =
            std::ranges::find_if(known, [&](const auto& entry) { return entry.second && entry.second->CompareTo(mission.Get()) == 0; });
        infos.push_back({named != known.end() ? named->first : NameOf(Ptr<Entity>(mission->MissionEntity())->Index()),
                         mission->GetRemainCount(controller)});
    }
    return infos;
}

void LogHelper::WriteTo(GameSave::ClearInfoLogGameSaveData& saved)
{
    // Copied and not moved, since the level may go on after the save and OnEndGame still hands the
    // list over.
    saved.usedItemLog.assign(UsedItemLog.begin(), UsedItemLog.end());
    saved.usedCoinCountByPlayBooster = UsedCoinCountByPlayBooster;
    saved.spendItemValueOnThisLevel = SpendItemValueOnThisLevel;
    saved.earnMoveCount = earnMoveCount;
    saved.continueCount = continueCount;
}

void LogHelper::OnContinueGame(int addMove)
{
    if (!clearInfoLogger) return;
    // Logger and counts change together, so that a recovery can repeat them: two continues of 5
    // moves are kept as 10 and 2, and told again as 10 moves and two continues.
    clearInfoLogger->OnEarnMoveCount(addMove);
    clearInfoLogger->OnContinue();
    earnMoveCount += addMove;
    ++continueCount;
}

void LogHelper::OnPauseGame(const GameEndResult& result, Controller controller)
{
    // The logger stays in place, so the level can go on and its end still finds it.
    if (clearInfoLogger) Guard([&] { clearInfoLogger->PauseProcessWith(0, result.remainMove, CreateMissionInfos(*controller), 0); });
}

void LogHelper::SendNarrownessLog(const GameEndResult& result, Controller controller)
{
    // Once the continue popup has been entered in this play, no narrowness is sent any more.
    if (!clearInfoLogger || !controller || Q7NPlatform::Promotion::Guidelines::ContinueVideoGuide::ContinuePopupEnterCountOnThisPlay() >= 1)
        return;
    Guard([&]
    {
        clearInfoLogger->SendNarrowness(ToWinInfo(result.endReason),
                                        controller->ComputeNarrowness(result.endReason == GameEndReason::WIN, result.remainMove));
    });
}

void LogHelper::OnEndGame(const GameEndResult& result, Controller controller)
{
    // Taken away before anything else, so a repeated end finds null and logs nothing, and so does
    // a pause that comes after it.
    const Ref<CommonLog::ClearInfoLogger> logger = std::exchange(clearInfoLogger, nullptr);
    if (!logger) return;
    const bool isWin = result.endReason == GameEndReason::WIN;
    if (!isWin) logger->SetFailReason(FailReasonOf(result.endReason));
    Analytics::AnalyticsHelper::EndStageEvent(isWin, isWin, 0, noFunnelLevel);

    // Emptied as it is handed over, so the next level does not report these items again; the two
    // sums below are reset for the same reason.
    for (std::string& item : std::exchange(UsedItemLog, {})) logger->AddUsedItem(std::move(item));
    SpendItemValueOnThisLevel = 0;
    UsedCoinCountByPlayBooster = 0;
    // The inventory may be null. Items with a count of 0 are left out; the others are added by id
    // alone, whatever their number.
    if (const auto* inventory = Q7NPlatform::Store::Wallet::inventory())
        for (const auto& item : *inventory)
            if (item.count > 0) logger->AddInventoryItem(item.id);
    logger->SetCustom(Guard([&] { return GetCustom(controller); }));
    // Without a controller the end is still reported, with an empty list of missions.
    const auto missions = Guard([&] { return controller ? CreateMissionInfos(*controller) : CommonLog::ClearMissionInfos(); });
    // Comes last, as it finishes the process to which the used items, the inventory and the custom
    // text above belong.
    logger->FinishProcessWith(ToWinInfo(result.endReason), isWin, result.remainMove, missions, isWin);
}

CommonLog::WinInfo LogHelper::ToWinInfo(GameEndReason reason)
{
    using CommonLog::WinInfo;
    // Running out of moves and a time bomb are failures, while a cancel and quitting the app are
    // both cancels. With no default label a compiler can warn when a new reason is not handled; a
    // number that matches no case gets past the switch, is logged and counts as a failure.
    switch (reason)
    {
    case GameEndReason::WIN: return WinInfo::WIN;
    case GameEndReason::MOVE:
    case GameEndReason::TIME_BOMB: return WinInfo::FAIL;
    case GameEndReason::CANCEL:
    case GameEndReason::APP_QUIT: return WinInfo::CANCEL;
    }
    Q7NLogger::LogWarning("reason: {0}", int(reason));
    return WinInfo::FAIL;
}

/// lives_shuffles_restored
std::string LogHelper::GetCustom(Controller gameController)
{
    using Q7NModule::HeartSystem::HeartSystemHelper;
    // Null when this controller does not count shuffles; 0 is written then.
    const auto own = gameController.As<ICountsShuffles>();
    const bool isRecovery = CurrentGameData::PlayParam() && CurrentGameData::PlayParam()->isRecovery;
    // "-1_2_0" tells of endless lives, two shuffles and a level that was not restored; "3_0_1" of
    // three lives, no shuffle and a restored level.
    return fmt::format("{0}_{1}_{2}", HeartSystemHelper::IsInfinityTime() ? -1 : HeartSystemHelper::GetCurrentHeartCount(),
                       own ? own->ShuffleCount() : 0, int(isRecovery));
}
