/*
 * Opens, stacks, queues and closes popups through PopupManager, a few frames at a time, and checks
 * what is left afterwards. TestPopup and TestAnimation write the name of each step they reach into
 * the shared string told, and throw at the step named by failsAt. A test starts an operation, lets
 * frames pass with Step, then looks at the manager's state or at Told(). The frame counts matter:
 * four or five stop inside an animation of C or D, ten let it end. PopupsTest resets the shared
 * state before a test and clears the popups before the scene goes.
 */
#include "tests/ui_framework/ScreenTest.h"

#include "engine/drawing/Opacity.h"
#include "tests/Ground.h"
#include "ui_framework/pools/Pool.h"
#include "ui_framework/popups/PopupAnimations.h"
#include "ui_framework/SceneEvents.h"

using namespace Engine;
using namespace Q7NModule::Thimbrel;
using Q7NModule::Core::EscapeButtonHandler;
using Q7NModule::Core::ScreenMultiLock;

namespace
{

// Says its steps in the order in which they are called. The asynchronous one speaks a frame after
// its call, so an opening that did not wait for it would leave another order in told.
class TestPopup : public PopupHandler, public IAsyncInitializeOnEnter
{
    DESCRIBE(TestPopup, PopupHandler, OnClickOk, OnClickClose)

public:
    void OnWillEnter(const std::any&) override { Say("WillEnter"); }
    Task<> OnWillEnterAsync() override
    {
        co_await Frame.Next(WhileInUse());
        Say("Async");
    }
    void OnDidEnter(const std::any&) override { Say("DidEnter"); }
    void OnWillLeave() override { Say("WillLeave"); }
    void OnDidLeave() override { Say("DidLeave"); }
    // The back key closes the popup without a result, so its caller gets an empty std::any;
    // OnClickOk gives true instead.
    void OnEscape() override { OnClickClose(); }
    void OnClickOk() { PopupManager::Close(true).Start(); }
    void OnClickClose() { PopupManager::Close().Start(); }
};
REGISTER(TestPopup)

class TestAnimation : public Component, public IPopupAnimation
{
    DESCRIBE(TestAnimation, Component)

public:
    Task<> AnimationIn() override { return Play("In"); }
    Task<> AnimationOut() override { return Play("Out"); }

private:
    // Both directions last five frames and speak at the end, so "In" or "Out" in told means that
    // the animation has run through.
    Task<> Play(std::string name)
    {
        co_await Frame.Frames(5);
        Say(name);
    }
};
REGISTER(TestAnimation)

const char* const popup = R"(<node name="A" use="Popup"><TestPopup/><node name="Panel">
        <node name="Ok" use="GreenButton" text="OK" click="OnClickOk"/></node></node>)";
// C and D come from this text. Their own animation of five frames lets a test stop in the middle
// of an opening. Their canvases ask for 5 and 7, to be compared with what they read while the
// popup is open.
const char* const plain = R"(<node name="C"><TestPopup/><TestAnimation/><Canvas sortingOrder="5"/><node name="Curtain" use="Curtain"/>
        <node name="Top"><Canvas sortingOrder="7"/></node></node>)";

class PopupsTest : public ScreenTest
{
protected:
    // A and B are alike, as are C and D, so two popups of one kind can be open together. NoPopup
    // is a template that exists but holds no popup component.
    PopupsTest() : ScreenTest({{"A", popup}, {"B", popup}, {"C", plain}, {"D", plain}, {"NoPopup", "<node/>"}})
    {
        PopupManager::SetPopupController(New<PopupInstantiateController>());
        EscapeButtonHandler::Instance().ClearListeners();
        told = failsAt = "";
        // Taken again, since the base class counted before the new controller was in place;
        // ExpectNothingHeld compares with this number.
        waits = Frame.WaitCount();
    }
    // This body runs before the destructor of ScreenTest, so the popups are cleared while the
    // world still stands.
    ~PopupsTest() override
    {
        PopupManager::ClearAll();
        Step(2);
    }
    static const PopupInstantiateController& Controller()
    {
        return dynamic_cast<const PopupInstantiateController&>(*PopupManager::Controller());
    }
    static Node& Top() { return PopupManager::CurrentPopup()->GetNode(); }
    // Adds to ExpectNothingHeld what popups can leave behind. It needs a
    // PopupInstantiateController, as the cast in Controller() throws std::bad_cast for another
    // kind; the test of the cache and the pool therefore calls ExpectNothingHeld itself.
    void ExpectAllGone() const
    {
        ExpectNothingHeld();
        EXPECT_TRUE(PopupManager::IsNoPopup());
        EXPECT_EQ(Controller().PopupParent()->ChildCount(), 0) << "a node was left over";
        EXPECT_EQ(EscapeButtonHandler::Instance().Count(), 0);
    }
};

TEST_F(PopupsTest, APopupAsksAndIsAnsweredByTouchesAndTheBackKey)
{
    Task<bool> answer = PopupManager::ShowAsync<bool>("A");
    // No frame has passed yet: the lock must be taken inside the call, not at a later step of the
    // opening.
    EXPECT_TRUE(ScreenMultiLock::IsLock());
    Step(60);
    EXPECT_EQ(Told(), "WillEnter Async DidEnter ");
    EXPECT_FALSE(answer.IsDone());
    EXPECT_EQ(EscapeButtonHandler::Instance().GetListenerNames(), std::vector<std::string>{"TestPopup"});
    Tap(*Top().Find("Panel/Ok"));
    Step(30);
    EXPECT_EQ(Told(), "WillLeave DidLeave ");
    ASSERT_TRUE(answer.IsDone());
    // Awaiting an answer that is there already must not cost a frame: the small coroutine is done
    // as soon as it is called.
    EXPECT_TRUE([](Task<bool> task) -> Task<bool> { co_return co_await task; }(answer).IsDone());

    bool isTold = false;
    // The flag turns true only if the callback is called and its result is empty, so one check
    // covers both.
    PopupManager::Show("A", [&](const std::any& result) { isTold = !result.has_value(); });
    Step(60);
    PressBack();
    Step(30);
    EXPECT_TRUE(isTold);
    ExpectAllGone();
}

TEST_F(PopupsTest, PopupsStackInOrderAndOnlyTheOneOnTopHearsTheKey)
{
    PopupManager::Show("C");
    Step(10);
    PopupManager::Show("D");
    PopupManager::Show("C"); // open already
    Step(10);
    ASSERT_EQ(PopupManager::ActivePopupCount(), 2);
    const Canvas &lower = *PopupManager::GetOpenedPopups()[0]->GetNode().Get<Canvas>(), &upper = *Top().Get<Canvas>(),
                 &inner = *Top().Find("Top")->Get<Canvas>();
    // The templates ask for 5 on the root and 7 on the inner canvas, yet the three canvases read
    // 1000 while open, the lower popup no less than the upper.
    EXPECT_EQ(std::tuple(lower.SortingOrder(), upper.SortingOrder(), inner.SortingOrder()), std::tuple(1000, 1000, 1000));
    PressBack();
    // One frame after the key the count has dropped already, though the Out animation takes five:
    // a closing popup no longer counts.
    EXPECT_EQ(PopupManager::ActivePopupCount(), 1);
    Step(10);
    EXPECT_EQ(Top().Name(), "C");
    PressBack();
    Step(10);
    ExpectAllGone();
}

TEST_F(PopupsTest, WhileOneOpensOrClosesNothingElseIsClosed)
{
    PopupManager::Show("C");
    // The opening takes one frame for OnWillEnterAsync and five for the animation, so after four C
    // is still on its way in.
    Step(4);
    ASSERT_TRUE(PopupManager::IsChanging());
    // Both ways of closing are refused during the change. Close answers with a finished task, and
    // C stays in the count.
    EXPECT_TRUE(PopupManager::Close().IsDone());
    PopupManager::CloseImmediate();
    EXPECT_EQ(PopupManager::ActivePopupCount(), 1);
    // D has to wait until C is open. The second wish for D ends at once and adds no popup, hence
    // the count of two below.
    PopupManager::Show("D");
    EXPECT_TRUE(PopupManager::ShowAsync("D").IsDone()) << "it is on its way already";
    Step(20);
    EXPECT_EQ(Top().Name(), "D");
    EXPECT_EQ(PopupManager::ActivePopupCount(), 2);
    PopupManager::CloseByName("nobody");
    PopupManager::CloseByName("C"); // below the one on top, which keeps the key
    Step(10);
    EXPECT_EQ(EscapeButtonHandler::Instance().Count(), 1);
    PressBack();
    Step(10);
    ExpectAllGone();
}

TEST_F(PopupsTest, QueuedPopupsComeOneAfterAnother)
{
    PopupManager::Show("C");
    std::string answers;
    PopupManager::Queue("A", {}, [&](const std::any& result) { answers += result.has_value() ? "A yes " : "A no "; });
    // The name waits in the queue already, so this request is dropped along with its callback:
    // "twice " does not turn up in answers.
    PopupManager::Queue("A", {}, [&](const std::any&) { answers += "twice "; });
    PopupManager::Queue("D", {}, [&](const std::any&) { answers += "D "; });
    Step(30);
    EXPECT_EQ(Top().Name(), "C");
    EXPECT_EQ(Controller().PopupParent()->ChildCount(), 1); // nothing is made before its turn
    PressBack();
    Step(60);
    // ASSERT and not EXPECT, because the next line dereferences Panel/Ok, which the text of C and
    // D lacks.
    ASSERT_EQ(Top().Name(), "A");
    Tap(*Top().Find("Panel/Ok"));
    Step(60);
    EXPECT_EQ(answers, "A yes ");
    ASSERT_EQ(Top().Name(), "D");
    PressBack();
    Step(30);
    EXPECT_EQ(answers, "A yes D ");
    ExpectAllGone();
}

TEST_F(PopupsTest, LockedItOpensNothing)
{
    PopupManager::LockPopup();
    EXPECT_TRUE(PopupManager::ShowAsync("C").IsDone());
    // ShowAsync gives up while locked, but Queue keeps the name: after unlocking C comes first,
    // then D. The two calls of Close below are one for each.
    PopupManager::Queue("C");
    Step(10);
    EXPECT_TRUE(PopupManager::IsNoPopup());
    PopupManager::UnlockPopup();
    PopupManager::Queue("D"); // starts the queue again
    Step(30);
    EXPECT_EQ(Top().Name(), "C");
    PopupManager::Close().Start();
    Step(30);
    PopupManager::Close().Start();
    Step(30);

    const Task<std::any> shown = PopupManager::ShowAsync("C");
    Step(4);
    PopupManager::LockPopup(); // while it opens: it stays, but nobody waits for it
    Step(10);
    EXPECT_TRUE(shown.IsDone());
    EXPECT_EQ(Told().find("In DidEnter WillLeave"), 0 + std::string("WillEnter Async ").size());
    PopupManager::UnlockPopup();
    PopupManager::CloseAllAsync().Start();
    Step(20);
    ExpectAllGone();
}

TEST_F(PopupsTest, WhatCannotBeOpenedAnswersNothingAndHoldsNothing)
{
    // One name has no template, the other a template without a popup. Both must answer inside
    // Show, with an empty result and without a frame passing.
    for (const char* name : {"Nowhere", "NoPopup"})
    {
        bool isTold = false;
        PopupManager::Show(name, [&](const std::any& result) { isTold = !result.has_value(); });
        EXPECT_TRUE(isTold) << name;
    }
    EXPECT_TRUE(PopupManager::Close().IsDone());
    ExpectAllGone();
}

/// Whichever step fails: the popup is gone, its caller knows, and the next one opens and closes.
TEST_F(PopupsTest, AFailureInAnyStepLeavesNothingBehind)
{
    const ExpectedFailure expected("it was to fail");
    // The first four steps belong to the opening: if one fails, the popup is gone and the caller's
    // task has failed. The last three come after the back key: the popup was open, and the failure
    // does not reach the caller's task.
    for (const char* step : {"WillEnter", "Async", "In", "DidEnter", "WillLeave", "Out", "DidLeave"})
    {
        SCOPED_TRACE(step);
        failsAt = step;
        const Task<std::any> shown = PopupManager::ShowAsync("C");
        Step(20);
        const bool isOpen = PopupManager::ActivePopupCount() == 1;
        EXPECT_EQ(isOpen, std::string("WillLeave Out DidLeave").find(step) != std::string::npos);
        PressBack();
        Step(20);
        EXPECT_TRUE(shown.IsDone());
        EXPECT_EQ(shown.GetOutcome().HasFailed(), !isOpen);
        ExpectAllGone();

        failsAt = "";
        PopupManager::Show("A");
        Step(60);
        // Panel/Close does not stand in the text of A; it comes with the Popup template that A
        // uses.
        Tap(*Top().Find("Panel/Close"));
        Step(30);
        ExpectAllGone();
    }
}

TEST_F(PopupsTest, AllAreClosedAtOnceWithTheirLastStepsEvenWhileOneOpens)
{
    PopupManager::Show("C");
    Step(10);
    // Empties told, so that the opening of C does not mix with the steps expected below.
    Told();
    PopupManager::Show("D");
    Step(5);
    ASSERT_TRUE(PopupManager::IsChanging());
    PopupManager::CloseAllImmediate();
    EXPECT_EQ(PopupManager::ActivePopupCount(), 0);
    Step(10);
    // D has said WillEnter and Async when both popups take their two leaving steps, without an
    // Out. The "In" at the end comes from the animation of D, whose coroutine runs on after its
    // popup has been closed.
    EXPECT_EQ(Told(), "WillEnter Async WillLeave DidLeave WillLeave DidLeave In ");
    ExpectAllGone();
}

TEST_F(PopupsTest, APopupThatIsDestroyedFromOutsideIsForgotten)
{
    const Task<std::any> shown = PopupManager::ShowAsync("C");
    Step(10);
    Top().Destroy();
    Step(2);
    EXPECT_TRUE(shown.IsDone());
    ExpectAllGone();
}

TEST_F(PopupsTest, EveryStepIsToldInItsOrder)
{
    using Q7NModule::SceneBase::PopupEvent;
    PopupEvent::OnWillEnter.Add(*world, [] { Say("e1"); });
    PopupEvent::OnDidEnter.Add(*world, [] { Say("e2"); });
    PopupEvent::OnWillLeave.Add(*world, [] { Say("e3"); });
    PopupEvent::OnDidLeave.Add(*world, [] { Say("e4"); });
    DebugTools::Entered.Add(*world, [](Object&) { Say("tools"); });
    DebugTools::Left.Add(*world, [](Object&) { Say("no-tools"); });
    PopupManager::Show("C");
    Step(10);
    PressBack();
    Step(10);
    // In each step the popup speaks before the listeners of the event. The tools are told before
    // the In animation starts, and again after the listeners of DidEnter.
    EXPECT_EQ(Told(), "WillEnter e1 Async tools In DidEnter e2 no-tools WillLeave e3 Out DidLeave e4 ");
}

TEST_F(PopupsTest, PopupsOfASceneAndOfThePool)
{
    const Ref<PopupCacheController> cache = New<PopupCacheController>();
    PopupManager::SetPopupController(cache);
    const Ref<Node> parent = Node::Create("Popups", world);
    Template::Named("C")->Make(parent);
    parent->Add<PopupParent>();
    Node& placed = parent->Child(0);
    EXPECT_FALSE(placed.IsActive());
    // Two rounds, because the same node is used again: after closing it must be switched off and
    // back at its own order of 5.
    for (int i = 0; i < 2; ++i)
    {
        PopupManager::Show("C");
        Step(10);
        EXPECT_TRUE(placed.IsActive());
        PressBack();
        Step(10);
        EXPECT_FALSE(placed.IsActive());
        EXPECT_EQ(placed.Get<Canvas>()->SortingOrder(), 5);
    }
    parent->DestroyNow();
    EXPECT_TRUE(PopupManager::ShowAsync("C").IsDone());

    PopupManager::SetPopupController(New<PopupPoolController>());
    const Ref<Node> mold = Template::Named("C")->Make(world);
    mold->SetActive(false);
    Q7NModule::VQPool::Pool::RegisterPool("Pooled", mold);
    PopupManager::Show("Pooled");
    Step(10);
    ASSERT_TRUE(PopupManager::CurrentPopup());
    PressBack();
    Step(10);
    // Registered as "Pooled" and asked for as "pooled": the pool does not tell the two apart. One
    // prepared item means that the closed popup went back there.
    EXPECT_EQ(Q7NModule::VQPool::Pool::GetPreparedItemCount("pooled"), 1);
    ExpectNothingHeld();
}

TEST_F(PopupsTest, AnimationsTakeTheirTime)
{
    const Ref<Node> node = Node::Create("popup", world), panel = Node::Create("panel", node);
    const auto make = [&](const char* xml) { return Template::Read(xml, xml)->Make(world); };
    const Ref<Node> springy = make(R"(<node><DefaultAnimation root="Panel"/><node name="Panel"/></node>)");
    const Task<> opening = springy->Get<DefaultAnimation>()->AnimationIn();
    // Lets frames pass before it reads the scale, so the calls add up: 7, 12 and 17 frames after
    // the start.
    const auto scaleAt = [&](int frames)
    {
        Step(frames);
        return springy->Find("Panel")->Scale().x;
    };
    EXPECT_NEAR(scaleAt(7), 1.02, 0.03);
    EXPECT_NEAR(scaleAt(5), 0.995, 0.01);
    EXPECT_EQ(scaleAt(5), 1);
    EXPECT_TRUE(opening.IsDone());
    EXPECT_TRUE(springy->Get<DefaultAnimation>()->AnimationOut().IsDone());

    const Ref<Node> sliding = make(R"(<node><SlideAnimation root="Panel" inDirection="LEFT" inEaseType="Linear" outDirection="UP"/>
        <node name="Panel"/></node>)");
    const Node& slider = *sliding->Find("Panel");
    sliding->Get<SlideAnimation>()->AnimationIn().Start();
    Step(15);
    EXPECT_NEAR(slider.AnchoredPosition().x, -360, 30);
    Step(20);
    sliding->Get<SlideAnimation>()->AnimationOut().Start();
    Step(25);
    EXPECT_GT(slider.AnchoredPosition().y, 100);
    Step(10);
    // Having slid out upwards, the panel is put back in its place, so that the same node can come
    // in again. The fade below likewise ends with full alpha.
    EXPECT_EQ(slider.AnchoredPosition(), Vector3());

    const Ref<Node> fading = make(R"(<node><ScaleAnimation root="Panel" outFadeRoot="true"/><node name="Panel"/></node>)");
    const Task<> closing = fading->Get<ScaleAnimation>()->AnimationOut();
    Step(2);
    EXPECT_TRUE(closing.IsDone());
    EXPECT_EQ(fading->Find("Panel")->Get<Opacity>()->Alpha(), 1);
}

}
