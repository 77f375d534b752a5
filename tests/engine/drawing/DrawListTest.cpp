/*
 * Checks the order in which renderers are drawn and touched, which camera sees what, and how
 * points pass between world, screen and canvas. Most scenes are short XML built below the stage's
 * world, and the order found is boiled down to a string of node names. Nothing here asks for a
 * picture, so no window is opened. Tests start on a 720 by 1280 screen, where a world unit is one
 * pixel and the origin is seen at (360, 640).
 */
#include "tests/engine/drawing/Stage.h"

#include "engine/drawing/Masks.h"
#include "engine/drawing/Opacity.h"
#include "engine/drawing/SortingGroup.h"
#include "engine/scene/Scene.h"
#include "engine/scene/Template.h"

using namespace Engine;

namespace
{

class DrawListTest : public Stage
{
protected:
    /// The names of what is drawn, in that order.
    std::string Drawn(const Camera& by)
    {
        // Every name is followed by a space, the last one too, so expected strings end in one.
        DrawList list;
        list.Collect(by);
        std::string names;
        for (size_t i = 0; i < list.Count(); ++i) names += list[i].renderer->GetNode().Name() + " ";
        return names;
    }
    std::string Drawn() { return Drawn(camera); }
    // Lists what a touch at these pixels reaches, front to back, the reverse of the drawing order.
    std::string Touched(Vector2 screen)
    {
        std::string names;
        for (const Renderer* renderer : TouchablesAt(screen)) names += renderer->GetNode().Name() + " ";
        return names;
    }

    static inline int count = 0;
    // Destroys the tree of the build before, so that one test can go through many scenes without
    // drawing the earlier ones too. The running number gives each template its own name.
    void Build(const std::string& xml)
    {
        if (built) built->DestroyNow();
        built = Template::Read(xml, fmt::format("test{}", ++count))->Make(world);
    }
    Ref<Node> built;
};

}

TEST_F(DrawListTest, SortsByLayerThenOrderThenTree)
{
    // Layers count before orders: d has order -9 but lies on Game, so it follows b with order 2. A
    // group is placed by its own order and sorted within: g's group has 1 and lies between c (0)
    // and b (2), while y (0), g (5) and x (Front) stay together inside it.
    const struct
    {
        const char* what;
        const char* xml;
        const char* drawn;
    } cases[] = {
        {"as the tree has it", "<node name='a'><Image/><node name='b'><Image/></node><node name='c'><Image/></node></node>", "a b c "},
        {"orders, then layers",
         "<node><node name='a'><Image sortingLayer='Front'/></node><node name='b'><Image sortingOrder='2'/></node>"
         "<node name='c'><Image sortingOrder='-1'/></node><node name='d'><Image sortingLayer='Game' sortingOrder='-9'/></node></node>",
         "c b d a "},
        {"a group is one thing",
         "<node><node name='g'><Image sortingOrder='5'/><SortingGroup sortingOrder='1'/><node name='x'><Image sortingLayer='Front'/></node>"
         "<node name='y'><Image/></node></node><node name='b'><Image sortingOrder='2'/></node><node name='c'><Image/></node></node>",
         "c y g x b "},
        {"groups in groups",
         "<node><SortingGroup/><node name='a'><Image sortingOrder='1'/></node><node><SortingGroup sortingLayer='Game'/><node name='b'><Image/></node></node>"
         "<node name='c'><Image sortingLayer='GameEffect'/></node></node>",
         "a b c "},
        {"a canvas covers the board",
         "<node><node><Canvas/><node name='ui'><Image/></node></node><node name='piece'><Image sortingLayer='Game' sortingOrder='9'/></node></node>",
         "piece ui "},
        {"a button is lifted over a curtain that lies elsewhere",
         "<node><node><Canvas sortingOrder='1'/><node name='page'><Image/></node><node name='lifted'><Canvas sortingLayer='Front' sortingOrder='2'/>"
         "<Image/></node></node><node><Canvas sortingLayer='Front' sortingOrder='1'/><node name='curtain'><Image/></node></node></node>",
         "page curtain lifted "},
        {"a canvas that does not sort by itself",
         "<node><Canvas/><node name='a'><Canvas sortingLayer='Front' overrideSorting='false'/><Image/></node><node name='b'><Image/></node></node>",
         "a b "},
        {"a plain group stays in its canvas",
         "<node><Canvas/><node name='a'><Image/></node><node name='g'><SortingGroup/><Image/></node><node name='b'><Image/></node></node>",
         "a g b "},
        {"inactive nodes and switched off images",
         "<node><node name='a' active='false'><Image/></node><node name='b'><Image enabled='false'/></node><node name='c'><Image/></node></node>",
         "c "}};
    // A nested canvas is compared with all canvases, not only with its parent's content: lifted
    // (Front, 2) comes after the curtain (Front, 1). With overrideSorting false its layer counts
    // for nothing.
    for (const auto& [what, xml, drawn] : cases)
    {
        Build(xml);
        EXPECT_EQ(Drawn(), drawn) << what;
    }
}

TEST_F(DrawListTest, CamerasSeeTheirLayers)
{
    // b is a child of a but keeps its own layer, so a mask that hides or picks a must not take b
    // along.
    Build(
        "<node><node name='a' layer='Hidden'><Image/><node name='b' layer='Default'><Image/></node></node><node name='c'><Image/></node></node>");
    EXPECT_EQ(Drawn(), "a b c ");
    LayerMask mask;
    ASSERT_TRUE(FromText(mask, "all, -Hidden"));
    camera.SetLayers(mask);
    EXPECT_EQ(Drawn(), "b c ");
    ASSERT_TRUE(FromText(mask, "Hidden"));
    camera.SetLayers(mask);
    EXPECT_EQ(Drawn(), "a ");
    EXPECT_FALSE(FromText(mask, "Hidden,,"));
}

TEST_F(DrawListTest, TouchesFindWhatIsOnTop)
{
    // low spans x -50 to 50 and high 15 to 65, so only the touch at x = 40 finds both. glass and
    // ghost have higher orders, yet must neither be listed nor hide what is under them.
    Build(
        "<node><node name='low' size='100 100'><Image sortingOrder='1'/></node><node name='high' size='50 50' pos='40 0'><Image sortingOrder='2'/></node>"
        "<node name='glass' size='100 100'><Image sortingOrder='3' isTouchable='false'/></node>"
        "<node name='faded'><Opacity isTouchable='false'/><node name='ghost' size='100 100'><Image sortingOrder='4'/></node></node>"
        "<node name='window' size='20 20' pos='0 200'><Clip/><node name='cut' size='100 100'><Image/></node></node>"
        "<node name='turned' size='100 20' pos='0 -200' angle='90'><Image/></node></node>");
    EXPECT_EQ(Touched({360, 640}), "low ");
    EXPECT_EQ(Touched({400, 640}), "high low ");
    EXPECT_EQ(Touched({360, 840}), "cut ");
    // World (30, 200) is inside cut, which reaches to 50, but outside the clipping window, which
    // ends at 10.
    EXPECT_EQ(Touched({390, 840}), "");
    // The quarter turn makes the image stand from y -250 to -150. World (0, -160) is hit only
    // because of it, and (40, -200) would be hit only without it.
    EXPECT_EQ(Touched({360, 480}), "turned ");
    EXPECT_EQ(Touched({400, 440}), "");

    // a second camera in front shows the same place elsewhere
    Camera& front = Node::Create("Front", world)->Add<Camera>();
    front.SetDepth(1);
    front.GetNode().SetPosition({0, 200});
    // The front camera sees (0, 200) at this pixel and the first one the origin. Hits of the
    // greater depth come first.
    EXPECT_EQ(Touched({360, 640}), "cut low ");
}

TEST_F(DrawListTest, PointsGoBetweenWorldScreenAndCanvas)
{
    Screen::SetSize({1440, 2560});
    const Ref<Node> screen = Node::Create("Screen", world);
    Canvas& canvas = screen->Add<Canvas>();
    EXPECT_EQ(screen->Size(), Vector2(720, 1280));
    EXPECT_EQ(camera.WorldToScreen({100, 0}), Vector3(920, 1280));
    EXPECT_LT(Distance(camera.ScreenToWorld({920, 1280}), {100, 0}), 1e-3f);
    EXPECT_EQ(camera.WorldToViewport({360, 640}), Vector3(1, 1));
    EXPECT_LT((canvas.FromScreen({920, 1280}) - Vector2(100, 0)).Length(), 1e-3f);

    // a wide window shows more at the sides, in the same units
    Screen::SetSize({1280, 640});
    camera.GetNode().SetPosition({50, 0});
    Program::Step();
    // 640 pixels still show 1280 units of height, so 1280 pixels of width show 2560. The canvas
    // stays centred on the screen though the camera stands at x = 50.
    EXPECT_EQ(screen->Size(), Vector2(2560, 1280));
    EXPECT_LT((canvas.FromScreen({0, 0}) - Vector2(-1280, -640)).Length(), 1e-2f);
    EXPECT_LT((canvas.ToScreen({0, 0}) - Vector2(640, 320)).Length(), 1e-2f);

    // a canvas of smaller units
    canvas.SetReference({360, 640});
    EXPECT_EQ(screen->Size(), Vector2(1280, 640));
    EXPECT_EQ(screen->Scale().x, 2);
    // To the camera at x = 50 the point is 100 world units above the middle, which is 50 canvas
    // units at scale 2.
    EXPECT_LT((WorldToLocal(*screen, {50, 100}, &camera, &camera) - Vector2(0, 50)).Length(), 1e-2f);
    EXPECT_EQ(WorldToLocal(*screen, {50, 0}, nullptr, nullptr), Vector2(0, 0));

    // a camera with a field of view: what is nearer is larger
    camera.SetFieldOfView(90);
    // At 90 degrees half the visible height equals the distance. A point 100 high and 100 away is
    // therefore on the upper edge, pixel 640, and the same pixel on the plane z = 100, which is
    // 200 away, is at height 200.
    camera.GetNode().SetPosition({0, 0, -100});
    EXPECT_LT(Distance(camera.WorldToScreen({0, 100, 0}), {640, 640, 100}), 1e-2f);
    EXPECT_LT(Distance(camera.ScreenToPlane({640, 640}, 100), {0, 200, 100}), 1e-2f);
    Program::Step();
    EXPECT_LT((canvas.FromScreen({1280, 640}) - Vector2(640, 320)).Length(), 1e-1f);
}

TEST_F(DrawListTest, MainCameraIsTheFirstOrTheOneThatSaysSo)
{
    EXPECT_EQ(Camera::Main(), &camera);
    // isMain wins over the camera that was there first, but only while its node is active.
    Build("<node><Camera isMain='true' depth='3'/></node>");
    EXPECT_EQ(Camera::Main(), built->Get<Camera>());
    EXPECT_EQ(Camera::All().back(), built->Get<Camera>());
    built->SetActive(false);
    EXPECT_EQ(Camera::Main(), &camera);
}
