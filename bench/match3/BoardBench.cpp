/*
 * Measures two steps on a full board: copying it onto the board of another controller, and asking
 * each tile whether it can move.
 */
#include "match3/model/IGameInitializer.h"
#include "match3/model/WallsAndDummies.h"
#include "tests/match3/model/TestController.h"

#include <benchmark/benchmark.h>

using namespace Engine;

using namespace Gildrake;

namespace
{

/// Nine by nine, with a panel, a piece and a wall on every tile.
Ref<TestController> FullBoard(TestInitializer& game)
{
    Ref<TestController> controller = New<TestController>(game, 9, 9);
    for (Tile* tile : controller->Tiles())
    {
        tile->AddOrUpdateEntity(New<TestPanel>());
        // Five kinds in turn: tiles 0 to 4 get 0 to 4, and tile 5 begins again with 0.
        tile->AddOrUpdateEntity(New<TestPiece>(tile->Index() % 5));
        tile->AddOrUpdateEntity(New<TopWall>());
    }
    controller->GetBoard().CalculateShape();
    return controller;
}

void CopyBoard(benchmark::State& state)
{
    const Ref<TestInitializer> game = New<TestInitializer>();
    const Ref<TestController> original = FullBoard(*game), copy = New<TestController>(*game);
    for (auto _ : state) copy->GetBoard().CopyFrom(original->GetBoard(), *copy); // and lets go of the last copy
}
BENCHMARK(CopyBoard);

void CanThisMove(benchmark::State& state)
{
    const Ref<TestInitializer> game = New<TestInitializer>();
    const Ref<TestController> controller = FullBoard(*game);
    int movable = 0;
    for (auto _ : state)
        for (const Tile* tile : controller->Tiles()) movable += tile->CanMove();
    // Uses the sum, so that the compiler cannot drop the loop.
    benchmark::DoNotOptimize(movable);
    // The inverted rate is the time for one tile: 1000 iterations in 0.081 seconds are 81,000
    // calls of a microsecond each.
    state.counters["each"] = benchmark::Counter(double(state.iterations()) * 81, benchmark::Counter::kIsRate | benchmark::Counter::kInvert);
}
BENCHMARK(CanThisMove);

}
