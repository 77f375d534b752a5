#pragma once

#include "platform/band/Band.h"
#include "platform/band/ThrottleAction.h"
#include "platform/core/ApplicationEventHelper.h"
#include "platform/core/Singleton.h"

namespace Q7NPlatform::Band
{

/// For tests.
struct TeamDBTestOption
{
    bool hasChatRequestTrouble = false; // a new connection does not ask for the chat's history
};

/// The player's team, its chat and all that he can do with teams. It starts with the lobby, and follows what the servers tell.
/// An operation without a network or an account ends at once with NoInternetConnection.
class TeamDBController : public Engine::Object, public Singleton<TeamDBController>, public Base::IApplicationEventListener
{
public:
    static constexpr size_t HeartsForARequest = 5; // then it is closed

    ThrottleAction<> OnMyChatValueChanged{0.1}; // Chats()
    ThrottleAction<bool> OnConnectionChanged{0.1}; // whether the network is there
    ThrottleAction<User, Team> OnMyDataValueChanged{0.1}; // it is told at once
    Engine::Event<> OnSocketConnectedAction, OnSocketDisconnectedAction;

    void Initialize(Engine::Ref<Band> band); // a second time it does nothing
    void Clear();
    void OnApplicationQuit() override { Clear(); }

    Band& GetBand() const;
    User MyData() const { return GetBand().GetUserData(); } // also before the lobby: the rankings name him from the start
    const Team& TeamData() const { return teamData; }
    const std::vector<ChatMessage>& Chats() const { return chats; } // oldest first

    bool IsOpen() const { return GetBand().IsOpen(); }
    bool Initialized() const;
    bool IsConnected() const { return isConnected; }
    bool IsTeamDBValid() const { return isConnected && Initialized(); }
    bool IsSocketConnected() const;
    bool IsMyDataKnown() const { return isMyDataKnown; } // until then a player without a team may well have one
    bool HasTeam() const;
    bool IsMyUserExist() const;
    bool IsPendingTeamId(const std::string& teamId) const;
    /// Nobody tells who was refused: ask with UpdateMyInfoAsync.
    bool MayHaveNews() const { return !isMyDataKnown || !pendingTeamIdList.empty(); }

    std::string GetTeamBadgeSpriteKey(int badgeIndex) const { return GetBand().GetTeamBadgeSpriteKey(badgeIndex); }
    std::string GetTeamCreatePriceText() const { return GetBand().GetTeamCreatePriceText(); }
    std::string GetUnlockText() const { return GetBand().GetUnlockText(); }

    /// Brings all this into line with the server. False when it did not answer.
    Engine::Task<bool> UpdateMyInfoAsync();

    // ---- teams

    Engine::Task<DBResult<Team>> GetTeamInfoAsync(std::string teamId, bool forceUpdate = false); // with its members
    Engine::Task<DBResult<std::vector<Team>>> GetTeamListAsync(std::optional<std::string> country, int maxCount, bool forceUpdate = false);
    Engine::Task<DBResult<std::vector<Team>>> SearchTeamAsync(std::string teamName, std::optional<std::string> country, int maxCount);
    Engine::Task<DBResult<Team>> GetTeamByUIdAsync(std::string teamUId);

    Engine::Task<DBResult<Team>> CreateMyTeamAsync(std::string teamName, std::string teamDesc, int badgeIndex, int minLevel, bool isClosed);
    Engine::Task<DBResult<>> JoinTeamAsync(std::string teamId, std::string enteredFrom); // PendingJoinRequest: the team decides
    Engine::Task<DBResult<>> EditTeamAsync(int badgeIndex, std::string description, bool isClosed, int minLevel);
    Engine::Task<DBResult<>> LeaveTeamAsync();
    Engine::Task<DBResult<>> ChangeLeaderAsync(std::string teamUId, std::string userUId);
    Engine::Task<DBResult<>> ChangeNameAsync(std::string userName); // it is kept without a team, too

    // ---- members

    Engine::Task<DBResult<>> PromoteMemberAsync(std::string memberId);
    Engine::Task<DBResult<>> DemoteMemberAsync(std::string memberId);
    Engine::Task<DBResult<>> KickMemberAsync(std::string memberId, std::string memberName);
    Engine::Task<DBResult<>> AcceptJoinRequestAsync(ChatMessage request);
    Engine::Task<DBResult<>> DeclineJoinRequestAsync(ChatMessage request);
    Engine::Task<DBResult<>> UploadMyTeamMemberMetaDataAsync();
    Engine::Task<DBResult<>> UpdateMyScoreAsync(int score1, int score2 = -1); // -1 keeps the crowns

    // ---- chat and lives

    Engine::Task<bool> ManuallyConnectSocketAsync();
    bool ManuallyDisconnectSocketAsync() const; // Clear() alone closes the line, so this and the next always give false
    bool ManuallyAbortSocket() const { return false; }
    void RequestAllChatLog();
    Engine::Task<DBResult<>> SendNormalChatMessageAsync(std::string message);
    Engine::Task<DBResult<>> SendChatMessageAsync(std::string teamId, std::string userId, std::string userName, ChatType type,
                                                  std::string message, ChatSubType subType = ChatSubType::None);
    Engine::Task<DBResult<>> DeleteChatMessageAsync(std::string teamId, std::string chatId);
    Engine::Task<DBResult<>> RequestHeartAsync();
    Engine::Task<DBResult<>> SendHeartAsync(ChatMessage heartMessage);

    void SendLogForTeamRewardAction(const std::string& teamRewardEvent);

    TeamDBTestOption TestOption;

private:
    template <class T> using Cached = std::pair<double, T>; // until when it holds, and what

    void OnSocketStatusChanged(bool isThere);
    void ConnectChatRoom();
    void EnterMyTeamChat(bool isForced = false);
    void OnKicked();
    void OnTeamInvited(std::string teamId);
    void OnChatMessageAdded(ChatMessage message);
    void OnChatMessageRemoved(std::string chatId);
    void OnChatMessageListUpdated(std::vector<ChatMessage> messages);
    void OnHeartCountRaised(std::string requestUserId, std::string senderUserId);
    void OnOnlineHeartReceived(Heart heart);
    void OnOfflineHeartReceived(std::vector<Heart> hearts);
    void TakeHearts(std::vector<Heart> hearts);
    void OnAccountChanged();
    Engine::Task<> CatchUp();
    void FollowMember(const TeamMember& member);
    void ForgetTeam();
    void OnMyDataChanged();

    const ChatMessage* GetHeartMessage(const std::string& userId) const;
    Engine::Task<> DeleteHeartMessage(std::string userId);
    void SendNotice(ChatSubType kind, std::string text);
    Engine::Task<DBResult<>> ChangeRank(std::string_view operation, std::string memberId, MemberRank rank);

    Engine::Ref<Band> band;
    Team teamData;
    std::vector<ChatMessage> chats;
    std::vector<std::string> pendingTeamIdList; // where he has asked to join
    Cached<Team> cachedTeamInfo;
    Cached<std::vector<Team>> cachedTeamList;
    std::string accountId;
    int askedRefreshes = 0, newestNews = 0; // an answer to an older question must not bring back a team that he has left
    bool isInitialized = false, isConnected = false, isMyDataKnown = false, isSocketConnecting = false, hasBeenConnected = false;
    bool isHeartRaised = false; // the chat has counted the life that he gave last
};

}
