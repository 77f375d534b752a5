/*
 * Keeps the player's team, chat and open join requests in step with two servers and hands changes
 * on to listeners. Initialize hooks the handlers up to chat, network and account events, and Clear
 * undoes that; the handlers use band unchecked, so they depend on Initialize having set it. News
 * about membership leads to UpdateMyInfoAsync, which asks the team server, writes band and
 * teamData and tells OnMyDataValueChanged. News about messages changes chats directly and tells
 * OnMyChatValueChanged. Refreshes can overlap, so two counters, askedRefreshes and newestNews,
 * decide which answer may still write.
 */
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

using Core::PlayerPrefsUtil, Diagnostics::Assertion, Diagnostics::Q7NLogger, Talvor::TalvorHelper;
using Engine::Ref, Engine::Task;
using Q7NModule::Network::GlobalNetworkChecker;
using Chat = Q7NChatServerConnector;

namespace
{

constexpr const char* takenHeartsKey = "Q7NBand_TakenHearts";
// Ids are appended, so the oldest stand in front: of 203 the first three go. An id that has
// dropped out would count as new if its life came again.
constexpr size_t keptHeartIds = 200;

}

void TeamDBController::Initialize(Ref<Band> given)
{
    if (std::exchange(isInitialized, true)) return;
    // A null Band is reported and replaced by a fresh one, so the handlers can use band without a
    // check.
    band = Assertion::Check(bool(given), "TeamDBController :: Initialize : band is null") ? std::move(given) : Engine::New<Band>();
    accountId = Band::MyUserId();
    Chat::Init(band);
    GlobalNetworkChecker::SetCheckerWithEngineDefault(5, 2, 600);

    Chat::OnlineHeartReceived.Add(*this, &TeamDBController::OnOnlineHeartReceived);
    Chat::OfflineHeartReceived.Add(*this, &TeamDBController::OnOfflineHeartReceived);
    Chat::KickedRequested.Add(*this, &TeamDBController::OnKicked);
    Chat::TeamInvited.Add(*this, &TeamDBController::OnTeamInvited);
    Chat::ChatMessageAdded.Add(*this, &TeamDBController::OnChatMessageAdded);
    Chat::ChatMessageDeleted.Add(*this, &TeamDBController::OnChatMessageRemoved);
    Chat::ChatMessageListUpdated.Add(*this, &TeamDBController::OnChatMessageListUpdated);
    Chat::HeartCountRaised.Add(*this, &TeamDBController::OnHeartCountRaised);
    Chat::SocketStatusChanged.Add(*this, &TeamDBController::OnSocketStatusChanged);
    GlobalNetworkChecker::OnNetworkStateChanged.Add(*this, [this](bool reachable)
    {
        // This must be set before CatchUp, because IsTeamDBValid reads it and would turn the
        // refresh away.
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
    // The fold calls Remove on one event after another, though their types differ. It runs before
    // Disconnect, so a status change raised by that no longer reaches OnSocketStatusChanged.
    const auto leave = [this](auto&... events) { (events.Remove(*this), ...); };
    leave(Chat::OnlineHeartReceived, Chat::OfflineHeartReceived, Chat::KickedRequested, Chat::TeamInvited, Chat::ChatMessageAdded,
          Chat::ChatMessageDeleted, Chat::ChatMessageListUpdated, Chat::HeartCountRaised, Chat::SocketStatusChanged,
          TalvorHelper::OnCompleteInit, TalvorHelper::OnCompleteSocialLogin, TalvorHelper::OnCompleteResolveDuplicateLogin);
    Chat::Disconnect();
    Base::ApplicationEventHelper::RemoveListener(*this);
    isConnected = isMyDataKnown = hasBeenConnected = false;
    chats.clear();
    teamData = {};
}

Band& TeamDBController::GetBand() const
{
    // Callers that come before Initialize share this one empty Band. It is not destroyed at exit,
    // so late callers during shutdown still find it.
    [[clang::no_destroy]] static const auto none = Engine::New<Band>();
    return band ? *band : *none;
}

bool TeamDBController::Initialized() const { return isInitialized && Band::IsReady(); }
bool TeamDBController::IsSocketConnected() const { return Chat::Connected(); }
bool TeamDBController::HasTeam() const { return !Engine::IsBlank(teamData.UId); }
bool TeamDBController::IsMyUserExist() const { return !Engine::IsBlank(Band::MyUserName()); }
bool TeamDBController::IsPendingTeamId(const std::string& teamId) const { return std::ranges::count(pendingTeamIdList, teamId) != 0; }

// ---- what the servers tell

Task<bool> TeamDBController::UpdateMyInfoAsync()
{
    if (!IsTeamDBValid()) co_return false;
    // Each question takes the next number, and an answer older than newestNews writes nothing. If
    // 4 and 5 are under way and 5 answers first, newestNews becomes 5 and the answer to 4 is
    // dropped, since 4 < 5.
    const int question = ++askedRefreshes;
    const auto [error, member] = co_await Q7NTeamServerConnector::GetMyTeamMemberInfoAsync();
    if (question < newestNews) co_return isMyDataKnown;
    // NotExistUserID is an answer, not a failure: it leads to the branch that forgets the team.
    // Other errors leave the state as it was and do not raise newestNews, so an older question
    // still under way may yet answer.
    if (error != DBErrorCode::None && error != DBErrorCode::NotExistUserID)
    {
        Q7NLogger::LogWarning("TeamDBController :: UpdateMyInfoAsync : GetMyTeamMemberInfoAsync failed, error: {}", Engine::NameOf(error));
        co_return false;
    }
    newestNews = question;
    if (error != DBErrorCode::NotExistUserID) FollowMember(member);
    if (member.Rank >= MemberRank::Member)
    {
        pendingTeamIdList.clear();
        // The former id is kept to tell a change of team: from t1 to t2 the chat is entered by
        // force, from no team to t2 or from t2 to t2 it is not.
        const std::string before = std::exchange(band->MyTeamId, member.TeamId);
        const auto [failure, team] = co_await Q7NTeamServerConnector::GetTeamInfoAsync(member.TeamId);
        if (question < newestNews) co_return isMyDataKnown; // he may have left it
        if (failure == DBErrorCode::None)
        {
            teamData = team;
            band->MyTeamName = team.Name;
        }
        EnterMyTeamChat(!before.empty() && before != member.TeamId); // he may have changed teams on another phone
    }
    else if (error == DBErrorCode::NotExistUserID || member.Rank == MemberRank::Awaiting) // one without any rank says nothing
    {
        ForgetTeam();
        pendingTeamIdList = member.PendingTeamList;
    }
    // Below Member the rank alone is enough. A member of t2 is known only when teamData is t2's;
    // if GetTeamInfoAsync failed and t1's data still stand there, this gives false and the next
    // CatchUp asks again.
    isMyDataKnown = member.Rank < MemberRank::Member || teamData.UId == member.TeamId; // his team may not have answered
    OnMyDataChanged();
    co_return isMyDataKnown;
}

/// After a start without a network or an account, as soon as there are both: until then a member counts as one without a team.
Task<> TeamDBController::CatchUp()
{
    // The refresh has to succeed first, because UpdateMyScoreAsync sends nothing unless teamData
    // names a team. Once isMyDataKnown is set, further calls do nothing, so several events may
    // start this.
    if (isMyDataKnown || !co_await UpdateMyInfoAsync()) co_return;
    co_await UpdateMyScoreAsync(band->CurrentLevel());
}

void TeamDBController::FollowMember(const TeamMember& member)
{
    // MyTeamId is not touched here, since UpdateMyInfoAsync must still compare the former id with
    // the new one.
    band->Rank = member.Rank;
    if (!Engine::IsBlank(member.UserName)) Band::SetMyUserName(member.UserName); // he keeps his name if the server has lost it
    band->Level = member.Level;
    band->Crown = member.Crown;
    band->HelpCount = member.HelpCount;
}

void TeamDBController::ForgetTeam()
{
    band->MyTeamId = band->MyTeamName = "";
    teamData = {};
    chats.clear();
    Chat::ClearTeamChatCache(); // or the next team's history would not be asked for
}

void TeamDBController::OnMyDataChanged()
{
    const User me = MyData();
    if (!Assertion::Check(!me.UId.empty(), "TeamDBController :: OnMyDataChanged MyData.UId can't be null")) return;
    Q7NLogger::Log("TeamDBController :: OnMyDataChanged userId: {}, teamId: {}", me.UId, me.TeamId);
    OnMyDataValueChanged.InvokeImmediately(me, teamData);
}

/// Another account has other mates.
void TeamDBController::OnAccountChanged()
{
    if (std::exchange(accountId, Band::MyUserId()) == Band::MyUserId()) return;
    // Raising both counters outdates the questions still open for the former account. With 6
    // asked, both become 7: the answer to 6 is dropped, and the refresh below asks as 8 and
    // counts.
    newestNews = ++askedRefreshes;
    ForgetTeam();
    pendingTeamIdList.clear();
    isMyDataKnown = false;
    if (Chat::HasLine()) Chat::ConnectAsync().Start();
    UpdateMyInfoAsync().Start();
}

void TeamDBController::OnSocketStatusChanged(bool isThere)
{
    Q7NLogger::Log("TeamDBController :: OnSocketStatusChanged : {}", isThere ? "Connected" : "Disconnected");
    if (!isThere) return OnSocketDisconnectedAction();
    if (band->EnableHeartSystem()) Chat::CheckHeartMessageAsync().Start();
    ConnectChatRoom();
    // While the line was down, nobody could tell him that a team has let him in or sent him away.
    if (std::exchange(hasBeenConnected, true)) UpdateMyInfoAsync().Start();
    OnSocketConnectedAction();
}

void TeamDBController::ConnectChatRoom()
{
    for (const std::string& id : pendingTeamIdList) Chat::EnterTeamChatAsync(id).Start();
    EnterMyTeamChat();
}

/// Forced, it reads what was said once more.
void TeamDBController::EnterMyTeamChat(bool isForced)
{
    // This coroutine is started and not awaited, so it may outlive the call. Parameters live in
    // its own frame, but captures would live in the lambda object; so the values are passed in and
    // nothing is captured.
    static constexpr auto enter = [](std::string teamId, bool isForced, bool wantsHistory) -> Task<>
    {
        co_await Chat::EnterTeamChatAsync(teamId, isForced);
        if (wantsHistory) co_await Chat::RequestAllChatLogAsync(teamId, isForced);
    };
    if (!band->MyTeamId.empty()) enter(band->MyTeamId, isForced, isForced || !TestOption.hasChatRequestTrouble).Start();
}

void TeamDBController::OnKicked()
{
    Q7NLogger::Log("TeamDBController :: OnKickedRequested kickedUserId: {}", Band::MyUserId());
    // The id has to be read before the refresh, which may run ForgetTeam and so empty MyTeamId.
    Chat::LeaveTeamChatAsync(band->MyTeamId).Start();
    UpdateMyInfoAsync().Start();
}

void TeamDBController::OnTeamInvited(std::string teamId)
{
    if (!Assertion::Check(!teamId.empty(), "TeamDBController :: OnTeamInvited : teamId can't be null or empty")) return;
    Q7NLogger::Log("TeamDBController :: OnTeamInvited teamId: {}", teamId);
    UpdateMyInfoAsync().Start();
}

void TeamDBController::OnChatMessageRemoved(std::string chatId)
{
    if (!Assertion::Check(!chatId.empty(), "TeamDBController :: OnChatMessageRemoved : chatId can't be null or empty")) return;
    const auto count = std::erase_if(chats, [&](const ChatMessage& each) { return each.UId == chatId; });
    Q7NLogger::Log("TeamDBController :: OnChatMessageRemoved chatId: {}, removeCount:{}", chatId, count);
    OnMyChatValueChanged.ThrottleInvoke();
}

void TeamDBController::OnChatMessageListUpdated(std::vector<ChatMessage> messages)
{
    Q7NLogger::Log("TeamDBController :: OnChatMessageListUpdated count: {}", messages.size());
    chats = std::move(messages);
    OnMyChatValueChanged.ThrottleInvoke();
}

void TeamDBController::OnChatMessageAdded(ChatMessage message)
{
    if (!Assertion::Check(!message.UId.empty(), "TeamDBController :: OnChatMessageAdded chatMessage.UId can't be null")) return;
    Q7NLogger::Log("TeamDBController :: OnChatMessageAdded message: {}", message.Message);
    // This stands before the duplicate check, so a notice that the history has already brought
    // still leads to a refresh.
    if (message.Type == ChatType::System && message.SenderId != Band::MyUserId()) UpdateMyInfoAsync().Start(); // somebody has come or gone
    if (std::ranges::count(chats, message.UId, &ChatMessage::UId) != 0) return; // the history had it
    chats.push_back(std::move(message));
    OnMyChatValueChanged.ThrottleInvoke();
}

void TeamDBController::OnHeartCountRaised(std::string requestUserId, std::string senderUserId)
{
    const bool isAskerKnown =
        Assertion::Check(!requestUserId.empty(), "TeamDBController :: OnHeartCountRaised : requestUserId is null or empty");
    const bool isGiverKnown =
        Assertion::Check(!senderUserId.empty(), "TeamDBController :: OnHeartCountRaised : senderUserId is null or empty");
    if (!isAskerKnown || !isGiverKnown) return;
    Q7NLogger::Log("TeamDBController :: OnHeartCountRaised requestUserId:{}, senderUserId: {}", requestUserId, senderUserId);
    const ChatMessage* found = GetHeartMessage(requestUserId);
    if (!found) return;
    // GetHeartMessage gives a const pointer into chats; its distance from data() yields the
    // iterator for changing and erasing the same element.
    const auto request = chats.begin() + (found - chats.data());
    if (std::ranges::count(request->HeartSenderIdList, senderUserId) != 0) return; // one life counts once, also when its news is late
    if (senderUserId == Band::MyUserId())
    {
        Q7NLogger::Log("TeamDBController :: OnHeartCountRaised : My heart raise request");
        // SendHeartAsync waits for this flag to learn that his own life has been counted.
        isHeartRaised = true;
    }
    request->HeartSenderIdList.push_back(std::move(senderUserId));
    // A request with four givers is full with the fifth and leaves the chat. The iterator must not
    // be used afterwards.
    if (request->HeartSenderIdList.size() >= HeartsForARequest) chats.erase(request);
    OnChatMessageListUpdated(std::move(chats));
}

void TeamDBController::OnOnlineHeartReceived(Heart heart)
{
    if (!Assertion::Check(!heart.SenderName.empty(), "TeamDBController :: OnOnlineHeartReceived : senderName can't be null or empty"))
        return;
    Q7NLogger::Log("TeamDBController :: OnOnlineHeartReceived senderName: {}", heart.SenderName);
    TakeHearts({std::move(heart)});
}

void TeamDBController::OnOfflineHeartReceived(std::vector<Heart> hearts)
{
    Q7NLogger::Log("TeamDBController :: OnHeartReceived Received heart count: {}", hearts.size());
    TakeHearts(std::move(hearts));
}

/// The server sends a life until it is told that it was taken. So which were taken is written together with what they became, and
/// only then it is told.
void TeamDBController::TakeHearts(std::vector<Heart> hearts)
{
    // If WhenSaved yields false, no confirmation goes out and the lives come again. If only the
    // confirmation gets lost, the stored ids keep them from being given a second time.
    static constexpr auto confirm = [](std::vector<std::string> ids) -> Task<>
    {
        if (co_await Engine::Store::Main().WhenSaved()) co_await Chat::HeartMessageReceiveOk(ids);
    };
    auto taken = PlayerPrefsUtil::GetObject<std::vector<std::string>>(takenHeartsKey).value_or(std::vector<std::string>());
    std::vector<std::string> ids;
    for (const Heart& heart : hearts)
    {
        const bool isNew = heart.Id.empty() || std::ranges::count(taken, heart.Id) == 0;
        // Suppose a is already in taken, and a, b and one without an id arrive. a is not given
        // again but confirmed once more; b is given, stored and confirmed; the one without an id
        // is given but can be neither stored nor confirmed. A new life that AfterReceiveHeart
        // turns down is skipped unconfirmed, so the server will send it again.
        if ((isNew && !band->AfterReceiveHeart(heart)) || heart.Id.empty()) continue;
        ids.push_back(heart.Id);
        if (isNew) taken.push_back(heart.Id);
    }
    if (ids.empty()) return; // to confirm nothing could cost him a life that comes just now
    if (taken.size() > keptHeartIds) taken.erase(taken.begin(), taken.end() - keptHeartIds);
    PlayerPrefsUtil::SetObject(takenHeartsKey, taken);
    confirm(std::move(ids)).Start();
}

const ChatMessage* TeamDBController::GetHeartMessage(const std::string& userId) const
{
    // The result points into chats, so it holds only until chats next changes and must not be kept
    // over a co_await. It is null when he has no open request.
    const auto found = std::ranges::find_if(chats, [&](const ChatMessage& each)
    { return each.Type == ChatType::HeartRequest && each.SenderId == userId; });
    return found == chats.end() ? nullptr : &*found;
}

Task<> TeamDBController::DeleteHeartMessage(std::string userId)
{
    if (const ChatMessage* request = GetHeartMessage(userId)) co_await Chat::DeleteChatAsync(band->MyTeamId, request->UId);
}

void TeamDBController::SendNotice(ChatSubType kind, std::string text)
{
    Chat::SendChatAsync(band->MyTeamId, Band::MyUserId(), Band::MyUserName(), ChatType::System, std::move(text), kind).Start();
}

}
