/*
 * Times a box of 150 objects in three ways: the whole fall, single frames while it moves or rests,
 * and frames with one object carried across it. Each benchmark builds a Level, whose constructor
 * seeds the random numbers, fills the heap and starts the drop, and then moves it on by a fixed
 * number of steps. The level's destructor destroys its world, so no heap is left for the next run.
 */
#include <benchmark/benchmark.h>

#include "engine/core/Program.h"
#include "engine/core/Random.h"
#include "engine/drawing/Camera.h"
#include "engine/drawing/Device.h"
#include "engine/drawing/Window.h"
#include "game/modes/match3d/Heap.h"

using namespace Custom;
using Match3D::Heap, Match3D::HeapObject;

namespace
{

/// A box with 150 sweets of twelve kinds above it.
struct Level
{
    explicit Level(uint64_t seed)
    {
        Engine::Random::SetSeed(seed);
        world->Add<Camera>();
        scene.GetNode().SetSize({720, 1280});
        static constexpr const char* kinds[] = {"Zaf3_GummyBear_R", "Zaf3_Donut_P",   "Zaf3_Lollipop_B", "Zaf3_Pretzel",
                                                "Zaf3_Cupcake_Y",   "Zaf3_Croissant", "Zaf3_Macaron_G",  "Zaf3_CandyCane",
                                                "Zaf3_Strawberry",  "Zaf3_Cake",      "Zaf3_Bonbon_B",   "Zaf3_Waffle"};
        // Objects come in threes: 0 to 2 are the first kind, and 36 to 38 are the first again. The
        // 50 threes give the first two kinds 15 objects, the others 12.
        for (int i = 0; i < 150; ++i) heap.Add(kinds[i / 3 % 12]);
        heap.Stack();
        heap.Drop().Start();
    }
    ~Level() { world->DestroyNow(); }

    bool IsInOrder() const
    {
        return std::ranges::all_of(heap.Objects(), [&](const Ref<HeapObject>& object)
        {
            const Vector3 place = object->GetNode().LocalPosition();
            // A greater z lies deeper, so an object at Depth or beyond has gone through the floor.
            return object->Body().IsResting() && heap.GetNode().LocalRect().Contains(place) && place.z < heap.Depth();
        });
    }

    // Members are initialised in this order, before the constructor's body: scene and heap both
    // need world.
    Ref<Node> world = Node::Create("World");
    MeshScene& scene = Node::Create("Scene", world)->Add<MeshScene>();
    Heap& heap = [this]() -> Heap&
    {
        const Ref<Node> node = Node::Create("Heap", world);
        node->SetSize({640, 760});
        return node->Add<Heap>();
    }();
};

}

/// Three seconds of falling, 200 times: `inOrder` counts those after which all 150 lie still in the box.
static void HeapDrops(benchmark::State& state)
{
    int inOrder = 0, drops = 0;
    for (auto _ : state)
    {
        // The seeds run from 1 to 200, the same in each run. Building and destroying the level are
        // timed too.
        Level level{uint64_t(++drops)};
        Program::Steps(180);
        inOrder += level.IsInOrder();
    }
    state.counters["inOrder"] = inOrder;
}
BENCHMARK(HeapDrops)->Unit(benchmark::kMillisecond)->Iterations(200);

/// A whole frame, physics and software drawing, while the heap moves and when it rests.
static void HeapFrame(benchmark::State& state)
{
    if (!Window::IsOpen() && !Window::Open({.isOffscreen = true})) return state.SkipWithError("there is nothing to draw on");
    Level level(1);
    const bool isResting = state.range(0);
    // After 20 steps the 100 timed frames still fall within the 180 that a drop is given.
    Program::Steps(isResting ? 200 : 20);
    for (auto _ : state)
    {
        Program::Step();
        Program::Draw();
        Device::Finish();
    }
}
BENCHMARK(HeapFrame)->ArgName("resting")->Arg(0)->Arg(1)->Unit(benchmark::kMillisecond)->Iterations(100);

/// One sweet flies over all the others, as after each tap.
static void HeapFlight(benchmark::State& state)
{
    if (!Window::IsOpen() && !Window::Open({.isOffscreen = true})) return state.SkipWithError("there is nothing to draw on");
    Level level(1);
    Program::Steps(200);
    HeapObject& sweet = *level.heap.Objects().front();
    sweet.SetInHeap(false);
    Program::Steps(60);
    float way = -200;
    for (auto _ : state)
    {
        // Braces evaluate from left to right, so y gets the way already raised: the path runs from
        // (-196, -196) to (200, 200).
        sweet.GetNode().SetLocalPosition({way += 4, way, -100});
        Program::Step();
        Program::Draw();
        Device::Finish();
    }
}
BENCHMARK(HeapFlight)->Unit(benchmark::kMillisecond)->Iterations(100);
