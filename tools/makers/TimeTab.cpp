/*
 * Adds a tab to the panel that moves the client's clock. The buttons and the number field go
 * through JumpTime, which adds to the one offset that ClientTime keeps in seconds, and the line
 * above them shows the resulting time.
 */
#include "game/Prelude.h"
#include "platform/time/ServerTime.h"
#include "ui_framework/makers/FennixManager.h"

using namespace Engine;
using namespace Q7NModule::Fennix;
using Q7NModule::TimeUtility::ClientTime, Q7NModule::TimeUtility::ServerTime;

/// As far as the seconds can be counted, about 68 years either way.
static void JumpTime(int minutes)
{
    using Seconds = std::numeric_limits<int>;
    // In 64 bits, as the product may not fit an int: 40 million minutes are 2.4 billion seconds,
    // which the clamp cuts to 2,147,483,647.
    const int64_t seconds = ClientTime::JumpSec() + int64_t(minutes) * 60;
    ClientTime::SetJumpSec(int(std::clamp<int64_t>(seconds, Seconds::min(), Seconds::max())));
    ClientTime::OnChangeTime();
}

static void ResetTime()
{
    ClientTime::SetJumpSec(0);
    ClientTime::OnResetTime();
}

/// Goes on with each second of the game, which may run slowly or stand still.
static std::function<std::string()> TickingClock()
{
    // Both values live on in the lambda: `next` starts at now, so the first call fills the text,
    // and calls within the same second give it back unchanged.
    return [next = Frame.Time, text = std::string()]() mutable
    {
        if (Frame.Time < next) return text;
        next = Frame.Time + 1;
        return text = ServerTime::Instance().GetClientTime().ToLocalTime().ToString("yyyy-MM-dd ddd HH:mm:ss");
    };
}

static const ListEntry timeTab(FennixManager::Tabs, 30, []
{
    return PanelTab{"Time Utility", []
    {
        std::vector<PanelButton> jumps;
        for (const auto& [name, minutes] : {std::pair("1 minute", 1), std::pair("10 minutes", 10), std::pair("1 hour", 60),
                                            std::pair("1 day", 1440), std::pair("1 week", 10080), std::pair("4 weeks", 40320)})
        {
            jumps.push_back({fmt::format("+ {}", name), [=] { JumpTime(minutes); }});
            jumps.push_back({fmt::format("- {}", name), [=] { JumpTime(-minutes); }});
        }
        jumps.push_back({"Reset", ResetTime});
        return std::vector{
            PanelRow::Info(TickingClock()),
            PanelRow::Number("Minutes to jump", JumpTime),
            PanelRow::Buttons(std::move(jumps)),
        };
    }};
});
