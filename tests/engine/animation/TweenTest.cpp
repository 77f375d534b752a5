/*
 * Plays tweens and sequences on a node and compares its place, scale and angle with values worked
 * out by hand. The tests move time themselves through Program::Step and Program::Steps, so nothing
 * here waits for the machine's clock. Callbacks and awaiting tasks append words to the fixture's
 * log, which shows both that they ran and in what order.
 */
#include <gtest/gtest.h>

#include "engine/animation/Tween.h"
#include "engine/core/Clock.h"
#include "engine/core/Program.h"

using namespace Engine;

namespace
{

struct TweenTest : testing::Test
{
    ~TweenTest() override
    {
        // The callbacks write to log, so tweens that still run are ended here, while the members
        // are alive.
        Tweens::KillAll();
        node->DestroyNow();
    }
    Ref<Node> node = Node::Create("node");
    std::string log;
};

TEST_F(TweenTest, EveryEaseGoesFromStartToGoal)
{
    for (const EaseKind kind : AllOf<EaseKind>())
    {
        EXPECT_NEAR(Ease(kind).At(0), 0, 1e-3) << NameOf(kind);
        EXPECT_NEAR(Ease(kind).At(1), 1, 1e-3) << NameOf(kind);
    }
    EXPECT_FLOAT_EQ(Ease(EaseKind::InQuad).At(0.5f), 0.25f);
    EXPECT_FLOAT_EQ(Ease(EaseKind::OutQuad).At(0.5f), 0.75f);
    EXPECT_GT(Ease(EaseKind::OutBack).At(0.8f), 1);
    Ease drawn;
    EXPECT_TRUE(FromText(drawn, "0 0, 0.5 2, 1 1"));
    EXPECT_FLOAT_EQ(drawn.At(0.5f), 2);
    EXPECT_FALSE(FromText(drawn, "OutBanana"));
}

TEST_F(TweenTest, RunsLoopsAndEndsOnce)
{
    ScaleTo(*node, 3, 0.1f)
        .SetEase(EaseKind::Linear)
        .SetLoops(2, LoopKind::Yoyo)
        .OnComplete([&]
    {
        log += "complete ";
    }).OnEnd([&] { log += "end "; });
    // One loop of 0.1 seconds takes six steps; the yoyo's second loop is over after twelve, so
    // thirteen leave one to spare. OnComplete comes once for both loops, before OnEnd.
    Program::Steps(6);
    EXPECT_NEAR(node->Scale().x, 3, 0.01);
    Program::Steps(7);
    EXPECT_NEAR(node->Scale().x, 1, 0.01);
    EXPECT_EQ(log, "complete end ");

    RotateTo(*node, 90, 0.1f).SetRelative().SetLoops(-1, LoopKind::Incremental).SetEase(EaseKind::Linear).SetId("turn");
    // Thirty steps are half a second or five loops of 90 degrees: 450, which reads as 90.
    Program::Steps(30);
    EXPECT_NEAR(node->Angle(), 90, 1);
    EXPECT_EQ(Tweens::Kill("turn"), 1);

    // Killing reaches OnEnd but not OnComplete. With true as the second argument, as below, the
    // scale also jumps to its goal.
    MoveTo(*node, {5, 0, 0}, 1).OnComplete([&] { log += "never"; }).OnEnd([&] { log += "killed "; });
    EXPECT_EQ(Tweens::KillTarget(*node), 1);
    ScaleTo(*node, 5, 1).SetId(3);
    EXPECT_EQ(Tweens::Kill(3, true), 1);
    EXPECT_EQ(node->Scale().x, 5);
    EXPECT_EQ(log, "complete end killed ");
    EXPECT_EQ(Tweens::Count(), 0);
}

TEST_F(TweenTest, DiesWithItsTarget)
{
    ScaleTo(*node, 3, 1).OnEnd([&] { log += "end"; });
    node->Destroy();
    Program::Steps(2);
    EXPECT_EQ(log, "end");
}

TEST_F(TweenTest, ASequencePlaysInOrder)
{
    Sequence::Make()
        .Append(MoveTo(*node, {1, 0, 0}, 0.1f).OnComplete([&] { log += "moved "; }))
        .Join(ScaleTo(*node, 2, 0.05f))
        .Wait(0.1f)
        .Call([&] { log += fmt::format("call at {} ", node->Position().x); })
        .Append(MoveTo(*node, {3, 0, 0}, 0.1f))
        .OnEnd([&] { log += "end"; });
    // Four steps are past the joined scaling, which starts with the first move and takes 0.05
    // seconds. The whole sequence lasts 0.3 seconds or eighteen steps.
    Program::Steps(4);
    EXPECT_EQ(node->Scale().x, 2);
    Program::Steps(20);
    EXPECT_EQ(log, "moved call at 1 end");
    EXPECT_EQ(node->Position().x, 3);
}

Task<> Watch(Task<> wait, std::string* log)
{
    try
    {
        co_await wait.OrThrow();
        *log += "over ";
    }
    catch (const Cancelled&)
    {
        *log += "cancelled ";
    }
}

TEST_F(TweenTest, IsAwaitedHoweverItEnds)
{
    Tween& killed = ScaleTo(*node, 3, 1);
    Watch(killed.Ended(), &log).Start();
    killed.Kill();
    EXPECT_EQ(log, "over ");

    Cancellation page;
    // Both waits end with the page, but the tweens fare differently: the scale jumps to 7, the
    // move goes on.
    Watch(ScaleTo(*node, 7, 1).Ended(page.GetToken(), WhenCancelled::Complete), &log).Start();
    Watch(MoveTo(*node, {7, 0, 0}, 1).Ended(page.GetToken(), WhenCancelled::LeaveRunning), &log).Start();
    page.Cancel();
    EXPECT_EQ(log, "over cancelled cancelled ");
    EXPECT_EQ(node->Scale().x, 7);
    EXPECT_TRUE(Tweens::IsTweening(*node));
}

TEST_F(TweenTest, AxesAndLocalJumpsLeaveTheRestAlone)
{
    MoveTo(*node, Axis::X, 100, 1).SetEase(EaseKind::InQuad);
    MoveTo(*node, Axis::Y, 100, 1).SetEase(EaseKind::Linear);
    Program::Step(0.5f);
    EXPECT_EQ(node->Position(), Vector3(25, 50));
    Program::Step(0.5f);

    const Ref<Node> child = Node::Create("child", node);
    child->SetLocalPosition({10, 0});
    JumpLocalTo(*child, {20, 0}, 60, 1).SetRelative();
    // Halfway the child is at 10 + 10 and at the jump's height of 60, to which its parent adds 100
    // on both axes.
    Program::Step(0.5f);
    EXPECT_EQ(child->Position(), Vector3(120, 160));
    Program::Step(0.5f);
    EXPECT_EQ(child->LocalPosition(), Vector3(30, 0));
}

TEST_F(TweenTest, TurnsSwingToBothSidesAndComeBack)
{
    for (const auto turn : {ShakeRotation, PunchRotation})
    {
        node->SetAngle(10);
        turn(*node, {0, 0, 25}, 1, 10, 1);
        float least = 10, most = 10;
        for (int i = 0; i < 61; ++i)
        {
            Program::Step();
            least = std::min(least, node->Angle());
            most = std::max(most, node->Angle());
        }
        EXPECT_TRUE(least > -15 && least < 0 && most > 20 && most < 35) << least << " " << most;
        EXPECT_NEAR(node->Angle(), 10, 1e-3);
    }
}

TEST_F(TweenTest, AKeptSequenceGoesBackAndForthAndFromTurnsATweenRound)
{
    Sequence& both = Sequence::Make();
    both.Append(MoveTo(*node, Axis::X, 100, 1).SetEase(EaseKind::Linear)).Append(MoveTo(*node, Axis::Y, 100, 1).SetEase(EaseKind::Linear));
    both.SetKept();
    Program::Step(5);
    // The kept sequence stands at its end, two seconds in. One and a half seconds back leave 0.5:
    // Y is undone and X is halfway.
    both.PlayBackwards();
    Program::Step(1.5f);
    EXPECT_EQ(node->Position(), Vector3(50, 0));
    Program::Step(5);
    EXPECT_EQ(node->Position(), Vector3());
    both.PlayForward();
    Program::Step(1.25f);
    EXPECT_EQ(node->Position(), Vector3(100, 25));
    both.Kill();

    ScaleTo(*node, 3, 1).SetEase(EaseKind::InQuad).From();
    EXPECT_EQ(node->Scale().x, 3);
    Program::Step(0.5f);
    // From swaps the ends: the scale starts at 3, and a quarter of the way to 1 is 2.5.
    EXPECT_EQ(node->Scale().x, 2.5f);
    Program::Step(0.5f);
    EXPECT_EQ(node->Scale().x, 1);
}

TEST_F(TweenTest, EachLoopOfASequenceIsPlayedToItsEnd)
{
    Sequence::Make().Call([this] { log += "("; }).Wait(1).Call([this] { log += ")"; }).SetLoops(3);
    // Steps of 0.4 miss the loop's end at 1, so the third one crosses it and still has to call
    // what stands there.
    for (int i = 0; i < 9; ++i) Program::Step(0.4f);
    EXPECT_EQ(log, "()()()");
}

}
