#pragma once

#include "platform/backend/Q7KXBackend.h"
#include "platform/backend/TimerCache.h"
#include "platform/leaderboard/Rows.h"

namespace Q7NPlatform::Vudazadaz
{

/// Who the player is, which only the game knows.
class IExternalFunctionsDelegate : public Engine::Object
{
public:
    virtual bool IsReadyTeamAPI() const = 0;
    virtual std::string MyTeamId() const = 0;
    virtual std::string MyName() const = 0; // as the rankings show it
    virtual std::optional<std::string> MyCountry() const = 0; // without one it is the device's
};

/// The client of the leaderboard service. The lists of players and of teams are fetched at most once an hour, and after an upload.
class VudazadazHelper
{
public:
    using Collection = Engine::Ref<VudazadazItemDataCollection>;
    template <class T> using Reply = Engine::Task<std::optional<T>>; // nothing when the service refused, or could not be asked

    /// For the requests in Records.h that have no operation here.
    static const Engine::Ref<Talvor::Q7KXCommon::Q7KXBackend>& Backend();
    /// For who sends them: whether there is an account to ask for. If not, the log says what was wanted.
    static Engine::Task<bool> ValidateTalvorAndSession(std::string methodName);

    static const Engine::Ref<IExternalFunctionsDelegate>& ExFunctions() { return exFunctionsDelegate; }
    static void SetExternalFunctionsDelegate(Engine::Ref<IExternalFunctionsDelegate> game) { exFunctionsDelegate = std::move(game); }
    static std::string Country();

    // ---- the rankings; what could not be fetched keeps its last rows, but the friends then have none

    static Engine::Task<Collection> GetLocalPlayerItemDataCollection();
    static Engine::Task<Collection> GetGlobalPlayerItemDataCollection();
    static Engine::Task<Collection> GetLocalTeamItemDataCollection();
    static Engine::Task<Collection> GetGlobalTeamItemDataCollection();
    static Engine::Task<Collection> GetFriendItemDataCollection();

    static int TeamCapacity(); // 0 until the teams have been fetched
    static bool IsWillUpdatePlayersCache(); // whether asking for them takes a request
    static bool IsWillUpdateTeamsCache();
    static inline bool CacheOnStart = false; // else they are fetched when somebody first looks
    static void UpdateAllCaches();
    static void ReserveUpdateAllCaches();

    // ---- the player's own row

    /// True when the service has it. Afterwards the rankings are fetched again.
    static Engine::Task<bool> UploadPlayerData(std::string name, int score1, int score2, Engine::Json metaData = nullptr);

    /// Whether he has played before, and the service knows nothing of him.
    static bool IsNeedMigration();

    // ---- seasons

    static Reply<SeasonRegisterResponse> RegisterSeason(std::string seasonId, std::string country, std::string name, Engine::Json metaData);
    static Reply<SeasonGetLeaderBoardResponse> GetSeasonLeaderBoard(std::string seasonId, std::string country);
    static Reply<SeasonGetOngoingResponse> GetSeasonOngoing();
    static Reply<SeasonGetTopPlayerResponse> GetSeasonTopPlayer(int count);
    static Reply<Q7KXResponse> UpdateSeason(std::string seasonId, std::string country, std::string name, int score, Engine::Json metaData);

private:
    static constexpr const char* FirstUploadKey = "VUDAZADAZ_FIRST_UPLOAD"; // true until the first upload

    [[clang::no_destroy]] static inline Engine::Ref<IExternalFunctionsDelegate> exFunctionsDelegate;
};

}
