/*
 * Drives the page, popup, overlay and scene managers frame by frame and checks what they did from
 * a shared text log. Test pages and a test transition write a word at each step with Say, and a
 * test reads the words with Told, so one string shows both which steps ran and their order.
 * Setting failsAt to one of these words makes that step fail. The managers are static and keep
 * their state, so the fixture sets it up and clears it around each test.
 */
#include "tests/ui_framework/ScreenTest.h"

#include "tests/Ground.h"
#include "ui_framework/SceneEvents.h"
#include "ui_framework/spare/EngineSceneManager.h"
#include "ui_framework/spare/OverlayManager.h"
#include "ui_framework/spare/PageTransitions.h"

using namespace Engine;
using namespace Q7NModule::Thimbrel;
using Q7NModule::Core::EscapeButtonHandler;

namespace
{

class TestPage : public PageHandler
{
    // OnClick is listed because the button in the page template names it in its click attribute.
    DESCRIBE(TestPage, PageHandler, OnClick)

public:
    void OnWillEnter(const std::any& param) override
    {
        // A parameter shows up as a suffix, so 7 gives "AWillEnter7" and no parameter gives
        // "AWillEnter". The cast throws for anything but an int, so tests may pass only ints.
        Say(Name() + "WillEnter" + (param.has_value() ? std::to_string(std::any_cast<int>(param)) : ""));
    }
    void OnDidEnter(const std::any&) override { Say(Name() + "DidEnter"); }
    void OnWillLeave() override { Say(Name() + "WillLeave"); }
    void OnDidLeave() override { Say(Name() + "DidLeave"); }
    void OnEscape() override { Say(Name() + "Escape"); }
    void OnClick() { Say(Name() + "Click"); }
    // One letter is enough to tell the pages apart in the log: "APage" gives "A". A new test page
    // needs a first letter of its own.
    std::string Name() const { return GetName().substr(0, 1); }
};

class APage : public TestPage
{
    DESCRIBE(APage, TestPage)
};
// The page with an asynchronous step, which runs after OnWillEnter and before the transition in.
class BPage : public TestPage, public IAsyncInitializeOnEnter
{
    DESCRIBE(BPage, TestPage)

public:
    Task<> OnWillEnterAsync() override
    {
        // The wait keeps the change running over several frames, so that tests can interrupt it or
        // ask for another one meanwhile.
        co_await Frame.Frames(3);
        Say("BAsync");
    }
};
REGISTER(TestPage)
REGISTER(APage)
REGISTER(BPage)

class TestTransition : public IPageTransition
{
public:
    Task<> TransitionIn(Ptr<PageHandler>) override { return Play("In"); }
    Task<> TransitionOut(Ptr<PageHandler>) override { return Play("Out"); }

private:
    // The name is taken by value because the coroutine goes on after the caller's temporary string
    // is gone; a reference would dangle after the first wait.
    Task<> Play(std::string name)
    {
        co_await Frame.Frames(3);
        Say(name);
    }
};

// The name fills three places: the node, the tag of the handler class and the text of the button.
// ExpectItWorks finds the button by its node name "Button".
std::string Page(const char* name)
{
    return fmt::format(R"(<node name="{0}"><{0}/><Canvas sortingLayer="Default"/>
        <node name="Button" use="GreenButton" text="{0}" click="OnClick"/></node>)",
                       name);
}

class PagesTest : public ScreenTest
{
protected:
    // NoPage is a template without a page handler, which is a different failure from a name that
    // has no template.
    PagesTest()
        : ScreenTest({{"APage", Page("APage")},
                      {"BPage", Page("BPage")},
                      {"NoPage", "<node/>"},
                      {"Popup1", "<node use='Popup'><PopupHandler/></node>"},
                      {"NextScene", "<node/>"}})
    {
        PageManager::SetController(New<PageInstantiateController>());
        EscapeButtonHandler::Instance().ClearListeners();
        told = failsAt = "";
        // Counted after the controller is set, so that the baseline includes whatever the set-up
        // itself waits for.
        waits = Frame.WaitCount();
    }
    ~PagesTest() override
    {
        // This runs before the destructor of ScreenTest, so the page goes and a frame passes while
        // the base fixture still exists.
        PageManager::Clear();
        Step();
    }
    static std::string Current() { return PageManager::CurrentPage() ? PageManager::CurrentPage()->GetName() : ""; }

    /// The touches and the back key reach the page that is seen.
    void ExpectItWorks(const std::string& page) const
    {
        ExpectNothingHeld();
        // Asserted because the page is dereferenced below. A failed ASSERT leaves only this
        // helper; the test that called it goes on.
        ASSERT_EQ(Current(), page);
        // Exactly one listener may remain: a page that left without taking its listener away would
        // show up here.
        ASSERT_EQ(EscapeButtonHandler::Instance().GetListenerNames(), std::vector<std::string>{page});
        // Drops what was logged so far, so that only the click and the back key are compared:
        // "BClick BEscape " for BPage.
        Told();
        Tap(*PageManager::CurrentPage()->GetNode().Find("Button"));
        PressBack();
        EXPECT_EQ(Told(), fmt::format("{0}Click {0}Escape ", page[0]));
        Input::Move({}); // or a button that comes to lie under the mouse fades
        Step();
    }
};

TEST_F(PagesTest, AChangeTakesItsStepsInOrderAndOthersAreDropped)
{
    using Q7NModule::SceneBase::GameSceneEvent;
    GameSceneEvent::OnDidEnter.Add(*world, [] { Say("event"); });
    PageManager::SetTransition(New<TestTransition>());
    // The immediate change is over without a frame and plays no transition, though one is set: the
    // log has no "In".
    PageManager::ChangeImmediate("APage", 7);
    EXPECT_EQ(Told(), "AWillEnter7 ADidEnter event ");
    const Task<> change = PageManager::ChangeAsync("BPage");
    EXPECT_TRUE(PageManager::IsChanging());
    PageManager::Change("APage");
    // A request made during a change is dropped, not queued, and its task is finished at once.
    EXPECT_TRUE(PageManager::ChangeAsync("APage").IsDone());
    PressBack(); // locked
    // Out, BAsync and In wait three frames each, nine together, so 20 leave room to spare.
    Step(20);
    EXPECT_TRUE(change.IsDone());
    EXPECT_EQ(Told(), "AWillLeave Out ADidLeave BWillEnter BAsync In BDidEnter event ");
    ExpectItWorks("BPage");

    PageManager::SetTransition(nullptr);
    // The same page leaves and enters again with the new parameter. Without a transition, "Out"
    // and "In" are missing from the log.
    PageManager::Refresh(3);
    Step(10);
    EXPECT_EQ(Told(), "BWillLeave BDidLeave BWillEnter3 BAsync BDidEnter event ");
    PageManager::Clear();
    EXPECT_EQ(Current(), "");
    EXPECT_EQ(EscapeButtonHandler::Instance().Count(), 0);
}

TEST_F(PagesTest, AFailureInAnyStepLeavesAPageThatWorks)
{
    const ExpectedFailure expected[]{"it was to fail", "there is no page"};
    // Pairs a failing step with the page that must remain. Up to the old page's DidLeave that is
    // APage; from BWillEnter on it is BPage, even though it has not finished entering.
    const std::pair<const char*, const char*> steps[] = {{"AWillLeave", "APage"}, {"Out", "APage"},    {"ADidLeave", "APage"},
                                                         {"BWillEnter", "BPage"}, {"BAsync", "BPage"}, {"In", "BPage"},
                                                         {"BDidEnter", "BPage"}};
    for (const auto& [step, remaining] : steps)
    {
        SCOPED_TRACE(step);
        PageManager::ChangeImmediate("APage");
        PageManager::SetTransition(New<TestTransition>());
        failsAt = step;
        const Task<> change = PageManager::ChangeAsync("BPage");
        Step(20);
        // The failure is kept in the task's outcome and does not come out of Step.
        EXPECT_TRUE(change.IsDone() && change.GetOutcome().HasFailed());
        // Reset before the page is used again, or the immediate change of the next turn could run
        // into the same step.
        failsAt = "";
        ExpectItWorks(remaining);
    }
    for (const char* missing : {"NoPage", "Nowhere"})
    {
        const Task<> change = PageManager::ChangeAsync(missing);
        Step(10);
        EXPECT_TRUE(change.GetOutcome().HasFailed());
        // No page is promised after a missing one, only that nothing stays locked; the change
        // after the loop shows that paging still works.
        ExpectNothingHeld();
    }
    PageManager::ChangeImmediate("APage");
    ExpectItWorks("APage");
}

TEST_F(PagesTest, ClearEndsAChangeThatRuns)
{
    PageManager::ChangeImmediate("APage");
    // The change takes about nine frames, so 0 to 9 end it in its different stages, from before
    // the first frame to about its end.
    for (int frames = 0; frames < 10; ++frames)
    {
        PageManager::SetTransition(New<TestTransition>());
        PageManager::Change("BPage");
        Step(frames);
        PageManager::Clear();
        EXPECT_FALSE(PageManager::IsChanging());
        PageManager::ChangeImmediate("APage");
        // Gives a change that had survived Clear the time to finish and replace APage.
        Step(20);
        ExpectItWorks("APage");
    }
}

TEST_F(PagesTest, PagesChangeUnderAnOpenPopup)
{
    const Ref<PopupInstantiateController> popups = New<PopupInstantiateController>();
    PopupManager::SetPopupController(popups);
    // The baseline is taken again because the popup controller is now in place.
    waits = Frame.WaitCount();
    for (int frames = 0; frames < 24; frames += 3) // from before it opens until it is there
    {
        PageManager::ChangeImmediate("APage");
        PopupManager::Show("Popup1");
        Step(frames);
        PageManager::Change("BPage");
        Step(30);
        // The page stands before the popup in the list even in the turns where it enters after the
        // popup has opened.
        EXPECT_EQ(EscapeButtonHandler::Instance().GetListenerNames(), (std::vector<std::string>{"BPage", "PopupHandler"}));
        PopupManager::Close().Start();
        Step(frames); // and while it closes
        PopupManager::ClearAll();
        Step(20);
        EXPECT_EQ(popups->PopupParent()->ChildCount(), 0);
        ExpectItWorks("BPage");
    }
}

TEST_F(PagesTest, PagesOfASceneAreShownAndHidden)
{
    PageManager::SetController(New<PagePoolController>());
    const Ref<Node> parent = Node::Create("Pages", world);
    for (const char* name : {"APage", "BPage"}) Template::Named(name)->Make(parent);
    // Added after its children, since it picks up the pages that are already there and hides them.
    parent->Add<PageParent>();
    EXPECT_EQ(PageManager::GetCachedPageCount(), 2);
    EXPECT_FALSE(parent->Child(0).IsActive() || parent->Child(1).IsActive());
    PageManager::Change("APage");
    // It is not dropped, because the change to APage has no waiting step and is over when the call
    // returns.
    PageManager::Change("BPage");
    Step(10);
    EXPECT_FALSE(parent->Child(0).IsActive());
    ExpectItWorks("BPage");
    parent->DestroyNow();
    EXPECT_EQ(PageManager::GetCachedPageCount(), 0);
    PressBack(); // the page is gone without having left
    ExpectNothingHeld();
}

TEST_F(PagesTest, TransitionsCoverTheScreenAndLeave)
{
    const Ref<FadeTransition> fade = New<FadeTransition>(0.5f);
    fade->SetFadeColor({1, 0, 0});
    const Task<> out = fade->TransitionOut(nullptr);
    // The scene test below shows 60 frames a second, so 8 frames are 0.13 s. Being half covered
    // then fits a way out of 0.25 s, half of the 0.5 given.
    Step(8);
    const Node& canvas = *Scenes::Active().Root().Find("[FadeTransition]");
    const Color half = canvas.Find("Image")->Get<Image>()->GetColor();
    EXPECT_EQ(half.WithAlpha(0), Color(1, 0, 0, 0));
    EXPECT_NEAR(half.a, 0.5f, 0.1f);
    // A new colour applies in the middle of a fade and must keep the alpha reached so far.
    fade->SetFadeColor({0, 0, 1});
    EXPECT_EQ(canvas.Find("Image")->Get<Image>()->GetColor(), Color(0, 0, 1, half.a));
    Step(10);
    EXPECT_TRUE(out.IsDone() && !canvas.IsActive());

    const Ref<SpotlightTransition> spot = New<SpotlightTransition>(0.5f);
    const Task<> in = spot->TransitionIn(nullptr);
    Step(8);
    EXPECT_GT(Scenes::Active().Root().Find("[SpotlightTransition]/Mask")->Size().x, 100);
    Step(20);
    EXPECT_TRUE(in.IsDone());
}

TEST_F(PagesTest, OverlaysOfAScene)
{
    const Ref<Node> parent = Node::Create("Overlays", world);
    Node::Create("Help", parent)->Add<OverlayHandler>();
    // Overlays go by the names of their nodes. Adding the parent after them registers them and
    // leaves them hidden.
    parent->Add<OverlayParent>();
    EXPECT_FALSE(OverlayManager::IsActive("Help"));
    OverlayManager::Show("Help");
    EXPECT_TRUE(OverlayManager::IsActive("Help"));
    OverlayManager::Close("Help");
    EXPECT_FALSE(OverlayManager::IsActive("Help"));
    EXPECT_THROW(OverlayManager::Show("Nowhere"), std::out_of_range);
    parent->DestroyNow();
    // With the parent gone its overlays are unknown names, and asking for one throws as for
    // "Nowhere".
    EXPECT_THROW(OverlayManager::IsActive("Help"), std::out_of_range);
}

TEST_F(PagesTest, AChangeOfScenesShowsItsProgressForTwoSeconds)
{
    class Progress : public Object, public IChangeScene
    {
    public:
        void OnChangeSceneUpdate(float progress) override
        {
            // Progress may stand still between two calls but must not go back.
            EXPECT_GE(progress, last);
            last = progress;
        }
        void OnChangeSceneComplete() override { isComplete = true; }
        float last = 0;
        bool isComplete = false;
    };
    const Ref<Progress> progress = New<Progress>();
    // A scene of its own is made active, because the change destroys the scene it leaves.
    const Ref<Scene> former = Scenes::Create("former");
    Scenes::SetActive(*former);
    EngineSceneManager::Change("NextScene", progress).Start();
    Step(100);
    // 100 frames are 1.67 s of the two seconds, which is 0.83. The 40 frames after that pass the
    // two seconds and let the scene change.
    EXPECT_NEAR(progress->last, 0.83f, 0.05f);
    EXPECT_EQ(Scenes::Active().Name(), "former");
    Step(40);
    EXPECT_EQ(Scenes::Active().Name(), "NextScene");
    EXPECT_FALSE(Scenes::Find("former"));
    EXPECT_TRUE(progress->isComplete && progress->last == 1);
}

}
