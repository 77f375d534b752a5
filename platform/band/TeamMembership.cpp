// The player and the teams: which there are, and how he gets into one and out of it.
#include "foundation/logging/Q7NLogger.h"
#include "platform/band/Q7NChatServerConnector.h"
#include "platform/band/Q7NTeamServerConnector.h"
#include "platform/band/TeamDBController.h"
#include "platform/band/TeamLog.h"

namespace Q7NPlatform::Band
{

using Diagnostics::Assertion, Diagnostics::Q7NLogger;
using Engine::Monotonic, Engine::Task;
using Chat = Q7NChatServerConnector;
using Server = Q7NTeamServerConnector;

namespace
{

void LogCache(std::string_view operation, std::string_view what, double secondsLeft)
{
    Q7NLogger::Log("TeamDBController :: {} :: {}, Caching will expire after {} sec..", operation, what, int(secondsLeft));
}

/// It did not come, or could not be read: the server may have done what it was asked.
bool IsAnswerLost(DBErrorCode error) { return error == DBErrorCode::UnknownError; }

}

// Keeps one team, the last one read without an error, with the time at which it goes stale. A
// different teamId, forceUpdate or a stale entry leads to the server, and an answer with an error
// leaves the old entry in place.
Task<DBResult<Team>> TeamDBController::GetTeamInfoAsync(std::string teamId, bool forceUpdate)
{
    if (!IsTeamDBValid()) co_return DBResult<Team>(DBErrorCode::NoInternetConnection);
    Assertion::Check(!teamId.empty(), "TeamDBController :: GetTeamInfoAsync :: teamId is null or empty");
    // The stored time is the end of the span: read at second 100 with a span of 60, the team is
    // served until second 160, and at second 130 the log says 30. The clock is monotonic, so
    // setting the phone's clock does not move that end.
    if (!forceUpdate && cachedTeamInfo.second.UId == teamId && Monotonic::Seconds() < cachedTeamInfo.first)
    {
        LogCache("GetTeamInfoAsync", "return cached results", cachedTeamInfo.first - Monotonic::Seconds());
        co_return cachedTeamInfo.second;
    }
    DBResult<Team> result = co_await Server::GetTeamInfoAsync(teamId);
    if (!result.HasError())
    {
        const double span = band->TeamInfoCachingTimeSpan().TotalSeconds();
        cachedTeamInfo = {Monotonic::Seconds() + span, result.data};
        LogCache("GetTeamInfoAsync", "update cache", span);
    }
    Q7NLogger::Log("TeamDBController :: GetTeamInfoAsync :: teamId: {}, error: {}", teamId, Engine::NameOf(result.error));
    co_return std::move(result);
}

// What is cached comes from SearchTeamAsync and has already lost the teams that have blacklisted
// the player. A hit is judged by time alone: country and maxCount are not compared, and
// forceUpdate is the way past it.
Task<DBResult<std::vector<Team>>> TeamDBController::GetTeamListAsync(std::optional<std::string> country, int maxCount, bool forceUpdate)
{
    if (!IsTeamDBValid()) co_return DBResult<std::vector<Team>>(DBErrorCode::NoInternetConnection);
    if (!forceUpdate && Monotonic::Seconds() < cachedTeamList.first)
    {
        LogCache("GetTeamListAsync", "return cached results", cachedTeamList.first - Monotonic::Seconds());
        co_return cachedTeamList.second;
    }
    auto result = co_await SearchTeamAsync("", std::move(country), maxCount);
    if (!result.HasError())
    {
        const double span = band->TeamListCachingTimeSpan().TotalSeconds();
        cachedTeamList = {Monotonic::Seconds() + span, result.data};
        LogCache("GetTeamListAsync", "update cache", span);
    }
    Q7NLogger::Log("TeamDBController :: GetTeamListAsync :: error: {}", Engine::NameOf(result.error));
    co_return std::move(result);
}

Task<DBResult<std::vector<Team>>> TeamDBController::SearchTeamAsync(std::string teamName, std::optional<std::string> country, int maxCount)
{
    if (!IsTeamDBValid()) co_return DBResult<std::vector<Team>>(DBErrorCode::NoInternetConnection);
    auto result = co_await Server::GetTeamListAsync({country.value_or(band->CurrentLocale()), std::move(teamName)}, maxCount);
    // The filter runs after maxCount has been applied for, so the list may be shorter than asked:
    // of ten teams, two with the player in their BlackList, eight are left.
    std::erase_if(result.data, [](const Team& team) { return std::ranges::count(team.BlackList, Band::MyUserId()) != 0; });
    co_return std::move(result);
}

Task<DBResult<Team>> TeamDBController::GetTeamByUIdAsync(std::string teamUId)
{
    if (!IsTeamDBValid()) co_return DBResult<Team>(DBErrorCode::NoInternetConnection);
    Assertion::Check(!teamUId.empty(), "TeamDBController :: GetTeamByUIdAsync :: teamUId is null or empty");
    co_return co_await Server::GetTeamByUIdAsync(std::move(teamUId));
}

// The create call yields only its error here. The team itself comes from UpdateMyInfoAsync, which
// has to run before teamData is compared, logged, handed to the band and returned.
Task<DBResult<Team>> TeamDBController::CreateMyTeamAsync(std::string teamName, std::string teamDesc, int badgeIndex, int minLevel,
                                                         bool isClosed)
{
    if (!IsTeamDBValid()) co_return DBResult<Team>(DBErrorCode::NoInternetConnection);
    if (HasTeam()) co_return DBResult<Team>(DBErrorCode::AlreadyHasJoinedTeam);
    const auto error = (co_await Server::CreateTeamAsync({*band, teamName, std::move(teamDesc), isClosed, minLevel, badgeIndex})).error;
    if (error != DBErrorCode::None && error != DBErrorCode::AlreadyHasJoinedTeam && !IsAnswerLost(error)) co_return DBResult<Team>(error);
    co_await UpdateMyInfoAsync();
    // When only the answer was lost, the team is there all the same. Or he has joined one on another phone.
    const bool isMine = HasTeam() && band->Rank == MemberRank::Leader && teamData.Name == teamName;
    // With a lost answer, a player who now leads a team of the name he typed has created it, and
    // all goes on as after a success. If he does not, the error of the create call goes back.
    if (error != DBErrorCode::None && !isMine) co_return DBResult<Team>(error);
    SendNotice(ChatSubType::Join, band->GetMemberJoinedSystemMessage(Band::MyUserName()));
    SendTeamLog(TeamLogAction::Create, teamData);
    band->AfterCreateMyTeam(teamData);
    co_return teamData;
}

// The create call does not tell whether he was let in or has to wait, so his own member record is
// read afterwards. Its rank picks between the two endings below.
Task<DBResult<>> TeamDBController::JoinTeamAsync(std::string teamId, std::string enteredFrom)
{
    if (!IsTeamDBValid()) co_return DBErrorCode::NoInternetConnection;
    if (HasTeam()) co_return DBErrorCode::AlreadyHasJoinedTeam;
    Assertion::Check(!teamId.empty(), "TeamDBController :: JoinTeamAsync :: teamId is null or empty");
    const DBResult<> joined = co_await Server::CreateTeamMemberAsync({*band, teamId});
    // AlreadyExistUID is open as well: he may stand in this team or in another, and only his
    // record can tell.
    const bool mayHaveWorked = IsAnswerLost(joined.error) || joined.error == DBErrorCode::AlreadyExistUID;
    if (joined.HasError() && !mayHaveWorked) co_return joined;
    const auto [error, member] = co_await Server::GetMyTeamMemberInfoAsync();
    if (error != DBErrorCode::None && error != DBErrorCode::NotExistUserID) isMyDataKnown = false; // the team may have him all the same
    const bool isThere = member.TeamId == teamId || std::ranges::count(member.PendingTeamList, teamId) != 0;
    if (joined.HasError() && !isThere)
    {
        if (member.Rank >= MemberRank::Member) co_await UpdateMyInfoAsync(); // he has joined another one on another phone
        co_return joined;
    }
    if (error != DBErrorCode::None) co_return error;
    if (!Assertion::Check(member.Rank != MemberRank::None, "TeamDBController :: JoinTeamAsync : Unknown rank"))
        co_return DBErrorCode::UnknownError;
    if (member.Rank == MemberRank::Awaiting)
    {
        // This coroutine is started and not awaited, so it may outlive the join. It captures
        // nothing, because captures live in the lambda object, while parameters taken by value are
        // kept by the coroutine itself. The chat is entered before the request is posted there.
        static constexpr auto ask = [](std::string teamId, std::string text) -> Task<>
        {
            co_await Chat::EnterTeamChatAsync(teamId);
            co_await Chat::SendChatAsync(teamId, Band::MyUserId(), Band::MyUserName(), ChatType::JoinRequest, text);
        };
        ask(teamId, band->GetJoinRequestSystemMessage(Band::MyUserName())).Start();
        pendingTeamIdList.push_back(teamId);
        // Sent as an error code although the request has been placed, so a caller has to tell it
        // from a failure.
        co_return DBErrorCode::PendingJoinRequest;
    }
    // The refresh comes first because the log takes teamData, which has to be the new team by
    // then.
    co_await UpdateMyInfoAsync();
    SendNotice(ChatSubType::Join, band->GetMemberJoinedSystemMessage(Band::MyUserName()));
    SendTeamLog(TeamLogAction::Join, teamData, enteredFrom);
    co_return DBErrorCode::None;
}

Task<DBResult<>> TeamDBController::EditTeamAsync(int badgeIndex, std::string description, bool isClosed, int minLevel)
{
    if (!IsTeamDBValid()) co_return DBErrorCode::NoInternetConnection;
    if (!HasTeam()) co_return DBErrorCode::UserNotJoinTeam;
    const DBResult<> edited = co_await Server::UpdateTeamAsync({*band, description, isClosed, minLevel, badgeIndex});
    if (edited.HasError()) co_return edited;
    // The accepted values are copied in without reading the team again; a refused edit returns
    // before this and changes nothing. The request got a copy of the description, so it can still
    // be moved from.
    teamData.BadgeIndex = badgeIndex;
    teamData.Description = std::move(description);
    teamData.IsClosed = isClosed;
    teamData.MinLevel = minLevel;
    SendTeamLog(TeamLogAction::Edit, teamData);
    OnMyDataChanged(); // the team above the chat would keep its old badge
    co_return DBErrorCode::None;
}

// Whatever is told to others goes out while band and teamData still describe the old team. The
// refresh at the end replaces them, and moved further up it would leave no rank, team id or team
// for the notices, the chat and the log.
Task<DBResult<>> TeamDBController::LeaveTeamAsync()
{
    if (!IsTeamDBValid()) co_return DBErrorCode::NoInternetConnection;
    if (!HasTeam()) co_return DBErrorCode::UserNotJoinTeam;
    const auto [error, newLeaderName] = co_await Server::DeleteTeamMemberAsync({*band, Band::MyUserId(), false});
    if (error != DBErrorCode::None)
    {
        co_await UpdateMyInfoAsync(); // when only the answer was lost, he has left all the same
        co_return HasTeam() ? error : DBErrorCode::None;
    }
    co_await DeleteHeartMessage(Band::MyUserId());
    SendNotice(ChatSubType::Leave, band->GetMemberLeftSystemMessage(Band::MyUserName()));
    // The rank is still the one he left with. A leader who is succeeded causes three notices: that
    // he left, that the leader left, and who follows. With no name in the answer only the first
    // goes out.
    if (band->Rank == MemberRank::Leader && !newLeaderName.empty())
    {
        SendNotice(ChatSubType::Leave, band->GetTeamLeaderLeftSystemMessage());
        SendNotice(ChatSubType::Leave, band->GetUserBecomeNewLeaderSystemMessage(newLeaderName));
    }
    Chat::LeaveTeamChatAsync(band->MyTeamId).Start();
    SendTeamLog(TeamLogAction::Leave, teamData);
    if (!co_await UpdateMyInfoAsync()) // he has left, though nobody can confirm it
    {
        // Takes the next refresh number and marks it as the newest, so that this forgetting ranks
        // after the refreshes numbered before it.
        newestNews = ++askedRefreshes;
        ForgetTeam();
        OnMyDataChanged();
    }
    co_return DBErrorCode::None;
}

// Not a coroutine: the ids are moved into the request and the connector's task is handed back as
// it is. Neither band nor teamData is changed here.
Task<DBResult<>> TeamDBController::ChangeLeaderAsync(std::string teamUId, std::string userUId)
{
    Assertion::Check(!teamUId.empty(), "TeamDBController :: ChangeLeaderAsync :: teamUId is null or empty");
    Assertion::Check(!userUId.empty(), "TeamDBController :: ChangeLeaderAsync :: userUId is null or empty");
    return Server::ChangeLeaderAsync({std::move(teamUId), std::move(userUId)});
}

// The name is set on the phone before anything is sent. A player without a team keeps the new one,
// although UserNotJoinTeam comes back; with a team, a refusal by the server restores the old one.
Task<DBResult<>> TeamDBController::ChangeNameAsync(std::string userName)
{
    if (!IsTeamDBValid()) co_return DBErrorCode::NoInternetConnection;
    Assertion::Check(!userName.empty(), "TeamDBController :: ChangeNameAsync :: userName is null or empty");
    // A team that is not known yet would bring the old name back. Who has none yet gets his at once.
    if (!isMyDataKnown && !co_await UpdateMyInfoAsync() && IsMyUserExist()) co_return DBErrorCode::UnknownError;
    const std::string before = Band::MyUserName();
    Band::SetMyUserName(userName);
    OnMyDataChanged();
    if (!HasTeam()) co_return DBErrorCode::UserNotJoinTeam;
    // The score update carries the user name beside level and crowns. It reads the name from the
    // band, so built before SetMyUserName it would send the old one.
    const DBResult<> changed = co_await Server::UpdateTeamMemberScoreAsync(TeamServer::TeamMemberScoreUpdateRequest(*band));
    if (changed.HasError()) Band::SetMyUserName(before); // as his mates go on seeing him
    else if (TeamMember* const me = teamData.Members.Find(Band::MyUserId())) me->UserName = userName;
    OnMyDataChanged();
    co_return changed;
}

}
