/*
 * Measures how fast LevelPlayer gets through the levels of the book. They are read and packed once
 * before the loop; each iteration plays every one of them with a new seed and adds up the moves,
 * and the totals are reported as moves and plays per second.
 */
#include "engine/store/Folders.h"
#include "foundation/logging/Debugger.h"
#include "game/rules/definition/CustomGameInitializer.h"
#include "tools/levels/LevelBook.h"
#include "tools/levels/LevelPlayer.h"
#include "tools/levels/LevelSketch.h"

#include <benchmark/benchmark.h>

namespace Custom
{

/// The shipped levels in turn, by all the game's rules, with their loading and with listing the moves; the argument 1 plays with care.
static void PlayShippedLevels(benchmark::State& state)
{
    Q7NPlatform::Diagnostics::Debugger::SetCurrentLogLevel(LogLevel::Warning);
    Q7NLogger::SetCurrentLogLevel(LogLevel::Warning);
    const auto game = New<CustomGameInitializer>();
    const LevelPlayer player(*game);
    const LevelBook book = LevelBook::Read(Folders::Assets());
    std::vector<PackedLevel> levels;
    for (const auto& [number, page] : book.Pages()) levels.emplace_back(LevelSketch::ToJson(page.sketch));

    int moves = 0, seed = 0;
    for (auto _ : state)
    {
        ++seed;
        for (const PackedLevel& level : levels) moves += player.Play(level, LevelPlayer::Care(state.range(0)), seed).moves;
    }
    state.counters["moves"] = benchmark::Counter(moves, benchmark::Counter::kIsRate);
    // seed also counts the rounds: after 3 rounds over 100 levels it is 3, which makes 300 plays.
    state.counters["plays"] = benchmark::Counter(double(seed) * double(levels.size()), benchmark::Counter::kIsRate);
}
BENCHMARK(PlayShippedLevels)->Arg(0)->Arg(1)->MinTime(2)->Unit(benchmark::kMillisecond);

}
