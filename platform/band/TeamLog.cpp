/*
 * Reports team events to analytics with the team's state packed into one text: three members of
 * levels 10, 20 and 30, minimum level 5 and open, give 3/60/5/Open.
 */
#include "platform/band/TeamLog.h"

#include "platform/analytics/core/AnalyticsHelper.h"
#include "platform/core/Profile.h"

namespace Q7NPlatform::Band
{

void SendTeamLog(TeamLogAction action, const Team& team, const std::string& actionFrom)
{
    int levels = 0;
    for (const auto& [id, member] : team.Members) levels += member.Level;
    const std::string state = fmt::format("{}/{}/{}/{}", team.CurrentMemberCount, levels, team.MinLevel, team.IsClosed ? "Closed" : "Open");
    AnalyticsBase::AnalyticsHelper::LogEvent(
        "User_Teamevent", {Engine::NameOf(action), team.Name, team.UId, state, Vorteq::Profile::LastStageName(), actionFrom});
}

}
