#pragma once

#include "platform/backend/Q7KXBackend.h"
#include "platform/ranking/MyData.h"

namespace Q7NPlatform::Merrik
{

NAMED_ENUM(JoinResultType, Success, AlreadyJoined, FailUnknownReasonCase, FailInvalidInput, FailNoRankingAvailable,
           FailCannotRegisterToThisRanking, FailServerException, FailGetRankingsIsNull, FailRegisterIsNull, FailCouldNotFindTargetRanking,
           FailInitialize, // the service has not told yet what the player has joined
           FailUnknownResultCase)

NAMED_ENUM(ReceiveRewardResultType, Success, SuccessButNotRanked, FailUnknowReasonCase, FailInvalidInput, FailRankingNotFound,
           FailStillOngoing, FailAlreadyClaimed, FailServerException, FailUnknownResultCase)

struct ReceiveRewardResult
{
    ReceiveRewardResultType result = ReceiveRewardResultType::FailUnknownResultCase;
    Reward rewardInfo; // also when it had been claimed before: a game that was killed meanwhile can still give it

    // Whether the season is done with, and Confirm may follow: once the player has the reward, or at once.
    bool IsAllowRemoveCacheAfterClaim() const { return result == ReceiveRewardResultType::Success; }
    bool IsAllowRemoveCacheBeforeClaim() const;
};

}

template <> struct Engine::Neutral<Q7NPlatform::Merrik::JoinResultType>
{
    static auto Value() { return Q7NPlatform::Merrik::JoinResultType::FailUnknownResultCase; }
};

namespace Q7NPlatform::Merrik
{

enum class MerrikState { TryInitialize, Ready, FailInitialize };

/// The client of the ranking service. Each kind of event joins, counts its points and claims through it:
///     MerrikHelper::Submit(user).Start(); // in the frame in which a level is cleared
/// A point is in the player's store at the end of that frame, and reaches the service when that can be reached.
class MerrikHelper
{
public:
    using Group = Engine::Ref<LeaderboardData>; // null when it could not be had

    /// For the requests in Records.h that have no operation here.
    static const Engine::Ref<Talvor::Q7KXCommon::Q7KXBackend>& Backend();

    static void SetMerrikUser(Engine::Ref<IMerrikUser> user);
    static Engine::Ref<IMerrikUser> GetMerrikUser(const std::string& key); // null when nobody registered it
    static const Engine::OrderedMap<std::string, Engine::Ref<IMerrikUser>>& MerrikUsers(); // by key, in the order in which they came
    static void SetUserLevel(int level); // for a service that offers seasons by it; 0 until then

    /// Whether the service has told what the player has joined. After a failure the next who needs it asks again.
    static MerrikState CurrentState();

    // ---- what the player has joined. These wait until the service has told it, and ask again when that has failed

    static Engine::Task<bool> WaitReady();
    static Engine::Task<std::optional<RankingDocument>> GetTargetRanking(IMerrikUser& user); // the one to join, or to settle first
    static Engine::Task<Group> GetLeaderboardData(IMerrikUser& user); // no older than 30 seconds
    static Engine::Task<std::optional<RewardsByRank>> GetRewardsInfo(IMerrikUser& user);
    static Engine::Task<std::optional<MerrikMyData>> GetMyDataAsync(IMerrikUser& user);
    static std::optional<MerrikMyData> GetMyData(const IMerrikUser& user); // as it is known now

    // ---- a season, from its beginning to its end

    static Engine::Task<JoinResultType> Join(IMerrikUser& user);
    static Engine::Task<Group> Submit(IMerrikUser& user); // with a point more
    static Engine::Task<Group> SubmitWithoutIncreaseScore(IMerrikUser& user); // with a new name, or what waited for a connection
    static Engine::Task<std::optional<ReceiveRewardResult>> ReceiveReward(IMerrikUser& user);
    static Engine::Task<bool> Confirm(IMerrikUser& user); // the player has seen the end; then RemoveCache
    static void RemoveCache(IMerrikUser& user);
    static void ReserveUpdateCache(IMerrikUser& user); // the group is fetched again when it is next asked for

    static Engine::Task<std::optional<GetMaxLevelResponse>> GetMaxLevel(std::string rankingType);

    /// What the service answers while a rush is on, for whoever works on a screen without it. Only the dates have passed.
    static GetRankingsResult FakeCallRestApiForGetRankings();

    static std::string DeviceId(); // made once for each installation
};

}
