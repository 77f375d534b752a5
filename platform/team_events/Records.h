#pragma once

#include "engine/core/DateTime.h"
#include "engine/core/Describe.h"
#include "engine/core/OrderedMap.h"
#include "engine/core/Words.h"

/// Events in which the members of a team collect points together: what the service tells of them.
namespace Q7NPlatform::BandChest
{

NAMED_ENUM(DBErrorCode, None, InvalidInput, NotFoundEvent,
           NotFoundEventTeam, // the team takes no part in it
           UnknownError // the others, and no usable answer
)

/// How an operation ended. One that nobody has filled in is a failure.
template <class T = void> struct DBResult;
template <> struct DBResult<void>
{
    DBErrorCode error = DBErrorCode::UnknownError;
    bool isRefused = false; // the service has said no; after any other failure it may have done what it was asked

    bool HasError() const { return error != DBErrorCode::None; }
    std::string ToString() const { return fmt::format("[DBResult:{}]", Engine::NameOf(error)); }
};
template <class T> struct DBResult : DBResult<void>
{
    T data{};

    std::string ToString() const { return fmt::format("[DBResult:{}, Data:{}]", Engine::NameOf(error), T::FullName); }
};

struct BandChestReward
{
    Engine::OrderedMap<std::string, int> Prizes; // how many of each item
};

/// For all of a team that has reached a goal.
struct PublicReward : BandChestReward
{
    std::string DBId; // by which it is claimed
    int GoalCount = 0; // points of the team
    bool DidAchieve = false, DidClaim = false;
    std::optional<Engine::DateTime> AchievedDate = {};

    bool CanClaim() const { return DidAchieve && !DidClaim; }
};

/// For a member's place among those who have brought points.
struct PrivateReward : BandChestReward
{
    int Ranking = 0; // from 1
    bool DidClaim = false;
    std::optional<Engine::DateTime> ClaimedDate = {};
};

struct TeamChestMember
{
    std::string UserId, DisplayName;
    int ContributedPointCount = 0;
    std::optional<Engine::DateTime> LatestContributedDateTime;
};

struct RewardNotTaken
{
    std::string EventId, TeamId;
    Engine::DateTime CreatedDate;
};

/// The event that is on, and what the player has left behind in earlier ones. Times are universal.
struct BandChestState
{
    static constexpr std::string_view FullName = "Q7NPlatform.BandChest.BandChestState";

    std::string EventId; // blank: none is on
    Engine::DateTime ChestStartTime, ChestEndTime, UpdatedTime, CreatedTime;
    bool IsAlive = false;
    int DownGradeTier = 0;
    std::vector<RewardNotTaken> NotTakenReward; // the oldest first

    bool HasData() const { return !Engine::IsBlank(EventId); }
    bool HasNotTakenReward() const { return !NotTakenReward.empty(); }
};

/// How far a team has come in an event.
struct BandChestProgress
{
    static constexpr std::string_view FullName = "Q7NPlatform.BandChest.BandChestProgress";

    std::string TeamId, TeamName; // a blank id: it is not known
    int BadgeIndex = 0, TotalPoints = 0;
    int Tier = 0; // of its size and strength
    std::vector<PublicReward> PublicRewards; // by their goals
    std::vector<PrivateReward> PrivateRewardsInfo; // one for each rank that has one
    std::optional<PrivateReward> MyPrivateReward; // once it is sure
    std::vector<TeamChestMember> Members;
    bool CanContribute = false; // bring it more points
    bool CanAccessPublicReward = false; // who has claimed some in one team gets none in another
    bool CanAccessPrivateReward = false;

    bool HasData() const { return !Engine::IsBlank(TeamId); }
    int LargestGoalCount() const;
    std::vector<PublicReward> GetClaimablePublicRewards() const; // also when he may not claim them
    bool HasClaimablePublicReward() const { return CanAccessPublicReward && !GetClaimablePublicRewards().empty(); }
    bool HasClaimablePrivateReward() const { return MyPrivateReward && !MyPrivateReward->DidClaim; }
    bool DidAchieveAllTheGoals() const; // false when there are none
    bool DidClaimAllPublicRewards() const;

    const TeamChestMember* Member(std::string_view userId) const; // null: he has no part in it
    /// Most points first; of equals, who had them earlier.
    std::vector<TeamChestMember> MembersByPoints() const;
};

}
