#pragma once

#include "engine/core/Task.h"
#include "platform/band/TeamProtocol.h"

namespace Q7NPlatform::Band
{

/// The client of the team server. It never throws; without an answer that can be read the code is UnknownError.
struct Q7NTeamServerConnector
{
    static Engine::Task<DBResult<std::vector<Team>>> GetTeamListAsync(TeamServer::TeamListRequest request, int maxCount);
    static Engine::Task<DBResult<Team>> GetTeamInfoAsync(std::string teamId); // with its members
    static Engine::Task<DBResult<Team>> GetTeamByUIdAsync(std::string teamId);
    static Engine::Task<DBResult<std::string>> CreateTeamAsync(TeamServer::TeamCreateRequest request); // the new team's id
    static Engine::Task<DBResult<>> UpdateTeamAsync(TeamServer::TeamUpdateRequest request);
    static Engine::Task<DBResult<>> ChangeLeaderAsync(TeamServer::TeamChangeLeaderRequest request);

    static Engine::Task<DBResult<TeamMember>> GetMyTeamMemberInfoAsync(); // NotExistUserID for who has nothing to do with any team
    static Engine::Task<DBResult<>> CreateTeamMemberAsync(TeamServer::TeamMemberCreateRequest request); // joins, or asks to
    static Engine::Task<DBResult<>> RefuseJoinAsync(TeamServer::RefuseJoinRequest request);
    static Engine::Task<DBResult<>> UpdateTeamMemberScoreAsync(TeamServer::TeamMemberScoreUpdateRequest request);
    static Engine::Task<DBResult<>> UpdateTeamMemberRankAsync(TeamServer::TeamMemberRankUpdateRequest request);
    static Engine::Task<DBResult<>> UpdateTeamMemberMetaDataAsync(TeamServer::TeamMemberMetaDataUpdateRequest request);
    static Engine::Task<DBResult<std::string>> DeleteTeamMemberAsync(TeamServer::TeamMemberDeleteRequest request); // the new leader's name
};

}
