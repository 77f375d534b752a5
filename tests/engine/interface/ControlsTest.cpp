/*
 * Plays touches and keys into a small scene and checks how buttons, toggles, sliders, lists, text
 * fields, choices and layouts respond. Input only queues what happens, and Program::Step lets the
 * controls act on it, so frames must pass between an input and the check of its effect. The
 * fixture builds a camera and a canvas, and the helpers turn node positions into screen positions
 * for the fingers. Results are read from callbacks that write to locals of the test, or from the
 * controls themselves.
 */
#include <gtest/gtest.h>

#include "engine/core/Program.h"
#include "engine/drawing/Canvas.h"
#include "engine/drawing/Lift.h"
#include "engine/drawing/Masks.h"
#include "engine/drawing/Window.h"
#include "engine/input/Input.h"
#include "engine/interface/InputField.h"
#include "engine/interface/Layout.h"
#include "engine/interface/ScrollView.h"
#include "engine/scene/Template.h"
#include "tests/Finger.h"

using namespace Engine;

namespace
{

class ControlsTest : public testing::Test
{
protected:
    ControlsTest()
    {
        scene = Node::Create("scene");
        Node::Create("camera", scene)->Add<Camera>();
        canvas = Node::Create("canvas", scene);
        canvas->Add<Canvas>();
        Program::Step();
    }
    // Destroys the scene at once instead of leaving it to a later frame, so the next test doesn't
    // meet this camera and canvas.
    ~ControlsTest() override { scene->DestroyNow(); }

    // Makes a coloured box under the given parent, or under the canvas if there is none. The Image
    // is what a touch can hit, so controls added to the node need nothing more.
    Node& Add(const char* name, Vector2 place, Vector2 size, Color color = {}, Ptr<Node> parent = nullptr)
    {
        const Ref<Node> node = Node::Create(name, parent ? parent : Ptr<Node>(canvas));
        node->SetSize(size);
        node->SetLocalPosition(place);
        node->Add<Image>().SetColor(color);
        return *node;
    }
    static Vector2 ScreenOf(const Node& node) { return Camera::Main()->WorldToScreen(node.Position()); }
    // Press and release fall into the same frame, as on a slow phone, so a control must not rely
    // on seeing the finger down for a whole frame. The steps afterwards let the click come
    // through.
    static void Tap(Vector2 screen)
    {
        Input::Press(screen);
        Input::Release(screen);
        Program::Steps(3);
    }
    static void Drag(Vector2 from, Vector2 by, int frames = 10)
    {
        Finger::Drag(from, from + by, frames);
        Program::Step();
    }

    Ref<Node> scene, canvas;
};

TEST_F(ControlsTest, ATouchReachesWhatIsOnTop)
{
    int low = 0, high = 0;
    Node& below = Add("below", {}, {200, 100});
    below.Add<Button>().Clicked.Add([&] { ++low; });
    Tap(ScreenOf(below));
    EXPECT_EQ(low, 1);
    Node& above = Add("above", {50, 0}, {200, 100});
    above.Add<Button>().Clicked.Add([&] { ++high; });
    Tap(ScreenOf(below) + Vector2(10, 0));
    EXPECT_EQ(high, 1);
    // The next two taps fall where both buttons overlap, and low rises by just one. A button that
    // is switched off still keeps the tap from what lies below, while an untouchable picture lets
    // it pass.
    above.Get<Button>()->SetInteractable(false);
    Tap(ScreenOf(above));
    above.Get<Image>()->SetTouchable(false);
    Tap(ScreenOf(above) + Vector2(-30, 0));
    EXPECT_EQ(low, 2);
    EXPECT_EQ(high, 1);

    // a button rises while the finger that holds it has slid off, and does not click there
    const Vector2 on = ScreenOf(below), off = on + Vector2(300, 0);
    Input::Press(on);
    // The press belongs to the button throughout: it rises when the finger slides off and sinks
    // again when it returns. Ending on the off position makes the release count as no click, so
    // low stays 2.
    for (const Vector2 at : {on, off, on, off})
    {
        Input::Move(at);
        Program::Step();
        EXPECT_EQ(below.Get<Button>()->IsPressed(), at == on);
        EXPECT_EQ(below.Scale().x < 1, at == on);
    }
    Input::Release(off);
    Program::Steps(3);
    EXPECT_EQ(low, 2);

    Pointers::SetEnabled(false);
    Tap(ScreenOf(below));
    // The switch is shared by all tests, so it has to be on again before this one ends.
    Pointers::SetEnabled(true);
    EXPECT_EQ(low, 2);
}

TEST_F(ControlsTest, TwoThumbsThatTakeTurnsLoseNoTap)
{
    std::vector<int> taps;
    Vector2 places[2];
    for (const int side : {0, 1})
    {
        Node& button = Add("button", {side * 300.f - 150, 0}, {200, 100});
        button.Add<Button>().Clicked.Add([&taps, side] { taps.push_back(side); });
        places[side] = ScreenOf(button);
    }
    Input::SetMultiTouchEnabled(false);
    // With 0 the whole row of presses and releases waits for a single frame; with 3 each gets
    // frames of its own. Both must give the same taps.
    for (const int framesBetween : {0, 3}) // a slow phone hears of all in one frame
    {
        taps.clear();
        Input::Press(places[0], 0);
        for (int tap = 1; tap < 6; ++tap)
        {
            Program::Steps(framesBetween);
            // The next thumb lands before the last one lifts, so two fingers overlap at every
            // turn. With multi-touch off, the later one has to wait and must not be dropped.
            Input::Press(places[tap % 2], tap % 2);
            Program::Steps(framesBetween);
            Input::Release(places[(tap + 1) % 2], (tap + 1) % 2);
        }
        Input::Release(places[1], 1);
        // Taps that arrived together are played one after another, which takes several frames.
        Program::Steps(20);
        EXPECT_EQ(taps, (std::vector{0, 1, 0, 1, 0, 1}));
    }

    // a short tap during a longer one follows it
    taps.clear();
    Input::Press(places[0], 0);
    Input::Press(places[1], 1);
    Program::Steps(3);
    Input::Release(places[1], 1);
    Program::Steps(3);
    Input::Release(places[0], 0);
    Program::Steps(6);
    // The second finger lifted first, but the order is that of the presses.
    EXPECT_EQ(taps, (std::vector{0, 1}));

    // a swipe that the second has begun meanwhile keeps its place
    Input::Press(places[0], 0);
    Input::Press(places[1], 1);
    Input::Move(places[1] + Vector2(60, 0), 1);
    Input::Release(places[0], 0);
    Program::Steps(4);
    ASSERT_EQ(Input::Touches().size(), 1u);
    // The waiting finger takes over with the start of its own press, not the place it had reached
    // by then. Otherwise the 60 it has already moved would be missing from the swipe.
    EXPECT_EQ(Input::Touches()[0].start, places[1]);
    EXPECT_EQ(Input::Touches()[0].position, places[1] + Vector2(60, 0));
    Input::Release(places[1], 1);
    Program::Steps(3);

    // who holds the phone with the other hand goes on with his own
    Input::Press(places[0], 0);
    Input::Press(places[1], 1);
    // After this long the second finger counts as resting on the screen. It stays down, and the
    // first must still be able to tap.
    Program::Steps(60);
    Input::Release(places[0], 0);
    Program::Steps(3);
    // Forgets what the long press may have clicked, so only the tap that follows counts.
    taps.clear();
    Input::Press(places[0], 0);
    Input::Release(places[0], 0);
    Program::Steps(3);
    EXPECT_EQ(taps, std::vector{0});
}

TEST_F(ControlsTest, TogglesAndSliders)
{
    Node& group = Add("group", {0, 300}, {600, 100});
    group.Add<ToggleGroup>();
    Toggle& a = Add("a", {-100, 0}, {80, 80}, {}, group).Add<Toggle>();
    Toggle& b = Add("b", {100, 0}, {80, 80}, {}, group).Add<Toggle>();
    Tap(ScreenOf(a.GetNode()));
    EXPECT_TRUE(a.IsOn());
    Tap(ScreenOf(b.GetNode()));
    EXPECT_TRUE(b.IsOn() && !a.IsOn());
    // Tapping the toggle that is already on must not switch it off, since the group keeps one on.
    Tap(ScreenOf(b.GetNode()));
    EXPECT_TRUE(b.IsOn());

    Slider& slider = Add("slider", {0, 0}, {400, 40}).Add<Slider>();
    slider.SetRange(0, 10);
    // The value comes from where the finger is on the bar, not from how far it went: 100 right of
    // the middle is 300 of 400, and 0.75 of the range 0 to 10 is 7.5.
    Drag(ScreenOf(slider.GetNode()), {100, 0});
    EXPECT_NEAR(slider.Value(), 7.5f, 0.05f);
}

TEST_F(ControlsTest, AListScrollsAndSwingsBack)
{
    Node& view = Add("view", {}, {400, 400});
    view.Add<Clip>();
    Node& content = Add("content", {0, 200}, {400, 1000}, {0.9f, 0.9f, 1}, view);
    content.SetPivot({0.5f, 1});
    // With its pivot on the top edge, 200 puts the top of the content on the top of the view,
    // which is 400 high. The content is 1000 high, so 600 of it can scroll.
    content.SetLocalPosition({0, 200, 0});
    int taps = 0;
    Node& button = Add("button", {0, -100}, {300, 80}, {0.5f, 0.7f, 1}, content);
    button.Add<Button>().Clicked.Add([&] { ++taps; });
    ScrollView& scroll = view.Add<ScrollView>();
    scroll.SetContent(content);
    Program::Steps(2);
    EXPECT_EQ(scroll.Share().y, 1);
    Drag(ScreenOf(view) + Vector2(0, 50), {0, 150});
    EXPECT_EQ(taps, 0); // it began on the button, but was a drag
    // A drag of 150 out of the 600 that can scroll takes the share from 1 at the top to about
    // 0.75.
    EXPECT_LT(scroll.Share().y, 0.8f);
    Program::Steps(300);
    EXPECT_EQ(scroll.Velocity().y, 0);
    // Pulls far past the top in three frames, so the content must leave its range for a while and
    // then swing back by itself.
    Drag(ScreenOf(view), {0, -900}, 3);
    EXPECT_NE(scroll.Overflow().y, 0);
    Program::Steps(120);
    EXPECT_NEAR(scroll.Overflow().y, 0, 0.01);
    scroll.SetVelocity({0, 300});
    Program::Step();
    EXPECT_GT(scroll.Velocity().y, 0);
    Tap(ScreenOf(button)); // stops it too
    EXPECT_EQ(scroll.Velocity().y, 0);
    EXPECT_EQ(taps, 1);
}

TEST_F(ControlsTest, AFieldTakesWhatIsTyped)
{
    Node& node = Add("field", {}, {400, 60});
    InputField& field = node.Add<InputField>();
    // The limit counts characters, not bytes: two Korean letters and abc make five, though in
    // UTF-8 the letters take three bytes each.
    field.SetMostCharacters(5);
    std::string submitted;
    field.Submitted.Add([&](const std::string& value) { submitted = value; });
    // No field has the focus yet, so this text must not turn up in the one tapped next.
    Input::Type("lost");
    Tap(ScreenOf(node));
    Input::Type("과자abcdef");
    Program::Step();
    EXPECT_EQ(field.Value(), "과자abc");
    // Keys and text of one frame must be applied in the order they came: two Backspaces leave 과자a,
    // and only then xy is added.
    for (int i = 0; i < 2; ++i) // a phone's keyboard corrects a word in one frame
    {
        Input::PressKey(Key::Backspace);
        Input::ReleaseKey(Key::Backspace);
    }
    Input::Type("xy");
    Program::Step();
    EXPECT_EQ(field.Value(), "과자axy");
    Input::PressKey(Key::Home);
    Program::Step();
    Input::PressKey(Key::Delete);
    Program::Step();
    EXPECT_EQ(field.Value(), "자axy");
    Input::PressKey(Key::Delete); // it is held down
    Program::Step();
    Input::PressKey(Key::LeftControl);
    Input::PressKey(Key::A);
    Program::Step();
    Input::ReleaseKey(Key::LeftControl);
    // The field isn't empty here, so if the selection had failed, the typed text would stand
    // beside the old and the value would be longer than axy.
    Input::Type("axy");
    Program::Step();
    EXPECT_EQ(field.Value(), "axy") << "Control and A choose all";
    Input::PressKey(Key::Enter);
    Program::Step();
    EXPECT_EQ(submitted, "axy");
    EXPECT_FALSE(field.IsFocused());
}

TEST_F(ControlsTest, ALineTooLongForItsFieldFollowsTheCaret)
{
    const Ref<Node> field = Template::Named("TextField")->Make(canvas);
    Text& text = *field->Find("Text")->Get<Text>();
    const Rect room = text.GetNode().LocalRect();
    // Brings the caret into the coordinates of the text, the same ones that room is measured in.
    const auto caret = [&] { return text.GetNode().ToLocal(field->Find("Caret")->Position()).x; };
    Tap(ScreenOf(*field));
    EXPECT_NEAR(caret(), room.x, 0.1f);
    Input::Type("We play late and laugh a lot, all of us together");
    Program::Step();
    // The text moves left until the end of its last character meets the right edge, which keeps
    // the caret in sight. Leaving the field shows the beginning again.
    EXPECT_NEAR(text.Characters().back().origin.x + text.Characters().back().advance, room.Right(), 0.1f);
    EXPECT_NEAR(caret(), room.Right(), 0.1f);
    Input::PressKey(Key::Enter);
    Program::Step();
    EXPECT_NEAR(text.Characters().front().origin.x, room.x, 0.1f);
}

TEST_F(ControlsTest, LayoutsPlaceTheirChildren)
{
    Node& row = Add("row", {}, {600, 100});
    LineLayout& layout = row.Add<LineLayout>();
    layout.SetSpacing(10);
    layout.SetAlign(ChildAlign::MiddleCenter);
    Node& a = Add("a", {}, {100, 50}, {}, row);
    Node& b = Add("b", {}, {200, 50}, {}, row);
    Program::Step();
    // 100 + 10 + 200 is 310 wide, so the line starts at -155. The middle of a is then -155 + 50 =
    // -105, and that of b is -155 + 110 + 100 = 55.
    EXPECT_EQ(a.LocalPosition(), Vector3(-105, 0, 0));
    EXPECT_EQ(b.LocalPosition(), Vector3(55, 0, 0));
    a.SetActive(false);
    Program::Step();
    // An inactive child takes neither room nor spacing, so b alone stands in the middle.
    EXPECT_EQ(b.LocalPosition().x, 0);

    Node& grid = Add("grid", {}, {310, 10});
    grid.Add<GridLayout>();
    grid.Add<ContentFit>();
    for (int i = 0; i < 7; ++i) Add("cell", {}, {}, {}, grid);
    Program::Steps(3);
    // Cells of 100 fit three times into 310, so seven need three rows and ContentFit raises the
    // height from 10 to 300. The seventh begins the last row at -155 + 50 = -105.
    EXPECT_EQ(grid.Size().y, 300);
    EXPECT_EQ(grid.Child(6).LocalPosition().x, -105);
}

TEST_F(ControlsTest, Picture)
{
    if (!Window::Open({.title = "Controls", .isOffscreen = true})) GTEST_SKIP() << "nothing to draw on";
    canvas->Add<Image>().SetColor({0.98f, 0.94f, 0.9f});
    const auto make = [&](const char* name, float y) -> Node&
    {
        const Ref<Node> made = Template::Named(name)->Make(canvas);
        made->SetLocalPosition({0, y, 0});
        return *made;
    };
    make("SliderBar", 400).Get<Slider>()->SetValue(0.4f);
    Node& empty = make("TextField", 280);
    empty.Find("Hint")->Get<Text>()->SetText("Your name");
    Node& field = make("TextField", 180);
    DropDown& choice = *make("Choice", 60).Get<DropDown>();
    choice.SetOptions({"English", "한국어", "日本語"});
    Tap(ScreenOf(field));
    Input::Type("Marzipan");
    Program::Step();
    Tap(ScreenOf(choice.GetNode()));
    EXPECT_TRUE(choice.IsOpen());
    Program::Steps(3);
    Window::Draw();
    // No expectation compares this picture; it is there to be looked at.
    Window::Save("build/pictures/Controls.png");
    // Child 2 of the list is option 1, as the list has one more child before the options.
    Tap(ScreenOf(*choice.GetNode().Find("List")->Children()[2]));
    EXPECT_EQ(choice.Selected(), 1);
    EXPECT_FALSE(choice.IsOpen());
}

TEST_F(ControlsTest, AChoiceMayTakeItsOwnScreenAway)
{
    const Ref<Node> made = Template::Named("Choice")->Make(canvas);
    DropDown& choice = *made->Get<DropDown>();
    choice.SetOptions({"Easy", "Hard"});
    int chosen = 0;
    choice.Changed.Add([&](int index)
    {
        chosen = index;
        // The choice is destroyed while its own Changed signal is still being sent, so after the
        // callback it must touch nothing that went with the node.
        made->DestroyNow();
    });
    Tap(ScreenOf(*made));
    Program::Steps(3);
    Tap(ScreenOf(*made->Find("List")->Children()[2]));
    EXPECT_EQ(chosen, 1);
}

TEST_F(ControlsTest, TapsThatShareAFrameAllCountAndLeaveNoHold)
{
    std::string clicks;
    Node &left = Add("left", {-200, 0}, {100, 100}), &right = Add("right", {200, 0}, {100, 100});
    left.Add<Button>().Clicked.Add([&] { clicks += "l"; });
    right.Add<Button>().Clicked.Add([&] { clicks += "r"; });
    Input::Press(ScreenOf(left));
    Program::Step();
    Input::Release(ScreenOf(left));
    Tap(ScreenOf(right));
    Tap(ScreenOf(left));
    // Without a release this press gives no click, and the next press elsewhere ends it. That is
    // why only four letters are expected and left is up again.
    Input::Press(ScreenOf(left)); // whose release is lost
    Program::Step();
    Tap(ScreenOf(right));
    EXPECT_EQ(clicks, "lrlr");
    EXPECT_FALSE(left.Get<Button>()->IsPressed());
}

TEST_F(ControlsTest, ALiftedNodeIsAboveTheCurtainAndItsClipForAsLongAsTheLiftLives)
{
    Node& list = Add("list", {0, 300}, {100, 100});
    list.Add<Clip>();
    // 300 below its parent, the button lies outside the clip and under the middle of the curtain,
    // so only a lift lets a touch reach it.
    Node& button = Add("button", {0, -300}, {100, 100}, {}, list);
    Node& curtain = Add("curtain", {}, {720, 1280});
    curtain.Add<Canvas>().SetSorting(SortingLayer::Front, 10);
    Lift lift(button, SortingLayer::Front, 11);
    EXPECT_EQ(Pointers::Top(ScreenOf(button)), &button);
    // The new lift is made before the assignment drops the old one, so for a moment two hold the
    // same button. With false the button no longer gets the touch.
    lift = Lift(button, SortingLayer::Front, 11, false);
    EXPECT_EQ(Pointers::Top(ScreenOf(button)), &curtain);
    lift = Lift(button, SortingLayer::Front, 11);
    lift = {};
    EXPECT_EQ(Pointers::Top(ScreenOf(button)), &curtain);
    Program::Step();
    // Only the Image is left: what the lift put on the node is gone a frame after its end.
    EXPECT_EQ(button.Components().size(), 1u);
}

TEST_F(ControlsTest, AChildFliesOutOfItsLayoutAndKeepsItsRoom)
{
    Node& row = Add("row", {}, {300, 100});
    LineLayout& layout = row.Add<LineLayout>();
    Node &first = Add("a", {}, {100, 100}, {}, row), &second = Add("b", {}, {100, 100}, {}, row);
    Program::Step();
    first.SetLocalPosition({0, 500});
    // A new child makes the layout place its children again. Three of 100 fill the row of 300 at
    // -100, 0 and 100, but the first was moved by hand, so it stays away while its place is kept
    // free.
    Node& third = Add("c", {}, {100, 100}, {}, row);
    Program::Steps(2);
    EXPECT_EQ(first.LocalPosition(), Vector3(0, 500));
    EXPECT_EQ(second.LocalPosition().x, 0);
    EXPECT_EQ(third.LocalPosition().x, 100);
    // Called directly, Arrange brings back the child that had flown out too.
    layout.Arrange();
    EXPECT_EQ(first.LocalPosition(), Vector3(-100, 0));
}

}
