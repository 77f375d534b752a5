#include "game/app/AppUpdateAssistant.h"

#include "engine/core/GuardEach.h"
#include "engine/device/Phone.h"
#include "game/analytics/NamedFailure.h"
#include "game/data/SavedValue.h"
#include "game/Prelude.h"
#include "platform/core/Profile.h"

static SavedValue<std::string> lastUpdatedVersion{"LAST_APP_UPDATED_VERSION_CODE", OnPhone};

std::string AppUpdateAssistant::LastUpdatedVersion()
{
    return lastUpdatedVersion.IsStored() ? lastUpdatedVersion() : Vorteq::Profile::InstallVersion();
}

void AppUpdateAssistant::OnAppUpdated()
{
    const std::string running = Phone::Get().AppVersion();
    if (running == LastUpdatedVersion()) return;
    const Version last(LastUpdatedVersion()), current(running);
    Q7NLogger::Log("AppUpdateAssistant.OnAppUpdated :: App Updated from {} to {}", last.ToString(), current.ToString());
    if (current < last)
        Q7NLogger::LogError("(AppUpdateAssistant.OnAppUpdated) Last Version({}) is upper than Current Version({})!!", last.ToString(),
                            current.ToString());
    GuardEach(UpdateHandlers.Answers(), [&](const Update& update)
    {
        ReportFailure("AppUpdateAssistant.OnAppUpdated", [&] { update.Tell(last, current); }, [&](const std::exception& failure)
        { return fmt::format("{} On {}'s OnAppUpdated Process...", ShortName(typeid(failure)), NameOf(update.Handler)); });
    });
    lastUpdatedVersion = running;
}

void AppUpdateAssistant::TestOnAppUpdated(std::string_view prevVersion, std::string_view thisVersion)
{
    for (const Update& update : UpdateHandlers.Answers()) update.Tell(Version(prevVersion), Version(thisVersion));
}
