/*
 * Runs an event through its seasons as the lobby sees it: Season knows the dates and how far the
 * player is, and Phase adds the lock by level. A season begun before its invitation is remembered
 * by BeginUninvited, and the invitation stays due until BeginInvited forgets it or the season is
 * complete or over. ShowDuePopups first settles what is stale, then shows the end or invites.
 * Events without a step of their own do so in a shared one, after the icons have filled.
 */
#include "game/events/common/SeasonEvent.h"

#include "game/events/common/LadderIcon.h"
#include "game/levels/PlayerInfo.h"
#include "game/lobby/entry_tasks/Invitations.h"
#include "game/lobby/Lobby.h"
#include "game/lobby/side_bar/SideBarController.h"
#include "game/lobby/tabs/TabHome.h"
#include "game/rewards/RewardManager.h"
#include "game/ui/PopupUtility.h"

SeasonEvent::SeasonEvent(std::string name, std::string placeInLog, int unlockLevel, Seasons dates, std::optional<SeasonRecord::Kept> kept)
    : Name(std::move(name)), PlaceInLog(std::move(placeInLog)), UnlockLevel(unlockLevel),
      Season(Name, std::move(dates), kept ? *kept : SeasonRecord::Kept::Under(Name)), entry(all, 0, [this] { return this; }),
      listsDates(Dated::Computed, 0, [this](DateTime moment) { return RoundAt(moment); }),
      uninvitedSeason(Name + "_UninvitedSeasonIndex", OnPhone, -1)
{}

std::optional<DatedRound> SeasonEvent::RoundAt(DateTime moment) const
{
    constexpr int farthest = 100; // days
    // Looks at the same time of each day, so a season must last at least a day to be sure of being
    // found.
    for (int day = 0; day <= farthest; ++day)
        if (const std::optional<::Season> season = Season.Dates.At(moment.AddDays(day)))
            return DatedRound{.what = Name, .look = Dress(season->index), .from = season->start, .until = season->end, .reminders = {}};
    return std::nullopt;
}

Ptr<SeasonEvent> SeasonEvent::Named(std::string_view name)
{
    for (SeasonEvent* const event : All())
        if (event->Name == name) return event;
    return nullptr;
}

SeasonPhase SeasonEvent::Phase() const
{
    const SeasonPhase phase = Season.PhaseNow();
    // Only a season that is not begun can be locked; one that runs or is owed keeps its phase
    // whatever the level.
    const bool isLocked = phase == SeasonPhase::MayBegin && Custom::PlayerInfo::HighestClearedLevelIndex() < UnlockLevel;
    return isLocked ? SeasonPhase::Locked : phase;
}

bool SeasonEvent::IsShown() const { return Phase() != SeasonPhase::Closed && Phase() != SeasonPhase::Settled; }

bool SeasonEvent::Pay(const RewardInfos& rewards, const std::function<void()>& markPaid, std::string_view purse) const
{
    if (!RewardManager::Claim({rewards, PlaceInLog + std::string(purse), Origin}, markPaid)) return false;
    Paid(rewards);
    return true;
}

bool SeasonEvent::IsInvitationDue() const
{
    const SeasonPhase phase = Phase();
    // When play has begun season 7 uninvited, both numbers are 7 and the invitation is still due,
    // unless all its aims are reached.
    return phase == SeasonPhase::MayBegin || (phase == SeasonPhase::Running && !IsComplete() && uninvitedSeason() == Season.LastBegun());
}

void SeasonEvent::BeginUninvited()
{
    if (Phase() == SeasonPhase::MayBegin && Season.Begin()) uninvitedSeason = Season.LastBegun();
}

void SeasonEvent::BeginInvited()
{
    if (Phase() == SeasonPhase::MayBegin) Season.Begin();
    if (uninvitedSeason.IsStored()) uninvitedSeason.Forget();
}

// ---- in the lobby

const EntryStep SeasonEvent::showsTheOthers(
    "EventStartOrEnd", {.First = EntryPhase::Events + 80, .FromLevel = EntryPhase::Events + 20, .InPlace = EntryPhase::Events + 80},
    []() -> Task<>
{
    const Cancellation::Token token = Lobby::WhileEntered();
    co_await LadderIcon::FillAll();
    for (SeasonEvent* const event : All())
    {
        // An event with its own step shows its popups there, and would otherwise show them twice.
        if (!event->ownStep) co_await event->ShowDuePopups();
        token.ThrowIfCancelled();
    }
});

void SeasonEvent::ShowDuePopupsAt(EntryStep::Places places, std::source_location where)
{
    ownStep.emplace(Name + "StartOrEnd", places, [this] { return ShowDuePopups(); }, where);
}

void SeasonEvent::OpenMainPopup() const
{
    if (IsInvitationDue()) Invite().Start();
    else PopupUtility::ShowByNameAsync(Name + "MainPopup").Start();
}
void SeasonEvent::OpenStartPopup() const { PopupUtility::ShowByNameAsync(Name + "StartPopup").Start(); }

/// First what it is about, which begins the season, and then the season.
Task<> SeasonEvent::Invite() const
{
    const Cancellation::Token entered = Lobby::WhileEntered();
    co_await PopupUtility::ShowByNameAsync(Name + "StartPopup");
    entered.ThrowIfCancelled();
    co_await PopupUtility::ShowByNameAsync(Name + "MainPopup");
}

Task<> SeasonEvent::ShowDuePopups()
{
    const Cancellation::Token entered = Lobby::WhileEntered();
    // Nobody wants to hear of the end of one that is long over, or that he was never invited to.
    const std::optional<::Season> owing = Season.Owing();
    // Season 5 is dropped without a popup once 7 is on, but not during 6 or in a pause, where the
    // current index is -1. This has to come before the phase is read, since settling changes it.
    if (owing && (owing->index + 1 < Season.CurrentIndex() || owing->index == uninvitedSeason())) Season.Settle();
    // A season that runs uninvited is treated as one that may begin, or its invitation would never
    // come.
    const SeasonPhase phase = IsInvitationDue() ? SeasonPhase::MayBegin : Phase();
    if (phase == SeasonPhase::Owing || (phase == SeasonPhase::Running && IsComplete()))
        co_await PopupUtility::ShowByNameAsync(Name + "EndPopup");
    else if (phase == SeasonPhase::MayBegin && Invitations::TakeTurn()) co_await Invite();
    else co_return;
    entered.ThrowIfCancelled();
    TabHome::RefreshTopBanner();
    SideBarController::RedrawAll();
}
