/*
 * Checks single parts of the board view without playing a level: the mask texture, the touch
 * handlers, the mission counter and the marks of the debug view. The touch tests send input and
 * then advance one frame per answer, so the order of Input calls and Next calls is what they test.
 * The others call a part directly and compare the pixels, texts or flags it leaves behind.
 */
#include "tests/match3/view/SampleBoard.h"
#include "tests/ui_framework/ScreenTest.h"

#include "match3/view/MaskGenerator.h"
#include "match3/view/MissionView.h"
#include "match3/view/TileDebugView.h"

using namespace Engine;

namespace Gildrake::View
{

// ---- the mask

static std::string DrawMask(const Texture& mask)
{
    // Pixel row 0 is the bottom, so rows are written from the highest down and the text looks like
    // the picture. Anything not fully transparent counts as covered.
    std::string picture;
    for (int y = mask.Height() - 1; y >= 0; --y, picture += '\n')
        for (int x = 0; x < mask.Width(); ++x) picture += mask.Pixel(x, y).a ? '#' : '.';
    return picture;
}

TEST(BoardMaskTest, CoversWhatCanBeSeen)
{
    const auto full = MaskGenerator::CreateMaskTexture(1, 38, 38, 9, 9, std::vector<bool>(81, true), false);
    // Nine tiles of 38 pixels are 342, and the border of 1 on both sides makes 344.
    EXPECT_EQ(full->Width(), 344);
    EXPECT_EQ(DrawMask(*full).find('.'), std::string::npos);

    const auto corner = MaskGenerator::CreateMaskTexture(1, 2, 2, 2, 2, {true, false, false, false}, false);
    // The first flag is the lower left tile. Its 2 pixels grow by the border on each side to 4,
    // within a picture of 2 + 2 + 2 = 6.
    EXPECT_EQ(DrawMask(*corner), "......\n......\n####..\n####..\n####..\n####..\n");

    // only the corners that stand free are round: here the lower left tile has a neighbour above it
    const std::string rounded = DrawMask(*MaskGenerator::CreateMaskTexture(0, 20, 20, 2, 2, {true, false, true, false}, true));
    // Takes the left tile's half of a pixel row counted from the bottom. A line of text has 40
    // signs and a line break, so row 0 starts at 39 * 41. Row 19, where the tile meets the one
    // above, must be full.
    const auto line = [&](int row) { return rounded.substr(size_t(39 - row) * 41, 20); };
    EXPECT_EQ(line(0), "..################..");
    EXPECT_EQ(line(1), ".##################.");
    EXPECT_EQ(line(19), std::string(20, '#'));
    EXPECT_EQ(line(39), "..################..");
}

// ---- touches

class BoardTouchTest : public ScreenTest
{
protected:
    BoardTouchTest()
    {
        // Boxes of 100 around -100 and 100, where the test puts the nodes, leave a gap from -50 to
        // 50. The middle of the world is therefore a point that touches neither.
        for (Node* node : {&a, &b}) node->Add<Collider>().SetBox({}, {100, 100});
    }
    /// The names of what is reported in the next frame.
    std::string Next(InputHandler& handler)
    {
        // The frame comes first, so that the input sent before this call has arrived when the
        // handler looks.
        Step();
        const std::optional<TouchData> gesture = handler.Update();
        if (!gesture) return "";
        std::string names;
        for (const Weak<Node>& node : gesture->SelectedObjects) names += node->Name();
        handler.RemoveTouchInfo(gesture->TouchId);
        return names;
    }
    Vector2 On(const Node& node) { return camera.WorldToScreen(node.Position()); }

    Node &a = *Node::Create("a", world), &b = *Node::Create("b", world);
};

TEST_F(BoardTouchTest, TapsAndDrags)
{
    a.SetPosition({-100, 0, 0});
    b.SetPosition({100, 0, 0});
    EditorTouch mouse;
    SingleTouch finger;
    MultiTouch fingers;
    // The three handlers must answer the same sequence alike. The mouse has the id -1, the first
    // finger 0.
    const struct
    {
        InputHandler& handler;
        int id;
    } all[] = {{mouse, -1}, {finger, 0}, {fingers, 0}};
    for (const auto& [handler, id] : all)
    {
        Input::Press(On(a), id);
        EXPECT_EQ(Next(handler), "");
        Input::Release(On(a), id);
        EXPECT_EQ(Next(handler), "a");

        Input::Press(On(a), id);
        Next(handler);
        Input::Move(camera.WorldToScreen({}), id);
        EXPECT_EQ(Next(handler), "") << "between the two";
        // A drag is reported as soon as it reaches the second node, and letting go then adds
        // nothing. A tap is known only at the release.
        Input::Move(On(b), id);
        EXPECT_EQ(Next(handler), "ab");
        Input::Release(On(b), id);
        EXPECT_EQ(Next(handler), "");

        Input::Press(On(a), id); // a flick between two frames, to far beyond
        // The handler never sees the finger on b, which it passed 300 pixels back, yet the pair is
        // reported, one frame later than usual and only once.
        Input::Move(On(b) + Vector2(300, 0), id);
        Input::Release(On(b) + Vector2(300, 0), id);
        EXPECT_EQ(Next(handler), "");
        EXPECT_EQ(Next(handler), "ab");
        EXPECT_EQ(Next(handler), "");

        // A touch that begins on nothing stays without effect, even if it ends on a node.
        Input::Press(camera.WorldToScreen({}), id); // beside everything, and then onto one
        Next(handler);
        Input::Move(On(a), id);
        EXPECT_EQ(Next(handler), "");
        Input::Release(On(a), id);
        EXPECT_EQ(Next(handler), "");

        Input::Press(On(a), id); // taken away by a call: the next tap is a tap
        Next(handler);
        Input::CancelTouches();
        Next(handler);
        Input::Press(On(b), id);
        Next(handler);
        Input::Release(On(b), id);
        EXPECT_EQ(Next(handler), "b");
    }

    // Two fingers are held at once, and each tap is reported at its own release, so b comes first
    // although a was pressed first.
    Input::Press(On(a), 1);
    Input::Press(On(b), 2);
    EXPECT_EQ(Next(fingers), "");
    Input::Release(On(b), 2);
    EXPECT_EQ(Next(fingers), "b");
    Input::Release(On(a), 1);
    EXPECT_EQ(Next(fingers), "a");

    // IsCovered is shared by all handlers. A press while covered is not taken up, so the release
    // after it reports nothing either. The function is left answering false for the tests that
    // follow.
    InputHandler::IsCovered = [] { return true; };
    Input::Press(On(a));
    EXPECT_EQ(Next(mouse), "");
    InputHandler::IsCovered = [] { return false; };
    Input::Release(On(a));
    EXPECT_EQ(Next(mouse), "");
}

// ---- a mission's counter

TEST(MissionViewTest, CountsInTheOrderInWhichFlightsBegan)
{
    const char* xml = "<node name='Mission'><MissionView goalCount='Count'/><node name='Count'><Text/></node></node>";
    const Ref<Node> node = Template::Read(xml, "mission")->Make();
    MissionView& view = *node->Get<MissionView>();
    const Text& label = *node->Find("Count")->Get<Text>();
    const auto first = New<NormalPiece>(), second = New<NormalPiece>(), third = New<NormalPiece>();
    view.DrawGoal(6);
    // Each flight brings the number to be shown once it has arrived. The second lands first, but
    // the label stays at 6 until the first is in too; then it goes straight to 4, and one flight
    // is left.
    view.RegisterMissionCounter(*first, 5);
    view.RegisterMissionCounter(*second, 4);
    view.RegisterMissionCounter(*third, 3);
    view.FinishMissionCounter(*second);
    EXPECT_EQ(label.GetText(), "6");
    view.FinishMissionCounter(*first);
    EXPECT_EQ(label.GetText(), "4");
    EXPECT_EQ(view.GetMissionCounterCount(), 1);
    view.FinishMissionCounter(*third);
    EXPECT_EQ(label.GetText(), "3");
    node->DestroyNow();
}

// ---- the editor's marks

TEST(TileDebugViewTest, ShowsWhereATileIsAndWherePiecesFall)
{
    // Stands in for the tile's collider and remembers only whether it was last switched on or off.
    struct Touched : Object, IColliderController
    {
        bool isOn = false;
        void AddColliderIfNull(Vector2) override {}
        void EnableCollider(bool enable) override { isOn = enable; }
    };
    auto game = New<ShownGame>();
    auto level = New<SampleLevel>(*game, nullptr, 1);
    level->Load({"abcab", "bcabc", "cabca"});
    Tile& tile = *level->GetTile(3, 1);
    const auto collider = New<Touched>();

    const Ref<Node> node = Template::Named("TileDebugView")->Make();
    TileDebugView& view = *node->Get<TileDebugView>();
    view.Initialize(tile, *collider, DrawMode::EDITOR);
    EXPECT_FALSE(view.IsActiveCoordinateText());
    // The index of (3, 1) in rows of five is 1 * 5 + 3 = 8. Each time the text is switched on it
    // changes between index and coordinates, which is why off and on again brings back the 8.
    EXPECT_EQ(view.GetCoordinateText(), " 8 ");
    view.ActivateCoordinateText(true);
    EXPECT_EQ(view.GetCoordinateText(), "(3,1)");
    view.ActivateCoordinateText(false);
    view.ActivateCoordinateText(true);
    EXPECT_EQ(view.GetCoordinateText(), " 8 ");

    const auto arrows = [&]
    {
        std::string shown;
        for (const char* name : {"Up", "Right", "Down", "Left"})
            if (node->Find(name)->IsActiveSelf()) shown += name;
        return shown;
    };
    EXPECT_EQ(arrows(), "Down");
    view.ActivateDropDirectionArrows(std::array{Direction::LEFT, Direction::UP_RIGHT, Direction::UP}, true);
    // UP_RIGHT has no arrow of its own and is passed over. The order comes from the list of names
    // above, not from the array.
    EXPECT_EQ(arrows(), "UpLeft");
    view.ActivateDropDirectionArrows(std::array{Direction::LEFT}, false);
    // Switching off hides Up as well, although only LEFT was passed.
    EXPECT_EQ(arrows(), "");

    EXPECT_TRUE(collider->isOn);
    view.EnableTutorialCurtain(true);
    EXPECT_FALSE(collider->isOn);
    view.OnClickTutorialCurtain();
    EXPECT_TRUE(view.IsOnTutorialCurtain());

    const int waits = Frame.WaitCount();
    view.SetBorderActive(true);
    view.SetBorderTingle(true);
    // Asking twice must not start a second wait: the count may rise by one only.
    view.SetBorderTingle(true);
    Program::Steps(20);
    EXPECT_EQ(Frame.WaitCount(), waits + 1);
    view.ResetBorder();
    // The waiting coroutine needs one more frame to notice the reset and leave.
    Program::Steps(1);
    EXPECT_EQ(Frame.WaitCount(), waits);
    EXPECT_FALSE(view.IsBorderActive());
    node->DestroyNow();
}

}
