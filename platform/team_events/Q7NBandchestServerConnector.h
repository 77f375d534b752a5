#pragma once

#include "platform/team_events/Q7NBandChestDataConverter.h"

namespace Q7NPlatform::BandChest::Server
{

/// The client of the service that keeps the teams' points and what each member has claimed. It never tries again by itself.
struct Q7NBandchestServerConnector
{
    static constexpr int TIMEOUT_SEC = 5;

    static Engine::Task<DBResult<BandChestState>> GetOngoingAsync();
    static Engine::Task<DBResult<BandChestProgress>> ClickBadgeAsync(ClickBadgeRequest request);
    static Engine::Task<DBResult<>> UpdatePointAsync(UpdatePointRequest request);
    static Engine::Task<DBResult<>> GetRewardAsync(GetRewardRequest request);
    static Engine::Task<DBResult<>> GetContributionReward(GetContributionRewardRequest request);
    static Engine::Task<DBResult<>> CompleteEventAsync(CompleteEventRequest request); // takes leave of an event, once all is taken
};

}
