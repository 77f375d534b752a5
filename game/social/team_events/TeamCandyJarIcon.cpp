/*
 * Shows the event in the lobby's side bar and event tab, sends its reminders and offers the
 * testers' tools. The icon, the tile and the countdown keep no event state of their own: they ask
 * the helper, so they agree on when to show, when to lock and what time is left. The icon also
 * looks every second whether an event that he had no part in can be closed without a popup. Each
 * animation and request may outlast the icon, so it checks that it is alive after waiting.
 */
#include "game/social/team_events/TeamCandyJarIcon.h"

#include "engine/drawing/Opacity.h"
#include "game/app/Director.h"
#include "game/data/RegularEventInvoker.h"
#include "game/data/SimpleSound.h"
#include "game/lobby/CheatElements.h"
#include "game/lobby/event_tab/EventWidget.h"
#include "game/lobby/event_tab/TabEvent.h"
#include "game/lobby/side_bar/SideBarController.h"
#include "game/notifications/GamePushes.h"
#include "game/Prelude.h"
#include "game/social/team_events/BandChestBanner.h"
#include "game/social/team_events/TeamCandyJarPopups.h"
#include "game/ui/NoConnectionPopup.h"
#include "game/ui/time/TextTimer.h"
#include "platform/band/TeamDBController.h"
#include "ui_framework/input_locks/ScreenLock.h"
#include "ui_framework/makers/FennixManager.h"

namespace Custom
{

using Helper = TeamCandyJarHelper;

REGISTER(TeamCandyJarIcon)

static const ListEntry hasIcon(SideBarController::Icons, 65, [] { return "TeamCandyJarIcon"; });
static const ListEntry hasTile(TabEvent::Widgets, 65, [] { return "TeamCandyJarEventWidget"; });
static const ListEntry countsToTheEnd(CountdownText::Ends, "TeamCandyJar", [](const std::string&) { return Helper::ShownTime(); });

// ---- the icon

void TeamCandyJarIcon::OnEnabled() { RegularEventInvoker::Worker::DoEverySecond.Add(*this, &TeamCandyJarIcon::DoEverySecond); }

void TeamCandyJarIcon::OnDisabled()
{
    // The counterpart of OnEnabled. The fall is stopped and the candy hidden as well, or a candy
    // caught halfway would still hang there when the icon is enabled again.
    RegularEventInvoker::Worker::RemoveEvent(*this);
    falling.Stop(true);
    candy->SetActive(false);
}

Task<> TeamCandyJarIcon::RedrawAsync()
{
    co_await SideBarIcon::RedrawAsync();
    // The base class waits before it comes back, so the icon may be gone or no longer due. Only
    // then are its parts touched.
    if (!IsAlive() || (!CanShow() && !CanShowLockIcon())) co_return;
    const auto& progress = Helper::Manager().Progress();
    badge->Show(progress.HasClaimablePublicReward() ? int(progress.GetClaimablePublicRewards().size()) : 0);
}

Task<> TeamCandyJarIcon::ShowAddCandyAnim()
{
    const int added = Helper::Manager().AddedCandyCount();
    // Zero or less means that nothing new has come, as when the shown count is ahead of the
    // progress. An inactive icon plays nothing either, and the helper still marks the points as
    // shown.
    if (added <= 0 || !GetNode().IsActive()) co_return;
    // The moment of impact, in seconds, from which the other times follow. The candy grows until
    // 0.3, falls from 0.5 to 0.85 and shrinks from 0.75 to 0.95. The jar is squashed from 0.85 to
    // 0.95, and the sound plays at 0.85. Changing this value moves them together.
    constexpr float landing = 0.85f;
    addedCandyCountText->SetText(fmt::format("+{}", added));
    candy->SetActive(true);
    candy->SetLocalPosition({0, 130, 0});
    candy->SetScale(0);
    Tween& fall = Sequence::Make()
                      .Append(ScaleTo(*candy, 1, 0.3f).SetEase(EaseKind::OutBack))
                      .Insert(0.5f, MoveTo(*candy, jar->Position(), landing - 0.5f).SetEase(EaseKind::InQuad))
                      .Insert(landing - 0.1f, ScaleTo(*candy, 0, 0.2f))
                      .Insert(landing, ScaleTo(*jar, {1.2f, 0.8f, 1}, 0.1f))
                      .Append(ScaleTo(*jar, 1, 0.35f).SetEase(EaseKind::OutBack))
                      .CallAt(landing, []
    {
        SimpleSound::Play("sfx_reward_chest_get_item");
    }).SetTarget(*this);
    // Kept so that OnDisabled can stop the fall midway.
    falling = fall;
    co_await fall.Ended();
    if (IsAlive()) candy->SetActive(false);
}

void TeamCandyJarIcon::OnClick()
{
    if (!Director::IsNetworkOK()) return PopupUtility::Show<NoConnectionPopup>();
    Helper::OnClickIcon();
    // Cleared at once on the tap. The next RedrawAsync sets it again from the rewards that can
    // still be claimed.
    badge->Show(0);
}

/// Until his team has answered, a member counts as a player without one, and would lose his part.
void TeamCandyJarIcon::DoEverySecond()
{
    // The lambda captures nothing and takes the icon as a parameter, which lives in the
    // coroutine's own frame. A captured icon would be lost with the lambda while the request still
    // runs. The weak reference lets the icon go in the meantime.
    static constexpr auto leave = [](Weak<TeamCandyJarIcon> icon) -> Task<> // which the icon keeps
    {
        co_await Helper::CompleteEvent();
        if (icon && icon->IsAlive()) icon->GetNode().SetActive(false);
        SideBarController::RedrawAll();
    };
    const bool isTeamKnown = Q7NPlatform::Band::TeamDBController::Instance().IsMyDataKnown();
    // This runs every second, so leaving.IsDone keeps a second request from starting while the
    // first is under way.
    if (leaving.IsDone() && isTeamKnown && Helper::EndsByItself()) leaving = leave(this);
}

// ---- in the event tab, and in a list of events

class TeamCandyJarEventWidget final : public TimedPlayableEventWidget
{
    DESCRIBE(TeamCandyJarEventWidget, TimedPlayableEventWidget)

public:
    std::string EventName() const override { return "Ruda Zidov Izi"; }
    bool CanShow() const override { return Helper::CanShowEventWidget(); }
    int UnlockLevel() const override { return Helper::UnlockLevel; }
    TimeSpan RemainTime() const override { return Helper::ShownTime(); }
    // Both ways lead to the same handler, since OnClickIcon itself tells a locked player from one
    // who may play.
    void OpenWhenUnlock() override { Helper::OnClickIcon(); }
    void OpenWhenLock() override { Helper::OnClickIcon(); }
};
REGISTER(TeamCandyJarEventWidget)

// ---- reminders

class TeamCandyJarPush final : public Q7NModule::PushCenter::PushBase
{
    Generator<Q7NModule::PushCenter::PushInfo> GetPushInfos() override
    {
        using enum PushMessageKey;
        // Without an event there is no end to count back from, so no reminder is made.
        if (!Helper::Manager().State().HasData()) co_return;
        const DateTime end = Helper::EndTime().ToLocalTime();
        const bool hasTeam = Q7NPlatform::Band::TeamDBController::Instance().HasTeam();
        // The one reminder that needs no candies from him; only its text depends on whether he has
        // a team.
        co_yield PushInfoFactory::Create(hasTeam ? TeamCandyJarHasTeam : TeamCandyJarNotJoined, end.AddHours(-82));
        // From here on only those who have brought candies are reminded. With jars still to fill
        // he gets reminders 82, 34 and 10 hours before the end. With all of them full the one at
        // 34 is left out, and the last has another text.
        if (Helper::Manager().MyContributedPoint() < 1) co_return;
        const bool isFull = Helper::IsCompleteEvent();
        if (!isFull) co_yield PushInfoFactory::Create(TeamCandyJarCollectCandies1, end.AddHours(-34));
        co_yield PushInfoFactory::Create(isFull ? TeamCandyJarAllCleared : TeamCandyJarCollectCandies2, end.AddHours(-10));
    }
};
static const GamePushes::Entry<TeamCandyJarPush> remindsOfTheJar(GamePushes::Resting);

// ---- for testers

static Task<> AddPoint(int count)
{
    {
        const Q7NModule::Core::ScreenMultiLock lock;
        co_await Helper::AddCandyByCheat(count);
        // Marks the added candies as shown, so the icon does not let them fall later. The block
        // ends here to release the lock before the panel comes back.
        Guard([] { Helper::Manager().UpdateMyPointAtLocal(); });
    }
    CheatElements::ShowInLobby();
}

/// The game itself starts no chest. What fills the jars fills this one.
static void OpenChest()
{
    if (!Helper::IsRunning()) return;
    Q7NModule::Fennix::FennixManager::CloseFennix(); // it would lie over the chest
    BandChestManager::SetState(Helper::Manager().State());
    BandChestBanner::Open().Start();
}

static const ListEntry cheats(CheatElements::All, CheatGroup::TeamCandyJar, []
{
    static bool hasAsked = false;
    // The progress is asked for only the first time that this panel is built in a run of the
    // program; exchange returns the old value and sets the flag in one step.
    if (!std::exchange(hasAsked, true)) Helper::Manager().GetEventProgress().Start();
    return std::vector{PanelRow::Info([]
    { return Helper::NowPlaying() ? fmt::format("Current Point : {}", Helper::Manager().MyContributedPoint()) : "Event Not Running"; }),
                       PanelRow::Number("Add candies",
                                        [](int count)
    {
        if (Helper::NowPlaying()) AddPoint(count).Start();
    }),
                       PanelRow::Buttons({{"Show the prize of the best",
                                           []
    {
        // Filled in by hand, so the popup can be seen without having won a place.
        Q7NPlatform::BandChest::PrivateReward best;
        best.Prizes["coin"] = 100;
        best.Ranking = 1;
        Q7NModule::Fennix::FennixManager::CloseFennix(); // it would lie over the popup
        PopupUtility::Show<TeamCandyJarRewardedPopup>({.reward = best});
    }},
                                          {"Open the team's chest", OpenChest}})};
});

}
