#include <benchmark/benchmark.h>

#include "bench/Allocations.h"
#include "engine/core/Program.h"
#include "engine/drawing/Camera.h"
#include "engine/drawing/Image.h"
#include "engine/drawing/Painter.h"

using namespace Engine;

/// What a frame of a board costs before the device draws it: 500 sprites, of which 100 move.
static void DrawBoard(benchmark::State& state)
{
    static constexpr const char* sweets[] = {"block_r", "block_y", "block_g", "block_b", "block_p", "block_o"};
    const Ref<Node> world = Node::Create("World");
    Camera& camera = world->Add<Camera>();
    std::vector<Ref<Node>> nodes;
    for (int i = 0; i < 500; ++i)
    {
        nodes.push_back(Node::Create("Sweet", world));
        Image& image = nodes.back()->Add<Image>();
        image.SetSprite(sweets[i % 6]);
        image.SetSorting(i % 2 ? SortingLayer::Game : SortingLayer::GameEffect, i % 5);
        image.SetMaterial("MaskSprite3");
    }
    DrawList list;
    Painter painter;
    float x = 0;
    long settled = 0;
    for (auto _ : state)
    {
        x += 1;
        for (size_t i = 0; i < 100; ++i) nodes[i]->SetLocalPosition({x, float(i)});
        list.Collect(camera);
        painter.Clear();
        painter.Paint(list);
        benchmark::DoNotOptimize(painter.Vertices().data());
        if (x == 1) settled = Allocations();
    }
    state.counters["calls"] = double(painter.Batches().size());
    state.counters["allocations"] = double(Allocations() - settled);
    world->DestroyNow();
}
BENCHMARK(DrawBoard)->Unit(benchmark::kMicrosecond);
