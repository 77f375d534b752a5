/*
 * Keeps one Socket.IO line to the chat server, over which a team's messages, notices and lives
 * travel. Init has to supply a Band before ConnectAsync can open the line; the server then sends
 * requestInfo, and once that is answered, Send lets messages out. What the server tells comes in
 * through OnEvent, which looks it up in the table of known events and hands it to Take, from where
 * it reaches the connector's own events. The static methods share one Line, whose notes on entered
 * teams and received history are dropped when the connection ends.
 */
#include "platform/band/Q7NChatServerConnector.h"

#include "engine/core/Patience.h"
#include "engine/core/Words.h"
#include "engine/net/SocketIo.h"
#include "foundation/logging/Q7NLogger.h"
#include "platform/core/json/JsonValidator.h"

namespace Q7NPlatform::Band
{

using Diagnostics::Assertion, Diagnostics::Q7NLogger, Q7NPlatform::Json::JsonValidator;
using namespace Engine;
using Engine::Json; // not the namespace

namespace
{

// The place of a word is the number of its enumerator, in both directions, so these lists and the
// enums have to change together: "join" stands for the ChatSubType with the value 1.
constexpr std::array<std::string_view, 8> chatTypes{" ", "n", "s", "h", "j", "k", "e", "g"};
constexpr std::array<std::string_view, 7> chatSubTypes{"", "join", "leave", "kicked", "accept", "promote", "demote"};
constexpr double restAfterDismissal = 3; // seconds, after the server has ended the chat

// A word that is not in the list gives the enumerator with the value 0, so a new kind from the
// server does not stop the reading.
template <class E, size_t N> E ValueIn(const std::array<std::string_view, N>& words, std::string_view word)
{
    const auto found = std::ranges::find(words, word);
    return E(found == words.end() ? 0 : found - words.begin());
}

template <class E, size_t N> std::string_view WordFor(const std::array<std::string_view, N>& words, E value)
{
    // A value outside the list, also a negative one, which turns into a huge size_t, gets the
    // first word.
    return words[size_t(value) < N ? size_t(value) : 0];
}

struct ChatLogData
{
    std::string _id, teamId, type, subType, userId, userName, context, extra;
    std::vector<std::string> senders;
    DateTime createdAt;
    DESCRIBE_RECORD(ChatLogData, _id, teamId, type, subType, userId, userName, context, extra, senders, createdAt)
};

// A life from the list that waited on the server. One that comes in while the player is online has
// its name under "userName" instead, and OnTeamEvent reads it field by field.
struct HeartData
{
    std::string _id, userId, senderName;
    DESCRIBE_RECORD(HeartData, _id, userId, senderName)
};

using NamedText = std::pair<std::string_view, std::string_view>;

/// What the server tells, and how the log calls it.
struct News
{
    std::string_view event, handler;
    bool isForMembers = false; // and passes by who has no team
    // Without a text of its own it repeats the handler, so "kick" is logged as "OnKickEvent
    // response".
    std::string_view response = handler; // "" for what has a line of its own
};
// OnEvent drops what has no row here, so a new event needs both a row and a branch in Take or
// OnTeamEvent.
constexpr News heard[] = {{"requestInfo", "OnRequestInfoEvent", false, ""},
                          {"enterTeamResult", "OnEnterTeamResultEvent", false, ""},
                          {"leaveTeamResult", "OnLeaveTeamResultEvent", false, ""},
                          {"chat", "OnChatEvent", false, "OnChatReceived"},
                          {"chatlog", "OnChatLogEvent"},
                          {"deleteChat", "OnDeleteChatEvent", true},
                          {"kick", "OnKickEvent", true},
                          {"heartReceive", "OnHeartReceived", true}, // a life waits for the next connection
                          {"heartMessage", "OnHeartMessageEvent"},
                          {"raiseHeartCount", "OnRaiseHeartCountEvent", true}};

/// What is sent goes out all the same, and the server decides.
void ReportEmpty(std::string_view operation, std::initializer_list<NamedText> texts)
{
    for (const auto& [name, text] : texts)
        if (text.empty()) Assertion::Check(false, fmt::format("Q7NChatServerConnector :: {} : {} is null or empty", operation, name));
}

template <class T> T ReadChat(const Json& json)
{
    T data;
    FromJson(data, json);
    return data;
}

std::string TextOfChat(const Json& data, std::string_view name)
{
    const Json& text = Member(data, name);
    // Anything but a JSON string counts as missing: the number 12 gives "", not "12".
    return text.is_string() ? std::string(text.get_string()) : "";
}

// Only for the log. The JSON value true counts, the text "true" does not.
const char* IsSuccess(const Json& data) { return Member(data, "result") == Json(true) ? "True" : "False"; }

ChatMessage ToMessage(const ChatLogData& data)
{
    const auto type = ValueIn<ChatType>(chatTypes, data.type);
    // The check only reports; a message of an unknown type is still passed on.
    Assertion::Check(type != ChatType::None, "Q7NChatDataConverter :: ConvertChatLogDataToChatMessage : ChatType is not expected type");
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
ChatMessage ToOldMessage(const Json& entry)
{
    auto data = ReadChat<ChatLogData>(entry);
    // Only an object is looked into: {"sender":["u1","u2"]} makes u1 and u2 the senders, while any
    // other text leaves the list as it was read.
    if (Trim(data.extra).starts_with('{') && JsonValidator::Validate(data.extra))
        FromJson(data.senders, Member(ParseJson(data.extra), "sender"));
    return ToMessage(data);
}

/// Without what cannot be read, which must not cost the player all that was said since.
std::vector<ChatMessage> ToHistory(const Json& entries)
{
    std::vector<ChatMessage> messages;
    // The try block is the body of the loop, so one bad entry among fifty costs that entry and the
    // other 49 are kept.
    for (const Json& entry : entries.as_array()) try
        {
            messages.push_back(ToOldMessage(entry));
        }
        catch (const std::exception& failure)
        {
            Assertion::Check(false, fmt::format("Q7NChatServerConnector::OnChatLogEvent Exception Occured:{}", failure.what()));
        }
    return messages;
}

}

// All that the connector remembers between calls. It stays when the socket is replaced, so a
// reconnect or another user works on the same object and has to reset what belonged to the old
// connection.
struct Q7NChatServerConnector::Line : Object
{
    const double timeout = BandConfig.TimeOutSec(); // whatever the configuration becomes later
    Ref<Band> band;
    Ref<SocketIo> socket;
    std::string userId; // whose line it is
    std::string failure; // of the line, the last that was logged: without a network there is one every few seconds
    std::set<std::string> enteredTeams; // each once, also when it was entered again by force: who leaves is out
    // In turn: the server's requestInfo was answered on this connection; the chat log has come
    // since the last clearing; a ConnectAsync is waiting.
    bool isRegistered = false, hasHistory = false, isConnecting = false;

    // A connected socket is not enough: before the server knows the user id, Send holds messages
    // back.
    bool IsReady() const { return isRegistered && socket && socket->IsConnected(); }

    void Open()
    {
        if (!band) return Q7NLogger::LogWarning("InitSocketIO must be called after Init");
        // A line that still lives is kept as long as the user is the same. After a change of
        // account, or when the server has ended the chat, the old socket is closed and a new one
        // made.
        if (socket && !socket->IsClosed() && userId == Band::MyUserId())
        {
            if (!socket->IsConnected() && !isConnecting) // it comes back by itself
                Q7NLogger::LogWarning("Q7NChatServerConnector :: InitSocketIO socketManager is not null");
            return;
        }
        Close();
        userId = Band::MyUserId();
        if (userId.empty()) return Q7NLogger::LogWarning("InitSocketIO UserId is null or empty");
        const std::string url = Band::ChatServerURL() + "/socket/";
        // The credentials are a function, so the session key is read when the socket asks for it
        // and not when the line is opened.
        socket = New<SocketIo>(url, SocketIo::Options{.connectTimeout = timeout,
                                                      .credentials = [url]() -> Json
        {
            if (!url.starts_with("https:")) return nullptr; // a key goes over no open line
            return JsonObject{{"apikey", Band::SessionKey()}};
        }});
        socket->Connected.Add(*this, [this](const std::string& sid)
        {
            // Forgotten here so that the same failure is logged again if it returns after a good
            // connection.
            failure.clear();
            Assertion::Check(!sid.empty(), "Q7NChatServerConnector :: OnConnected : sid is null");
            Q7NLogger::Log("Q7NChatServerConnector :: OnConnected sid : {}", sid);
            SocketStatusChanged(true);
        });
        socket->Disconnected.Add(*this, &Line::OnDisconnected);
        socket->Failed.Add(*this, &Line::OnError);
        socket->Heard.Add(*this, &Line::OnEvent);
        socket->Open();
    }

    void Close()
    {
        // The member is emptied before the socket closes: a handler that runs during Close finds
        // no socket, so OnDisconnected starts no ComeBack, and a Send that is waiting gives up.
        if (const Ref<SocketIo> closed = std::exchange(socket, nullptr)) closed->Close();
    }

    /// A server that gives no code for its refusal only wants to be asked later.
    void OnError(SocketIo::Failure error)
    {
        const std::string text = error.code > 0 ? fmt::format("{} {}", error.code, error.message) : error.message;
        // The same NoLine text several times in a row makes one warning. Failures with another
        // code are logged each time and leave the remembered text alone.
        if (error.code == SocketIo::Failure::NoLine && std::exchange(failure, text) == text) return;
        Q7NLogger::LogWarning("Q7NChatServerConnector :: OnError, {} : {}", error.code == 0 ? "Not Critical error" : "error", text);
    }

    void OnDisconnected()
    {
        Q7NLogger::Log("Q7NChatServerConnector :: OnDisconnected");
        isRegistered = false;
        // The next connection has to enter its teams again. If the set stayed, EnterTeamChatAsync
        // would answer "already entered" and send nothing.
        ClearTeamChatCache();
        SocketStatusChanged(false);
        // A socket that is not closed reconnects by itself; only one that has ended for good needs
        // a new one.
        if (socket && socket->IsClosed()) ComeBack().Start();
    }

    Task<> ComeBack()
    {
        // Holding the old socket tells after the rest whether things have moved on: if Disconnect
        // or another Open came meanwhile, the member differs and nothing is opened.
        const Ref<SocketIo> dismissed = socket;
        co_await Frame.DelayRealTime(restAfterDismissal);
        if (socket == dismissed) Open();
    }

    void OnEvent(std::string event, Json data)
    {
        const auto news = std::ranges::find(heard, event, &News::event);
        // The band can be used unchecked, since Open makes no socket without one and Init refuses
        // an empty one.
        if (news == std::end(heard) || (news->isForMembers && IsBlank(band->MyTeamId))) return;
        if (!news->response.empty()) Q7NLogger::Log("Q7NChatServerConnector :: {} response", news->response);
        try
        {
            // Whatever is thrown while the data is read or a listener runs ends in this one
            // warning, and the line goes on with the next event.
            Take(event, data);
        }
        catch (const std::exception& failure)
        {
            Q7NLogger::LogWarning("Q7NChatServerConnector :: {} error : {}", news->handler, failure.what());
        }
    }

    void Take(const std::string& event, const Json& data)
    {
        if (event == "requestInfo")
        {
            const std::string cid = TextOfChat(data, "cid");
            Q7NLogger::Log("Q7NChatServerConnector :: OnRequestInfoEvent cid : {}", cid);
            Assertion::Check(!cid.empty(), "Q7NChatServerConnector :: OnRequestInfoEvent : cid is null");
            // The id is the one the line was opened for, not that of the present session. From
            // here on IsReady can be true and waiting messages go out.
            socket->Emit("responseInfo", JsonObject{{"userId", userId}});
            isRegistered = true;
        }
        else if (event == "chat") OnChat(ToMessage(ReadChat<ChatLogData>(data)));
        else if (event == "chatlog")
        {
            if (!Assertion::Check(data.is_array(), "Q7NChatServerConnector :: OnChatLogEvent : chatLogDataList is null")) return;
            ChatMessageListUpdated(ToHistory(data));
            // Set last: when a listener throws, the history counts as not received and can be
            // asked for again without force.
            hasHistory = true;
        }
        else if (event == "heartMessage")
        {
            std::vector<Heart> hearts;
            for (const HeartData& heart : ReadChat<std::vector<HeartData>>(data))
                hearts.push_back({heart._id, heart.userId, heart.senderName});
            OfflineHeartReceived(hearts);
        }
        else if (event == "enterTeamResult")
            Q7NLogger::Log("Q7NChatServerConnector :: OnEnterTeamResultEvent isSuccess:{}", IsSuccess(data));
        else if (event == "leaveTeamResult")
        {
            Q7NLogger::Log("Q7NChatServerConnector :: OnLeaveTeamResultEvent isSuccess: {}", IsSuccess(data));
            // Done whatever the answer says, and for all teams, so the next EnterTeamChatAsync
            // goes to the server again.
            ClearTeamChatCache();
        }
        else OnTeamEvent(event, data);
    }

    /// To a player without a team, a notice about him means that one has taken him.
    void OnChat(const ChatMessage& message)
    {
        // With a team, only messages of that very team pass and others are dropped. Without one,
        // only a System message that carries the player's own id counts, and its TeamId tells
        // which team it was.
        if (!IsBlank(band->MyTeamId))
        {
            if (message.TeamId == band->MyTeamId) ChatMessageAdded(message);
        }
        else if (message.Type == ChatType::System && message.SenderId == userId) TeamInvited(message.TeamId);
    }

    // A kick that names another player matches no branch and is passed over.
    void OnTeamEvent(const std::string& event, const Json& data)
    {
        if (event == "deleteChat") ChatMessageDeleted(TextOfChat(data, "chatId"));
        else if (event == "heartReceive")
            OnlineHeartReceived({TextOfChat(data, "_id"), TextOfChat(data, "userId"), TextOfChat(data, "userName")});
        else if (event == "raiseHeartCount") HeartCountRaised(TextOfChat(data, "requestUserId"), TextOfChat(data, "senderUserId"));
        else if (event == "kick" && TextOfChat(data, "userId") == userId)
        {
            // Cleared before the event, so that a team which a listener enters in answer to it
            // stays noted.
            ClearTeamChatCache();
            KickedRequested();
        }
    }

    // True means that the message was handed to the socket, not that the server has agreed; its
    // answer comes as an event, if at all. Without a socket it fails at once, as it opens none
    // itself.
    Task<bool> Send(std::string event, JsonObject data)
    {
        if (!socket) co_return false;
        Q7NLogger::Log("Q7NChatServerConnector :: EmitStringAsJSONAsync eventType:{}", event);
        // Waits for both the connection and the requestInfo exchange, at most the configured time,
        // 3 seconds by default, and stops early when the line is closed.
        if (!IsReady()) co_await AtMost(timeout, [this] { return IsReady() || !socket; });
        // Asked again because the wait may also have ended by its time or by the closing of the
        // line.
        if (!IsReady())
        {
            Q7NLogger::LogWarning("Q7NChatServerConnector :: EmitStringAsJSONAsync eventType:{}, error:there is no line", event);
            co_return false;
        }
        socket->Emit(event, data);
        co_return true;
    }
};

Q7NChatServerConnector::Line& Q7NChatServerConnector::TheLine()
{
    // Made at the first call of any method that needs it, which also fixes the timeout, and not
    // destroyed at exit, so callbacks that come late still find it.
    [[clang::no_destroy]] static const auto line = New<Line>();
    return *line;
}

void Q7NChatServerConnector::Init(Ref<Band> band)
{
    if (!band) return Q7NLogger::LogWarning("Q7NChatServerConnector :: Init failed, band is null");
    Q7NLogger::Log("Q7NChatServerConnector :: Init ChatServerURL : {}", band->ChatServerURL());
    // An open line is kept; its handlers look at the band with each event, so the new one counts
    // from the next event on.
    TheLine().band = std::move(band);
}

bool Q7NChatServerConnector::Initialized() { return bool(TheLine().band); }
bool Q7NChatServerConnector::HasLine() { return bool(TheLine().socket); }
bool Q7NChatServerConnector::Connected() { return HasLine() && TheLine().socket->IsConnected(); }

void Q7NChatServerConnector::Disconnect()
{
    if (!HasLine()) Q7NLogger::Log("Q7NChatServerConnector :: DisconnectAsync : passed, already disconnected");
    // Harmless without a socket: Close then finds nothing to do.
    TheLine().Close();
}

Task<bool> Q7NChatServerConnector::ConnectAsync()
{
    Line& line = TheLine();
    // Called even when there is a connection, because Open is what notices that the user has
    // changed and replaces the line.
    line.Open();
    if (Connected())
    {
        Q7NLogger::Log("Q7NChatServerConnector :: ConnectAsync : passed, already connected");
        co_return true;
    }
    // One caller waits at a time. A second one gets false at once, though the first may still
    // succeed, so false does not prove that there will be no line.
    if (std::exchange(line.isConnecting, true))
    {
        Q7NLogger::LogWarning("Q7NChatServerConnector :: ConnectAsync : cancelled, already connecting");
        co_return false;
    }
    co_await AtMost(line.timeout, Connected);
    // Without this reset, each later call that finds no connection would be turned away as already
    // connecting.
    line.isConnecting = false;
    if (!Connected()) Q7NLogger::LogWarning("Q7NChatServerConnector :: ConnectAsync, error : timeout");
    // True says that the socket is connected. The requestInfo exchange may still be under way,
    // which Send waits for.
    co_return Connected();
}

void Q7NChatServerConnector::ClearTeamChatCache()
{
    // Both notes go together: the history is asked for again and the teams are entered again, as
    // after a fresh start.
    TheLine().hasHistory = false;
    TheLine().enteredTeams.clear();
}

Task<bool> Q7NChatServerConnector::EnterTeamChatAsync(std::string teamId, bool isForceEnter)
{
    Line& line = TheLine();
    if (teamId.empty())
    {
        Q7NLogger::LogWarning("Q7NChatServerConnector :: EnterTeamChatAsync Rejected, teamId is null or empty");
        co_return false;
    }
    // Without force, a team already noted gives true and sends nothing.
    if (!isForceEnter && line.enteredTeams.contains(teamId))
    {
        Q7NLogger::Log("Q7NChatServerConnector :: EnterTeamChatAsync already entered");
        co_return true;
    }
    const JsonObject data{{"teamId", teamId}, {"userId", Band::MyUserId()}, {"userName", Band::MyUserName()}};
    if (!co_await line.Send("enterTeamChat", data)) co_return false;
    // Noted only once the message is out, so a failed Send can be tried again. The later
    // enterTeamResult is only logged and does not change the set.
    line.enteredTeams.insert(teamId);
    co_return true;
}

Task<bool> Q7NChatServerConnector::LeaveTeamChatAsync(std::string teamId)
{
    Line& line = TheLine();
    ReportEmpty("LeaveTeamChatAsync", {{"teamId", teamId}});
    // A team that is not noted as entered counts as left already: true, with nothing sent. That is
    // also so after a disconnection, which empties the set.
    if (!line.enteredTeams.contains(teamId)) co_return true;
    const JsonObject data{{"teamId", teamId}, {"userId", Band::MyUserId()}, {"userName", Band::MyUserName()}};
    if (!co_await line.Send("leaveTeamChat", data)) co_return false;
    line.enteredTeams.erase(teamId);
    co_return true;
}

Task<bool> Q7NChatServerConnector::RequestAllChatLogAsync(std::string teamId, bool forceRequest)
{
    ReportEmpty("RequestAllChatLogAsync", {{"teamId", teamId}});
    // False also when the history is already there, so it need not mean a failure. True means that
    // it was asked for; the messages come through ChatMessageListUpdated.
    if (teamId.empty() || (!forceRequest && TheLine().hasHistory)) return Task<bool>::Done(false);
    return TheLine().Send("chatlog", {{"teamId", teamId}});
}

Task<bool> Q7NChatServerConnector::SendChatAsync(std::string teamId, std::string userId, std::string userName, ChatType type,
                                                 std::string message, ChatSubType subType)
{
    // Sender id and name are the caller's, not read from the session, so a notice can be sent
    // about another player.
    ReportEmpty("SendChatAsync", {{"teamId", teamId}, {"userId", userId}, {"userName", userName}, {"message", message}});
    Assertion::Check(type != ChatType::None, "Q7NChatServerConnector :: SendChatAsync : chatType is None");
    return TheLine().Send("chat", {{"teamId", teamId},
                                   {"type", WordFor(chatTypes, type)},
                                   {"subType", WordFor(chatSubTypes, subType)},
                                   {"userId", userId},
                                   {"userName", userName},
                                   {"message", message}});
}

Task<bool> Q7NChatServerConnector::DeleteChatAsync(std::string teamId, std::string chatId)
{
    ReportEmpty("DeleteChatAsync", {{"teamId", teamId}, {"chatId", chatId}});
    // Nothing is taken out of the chat here; ChatMessageDeleted is raised when the server sends
    // its own deleteChat event.
    return TheLine().Send("deleteChat", {{"teamId", teamId}, {"chatId", chatId}});
}

Task<bool> Q7NChatServerConnector::KickAsync(std::string teamId, std::string kickedUserId)
{
    ReportEmpty("KickAsync", {{"teamId", teamId}, {"kickedUserId", kickedUserId}});
    // The player who is put out learns of it on his own line, where OnTeamEvent compares the id
    // with his.
    return TheLine().Send("kick", {{"teamId", teamId}, {"userId", kickedUserId}});
}

Task<bool> Q7NChatServerConnector::ResponsePrivateTeamEnterAsync(std::string teamId, std::string requestUserId, bool result)
{
    ReportEmpty("ResponsePrivateTeamEnterAsync", {{"teamId", teamId}, {"requestUserId", requestUserId}});
    // The decision goes as a JSON boolean, and a refusal is sent just like a consent.
    return TheLine().Send("joinPrivateTeamResult", {{"teamId", teamId}, {"result", result}, {"requestUserId", requestUserId}});
}

Task<bool> Q7NChatServerConnector::RequestHeartAsync(std::string teamId, std::string message)
{
    ReportEmpty("RequestHeartAsync",
                {{"teamId", teamId}, {"userId", Band::MyUserId()}, {"userName", Band::MyUserName()}, {"message", message}});
    // The one who asks is always the player himself, so only team and wording are left to the
    // caller.
    return TheLine().Send("requestHeart", {{"teamId", teamId},
                                           {"type", WordFor(chatTypes, ChatType::HeartRequest)},
                                           {"requestUserId", Band::MyUserId()},
                                           {"requestUserName", Band::MyUserName()},
                                           {"message", message}});
}

Task<bool> Q7NChatServerConnector::SendHeartAsync(std::string teamId, std::string requestUserId)
{
    ReportEmpty("SendHeartAsync", {{"teamId", teamId}, {"requestUserId", requestUserId}});
    // The request is found by team and player alone: chatId is part of the message, but null.
    return TheLine().Send("sendHeart", {{"teamId", teamId},
                                        {"requestUserId", requestUserId},
                                        {"senderUserId", Band::MyUserId()},
                                        {"senderUserName", Band::MyUserName()},
                                        {"chatId", nullptr}});
}

Task<bool> Q7NChatServerConnector::CheckHeartMessageAsync()
{
    ReportEmpty("CheckHeartMessageAsync", {{"userId", Band::MyUserId()}});
    // The lives that waited come back in one heartMessage event, which raises OfflineHeartReceived
    // with the whole list.
    return TheLine().Send("checkHeartMessage", {{"userId", Band::MyUserId()}});
}

Task<bool> Q7NChatServerConnector::HeartMessageReceiveOk(std::vector<std::string> ids)
{
    ReportEmpty("HeartMessageReceiveOk", {{"userId", Band::MyUserId()}});
    Q7NLogger::Log("Q7NChatServerConnector :: HeartMessageReceiveOk request only : {}", fmt::join(ids, ", "));
    // Tells the server which lives were taken, so they have to be stored before this is called.
    // The ids go as one array, also when it is empty.
    return TheLine().Send("heartMessageReceive", {{"userId", Band::MyUserId()}, {"ids", JsonArray(ids.begin(), ids.end())}});
}

}
