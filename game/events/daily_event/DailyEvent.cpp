/*
 * Turns a few saved counters and dates into the state of a weekday event. Each weekday has a
 * running count of wins, from which the current week of levels and today's progress are worked out
 * by division with three. A win goes through BookWin, which raises the count, may note a reward as
 * owed and may trade full sets of wands for a treasure in CompleteSet. The Pay methods settle
 * those debts later. Nearly all of it hangs on Today(), which may be a held day, so the held day
 * has to be let go before BeginDay starts a new one.
 */
#include "game/events/daily_event/DailyEvent.h"

#include "foundation/utility/SemanticVersion.h"
#include "game/badges/BadgeMediator.h"
#include "game/events/daily_event/DailyEventMainPopup.h"
#include "game/events/daily_event/DailyEventPopups.h"
#include "game/levels/PlayerInfo.h"
#include "platform/core/Profile.h"

using Q7NModule::Utility::Q7NVersion;

// Nothing here uses this variable by name: Instance() asks for the event by the name that the
// constructor hands to SeasonEvent.
static DailyEvent magicShow;

// Index 0 is Monday. The spelling is part of the old records' keys, and the size goes into the
// level numbers.
static constexpr std::array<std::string_view, 5> Weekdays{"Monday", "Tuesday", "Wednesday", "Thursday", "Friday"};

// ---- the calendar

/// Each weekday is one.
static std::optional<Season> DayWithShow(int index)
{
    // The index counts days from the start date, so every date has one, but not every index has a
    // season.
    constexpr int last = 100000;
    if (index < 0 || index > last) return std::nullopt;
    const DateTime day = DailyEvent::EventStartDate().AddDays(index);
    // The start, 6 October 2022, is a Thursday: indexes 0 and 1 are days with a show, 2 and 3 a
    // weekend without one, 4 is Monday.
    if (day.DayOfWeek() == DailyEvent::Saturday || day.DayOfWeek() == DailyEvent::Sunday) return std::nullopt;
    return Season{index, day, day.AddDays(1)};
}

static Seasons DaysWithShow()
{
    // The time of day is cut off first, so the difference is whole days; a moment before the start
    // gives a negative index and no season.
    return {[](DateTime moment) { return DayWithShow(int((moment.Date() - DailyEvent::EventStartDate()).TotalDays())); }, DayWithShow};
}

DailyEvent::DailyEvent() : SeasonEvent("DailyEvent", "daily_mission", 33, DaysWithShow()) {}

DateTime DailyEvent::Today() const { return heldDay.IsStored() ? heldDay().Date() : PlayerPrefsHelper::Today(); }

void DailyEvent::HoldDay(DateTime day)
{
    // The first day held wins, so a second level begun after midnight without a visit to the lobby
    // still counts for the earlier day.
    if (!heldDay.IsStored()) heldDay = day.Date();
}

void DailyEvent::LetTodayGo() { heldDay.Forget(); }

TimeSpan DailyEvent::RemainTime() const
{
    const Weekday day = DayOfWeek();
    // From Saturday, or a Friday already won, the next levels come on Monday. A Friday won by
    // 20:00 gives three days less 20 hours, so 52 hours.
    const int days = day == Saturday ? 2 : day == Friday && IsClearToday() ? 3 : 1;
    // With a held day, midnight may have passed already; the difference would be negative and is
    // shown as zero.
    return std::max(Today().AddDays(days) - PlayerPrefsHelper::Now(), TimeSpan());
}

SeasonPhase DailyEvent::Phase() const
{
    if (!SeasonRecord::MayRun(Name) || !Season.Dates.At(Today())) return SeasonPhase::Closed;
    if (!IsAvailableLevel()) return SeasonPhase::Locked;
    return IsClearToday() ? SeasonPhase::Settled : SeasonPhase::Running;
}

bool DailyEvent::IsAvailableLevel() const { return Custom::PlayerInfo::HighestClearedLevelIndex() >= UnlockLevel; }

// ---- today's levels

/// On the day on which its levels are won, a week is still the one that is on.
int DailyEvent::WeekIndex(Weekday day) const
{
    // With 6 wins the division gives week 2. If the sixth was won today, the answer is 1, so that
    // today still reads as 3 of 3; from the next day on it is 2, with 0 of 3.
    const int count = ClearCount(day), week = count / LevelCountPerWeek;
    const bool isOnToday = day == DayOfLevels() && lastPlayDate().Date() == Today();
    // Without the check for more than zero, an untouched counter would give week -1.
    const bool wasWonToday = isOnToday && count > 0 && count % LevelCountPerWeek == 0;
    return wasWonToday ? week - 1 : week;
}

int DailyEvent::TodayClearCount() const
{
    const Weekday day = DayOfLevels();
    return std::clamp(ClearCount(day) - WeekIndex(day) * LevelCountPerWeek, 0, LevelCountPerWeek);
}

int DailyEvent::Case::Number() const
{
    // A week has 15 levels, a season 75 and all seasons 300. Season 1, Wednesday, week 6, level 2
    // gives 1 + 2 + 3 * 2 + 15 * (6 % 5) + 75 * 1 = 99.
    constexpr int ofAWeek = LevelCountPerWeek * int(Weekdays.size());
    return 1 + levelIndex + LevelCountPerWeek * (dayOfWeek - Monday) + ofAWeek * (weekIndex % LevelWeeks) +
           ofAWeek * LevelWeeks * (seasonIndex % SeasonCount);
}

auto DailyEvent::GetCases(int seasonIndex) -> std::vector<Case>
{
    std::vector<Case> cases;
    // Ten weeks over five weeks of levels: the 150 cases name 75 different numbers, each twice.
    for (const Weekday day : {Monday, Tuesday, Wednesday, Thursday, Friday})
        for (int week = 0; week < WeekCount; ++week)
            for (int level = 0; level < LevelCountPerWeek; ++level) cases.push_back({seasonIndex, day, week, level});
    return cases;
}

int DailyEvent::NextLevelIndex() const
{
    // After the third win the count is 3, one past the last index, so the last level is kept.
    const int level = std::min(TodayClearCount(), LevelCountPerWeek - 1);
    return Case{season(), DayOfLevels(), WeekIndex(DayOfLevels()), level}.Number();
}

std::string DailyEvent::StageName() const
{
    // Counts wins over all weeks, not just today's: a Tuesday with 4 wins gives 0205 at the end.
    return fmt::format("001_DAILY/001_SEASON/{0:02}{1:02}", int(DayOfWeek()), ClearCount(DayOfLevels()) + 1);
}

void DailyEvent::BeginDay()
{
    CompleteSet(); // the wands may have come from another phone
    if (!Season.Dates.At(Today())) return BadgeMediator::UpdateBadge(false, BadgeMediator::BadgeType::DailyEvent); // Friday's news
    // Who flies west lives through a day twice, and loses nothing by it.
    if (const double daysAhead = (lastOpenDate().Date() - Today()).TotalDays(); daysAhead >= 0 && daysAhead < 2) return;
    // Drops the wins of an unfinished week: a count of 4 falls back to 3, while a 6 reached on an
    // earlier day stays.
    CounterOfToday() = WeekIndex(DayOfLevels()) * LevelCountPerWeek;
    // Noted so that the next visit to the lobby today returns above and leaves today's wins alone.
    lastOpenDate = Today();
    if (CanOpen()) BadgeMediator::UpdateBadge(true, BadgeMediator::BadgeType::DailyEvent);
}

void DailyEvent::BookWin()
{
    if (IsClearToday()) return;
    CounterOfToday() += 1;
    // Must come before the next question: WeekIndex takes a count of 3 for a day just won only if
    // the last play date is today. With an older date it would read as week 1 with no wins, and no
    // wand would be given.
    lastPlayDate = Today();
    if (!IsClearToday()) return;
    owedDays += 1;
    wands += 1;
    CompleteSet();
}

/// The day on which the last wand was won stays won; all others begin the next block at its first week.
void DailyEvent::CompleteSet()
{
    // Repeats because wands can arrive in bulk: 23 of them make two treasures and leave 3.
    for (; wands() >= WeekCount; wands += -WeekCount)
    {
        owedTreasures += 1;
        // Asked before the counters are cleared, since the answer is worked out from them.
        const bool isClearToday = IsClearToday();
        for (SavedValue<int>& counter : clearCounters) counter = 0;
        // A count of 3 with today's play date reads as week 0, fully won, so the day cannot be
        // played again in the new block.
        if (isClearToday) CounterOfToday() = LevelCountPerWeek;
        season += 1;
    }
}

// ---- what it brings

RewardInfos DailyEvent::DayReward()
{
    return {RewardInfo::HeartInfinite(15), RewardInfo::InfiniteLine(15), RewardInfo::InfiniteBomb(15), RewardInfo::InfiniteRainbow(15)};
}

RewardInfos DailyEvent::Treasure()
{
    return {RewardInfo::Coin(1500),    RewardInfo::Line(1),       RewardInfo::Bomb(1),     RewardInfo::Rainbow(1),   RewardInfo::Hammer(1),
            RewardInfo::HoneyBrush(1), RewardInfo::HoneyStick(1), RewardInfo::MiniBomb(1), RewardInfo::MagicGlove(1)};
}

bool DailyEvent::PayDayReward()
{
    // One call settles one day; the debt is lowered in the callback given to Pay, not here.
    return OwesDayReward() && Pay(DayReward(), [this] { owedDays += -1; });
}

bool DailyEvent::PayTreasure()
{
    return OwesTreasure() && Pay(Treasure(), [this] { owedTreasures += -1; });
}

Task<> DailyEvent::ShowDuePopups()
{
    co_await DailyEventGainItemPopup::ShowDayReward();
    co_await DailyEventGainItemPopup::ShowTreasure();
}

void DailyEvent::OpenMainPopup() const { PopupUtility::Show<DailyEventMainPopup>(); }
void DailyEvent::OpenStartPopup() const { PopupUtility::Show<DailyEventInfoPopup>(DailyEventInfoPopup::Type::Start); }

// ---- the records of before

static const ValueAt<int> lastSeasonOfBefore{"DailyEvent_LastPlayDateSeasonIndex"};
static ValueAt<int> ClearsOfBefore(int ofSeason, std::string_view day)
{
    return ValueAt<int>(fmt::format("DailyEventClear_{}_{}", ofSeason, day));
}

int DailyEvent::WandsOfBefore() const
{
    const auto clears = [](int ofSeason, std::string_view day) { return ClearsOfBefore(ofSeason, day)(); };
    constexpr int completeAt = LevelCountPerWeek * LevelWeeks;
    const auto isOver = [&](int ofSeason)
    {
        // A season is left behind only when each weekday has all 15 wins and it was not played
        // this week.
        return std::ranges::all_of(Weekdays, [&](std::string_view day) { return clears(ofSeason, day) >= completeAt; }) &&
               !ValueAt<DateTime>(fmt::format("DailyEvent_{}_LastPlayDate", ofSeason)).IsThisWeek();
    };
    int last = std::max(lastSeasonOfBefore(), 0);
    while (isOver(last)) ++last;
    int count = 0;
    // Each three wins were a wand: 7 wins on a day give 2, and no day gives more than 5.
    for (const std::string_view day : Weekdays) count += std::clamp(clears(last, day), 0, completeAt) / LevelCountPerWeek;
    return count;
}

bool DailyEvent::IsUpdateUser()
{
    if (hasBroughtWands()) return false;
    // Set before the version is looked at, so those who bring nothing are not asked again either.
    hasBroughtWands = true;
    if (!Guard([] { return Q7NVersion(Vorteq::Profile::InstallVersion()) < Q7NVersion("25.0116.00"); })) return false;
    wands = WandsOfBefore();
    CompleteSet();
    return true;
}

// ---- for testers

void DailyEvent::Pretend(int clearsToday, int wandCount)
{
    // Both dates are needed: the open date keeps BeginDay from resetting the count, the play date
    // lets a count of 3 read as won today.
    lastPlayDate = Today();
    lastOpenDate = Today();
    CounterOfToday() = clearsToday;
    wands = wandCount;
    BasePopupHandler::SetHaveEverSeen(DailyEventTutorialPopup::DescribedName, true);
}

void DailyEvent::TestWin()
{
    // With yesterday's date a full count of 3 reads as week 1 with no wins, so BookWin accepts the
    // win and makes it 4.
    if (IsClearToday()) lastPlayDate = Today().AddDays(-1);
    BookWin();
}

void DailyEvent::TestGetBeforeWand()
{
    // Six wins on five days are two wands each, ten in all, which is enough for a treasure at
    // once.
    for (const std::string_view day : Weekdays) ClearsOfBefore(0, day) = 6;
    hasBroughtWands.Forget();
    Q7NLogger::Log("DailyEvent Cheat On");
}
