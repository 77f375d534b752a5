/*
 * Collects testers' log lines in static lists that last for the run, one for all lines and one for
 * each prefixed kind, and shows one list at a time in a popup.
 */
#include "game/analytics/CustomLogDrawer.h"

#include "engine/text/Text.h"
#include "game/data/Define.h"
#include "game/Prelude.h"

REGISTER(CustomLogDrawer)

[[clang::no_destroy]] static std::map<CustomLogDrawer::LogType, std::vector<std::string>> drawerLines; // the oldest first

void CustomLogDrawer::AddLog(std::string_view message, LogType type)
{
    if (!Define::IsTesting()) return;
    const std::string_view prefix = type == LogType::Custom      ? "(Custom) "
                                    : type == LogType::Marrowby  ? "(Marrowby) "
                                    : type == LogType::PushAlarm ? "(Alarm Register) "
                                                                 : "";
    // None and All have no prefix and go only to the full list; otherwise a line of type All would
    // be stored there twice.
    if (!prefix.empty()) drawerLines[type].emplace_back(message);
    // The argument also stores the line, so taking this log out would leave the full list empty.
    Q7NLogger::Log("[CustomLogger] {}", drawerLines[LogType::All].emplace_back(fmt::format("{}{}", prefix, message)));
}

void CustomLogDrawer::OnWillEnter()
{
    if (Define::IsTesting()) ShowCustomLog();
    else Close();
}

std::vector<CustomLogDrawer::Sample> CustomLogDrawer::Samples() const
{
    return {Sample({}, [] { Vorteq::Profile::SetUserLv(Vorteq::Profile::ENABLE_CHEAT); })};
}

void CustomLogDrawer::ShowLines(LogType type)
{
    const std::vector<std::string>& lines = drawerLines[type];
    std::string text;
    // Counts down, so three lines come out as [3], [2], [1].
    for (size_t number = lines.size(); number > 0; --number) text += fmt::format("[{0}] {1}\n", number, lines[number - 1]);
    logText->SetText(std::move(text));
}
