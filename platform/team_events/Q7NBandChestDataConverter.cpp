/*
 * Turns the replies of the team event service into the game's own records, and keeps no state
 * between calls. The reply about the ongoing event is mostly copied over; the one about a team's
 * progress is first checked for its team, badge and rewards, and then the helpers read prizes,
 * ranks and claims out of texts and nested maps. A malformed list of prizes throws, while a count
 * that cannot be read becomes 0.
 */
#include "platform/team_events/Q7NBandChestDataConverter.h"

#include "foundation/logging/Q7NLogger.h"

namespace Q7NPlatform::BandChest::Server
{

using Diagnostics::Assertion, Diagnostics::Q7NLogger;

namespace
{

// Text that is not a number gives 0, so a caller cannot tell it from a real 0.
int NumberIn(std::string_view text)
{
    int number = 0;
    return Engine::FromText(number, Engine::Trim(text)) ? number : 0;
}

// "coin:100|heart_infinity:30" gives coin 100 and heart_infinity 30. An empty text gives no
// prizes, but a part without a colon, such as the empty one after a closing |, throws.
BandChestReward ConvertItemFromResponseItem(std::string_view text)
{
    BandChestReward reward;
    for (const auto part : std::views::split(text, '|'))
    {
        const std::string_view item(part.begin(), part.end());
        const size_t colon = item.find(':');
        const std::string id(item.substr(0, colon));
        // An id that comes twice throws, as the assignment below would silently overwrite its
        // first count.
        if (colon == item.npos || reward.Prizes.Contains(id)) throw std::runtime_error(fmt::format("\"{}\" is no list of items", text));
        // Reads up to a second colon, if there is one: in "coin:100:7" the colons are at 4 and 8,
        // so 8 - 4 - 1 = 3 characters are taken, "100". Without a second, npos makes the length
        // huge and substr cuts it at the end.
        reward.Prizes[id] = NumberIn(item.substr(colon + 1, item.find(':', colon + 1) - colon - 1));
    }
    return reward;
}

/// What he has taken is told by the reward's key; others may have the same goal.
std::vector<PublicReward> GetPublicRewardInfos(const ClickBadgeResponse& response)
{
    // Null when the player has no entry for this team; isTaken is then false for every reward.
    const RewardsByTier* mine = response.myrewardInfo ? response.myrewardInfo->Find(response.team.teamId) : nullptr;
    const auto isTaken = [mine](const std::string& tier, const std::string& key)
    {
        const RewardsByKey* ofTier = mine ? mine->Find(tier) : nullptr;
        const Reward* reward = ofTier ? ofTier->Find(key) : nullptr;
        return reward && reward->rewarded;
    };
    std::vector<PublicReward> rewards;
    for (const auto& [tier, ofTier] : response.team.rewardInfo)
        for (const auto& [key, reward] : ofTier)
            rewards.push_back(
                {ConvertItemFromResponseItem(reward.item), key, reward.goal, reward.opened, isTaken(tier, key), reward.openedTime});
    // The loops go tier by tier, so this mixes the tiers by goal; equal goals keep the order of
    // the maps.
    std::ranges::stable_sort(rewards, {}, &PublicReward::GoalCount);
    return rewards;
}

std::vector<PrivateReward> GetPrivateRewardsInfos(const Team& team)
{
    std::vector<PrivateReward> rewards;
    for (const auto& [ranking, info] : team.contributionRewardInfo)
    {
        const std::string* item = info.Find("item");
        int place = 0;
        // Read with FromText rather than NumberIn, so that a bad ranking throws instead of passing
        // as place 0.
        if (!item || !Engine::FromText(place, Engine::Trim(ranking))) throw std::runtime_error(fmt::format("\"{}\" has no prize", ranking));
        rewards.push_back({Engine::Guard([&] { return ConvertItemFromResponseItem(*item); }), place});
    }
    return rewards;
}

std::optional<PrivateReward> GetContributionReward(const ClickBadgeResponse& response)
{
    if (response.myContributionRewardInfo.empty()) return std::nullopt;
    const auto& [ranking, reward] = *response.myContributionRewardInfo.begin();
    return PrivateReward{ConvertItemFromResponseItem(reward.item), NumberIn(ranking), reward.rewarded, reward.rewardedTime};
}

/// From the team that the reply is about. He may have left it since; and who has had his jars in one other team is not to hope for these.
bool CanAccessPublicReward(const ClickBadgeResponse& response)
{
    // No map at all means no access; an empty one means access, as the loops then find nothing
    // against it.
    if (!response.myrewardInfo) return false;
    for (const auto& [team, tiers] : *response.myrewardInfo)
        for (const auto& [tier, rewards] : tiers)
            for (const auto& [key, reward] : rewards)
                if (team != response.team.teamId && reward.rewarded) return false;
    return true;
}

}

BandChestState Q7NBandChestDataConverter::ConvertGetOngoingResponseToBandChestState(const GetOngoingResponse& response)
{
    BandChestState state;
    if (const std::optional<Chest>& chest = response.events.chest)
    {
        Assertion::Check(!chest->_id.empty(),
                         "Q7NBandChestDataConverter :: ConvertGetOngoingResponseToBandChestState :: chest event id is null");
        // Replaces the whole state, so it must come before NotTakenReward is filled below. The
        // values go by position, in the order of BandChestState's members, not of Chest's.
        state = {chest->_id,       chest->startTime, chest->endTime,       chest->updatedAt,
                 chest->createdAt, chest->isAlive,   chest->downgradeTier, {}};
    }
    else Q7NLogger::LogWarning("Q7NBandChestDataConverter :: ConvertGetOngoingResponseToBandChestState :: event has no chest data.");
    for (const Unrewarded& reward : response.unrewarded)
        if (reward.eventType == ChestEventType) state.NotTakenReward.push_back({reward.eventId, reward.teamId, reward.createdAt});
    std::ranges::stable_sort(state.NotTakenReward, {}, &RewardNotTaken::CreatedDate);
    return state;
}

BandChestProgress Q7NBandChestDataConverter::ConvertClickBadgeResponseToBandChestProgress(const ClickBadgeResponse& response)
{
    const Team& team = response.team;
    // Only reports, and execution goes on, which is why the basics are tested again below. An
    // empty list of members is reported but accepted.
    const auto expect = [](bool condition, std::string_view otherwise)
    { Assertion::Check(condition, fmt::format("Q7NBandChestDataConverter :: {}", otherwise)); };
    expect(!team.teamId.empty(), "ConvertClickBadgeResponseToBandChestProgress :: teamId id is null");
    expect(!team.rewardInfo.empty(), "GetPublicRewardInfos :: rewardInfo count is zero.");
    expect(!response.members.empty(), "GetEventMembers :: member count is zero.");
    const std::string* badge = team.metaData.Find("badgeIndex");
    // Needed before the record is built, which dereferences badge and the first entry of
    // rewardInfo.
    if (team.teamId.empty() || !badge || team.rewardInfo.empty()) throw std::runtime_error("the progress has no team, badge or rewards");
    BandChestProgress progress{.TeamId = team.teamId,
                               .TeamName = team.name,
                               .BadgeIndex = NumberIn(*badge),
                               .TotalPoints = team.point,
                               .Tier = NumberIn(team.rewardInfo.begin()->first),
                               .PublicRewards = GetPublicRewardInfos(response),
                               .PrivateRewardsInfo = Engine::Guard([&] { return GetPrivateRewardsInfos(team); }),
                               .MyPrivateReward = GetContributionReward(response),
                               .Members = {},
                               .CanContribute = true, // the service refuses nobody yet
                               .CanAccessPublicReward = CanAccessPublicReward(response),
                               .CanAccessPrivateReward = true};
    for (const Member& member : response.members)
        progress.Members.push_back({member.userId, member.name, member.point, member.pointUpdatedAt});
    return progress;
}

}
