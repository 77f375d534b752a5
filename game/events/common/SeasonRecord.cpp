/*
 * Derives how the player stands in an event from two stored numbers, the last season begun and the
 * last settled, held against the clock and the calendar. Numbers grow with time, and -1 stands for
 * none. LastBegun and LastSettled correct the stored values when these lie ahead of the calendar,
 * and the phases build on them; GoBack stores the correction once the server's time is valid. The
 * strict record refuses calls that the base lets pass, and raises an event after each change.
 */
#include "game/events/common/SeasonRecord.h"

#include "game/data/Dated.h"
#include "game/Prelude.h"
#include "platform/time/ServerTime.h"

using Q7NModule::TimeUtility::ServerTime, Q7NModule::TimeUtility::ServerTimeState;

static DateTime Now() { return PlayerPrefsHelper::Now(); }

static bool Refuse(const std::string& why) { return Assertion::Check(false, why); }

auto SeasonRecord::Kept::Under(const std::string& event, std::string_view begun, std::string_view settled) -> Kept
{
    return {KeptNumber::Under(fmt::format("{}_Last{}SeasonIndex", event, begun), -1, INT_MIN),
            KeptNumber::Under(fmt::format("{}_Last{}SeasonIndex", event, settled), -1, INT_MIN)};
}

SeasonRecord::SeasonRecord(const std::string& event, Seasons seasons, Kept kept)
    : Dates(std::move(seasons)), event(event), begunIndex(std::move(kept.begun)), settledIndex(std::move(kept.settled))
{
    ServerTime::onServerTimeStateChangedHandler.Add(*this, [this](ServerTimeState) { GoBack(); });
}

// ---- what is on

std::optional<Season> SeasonRecord::Current() const
{
    if (pretended) return pretended;
    if (!MayRun(event)) return std::nullopt;
    const std::optional<Season> onNow = Dates.At(Now()), begun = Dates.Of(LastBegun());
    // A season once begun stays current when the clock goes back a little: begun at Monday 0:00
    // and now Sunday 20:00, it is still this one and not the one before.
    return begun && begun->start > Now() ? begun : onNow;
}

int SeasonRecord::CurrentIndex() const
{
    const std::optional<Season> current = Current();
    return current ? current->index : -1;
}

TimeSpan SeasonRecord::RemainTime() const
{
    const std::optional<Season> current = Current();
    // A pretended season stays current even after its end, so the difference can be negative.
    return current ? std::max(current->end - Now(), TimeSpan()) : TimeSpan();
}

Season SeasonRecord::Datum(int season) const
{
    const std::optional<Season> datum = season < 0 ? Current() : Dates.Of(season);
    if (!datum) MissDatum(season);
    return datum.value_or(::Season());
}

void SeasonRecord::MissDatum(int season) const
{
    if (season < 0) Refuse(fmt::format("현재 ({})시즌 기간이 아닙니다.", season));
    else Q7NLogger::LogWarning("{} has no season {}", event, season);
}

void SeasonRecord::MissNext() const { Refuse("다음 시즌이 존재하지 않습니다."); }

int SeasonRecord::NextIndex(int days) const
{
    if (!MayRun(event)) return -1;
    if (const std::optional<Season> current = Current()) return current->index + 1;
    for (int day = 1; day <= days; ++day)
        if (const std::optional<Season> season = Dates.At(Now().AddDays(day))) return season->index;
    MissNext();
    return -1;
}

// ---- how far he is

int SeasonRecord::LastBegun() const { return IsAhead(begunIndex()) ? LatestOnTheCalendar() : begunIndex(); }
// With 9 stored for both and the calendar at 5, begun is 5 and settled 4, so that the season that
// is on can still be played.
int SeasonRecord::LastSettled() const { return std::min(settledIndex(), IsAhead(begunIndex()) ? LastBegun() - 1 : LastBegun()); }

/// By more than a day, so that no flight across time zones undoes anything.
bool SeasonRecord::IsAhead(int index) const
{
    if (index < 0) return false;
    const std::optional<Season> season = Dates.Of(index);
    // A number without dates has no start to compare, so it counts as ahead when it is greater
    // than the latest on the calendar.
    return season ? season->start > Now().AddDays(1) : index > LatestOnTheCalendar();
}

int SeasonRecord::LatestOnTheCalendar() const
{
    // Goes back day by day, so that in a pause the season just over is found.
    for (int day = 0; day <= 400; ++day)
        if (const std::optional<Season> season = Dates.At(Now().AddDays(-day))) return season->index;
    return -1;
}

void SeasonRecord::GoBack()
{
    if (!ServerTime::Instance().IsValidServerTime() || !IsAhead(begunIndex())) return;
    // Both are read before either is written: with 5 already stored as begun, IsAhead would be
    // false and a stored 9 would give 5 as settled instead of 4.
    const int begun = LastBegun(), settled = LastSettled();
    Q7NLogger::LogWarning("The season {} has not come yet: back to {}", begunIndex(), begun);
    begunIndex = begun;
    settledIndex = settled;
    WentBack(begun);
}

std::optional<Season> SeasonRecord::Owing() const
{
    if (LastSettled() >= LastBegun() || LastBegun() == CurrentIndex()) return std::nullopt;
    return Dates.Of(LastBegun());
}

SeasonPhase SeasonRecord::PhaseOf(const Season& season) const
{
    if (season.index <= LastSettled()) return SeasonPhase::Settled;
    if (season.index == CurrentIndex()) return season.index <= LastBegun() ? SeasonPhase::Running : SeasonPhase::MayBegin;
    return season.end <= Now() ? SeasonPhase::Owing : SeasonPhase::Closed; // at its very end, too, or that moment would have no answer
}

SeasonPhase SeasonRecord::PhaseNow() const
{
    // What is owed hides what is on: with 5 begun and unsettled while 6 is on, the phase is Owing,
    // and MayBegin only after 5 is settled.
    const std::optional<Season> season = Owing() ? Owing() : Current();
    return season ? PhaseOf(*season) : SeasonPhase::Closed;
}

bool SeasonRecord::Begin(int season)
{
    if (season < 0) season = CurrentIndex();
    if (season < 0) return Refuse("현재 시즌기간이 아니라서 시즌을 시작할 수 없습니다.");
    // While the record is ahead, this one counts as begun; only the server's clock takes the record back.
    if (IsAhead(begunIndex())) return true;
    begunIndex = std::max(season, begunIndex());
    // All earlier seasons count as settled from here: beginning 7 with 5 still owed gives up 5. It
    // also reopens a season already settled, so the phase has to be asked first, as SeasonEvent
    // does.
    settledIndex = begunIndex() - 1;
    return true;
}

bool SeasonRecord::Settle(int season)
{
    if (season < 0) season = LastBegun();
    if (season < 0) return Refuse("마지막으로 시작한 시즌이 없습니다.");
    // Settling an older season never takes the number back.
    settledIndex = std::max(season, settledIndex());
    return true;
}

void SeasonRecord::Reset(int season)
{
    begunIndex = season - 1;
    settledIndex = -1;
}

void SeasonRecord::Pretend(int season)
{
    begunIndex = season;
    settledIndex = season - 1;
    // From now on Current answers with this span and asks neither MayRun nor the calendar.
    pretended = {season, Now(), Now() + Dated::SampleTimeLeft};
}

// ---- the strict one

SeasonPhase StrictSeasonRecord::PhaseOf(const Season& season) const
{
    const SeasonPhase phase = SeasonRecord::PhaseOf(season);
    // A season that passed without being begun is Owing to the base, but there is nothing in it to
    // settle.
    return phase == SeasonPhase::Owing && season.index > LastBegun() ? SeasonPhase::Closed : phase;
}

int StrictSeasonRecord::NextIndex(int days) const
{
    const int next = SeasonRecord::NextIndex(days);
    // The base adds 1 to the current number without asking the calendar, which may have ended with
    // this season.
    if (next < 0 || Dates.Of(next)) return next;
    MissNext();
    return -1;
}

void StrictSeasonRecord::MissDatum(int season) const
{
    // Having no season on is an ordinary answer here and is not reported.
    if (season >= 0) Refuse(fmt::format("시즌 인덱스 {}에 맞는 시즌을 찾을 수 없습니다.", season));
}

void StrictSeasonRecord::MissNext() const { Q7NLogger::LogWarning("다음 시즌이 존재하지 않습니다."); }

bool StrictSeasonRecord::Begin(int season)
{
    const int current = CurrentIndex();
    if (season < 0) season = current;
    if (season >= 0 && season <= LastBegun()) return Refuse(fmt::format("이미 활성화된 시즌입니다.: {}", season));
    if (season != current)
        return Refuse(fmt::format("시즌 시작 전이라서 활성화할 수 없습니다. 현재시즌: {}, 타겟시즌: {}", current, season));
    // When no season is on, -1 equals the current number and gets this far; the base refuses it,
    // and HasBegun is not raised.
    if (!SeasonRecord::Begin(season)) return false;
    HasBegun(LastBegun());
    return true;
}

bool StrictSeasonRecord::Settle(int season)
{
    const int last = LastBegun();
    // Only the last season begun can be settled, and not twice, so that HasSettled is not raised
    // again for it.
    if (season >= 0 && season != last) return Refuse(fmt::format("마지막으로 시작된 시즌은 {}으로, {}와 다릅니다.", last, season));
    if (last >= 0 && LastSettled() >= last) return Refuse(fmt::format("이미 종료 처리된 시즌입니다. :{}", last));
    if (!SeasonRecord::Settle(last)) return false;
    HasSettled(last);
    return true;
}

void StrictSeasonRecord::Reset(int season)
{
    SeasonRecord::Reset(season);
    // Raised after the numbers are stored, so that listeners read the new state.
    HasReset(season);
}
