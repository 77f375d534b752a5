/*
 * Turns the rows of the Calendar asset into rounds, grouped by name and sorted by their beginning,
 * and answers which of them is on, comes next or began last. The sheet is read at the first
 * question and then stays in memory, where Pretend can add to it. The lookups walk the rounds by
 * date, an order that Read sets up and Pretend keeps by where it inserts.
 */
#include "game/data/Dated.h"

#include "engine/resources/Resources.h"

namespace
{

struct CalendarRow
{
    DESCRIBE_RECORD(CalendarRow, what, look, from, until, reminders)
    std::string what, look, from, until;
    std::vector<std::string> reminders;

    // The third character tells the two forms apart: a dash in "12-24", a digit in "2026-12-24".
    bool IsEachYear() const { return from.size() > 2 && from[2] == '-'; }
};

/// "2026-12-24", "2026-12-24 18:00", or "12-24" for each year. A day without a time ends with its last second.
DateTime ReadMoment(const std::string& text, int year, bool isEnd)
{
    const bool isEachYear = year != 0;
    const std::string full = isEachYear ? "2000-" + text : text; // a leap year, so that 29 February can be read
    if (const auto moment = DateTime::ParseExact(full, "yyyy-MM-dd HH:mm")) return isEachYear ? moment->AddYears(year - 2000) : *moment;
    const auto day = DateTime::ParseExact(full, "yyyy-MM-dd");
    if (!day) throw JsonError(fmt::format("\"{}\" is no date", text));
    const DateTime start = isEachYear ? day->AddYears(year - 2000) : *day;
    return isEnd ? start.AddDays(1).AddSeconds(-1) : start;
}

void AddRound(std::vector<DatedRound>& rounds, const CalendarRow& row, int year = 0)
{
    DatedRound round{row.what, row.look, ReadMoment(row.from, year, false), ReadMoment(row.until, year, true), {}, int(rounds.size()) + 1};
    for (const std::string& reminder : row.reminders) round.reminders.push_back(ReadMoment(reminder, year, false));
    // Both ends of a yearly row get the same year, so one from 12-24 until 01-02 is refused here.
    // A span over New Year needs rows with full dates.
    if (round.until < round.from) throw JsonError("it ends before it begins");
    if (!std::ranges::all_of(round.reminders, [&](DateTime moment) { return round.IsOn(moment); }))
        throw JsonError("it has a reminder for a time at which it is not on");
    rounds.push_back(std::move(round));
}

}

Dated::Rows Dated::Read(std::string_view json)
{
    std::vector<CalendarRow> sheet;
    FromJson(sheet, ParseJson(json));
    Rows rows;
    for (const CalendarRow& row : sheet) try
        {
            if (row.what.empty()) throw JsonError("it has no name");
            std::vector<DatedRound>& rounds = rows[row.what];
            // Both years are included, so a yearly row becomes 61 rounds.
            constexpr int firstYear = 2020, lastYear = 2080;
            if (!row.IsEachYear()) AddRound(rounds, row);
            else
                for (int year = firstYear; year <= lastYear; ++year) AddRound(rounds, row, year);
        }
        catch (const std::exception& failure)
        {
            throw JsonError(fmt::format("Calendar: \"{}\" from {}: {}", row.what, row.from, failure.what()));
        }

    for (auto& [name, rounds] : rows)
    {
        // Must come before the check below, which compares only neighbours.
        std::ranges::stable_sort(rounds, {}, &DatedRound::from);
        for (size_t i = 1; i < rounds.size(); ++i)
        {
            rounds[i].number = int(i) + 1;
            // Both ends belong to a round, so beginning in the very second in which the last one
            // ends is already an overlap. After an end of "2026-12-24", which means 23:59:59, the
            // next may begin on "2026-12-25".
            if (rounds[i].from <= rounds[i - 1].until)
                throw JsonError(fmt::format("Calendar: \"{}\" from {} begins before the last has ended", name, rounds[i].from.ToString()));
        }
    }
    return rows;
}

static Dated::Rows& Sheet()
{
    [[clang::no_destroy]] static Dated::Rows rows = Guard([] { return Dated::Read(Resources::Load<TextAsset>("Calendar")->text); });
    return rows;
}

const std::vector<DatedRound>& Dated::Rounds() const
{
    // Static because a reference to it is returned and has to outlive the call.
    [[clang::no_destroy]] static const std::vector<DatedRound> none;
    const auto found = Sheet().find(Name);
    return found == Sheet().end() ? none : found->second;
}

void Dated::Pretend() const
{
    const DateTime now = PlayerPrefsHelper::Now();
    std::vector<DatedRound>& rounds = Sheet()[Name];
    const auto later = std::ranges::upper_bound(rounds, now, {}, &DatedRound::from);
    // Inserting can move the other rounds of this name, so pointers that On, Next or Latest gave
    // out earlier must not be used afterwards.
    if (!On(now)) rounds.insert(later, {.what = Name, .from = now, .until = now + SampleTimeLeft, .number = int(rounds.size()) + 1});
}

const DatedRound* Dated::On(DateTime moment) const
{
    // Looking at one round is enough, since those of the calendar never overlap. IsOn also turns
    // down the first round when Latest returns it before it has begun.
    const DatedRound* latest = Latest(moment);
    return latest && latest->IsOn(moment) ? latest : nullptr;
}

const DatedRound* Dated::Next(DateTime moment) const
{
    for (const DatedRound& round : Rounds())
        if (round.from > moment) return &round;
    return nullptr;
}

const DatedRound* Dated::Latest(DateTime moment) const
{
    const std::vector<DatedRound>& rounds = Rounds();
    const DatedRound* latest = rounds.empty() ? nullptr : &rounds.front();
    for (const DatedRound& round : rounds)
        if (round.from <= moment) latest = &round;
    return latest;
}
