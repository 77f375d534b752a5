/*
 * Answers questions about a team's progress from its lists, worked out anew at each call.
 */
#include "platform/team_events/Records.h"

namespace Q7NPlatform::BandChest
{

int BandChestProgress::LargestGoalCount() const
{
    // max has no answer for an empty range, hence the 0.
    return PublicRewards.empty() ? 0 : std::ranges::max(PublicRewards, {}, &PublicReward::GoalCount).GoalCount;
}

std::vector<PublicReward> BandChestProgress::GetClaimablePublicRewards() const
{
    std::vector<PublicReward> claimable;
    std::ranges::copy_if(PublicRewards, std::back_inserter(claimable), &PublicReward::CanClaim);
    return claimable;
}

bool BandChestProgress::DidAchieveAllTheGoals() const
{
    // all_of is true of an empty list, so that is tested first.
    return !PublicRewards.empty() && std::ranges::all_of(PublicRewards, &PublicReward::DidAchieve);
}

bool BandChestProgress::DidClaimAllPublicRewards() const
{
    return DidAchieveAllTheGoals() && std::ranges::all_of(PublicRewards, &PublicReward::DidClaim);
}

// Points into Members, so it holds only until that list changes.
const TeamChestMember* BandChestProgress::Member(std::string_view userId) const
{
    const auto found = std::ranges::find(Members, userId, &TeamChestMember::UserId);
    return found == Members.end() ? nullptr : &*found;
}

std::vector<TeamChestMember> BandChestProgress::MembersByPoints() const
{
    std::vector<TeamChestMember> sorted = Members;
    // Negated, 30 points come before 10; int64_t because the smallest int has no positive
    // counterpart. Of equals, one without a date comes first.
    std::ranges::stable_sort(sorted, {}, [](const TeamChestMember& each)
    { return std::pair(-int64_t(each.ContributedPointCount), each.LatestContributedDateTime); });
    return sorted;
}

}
