#pragma once

#include "engine/core/Event.h"
#include "engine/core/Task.h"
#include "platform/band/Band.h"

namespace Q7NPlatform::Band
{

/// The player's line to the chat server, which carries what mates write and the lives that they give. Once it was asked for, it comes
/// back by itself whenever it is lost. Sending waits a little for the line, and tells whether it went out; what the server makes of it
/// comes as an event, to the sender too.
class Q7NChatServerConnector
{
public:
    static inline Engine::Event<bool> SocketStatusChanged; // after each return the rooms have to be entered again
    static inline Engine::Event<ChatMessage> ChatMessageAdded; // in the player's team
    static inline Engine::Event<std::vector<ChatMessage>> ChatMessageListUpdated;
    static inline Engine::Event<std::string> ChatMessageDeleted;
    static inline Engine::Event<std::string, std::string> HeartCountRaised; // who had asked, and who has given him a life
    // Lives come again until they are confirmed.
    static inline Engine::Event<Heart> OnlineHeartReceived; // just now
    static inline Engine::Event<std::vector<Heart>> OfflineHeartReceived; // that have waited
    static inline Engine::Event<> KickedRequested; // the player has to leave his team
    static inline Engine::Event<std::string> TeamInvited; // that team has taken him

    static void Init(Engine::Ref<Band> band);
    static bool Initialized(); // it knows the player's team
    static bool HasLine(); // also one that is on its way back
    static bool Connected();
    static Engine::Task<bool> ConnectAsync(); // whether it was there in time
    static void Disconnect();

    static Engine::Task<bool> EnterTeamChatAsync(std::string teamId, bool isForceEnter = false);
    static Engine::Task<bool> LeaveTeamChatAsync(std::string teamId);
    static Engine::Task<bool> RequestAllChatLogAsync(std::string teamId, bool forceRequest = false); // once for each connection
    static void ClearTeamChatCache(); // no room counts as entered

    static Engine::Task<bool> SendChatAsync(std::string teamId, std::string userId, std::string userName, ChatType type,
                                            std::string message, ChatSubType subType = ChatSubType::None);
    static Engine::Task<bool> DeleteChatAsync(std::string teamId, std::string chatId);
    static Engine::Task<bool> KickAsync(std::string teamId, std::string kickedUserId);
    static Engine::Task<bool> ResponsePrivateTeamEnterAsync(std::string teamId, std::string requestUserId, bool result);

    static Engine::Task<bool> RequestHeartAsync(std::string teamId, std::string message);
    static Engine::Task<bool> SendHeartAsync(std::string teamId, std::string requestUserId);
    static Engine::Task<bool> CheckHeartMessageAsync(); // asks for the lives that wait
    static Engine::Task<bool> HeartMessageReceiveOk(std::vector<std::string> ids); // they are on the disk

private:
    struct Line;
    static Line& TheLine();
};

}
