/*
 * Works out the current season from the clock instead of storing it: seasons are equal slots
 * counted from a fixed Monday, shifted by the seconds kept in Settings. The command changes that
 * shift or notes a season as ended, and Now reads both settings back.
 */
#include "sandbox/backend/rankings/Seasons.h"

#include "sandbox/Command.h"
#include "sandbox/Database.h"
#include "sandbox/Settings.h"
#include "sandbox/WorldTime.h"

namespace Sandbox
{

using Engine::DateTime;
using Kind = RankingSeason::Kind;

namespace
{

const DateTime firstMonday(2000, 1, 3, 7, 0, 0, DateTime::Kind::Utc);
constexpr double restHours = 2; // from the end of one to the start of the next

double Days(Kind kind) { return kind == Kind::Rush ? 7 : 2; }
std::string Name(Kind kind) { return kind == Kind::Rush ? "rush" : "race"; }

// Settings: how many seconds the calendar of a kind is early, and the number of a season that was ended before its time.
std::string EarlySetting(Kind kind) { return "season." + Name(kind); }
std::string EndedSetting(Kind kind) { return EarlySetting(kind) + ".ended"; }

const Command seasonCommand("season", "rush|race next|end", "ends the season, and with \"next\" begins a new one", [](const Words& words)
{
    const bool isNext = words[1] == "next";
    if ((words[0] != "rush" && words[0] != "race") || (!isNext && words[1] != "end"))
        throw std::invalid_argument("usage: sandbox season rush|race next|end");
    const Kind kind = words[0] == "rush" ? Kind::Rush : Kind::Race;
    const RankingSeason season = RankingSeason::Now(kind);
    const DateTime now = WorldTime();
    // Groups still open end now; those already over keep their time.
    Database::Run("UPDATE ranking_groups SET ends = ? WHERE kind = ? AND ends > ?",
                  {int64_t(now.UnixSeconds()), words[0], int64_t(now.UnixSeconds())});
    if (!isNext) Settings::Set(EndedSetting(kind), std::to_string(season.number));
    else
    {
        // Counts to the end of the whole slot, rest included: ten hours into a race, 38 hours or
        // 136800 seconds are left. Rounding up makes sure the shifted calendar reaches the next
        // slot.
        const double left = (season.start.AddDays(Days(kind)) - now).TotalSeconds();
        Settings::Set(EarlySetting(kind), std::to_string(Settings::GetNumber(EarlySetting(kind)) + int64_t(std::ceil(left))));
    }
    return fmt::format("season {} of the {} is over{}", season.number, words[0], isNext ? ", and the next has begun" : "");
});

}

RankingSeason RankingSeason::Now(Kind kind)
{
    const DateTime origin = firstMonday.AddSeconds(-double(Settings::GetNumber(EarlySetting(kind)))), now = WorldTime();
    // Nine days after the origin, a rush gives floor(9 / 7) = 1, so it is season 2 and began on
    // day 7.
    const double passed = std::floor((now - origin).TotalDays() / Days(kind));
    RankingSeason season{kind, int(passed) + 1, origin.AddDays(passed * Days(kind)), {}};
    season.end = season.start.AddDays(Days(kind)).AddHours(-restHours);
    // Holds for the noted number alone, so the following season runs normally.
    if (Settings::GetNumber(EndedSetting(kind)) == season.number) season.end = std::min(season.end, now);
    return season;
}

std::string RankingSeason::RankingId() const { return fmt::format("{}-{}", kind == Kind::Rush ? "rush" : "zaffle3-race", number); }
bool RankingSeason::IsAlive() const { return WorldTime() < end; }
// For a race this is true until 45.5 hours after its start: 48, less 2 of rest and half an hour.
bool RankingSeason::IsJoinable() const { return WorldTime() < LastTimeToJoin(end); }

}
