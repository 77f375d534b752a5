/*
 * Times two kinds of work on the processor: a whole frame of a busy board, and the making and
 * destroying of a page from its template. The board's frame steps the program, collects what the
 * camera sees into a list and paints that list. Both benchmarks build a world of their own and
 * destroy it at the end, so that its nodes are not stepped in the next one.
 */
#include <benchmark/benchmark.h>

#include "engine/animation/Tween.h"
#include "engine/core/Program.h"
#include "engine/core/SmallBlocks.h"
#include "engine/drawing/Camera.h"
#include "engine/drawing/Image.h"
#include "engine/drawing/Painter.h"
#include "engine/scene/Template.h"
#include "engine/text/Text.h"

using namespace Engine;

/// A frame of a full board, all but the device's part: 500 sprites, 50 texts and 60 running tweens.
static void BoardFrame(benchmark::State& state)
{
    static constexpr const char* sweets[] = {"block_r", "block_y", "block_g", "block_b", "block_p", "block_o"};
    const Ref<Node> world = Node::Create("World");
    Camera& camera = world->Add<Camera>();
    for (int i = 0; i < 500; ++i)
    {
        const Ref<Node> node = Node::Create("Sweet", world);
        Image& image = node->Add<Image>();
        image.SetSprite(sweets[i % 6]);
        image.SetSorting(i % 2 ? SortingLayer::Game : SortingLayer::GameEffect, i % 5);
        image.SetMaterial("MaskSprite3");
        // Nodes 0 to 29 scale and 30 to 59 move; endless loops keep all 60 tweens running however
        // many frames are timed.
        if (i < 30) ScaleTo(*node, 1.2f, 0.5f).SetLoops(-1, LoopKind::Yoyo);
        else if (i < 60) MoveLocalTo(*node, {100, 50}, 0.7f).SetLoops(-1, LoopKind::Yoyo);
    }
    for (int i = 0; i < 50; ++i) Node::Create("Text", world)->Add<Text>().SetText(fmt::format("Moves {}", i));
    DrawList list;
    Painter painter;
    const auto frame = [&]
    {
        Program::Step();
        list.Collect(camera);
        painter.Clear({-5000, -5000, 10000, 10000}, 1); // all is seen
        painter.Paint(list);
    };
    // A hundred frames run first, so that buffers which grow at the start do not count as
    // allocations of a settled frame.
    for (int i = 0; i < 100; ++i) frame();
    const long settled = Allocations();
    for (auto _ : state) frame();
    const long since = Allocations() - settled;
    // The sum over all timed frames, not the mean of one.
    state.counters["allocations"] = double(since);
    state.counters["calls"] = double(painter.Batches().size());
    state.counters["quads"] = double(painter.Vertices().size() / 4);
    world->DestroyNow();
}
BENCHMARK(BoardFrame)->Unit(benchmark::kMicrosecond);

static void TemplateOfFiftyNodes(benchmark::State& state)
{
    std::string xml = "<node name='Page'>";
    for (int i = 0; i < 49; ++i)
        xml += fmt::format("<node name='N{}' pos='{} 0' size='50 50'><Image sprite='ButtonGreen' mode='Sliced'/></node>", i, i);
    // Read once, before the timed loop, so parsing is not part of the result.
    const Ref<Template> page = Template::Read(xml + "</node>", "page");
    const Ref<Node> world = Node::Create("World");
    for (auto _ : state)
    {
        page->Make(world)->DestroyNow();
        Program::Step();
    }
    world->DestroyNow();
}
BENCHMARK(TemplateOfFiftyNodes)->Unit(benchmark::kMicrosecond);
