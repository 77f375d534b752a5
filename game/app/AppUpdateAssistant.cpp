#include "game/app/AppUpdateAssistant.h"

#include "engine/device/Phone.h"
#include "game/analytics/NamedFailure.h"
#include "game/data/PlayerPrefsHelper.h"
#include "game/Prelude.h"
#include "platform/core/Profile.h"

static constexpr std::string_view lastUpdatedVersionKey = "LAST_APP_UPDATED_VERSION_CODE";

std::string AppUpdateAssistant::LastUpdatedVersion()
{
    return PlayerPrefsHelper::GetString(lastUpdatedVersionKey, Vorteq::Profile::InstallVersion());
}

auto AppUpdateAssistant::Reporting(Handler handler, OnUpdated onUpdated) -> std::function<Telling>
{
    return [=](const Version& prevVersion, const Version& currentVersion, bool isTrial)
    {
        const auto tell = [&] { return onUpdated(prevVersion, currentVersion), true; };
        if (isTrial) return !Engine::Guard(tell);
        ReportFailure("AppUpdateAssistant.OnAppUpdated", tell, [&](const std::exception& failure)
        { return fmt::format("{} On {}'s OnAppUpdated Process...", Engine::ShortName(typeid(failure)), Engine::NameOf(handler)); });
        return false;
    };
}

void AppUpdateAssistant::OnAppUpdated()
{
    const std::string running = Engine::Phone::Get().AppVersion();
    if (running == LastUpdatedVersion()) return;
    const Version last(LastUpdatedVersion()), current(running);
    Q7NLogger::Log("AppUpdateAssistant.OnAppUpdated :: App Updated from {} to {}", last.ToString(), current.ToString());
    if (current < last)
        Q7NLogger::LogError("(AppUpdateAssistant.OnAppUpdated) Last Version({}) is upper than Current Version({})!!", last.ToString(),
                            current.ToString());
    UpdateHandlers.FirstAnswer(last, current, false);
    PlayerPrefsHelper::SetString(lastUpdatedVersionKey, running);
}
