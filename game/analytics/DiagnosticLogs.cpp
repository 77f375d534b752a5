/*
 * Sends events, connection steps and failed checks to analytics, and tells testers where a check
 * failed. Named events pass through SendCustomLog, which also adds them to the testers' log. A
 * failed check reaches testers in one of two ways: by an error line that the hook on the logger
 * knows by its shape, or by a direct call to ShowAssertToTester. The hook and the loading time
 * logger are set up before the first scene.
 */
#include "engine/core/Program.h"
#include "engine/core/Threads.h"
#include "engine/device/AndroidBridge.h"
#include "game/analytics/LogHelper.h"
#include "game/analytics/TesterLog.h"
#include "game/data/Define.h"
#include "game/data/SavedValue.h"
#include "game/levels/CurrentGameData.h"
#include "match3/model/Tile.h"
#include "match3/play/GameState.h"
#include "match3/play/PlayGameController.h"
#include "platform/analytics/commonlog/StartTimeLoggers.h"
#include "platform/analytics/core/AnalyticsHelper.h"
#include "platform/analytics/core/AnalyticsUtils.h"
#include "ui_framework/pages/PageManager.h"

using namespace Custom;
namespace Analytics = Q7NPlatform::AnalyticsBase;

namespace
{

[[clang::no_destroy]] Ref<Q7NModule::CommonLog::LoadingTimeLogger> loadingTimeLogger;
int connectionLogCount = 1;

// The text is taken by value because the posted work runs later, when the caller's view may be
// gone; whether to show it is decided only then.
void ShowAssertToTester(std::string where)
{
    Threads::Post([where]
    {
        if (Define::IsTesting() && !Program::IsQuitting()) LogHelper::OnAssertOfTester(where);
    });
}

const AtStart beginsTheGamesLogs(StartStage::BeforeFirstScene, []
{
    loadingTimeLogger = New<Q7NModule::CommonLog::LoadingTimeLogger>();
    Q7NLogger::OnSendAllowedLog.Add([](LogLevel level, std::string_view line)
    {
        constexpr std::string_view mark = "[ERROR]_(";
        // "[ERROR]_(Shop.Buy) no coins" yields "Shop.Buy". Without the mark, begin is npos and the
        // second search finds nothing, so checking end is enough.
        const size_t begin = line.find(mark), end = line.find(") ", begin);
        if (level == LogLevel::Error && end != line.npos) ShowAssertToTester(std::string(line.substr(0, end).substr(begin + mark.size())));
    });
});

}

void LogHelper::SendLoadingTime()
{
    if (loadingTimeLogger) loadingTimeLogger->SendLog();
}

void LogHelper::SendCustomLog(std::string_view eventName, Analytics::EventValues ps)
{
    std::string line(eventName);
    // Must come before the values are moved away below. Outside testing the line holds the name
    // alone.
    if (Define::IsTesting())
        for (const Analytics::EventValue& value : ps) line += " / " + value.ToString();
    Analytics::AnalyticsHelper::LogEvent(eventName, std::move(ps));
    TesterLog::Add(line, TesterLog::Kind::Custom);
}

void LogHelper::SendConnectionLog(std::string_view eventName)
{
    static SavedValue<bool> isSent{"DID_SEND_TOS_AGREE", OnPhone};
    if (eventName == "TOS_Agreed")
    {
        // TOS_Agreed goes out once, as the saved flag outlasts the run; other steps are sent each
        // time, numbered from 1 in every run.
        if (isSent()) return;
        isSent = true;
    }
    Q7NLogger::Log("connection_step {}: {}", connectionLogCount, eventName);
    SendCustomLog("connection_step", {eventName, float(Monotonic::Seconds()), connectionLogCount++});
}

void LogHelper::SendVerboseLog(std::string_view message, bool usedMemory)
{
    const bool hasPhone = Service<AndroidPlugin>::IsInstalled(); // a popup can be shown without one
    if (usedMemory && hasPhone) Q7NLogger::Log("{0} | [memory] :: used:{1}MB", message, Vorteq::Profile::UsedMemory());
    else Q7NLogger::Log(message);
}

void LogHelper::SendAssertLog(std::string_view where, std::string_view msg, bool sendCrashlyticsLog)
{
    // The error's "(where) " shape is what the logger's hook looks for, so the direct call is
    // needed only when no error is logged.
    if (sendCrashlyticsLog) Q7NLogger::LogError("({}) {}", where, msg);
    else ShowAssertToTester(std::string(where));
}

void LogHelper::SendAssertLogAndRecordVerboseLog(std::string_view where, std::string_view msg, bool sendCrashlyticsLog)
{
    try
    {
        // An ordinary log and not an error, or the hook could show testers the same place a second
        // time.
        if (sendCrashlyticsLog) Q7NLogger::Log("({}) {}", where, msg);
        // Both stay empty when no level is being played.
        Analytics::EventValue state, lockedTiles;
        if (const Controller controller = CurrentGameData::PlayController())
        {
            state = NameOf(controller->GetCurrentStateIndex());
            lockedTiles = std::ranges::count_if(controller->PlayingTiles(),
                                                [](const Tile* tile) { return tile->IsLocked() || tile->IsLockedDrop(); });
        }
        SendCustomLog("custom_assert", {where, CurrentPageName(), state, lockedTiles, CurrentGameData::LevelIndex(), PageChanges,
                                        Analytics::AnalyticsUtils::TruncateText(msg, ParamMaxLength)});
    }
    catch (const std::exception& failure)
    {
        // Collecting the details can itself throw; then only the exception's type and the place
        // are sent, and testers are still told below.
        SendCustomLog("custom_assert_error", {ShortName(typeid(failure)), where});
    }
    ShowAssertToTester(std::string(where));
}

bool LogHelper::Validate(bool condition, std::string_view message, Q7NPlatform::Diagnostics::Q7NResult<>& result)
{
    // Cleared first, so a result that was used before does not keep an old failure.
    result = {};
    if (condition) return true;
    SendAssertLog("validate", message);
    Q7NLogger::LogError(message);
    result = {Q7NPlatform::Diagnostics::Q7NResultType::Fail, std::string(message)};
    return false;
}

std::vector<std::string> LogHelper::GetSplit99Length(std::string_view str)
{
    return Analytics::AnalyticsUtils::Slices(str, ParamMaxLength);
}

std::optional<std::string> LogHelper::CurrentPageName()
{
    const auto* page = Q7NModule::Thimbrel::PageManager::CurrentPage().Get();
    // The name of the page's own class, which VerifiedWhere compares with "LevelPage" and
    // "PlayPage"; renaming either class changes the logged places.
    return page ? std::optional<std::string>(ShortName(typeid(*page))) : std::nullopt;
}
