/*
 * Drives popups, pages, message boxes, toasts and the speed-up by tapping through scripted input,
 * and checks what is left on the screen afterwards. The fixture writes small templates to the
 * test's folder, installs the page and popup controllers, and then moves time with Program::Steps,
 * so durations are counted in frames. Two popups and a page serve as probes; the page adds its
 * callbacks to one static string, which the tests compare as a whole. The notices tests at the end
 * run inside the playing game instead and wait for named nodes.
 */
#include "engine/store/Folders.h"
#include "game/app/CustomPageController.h"
#include "game/app/Page.h"
#include "game/data/SettingsHandler.h"
#include "game/economy/shop/store/BuyResultPopups.h"
#include "game/ui/MessageBoxAnim.h"
#include "game/ui/PageSpeedHandler.h"
#include "game/ui/Popup.h"
#include "game/ui/ToastMessageAnim.h"
#include "game/ui/UIBlocker.h"
#include "sandbox/phone/PhoneVibrator.h"
#include "sandbox/Settings.h"
#include "tests/Finger.h"
#include "tests/GameTest.h"
#include "ui_framework/input_locks/ScreenLock.h"
#include "ui_framework/pools/Pool.h"

using namespace Engine;
using Q7NModule::Thimbrel::PageManager;

namespace
{

/// Fails when it is opened with -1, or with -2 while it gets ready. Nothing closes it but its own Close.
class StubbornPopup : public Popup<int, bool>, public Q7NModule::Thimbrel::IAsyncInitializeOnEnter
{
    DESCRIBE(StubbornPopup, BasePopupHandler)

public:
    void OnWillEnter() override
    {
        if (Param() == -1) throw std::runtime_error("no such gift");
    }
    Task<> OnWillEnterAsync() override
    {
        if (Param() == -2) throw std::runtime_error("no such gift");
        co_return;
    }
    // The back key leaves an entered popup open because of this. When OnWillEnter has thrown, the
    // back key closes the popup all the same, as the test of failing popups shows.
    bool CanEscape() const override { return false; }
};
REGISTER(StubbornPopup)

class PlainPopup : public Popup<>
{
    DESCRIBE(PlainPopup, BasePopupHandler)
};
REGISTER(PlainPopup)

class DiaryPage : public Page<int>
{
    DESCRIBE(DiaryPage, CustomPageHandler)

public:
    void OnWillEnter() override
    {
        // A question mark is written when the page is entered outside a change of PageManager. The
        // expected strings have none, so IsChanging must hold during Change and during Refresh.
        // The text is added before the throw, so a failed entry is recorded too.
        diary += fmt::format("enter{}{} ", Param(), PageManager::IsChanging() ? "" : "?");
        if (Param() < 0) throw std::runtime_error("no such day");
    }
    void OnDidEnter() override { diary += "entered "; }
    void OnDidLeave() override { diary += "left "; }
    void OnEscape() override { diary += "back "; }
    static inline std::string diary;
};
REGISTER(DiaryPage)

template <class P, class... Given> constexpr bool IsShownWith = requires(Given... given) { PopupUtility::Show<P>(given...); };
// Checked at compile time: Show takes the parameter type that the popup declares. A string for an
// int popup, or an int for a popup without parameters, must not compile, so a looser signature of
// Show breaks the build here.
static_assert(IsShownWith<StubbornPopup, int> && !IsShownWith<StubbornPopup, const char*> && !IsShownWith<PlainPopup, int>);

class ScreenKitTest : public testing::Test
{
protected:
    ScreenKitTest()
    {
        const std::filesystem::path assets = Ground::Folder() / "assets";
        std::filesystem::create_directories(assets / "templates");
        // The name serves both as the file name, by which Show finds the template, and as the tag
        // of the component inside the frame.
        for (const std::string name : {"StubbornPopup", "PlainPopup"})
            WriteFile(assets / "templates" / (name + ".xml"), fmt::format(R"(<node use="PopupFrame"><{}/></node>)", name));
        WriteFile(assets / "templates/DiaryPage.xml", "<node><DiaryPage/><node><Canvas/></node></node>");
        Resources::Add(New<FolderSource>(assets), Resources::Priority::Loose);
        world->Add<Camera>();
        PageManager::SetController(New<CustomPageController>());
        Q7NModule::Thimbrel::PopupManager::SetPopupController(New<Q7NModule::Thimbrel::PopupInstantiateController>());
    }
    ~ScreenKitTest() override
    {
        // Popups and page are closed while world is still alive, since members are destroyed after
        // this body. The steps let the closing run on for three frames before that.
        PopupUtility::CloseAll();
        PageManager::Clear();
        Program::Steps(3);
    }

    static void PressBack()
    {
        Finger::PressBack();
        Program::Steps(60);
    }
    static void TapCorner() { Finger::Tap({10, 10}); }
    // Takes the id and not the popup, which is gone by now. The sorting order must be back at
    // -5000, its value with no popup open, or later popups would start from a raised order.
    static void ExpectNothingLeftOf(int popupId)
    {
        EXPECT_TRUE(PopupUtility::IsNoPopup());
        EXPECT_FALSE(UIBlocker::HasBlocker(popupId));
        EXPECT_EQ(PopupUtility::CurrentSortingOrder(), -5000);
    }

    Ref<Node> world = Node::Create("World");
};

TEST_F(ScreenKitTest, APopupClosesItselfAndNotTheOneOnTop)
{
    // Static, so the lambda needs no capture. The lambda is a temporary that dies at the end of
    // the statement, while its coroutine resumes frames later and would read dangling captures.
    static std::optional<bool> answer;
    []() -> Task<> { answer = co_await PopupUtility::ShowAsync<StubbornPopup>(1); }().Start();
    Program::Steps(60);
    const Ptr<StubbornPopup> lower = PopupUtility::CurrentPopup().As<StubbornPopup>();
    PopupUtility::Show<PlainPopup>();
    Program::Steps(3);
    // The popup underneath closes although the upper one is three frames into its opening. The
    // first answer counts: the second Close must not turn true into false, nor close PlainPopup in
    // its place.
    lower->Close(true); // while the other opens
    lower->Close(false);
    Program::Steps(90);
    EXPECT_EQ(answer, true);
    EXPECT_TRUE(PopupUtility::IsOpening<PlainPopup>());
}

TEST_F(ScreenKitTest, TheBackKeyGoesToTheTopPopupAndThenToThePage)
{
    PageManager::Change<DiaryPage>(1);
    std::optional<bool> answer;
    PopupUtility::Show<StubbornPopup>(1, [&](bool given) { answer = given; });
    // PlainPopup lies on top of StubbornPopup. The first press closes it, the second meets a popup
    // that refuses, so one remains; Close then ends that one with the default answer, false. The
    // third press finds no popup and reaches the page, which adds "back".
    PopupUtility::ShowByNameAsync("PlainPopup").Start();
    Program::Steps(90);
    PressBack();
    PressBack();
    EXPECT_EQ(PopupUtility::CurrentPopupCount(), 1);
    PopupUtility::Close();
    Program::Steps(60);
    EXPECT_EQ(answer, false);
    PressBack();
    EXPECT_EQ(DiaryPage::diary, "enter1 entered back ");
}

TEST_F(ScreenKitTest, APopupThatFailsLeavesNoDeadScreen)
{
    const ExpectedFailure expected("no such gift");
    for (const auto wayOut : {PressBack, TapCorner})
    {
        // The failed popup is still the current one, so the player needs a way out. Both the back
        // key and a tap in the corner must remove it along with its blocker.
        PopupUtility::Show<StubbornPopup>(-1);
        Program::Steps(60);
        // The id is read before the way out is taken, because there is no current popup to ask
        // afterwards.
        const int id = PopupUtility::CurrentPopup()->Id();
        wayOut();
        Program::Steps(60);
        ExpectNothingLeftOf(id);
    }
    // A failure in the asynchronous part of entering needs no input: after 60 frames the order is
    // reset and nothing is left in the corner to catch a tap.
    PopupUtility::Show<StubbornPopup>(-2);
    Program::Steps(60);
    EXPECT_EQ(PopupUtility::CurrentSortingOrder(), -5000);
    EXPECT_FALSE(Pointers::Top({10, 10}));

    PopupUtility::Show<PlainPopup>();
    Program::Steps(60);
    const int id = PopupUtility::CurrentPopup()->Id();
    // Destroys the node behind the popup's back, without Close. The bookkeeping must notice and
    // release the blocker and the sorting order as after a normal close.
    PopupUtility::CurrentPopup()->GetNode().Destroy();
    Program::Steps(3);
    ExpectNothingLeftOf(id);
}

TEST_F(ScreenKitTest, PagesRefreshInPlaceAndOutliveFailures)
{
    const ExpectedFailure expected("no such day");
    // The page throws on -1 yet still becomes current and gets its "entered". Refresh(2) then
    // leaves and enters the same object, giving "left enter2 entered", and the unknown page name
    // changes nothing: the weak pointer still matches the current page and no lock remains.
    PageManager::Change<DiaryPage>(-1);
    const Weak<Q7NModule::Thimbrel::PageHandler> page = PageManager::CurrentPage();
    PageManager::Refresh(2);
    PageManager::Change("NoSuchPage");
    Program::Steps(3);
    EXPECT_EQ(DiaryPage::diary, "enter-1 entered left enter2 entered ");
    EXPECT_TRUE(page && PageManager::CurrentPage().Get() == page.IfAlive());
    EXPECT_FALSE(PageManager::IsChanging() || Q7NModule::Core::ScreenLock::IsLock());
}

TEST_F(ScreenKitTest, AMessageBoxStaysForItsTimeOrItsTaps)
{
    // The last argument is the number of taps that dismiss the box. The tap in the first frame is
    // ignored; of the two after 20 frames, the first leaves it open and the second hides it at
    // once.
    const Ptr<MessageBoxAnim> box = MessageBoxAnim::Show("The first", 1000, 2);
    TapCorner(); // too early to count
    Program::Steps(20);
    TapCorner();
    EXPECT_TRUE(box->IsActive());
    TapCorner();
    EXPECT_FALSE(box->IsActive());

    // The box is reused, so the taps and the time of the first message must not carry over.
    // Untouched, this one is still there after 80 frames and gone after 90.
    ASSERT_EQ(MessageBoxAnim::Show("The second", 1000, 1).Get(), box.Get());
    Program::Steps(80);
    EXPECT_TRUE(box->IsActive());
    Program::Steps(10);
    EXPECT_FALSE(box->IsActive());
}

TEST_F(ScreenKitTest, AToastRisesFromItsPlaceAndGivesWayToOneOfItsKey)
{
    const auto show = [](const char* key, Vector3 at = {})
    { return ToastMessageAnim::Show(key, 40, nullptr, ToastMessageAnim::TextColor::Brown, key, 1, at); };
    const auto shown = [] { return Q7NModule::VQPool::Pool::GetUsingItems("ToastMessageAnim").size(); };
    // The place is given in parts of the view. From the middle, 0.75 and 0.25 are a quarter of the
    // width to the right and a quarter of the height down: 180 of 720 and -320 of 1280.
    const Ptr<ToastMessageAnim> placed = show("", Camera::Main()->ViewportToWorld({0.75f, 0.25f, 1}));
    EXPECT_LT(Distance(placed->GetRootTransform().LocalPosition(), Vector3(180, -320)), 0.1f);
    show("");
    show("coins");
    Program::Steps(30);
    // Four calls leave three toasts, since the second "coins" takes the place of the first. At
    // frame 58 the placed toast has risen by about 50, from -320 to -270. At frame 63 the two
    // oldest have run out, while the newer "coins" is 33 frames old and stays until Hide.
    show("coins");
    EXPECT_EQ(shown(), 3u);
    Program::Steps(28);
    EXPECT_NEAR(placed->GetRootTransform().LocalPosition().y, -270, 3);
    Program::Steps(5);
    EXPECT_EQ(shown(), 1u);
    ToastMessageAnim::Hide("coins");
    EXPECT_EQ(shown(), 0u);
}

// Takes the reference by value, so the coroutine's own copy keeps the screen alive across the
// wait. The phase matters: the screen closes in the middle of a frame, not between two frames.
static Task<> CloseBetweenUpdatesAndTweens(Ref<Node> screen)
{
    co_await Frame.Next(FramePhase::Fixed);
    screen->SetActive(false);
    screen->Destroy();
}

TEST_F(ScreenKitTest, AToastGoesBackToItsPoolWhenItsScreenCloses)
{
    const Ref<Node> screen = Node::Create("Screen", Scenes::Kept().Root());
    // Held weakly to tell whether the toast was destroyed along with the screen. It must outlive
    // the screen and be ready in its pool for the next use.
    const Weak<ToastMessageAnim> toast = ToastMessageAnim::ShowOnPopup("Copied!", screen, ToastMessageAnim::TextColor::Purple, 1);
    Program::Steps(5);
    CloseBetweenUpdatesAndTweens(screen).Start();
    Program::Steps(3);
    ASSERT_TRUE(toast);
    EXPECT_TRUE(toast->IsPrepared());
}

TEST_F(ScreenKitTest, ATapHurriesUntilTheLastSequenceEnds)
{
    // A Hurry stands for one running sequence for as long as it lives. A tap doubles the time
    // scale, the end of the first sequence keeps it at 2, and the end of the last one sets it back
    // to 1.
    std::optional<PageSpeedHandler::Hurry> first(std::in_place), second(std::in_place);
    PageSpeedHandler::Instance().IgnoreTouch(true);
    TapCorner();
    EXPECT_EQ(Frame.TimeScale, 1);
    PageSpeedHandler::Instance().IgnoreTouch(false);
    TapCorner();
    first.reset();
    EXPECT_EQ(Frame.TimeScale, 2);
    second.reset();
    EXPECT_EQ(Frame.TimeScale, 1);
}

using NoticesTest = GameTest;

TEST_F(NoticesTest, ShowOverPopupsAndSayWhenTheDeviceIsOffline)
{
    PlayAndKill([]
    {
        WaitForTurn();
        PopupUtility::Show<BuyFailPopup>();
        WaitFor("BuyFailPopup");
        EXPECT_TRUE(IsShown("BuyFailPopup/Desc") && !IsShown("BuyFailPopup/Offline"));
        Tap("BuyFailPopup/Ok");
        WaitUntilGone("BuyFailPopup");

        // The same popup now has to choose its other text, so exactly one of Desc and Offline is
        // visible in both states.
        Sandbox::Settings::Set("offline", "yes");
        PopupUtility::Show<BuyFailPopup>();
        WaitFor("BuyFailPopup");
        EXPECT_TRUE(!IsShown("BuyFailPopup/Desc") && IsShown("BuyFailPopup/Offline"));
        Wait(0.5);
        MessageBoxAnim::Show("Loading", 1000, 1);
        ToastMessageAnim::Show("<sprite=4>+50 <sprite=5><sprite=7><sprite=8><sprite=9> <material=PoetsenOne Red>3</material>", 50,
                               Find("BuyFailPopup"), ToastMessageAnim::TextColor::Brown, "", 1, {0, 300});
        Wait(0.5);
        EXPECT_EQ(TextOf("MessageBoxAnim"), "Loading…");
        Shoot("notices");
    });
}

TEST_F(NoticesTest, AButtonIsFeltOnceVibrationIsOn)
{
    PrepareCleared(5);
    PlayAndKill([]
    {
        WaitForLobby();
        // The pulses add up over both rounds. Vibration starts switched off, so the first tap
        // gives 0; the toggle at the end of the round switches it on, and the second tap brings
        // the total to exactly 1.
        for (const int pulses : {0, 1})
        {
            PopupUtility::Show<BuyFailPopup>();
            Tap("BuyFailPopup/Ok");
            WaitUntilGone("BuyFailPopup");
            EXPECT_EQ(Sandbox::PhoneVibrator::Installed().pulses, pulses);
            SettingsHandler::ToggleHapticSetting();
        }
    });
}

}
