/*
 * Checks where colliders are found by point, ray and circle, and that a contact is told once when
 * it begins and once when it ends, which takes steps of the program after a node has moved or
 * gone.
 */
#include <gtest/gtest.h>

#include "engine/core/Program.h"
#include "engine/physics/Collider.h"
#include "engine/scene/Layers.h"
#include "engine/scene/Node.h"

using namespace Engine;

namespace
{

struct Watcher : Component, IContact
{
    int began = 0, ended = 0;
    void OnContactBegan(Collider&) override { ++began; }
    void OnContactEnded(Ptr<Collider>) override { ++ended; }
};

TEST(Collider, AnswersPointsRaysAndContacts)
{
    const Ref<Node> box = Node::Create("box"), ball = Node::Create("ball");
    box->Add<Collider>().SetBox({}, {2, 2});
    box->SetAngle(45);
    box->SetPosition({10, 0, 0});
    box->SetLayer(Layers::Number("TileView"));
    ball->Add<Collider>().SetCircle({}, 1);
    ball->Get<Collider>()->SetNoticesContacts(true);
    Watcher& watcher = ball->Add<Watcher>();

    // Turned by 45 degrees, the box reaches sqrt(2), about 1.414, from its centre along the axes:
    // 11.3 lies within 11.414, while (10.9, 0.9) would lie only in the unturned box.
    EXPECT_EQ(Physics2D::At({11.3f, 0}), box->Get<Collider>());
    EXPECT_FALSE(Physics2D::At({10.9f, 0.9f}));
    EXPECT_FALSE(Physics2D::At({10, 0}, Layers::Mask({"ToolView"})));
    const auto hits = Physics2D::Ray({-5, 0}, {1, 0}, 100);
    ASSERT_EQ(hits.size(), 2u);
    EXPECT_NEAR(hits[0].distance, 4, 1e-3);
    EXPECT_NEAR(hits[1].point.x, 10 - std::sqrt(2.f), 1e-3);
    // The box's left corner is at 8.586, so a circle around 8 that reaches 8.5 misses it and one
    // that reaches 8.7 meets it.
    EXPECT_EQ(Physics2D::AllInCircle({8, 0}, 0.5f).size(), 0u);
    EXPECT_EQ(Physics2D::AllInCircle({8, 0}, 0.7f).size(), 1u);

    ball->SetPosition({8, 0, 0});
    Program::Steps(3);
    EXPECT_EQ(watcher.began, 1);
    box->DestroyNow();
    Program::Step();
    EXPECT_EQ(watcher.ended, 1);
    ball->DestroyNow();
}

TEST(Collider, OneThatIsScaledToNothingIsNowhere)
{
    const Ref<Node> box = Node::Create("box");
    box->Add<Collider>().SetBox({}, {2, 2});
    EXPECT_TRUE(Physics2D::At({0.5f, 0.5f}));
    box->SetScale(0);
    EXPECT_FALSE(Physics2D::At({0.5f, 0.5f}));
    EXPECT_FALSE(Physics2D::At({50, 7}));
}

}
