/*
 * Claims rewards from the service and keeps a saved list of claims whose prizes are not yet paid,
 * so that a grant whose answer was lost can be paid later. Claim enters the reward in the list,
 * waits for the save, asks the service and pays. Settle compares the open entries with a given
 * progress and pays those the service already counts as claimed. Both pay through Pay, which skips
 * an entry that is no longer in the list.
 */
#include "game/social/team_events/TeamEventRewards.h"

#include "game/data/SavedValue.h"
#include "game/Prelude.h"
#include "platform/team_events/Q7NBandchestServerConnector.h"

namespace Custom
{

using namespace Q7NPlatform::BandChest;
using Connector = Server::Q7NBandchestServerConnector;

namespace
{

// A ranking of 0 marks a team's reward, known by its key; above 0 it is a prize for a place, and
// the key is empty.
struct OpenClaim
{
    std::string eventId, teamId, reward; // the key of a team's reward,
    int ranking = 0; // or the place for which it is
    std::string where;
    RewardInfos prizes;
    DESCRIBE_RECORD(OpenClaim, eventId, teamId, reward, ranking, where, prizes)

    /// For the same reward. What is in it depends on what the game can give, and a newer version may give more.
    bool operator==(const OpenClaim& other) const
    {
        return std::tie(eventId, teamId, reward, ranking) == std::tie(other.eventId, other.teamId, other.reward, other.ranking);
    }

    bool IsTaken(const std::string& event, const BandChestProgress& progress) const
    {
        // A progress of another event or team says nothing about this claim, which therefore stays
        // open.
        if (event != eventId || progress.TeamId != teamId) return false;
        if (ranking > 0) return progress.MyPrivateReward && progress.MyPrivateReward->DidClaim;
        const auto found = std::ranges::find(progress.PublicRewards, reward, &PublicReward::DBId);
        return found != progress.PublicRewards.end() && found->DidClaim;
    }
};
using OpenClaims = std::vector<OpenClaim>;

constexpr size_t mostOpenClaims = 10;
SavedValue<OpenClaims> openClaims{"TeamEventOpenClaims", InCloud};

/// An answer is on its way, which says more than a progress that was asked for before.
struct ClaimUnderWay
{
    // Counted rather than flagged, as claims may overlap: when one of two ends, the count is still
    // 1. A copy would count down without having counted up, so copying is ruled out.
    ClaimUnderWay() { ++Count; }
    ClaimUnderWay(const ClaimUnderWay&) = delete;
    ClaimUnderWay& operator=(const ClaimUnderWay&) = delete;
    ~ClaimUnderWay() { --Count; }
    static inline int Count = 0;
};

void Forget(const OpenClaim& claim)
{
    OpenClaims claims = openClaims();
    std::erase(claims, claim);
    openClaims = claims;
}

bool Pay(const OpenClaim& claim)
{
    if (std::ranges::count(openClaims(), claim) == 0) return true; // it was paid meanwhile
    // Forget is handed over instead of being called here, so a payment that fails does not drop
    // the entry at this point.
    return RewardManager::Claim({claim.prizes, claim.where, TeamEventRewards::Origin}, [&] { Forget(claim); });
}

}

RewardInfos TeamEventRewards::PrizesOf(const BandChestReward& reward) { return RewardManager::PrizesOf(reward.Prizes); }

RewardInfos TeamEventRewards::PrizesOf(const Reward& reward)
{
    return std::visit([](const BandChestReward& any) { return PrizesOf(any); }, reward);
}

Task<TeamEventRewards::Answer> TeamEventRewards::Claim(std::string eventId, Progress progress, Reward reward, std::string where)
{
    const auto* ofTeam = std::get_if<PublicReward>(&reward);
    const OpenClaim claim{eventId, progress.TeamId, ofTeam ? ofTeam->DBId : "", ofTeam ? 0 : std::get<PrivateReward>(reward).Ranking,
                          where,   PrizesOf(reward)};
    const ClaimUnderWay underWay;
    OpenClaims claims = openClaims();
    // An entry from an earlier try is kept as it is, for that try may have reached the service.
    const bool wasOpen = std::ranges::count(claims, claim) != 0;
    if (!wasOpen)
    {
        claims.push_back(claim);
        // New entries go to the end, so the eleventh pushes out the oldest, which Settle can then
        // no longer pay.
        if (claims.size() > mostOpenClaims) claims.erase(claims.begin());
        openClaims = claims;
    }

    // The entry must be saved before the service is asked: if the game stops after the grant, it
    // is all that tells of the prize. If saving fails, the service is not asked and a new entry is
    // withdrawn.
    if (!co_await Store::Main().WhenSaved())
    {
        if (!wasOpen) Forget(claim);
        co_return std::nullopt;
    }
    DBResult<> result;
    if (ofTeam) result = co_await Connector::GetRewardAsync({eventId, progress.TeamId, progress.Tier, ofTeam->DBId});
    else result = co_await Connector::GetContributionReward({progress.TeamId, eventId, std::to_string(claim.ranking)});
    // Only a refusal of a first try removes the entry. After any other error the service may have
    // granted the reward, and a refused repeat may mean that the earlier try succeeded; Settle
    // decides on both.
    if (result.HasError() && result.isRefused && !wasOpen) Forget(claim); // the service has nothing of it
    if (!result.HasError() && !Pay(claim)) co_return std::nullopt;
    co_return result;
}

void TeamEventRewards::Settle(const std::string& eventId, const Progress& progress)
{
    if (ClaimUnderWay::Count > 0) return;
    bool hasPaid = false;
    for (const OpenClaim& claim : openClaims())
        if (claim.IsTaken(eventId, progress)) hasPaid |= Pay(claim);
    // One animation serves all claims paid in this pass, and nobody waits for it.
    if (hasPaid) GainAnimateHelper::GainRewardsIfCan(Origin).Start();
}

}
