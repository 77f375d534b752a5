#pragma once

#include "engine/core/DateTime.h"
#include "engine/core/OrderedMap.h"
#include "platform/common_db/CommonDBData.h"

namespace Q7NPlatform::Band
{

/// They compare by value: from Member on, a player belongs to the team.
NAMED_ENUM(MemberRank, None,
           Awaiting, // has asked to join, and has no team yet
           Member, CoLeader, Leader)

enum class ChatType {
    None,
    Normal,
    System, // a notice
    HeartRequest, // somebody asks for lives
    JoinRequest, // somebody asks to join
    Kicked,
    Event,
    Gift
};
enum class ChatSubType { None, Join, Leave, Kicked, AcceptJoin, Promote, Demote }; // of a notice

/// How an operation on teams ended. The server's refusals have codes of their own.
NAMED_ENUM(DBErrorCode, None, NotInitialized, InvalidInput, NotImplemented, AlreadyExistUID, NotExistChatID, NotExistChatMessageID,
           NoChatMessageProvided, NotExistTeamID, TeamIsFull, NotExistUserID,
           PendingJoinRequest, // no failure: the team decides
           FirebaseTeamNotFound, AlreadyHasJoinedTeam, ChatTypeMismatch, AlreadySendHeart, ReachMaxHeartSendCount, NoAuthority,
           NotExistMemberID, UserNotJoinTeam, LevelIsNotEnough, NoInternetConnection, NotAwaitingUser,
           TransactionFail, // the chat could not be reached
           InappropriateParameter, KickedMemberID, ServerError,
           UnknownError // also when no answer came
)

/// With one value, with two, or with none. One that nobody has filled in is a failure.
template <class T1 = void, class T2 = void> struct DBResult
{
    DBErrorCode error = DBErrorCode::UnknownError;
    T1 data1{};
    T2 data2{};

    DBResult() = default;
    explicit DBResult(DBErrorCode error, T1 data1 = {}, T2 data2 = {}) : error(error), data1(std::move(data1)), data2(std::move(data2)) {}
    DBResult(T1 data1, T2 data2) : DBResult(DBErrorCode::None, std::move(data1), std::move(data2)) {}
    bool HasError() const { return error != DBErrorCode::None; }
    std::string ToString() const { return "DBResult error:" + Engine::NameOf(error); }
};
template <class T> struct DBResult<T, void>
{
    DBErrorCode error = DBErrorCode::UnknownError;
    T data{}; // may hold something after a failure too: an empty list

    DBResult() = default;
    explicit DBResult(DBErrorCode error, T data = {}) : error(error), data(std::move(data)) {}
    DBResult(T data) : error(DBErrorCode::None), data(std::move(data)) {}
    bool HasError() const { return error != DBErrorCode::None; }
    std::string ToString() const { return "DBResult error:" + Engine::NameOf(error); }
};
template <> struct DBResult<void, void>
{
    DBErrorCode error = DBErrorCode::UnknownError;

    DBResult() = default;
    DBResult(DBErrorCode error) : error(error) {}
    template <class T1, class T2> DBResult(const DBResult<T1, T2>& other) : error(other.error) {}
    bool HasError() const { return error != DBErrorCode::None; }
    std::string ToString() const { return "DBResult error:" + Engine::NameOf(error); }
};
template <class T> DBResult(DBErrorCode, T) -> DBResult<T>;

using FreeData = Engine::OrderedMap<std::string, std::string>;

struct TeamMember
{
    std::string UserId, UserName, TeamId;
    MemberRank Rank = MemberRank::None;
    int Level = 0, Crown = 0;
    int HelpCount = 0; // lives given to mates
    std::vector<std::string> PendingTeamList; // where he has asked to join
    FreeData MetaData;
    CommonDB::CommonDBData Common;
};

struct Team
{
    std::string UId; // blank: no team
    std::string Name, Description, Country;
    int BadgeIndex = 0, MinLevel = 0, MaxMemberCount = 0, CurrentMemberCount = 0;
    bool IsClosed = false; // one joins it by asking
    Engine::OrderedMap<std::string, TeamMember> Members; // by user; a team of a list has none
    std::vector<std::string> BlackList;
    FreeData MetaData;

    std::string ToString() const
    {
        return fmt::format("Team UId:{}, Name:{}, BadgeIndex:{}, Description:{}, MinLevel:{}, IsClosed:{}, "
                           "MaxMemberCount:{}, CurrentMemberCount:{}",
                           UId, Name, BadgeIndex, Description, MinLevel, IsClosed ? "True" : "False", MaxMemberCount, CurrentMemberCount);
    }
};

/// The player as his mates see him.
struct User
{
    std::string Name, UId, TeamId;
    MemberRank Rank = MemberRank::None;
    int Level = 0, Crown = 0, HelpCount = 0;
    std::string Locale;

    std::string ToString() const
    {
        return fmt::format("User[Name:{}, rank:{}, teamId:{}, score1:{}, score2:{}", Name, Engine::NameOf(Rank), TeamId, Level, Crown);
    }
};

struct ChatMessage
{
    Engine::DateTime SendTime;
    std::string UId, SenderId, TeamId, Sender, Message;
    ChatType Type = ChatType::None;
    ChatSubType SubType = ChatSubType::None;
    std::vector<std::string> HeartSenderIdList; // who has given a life for this request
};

/// A life that a mate has given.
struct Heart
{
    std::string Id, SenderUserId, SenderName;
};

}
