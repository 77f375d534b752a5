/*
 * Runs a weekly event in which won levels bring scoops and filled steps bring chests. A win, the
 * lobby's setup, midnight or opening the popup can begin a season, and these go through
 * BeginIfDue, which needs the old one to be settled first. Progress is kept for the season begun
 * last. Entries at the end hook the one event object into the lobby's steps, icons, countdowns,
 * reminders and the testers' panel.
 */
#include "game/events/ultimate_sundae/UltimateSundae.h"

#include "game/data/QualitySettingHandler.h"
#include "game/economy/shop/store/StoreData.h"
#include "game/events/common/ChestIcon.h"
#include "game/events/common/ChestPopup.h"
#include "game/events/ultimate_sundae/UltimateSundaePopup.h"
#include "game/events/ultimate_sundae/UltimateSundaeUserData.h"
#include "game/levels/LevelDifficultyHelper.h"
#include "game/levels/PlayerInfo.h"
#include "game/lobby/CheatElements.h"
#include "game/lobby/entry_tasks/EntryStep.h"
#include "game/lobby/entry_tasks/IconGainAnimations.h"
#include "game/lobby/entry_tasks/Invitations.h"
#include "game/lobby/Lobby.h"
#include "game/lobby/NextToPlay.h"
#include "game/lobby/side_bar/SideBarController.h"
#include "game/notifications/GamePushes.h"
#include "game/ui/time/TextTimer.h"

/// Each week from Thursday to Sunday. After three weeks in the summer of 2023 there was a pause of two. A season ends at the midnight at
/// which it closes, and not on Monday at 17:00 as announced, for countdowns and reminders go by it.
static Seasons ThursdayToSunday()
{
    // Four days from Thursday's midnight end at Monday 00:00. Weeks count from zero: 0 to 2 are
    // the first three, 3 and 4 the pause, and 5 begins on 31 August 2023.
    const Seasons weeks = Seasons::Every(DateTime(2023, 7, 27), TimeSpan::FromDays(7), TimeSpan::FromDays(4));
    const auto of = [weeks](int week) -> std::optional<Season>
    {
        std::optional<Season> season = week == 3 || week == 4 ? std::nullopt : weeks.Of(week);
        if (season) season->start = season->start.AddHours(8); // is announced for the morning, and open all day
        return season;
    };
    // Looks the moment up in the unshifted weeks, then passes the index through the function
    // above, so that the pause and the later start hold for both lookups. At 03:00 on a Thursday
    // it already finds the season, though its start reads 08:00.
    const auto at = [weeks, of](DateTime moment)
    {
        const std::optional<Season> season = weeks.At(moment);
        return season ? of(season->index) : std::nullopt;
    };
    return {at, of};
}

// The first name must stay the one that Instance() in the header looks up.
UltimateSundae::UltimateSundae() : ChestEvent("UltimateSundae", "event_sundae", 20, ThursdayToSunday(), UltimateSundaeUserData::Seasons())
{
    // To be weighed against the steps registered below: the offer of a counted chest stands at
    // Events + 20 under First, the introduction at Events + 90 under FromLevel.
    ShowDuePopupsAt({.First = EntryPhase::Events + 25, .FromLevel = EntryPhase::Events + 85, .InPlace = EntryPhase::Events + 25});
}

LadderProgress UltimateSundae::ProgressOf(int season) const { return UltimateSundaeUserData::ProgressOf(season); }

const RewardLadder& UltimateSundae::LadderOf(int) const
{
    // Read at the first call and kept for good, so the returned reference stays valid. Every
    // season has the same steps, which is why the index is ignored.
    static const RewardLadder steps = RewardLadder::Read("UltimateSundaeDataContainer");
    return steps;
}

/// A weak phone has none for it, unless the player has paid.
static bool HasRoom() { return StoreData::IsRich() || !Optimization::QualitySettingHandler::IsLowSpecAndroidDevice(); }

/// Older records have begun for players who are still below its level.
SeasonPhase UltimateSundae::Phase() const
{
    const SeasonPhase phase = ChestEvent::Phase();
    if (phase == SeasonPhase::Running && Custom::PlayerInfo::HighestClearedLevelIndex() < UnlockLevel) return SeasonPhase::Locked;
    // Only a season that has not begun is withheld for lack of room. One that is already running
    // or owes chests keeps its phase.
    return phase == SeasonPhase::MayBegin && !HasRoom() ? SeasonPhase::Closed : phase;
}

/// Nothing for who could not take part in it.
static std::optional<Season> NextSeason(const SeasonRecord& seasons)
{
    if (!HasRoom() || !NextToPlay::IsAnyLevelLeft()) return std::nullopt;
    // Can be empty too when the index falls into the pause, so callers have to check.
    return seasons.Dates.Of(seasons.NextIndex(30));
}

TimeSpan UltimateSundae::TimeLeft() const
{
    if (IsShown()) return Season.RemainTime();
    // The leading :: is needed, for inside the class the member Season hides the type of that
    // name.
    const std::optional<::Season> next = NextSeason(Season);
    // Counts to the announced 08:00, not to midnight. A start that has passed gives zero and no
    // negative time.
    return next ? std::max(next->start - PlayerPrefsHelper::Now(), TimeSpan()) : TimeSpan();
}

// ---- scoops

static int ScoopsOf(int level)
{
    using namespace Custom;
    // Whatever is not NORMAL counts double, so a further difficulty would bring two scoops as
    // well.
    return LevelDifficultyHelper::Instance().GetLevelDifficulty(level) == Difficulty::NORMAL ? 1 : 2;
}

int UltimateSundae::GetDeltaCount() const { return ScoopsOf(Custom::CurrentGameData::LevelIndex()); }

// Walks through the coming levels and takes off what each would bring until nothing is missing.
// With 3 scoops to go and a normal level followed by a hard one, 3 - 1 - 2 = 0 gives 2 levels.
// Overshooting ends it as well, and zero or less to begin with gives 0.
int UltimateSundae::LevelsFor(int scoops) const
{
    const int cleared = Custom::PlayerInfo::HighestClearedLevelIndex();
    int levels = 0;
    while (scoops > 0) scoops -= ScoopsOf(cleared + ++levels);
    return levels;
}

bool UltimateSundae::CanCollect() const { return Custom::CurrentGameData::Kind().isOfTheMap && CanEarn(); }

/// What an old season still owes would keep a new one from counting this win, so it is paid at once. While there is no new one, its chests
/// wait for the lobby.
void UltimateSundae::OnLevelWon()
{
    if (Season.Current()) PayTheRest();
    BeginIfDue();
    // Read only after BeginIfDue, for a season that has just begun has its own count, and one from
    // the old season would spoil the comparison below.
    const int before = EarnedCount(), scoops = GetDeltaCount();
    Earn(scoops);
    // Noted only if the count really rose. A later win replaces the number and does not add to it.
    if (EarnedCount() > before)
        UltimateSundaeUserData::Change(Season.LastBegun(), [scoops](UltimateSundaeUserData& data) { data.deltaCollectCount = scoops; });
}

int UltimateSundae::NewCount() const
{
    // Never less than what the last counted win of this season brought, even if the base class
    // reports fewer.
    return std::max(ChestEvent::NewCount(), UltimateSundaeUserData::Of(Season.LastBegun()).deltaCollectCount);
}

void UltimateSundae::BeginIfDue()
{
    // The order matters: settling comes first, and while something is still owed the phase is not
    // even asked. Where Phase() turns MayBegin into Closed, as on a phone without room, nothing
    // begins.
    if (SettleIfNothingIsOwed() && Phase() == SeasonPhase::MayBegin) Season.Begin();
}

// ---- in the lobby

void UltimateSundae::OpenStartPopup() const
{
    // Before the popup is shown, so that it draws the new season and not the settled one. It goes
    // through Instance() because this method is const.
    Instance().BeginIfDue();
    PopupUtility::Show<UltimateSundaePopup>({}, [](bool wantsToPlay)
    {
        Instance().MarkAsIntroduced();
        if (wantsToPlay) NextToPlay::ShowReadyPopupAtIcon();
    });
}

Task<> UltimateSundae::ShowScreen() const
{
    // Without a chest to open there is nothing to show, and the end popup is not marked as seen.
    if (AvailableRewardCount() == 0) co_return;
    co_await PopupUtility::ShowAsync<UltimateSundaePopup>();
    UltimateSundaeUserData::Change(Season.LastBegun(), [](UltimateSundaeUserData& data) { data.hasEverSeenEndPopup = true; });
}

Task<> UltimateSundae::ShowDuePopups()
{
    co_await ChestEvent::ShowDuePopups();
    // Comes after the base class has shown what was due, since chests taken there may be the last
    // thing that held the new season back.
    BeginIfDue();
}

Task<> UltimateSundae::OfferCountedChest()
{
    // The goal up to the next unopened chest: with one opened, all scoops of the first two steps
    // must have been counted. A chest that is earned but not yet counted is left to the popup,
    // which counts up to it.
    const bool hasCounted = Progress().Counted() >= Ladder().GoalBefore(RewardReceivedCount() + 1);
    const bool isPlaying = Phase() == SeasonPhase::Running || Phase() == SeasonPhase::Owing;
    if (!isPlaying || AvailableRewardCount() == 0 || !hasCounted) co_return;
    co_await ChestPopup::ShowOf(*this);
    SideBarController::RedrawAll();
}

/// He may have opened the parlour by himself.
void UltimateSundae::MarkAsIntroduced() const
{
    const int season = Season.LastBegun();
    // A look at a locked or finished season is no introduction, so the invitation can still come
    // once it runs.
    if (Phase() != SeasonPhase::Running || UltimateSundaeUserData::Of(season).hasEverSeenStartPopup) return;
    UltimateSundaeUserData::Change(season, [](UltimateSundaeUserData& data) { data.hasEverSeenStartPopup = true; });
}

Task<> UltimateSundae::IntroduceSeason()
{
    const bool isKnown = UltimateSundaeUserData::Of(Season.LastBegun()).hasEverSeenStartPopup;
    // The turn is asked for last, so that none is taken when the season is not running or is known
    // already.
    if (Phase() != SeasonPhase::Running || isKnown || !Invitations::TakeTurn()) co_return;
    const bool wantsToPlay = co_await PopupUtility::ShowAsync<UltimateSundaePopup>();
    MarkAsIntroduced();
    if (wantsToPlay) LevelPageEnterTask::AddShowReadyPopup();
}

namespace
{

// Stands above the entries because objects in one file are built in the order written, and their
// functions use it.
UltimateSundae sundae;
const ListEntry opensTheParlour(Lobby::AfterSetup, Lobby::Setup::Seasons, []
{
    UltimateSundaeUserData::ReportDamage();
    sundae.BeginIfDue();
});
const ListEntry opensAtMidnight(Lobby::DayChanged, Lobby::Setup::Seasons, []
{
    // A start skipped here is not lost: the next win, lobby setup or opening of the popup tries
    // again.
    if (!PopupUtility::CurrentPopup()) sundae.BeginIfDue(); // it may still count up the old season
});
const EntryStep offersTheChest("UltimateSundaeEnd", {.First = EntryPhase::Events + 20}, [] { return sundae.OfferCountedChest(); });
const EntryStep introducesTheSeason("UltimateSundaeStart", {.FromLevel = EntryPhase::Events + 90}, [] { return sundae.IntroduceSeason(); });
const ListEntry showsNewScoops(IconGainAnimations::Icons, 55, [](Ref<IconGainAnimations> run) -> Task<bool>
{
    if (ChestIcon::HasNewsOf(sundae)) co_await run->Overlap(ChestIcon::ShowNewsOf(sundae));
    co_return false;
});
const ListEntry countsToEndOrStart(CountdownText::Ends, "Sundae", [](const std::string&) { return sundae.TimeLeft(); });

/// On the first evening of a season, and on the last.
class SundaePush final : public Q7NModule::PushCenter::PushBase
{
    Generator<Q7NModule::PushCenter::PushInfo> GetPushInfos() override
    {
        constexpr double evening = 18;
        if (Custom::PlayerInfo::HighestClearedLevelIndex() < sundae.UnlockLevel || !NextToPlay::IsAnyLevelLeft()) co_return;
        // Date() drops the 8 hours of the announced start. Without it, 08:00 plus 18 hours would
        // be 02:00 on Friday instead of 18:00 on Thursday.
        if (const std::optional<Season> next = NextSeason(sundae.Season))
            co_yield PushInfoFactory::Create(PushMessageKey::UltimateSundaeStart, next->start.Date().AddHours(evening));
        // The end is Monday 00:00, so a day less and 18 hours more is Sunday at 18:00.
        if (sundae.Phase() == SeasonPhase::Running)
            co_yield PushInfoFactory::Create(PushMessageKey::UltimateSundaeEnd, sundae.Season.EndOf().AddDays(-1).AddHours(evening));
    }
};
const GamePushes::Entry<SundaePush> remindsOfTheSundae(GamePushes::Resting);

// ---- for testers

bool opensFullChests = false;

/// In the season that is on. All chests are closed again, or the full ones count as opened.
void SetScoops(float count)
{
    const int season = sundae.Season.LastBegun(), scoops = int(count);
    // Leaves the record alone unless the season begun last is also the current one and no reset is
    // reserved for it.
    if (season < 0 || season != sundae.Season.CurrentIndex() || UltimateSundaeUserData::Of(season).hasReservedReset) return;
    LadderProgress& progress = sundae.Progress();
    progress.Earned = scoops;
    progress.Shown = scoops;
    // With zero the popup counts up from the start and offers each full chest on the way. With all
    // scoops counted and the full steps paid, it has nothing left to do.
    progress.Counted = opensFullChests ? scoops : 0;
    progress.PaidSteps = opensFullChests ? sundae.Ladder().StepAt(scoops) : 0;
    SideBarController::RedrawAll();
}

const ListEntry cheats(CheatElements::All, CheatGroup::UltimateSundae, []
{
    const int goal = sundae.Ladder().TotalGoal();
    const auto reset = []
    {
        // The record has to be cleared first, for BeginIfDue starts nothing while a season is
        // already running.
        sundae.Season.Reset();
        sundae.BeginIfDue();
        SideBarController::RedrawAll();
    };
    // The doubled braces outlast the first formatting: a goal of 60 leaves "{:.0f}/60", into which
    // the slider puts its value.
    return std::vector{
        PanelRow::Slider("Scoops", {0, float(goal), 0, fmt::format("{{:.0f}}/{}", goal)},
                         {[] { return float(sundae.EarnedCount()); }, SetScoops}),
        PanelRow::Switch("Full chests count as opened", PanelValue<bool>::Of(opensFullChests)),
        PanelRow::Buttons({{"Reset", reset}}),
    };
});

}
