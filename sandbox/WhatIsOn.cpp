// Lists what the game's calendar has on, and what comes next.

#include "game/data/Dated.h"
#include "sandbox/Command.h"
#include "sandbox/WorldTime.h"

namespace Sandbox
{

namespace
{

using namespace Engine;

// Names shorter than 28 characters are padded so that the dates line up; longer ones are not cut
// and push the dates to the right.
std::string Line(const DatedRound& round)
{
    const std::string what = round.look.empty() ? round.what : fmt::format("{} ({})", round.what, round.look);
    return fmt::format("\n  {:<28} {} to {}", what, round.from.ToString("yyyy-MM-dd HH:mm"), round.until.ToString("yyyy-MM-dd HH:mm"));
}

const Command calendarCommand("calendar", "", "lists what is on, and the next dates", [](const Words&)
{
    const DateTime now = WorldTime().ToLocalTime();
    std::vector<DatedRound> rounds;
    const std::vector<const Dated*> dated = Dated::All();
    // A computed round that shares its name with a dated entry is skipped, because the loop below
    // asks that entry itself and the event could be listed twice.
    for (const auto& round : Dated::Computed.Answers(now))
        if (std::ranges::find(dated, round->what, &Dated::Name) == dated.end()) rounds.push_back(*round);
    for (const Dated* each : dated)
        for (const DatedRound* round : {each->On(now), each->Next(now)})
            if (round) rounds.push_back(*round);
    // Sorting before the split puts both lists in order of start. Rounds that start together stay
    // as gathered, computed ones first.
    std::ranges::stable_sort(rounds, {}, &DatedRound::from);

    std::string on, next;
    for (const DatedRound& round : rounds) (round.IsOn(now) ? on : next) += Line(round);
    return fmt::format("On {}:{}\nNext:{}", now.ToString("yyyy-MM-dd HH:mm"), on, next);
});

}

}
