#include "platform/band/Q7NChatServerConnector.h"

#include "engine/core/Patience.h"
#include "engine/core/Words.h"
#include "engine/net/SocketIo.h"
#include "foundation/logging/Q7NLogger.h"
#include "platform/account/TalvorHelper.h"

namespace Q7NPlatform::Band
{

using Diagnostics::Q7NLogger, Talvor::TalvorHelper;
using namespace Engine;
using Engine::Json; // not the namespace

namespace
{

constexpr std::array<std::string_view, 8> chatTypes{" ", "n", "s", "h", "j", "k", "e", "g"};
constexpr std::array<std::string_view, 7> chatSubTypes{"", "join", "leave", "kicked", "accept", "promote", "demote"};
constexpr double restAfterDismissal = 3; // seconds, after the server has ended the chat

template <class E, size_t N> E ValueIn(const std::array<std::string_view, N>& words, std::string_view word)
{
    const auto found = std::ranges::find(words, word);
    return E(found == words.end() ? 0 : found - words.begin());
}

struct ChatLogData
{
    std::string _id, teamId, type, subType, userId, userName, context, extra;
    std::vector<std::string> senders;
    DateTime createdAt;
    DESCRIBE_RECORD(ChatLogData, _id, teamId, type, subType, userId, userName, context, extra, senders, createdAt)
};

struct HeartData
{
    std::string _id, userId, senderName;
    DESCRIBE_RECORD(HeartData, _id, userId, senderName)
};

template <class T> T ReadChat(const Json& json)
{
    T data;
    FromJson(data, json);
    return data;
}

std::string TextOfChat(const Json& data, std::string_view name)
{
    const Json& text = Member(data, name);
    return text.is_string() ? std::string(text.get_string()) : "";
}

ChatMessage ToMessage(const ChatLogData& data)
{
    const auto type = ValueIn<ChatType>(chatTypes, data.type);
    if (type == ChatType::None) Q7NLogger::LogWarning("Q7NChatServerConnector :: \"{}\" is no kind of chat", data.type);
    return {.SendTime = data.createdAt,
            .UId = data._id,
            .SenderId = data.userId,
            .TeamId = data.teamId,
            .Sender = data.userName,
            .Message = data.context,
            .Type = type,
            .SubType = ValueIn<ChatSubType>(chatSubTypes, data.subType),
            .HeartSenderIdList = data.senders};
}

/// In the history, those who have given a life may stand in a JSON text.
std::vector<ChatMessage> ToHistory(const Json& entries)
{
    std::vector<ChatMessage> messages;
    for (const Json& entry : entries.as_array())
        Guard([&]
        {
            auto data = ReadChat<ChatLogData>(entry);
            if (Trim(data.extra).starts_with('{')) FromJson(data.senders, Member(ParseJson(data.extra), "sender"));
            messages.push_back(ToMessage(data));
        });
    return messages;
}

}

struct Q7NChatServerConnector::Line : Object
{
    Ref<Band> band;
    Ref<SocketIo> socket;
    std::string userId; // whose line it is
    std::set<std::string> enteredTeams;
    bool isRegistered = false, hasHistory = false, isConnecting = false;

    bool IsReady() const { return isRegistered && socket && socket->IsConnected(); }

    void Open()
    {
        if (socket && !socket->IsClosed() && userId == Band::MyUserId()) return;
        Close();
        userId = Band::MyUserId();
        if (userId.empty()) return Q7NLogger::LogWarning("InitSocketIO UserId is null or empty");
        const std::string url = BandConfig.Values().chatUrl + "/socket/";
        socket = New<SocketIo>(url, SocketIo::Options{.connectTimeout = double(BandConfig.TimeOutSec()),
                                                      .credentials = [url]() -> Json
        {
            if (!url.starts_with("https:")) return nullptr; // a key goes over no open line
            return JsonObject{{"apikey", TalvorHelper::SessionKey()}};
        }});
        socket->Connected.Add(*this, [](const std::string& sid)
        {
            Q7NLogger::Log("Q7NChatServerConnector :: OnConnected sid : {}", sid);
            ConnectionChanged(true);
        });
        socket->Disconnected.Add(*this, &Line::OnDisconnected);
        socket->Failed.Add(*this, [](const std::string& why) { Q7NLogger::Log("Q7NChatServerConnector :: OnError, error : {}", why); });
        socket->Heard.Add(*this, &Line::OnEvent);
        socket->Open();
    }

    void Close()
    {
        if (const Ref<SocketIo> closed = std::exchange(socket, nullptr)) closed->Close();
    }

    void OnDisconnected()
    {
        Q7NLogger::Log("Q7NChatServerConnector :: OnDisconnected");
        isRegistered = false;
        ClearTeamChatCache();
        ConnectionChanged(false);
        if (socket && socket->IsClosed()) ComeBack().Start();
    }

    Task<> ComeBack()
    {
        const Ref<SocketIo> dismissed = socket;
        co_await Frame.DelayRealTime(restAfterDismissal);
        if (socket == dismissed) Open();
    }

    void OnEvent(std::string event, Json data)
    {
        Q7NLogger::Log("Q7NChatServerConnector :: {} response", event);
        if (event == "requestInfo")
        {
            socket->Emit("responseInfo", JsonObject{{"userId", userId}});
            isRegistered = true;
        }
        else if (event == "chat") OnChat(ToMessage(ReadChat<ChatLogData>(data)));
        else if (event == "chatlog")
        {
            hasHistory = true;
            ChatMessageListUpdated(ToHistory(data));
        }
        else if (event == "heartReceive")
            HeartsReceived({{TextOfChat(data, "_id"), TextOfChat(data, "userId"), TextOfChat(data, "userName")}});
        else if (event == "heartMessage")
        {
            std::vector<Heart> hearts;
            for (const HeartData& heart : ReadChat<std::vector<HeartData>>(data))
                hearts.push_back({heart._id, heart.userId, heart.senderName});
            HeartsReceived(hearts);
        }
        else if (event == "leaveTeamResult") ClearTeamChatCache();
        else if (!IsBlank(band->MyTeamId)) OnTeamEvent(event, data);
    }

    /// To a player without a team, a notice about him means that one has taken him.
    void OnChat(const ChatMessage& message)
    {
        if (!IsBlank(band->MyTeamId))
        {
            if (message.TeamId == band->MyTeamId) ChatMessageAdded(message);
        }
        else if (message.Type == ChatType::System && message.SenderId == userId) TeamInvited(message.TeamId);
    }

    void OnTeamEvent(const std::string& event, const Json& data)
    {
        if (event == "deleteChat") ChatMessageDeleted(TextOfChat(data, "chatId"));
        else if (event == "raiseHeartCount") HeartCountRaised(TextOfChat(data, "requestUserId"), TextOfChat(data, "senderUserId"));
        else if (event == "kick" && TextOfChat(data, "userId") == userId)
        {
            ClearTeamChatCache();
            KickedRequested();
        }
    }

    Task<bool> Send(std::string event, JsonObject data)
    {
        if (!socket) co_return false;
        if (!IsReady()) co_await AtMost(BandConfig.TimeOutSec(), [this] { return IsReady() || !socket; });
        if (!IsReady())
        {
            Q7NLogger::LogWarning("Q7NChatServerConnector :: there is no line for {}", event);
            co_return false;
        }
        Q7NLogger::Log("Q7NChatServerConnector :: EmitStringAsJSONAsync eventType:{}", event);
        socket->Emit(event, data);
        co_return true;
    }
};

Q7NChatServerConnector::Line& Q7NChatServerConnector::TheLine()
{
    [[clang::no_destroy]] static const auto line = New<Line>();
    return *line;
}

void Q7NChatServerConnector::Init(Ref<Band> band) { TheLine().band = std::move(band); }
bool Q7NChatServerConnector::Connected() { return TheLine().socket && TheLine().socket->IsConnected(); }
void Q7NChatServerConnector::Disconnect() { TheLine().Close(); }

Task<bool> Q7NChatServerConnector::ConnectAsync()
{
    Line& line = TheLine();
    line.Open();
    if (Connected()) co_return true;
    if (std::exchange(line.isConnecting, true)) co_return false;
    co_await AtMost(BandConfig.TimeOutSec(), Connected);
    line.isConnecting = false;
    if (!Connected()) Q7NLogger::LogWarning("Q7NChatServerConnector :: ConnectAsync, error : timeout");
    co_return Connected();
}

void Q7NChatServerConnector::ClearTeamChatCache()
{
    TheLine().hasHistory = false;
    TheLine().enteredTeams.clear();
}

Task<bool> Q7NChatServerConnector::EnterTeamChatAsync(std::string teamId, bool isForceEnter)
{
    Line& line = TheLine();
    if (teamId.empty()) co_return false;
    if (!isForceEnter && line.enteredTeams.contains(teamId)) co_return true;
    const JsonObject data{{"teamId", teamId}, {"userId", Band::MyUserId()}, {"userName", Band::MyUserName()}};
    if (!co_await line.Send("enterTeamChat", data)) co_return false;
    line.enteredTeams.insert(teamId);
    co_return true;
}

Task<bool> Q7NChatServerConnector::LeaveTeamChatAsync(std::string teamId)
{
    Line& line = TheLine();
    if (!line.enteredTeams.contains(teamId)) co_return true;
    const JsonObject data{{"teamId", teamId}, {"userId", Band::MyUserId()}, {"userName", Band::MyUserName()}};
    if (!co_await line.Send("leaveTeamChat", data)) co_return false;
    line.enteredTeams.erase(teamId);
    co_return true;
}

Task<bool> Q7NChatServerConnector::RequestAllChatLogAsync(std::string teamId, bool forceRequest)
{
    if (teamId.empty() || (!forceRequest && TheLine().hasHistory)) return Task<bool>::Done(false);
    return TheLine().Send("chatlog", {{"teamId", teamId}});
}

Task<bool> Q7NChatServerConnector::SendChatAsync(std::string teamId, std::string userId, std::string userName, ChatType type,
                                                 std::string message, ChatSubType subType)
{
    return TheLine().Send("chat", {{"teamId", teamId},
                                   {"type", chatTypes.at(size_t(type))},
                                   {"subType", chatSubTypes.at(size_t(subType))},
                                   {"userId", userId},
                                   {"userName", userName},
                                   {"message", message}});
}

Task<bool> Q7NChatServerConnector::DeleteChatAsync(std::string teamId, std::string chatId)
{
    return TheLine().Send("deleteChat", {{"teamId", teamId}, {"chatId", chatId}});
}

Task<bool> Q7NChatServerConnector::KickAsync(std::string teamId, std::string kickedUserId)
{
    return TheLine().Send("kick", {{"teamId", teamId}, {"userId", kickedUserId}});
}

Task<bool> Q7NChatServerConnector::ResponsePrivateTeamEnterAsync(std::string teamId, std::string requestUserId, bool result)
{
    return TheLine().Send("joinPrivateTeamResult", {{"teamId", teamId}, {"result", result}, {"requestUserId", requestUserId}});
}

Task<bool> Q7NChatServerConnector::RequestHeartAsync(std::string teamId, std::string message)
{
    return TheLine().Send("requestHeart", {{"teamId", teamId},
                                           {"type", chatTypes.at(size_t(ChatType::HeartRequest))},
                                           {"requestUserId", Band::MyUserId()},
                                           {"requestUserName", Band::MyUserName()},
                                           {"message", message}});
}

Task<bool> Q7NChatServerConnector::SendHeartAsync(std::string teamId, std::string requestUserId)
{
    return TheLine().Send("sendHeart", {{"teamId", teamId},
                                        {"requestUserId", requestUserId},
                                        {"senderUserId", Band::MyUserId()},
                                        {"senderUserName", Band::MyUserName()},
                                        {"chatId", nullptr}});
}

Task<bool> Q7NChatServerConnector::CheckHeartMessageAsync() { return TheLine().Send("checkHeartMessage", {{"userId", Band::MyUserId()}}); }

Task<bool> Q7NChatServerConnector::HeartMessageReceiveOk(std::vector<std::string> ids)
{
    return TheLine().Send("heartMessageReceive", {{"userId", Band::MyUserId()}, {"ids", JsonArray(ids.begin(), ids.end())}});
}

}
