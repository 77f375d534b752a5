// The player and his mates: their ranks, the chat, and the lives that they give one another.
#include "engine/core/Patience.h"
#include "foundation/logging/Q7NLogger.h"
#include "platform/band/Q7NChatServerConnector.h"
#include "platform/band/Q7NTeamServerConnector.h"
#include "platform/band/TeamDBController.h"
#include "platform/band/TeamLog.h"

namespace Q7NPlatform::Band
{

using Diagnostics::Assertion, Diagnostics::Q7NLogger;
using Engine::Task;
using Chat = Q7NChatServerConnector;
using Server = Q7NTeamServerConnector;

namespace
{

constexpr double lifeEchoWait = 2; // seconds

DBErrorCode SentOrFailed(bool wasSent) { return wasSent ? DBErrorCode::None : DBErrorCode::TransactionFail; }

}

// Shared by promoting and demoting. The server decides first; only after its consent is the local
// copy changed, and only if the member is in it. A promotion is logged, a demotion is not.
Task<DBResult<>> TeamDBController::ChangeRank(std::string_view operation, std::string memberId, MemberRank rank)
{
    if (!IsTeamDBValid()) co_return DBErrorCode::NoInternetConnection;
    Assertion::Check(!memberId.empty(), fmt::format("TeamDBController :: {} :: memberId is null or empty", operation));
    const DBResult<> changed = co_await Server::UpdateTeamMemberRankAsync({*band, memberId, rank});
    if (changed.HasError()) co_return changed;
    if (TeamMember* member = teamData.Members.Find(memberId)) member->Rank = rank;
    if (rank == MemberRank::CoLeader) SendTeamLog(TeamLogAction::Promote, teamData);
    co_return changed;
}

Task<DBResult<>> TeamDBController::PromoteMemberAsync(std::string memberId)
{
    return ChangeRank("PromoteMemberAsync", std::move(memberId), MemberRank::CoLeader);
}

Task<DBResult<>> TeamDBController::DemoteMemberAsync(std::string memberId)
{
    return ChangeRank("DemoteMemberAsync", std::move(memberId), MemberRank::Member);
}

Task<DBResult<>> TeamDBController::KickMemberAsync(std::string memberId, std::string memberName)
{
    if (!IsTeamDBValid()) co_return DBErrorCode::NoInternetConnection;
    Assertion::Check(!memberId.empty(), "TeamDBController :: KickMemberAsync :: memberId is null or empty");
    Assertion::Check(!memberName.empty(), "TeamDBController :: KickMemberAsync :: memberName is null or empty");
    // The chat hears nothing and the local team stays as it is until the server has removed him.
    const DBResult<> kicked = co_await Server::DeleteTeamMemberAsync({*band, memberId, true});
    if (kicked.HasError()) co_return kicked;
    Chat::KickAsync(band->MyTeamId, memberId).Start();
    // His open request for lives goes too, else it would still stand in the chat for his former
    // mates to answer.
    DeleteHeartMessage(memberId).Start();
    SendNotice(ChatSubType::Kicked, band->GetMemberKickedOutSystemMessage(memberName, Band::MyUserName()));
    const bool wasKnown = teamData.Members.Remove(memberId);
    SendTeamLog(TeamLogAction::Kick, teamData, memberId); // with the count as it was
    // Counted down only if he was in the local list: with 10 members the log says 10 and then 9
    // remain, but for an unknown id the count stays 10.
    if (wasKnown) --teamData.CurrentMemberCount;
    OnMyDataChanged(); // the team above the chat would still count him
    co_return DBErrorCode::None;
}

Task<DBResult<>> TeamDBController::AcceptJoinRequestAsync(ChatMessage request)
{
    if (!IsTeamDBValid()) co_return DBErrorCode::NoInternetConnection;
    // Copied, because MyTeamId may change while this waits for the servers, and the messages below
    // must go to one and the same team.
    const std::string teamId = band->MyTeamId;
    const DBResult<> accepted = co_await Server::UpdateTeamMemberRankAsync({*band, request.SenderId, MemberRank::Member});
    // These two errors mean that the request is obsolete: the server does not know him, or he has
    // a team already. The chat is then told no and the message deleted, yet the error is returned.
    // Other errors leave the message, so accepting can be tried again.
    const bool isGone = accepted.error == DBErrorCode::NotExistUserID || accepted.error == DBErrorCode::AlreadyHasJoinedTeam;
    if (accepted.HasError() && !isGone) co_return accepted;
    co_await Chat::ResponsePrivateTeamEnterAsync(teamId, request.SenderId, !isGone);
    co_await Chat::DeleteChatAsync(teamId, request.UId);
    if (isGone) co_return accepted;
    // The first notice bears the newcomer's name, so that his game hears of it.
    co_await Chat::SendChatAsync(teamId, request.SenderId, request.Sender, ChatType::System,
                                 band->GetMemberAcceptedSystemMessage(request.Sender, Band::MyUserName()), ChatSubType::AcceptJoin);
    co_await Chat::SendChatAsync(teamId, Band::MyUserId(), Band::MyUserName(), ChatType::System,
                                 band->GetMemberJoinedSystemMessage(request.Sender), ChatSubType::Join);
    co_return DBErrorCode::None;
}

Task<DBResult<>> TeamDBController::DeclineJoinRequestAsync(ChatMessage request)
{
    if (!IsTeamDBValid()) co_return DBErrorCode::NoInternetConnection;
    const DBResult<> refused = co_await Server::RefuseJoinAsync({request.SenderId, band->MyTeamId});
    // Else he would wait on, and nobody could see him.
    if (refused.HasError() && refused.error != DBErrorCode::NotAwaitingUser) co_return refused;
    // Also reached with NotAwaitingUser: the message is stale then and goes as after a success,
    // but the caller still gets that error.
    Chat::ResponsePrivateTeamEnterAsync(band->MyTeamId, request.SenderId, false).Start();
    Chat::DeleteChatAsync(band->MyTeamId, request.UId).Start();
    SendTeamLog(TeamLogAction::Decline, teamData);
    co_return refused;
}

Task<DBResult<>> TeamDBController::UploadMyTeamMemberMetaDataAsync()
{
    // Checked one by one instead of with IsTeamDBValid, so that the caller learns which condition
    // is lacking.
    if (!isConnected) co_return DBErrorCode::NoInternetConnection;
    if (!Initialized()) co_return DBErrorCode::NotInitialized;
    if (band->MyTeamId.empty()) co_return DBErrorCode::UserNotJoinTeam;
    co_return co_await Server::UpdateTeamMemberMetaDataAsync(TeamServer::TeamMemberMetaDataUpdateRequest(*band));
}

Task<DBResult<>> TeamDBController::UpdateMyScoreAsync(int score1, int score2)
{
    if (!IsTeamDBValid()) co_return DBErrorCode::NoInternetConnection;
    // band takes the score before the check for a team, so it is kept for a player without one,
    // too. UpdateMyScoreAsync(40) sets Level to 40 and leaves Crown alone, because the default -1
    // is below 0.
    band->Level = score1;
    if (score2 >= 0) band->Crown = score2;
    // HasTeam goes by teamData, not by MyTeamId, so a member whose team has not been read yet ends
    // here; CatchUp therefore refreshes first.
    if (!HasTeam()) co_return DBErrorCode::UserNotJoinTeam;
    TeamServer::TeamMemberScoreUpdateRequest request(*band);
    request.score1 = score1;
    co_return co_await Server::UpdateTeamMemberScoreAsync(request);
}

Task<bool> TeamDBController::ManuallyConnectSocketAsync()
{
    if (isSocketConnecting || !Initialized())
    {
        Q7NLogger::LogWarning("TeamDBController :: ManuallyConnectSocketAsync rejected, {}",
                              isSocketConnecting ? "already called" : "Initialized false");
        co_return false;
    }
    Q7NLogger::Log("TeamDBController :: ManuallyConnectSocketAsync connecting...");
    // Held during the wait, so that a second call meanwhile is rejected instead of connecting in
    // parallel. It is lowered right after the await, before the result is looked at, so a failed
    // attempt can be repeated.
    isSocketConnecting = true;
    const bool isThere = co_await Chat::ConnectAsync();
    isSocketConnecting = false;
    Q7NLogger::Log("TeamDBController :: ManuallyConnectSocketAsync connecting result:{}", isThere ? "True" : "False");
    co_return isThere;
}

bool TeamDBController::ManuallyDisconnectSocketAsync() const
{
    if (isSocketConnecting) Q7NLogger::Log("TeamDBController :: ManuallyDisconnectSocketAsync");
    return false;
}

void TeamDBController::RequestAllChatLog() { EnterMyTeamChat(true); }

Task<DBResult<>> TeamDBController::SendNormalChatMessageAsync(std::string message)
{
    if (!IsTeamDBValid()) co_return DBErrorCode::NoInternetConnection;
    if (!HasTeam()) co_return DBErrorCode::UserNotJoinTeam;
    if (!co_await Chat::SendChatAsync(band->MyTeamId, Band::MyUserId(), Band::MyUserName(), ChatType::Normal, std::move(message)))
        co_return DBErrorCode::TransactionFail;
    SendTeamLog(TeamLogAction::Chat, teamData);
    co_return DBErrorCode::None;
}

Task<DBResult<>> TeamDBController::SendChatMessageAsync(std::string teamId, std::string userId, std::string userName, ChatType type,
                                                        std::string message, ChatSubType subType)
{
    if (!IsTeamDBValid()) co_return DBErrorCode::NoInternetConnection;
    // Team and sender come from the caller, so unlike SendNormalChatMessageAsync this asks for no
    // team of his own, and it logs nothing.
    co_return SentOrFailed(
        co_await Chat::SendChatAsync(std::move(teamId), std::move(userId), std::move(userName), type, std::move(message), subType));
}

Task<DBResult<>> TeamDBController::DeleteChatMessageAsync(std::string teamId, std::string chatId)
{
    if (!IsTeamDBValid()) co_return DBErrorCode::NoInternetConnection;
    co_return SentOrFailed(co_await Chat::DeleteChatAsync(std::move(teamId), std::move(chatId)));
}

Task<DBResult<>> TeamDBController::RequestHeartAsync()
{
    if (!IsTeamDBValid()) co_return DBErrorCode::NoInternetConnection;
    if (!HasTeam()) co_return DBErrorCode::UserNotJoinTeam;
    // GetHeartMessage takes the first request of a sender. Were the former one left, lives meant
    // for the new one would be counted on it.
    DeleteHeartMessage(Band::MyUserId()).Start();
    if (!co_await Chat::RequestHeartAsync(band->MyTeamId, band->GetHeartRequestSystemMessage(Band::MyUserName())))
        co_return DBErrorCode::TransactionFail; // as a success it would cost him hours until he may ask again
    SendTeamLog(TeamLogAction::Ask_Lives, teamData);
    band->AfterRequestHeart();
    co_return DBErrorCode::None;
}

Task<DBResult<>> TeamDBController::SendHeartAsync(ChatMessage heartMessage)
{
    if (!IsTeamDBValid()) co_return DBErrorCode::NoInternetConnection;
    if (!HasTeam()) co_return DBErrorCode::UserNotJoinTeam;
    // The server drops a life that nobody needs any more, or a second one; it must not be rewarded.
    const ChatMessage* const request = GetHeartMessage(heartMessage.SenderId);
    // OnHeartCountRaised erases a request at its fifth life, so a missing one is reported as full.
    // The pointer must not be used after the first co_await, since chats may have changed by then.
    if (!request) co_return DBErrorCode::ReachMaxHeartSendCount;
    if (std::ranges::count(request->HeartSenderIdList, Band::MyUserId()) != 0) co_return DBErrorCode::AlreadySendHeart;
    isHeartRaised = false; // before it is sent, for the answer may be quick
    if (!co_await Chat::SendHeartAsync(band->MyTeamId, heartMessage.SenderId)) co_return DBErrorCode::TransactionFail;
    // OnHeartCountRaised sets the flag when the chat reports his life; this waits at most 2
    // seconds for it.
    co_await Engine::AtMost(lifeEchoWait, [this] { return isHeartRaised; });
    if (!isHeartRaised)
    {
        Q7NLogger::LogWarning("TeamDBController :: SendHeartAsync : TimeoutException");
        // Without that report he counts his life himself. A request with 2 givers then has 3, and
        // a report that comes late finds his id in the list and changes nothing.
        OnHeartCountRaised(heartMessage.SenderId, Band::MyUserId());
        Chat::EnterTeamChatAsync(band->MyTeamId, true).Start();
    }
    ++band->HelpCount;
    // The request is built from band, so HelpCount must be raised before it.
    Server::UpdateTeamMemberMetaDataAsync(TeamServer::TeamMemberMetaDataUpdateRequest(*band)).Start();
    SendTeamLog(TeamLogAction::Help, teamData);
    // This comes last, so only a life that was sent gets here; the earlier returns skip it.
    band->AfterSendHeart();
    co_return DBErrorCode::None;
}

void TeamDBController::SendLogForTeamRewardAction(const std::string& teamRewardEvent)
{
    SendTeamLog(TeamLogAction::Team_reward, teamData, teamRewardEvent);
}

}
