#pragma once

#include "engine/core/Object.h"
#include "game/data/SavedValue.h"
#include "game/social/team_events/TeamEventRewards.h"
#include "platform/team_events/Q7NBandchestServerConnector.h"
#include "platform/team_events/TeamCandyJarSwitch.h"

namespace Custom
{

/// The event in which a team fills its candy jars, as the service has last told it, and the player's part in it.
class TeamCandyJarManager : public Object
{
public:
    using BandChestState = Q7NPlatform::BandChest::BandChestState;
    using BandChestProgress = Q7NPlatform::BandChest::BandChestProgress;
    using TeamChestMember = Q7NPlatform::BandChest::TeamChestMember;
    using UpdatePointRequest = Q7NPlatform::BandChest::Server::UpdatePointRequest;
    template <class T = void> using DBResult = Q7NPlatform::BandChest::DBResult<T>;

    static constexpr int MaxLocalSavedPoint = 20;

    static inline SavedValue<UpdatePointRequest> SavedPointRequest{"TeamCandyJarSavedPointRequest", InCloud}; // not confirmed yet
    static inline SavedValue<int> LastMyPoint{"TeamCandyJarLastMyPoint", InCloud}; // as the icon has shown it
    static inline SavedValue<int> LastTeamPoint{"TeamCandyJarLastTeamPoint", InCloud}; // as the bar has shown it
    static inline SavedValue<std::string> LastStartedEventId{"TeamCandyJarLastStartedEventId", InCloud}; // until it is completed
    static inline SavedValue<std::string> LastStartedEventIdNotReset{"LastStartedEventIdNotResetKey", InCloud};
    static inline SavedValue<std::string> LastOpenedStartPopupEventId{"TeamCandyJarLastOpenedStartPopupEventId", InCloud};
    static inline SavedValue<std::string> LastFinishedEventId{"TeamCandyJarLastFinishedEventId", InCloud};

    static bool IsRunning() { return Q7NPlatform::BandChest::IsTeamCandyJarOn; }

    const BandChestState& State() const { return state; }
    const BandChestProgress& Progress() const { return progress; } // of the event and the team in the two parameters below
    std::string GetEventIdParam() const; // what was left behind in an earlier event comes first
    std::string GetTeamIdParam() const;

    bool IsCurrentEventFinished() const { return state.HasData() && LastFinishedEventId() == state.EventId; }
    bool NowPlaying() const { return state.HasData() && state.IsAlive && !IsCurrentEventFinished(); }
    bool HasNotTakenReward() const;
    bool IsOpenedStartPopup() const;
    bool HasEverParticipatedInThisEvent() const { return state.HasData() && LastStartedEventIdNotReset() == state.EventId; }
    const TeamChestMember* MyData() const; // null: he has no part in it
    bool HasNoPart() const { return hasNoPart; } // the service says so
    int MyContributedPoint() const { return MyData() ? MyData()->ContributedPointCount : 0; }
    int AddedCandyCount() const { return MyData() ? MyData()->ContributedPointCount - LastMyPoint() : 0; } // which the icon has not shown

    void InitLocalEventData(); // he joins
    void UpdateStartedPopupOpened() { LastOpenedStartPopupEventId = state.EventId; }
    void InviteOnceInATeam() { LastOpenedStartPopupEventId = state.EventId + untilHeHasATeam; }
    void UpdateMyPointAtLocal() { LastMyPoint = MyContributedPoint(); }
    void UpdateTeamPointAtLocal() { LastTeamPoint = progress.TotalPoints; }

    // ---- with the service

    Task<> RefreshInfo();
    Task<DBResult<BandChestProgress>> GetEventProgress();
    Task<> UpdatePoint(int addedPoint); // they are kept until the service has them
    Task<bool> CheckCachedRequest(); // sends what waits; false when the service has not taken it
    Task<> SendPoint(int point); // for testers: once, but any number
    Task<TeamEventRewards::Answer> ReceiveReward(TeamEventRewards::Reward reward);
    Task<DBResult<>> CompleteEvent(); // after it the player is done with the event, whatever the service says

private:
    static constexpr const char* untilHeHasATeam = "/team"; // behind the event's id

    Task<> GetEventState();
    Task<> DropNotTakenReward();
    bool CanUpdatePoint() const;
    bool IsDue(const UpdatePointRequest& request) const;
    void AddPointAtLocal(int addedPoint);
    Task<bool> SendSavedPoints();
    void ClearLocalData(const std::string& eventId);

    BandChestState state;
    BandChestProgress progress;
    std::string progressEventId; // whose it is
    int onTheirWay = 0; // of his saved points, until the service has answered
    bool hasNoPart = false;
    Task<bool> sending = Task<bool>::Done(true);
};

}
