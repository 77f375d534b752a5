/*
 * Carries out the game's requests to the team server and turns each answer into a DBResult with a
 * DBErrorCode. Each public method hands a path and a request to AskTeamServer, either directly
 * when it wants data back or through TellTeamServer when the code alone matters. AskTeamServer
 * sends them through the one shared client once Band is ready, and CodeOf translates a refusal's
 * text by means of the table for that path. Nothing here repeats a failed request, so that is left
 * to the caller.
 */
#include "platform/band/Q7NTeamServerConnector.h"

#include "foundation/logging/Q7NLogger.h"
#include "platform/backend/Q7KXBackend.h"

namespace Q7NPlatform::Band
{

using namespace TeamServer;
using Engine::Task;
using Talvor::Q7KXCommon::ErrorCode, Talvor::Q7KXCommon::Q7KXBackend, Talvor::Q7KXCommon::RequestBody;

namespace
{

/// Why a request to this path is refused. The texts are the server's, with all that is uneven in them.
using TeamReasons = std::map<std::string_view, DBErrorCode>;

// Looks up the refusal texts of one path. The reference stays good after the return because the
// table is static.
const TeamReasons& ReasonsOf(std::string_view path)
{
    using enum DBErrorCode;
    // Kept by path, since one text can mean different things: "already a registered member." is
    // AlreadyExistUID for /teams/members/create but AlreadyHasJoinedTeam for
    // /teams/members/updateRank. Texts match to the letter, capitals and final dots included:
    // /teams/update says "user not found", /teams/members/read says "user not found.".
    static const std::map<std::string_view, TeamReasons> reasons{
        {"/teams/list", {{"Invalid input", InvalidInput}}},
        {"/teams/create",
         {{"Invalid input", InvalidInput},
          {"Error Some teams have already joined", AlreadyHasJoinedTeam},
          {"Error in Create New Team", ServerError}}},
        {"/teams/update",
         {{"invalid input", InvalidInput},
          {"user not found", NotExistUserID},
          {"not authorized", NoAuthority},
          {"team id not matched", NotExistTeamID},
          {"Error updateTeam", ServerError}}},
        {"/teams/read", {{"Invalid input", InvalidInput}, {"Team Not Found", NotExistTeamID}}},
        {"/teams/members/create",
         {{"invalid input", InvalidInput},
          {"invalid type (Open or Private)", InvalidInput},
          {"team not found", NotExistTeamID},
          {"x-consumer-username is null", NotExistUserID},
          {"already a registered member.", AlreadyExistUID},
          {"There is a limit on the number of team members.", TeamIsFull},
          {"user level smaller than the required level", LevelIsNotEnough},
          {"user is included in the blacklist.", KickedMemberID},
          {"error in createMember", ServerError}}},
        {"/teams/members/updateScore",
         {{"invalid input", InvalidInput},
          {"team not found", NotExistTeamID},
          {"user not found", NotExistUserID},
          {"error in updateMemberScore", ServerError}}},
        {"/teams/members/updateRank",
         {{"invalid input", InvalidInput},
          {"invalid input : Only Member or Co-Leader can be entered in the rank field", InvalidInput},
          {"team not found", NotExistTeamID},
          {"There is a limit on the number of team members.", TeamIsFull},
          {"user not found", NotExistUserID},
          {"already a registered member.", AlreadyHasJoinedTeam},
          {"not authorized", NoAuthority},
          {"not a member of the team.", UserNotJoinTeam},
          {"error in updateMemberRank", ServerError}}},
        {"/teams/members/updateMetaData",
         {{"invalid input", InvalidInput}, {"user not found", NotExistUserID}, {"error in updateMemberMetaData", ServerError}}},
        {"/teams/members/delete",
         {{"invalid input", InvalidInput},
          {"user not found.", NotExistUserID},
          {"not authorized", NoAuthority},
          {"error in deleteMember", ServerError},
          {"error in getTeamScoreByMembers", ServerError}}},
        {"/teams/members/read",
         {{"invalid input", InvalidInput}, {"user not found.", NotExistUserID}, {"error in readMember", ServerError}}},
        {"/teams/members/refuseJoin",
         {{"invalid input", InvalidInput},
          {"not authorized", NoAuthority},
          {"not awaiting user", NotAwaitingUser},
          {"server error", ServerError}}},
        {"/teams/getTeamByUId",
         {{"Invalid input", InvalidInput}, {"firebase team not found", FirebaseTeamNotFound}, {"user in team", AlreadyHasJoinedTeam}}},
        {"/teams/changeLeader",
         {{"invalid input", InvalidInput},
          {"not authorized", NoAuthority},
          {"not awaiting user", NotAwaitingUser},
          {"server error", ServerError}}}};
    // at() throws std::out_of_range for a path without an entry. As CodeOf comes here only after a
    // refusal, a new path that lacks one would work until the server first says no.
    return reasons.at(path);
}

// The client that all requests share, made at the first call. The address and the timeout are read
// at that moment, so a later change to either does not reach it.
Q7KXBackend& TeamBackend()
{
    // no_destroy keeps the client from being torn down when the program's statics are destroyed at
    // exit.
    [[clang::no_destroy]] static const auto client =
        Engine::New<Q7KXBackend>(Talvor::Q7KXCommon::BackendOptions{.name = "Q7NTeamServerConnector",
                                                                    .rootUrl = Band::TeamServerURL(),
                                                                    .timeoutSec = float(BandConfig.TimeOutSec()),
                                                                    .trace = Talvor::Q7KXCommon::BackendOptions::Trace::Connector});
    return *client;
}

// Turns the outcome of a call into the code that callers see. For /teams/members/create, a
// ServerError with "There is a limit on the number of team members." becomes TeamIsFull; any other
// failure, whatever its text, becomes UnknownError.
DBErrorCode CodeOf(std::string_view path, ErrorCode error, const std::string& reason)
{
    if (error == ErrorCode::None) return DBErrorCode::None;
    // Only ErrorCode::ServerError counts as a refusal whose reason is worth looking up. It is not
    // the same as DBErrorCode::ServerError, which stands for certain texts in the table.
    if (error != ErrorCode::ServerError) return DBErrorCode::UnknownError;
    const TeamReasons& reasons = ReasonsOf(path);
    const auto found = reasons.find(reason);
    return found == reasons.end() ? DBErrorCode::UnknownError : found->second;
}

// The path and the request are taken by value, so that the coroutine owns them while it waits. The
// operation is a bare pointer that is still read after the wait, so pass a string literal.
template <class T> Task<DBResult<T>> AskTeamServer(const char* operation, std::string path, RequestBody request)
{
    DBResult<T> result(DBErrorCode::UnknownError); // without a session nothing is sent
    // Asked before TeamBackend() is touched, so the client is not built from the settings until
    // Band is ready.
    if (Band::IsReady())
    {
        // The path is copied here and not moved, because CodeOf needs it after the answer.
        const auto [error, reason, reply] = co_await TeamBackend().CallRestApi<T>(path, std::move(request));
        // The reply is dereferenced only after a success; otherwise the data is a default T, which
        // the callers below may still read.
        result = DBResult<T>(CodeOf(path, error, reason), error == ErrorCode::None ? *reply : T());
    }
    // Reached by every outcome, also when nothing was sent. ToString gives the code's name only.
    Diagnostics::Q7NLogger::Log("Q7NTeamServerConnector :: {} :: result:{}", operation, result.ToString());
    co_return result;
}

/// For requests whose answer says no more than that they were carried out.
Task<DBResult<>> TellTeamServer(const char* operation, std::string path, RequestBody request)
{
    // Converting DBResult<Response> to DBResult<> keeps the code and drops the body.
    co_return co_await AskTeamServer<Response>(operation, std::move(path), std::move(request));
}

}

Task<DBResult<std::vector<Team>>> Q7NTeamServerConnector::GetTeamListAsync(TeamListRequest request, int maxCount)
{
    const auto [error, reply] = co_await AskTeamServer<TeamListResponse>("GetTeamListAsync", "/teams/list", request);
    // Converted after a failure too, then from a default reply, so look at the code before taking
    // an empty list to mean that there are no teams.
    co_return DBResult(error, ToTeams(reply, maxCount));
}

Task<DBResult<Team>> Q7NTeamServerConnector::GetTeamInfoAsync(std::string teamId)
{
    const auto [error, reply] =
        co_await AskTeamServer<TeamReadInfoResponse>("GetTeamInfoAsync", "/teams/read", TeamReadInfoRequest{std::move(teamId)});
    // After a failure the caller gets a Team with a blank UId, which counts as no team.
    co_return DBResult(error, error == DBErrorCode::None ? ToTeam(reply) : Team());
}

Task<DBResult<Team>> Q7NTeamServerConnector::GetTeamByUIdAsync(std::string teamId)
{
    const auto [error, reply] =
        co_await AskTeamServer<TeamResponse>("GetTeamByUIdAsync", "/teams/getTeamByUId", GetTeamByUIdRequest{std::move(teamId)});
    co_return DBResult(error, error == DBErrorCode::None ? ToTeam(reply.team) : Team());
}

Task<DBResult<std::string>> Q7NTeamServerConnector::CreateTeamAsync(TeamCreateRequest request)
{
    const auto [error, reply] = co_await AskTeamServer<TeamCreateResponse>("CreateTeamAsync", "/teams/create", request);
    co_return DBResult(error, reply.teamId);
}

Task<DBResult<TeamMember>> Q7NTeamServerConnector::GetMyTeamMemberInfoAsync()
{
    const auto [error, reply] = co_await AskTeamServer<TeamMemberReadInfoResponse>("GetMyTeamMemberInfoAsync", "/teams/members/read",
                                                                                   RequestBody::OfJson(Engine::JsonObject()));
    // The member is filled from a default reply after a failure, so it means something only when
    // the code is None.
    co_return DBResult(error, ToMember(reply.member));
}

Task<DBResult<std::string>> Q7NTeamServerConnector::DeleteTeamMemberAsync(TeamMemberDeleteRequest request)
{
    const auto [error, reply] = co_await AskTeamServer<TeamMemberDeleteResponse>("DeleteTeamMemberAsync", "/teams/members/delete", request);
    co_return DBResult(error, reply.newLeaderName);
}

Task<DBResult<>> Q7NTeamServerConnector::UpdateTeamAsync(TeamUpdateRequest request)
{
    // No coroutine of its own: it returns TellTeamServer's task, which holds its own path and
    // body. The methods below do the same.
    return TellTeamServer("UpdateTeamAsync", "/teams/update", request);
}
Task<DBResult<>> Q7NTeamServerConnector::ChangeLeaderAsync(TeamChangeLeaderRequest request)
{
    return TellTeamServer("ChangeLeaderAsync", "/teams/changeLeader", request);
}
Task<DBResult<>> Q7NTeamServerConnector::CreateTeamMemberAsync(TeamMemberCreateRequest request)
{
    // Refusals that a player can run into have codes of their own here: LevelIsNotEnough,
    // TeamIsFull, or KickedMemberID for one on the blacklist.
    return TellTeamServer("CreateTeamMemberAsync", "/teams/members/create", request);
}
Task<DBResult<>> Q7NTeamServerConnector::RefuseJoinAsync(RefuseJoinRequest request)
{
    // When the player is no longer waiting, the server's "not awaiting user" arrives as
    // NotAwaitingUser.
    return TellTeamServer("RefuseJoinAsync", "/teams/members/refuseJoin", request);
}
Task<DBResult<>> Q7NTeamServerConnector::UpdateTeamMemberScoreAsync(TeamMemberScoreUpdateRequest request)
{
    return TellTeamServer("UpdateTeamMemberScoreAsync", "/teams/members/updateScore", request);
}
Task<DBResult<>> Q7NTeamServerConnector::UpdateTeamMemberRankAsync(TeamMemberRankUpdateRequest request)
{
    return TellTeamServer("UpdateTeamMemberRankAsync", "/teams/members/updateRank", request);
}
Task<DBResult<>> Q7NTeamServerConnector::UpdateTeamMemberMetaDataAsync(TeamMemberMetaDataUpdateRequest request)
{
    return TellTeamServer("UpdateTeamMemberMetaDataAsync", "/teams/members/updateMetaData", request);
}

}
