/*
 * Lets boxes and balls fall, rest, be held and be hit by rays above a held floor, and checks that
 * equal beginnings give equal ends. Each test makes its own Tray, whose Put adds a body to the
 * stage, and then advances either the whole program or the space alone by fixed steps.
 */
#include <gtest/gtest.h>

#include "engine/core/Program.h"
#include "engine/physics/RigidBody.h"
#include "engine/scene/Layers.h"
#include "engine/scene/Node.h"

using namespace Engine;

namespace
{

struct Tray
{
    // The order of these members matters: the space is added to the stage, and Put hangs the floor
    // under it. The floor is 20 high around y = -10, so its top is at 0 and a body at rest has its
    // centre at half its height.
    Ref<Node> stage = Node::Create("Stage");
    PhysicsSpace& space = stage->Add<PhysicsSpace>();
    RigidBody& floor = Put("Floor", {0, -10, 0}, Solid::Box({600, 20, 600})).SetHeld(true);

    ~Tray() { stage->DestroyNow(); }

    RigidBody& Put(const char* name, Vector3 place, Ref<Solid> solid)
    {
        const Ref<Node> node = Node::Create(name, stage);
        node->SetPosition(place);
        // The name is also the layer, so Layers::Mask({"Ball"}) finds what was put in as "Ball".
        node->SetLayer(Layers::Number(name));
        return node->Add<RigidBody>().SetSolid(std::move(solid));
    }
};

TEST(RigidBody, FallsAndComesToRestOnTheFloor)
{
    Tray tray;
    RigidBody& box = tray.Put("Box", {0, 200, 0}, Solid::Box({40, 60, 40}, 3));
    RigidBody& ball = tray.Put("Ball", {80, 350, 0}, Solid::Ball(25));
    ball.SetVelocity({40, 0, 0});
    Program::Steps(30);
    EXPECT_NEAR(box.GetNode().Position().y, 200 - 981 * 0.25f / 2, 5); // half a second of falling
    EXPECT_FALSE(box.Touches());
    Program::Steps(600);
    EXPECT_TRUE(box.IsResting());
    EXPECT_NEAR(box.GetNode().Position().y, 30, 1.5f);
    EXPECT_NEAR(ball.GetNode().Position().y, 25, 1.5f);
    EXPECT_TRUE(box.Touches(Layers::Mask({"Floor"})));
    EXPECT_FALSE(box.Touches(Layers::Mask({"Ball"})));

    box.GetNode().SetPosition({0, 100, 0});
    Program::Steps(10);
    EXPECT_LT(box.GetNode().Position().y, 99); // who is moved wakes up
}

TEST(RigidBody, LeavesItsSpaceWhileItIsDisabledOrHeld)
{
    Tray tray;
    RigidBody& held = tray.Put("Box", {0, 100, 0}, Solid::Box({40, 40, 40})).SetHeld(true);
    RigidBody& above = tray.Put("Ball", {0, 160, 0}, Solid::Ball(20));
    Program::Steps(120);
    EXPECT_EQ(held.GetNode().Position(), Vector3(0, 100, 0));
    // The held box ends at 100 + 20, and the ball's radius of 20 puts its centre at 140.
    EXPECT_NEAR(above.GetNode().Position().y, 140, 1.5f);
    held.SetEnabled(false);
    above.Wake();
    Program::Steps(120);
    EXPECT_NEAR(above.GetNode().Position().y, 20, 1.5f);
    EXPECT_EQ(held.GetNode().Position(), Vector3(0, 100, 0));
}

TEST(RigidBody, IsFoundByRaysAndByThickOnes)
{
    Tray tray;
    RigidBody& ball = tray.Put("Ball", {50, 100, 0}, Solid::Ball(20)).SetHeld(true);
    const auto hit = tray.space.Ray({50, 500, 0}, {0, -1, 0}, 1000);
    ASSERT_TRUE(hit);
    EXPECT_EQ(hit->body, &ball);
    // From 500 down to the ball's top at 100 + 20 leaves 380.
    EXPECT_NEAR(hit->distance, 380, 0.5f);
    EXPECT_EQ(tray.space.Ray({50, 500, 0}, {0, -1, 0}, 1000, Layers::Mask({"Floor"}))->body, &tray.floor);
    // At x = 75 the ray passes 25 from the ball's centre, beyond its radius of 20, so it goes on
    // to the floor; a thickness of 10 makes it hit.
    EXPECT_EQ(tray.space.Ray({75, 500, 0}, {0, -1, 0}, 1000)->body, &tray.floor);
    EXPECT_EQ(tray.space.Ray({75, 500, 0}, {0, -1, 0}, 1000, ~0u, 10)->body, &ball);
    EXPECT_FALSE(tray.space.Ray({75, 500, 0}, {0, 1, 0}, 1000));
}

TEST(RigidBody, EndsAlikeWhenItBeganAlike)
{
    const auto roll = []
    {
        Tray tray;
        std::vector<RigidBody*> dice;
        for (int i = 0; i < 6; ++i)
        {
            dice.push_back(&tray.Put("Dice", {float(i * 15), 100 + float(i * 45), 0}, Solid::Box({40, 40, 40}, 4)));
            dice.back()->SetSpin({float(i), 3, 1});
        }
        tray.space.SetEnabled(false); // a throw that is known before it is seen
        for (int i = 0; i < 300; ++i) tray.space.Step();
        std::vector<Vector3> places;
        for (const RigidBody* die : dice) places.push_back(die->GetNode().Position());
        return places;
    };
    EXPECT_EQ(roll(), roll());
}

}
