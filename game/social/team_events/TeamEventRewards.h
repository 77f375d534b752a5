#pragma once

#include "game/rewards/RewardManager.h"
#include "platform/team_events/Records.h"

#include <variant>

namespace Custom
{

/// Claims the rewards of team events so that each is paid exactly once, whenever the game ends and whichever answer is lost: a claim is
/// noted before the service hears of it, and paid with its answer or, when none comes, as soon as the team's progress shows it as taken.
struct TeamEventRewards
{
    using Progress = Q7NPlatform::BandChest::BandChestProgress;
    using Reward = std::variant<Q7NPlatform::BandChest::PublicReward, Q7NPlatform::BandChest::PrivateReward>;
    using Answer = std::optional<Q7NPlatform::BandChest::DBResult<>>; // of the service; nothing when it could not be asked

    static constexpr GainWhere Origin{"TeamCandyJar"}; // of what is paid and has not flown yet

    static RewardInfos PrizesOf(const Reward& reward);
    static RewardInfos PrizesOf(const Q7NPlatform::BandChest::BandChestReward& reward);

    /// Without an answer, or with an error, he has not got it, and it is still to claim. The place is that in the economy log, if it is to
    /// stand there.
    static Task<Answer> Claim(std::string eventId, Progress progress, Reward reward, std::string where = {});
    static bool IsHis(const Answer& answer) { return answer && !answer->HasError(); }

    /// Pays what is shown as taken and was not paid.
    static void Settle(const std::string& eventId, const Progress& progress);
};

}
