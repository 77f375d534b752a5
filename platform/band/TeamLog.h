#pragma once

#include "platform/band/Records.h"

namespace Q7NPlatform::Band
{

NAMED_ENUM(TeamLogAction, Join, Leave, Decline, Kick, Promote, Edit, Create, Chat, Ask_Lives, Help, Team_reward)

/// Reports "User_Teamevent". The last value says from where he joined, or whom he sent away.
void SendTeamLog(TeamLogAction action, const Team& team, const std::string& actionFrom = "");

}
