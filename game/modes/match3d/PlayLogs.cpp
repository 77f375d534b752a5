// What the records tell of an attempt at a level: from its start to a clear, or to a defeat that was not bought off.
#include "game/analytics/LogHelper.h"
#include "game/levels/LevelKind.h"
#include "game/modes/match3d/Match3DPlayPage.h"
#include "platform/analytics/commonlog/ClearInfoLogger.h"
#include "platform/analytics/core/AnalyticsHelper.h"

namespace Custom
{

using Q7NPlatform::AnalyticsBase::AnalyticsHelper;
namespace CommonLog = Q7NModule::CommonLog;

namespace
{

constexpr int noFunnelLevel = std::numeric_limits<int>::max(); // the stage's name tells the level

int Rounded(double value) { return int(std::nearbyint(value)); }
float ToHundredths(double value) { return float(std::nearbyint(value * 100) / 100); }

CommonLog::ClearMissionInfos CreateMissionInfos(const std::vector<Match3D::PieceCount>& goals)
{
    CommonLog::ClearMissionInfos infos;
    for (const Match3D::PieceCount& goal : goals) infos.push_back({goal.kind, goal.count});
    return infos;
}

/// How much of what was wanted he had.
float GetFailNarrowness(const std::vector<Match3D::PieceCount>& wanted, const std::vector<Match3D::PieceCount>& left)
{
    const auto sum = [](const auto& goals)
    { return std::accumulate(goals.begin(), goals.end(), 0, [](int count, const auto& goal) { return count + goal.count; }); };
    const int total = sum(wanted);
    return total > 0 ? ToHundredths(double(total - sum(left)) / total) : 0;
}

}

void Match3DPlayPage::StartLog()
{
    DropLog();
    PlayPageParam level;
    level.oneBasedLevelIndex = Param().index + 1;
    const std::string stage = fmt::format("{0}@{1}", LevelKind::Of(LevelPlayMode::Match3D).StageName(level), Param().level.author);
    AnalyticsHelper::StartStageEvent(stage, noFunnelLevel);
    CommonLog::MarrowbyStage::SetStageName(stage);
    clearInfoLogger = New<CommonLog::ClearInfoLogger>();
    clearInfoLogger->StartProcessWith(0, true, Rounded(Param().level.seconds), CreateMissionInfos(controller->Goals()));
}

/// One that has had no end must not be saved at a pause.
void Match3DPlayPage::DropLog()
{
    const Ref<CommonLog::ClearInfoLogger> former = std::exchange(clearInfoLogger, nullptr);
    if (!former) return;
    CommonLog::CommonLogEventSender::Unregister(*former);
    LogHelper::UsedItemLog.clear(); // nor must the next level tell of what went into it
}

void Match3DPlayPage::EndLog(bool isWin)
{
    const Ref<CommonLog::ClearInfoLogger> logger = std::exchange(clearInfoLogger, nullptr);
    if (!logger) return;
    const int given = Rounded(Param().level.seconds);
    if (isWin) logger->SetNarrowness(given > 0 ? ToHundredths(double(Rounded(Param().level.seconds - controller->TimeLeft())) / given) : 0);
    else if (controller->WhyLost().isTrayFull) logger->SetFailReason("use_all_space");
    else
    {
        logger->SetNarrowness(GetFailNarrowness(Param().level.goals, controller->Goals()));
        logger->SetFailReason("time_over");
    }
    for (std::string& item : std::exchange(LogHelper::UsedItemLog, {})) logger->AddUsedItem(std::move(item));
    logger->FinishProcessWith(isWin ? CommonLog::WinInfo::WIN : CommonLog::WinInfo::FAIL, 0, Rounded(controller->TimeLeft()),
                              CreateMissionInfos(controller->Goals()), 0);
    AnalyticsHelper::EndStageEvent(isWin, 0, 0, noFunnelLevel);
}

}
