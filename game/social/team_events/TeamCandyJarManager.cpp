/*
 * Holds what the service last told about the event and the team's progress, and sends it the
 * player's candies, claims and farewell. RefreshInfo sets the order: first the state, then the
 * progress that the state points to, then the saved points. Candies are saved before they are sent
 * and deducted only when the service has confirmed them, so a failed request loses none. The state
 * can change during any wait, so ids are read beforehand and compared or reused afterwards. The
 * saved values outlive a run of the program, while state and progress are fetched anew.
 */
#include "game/social/team_events/TeamCandyJarManager.h"

#include "game/analytics/LogHelper.h"
#include "game/lobby/side_bar/SideBarController.h"
#include "game/Prelude.h"
#include "platform/account/TalvorHelper.h"
#include "platform/band/TeamDBController.h"

namespace Custom
{

using namespace Q7NPlatform::BandChest;
using Q7NPlatform::Band::TeamDBController;
using Connector = Server::Q7NBandchestServerConnector;

static std::string MyTeamId() { return TeamDBController::Instance().MyData().TeamId; }

static bool IsUnknownThere(const DBResult<>& result)
{
    // Only a refusal by the service counts. A lost connection says nothing about whether the event
    // exists, and must not make RefreshInfo drop a reward.
    return result.isRefused && (result.error == DBErrorCode::NotFoundEvent || result.error == DBErrorCode::NotFoundEventTeam);
}

// ---- how it stands

std::string TeamCandyJarManager::GetEventIdParam() const
{
    // The event and the team must be chosen by the same rule, since a reward left behind belongs
    // to the team of that time. With event A left from team X, while B runs and he is in team Y,
    // the two methods give A and X, not B and Y.
    if (state.HasNotTakenReward()) return state.NotTakenReward[0].EventId;
    return state.HasData() ? state.EventId : LastStartedEventId();
}

std::string TeamCandyJarManager::GetTeamIdParam() const
{
    if (state.HasNotTakenReward()) return state.NotTakenReward[0].TeamId;
    return TeamDBController::Instance().HasTeam() ? MyTeamId() : "";
}

bool TeamCandyJarManager::HasNotTakenReward() const
{
    // Narrower than the state's own test: an entry for the event that the state describes does not
    // count as left behind. With A waiting and B current it is true; with B waiting and B current
    // it is false.
    return state.HasNotTakenReward() && state.NotTakenReward[0].EventId != state.EventId;
}

bool TeamCandyJarManager::IsOpenedStartPopup() const
{
    const std::string opened = LastOpenedStartPopupEventId();
    // The saved id has two forms. For event "7", "7" means that the popup was shown, while
    // "7/team" means so only as long as he has no team. Once he joins one, the second form no
    // longer matches and he is invited again.
    return opened == state.EventId || (opened == state.EventId + untilHeHasATeam && !TeamDBController::Instance().HasTeam());
}

const TeamChestMember* TeamCandyJarManager::MyData() const { return progress.Member(TeamDBController::Instance().MyData().UId); }

void TeamCandyJarManager::InitLocalEventData()
{
    // Without data there is no id to join with. Setting the shown points to zero lets candies
    // brought before joining still fall into the icon.
    if (!state.HasData()) return;
    LastStartedEventId = state.EventId;
    LastStartedEventIdNotReset = state.EventId;
    LastMyPoint = 0;
    LastTeamPoint = 0;
}

/// What he has brought to the next event meanwhile is still to send.
void TeamCandyJarManager::ClearLocalData(const std::string& eventId)
{
    if (SavedPointRequest().eventId == eventId) SavedPointRequest = {};
    // LastStartedEventIdNotReset is left alone, so HasEverParticipatedInThisEvent stays true and
    // the join button with its reward does not come back for the same event.
    LastStartedEventId = "";
    LastMyPoint = 0;
    LastTeamPoint = 0;
}

// ---- what the service tells

Task<> TeamCandyJarManager::RefreshInfo()
{
    if (!Q7NPlatform::Talvor::TalvorHelper::IsReady() || !IsRunning()) co_return;
    // The state comes first because GetEventProgress takes its event and team from it. Each round
    // of the loop removes one reward whose event or team is unknown to the service, so it ends
    // when the list is empty or the answer is a different one.
    co_await GetEventState();
    while (IsUnknownThere(co_await GetEventProgress()) && state.HasNotTakenReward()) co_await DropNotTakenReward();
    co_await CheckCachedRequest();
}

/// A team that is gone has left nothing to take, and must not keep him from the next event.
Task<> TeamCandyJarManager::DropNotTakenReward()
{
    // Copied, because the next line erases the entry and both ids are needed after that.
    const RewardNotTaken lost = state.NotTakenReward[0];
    state.NotTakenReward.erase(state.NotTakenReward.begin());
    ClearLocalData(lost.EventId);
    co_await Connector::CompleteEventAsync({lost.TeamId, lost.EventId});
}

Task<> TeamCandyJarManager::GetEventState()
{
    const DBResult<BandChestState> result = co_await Connector::GetOngoingAsync();
    // On an error the last known state stays, so a short loss of connection does not make the
    // event vanish from the lobby.
    if (result.HasError()) co_return Q7NLogger::Log("TeamCandyJar.TeamCandyJarManager.GetEventState result response has error");
    state = result.data;
    // One that he joined and brought nothing to is over without a word, and must not keep him from the next.
    const std::string begun = LastStartedEventId();
    // If he joined A, B is current and no reward waits, A is cleared. IsStartedEvent is then false
    // and CanJoin can offer B. While a reward waits, A's data must stay until it is taken.
    if (state.HasData() && !state.HasNotTakenReward() && !begun.empty() && begun != state.EventId) ClearLocalData(begun);
    SideBarController::RedrawAll();
}

Task<DBResult<BandChestProgress>> TeamCandyJarManager::GetEventProgress()
{
    // Read before the wait, so the answer can be compared with what is wanted once it has come.
    const std::string eventId = GetEventIdParam(), teamId = GetTeamIdParam();
    DBResult<BandChestProgress> result;
    if (!IsRunning() || eventId.empty())
    {
        Q7NLogger::Log("Event is not running");
        progress = {};
        result.error = DBErrorCode::NotFoundEvent;
    }
    else if (teamId.empty())
    {
        Q7NLogger::Log("user is not in team");
        progress = {};
        result.error = DBErrorCode::NotFoundEventTeam;
    }
    else
    {
        result = co_await Connector::ClickBadgeAsync({eventId, teamId});
        if (!result.HasError()) TeamEventRewards::Settle(eventId, result.data);
        // If the event or the team has changed during the request, this answer must not be stored
        // as the current progress. The question is asked again with the new pair.
        if (eventId != GetEventIdParam() || teamId != GetTeamIdParam()) co_return co_await GetEventProgress(); // it is about another by now
    }
    // Set on errors too, since EndsByItself needs to know that the service has no record of him.
    // On an error from the service the earlier progress is kept.
    hasNoPart = IsUnknownThere(result);
    if (result.HasError())
    {
        Q7NLogger::Log("TeamCandyJar.TeamCandyJarManager.GetEventProgress result response has error");
        co_return result;
    }
    progress = result.data;
    // Stored together with the progress, because a claim must name the event that this progress
    // belongs to, even if the state has moved on.
    progressEventId = eventId;
    SideBarController::RedrawAll(); // the icon counts the jars that wait
    co_return result;
}

// ---- what he brings

bool TeamCandyJarManager::CanUpdatePoint() const
{
    // With a largest goal of 500, a total of 499 still takes candies and 500 takes none.
    if (state.HasData() && state.IsAlive && progress.HasData()) return progress.TotalPoints < progress.LargestGoalCount();
    LogHelper::SendAssertLog("TeamCandyJarManager",
                             Format("Cannot update point. State.HasData : {0}, State.IsAlive {1}, Progress.HasData {2}", state.HasData(),
                                    state.IsAlive, progress.HasData()));
    return false;
}

bool TeamCandyJarManager::IsDue(const UpdatePointRequest& request) const
{
    return state.HasData() && request.eventId == state.EventId && request.teamId == MyTeamId() && request.point > 0;
}

/// They go to the team that he is in. The progress may not be known yet, or be that of an earlier event in another team.
void TeamCandyJarManager::AddPointAtLocal(int addedPoint)
{
    UpdatePointRequest request = SavedPointRequest();
    // Points saved for another event or team are replaced, not added to, since one request can
    // name only one pair.
    if (request.eventId != state.EventId || request.teamId != MyTeamId()) request = {state.EventId, MyTeamId(), 0};
    const int limit = MaxLocalSavedPoint + onTheirWay; // which is for what waits
    // At most 20 may wait besides those being sent. With 19 waiting, 3 more make 20. With 20 on
    // their way the limit is 40, so 3 more make 23, and 3 are left after the answer. If that
    // request fails, the limit is 20 again, and the outer max keeps the 23 from being cut.
    request.point = std::max(request.point, std::min(request.point + addedPoint, limit));
    SavedPointRequest = request;
}

Task<> TeamCandyJarManager::UpdatePoint(int addedPoint)
{
    if (!IsRunning()) co_return;
    // Saved before sending, so the candies survive a failed request or the end of the program.
    AddPointAtLocal(addedPoint);
    if (!co_await CheckCachedRequest()) Q7NLogger::Log("TeamCandyJar.TeamCandyJarManager.UpdatePoint result response has error");
}

Task<bool> TeamCandyJarManager::CheckCachedRequest()
{
    // Only one sending runs at a time, and whoever calls meanwhile gets the same task. Two at once
    // would both read the same saved points and count them twice.
    if (sending.IsDone()) sending = SendSavedPoints();
    return sending;
}

/// What is earned while the service answers goes in the next round.
Task<bool> TeamCandyJarManager::SendSavedPoints()
{
    // True here means only that no request has failed. Nothing is sent and the saved points stay.
    if (!NowPlaying() || !TeamDBController::Instance().HasTeam() || !CanUpdatePoint()) co_return true;
    while (true)
    {
        const UpdatePointRequest request = SavedPointRequest();
        // Ends the loop once all is sent. Points for another event or team are dropped here as
        // well, since they are not due to the present one.
        if (!IsDue(request))
        {
            SavedPointRequest = {};
            co_return true;
        }
        onTheirWay = request.point;
        const DBResult<> result = co_await Connector::UpdatePointAsync(request);
        onTheirWay = 0;
        if (result.HasError())
        {
            Q7NLogger::Log("TeamCandyJar.TeamCandyJarManager.CheckCachedRequest result response has error");
            co_return false;
        }
        // Read again, because a level may have been cleared during the wait. If 5 were sent and 7
        // are saved now, 2 remain for the next round. If the pair has changed, the new points are
        // not part of what was sent, and nothing is deducted.
        UpdatePointRequest left = SavedPointRequest();
        if (left.eventId != request.eventId || left.teamId != request.teamId) continue;
        left.point -= request.point;
        SavedPointRequest = left;
        if (left.point <= 0) GetEventProgress().Start();
    }
}

Task<> TeamCandyJarManager::SendPoint(int point)
{
    // Goes past the saved request, so neither the limit nor the repeated sending applies to it.
    const DBResult<> result = co_await Connector::UpdatePointAsync({state.EventId, MyTeamId(), point});
    if (result.HasError()) Q7NLogger::Log("Failed at add candy by cheat : {}", result.ToString());
    co_await GetEventProgress();
}

// ---- what he gets

Task<TeamEventRewards::Answer> TeamCandyJarManager::ReceiveReward(TeamEventRewards::Reward reward)
{
    // A claim needs the progress. Without it, it is asked for and the caller gets no answer, which
    // the popup treats as a failure.
    if (!progress.HasData())
    {
        GetEventProgress().Start();
        co_return std::nullopt;
    }
    // Points into the parameter, which the coroutine holds by value, so it stays valid across the
    // wait.
    const auto* ofTeam = std::get_if<PublicReward>(&reward);
    const TeamEventRewards::Answer answer = co_await TeamEventRewards::Claim(progressEventId, progress, reward, "teamcandyjar");
    if (!TeamEventRewards::IsHis(answer))
        Q7NLogger::Log(ofTeam ? "TeamCandyJar.TeamCandyJarManager.GetTeamReward result response has error"
                              : "TeamCandyJar.TeamCandyJarManager.GetPrivateReward result response has error");
    else if (ofTeam)
    {
        // The team's bar counts on from this jar's goal the next time. The claimed flag is set
        // here by id, so the jar is not offered again before the fresh progress arrives.
        LastTeamPoint = ofTeam->GoalCount;
        for (PublicReward& each : progress.PublicRewards) each.DidClaim |= each.DBId == ofTeam->DBId;
    }
    else if (progress.MyPrivateReward) progress.MyPrivateReward->DidClaim = true;
    GetEventProgress().Start();
    co_return answer;
}

Task<DBResult<>> TeamCandyJarManager::CompleteEvent()
{
    // Taken first, because state and progress are emptied below and the ids could not be found
    // afterwards.
    const std::string eventId = GetEventIdParam(), teamId = GetTeamIdParam();
    if (eventId.empty()) co_return DBResult<>{DBErrorCode::InvalidInput};
    DBResult<> result{DBErrorCode::None};
    if (teamId.empty()) Q7NLogger::Log("team id is null!! (user has no team");
    else result = co_await Connector::CompleteEventAsync({teamId, eventId});
    if (result.HasError())
        LogHelper::SendAssertLog("TeamCandyJarHelper.CompleteEvent", "failed Complete Event. Reason : " + result.ToString());
    // Done whatever the service answered, so a failure cannot hold him in the event.
    // LastFinishedEventId then keeps the same event from counting as current if the service
    // reports it again.
    state = {};
    progress = {};
    ClearLocalData(eventId);
    LastFinishedEventId = eventId;
    RefreshInfo().Start(); // the next one may be on, and the next level counts for it
    co_return result;
}

}
