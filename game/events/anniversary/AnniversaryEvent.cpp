/*
 * Runs dated events in which badges from won levels become tickets, and tickets pay for a row of
 * presents. The calendar's rounds become seasons, and the ladder and the joining gift are read
 * from JSON on first use. Progress lies in one record that the editions share, so much of the code
 * translates between round numbers or ticket sums and what that record stores. The Edition objects
 * tie each event to the lobby's icons, tiles and entry steps, and the testers' panel works on the
 * edition that is played.
 */
#include "game/events/anniversary/AnniversaryEvent.h"

#include "engine/resources/Resources.h"
#include "engine/scene/Template.h"
#include "game/analytics/NamedFailure.h"
#include "game/events/anniversary/AnniversaryPopups.h"
#include "game/events/anniversary/InGameAnniversaryEvent.h"
#include "game/events/common/ChestIcon.h"
#include "game/events/common/LadderCheats.h"
#include "game/lobby/entry_tasks/EntryStep.h"
#include "game/lobby/entry_tasks/IconGainAnimations.h"
#include "game/lobby/event_tab/TabEvent.h"
#include "game/lobby/Lobby.h"
#include "game/lobby/NextToPlay.h"
#include "game/lobby/side_bar/SideBarController.h"
#include "game/ui/NoConnectionPopup.h"
#include "platform/time/ServerTime.h"

using Record = AnniversaryEventRecorder;

static std::optional<Season> SeasonOf(const DatedRound* round)
{
    return round ? std::optional(Season{round->number, round->from, round->until}) : std::nullopt;
}

// Both functions keep a reference to the days, which therefore have to outlive the event.
static Seasons RoundsOf(const Dated& days)
{
    const auto of = [&days](int number)
    {
        const auto round = std::ranges::find(days.Rounds(), number, &DatedRound::number);
        return SeasonOf(round == days.Rounds().end() ? nullptr : &*round);
    };
    return {[&days](DateTime moment) { return SeasonOf(days.On(moment)); }, of};
}

AnniversaryEvent::AnniversaryEvent(const Dated& days, int unlockLevel)
    : ChestEvent(days.Name, "AnniversaryEventStartReward", unlockLevel, RoundsOf(days), KeptInRecord())
{
    ShowDuePopupsAt({.First = EntryPhase::Events + 10, .FromLevel = EntryPhase::Invitations + 20, .InPlace = EntryPhase::Events + 10});
}

/// Nobody joins one while he still plays another. Who has no level left may join all the same, for the gift that it brings.
SeasonPhase AnniversaryEvent::Phase() const
{
    // Another edition in the record closes only an event that could begin now. The other phases
    // pass unchanged.
    const SeasonPhase phase = SeasonEvent::Phase();
    const bool playsAnother = !Record::EventName().empty() && !IsJoined();
    return phase == SeasonPhase::MayBegin && playsAnother ? SeasonPhase::Closed : phase;
}

// Read once and then kept, so the references that LadderOf and StartRewards hand out stay good as
// long as the event. ChristmasEvent reads ChristmasEventTierData.
auto AnniversaryEvent::Data() const -> const Contents&
{
    if (!contents) FromJson(contents.emplace(), ParseJson(Resources::ReadText(Name + "TierData")));
    return *contents;
}

Ref<Custom::CollectingHook> AnniversaryEvent::MakeHook() const { return New<Custom::InGameAnniversaryEvent>(); }

// ---- in the record

int AnniversaryEvent::RoundOf(const std::string& eventId) const
{
    // Takes the year from the last four characters: ChristmasEvent_End_2031 gives 2031, and if
    // round 2 starts in that year, the result is 2. It is also -1 when those characters are no
    // number or no round starts in that year.
    constexpr size_t digits = 4;
    int year = 0;
    const bool isOwn = eventId.starts_with(Name + '_') || eventId.starts_with('_'); // testers can mark a year that nobody has joined
    if (!isOwn || !FromText(year, eventId.substr(eventId.size() - std::min(digits, eventId.size())))) return -1;
    // Rounds count from 1, and the search ends at the first number that has no season, so the
    // numbers must have no gap. If two rounds start in one year, the earlier is found.
    for (int round = 1; const std::optional<::Season> season = Season.Dates.Of(round); ++round)
        if (season->start.Year() == year) return round;
    return -1;
}

/// A record without the year is of the first.
int AnniversaryEvent::LastJoined() const
{
    // While the event is joined, max turns an unreadable year into round 1. Afterwards the
    // completed mark answers, and -1 means that there is none.
    return IsJoined() ? std::max(RoundOf(Record::StartedEventName()), 1) : RoundOf(Record::CompletedEventName());
}

void AnniversaryEvent::Join(int round) const
{
    // A negative round means none, and clears the whole record, the tutorial mark included.
    // Joining the round that is already being played does nothing, because StartEvent would set
    // its tickets and presents back to 0.
    if (round < 0) Record::ClearData();
    else if (!IsJoined() || round != LastJoined()) Record::StartEvent(Name, Season.Dates.Of(round).value().start.Year());
}

void AnniversaryEvent::Complete(int round) const
{
    // The year written is that of the round he joined, even if a later one is named: joined in
    // round 1, Complete(2) marks the year of round 1. For an earlier round, or when the event is
    // not joined, nothing happens.
    if (round < 0) Record::CompletedEventName = "";
    else if (IsJoined() && round >= LastJoined()) Record::EndEvent(Season.Dates.Of(LastJoined()).value().start.Year());
}

// Two pairs of getter and setter, for the joined and the completed round. Through them the base
// class deals in round numbers and need not know the ids in the record.
SeasonRecord::Kept AnniversaryEvent::KeptInRecord() const
{
    return {{[this] { return LastJoined(); }, [this](int round) { Join(round); }},
            {[this] { return RoundOf(Record::CompletedEventName()); }, [this](int round) { Complete(round); }}};
}

/// The record has what is left of the tickets, while they are this event's. A year that was completed counts as all received.
LadderProgress AnniversaryEvent::ProgressOf(int season) const
{
    const auto received = [this] { return IsJoined() ? Record::RewardReceiveCount() : LastJoined() < 0 ? 0 : int(Ladder().steps.size()); };
    // The ladder counts tickets from its very start, the record only those since the last present.
    // With goals of 10 and 20, one present received and 5 tickets stored, this reads 10 + 5 = 15,
    // and writing 18 stores 8. Writes are dropped while the event is not joined.
    const auto sinceThen = [this, received](SavedValue<int>& tickets)
    {
        return KeptNumber{[=, this, &tickets] { return Ladder().GoalBefore(received()) + (IsJoined() ? tickets() : 0); },
                          [=, this, &tickets](int count)
        {
            if (IsJoined()) tickets = std::max(count - Ladder().GoalBefore(received()), 0);
        }};
    };
    KeptNumber earned = sinceThen(Record::TicketCount), counted = sinceThen(Record::LastConfirmedTicketCount);
    const auto receive = [earned, counted](int count) mutable
    {
        // Both sums are read before the number of presents changes and written back after it,
        // since the stored tickets are counted from there. With a first goal of 10 and 15 tickets,
        // receiving one present leaves 5 stored and the sum at 15. Without this it would read 10 +
        // 15 = 25.
        const int allEarned = earned(), allCounted = counted();
        Record::RewardReceiveCount = count;
        earned = allEarned;
        counted = allCounted;
    };
    return {season, earned, KeptNumber::Under(fmt::format("{}ShownMission_{}", Name, season)), {received, receive}, counted};
}

// ---- tickets

int AnniversaryEvent::LastConfirmedTicketCount() const
{
    // The sum that was counted, less the price of the presents received. It stays at 0 if the
    // count lags behind them.
    return std::max(Progress().Counted() - Ladder().GoalBefore(RewardReceivedCount()), 0);
}
int AnniversaryEvent::TicketCount() const { return std::max(Progress().Earned() - Ladder().GoalBefore(RewardReceivedCount()), 0); }

// Tells the reasons for a refusal apart in the log before the base class pays. With five steps, 5
// received means that none is left, and 6 lies outside the ladder.
bool AnniversaryEvent::ReceiveReward()
{
    const auto refuse = [](const std::string& why)
    {
        Q7NLogger::Log("AnniversaryEventManager.ReceiveReward :: {}", why);
        return false;
    };
    const int next = Progress().PaidSteps(), count = int(Ladder().steps.size());
    if (next > count) return refuse(fmt::format("RewardIndex({}) is out of range.", next));
    if (next == count) return refuse("rewardInfos is null.");
    return AvailableRewardCount() > 0 ? ChestEvent::ReceiveReward() : refuse("ticket count is not enough.");
}

/// Badges of a level that was begun in time count after the last midnight too.
void AnniversaryEvent::OnLevelWon()
{
    if (Phase() != SeasonPhase::Owing) return ChestEvent::OnLevelWon();
    // Capped at the price of the whole ladder: 95 earned and 10 collected, with a total of 100,
    // gives 100.
    Progress().Earned = std::min(Progress().Earned() + CollectedInLevel(), Ladder().TotalGoal());
}

// ---- in the lobby

/// What joining brings would come again with each date that the player sets, so it waits for a time that he cannot.
static bool IsSureOfTheDate() { return Q7NModule::TimeUtility::ServerTime::Instance().IsValidServerTime(); }

bool AnniversaryEvent::MayJoin() const { return IsSureOfTheDate() && Phase() == SeasonPhase::MayBegin; }

Task<bool> AnniversaryEvent::JoinIfCan()
{
    // The start of the season is handed to Pay together with the gift, and if Pay refuses, no
    // popup follows.
    if (!MayJoin() || !Pay(StartRewards(), [this] { Season.Begin(); })) co_return false;
    // Taken before the popups, so that the result is false when the player has left the lobby
    // while they were open. The callers then neither point at the icon nor open the screen.
    const Cancellation::Token entered = Lobby::WhileEntered();
    SideBarController::RedrawAll();
    co_await PopupUtility::ShowByNameAsync(Name + "StartPopup");
    co_await GainAnimateHelper::GainRewardsIfCan(Origin);
    co_return !entered.IsCancelled();
}

Task<> AnniversaryEvent::CheckEventStart()
{
    if (co_await JoinIfCan() && !Record::IsTutorialPlayed())
        co_await SideBarController::PointAt([this] { return ChestIcon::Of(*this); }, Name + "Icon", false);
}

/// Who comes by himself need not be shown the way.
Task<> AnniversaryEvent::JoinAndOpen()
{
    if (co_await JoinIfCan()) co_await OpenScreen();
}

void AnniversaryEvent::OpenMainPopup() const
{
    // A tap joins first when the event may begin, which needs the server's time; otherwise the
    // screen opens as it is. Of leads from this const method to the event that can be changed.
    if (Phase() != SeasonPhase::MayBegin) OpenScreen().Start();
    else if (IsSureOfTheDate()) Of<AnniversaryEvent>(Name).JoinAndOpen().Start();
    else PopupUtility::Show<NoConnectionPopup>();
}

Task<> AnniversaryEvent::OpenScreen() const
{
    const bool wantsToPlay = co_await PopupUtility::ShowByNameAsync<AnniversaryEventMainPopup>(Name + "MainPopup", Nothing());
    SideBarController::RedrawAll();
    // Asked only after the screen has closed, since the last present may have been opened there.
    // The goodbye then goes before the wish to play.
    if (IsComplete()) co_await Of<AnniversaryEvent>(Name).SayGoodbye();
    else if (wantsToPlay) NextToPlay::ShowReadyPopupAtIcon();
}

/// Once in the player's life, where an edition has such a popup.
Task<> AnniversaryEvent::SayGoodbye()
{
    const std::string popup = Name + "CompletePopup";
    if (Template::Exists(popup) && !BasePopupHandler::HaveEverSeen(popup)) co_await PopupUtility::ShowByNameAsync(popup);
}

namespace
{

/// An edition, and where it takes part.
struct Edition
{
    // Members are built in the order written here: the event needs the days, and the entries below
    // read the event. They hold on to this, so an Edition has to stay where it was built.
    const Dated days;
    AnniversaryEvent event;
    const int place;

    EntryStep joinsIt{"AnniversaryEvent", {.FromLevel = EntryPhase::Invitations + 30}, [this] { return event.CheckEventStart(); }};
    ListEntry<decltype(IconGainAnimations::Icons)> showsNewTickets{IconGainAnimations::Icons, place,
                                                                   [this](Ref<IconGainAnimations>) -> Task<bool>
    {
        co_await NameFailure("AnniversaryEventHelper.ShowIconAnim : ", ChestIcon::ShowNewsOf(event));
        co_return false;
    }};
    ListEntry<decltype(SideBarController::Icons)> hasIcon{SideBarController::Icons, place, [this] { return event.Name + "Icon"; }};
    ListEntry<decltype(TabEvent::Widgets)> hasTile{TabEvent::Widgets, place, [this] { return event.Name + "Tile"; }};

    Edition(std::string name, int unlockLevel, int place) : days(std::move(name)), event(days, unlockLevel), place(place) {}
};
Edition christmas("ChristmasEvent", 49, 80);
Edition birthday("BirthdayEvent", 15, 81); // comes when the calendar has a row of it

/// The presents that he has opened stay his.
void ClearTicketCount()
{
    const AnniversaryEvent& event = AnniversaryEvent::Played();
    // Each sum is set to the price of the presents received. If two have cost 10 and 20, all three
    // become 30, which leaves 0 tickets towards the third.
    const int paid = event.Ladder().GoalBefore(event.RewardReceivedCount());
    for (KeptNumber* const count : {&event.Progress().Earned, &event.Progress().Shown, &event.Progress().Counted}) *count = paid;
}

/// The record has not what the icon has shown of the tickets.
void ForgetItAll()
{
    // Has to come before ClearData, which empties the name of the joined event: after that, Played
    // could return the other edition, and the wrong count would be cleared.
    AnniversaryEvent::Played().Progress().Shown = 0;
    Record::ClearData();
}

/// Only the mark: his tickets of this year stay.
PanelValue<bool> IsCompleted()
{
    const auto thisYear = []() -> std::string
    {
        const AnniversaryEvent& event = AnniversaryEvent::Played();
        const std::optional<Season> season = event.Season.Current();
        return season ? Record::CompleteEventId(event.Name, season->start.Year()) : "";
    };
    // Outside a season there is no id for this year. The first test keeps an empty mark from
    // passing as completed then.
    return {[=] { return !thisYear().empty() && Record::CompletedEventName() == thisYear(); },
            [=](bool isCompleted) { Record::CompletedEventName = isCompleted ? thisYear() : ""; }};
}

std::string TicketsForTesters()
{
    const AnniversaryEvent& event = AnniversaryEvent::Played();
    const auto& steps = event.Ladder().steps;
    const size_t next = size_t(event.RewardReceivedCount());
    // After the last present there is no next step, and the goal reads 0.
    return fmt::format("Current Tier: {}\nCurrent Mission: {}/{}\n", next, event.TicketCount(), next < steps.size() ? steps[next].goal : 0);
}

const ListEntry cheats(CheatElements::All, CheatGroup::AnniversaryEvent, []
{
    // Static, because the button still reads it after this function has returned. It is set from
    // the mark each time the rows are made, so pressing the button at once flips the mark:
    // completed gives true here, and false is written.
    static bool isReset;
    isReset = IsCompleted().get();
    return std::vector{
        PanelRow::Info(TicketsForTesters),
        EarnCheat(AnniversaryEvent::Played()),
        PanelRow::Buttons({{"Clear the tickets", CheatElements::ThenShow(ClearTicketCount)},
                           {"Complete the event", CheatElements::ThenShow([] { AnniversaryEvent::Played().Season.Settle(); })},
                           {"Forget it all", CheatElements::ThenShow(ForgetItAll)}}),
        PanelRow::Switch("As not completed", PanelValue<bool>::Of(isReset)),
        PanelRow::Buttons({{"Mark it so", [] { IsCompleted().set(!isReset); }}}),
    };
});

}

// Knows the editions by name. A third one has to be asked for here too, or it would not be found
// when it is played.
AnniversaryEvent& AnniversaryEvent::Played() { return birthday.event.IsJoined() ? birthday.event : christmas.event; }
