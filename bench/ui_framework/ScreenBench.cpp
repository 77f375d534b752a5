/*
 * Times the reuse of pooled nodes, once alone and once under a scrolling table, and counts the
 * allocations left after a warm-up. The table asks for its rows through callbacks, which take them
 * from the pool and give them back. In both benchmarks the untimed rounds must come before the
 * count is taken, or the first filling would be counted too.
 */
#include <benchmark/benchmark.h>

#include "engine/core/Program.h"
#include "engine/core/SmallBlocks.h"
#include "engine/drawing/Camera.h"
#include "ui_framework/pools/Pool.h"
#include "ui_framework/widgets/TableView.h"

using namespace Engine;
using Q7NModule::UI::Extensions::TableView;
using Q7NModule::VQPool::Pool;

static Ref<Node> MakeWorld()
{
    const Ref<Node> world = Node::Create("World");
    world->Add<Camera>();
    return world;
}

/// A button as the effects and rows of the game are: three nodes with an image, a text and a component or two.
static void TakeAndGiveBack(benchmark::State& state)
{
    const Ref<Node> world = MakeWorld(), board = Node::Create("Board", world);
    Pool::RegisterPool("Button", Template::Named("GreenButton")->Make(world));
    Pool::WarmUpItem("Button", 100);
    const auto use = [&] { Pool::AbandonImmediate(Pool::GetItem("Button", board)); };
    for (int i = 0; i < 200; ++i) use();
    const long before = Allocations();
    for (auto _ : state) use();
    state.counters["allocations"] = double(Allocations() - before);
    world->DestroyNow();
}
BENCHMARK(TakeAndGiveBack);

/// A frame of a list of 10,000 rows in which a row comes and another goes.
static void ScrollLongList(benchmark::State& state)
{
    const Ref<Node> world = MakeWorld();
    const Ref<Node> list = Template::Named("List")->Make(world);
    TableView& table = *list->Find("Table")->Get<TableView>();
    // The library may run this function more than once, so the name can be registered already.
    if (!Pool::Contains("BenchRow")) Pool::RegisterPool("BenchRow", Template::Named("BlueButton")->Make(world));
    table.OnGetTotalCellItemCount = [] { return 10'000; };
    table.OnGetCellItemSize = [](int) { return Vector2(500, 60); };
    table.OnGetCellItem = [&](int) { return Pool::GetItem("BenchRow", table.Content()); };
    table.OnReleaseCellItem = [](Node& row) { Pool::AbandonImmediate(row); };
    table.RefreshAll(true);
    float place = 0, way = 68;
    const auto scroll = [&]
    {
        // The rows are 10,000 times 60 high, which makes 600,000. At either end the way turns
        // round, so the list can scroll for any number of frames: from 599,964 the next step would
        // reach 600,032, so it goes back to 599,896.
        if (place + way < 0 || place + way > 600'000) way = -way;
        place += way;
        table.Content().SetAnchoredPosition({0, place});
        Program::Step();
    };
    for (int i = 0; i < 100; ++i) scroll();
    const long before = Allocations();
    for (auto _ : state) scroll();
    state.counters["allocations"] = double(Allocations() - before);
    world->DestroyNow();
}
BENCHMARK(ScrollLongList)->Unit(benchmark::kMicrosecond);
