/*
 * Tests how sweets fall, rest and come back in the heap, by stepping the physics on a bare stage
 * without the play page. Sweets are added, placed by hand or with Stack, and then Drop runs until
 * they rest. Depth is z and grows downwards, so a larger z lies lower and the floor is at
 * heap.Depth(). Work that takes time comes back as a Task, which moves on only while the test
 * steps the program.
 */
#include "game/modes/match3d/Heap.h"
#include "engine/core/Random.h"
#include "tests/engine/drawing/Stage.h"

using namespace Custom;
using Match3D::Heap, Match3D::HeapObject;

namespace
{

class HeapTest : public Stage
{
protected:
    // Scene and heap exist by now, as members are made before this body runs. The floor is drawn
    // at the depth where the heap ends.
    HeapTest()
    {
        scene.GetNode().SetSize({720, 1280});
        scene.SetFloor(heap.Depth());
    }

    void Fill(int count)
    {
        static constexpr const char* kinds[] = {"Zaf3_GummyBear_R", "Zaf3_Donut_P",   "Zaf3_Lollipop_B", "Zaf3_Pretzel",
                                                "Zaf3_Cupcake_Y",   "Zaf3_Croissant", "Zaf3_Macaron_G",  "Zaf3_CandyCane",
                                                "Zaf3_Strawberry",  "Zaf3_Cake",      "Zaf3_Bonbon_B",   "Zaf3_Waffle"};
        // Kinds come in threes: 0 to 2 give the first kind, 3 to 5 the second, and 36 starts over
        // with the first.
        for (int i = 0; i < count; ++i) heap.Add(kinds[i / 3 % std::size(kinds)]);
    }
    // Gives up after 180 steps, which are three seconds at 60 steps a second; a heap that still
    // moves then fails the test.
    void Drop()
    {
        const Task<> drop = heap.Drop();
        for (int i = 0; i < 180 && !drop.IsDone(); ++i) Program::Step();
        EXPECT_TRUE(drop.IsDone());
    }
    // Call it after the heap has had time to settle, because a body that still moves fails too.
    void ExpectAllInside() const
    {
        for (const Ref<HeapObject>& object : heap.Objects())
        {
            const Vector3 place = object->GetNode().LocalPosition();
            EXPECT_TRUE(heap.GetNode().LocalRect().Contains(place)) << object->GetNode().Name() << " " << place.x << " " << place.y;
            EXPECT_LT(place.z, heap.Depth());
            EXPECT_TRUE(object->Body().IsResting());
        }
    }

    // The local reference ends here; the node lives on under its parent.
    static Heap& MakeHeap(Ptr<Node> parent)
    {
        const Ref<Node> node = Node::Create("Heap", parent);
        node->SetSize({640, 760});
        return node->Add<Heap>();
    }
    MeshScene& scene = Node::Create("Scene", world)->Add<MeshScene>();
    Heap& heap = MakeHeap(world);
};

TEST_F(HeapTest, RestsInItsBoxWithinThreeSeconds)
{
    // A fixed seed makes the fall the same in each run.
    Engine::Random::SetSeed(5);
    Fill(150);
    heap.Stack();
    Drop();
    ExpectAllInside();
    Shoot("Heap");
    for (int i = 0; i < 8; ++i) Shoot("HeapFine");

    // a finger takes what it sees, and what lay on it falls
    HeapObject& top = heap.Add("Zaf3_Waffle");
    // A negative z puts it above the pile, where nothing covers it.
    top.GetNode().SetLocalPosition({0, 0, -150});
    Program::Step();
    const Vector2 screen = camera.WorldToScreen(scene.SeenAt(top.GetNode().Position()));
    EXPECT_EQ(heap.At(scene, screen), &top);
    EXPECT_FALSE(heap.At(scene, {360, 1270}));
}

TEST_F(HeapTest, WhatLiesOnATakenSweetFalls)
{
    HeapObject& low = heap.Add("Zaf3_Waffle");
    HeapObject& high = heap.Add("Zaf3_Waffle");
    low.GetNode().SetLocalPosition({0, 0, 250});
    high.GetNode().SetLocalPosition({0, 0, 150});
    Drop();
    const float before = high.GetNode().Position().z;
    low.SetInHeap(false);
    Program::Steps(60);
    EXPECT_GT(high.GetNode().Position().z, before + 5);
    high.GetNode().SetLocalPosition({2000, 0, 0}); // out of the box
    // A resting body doesn't notice that its node was moved, so it is woken to find its way back.
    high.Body().Wake();
    Program::Steps(120);
    ExpectAllInside();
}

TEST_F(HeapTest, WhatAMagnetHoldsStaysAndTheOthersFallThroughIt)
{
    HeapObject& held = heap.Add("Zaf3_Waffle");
    HeapObject& high = heap.Add("Zaf3_Waffle");
    held.GetNode().SetLocalPosition({0, 0, 250});
    high.GetNode().SetLocalPosition({0, 0, 150});
    Drop();
    const float place = held.GetNode().Position().z, before = high.GetNode().Position().z;
    held.OnMagnet("Match3DTutorial");
    Program::Steps(60);
    // Compared exactly: the held sweet may not move at all, even while the other passes through
    // it.
    EXPECT_EQ(held.GetNode().Position().z, place);
    EXPECT_GT(high.GetNode().Position().z, before + 5);
}

/// From far outside, through the wall, and without pushing anything out of the box.
TEST_F(HeapTest, ASweetThatComesBackLandsOnTheOthers)
{
    Engine::Random::SetSeed(5);
    Fill(60);
    HeapObject& back = heap.Add("Zaf3_Honey");
    heap.Stack();
    Drop();
    back.SetInHeap(false);
    back.GetNode().SetLocalPosition({-200, -480, -140});
    // A scale other than its own, so that the return to DefaultScale can be seen.
    back.GetNode().SetScale(0.6f);
    const Task<> way = heap.TakeBack(Ref<HeapObject>(&back));
    Program::Steps(4);
    EXPECT_TRUE(back.Body().IsGhost());
    EXPECT_FALSE(heap.GetNode().LocalRect().Contains(back.GetNode().LocalPosition()));
    Program::Steps(176);
    EXPECT_TRUE(way.IsDone());
    EXPECT_FALSE(back.Body().IsGhost());
    EXPECT_EQ(back.GetNode().Scale().x, back.DefaultScale());
    ExpectAllInside();

    std::vector<Vector3> before;
    for (const Ref<HeapObject>& object : heap.Objects()) before.push_back(object->GetNode().Position());
    const Task<> mixing = heap.Shuffle();
    Program::Steps(300);
    EXPECT_TRUE(mixing.IsDone());
    ExpectAllInside();
    int moved = 0;
    // Counts the sweets that are over 30 away from their old place; more than 40 of the 61 must
    // be. This needs Objects() to keep its order through the shuffle.
    for (size_t i = 0; i < before.size(); ++i) moved += (heap.Objects()[i]->GetNode().Position() - before[i]).Length() > 30;
    EXPECT_GT(moved, 40);
}

}
