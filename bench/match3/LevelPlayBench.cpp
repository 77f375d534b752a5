#include "match3/blockers/PieceSpreaders.h"
#include "match3/blockers/PlainBlockers.h"
#include "match3/gimmicks/RectLocks.h"
#include "match3/gimmicks/ShadesAndPanels.h"
#include "tests/match3/SampleGame.h"

#include <benchmark/benchmark.h>

using namespace Engine;

namespace Gildrake
{

/// A copy of a settled 9 by 9 board plays random moves, each from the swap to the settled board: what a solver does all the time.
static void PlayMoves(benchmark::State& state)
{
    auto game = New<SampleGame>();
    game->states[GameStateIndex::AFTER_PLAY] = New<AfterPlayGameState>(std::vector<Ref<AfterMatchStep>>{});
    auto level = New<SampleLevel>(*game, nullptr, 1);
    level->LoadField(9, 9, 1'000'000'000, 1'000'000'000);
    level->StartGame();
    level->Settle();

    std::mt19937 player(1);
    Ref<SampleLevel> copy;
    Interactions moves;
    for (auto _ : state)
    {
        state.PauseTiming();
        if (moves.empty())
        {
            copy = Ref<SampleLevel>(static_cast<SampleLevel*>(level->Clone().Get()));
            copy->StartGame();
            copy->Settle();
            moves = copy->Moves();
        }
        const std::vector<Tile*> swap = moves[player() % moves.size()]->InputTiles();
        state.ResumeTiming();
        copy->HandleUserInput(swap);
        if (!copy->Settle()) state.SkipWithError("the board hangs");
        state.PauseTiming();
        moves = copy->Moves();
        state.ResumeTiming();
    }
    state.counters["moves"] = benchmark::Counter(double(state.iterations()), benchmark::Counter::kIsRate);
}
BENCHMARK(PlayMoves);

/// The same with everything that a player who looks for moves needs.
static void PlayLevel(benchmark::State& state)
{
    auto game = New<SampleGame>();
    int64_t moves = 0;
    int seed = 0;
    for (auto _ : state)
    {
        state.PauseTiming();
        auto level = New<SampleLevel>(*game, nullptr, ++seed);
        level->LoadField(9, 9, 30, 1'000'000'000);
        state.ResumeTiming();
        if (!level->PlayAtRandom(unsigned(seed))) state.SkipWithError("the board hangs");
        moves += level->UsedMove();
    }
    state.counters["moves"] = benchmark::Counter(double(moves), benchmark::Counter::kIsRate);
}
BENCHMARK(PlayLevel);

/// All moves of a board, as hints, shuffles and solvers ask for them.
static void ListMoves(benchmark::State& state)
{
    auto game = New<SampleGame>();
    auto level = New<SampleLevel>(*game, nullptr, 1);
    level->LoadField(9, 9, 30, 100);
    for (auto _ : state) benchmark::DoNotOptimize(level->Moves());
}
BENCHMARK(ListMoves);

static void CopyLevel(benchmark::State& state)
{
    auto game = New<SampleGame>();
    auto level = New<SampleLevel>(*game, nullptr, 1);
    level->LoadField(9, 9, 30, 100);
    for (auto _ : state) benchmark::DoNotOptimize(level->Clone());
}
BENCHMARK(CopyLevel);

/// Three rows of blockers on shade, a spreader and two locks of six tiles, and a record that the kinds share.
static void CopyLevelWithBlockers(benchmark::State& state)
{
    auto game = New<SampleGame>();
    auto level = New<SampleLevel>(*game, nullptr, 1);
    level->LoadField(9, 9, 30, 100);
    for (Tile* tile : level->GetRectAreaTiles(0, 0, 9, 3))
    {
        tile->SetEntity(New<FixedBlockerPiece>(2));
        tile->SetEntity(New<NormalShade>());
    }
    level->GetTile(4, 4)->SetEntity(New<PermanentNormalPieceSpreader>(ColorIndex(0)));
    for (const int x : {0, 6})
    {
        const auto lock = New<CollectColorLock>(20, ColorIndex(0));
        lock->parameter.width = 3;
        lock->parameter.height = 2;
        level->GetTile(x, 4)->SetEntity(lock);
    }
    level->GetBoard().Shared<bool>() = true;
    for (auto _ : state) benchmark::DoNotOptimize(level->Clone());
}
BENCHMARK(CopyLevelWithBlockers);

}
