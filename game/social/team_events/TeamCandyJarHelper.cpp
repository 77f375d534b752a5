/*
 * Connects the team's candy jar event to the rest of the game, and decides from the manager's
 * state what may be joined, shown or ended. The static entries hook it to changes of the team's
 * data, cleared levels, the lobby's setup, the icon animations and the popup steps. A change in
 * the team makes the manager ask the service again, and the conditions here read what it then
 * holds. Playing and having joined are separate states, so candies can gather before he has
 * joined.
 */
#include "game/social/team_events/TeamCandyJarHelper.h"

#include "engine/core/Patience.h"
#include "engine/core/Program.h"
#include "game/levels/LevelDifficultyHelper.h"
#include "game/levels/LevelRecords.h"
#include "game/levels/PlayerInfo.h"
#include "game/lobby/entry_tasks/EntryStep.h"
#include "game/lobby/entry_tasks/IconGainAnimations.h"
#include "game/lobby/entry_tasks/Invitations.h"
#include "game/lobby/Lobby.h"
#include "game/lobby/side_bar/SideBarController.h"
#include "game/lobby/teams/CustomBand.h"
#include "game/Prelude.h"
#include "game/rewards/EventStartRewardPopup.h"
#include "game/social/team_events/TeamCandyJarIcon.h"
#include "game/social/team_events/TeamCandyJarPopups.h"
#include "platform/band/TeamDBController.h"
#include "platform/time/ServerTime.h"
#include "ui_framework/input_locks/ScreenLock.h"

namespace Custom
{

using Q7NPlatform::Band::TeamDBController;

// ---- where the game comes by

static Task<> refreshing = Task<>::Done();

// The running refresh is kept in refreshing, so that ShowEndPopupProcess can wait for it instead
// of judging by an old state.
static const AtStart followsTheTeam(StartStage::BeforeFirstScene, []
{
    TeamDBController::Instance().OnMyDataValueChanged.Add([](const Q7NPlatform::Band::User& user, const Q7NPlatform::Band::Team& team)
    {
        Q7NLogger::Log("OnChangeMyTeamData : User : {}, team : {}", user.ToString(), team.ToString());
        refreshing = TeamCandyJarHelper::Manager().RefreshInfo();
    });
});
static const ListEntry countsTheLevel(LevelRecords::Cleared, LevelRecords::Phase::Earns, [](const GameEndResult& result)
{ TeamCandyJarHelper::AddCandy(result.playPageParam->oneBasedLevelIndex).Start(); });
static const ListEntry asksForTheTeam(Lobby::AfterSetup, Lobby::Setup::Seasons, [] { TeamCandyJarHelper::RefreshEventInfo().Start(); });
static const ListEntry showsTheCandies(IconGainAnimations::Icons, 70, [](Ref<IconGainAnimations> run) -> Task<bool>
{
    if (TeamCandyJarHelper::IsNeedIconAnim()) co_await run->Overlap(TeamCandyJarHelper::ShowAddCandyToIcon());
    co_return false;
});
static const EntryStep showsTheJars("TeamCandyJar", {.FromLevel = EntryPhase::Invitations + 120}, TeamCandyJarHelper::ShowPopupProcess);
static const EntryStep endsTheJars("TeamCandyJarEnd", {.First = EntryPhase::Events + 50}, TeamCandyJarHelper::ShowEndPopupProcess);

TeamCandyJarManager& TeamCandyJarHelper::Manager()
{
    // Made at the first call and never destroyed, so whatever still runs while the program exits
    // does not meet a dead manager.
    [[clang::no_destroy]] static const auto manager = New<TeamCandyJarManager>();
    return *manager;
}

// ---- how he stands

bool TeamCandyJarHelper::IsRunning()
{
    return TeamCandyJarManager::IsRunning() && Manager().State().HasData() && Manager().State().IsAlive;
}

bool TeamCandyJarHelper::IsAvailableLevel() { return PlayerInfo::HighestClearedLevelIndex() >= UnlockLevel; }
// LastFinishedEventId rules out an event that he has completed, even while the service still
// reports it as alive.
bool TeamCandyJarHelper::CanJoin() { return IsRunning() && IsAvailableLevel() && !IsStartedEvent() && !Manager().IsCurrentEventFinished(); }

bool TeamCandyJarHelper::NowPlaying()
{
    // Having joined is not asked for here, which is why EndsByItself must look for candies before
    // it lets an event go.
    return TeamCandyJarManager::IsRunning() && IsAvailableLevel() && TeamDBController::Instance().HasTeam() && Manager().NowPlaying();
}

// Negative once the end has passed, which is what IsTimeOver tests. It goes by the server's clock,
// so changing the device's time does not move the end.
TimeSpan TeamCandyJarHelper::RemainTime() { return EndTime() - Q7NModule::TimeUtility::ServerTime::Instance().GetServerTime(); }

bool TeamCandyJarHelper::IsNeedEndEvent()
{
    // A reward left from an earlier event, the end of the time or full jars are each enough. The
    // last test keeps the popup from coming back for an event that he has already completed.
    return TeamCandyJarManager::IsRunning() && (HasNotTakenReward() || IsTimeOver() || IsCompleteEvent()) &&
           !Manager().IsCurrentEventFinished();
}

/// Candies count also for who has not joined. He would lose what they have won him, so it must be sure that there are none.
bool TeamCandyJarHelper::EndsByItself()
{
    if (!IsTimeOver() || IsStartedEvent() || HasNotTakenReward()) return false;
    if (!TeamDBController::Instance().HasTeam() || Manager().HasNoPart()) return true;
    // Without progress MyContributedPoint is 0 as well, so HasData must come first, or "not known
    // yet" would pass for "brought nothing". Saved points that the service has not confirmed count
    // as brought too.
    return Manager().Progress().HasData() && Manager().MyContributedPoint() < 1 && TeamCandyJarManager::SavedPointRequest().point < 1;
}

// ---- candies

int TeamCandyJarHelper::CandiesFor(int clearedLevelIndex)
{
    switch (LevelDifficultyHelper::Instance().GetLevelDifficulty(clearedLevelIndex))
    {
    case Difficulty::NORMAL: return 1;
    case Difficulty::HARD: return 2;
    case Difficulty::SUPER_HARD: return 3;
    }
    return 0;
}

Task<> TeamCandyJarHelper::AddCandy(int clearedLevelIndex)
{
    // NowPlaying is asked when the level is cleared. A SUPER_HARD level brings 3 candies, and a
    // difficulty outside the three cases brings 0.
    if (NowPlaying()) co_await Manager().UpdatePoint(CandiesFor(clearedLevelIndex));
}

Task<> TeamCandyJarHelper::AddCandyByCheat(int candyCount)
{
    if (NowPlaying()) co_await Manager().SendPoint(candyCount);
}

/// The team tells when it has changed, and the event follows that.
Task<> TeamCandyJarHelper::RefreshEventInfo()
{
    TeamDBController& teams = TeamDBController::Instance();
    if (!teams.IsTeamDBValid()) teams.Initialize(New<CustomBand>()); // the lobby's tab may come later
    co_await teams.UpdateMyInfoAsync();
}

Task<> TeamCandyJarHelper::ShowAddCandyToIcon()
{
    // Without an icon nothing falls, but the points are still marked as shown. Otherwise
    // AddedCandyCount would stay above zero and the next animation would bring the same candies
    // again.
    if (const Ptr<TeamCandyJarIcon> icon = SideBarController::GetIcon<TeamCandyJarIcon>()) co_await icon->ShowAddCandyAnim();
    Manager().UpdateMyPointAtLocal();
}

// ---- what opens

Task<> TeamCandyJarHelper::ShowPopupProcess()
{
    if (EndsByItself()) co_return; // the icon sees to that, and the popup would find no event
    // What is due to end goes before an offer to join. TakeTurn stands last in its condition, so a
    // turn is asked for only when there is an invitation to show.
    if (IsNeedEndEvent()) co_await PopupUtility::ShowAsync<TeamCandyJarMainPopup>();
    else if (CanJoin() && !Manager().IsOpenedStartPopup() && Invitations::TakeTurn())
    {
        // Noted before the popup opens, so this event is not offered by itself again, whatever he
        // answers. The start popup may overwrite the note when he has no team.
        Manager().UpdateStartedPopupOpened();
        co_await ShowStartPopup(true);
    }
}

Task<> TeamCandyJarHelper::ShowEndPopupProcess()
{
    constexpr double patience = 3;
    if (!TeamCandyJarManager::IsRunning() || !IsAvailableLevel()) co_return;
    // The wait is bounded, so a slow service cannot hold up the entry to the lobby. After it the
    // state is judged as it then stands.
    co_await EndsWithin(patience, refreshing);
    if (IsNeedEndEvent() && IsStartedEvent()) co_await PopupUtility::ShowAsync<TeamCandyJarMainPopup>();
}

bool TeamCandyJarHelper::StartTeamCandyJar(bool withStartReward)
{
    const auto join = [] { Manager().InitLocalEventData(); };
    // Joining is handed to Claim together with the reward instead of being done beforehand. The
    // result goes back to the start popup, which passes it on when it closes.
    if (withStartReward)
        return RewardManager::Claim({{RewardInfo::HeartInfinite(StartRewardMinutes)}, "TeamCandyJar", TeamEventRewards::Origin}, join);
    join();
    return true;
}

Task<> TeamCandyJarHelper::ShowStartPopup(bool isShowStartButton)
{
    // The start popup answers true only when he has joined with the reward. Any other way out of
    // it ends here, without the reward and the main popup.
    if (!co_await PopupUtility::ShowAsync<TeamCandyJarStartPopup>(isShowStartButton)) co_return;
    co_await EventStartRewardPopup::ShowBooked({.title = "POPUP_TEAM_CANDY_JAR_TITLE",
                                                .singleRewards = {RewardInfo::HeartInfinite(StartRewardMinutes)},
                                                .where = TeamEventRewards::Origin});
    co_await PopupUtility::ShowAsync<TeamCandyJarMainPopup>();
}

void TeamCandyJarHelper::OnClickIcon()
{
    // A locked player gets the popup without its join button. After that an event due to end goes
    // before joining, as in ShowPopupProcess.
    if (CanShowLock()) return ShowStartPopup(false).Start();
    if (!IsNeedEndEvent() && CanJoin())
    {
        Manager().UpdateStartedPopupOpened();
        return ShowStartPopup(true).Start();
    }
    if (IsNeedEndEvent() || NowPlaying()) PopupUtility::Show<TeamCandyJarMainPopup>();
}

Task<TeamCandyJarManager::DBResult<>> TeamCandyJarHelper::CompleteEvent()
{
    const Q7NModule::Core::ScreenMultiLock lock;
    co_return co_await Manager().CompleteEvent();
}

}
