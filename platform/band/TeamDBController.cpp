#include "platform/band/TeamDBController.h"

#include "engine/core/Words.h"
#include "engine/store/Store.h"
#include "foundation/logging/Q7NLogger.h"
#include "platform/account/TalvorHelper.h"
#include "platform/band/Q7NChatServerConnector.h"
#include "platform/band/Q7NTeamServerConnector.h"
#include "platform/core/PlayerPrefsUtil.h"
#include "platform/network/NetworkChecker.h"

namespace Q7NPlatform::Band
{

using Core::PlayerPrefsUtil, Diagnostics::Q7NLogger, Talvor::TalvorHelper;
using Engine::Ref, Engine::Task;
using Q7NModule::Network::GlobalNetworkChecker;
using Chat = Q7NChatServerConnector;

namespace
{

constexpr const char* takenHeartsKey = "Q7NBand_TakenHearts";
constexpr size_t keptHeartIds = 200;

}

void TeamDBController::Initialize(Ref<Band> given)
{
    if (std::exchange(isInitialized, true)) return;
    band = std::move(given);
    accountId = Band::MyUserId();
    Chat::Init(band);
    GlobalNetworkChecker::SetCheckerWithEngineDefault(5, 2, 600);

    Chat::HeartsReceived.Add(*this, &TeamDBController::OnHeartsReceived);
    Chat::KickedRequested.Add(*this, [this]
    {
        Chat::LeaveTeamChatAsync(band->MyTeamId).Start();
        UpdateMyInfoAsync().Start();
    });
    Chat::TeamInvited.Add(*this, [this](const std::string&) { UpdateMyInfoAsync().Start(); });
    Chat::ChatMessageAdded.Add(*this, &TeamDBController::OnChatMessageAdded);
    Chat::ChatMessageDeleted.Add(*this, [this](const std::string& id)
    {
        std::erase_if(chats, [&](const ChatMessage& each) { return each.UId == id; });
        OnMyChatValueChanged.ThrottleInvoke();
    });
    Chat::ChatMessageListUpdated.Add(*this, [this](std::vector<ChatMessage> messages)
    {
        chats = std::move(messages);
        OnMyChatValueChanged.ThrottleInvoke();
    });
    Chat::HeartCountRaised.Add(*this, &TeamDBController::OnHeartCountRaised);
    Chat::ConnectionChanged.Add(*this, &TeamDBController::OnSocketStatusChanged);
    GlobalNetworkChecker::OnNetworkStateChanged.Add(*this, [this](bool reachable)
    {
        isConnected = reachable;
        OnConnectionChanged.ThrottleInvoke(reachable);
        CatchUp().Start();
    });
    TalvorHelper::OnCompleteInit.Add(*this, [this](auto, auto) { CatchUp().Start(); });
    TalvorHelper::OnCompleteSocialLogin.Add(*this, [this](auto, auto) { OnAccountChanged(); });
    TalvorHelper::OnCompleteResolveDuplicateLogin.Add(*this, [this](auto, auto) { OnAccountChanged(); });
    Base::ApplicationEventHelper::AddListener(*this);
}

void TeamDBController::Clear()
{
    if (!std::exchange(isInitialized, false)) return;
    GlobalNetworkChecker::OnNetworkStateChanged.Remove(*this);
    const auto leave = [this](auto&... events) { (events.Remove(*this), ...); };
    leave(Chat::HeartsReceived, Chat::KickedRequested, Chat::TeamInvited, Chat::ChatMessageAdded, Chat::ChatMessageDeleted,
          Chat::ChatMessageListUpdated, Chat::HeartCountRaised, Chat::ConnectionChanged, TalvorHelper::OnCompleteInit,
          TalvorHelper::OnCompleteSocialLogin, TalvorHelper::OnCompleteResolveDuplicateLogin);
    Chat::Disconnect();
    Base::ApplicationEventHelper::RemoveListener(*this);
    isConnected = isMyDataKnown = false;
    chats.clear();
    teamData = {};
}

Band& TeamDBController::GetBand() const
{
    [[clang::no_destroy]] static const auto none = Engine::New<Band>();
    return band ? *band : *none;
}

bool TeamDBController::Initialized() const { return isInitialized && TalvorHelper::IsReady(); }
bool TeamDBController::IsSocketConnected() const { return Chat::Connected(); }
bool TeamDBController::HasTeam() const { return !Engine::IsBlank(teamData.UId); }
bool TeamDBController::IsMyUserExist() const { return !Engine::IsBlank(Band::MyUserName()); }
bool TeamDBController::IsPendingTeamId(const std::string& teamId) const { return std::ranges::count(pendingTeamIdList, teamId) != 0; }

// ---- what the servers tell

Task<bool> TeamDBController::UpdateMyInfoAsync()
{
    if (!IsTeamDBValid()) co_return false;
    const auto [error, member] = co_await Q7NTeamServerConnector::GetMyTeamMemberInfoAsync();
    if (error != DBErrorCode::None && error != DBErrorCode::NotExistUserID)
    {
        Q7NLogger::LogWarning("TeamDBController :: UpdateMyInfoAsync : GetMyTeamMemberInfoAsync failed, error: {}", Engine::NameOf(error));
        co_return false;
    }
    if (error == DBErrorCode::NotExistUserID) Chat::ClearTeamChatCache();
    else FollowMember(member);
    if (member.Rank >= MemberRank::Member)
    {
        pendingTeamIdList.clear();
        band->MyTeamId = member.TeamId;
        if (const auto [failure, team] = co_await Q7NTeamServerConnector::GetTeamInfoAsync(member.TeamId); failure == DBErrorCode::None)
        {
            teamData = team;
            band->MyTeamName = team.Name;
        }
        ConnectChatRoom();
    }
    else if (error == DBErrorCode::NotExistUserID || member.Rank == MemberRank::Awaiting) // one without any rank says nothing
    {
        ForgetTeam();
        band->Rank = member.Rank;
        pendingTeamIdList = member.PendingTeamList;
    }
    isMyDataKnown = true;
    OnMyDataChanged();
    co_return true;
}

/// After a start without a network or an account, as soon as there are both.
Task<> TeamDBController::CatchUp()
{
    if (isMyDataKnown || !co_await UpdateMyInfoAsync()) co_return;
    co_await UpdateMyScoreAsync(band->CurrentLevel());
}

void TeamDBController::FollowMember(const TeamMember& member)
{
    band->Rank = member.Rank;
    if (!Engine::IsBlank(member.UserName)) Band::SetMyUserName(member.UserName);
    band->Level = member.Level;
    band->Crown = member.Crown;
    band->HelpCount = member.HelpCount;
}

void TeamDBController::ForgetTeam()
{
    band->MyTeamId = band->MyTeamName = "";
    band->Rank = MemberRank::None;
    teamData = {};
    chats.clear();
}

void TeamDBController::OnMyDataChanged()
{
    if (Diagnostics::Assertion::Check(!Band::MyUserId().empty(), "TeamDBController :: OnMyDataChanged MyData.UId can't be null"))
        OnMyDataValueChanged(MyData(), teamData);
}

/// Another account has other mates.
void TeamDBController::OnAccountChanged()
{
    if (std::exchange(accountId, Band::MyUserId()) == Band::MyUserId()) return;
    ForgetTeam();
    pendingTeamIdList.clear();
    isMyDataKnown = false;
    if (Chat::Connected()) Chat::ConnectAsync().Start();
    UpdateMyInfoAsync().Start();
}

void TeamDBController::OnSocketStatusChanged(bool isThere)
{
    if (!isThere) return OnSocketDisconnectedAction();
    if (band->EnableHeartSystem()) Chat::CheckHeartMessageAsync().Start();
    ConnectChatRoom();
    OnSocketConnectedAction();
}

void TeamDBController::ConnectChatRoom(bool isForced)
{
    static constexpr auto enter = [](std::string teamId, bool isForced) -> Task<>
    {
        co_await Chat::EnterTeamChatAsync(teamId, isForced);
        co_await Chat::RequestAllChatLogAsync(teamId, isForced);
    };
    for (const std::string& id : pendingTeamIdList) Chat::EnterTeamChatAsync(id).Start();
    if (!band->MyTeamId.empty()) enter(band->MyTeamId, isForced).Start();
}

void TeamDBController::OnChatMessageAdded(ChatMessage message)
{
    if (message.UId.empty()) return Q7NLogger::LogWarning("TeamDBController :: OnChatMessageAdded chatMessage.UId can't be null");
    if (std::ranges::count(chats, message.UId, &ChatMessage::UId) != 0) return; // the history had it
    chats.push_back(std::move(message));
    OnMyChatValueChanged.ThrottleInvoke();
}

void TeamDBController::OnHeartCountRaised(std::string requestUserId, std::string senderUserId)
{
    const ChatMessage* found = GetHeartMessage(requestUserId);
    if (!found) return;
    const auto request = chats.begin() + (found - chats.data());
    if (std::ranges::count(request->HeartSenderIdList, senderUserId) != 0) return;
    request->HeartSenderIdList.push_back(std::move(senderUserId));
    if (request->HeartSenderIdList.size() >= HeartsForARequest) chats.erase(request);
    OnMyChatValueChanged.ThrottleInvoke();
}

/// The server sends a life until it is told that it was taken. So which were taken is written together with what they became, and
/// only then it is told.
void TeamDBController::OnHeartsReceived(std::vector<Heart> hearts)
{
    static constexpr auto confirm = [](std::vector<std::string> ids) -> Task<>
    {
        if (co_await Engine::Store::Main().WhenSaved()) co_await Chat::HeartMessageReceiveOk(ids);
    };
    auto taken = PlayerPrefsUtil::GetObject<std::vector<std::string>>(takenHeartsKey).value_or(std::vector<std::string>());
    std::vector<std::string> ids;
    for (const Heart& heart : hearts)
    {
        if (!heart.Id.empty())
        {
            ids.push_back(heart.Id);
            if (std::ranges::count(taken, heart.Id) != 0) continue;
            taken.push_back(heart.Id);
        }
        band->AfterReceiveHeart(heart);
    }
    if (ids.empty()) return;
    if (taken.size() > keptHeartIds) taken.erase(taken.begin(), taken.end() - keptHeartIds);
    PlayerPrefsUtil::SetObject(takenHeartsKey, taken);
    confirm(std::move(ids)).Start();
}

const ChatMessage* TeamDBController::GetHeartMessage(const std::string& userId) const
{
    const auto found = std::ranges::find_if(chats, [&](const ChatMessage& each)
    { return each.Type == ChatType::HeartRequest && each.SenderId == userId; });
    return found == chats.end() ? nullptr : &*found;
}

void TeamDBController::DeleteHeartMessage(const std::string& userId)
{
    if (const ChatMessage* request = GetHeartMessage(userId)) Chat::DeleteChatAsync(band->MyTeamId, request->UId).Start();
}

void TeamDBController::SendNotice(ChatSubType kind, std::string text)
{
    Chat::SendChatAsync(band->MyTeamId, Band::MyUserId(), Band::MyUserName(), ChatType::System, std::move(text), kind).Start();
}

}
