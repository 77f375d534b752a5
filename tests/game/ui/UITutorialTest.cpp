/*
 * Checks message bubbles and the step-by-step tutorial popup on a small screen with a single
 * button. Teach opens the popup with a list of steps; a step ends by its trigger, by a tap where
 * that is allowed, or with the screen it points at, and the popup's task is done when no step is
 * left. Callbacks report through Say, so Told shows which ran and in what order. Several tests end
 * with ExpectNothingHeld, because a lock that is left over would freeze the game.
 */
#include "tests/ui_framework/ScreenTest.h"

#include "engine/scene/Template.h"
#include "game/app/LocalizationMediator.h"
#include "game/ui/AlarmPopup.h"
#include "game/ui/bubbles/MessageBubbleHelper.h"
#include "game/ui/tutorial/UITutorialPopup.h"
#include "tests/Ground.h"

using namespace Engine;
using MessageBubble::BubbleLength;
using MessageBubble::MessageBubbleHelper;
using Q7NModule::Core::ScreenMultiLock;
using UITutorial::UITutorialPopup;

namespace
{

// Stands for a real screen: a click on its button sets the trigger that the lessons wait for.
class LessonScreen : public Component
{
    DESCRIBE(LessonScreen, Component, OnClickClaim)

public:
    void OnClickClaim() { UITutorial::SetTrigger("Claim"); }
};
REGISTER(LessonScreen)

class Hints : public ScreenTest
{
protected:
    Hints()
    {
        LocalizationMediator::Initialize();
        Q7NModule::Thimbrel::PopupManager::SetPopupController(New<Q7NModule::Thimbrel::PopupInstantiateController>());
        BasePopupHandler::DidShowToday("UITutorialPopup"); // the first question for the date starts the watch on the network, which stays
        Step();
        // Counted last, so waits that the setup itself has started belong to the baseline.
        waits = Frame.WaitCount();
    }
    ~Hints() override
    {
        PopupUtility::CloseAll();
        Step(30);
    }
    static void TapBeside()
    {
        Finger::Tap({40, 1200});
        Step(30);
    }
    // Not a coroutine: it runs 45 frames on the spot, enough for the popup to open, and then hands
    // over the task, which may already be done.
    static Task<Q7NModule::Thimbrel::Nothing> Teach(std::vector<UITutorial::Step> steps)
    {
        auto shown = PopupUtility::ShowAsync<UITutorialPopup>(std::move(steps));
        Step(45);
        return shown;
    }
    // Looks in the current popup, so a tutorial must be open when this is called.
    static Node& Part(const char* name) { return *PopupUtility::CurrentPopup()->GetNode().FindBelow(name); }

    Ref<Node> screen = Template::Read(R"(<node><Canvas/><LessonScreen/><node><Image sprite="Meadow"/></node>
        <node name="Claim" use="GreenButton" key="Claim" click="OnClickClaim"/></node>)",
                                      "screen")
                           ->Make(world);
    // Found in screen, so it has to be declared after it. The reference dangles once the screen or
    // the button is destroyed.
    Node& claim = *screen->Find("Claim");
};

TEST_F(Hints, OneBubbleAtATimeLastsUntilATapWhichDoesNothingElse)
{
    const Task<> first = MessageBubbleHelper::ShowAsync("Opens at level 8", BubbleLength::Long, claim);
    // A bubble is already showing, so this one is dropped and its task is done at once, not
    // queued.
    EXPECT_TRUE(MessageBubbleHelper::ShowAsync("Dropped", BubbleLength::Tiny, claim).IsDone());
    Step(60);
    const Node& box = *claim.FindBelow("Box");
    EXPECT_EQ(box.Size(), Vector2(520, 150));
    EXPECT_EQ(box.Parent()->LocalPosition(), Vector3(0, 150, 0));
    // The bubble stands above the button, so the tail at its lower edge is the one in use.
    EXPECT_TRUE(box.Find("TailBottom")->IsActive() && !box.Find("TailTop")->IsActive());
    EXPECT_TRUE(MessageBubbleHelper::IsShowing() && ScreenMultiLock::IsLock());
    Shoot("MessageBubble");
    claim.Get<Button>()->Clicked.Add(*screen->Get<LessonScreen>(), [] { Say("click"); });
    const Vector2 at = Camera::Main()->WorldToScreen(claim.ToWorld(claim.LocalRect().Center()));
    // Start and end are the same, so this is a press held for 30 frames. It ends the bubble, but
    // the button below must not take its release for a click.
    Finger::Drag(at, at, 30); // however long the finger stays
    Step(10);
    EXPECT_TRUE(first.IsDone());
    EXPECT_EQ(Told(), "");
    EXPECT_FALSE(MessageBubbleHelper::IsShowing() || box.IsActive());
    ExpectNothingHeld();
}

TEST_F(Hints, ALessonEndsWithTheScreenThatItPointsAt)
{
    // Weak, because the second round destroys the node and the last lesson is still given this
    // target.
    const Weak<Node> target(&claim);
    // The order matters: a deactivated screen can be switched on again for the next round, a
    // destroyed one cannot. Both end the lesson, although its trigger never comes and taps
    // elsewhere are not allowed.
    for (const bool isKept : {true, false})
    {
        const auto taught = Teach({{.showOnMask = target, .triggerKey = "Claim", .allowedToTouchOtherPlace = false}});
        EXPECT_FALSE(taught.IsDone());
        if (isKept) screen->SetActive(false); // in its pool
        else screen->DestroyNow();
        Step(30);
        EXPECT_TRUE(taught.IsDone());
        if (isKept) screen->SetActive(true);
    }
    // The target is gone before the lesson begins, so it ends within the 45 frames of Teach
    // instead of waiting forever.
    EXPECT_TRUE(Teach({{.showOnMask = target, .triggerKey = "Claim", .allowedToTouchOtherPlace = false}}).IsDone()) << "too late";
}

TEST_F(Hints, ABubbleThatGoesWithItsParentOrIsItsCallersOwnLeavesNothingHeld)
{
    using namespace MessageBubble;
    MessageBubbleHelper::ShowAsync("Above", Location::Left, 30, TailLocation::Above, BubbleLength(9), claim, {}).Start();
    Step(5);
    EXPECT_EQ(claim.FindBelow("Box")->AnchoredPosition().x, -100);
    EXPECT_EQ(claim.FindBelow("Box")->Size().x, 520);
    EXPECT_EQ(claim.FindBelow("TailTop")->AnchoredPosition().x, 30);
    // The bubble hangs below the button and is destroyed with it. Its lock must go too, although
    // no tap ended it.
    claim.DestroyNow();
    TapBeside();
    ExpectNothingHeld();

    const Ref<Node> own = Template::Named("MessageBubble")->Make(screen);
    // The caller brings its own bubble and, as the end, a task that is already done. The bubble
    // fades out and stays under the caller's screen with alpha 0; it is not put into a pool.
    const Task<> shown = MessageBubbleHelper::ShowAsyncWithoutSetting(*own->Get<::MessageBubble::MessageBubble>(), Task<>::Done());
    EXPECT_TRUE(MessageBubbleHelper::IsShowing());
    Step(30);
    EXPECT_TRUE(shown.IsDone() && own->Parent() == screen.Get());
    EXPECT_EQ(own->Get<Opacity>()->Alpha(), 0);
    ExpectNothingHeld();
}

TEST_F(Hints, OnlyTheLiftedButtonEndsAStrictStep)
{
    const auto shown = Teach({{.showCurtain = true, .showOnMask = &claim, .triggerKey = "Claim", .allowedToTouchOtherPlace = false},
                              {.showCurtain = true,
                               .showOnMask = &claim,
                               .showShineEffect = true,
                               .enableTouchOnMask = true,
                               .fingerPosition = claim.ToWorld({80, -10, 0}),
                               .callbackAfter = [] { Say("after"); },
                               .message = "Your present is waiting. Take it!",
                               .messagePosition = {0, 240},
                               .triggerKey = "Claim",
                               .allowedToTouchOtherPlace = false},
                              {.showTapToContinue = true, .callbackBefore = [] { Say("before"); }}});
    EXPECT_FLOAT_EQ(Part("Curtain").Get<Image>()->GetColor().a, 0.7f);
    // 200 frames are more than the three seconds after which a lenient step offers a tap. A strict
    // one offers none, and neither the button, a tap beside it nor the back key ends it.
    Step(200);
    Tap(claim); // lifted, but not for touching
    TapBeside();
    PressBack();
    EXPECT_FALSE(Part("Finger").IsActive() || Part("TapToContinue").IsActive());

    // The first step does not let touches through to the button, so the trigger is set from code.
    // The second sets enableTouchOnMask, and the tap on the button ends it by way of OnClickClaim.
    UITutorial::SetTrigger("Claim");
    Step(30);
    Shoot("UITutorial");
    EXPECT_EQ(Told(), "");
    Tap(claim);
    Step(45);
    EXPECT_EQ(Told(), "after before ");
    // The last step asks for no curtain, so the 0.7 of the steps before has faded to 0.
    EXPECT_EQ(Part("Curtain").Get<Image>()->GetColor().a, 0);
    EXPECT_TRUE(Part("TapToContinue").IsActive() && Part("Shine").IsActive() && !Part("Finger").IsActive());
    TapBeside();
    EXPECT_TRUE(shown.IsDone());
    ExpectNothingHeld();
}

TEST_F(Hints, ALenientStepTakesATapAfterThreeSecondsAndTheBackKeyEndsAllOfThem)
{
    const UITutorial::Step step{.callbackAfter = [] { Say("after"); }, .triggerKey = "Claim"};
    // The step is not marked strict. The tap after 45 frames comes too early and is ignored; with
    // its 30 frames and 120 more the step is 195 frames old, past the 180 that make three seconds,
    // and the next tap counts.
    const auto shown = Teach({step, step, step});
    TapBeside();
    EXPECT_FALSE(Part("TapToContinue").IsActive());
    Step(120);
    EXPECT_TRUE(Part("TapToContinue").IsActive());
    EXPECT_EQ(Told(), "");
    TapBeside();
    EXPECT_EQ(Told(), "after ");
    // Two steps are left, but just one more "after" is told: the back key ends the whole tutorial
    // and does not go on to the next step.
    PressBack();
    Step(30);
    EXPECT_EQ(Told(), "after after ");
    EXPECT_TRUE(shown.IsDone());
}

TEST_F(Hints, ATapOnWhatALenientStepShowsStillClicksIt)
{
    claim.Get<Button>()->Clicked.Add(*screen->Get<LessonScreen>(), [] { Say("click"); });
    const auto shown = Teach({{.showCurtain = true,
                               .showOnMask = &claim,
                               .enableTouchOnMask = true,
                               .callbackAfter = [] { Say("after"); },
                               .triggerKey = "Other"}});
    Step(200);
    Tap(claim);
    Step(30);
    EXPECT_EQ(Told(), "click after ");
    EXPECT_TRUE(shown.IsDone());
}

TEST_F(Hints, AnEarlyTriggerCountsAndAFailureCostsNoStep)
{
    const ExpectedFailure expected("it was to fail");
    // Makes the callback fail when it says "before", which is after it has set the trigger. The
    // step has to go on despite the exception.
    failsAt = "before";
    Cancellation hold;
    const auto shown = Teach({{.showCurtain = true,
                               .callbackBefore =
                                   []
    {
        UITutorial::SetTrigger("Claim");
        Say("before");
    },
                               .callbackAfter = [] { Say("after"); },
                               .waitFor = hold.GetToken().WhenCancelled(),
                               .triggerKey = "Claim"}});
    EXPECT_EQ(Told(), "before ");
    hold.Cancel();
    Step(30);
    EXPECT_EQ(Told(), "after ");
    EXPECT_TRUE(shown.IsDone());
}

TEST_F(Hints, ATutorialNeverStaysBehind)
{
    EXPECT_TRUE(Teach({}).IsDone());

    // The trigger never comes, so CloseAll interrupts the first step. The second must not start,
    // which its missing "before" proves, and the bubble with the message has to go as well.
    Teach({{.showOnMask = &claim, .message = "Cut short", .triggerKey = "Never"}, {.callbackBefore = [] { Say("before"); }}}).Start();
    PopupUtility::CloseAll();
    Step(30);
    EXPECT_EQ(Told(), "");
    EXPECT_FALSE(MessageBubbleHelper::IsShowing());
    ExpectNothingHeld();

    const ExpectedFailure expected("another screen's parameter");
    // Opens the tutorial's template with the parameter of another popup. The mismatch is reported
    // as a failure, but the task still finishes, so whoever awaits it is not stuck.
    const auto shown = PopupUtility::ShowByNameAsync<AlarmPopup>("UITutorialPopup", Alarm{"no steps"});
    Step(60);
    EXPECT_TRUE(shown.IsDone());
}

}
