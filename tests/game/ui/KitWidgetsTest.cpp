/*
 * Puts small pieces of node XML on a canvas, drives them frame by frame with simulated time and
 * touches, and compares the resulting scales, positions, fills and texts with worked-out numbers.
 * Sixty frames make a second, so the frame counts below are durations: Step(30) is half a second.
 * Where order matters, callbacks write words with Say, and Told hands back what has gathered and
 * empties it for the next check. Many tests also break a widget off halfway, to see that it
 * neither stays stuck nor keeps something held.
 */
#include "tests/ui_framework/ScreenTest.h"

#include "engine/scene/Template.h"
#include "foundation/serialization/SerializeHelper.h"
#include "game/ui/animations/AnimatorExtension.h"
#include "game/ui/animations/AnimatorHooks.h"
#include "game/ui/animations/CustomPopupAnimations.h"
#include "game/ui/animations/FadeOut.h"
#include "game/ui/animations/UIHideController.h"
#include "game/ui/buttons/ButtonColorChanger.h"
#include "game/ui/buttons/ButtonTweener.h"
#include "game/ui/curves/GameArchText.h"
#include "game/ui/effects/BackgroundEffects.h"
#include "game/ui/fitting/ScreenFitters.h"
#include "game/ui/fitting/SimpleSafeArea.h"
#include "game/ui/gauges/Gauge.h"
#include "game/ui/gauges/ProgressView.h"
#include "game/ui/GaugeWithText.h"
#include "game/ui/scrolling/AutoTabSwipeManager.h"
#include "game/ui/spare/CanvasOrder.h"
#include "game/ui/spare/GaugeHandler.h"
#include "game/ui/spare/ScrollPage.h"
#include "game/ui/spare/SplineFollowers.h"
#include "game/ui/spare/SpriteCollection.h"

using namespace Engine;

namespace
{

class KitWidgetsTest : public ScreenTest
{
protected:
    /// On a canvas of its own, of order 30.
    Node& Make(const std::string& xml)
    {
        // The canvas sits on a wrapper node and the caller gets the wrapper's first child, so the
        // XML should have a single root: a second one would be built but not returned.
        const std::string whole = R"(<node><Canvas sortingLayer="Front" sortingOrder="30"/>)" + xml + "</node>";
        const Ref<Node> made = Template::Read(whole, "test")->Make(world);
        // A problem reported while the template is read fails the calling test, so a misspelt
        // field does not pass as a default.
        EXPECT_EQ(Template::TakeProblems(), std::vector<std::string>());
        return made->Child(0);
    }
    static Vector2 OnScreen(const Node& node) { return Camera::Main()->WorldToScreen(node.Position()); }
};

struct KitPrize : Object
{
    DESCRIBE(KitPrize, void, count)

public:
    int count = 0;
};
// Can hold another prize, or itself, which lets the JSON test build a reference cycle.
struct KitChest : KitPrize
{
    DESCRIBE(KitChest, KitPrize, inner)

public:
    ::Utility::AnyKindOf<KitPrize> inner;
};
REGISTER(KitPrize)
REGISTER(KitChest)

struct KitOffer
{
    // Covers three cases for the writer: a date, an optional that may be empty, and a prize whose
    // real kind is known only at run time.
    DESCRIBE_RECORD(KitOffer, until, note, prize)
    DateTime until;
    std::optional<std::string> note;
    ::Utility::AnyKindOf<KitPrize> prize;
};

TEST_F(KitWidgetsTest, StoredJsonKeepsDeclaredKindsAndMakesNoOthers)
{
    using Helper = ::Utility::SerializeHelper;
    const Ref<KitChest> chest = New<KitChest>();
    chest->count = 3;
    // The chest now contains itself. The expected text below has no "inner", so the writer drops
    // the reference instead of following it round for ever. The empty note is likewise left out
    // rather than written as null.
    chest->inner.object = chest;
    const KitOffer offer{DateTime(2026, 3, 5, 7, 8, 0, DateTime::Kind::Utc), {}, {chest}};
    Helper::SaveJson("offer", offer);
    EXPECT_EQ(WriteJson(ParseJson(*Helper::Serialize(offer))),
              R"({"until":"2026-03-05T07:08:00Z","prize":{"$type":"KitChest","count":3}})");
    // Undoes the cycle, so that the chest no longer refers to itself when the test ends.
    chest->inner = {};

    const auto read = Helper::LoadJson<KitOffer>("offer");
    EXPECT_EQ(read.until, offer.until);
    EXPECT_EQ(dynamic_cast<KitChest&>(*read.prize.object).count, 3);
    EXPECT_FALSE(Helper::LoadJson<std::optional<KitOffer>>("never stored"));
    // Four kinds of bad input: a type that is not a prize, a type that is not a string, a date
    // that cannot be read, and JSON that breaks off. The optional comes back empty for each of
    // them, and nothing is thrown.
    for (const char* text : {R"({"prize":{"$type":"Camera"}})", R"({"prize":{"$type":7}})", R"({"until":"soon"})", "{"})
        EXPECT_FALSE(Helper::Deserialize<std::optional<KitOffer>>(text)) << text;
    EXPECT_EQ(SpriteCollection::GetSprite("Coin").Get(), Sprite::Named("Coin").Get());
    EXPECT_FALSE(SpriteCollection::GetSprite("Panel"));
}

// The wait goes by the written length and ignores the speed. "hit" is 0.49 s long, or 29.4 frames,
// so it is unfinished after 29 frames and finished after 32; at double speed it would be over by
// frame 15. The idle wait adds the one second of "idle": 1.49 s is about 89 frames, which lies
// between the checks at 88 and 92.
TEST_F(KitWidgetsTest, ClipsAreAwaitedForTheirWrittenLength)
{
    Animation& animation = Make("<node/>").Add<Animation>();
    animation.SetFile(AnimatorFile::Read(R"(<animator><state name="hit" length="0.49" speed="2" next="idle"/>
        <state name="idle" length="1" loop="true"/></animator>)",
                                         "test"));
    const Task<> clip = ::Utility::AnimatorExtension::WaitForCurrentClip(animation),
                 idle = ::Utility::AnimatorExtension::WaitUntilIdleClip(animation);
    Step(29);
    EXPECT_FALSE(clip.IsDone());
    Step(3);
    EXPECT_TRUE(clip.IsDone());
    Step(56);
    EXPECT_FALSE(idle.IsDone());
    Step(4);
    EXPECT_TRUE(idle.IsDone());
}

// Here the first clip ends in the very frame in which its wait ends, and "idle" takes over at
// once. The wait must pick up that second clip too: 0.5 s and 1 s make 90 frames, so it is open at
// 85 and done at 95.
TEST_F(KitWidgetsTest, TheClipThatFollowsInTheSameFrameIsAwaitedToo)
{
    Animation& animation = Make("<node/>").Add<Animation>();
    animation.SetFile(AnimatorFile::Read(
        R"(<animator><state name="hit" length="0.5" next="idle"/><state name="idle" length="1" loop="true"/></animator>)", "test"));
    const Task<> idle = ::Utility::AnimatorExtension::WaitUntilIdleClip(animation);
    Step(85);
    EXPECT_FALSE(idle.IsDone());
    Step(10);
    EXPECT_TRUE(idle.IsDone());
}

TEST_F(KitWidgetsTest, SelfAnimationsKeepTheirTimes)
{
    // Each row is a component, the frames to run and the scale expected then. The rows for
    // Clicking show a pause and a cycle: still 1 at frame 29, 0.85 at frame 42, and 0.85 again 54
    // frames later. InfiniteScaler is at 1.1 after 45 frames and back at 1 after 90.
    const struct
    {
        const char* component;
        int frames;
        float scale;
    } cases[] = {{"<Image/><Clicking/>", 29, 1},
                 {"<Image/><Clicking/>", 42, 0.85f},
                 {"<Image/><Clicking/>", 42 + 54, 0.85f},
                 {"<Embossing/>", 90, 1.1f},
                 {R"(<Embossing count="1" duration="0.2"/>)", 30, 1},
                 {"<InfiniteScaler/>", 45, 1.1f},
                 {"<InfiniteScaler/>", 90, 1},
                 {"<ScaleOnActivate/>", 0, 0},
                 {"<ScaleOnActivate/>", 16, 1}};
    for (const auto& one : cases)
    {
        Node& node = Make(fmt::format("<node>{}</node>", one.component));
        Step(one.frames);
        EXPECT_NEAR(node.Scale().x, one.scale, 0.005) << one.component << " after " << one.frames;
        // Switched off in the middle of its animation, the component has 20 frames to let go of
        // whatever it holds.
        node.SetActive(false);
        Step(20);
        ExpectNothingHeld();
    }
}

// The panel comes in from the left and leaves downwards, so the two directions are read from
// separate fields. The top strip starts higher by its own height of 200 and stands at 0 once the
// panel has gone. The curtain has an alpha of 0.8 eleven frames into the way out and reaches 0 by
// frame 25.
TEST_F(KitWidgetsTest, APanelSlidesInAndOutAndTheCurtainFades)
{
    Node& popup =
        Make(R"(<node><CustomSlideAnimation curtain="Curtain" root="Panel" topSlideRoot="Top" inDirection="LEFT" outDirection="DOWN"/>
        <node name="Curtain"><Image/></node><node name="Panel"/><node name="Top" size="720 200"/></node>)");
    const Task<> in = popup.Get<CustomSlideAnimation>()->AnimationIn();
    EXPECT_NEAR(popup.Find("Panel")->AnchoredPosition().x, -864, 0.01);
    EXPECT_EQ(popup.Find("Top")->AnchoredPosition().y, 200);
    Step(25);
    EXPECT_TRUE(in.IsDone());
    const Image& curtain = *popup.GetBelow<Image>();
    const Task<> out = popup.Get<CustomSlideAnimation>()->AnimationOut();
    Step(11);
    EXPECT_FLOAT_EQ(curtain.GetColor().a, 0.8f);
    Step(14);
    EXPECT_TRUE(out.IsDone());
    EXPECT_EQ(curtain.GetColor().a, 0);
    EXPECT_NEAR(popup.Find("Panel")->AnchoredPosition().y, -1280, 0.01);
    EXPECT_EQ(popup.Find("Top")->AnchoredPosition().y, 0);

    FadeOutHelper::Show().Start();
    // The fade is still showing after 185 frames and over after 200, so it lasts a little more
    // than three seconds.
    Step(185);
    EXPECT_TRUE(FadeOutHelper::IsShowing);
    Step(15);
    EXPECT_FALSE(FadeOutHelper::IsShowing);
}

TEST_F(KitWidgetsTest, AButtonShrinksOnceAndStillClicks)
{
    // Both components must behave alike. The finger stays down for 90 frames, long enough to show
    // that the button shrinks to 0.94 once and does not go on shrinking.
    for (const char* feel : {"ButtonScaleTransition", "ButtonTweener"})
    {
        Node& button = Make(fmt::format(R"(<node size="200 100"><Image/><Button/><{}/></node>)", feel));
        int clicks = 0;
        button.Get<Button>()->Clicked.Add([&] { ++clicks; });
        Input::Press(OnScreen(button));
        Step(90);
        EXPECT_NEAR(button.Scale().x, 0.94f, 1e-4) << feel;
        Input::Release(OnScreen(button));
        Step(90);
        EXPECT_NEAR(button.Scale().x, 1, 1e-4) << feel;
        EXPECT_EQ(clicks, 1) << feel;
        button.DestroyNow();
    }

    Node& large = Make(R"(<node size="200 100"><Image/><Button/><ButtonTweener tweenDuration="0"/></node>)");
    // The shrink is relative to the size set here: 1.5 x 0.94 = 1.41, and letting go returns to
    // 1.5 rather than to 1. With a duration of 0 one frame is enough.
    large.Get<ButtonTweener>()->ChangeScale(1.5f);
    Input::Press(OnScreen(large));
    Step();
    EXPECT_NEAR(large.Scale().x, 1.41f, 1e-4);
    Input::Release(OnScreen(large));
    Step();
    EXPECT_NEAR(large.Scale().x, 1.5f, 1e-4);
    large.DestroyNow();

    Node& button = Make(R"(<node size="200 100"><Image/><Button/><ButtonScaleTransition tweenDuration="0"/></node>)");
    Input::Press(OnScreen(button));
    Step();
    EXPECT_EQ(button.Scale().x, 0.94f);
    // The finger slides off the button without being lifted, and that alone has to bring the size
    // back.
    Input::Move({});
    Step();
    EXPECT_EQ(button.Scale().x, 1);
    Input::Release({});
    // A button that cannot be used must not react to the press at all, so its scale stays at 1.
    button.Get<Button>()->SetInteractable(false);
    Input::Press(OnScreen(button));
    Step(3);
    EXPECT_EQ(button.Scale().x, 1);
}

TEST_F(KitWidgetsTest, AKitButtonKeepsItsSizeWhateverHappensUnderTheFinger)
{
    Node& button = Make(R"(<node use="BlueButton"/>)");
    button.SetScale(0.5f);
    button.Get<Button>()->Clicked.Add([&] { button.SetActive(false); });
    // Twice the click handler hides the button during the release, and the third time the button
    // is greyed while the finger is down. Both cut the way back short. The size must still return
    // to 0.5, or the next press would start from a smaller one and miss 0.5 x 0.94 = 0.47.
    for (const bool isGreyed : {false, false, true})
    {
        Input::Press(OnScreen(button));
        Step(10);
        EXPECT_NEAR(button.Scale().x, 0.47f, 1e-4);
        button.Get<Button>()->SetInteractable(!isGreyed);
        Input::Release(OnScreen(button));
        Step(10);
        button.SetActive(true);
        EXPECT_NEAR(button.Scale().x, 0.5f, 1e-4) << isGreyed;
    }
}

TEST_F(KitWidgetsTest, AGreyButtonCallsItsHandlerOrNothing)
{
    Node& node = Make(R"(<node use="BlueButton"><ButtonColorChanger button="." buttonImage="." texts="Label"/></node>)");
    auto& changer = *node.Get<ButtonColorChanger>();
    const Text& label = *node.GetBelow<Text>();
    const Color own = label.OutlineColor();
    changer.SetEnabled(false, [] { Say("first"); });
    // A later handler replaces the earlier one, so the tap says "second" and nothing else.
    changer.SetEnabled(false, [] { Say("second"); });
    Tap(node);
    EXPECT_EQ(Told(), "second ");
    EXPECT_EQ(node.Get<Image>()->GetSprite()->Name(), "btn_long_gray");
    EXPECT_NE(label.OutlineColor(), own);
    // Without a handler the call also drops the one set before, and a tap on the grey button then
    // does nothing.
    changer.SetEnabled(false);
    Tap(node);
    EXPECT_EQ(Told(), "");
    // Enabling brings back the button's own sprite and the outline colour that the label had
    // before it was first greyed.
    changer.SetEnabled(true);
    EXPECT_EQ(node.Get<Image>()->GetSprite()->Name(), "ButtonBlue");
    EXPECT_EQ(label.OutlineColor(), own);
}

// The amounts are chosen so that the sum tells which entries ran. The two entries under "a" emit
// 1, 2 and 4, which makes 7; had "b" run as well, the count would be 17. The particles do not
// start by themselves, so nothing else adds to it.
TEST_F(KitWidgetsTest, AnimationEventsReachEveryEntryOfTheirKey)
{
    Node& node = Make(R"xml(<node><Particles playOnEnable="false"/><AnimationEventInvoker>
        <additionalCallbacks key="a" callback="Emit(1)"/><additionalCallbacks key="b" callback="Emit(10)"/>
        <additionalCallbacks key="a" callback="Emit(2), Emit(4)"/></AnimationEventInvoker></node>)xml");
    node.Get<AnimationEventInvoker>()->InvokeAdditionalEvent("a");
    EXPECT_EQ(node.Get<Particles>()->Count(), 7);
}

TEST_F(KitWidgetsTest, HiddenPartsComeBackFromWhereTheyAre)
{
    Node& bar =
        Make(R"(<node pos="0 50"><UIHideComponent/><TweenAnimation to="0 600" isRelative="true" duration="1" ease="Linear"/></node>)");
    // Restoring what was not hidden must leave the bar where it is.
    UIHideController::RestoreUI();
    UIHideController::HideUI();
    Step(30);
    UIHideController::RestoreUI();
    Step(10);
    // The bar moves 600 in a second, or 10 a frame. Thirty frames of hiding take it from 50 to
    // 350, and ten frames of coming back take it to 250. It returns from where it had got to,
    // without first jumping to the far end at 650.
    EXPECT_NEAR(bar.AnchoredPosition().y, 250, 0.01);
    Step(60);
    EXPECT_EQ(bar.AnchoredPosition().y, 50);
    UIHideController::HideUI();
    Step(90);
    EXPECT_EQ(bar.AnchoredPosition().y, 650);
}

TEST_F(KitWidgetsTest, EffectsMoveTheirOwnMaterialsAndFallOverTheScreen)
{
    Node& all = Make(R"(<node><ChristmasSnowEffectHandler effectRoot="Snow"/><node name="Snow"/><node name="Petals" use="BGFlower"/>
        <node name="Cup" pos="0 300" size="300 300" active="false"><Image sprite="IconTrophy" material="Gleam"/><TrophyShineHandelr/></node>
        <node name="Sweep" size="500 100" active="false"><Image sprite="ButtonBlue" mode="Sliced" material="Stream"/>
          <UVStreamController02 TextureName="_StreamTex" xoffsetStart="1" xoffsetEnd="0" ySpeedDefault="0" refStrength="0.5"/></node>
        <node name="Scroll" pos="0 -150" size="500 60" active="false"><Image sprite="BarFill" mode="Filled" fill="0.7" material="Stream"/>
          <UVStreamMain TextureName="_StreamTex"/></node>
        <node pos="0 -330" size="120 100"><node><SpriteMask sprite="MaskPixel"/><SpriteMaskScaler/></node>
          <node size="200 200"><Image sprite="block_r" material="MaskSprite3"/></node></node>
        <node pos="0 -480" size="600 100"><Text text="Marzipan Meadow" style="Title"/><GameArchText/></node></node>)");
    // Asked for twice, the snow must still be there once, which the child count below checks.
    for (int i = 0; i < 2; ++i) all.Get<ChristmasSnowEffectHandler>()->SetSnowEffect(SortingLayer::Front, 7);
    // Ten seconds in large steps give the falling effects time to spread over the screen.
    for (int i = 0; i < 40; ++i) Program::Step(0.25f);
    Step();
    EXPECT_EQ(all.Find("Snow")->ChildCount(), 1);
    EXPECT_EQ(all.Find("Snow")->GetBelow<Particles>()->SortingOrder(), 7);

    // These three are woken only now, so their movement starts at zero and not ten seconds in.
    for (const char* name : {"Cup", "Sweep", "Scroll"}) all.Find(name)->SetActive(true);
    // The horizontal offset of a texture is read from the red component of a material property.
    const auto offset = [&](const char* name, const char* property)
    { return all.Find(name)->Get<Image>()->GetMaterial()->GetColor(property).r; };
    Step(30);
    Shoot("KitEffects");
    // After half a second "Sweep" is halfway from 1 to 0, and "Scroll" has moved by 0.25.
    EXPECT_NEAR(offset("Cup", "_MainTex2"), 0, 0.1);
    EXPECT_NEAR(offset("Sweep", "_StreamTex"), 0.5, 0.05);
    EXPECT_NEAR(offset("Scroll", "_StreamTex"), 0.25, 0.05);
    Step(45);
    EXPECT_NEAR(offset("Sweep", "_StreamTex"), -0.01, 0.011); // it rests at the first value past its end
    // Both moving images use "Stream", yet the named material itself is unchanged: each of them
    // moves a material of its own, so they do not disturb one another.
    EXPECT_EQ(Material::Named("Stream")->GetColor("_StreamTex").r, 0);
}

TEST_F(KitWidgetsTest, ATitleArchesAroundTheMiddlesOfItsLetters)
{
    // Builds the same title with or without the arch and returns its laid-out letters, so that
    // corners can be compared letter by letter.
    const auto letters = [&](const char* arch)
    {
        const Node& title = Make(fmt::format("<node size='600 100'><Text text='ABC' size='60'/>{}</node>", arch));
        Step();
        return title.Get<Text>()->Characters();
    };
    const auto straight = letters(""), bent = letters("<GameArchText/>");
    const auto between = [](Vector2 a, Vector2 b) { return (a + b) / 2; };
    // Corners 0 and 2 lie opposite each other, so halfway between them is the middle of a letter.
    // Taken from the first letter to the last, the same sum gives the middle of the whole title.
    const Vector2 center = between(straight[0].corners[0], straight[2].corners[2]);
    const Vector2 pivot = GameArchText::GetRotatedPosition(center, between(straight[0].corners[0], straight[0].corners[2]), 30);
    // The first letter must turn by 30 around the pivot found from its own middle. Its bent corner
    // is compared with the straight corner turned by the same helper.
    EXPECT_LT((Vector2(bent[0].corners[0]) - GameArchText::RotatePoint(straight[0].corners[0], pivot, 30)).Length(), 0.01f);
}

TEST_F(KitWidgetsTest, SplinesKeepTheirHandlesAndSpaceCopiesByLength)
{
    Node& node = Make(R"(<node><BezierSpline points="0 0, 10 0, 20 0, 300 0"/><node name="Dot"/>
        <node name="Row"><SplineDecorator spline=".." frequency="3" items="../Dot"/></node>
        <node name="Bee"><SplineWalker spline=".." mode="PingPong"/></node></node>)");
    Node& row = *node.Find("Row");
    row.Get<SplineDecorator>()->Build();
    ASSERT_EQ(row.ChildCount(), 3);
    // The handles are bunched near the start, so at half the parameter the curve is only at x = (3
    // x 10 + 3 x 20 + 300) / 8 = 48.75. The second copy is expected at 150, which shows that
    // copies are spaced by length along the curve.
    for (int i = 0; i < 3; ++i) EXPECT_NEAR(row.Find(fmt::format("Dot_{}", i))->Position().x, 150 * i, 1);
    Step(75);
    EXPECT_NEAR(node.GetBelow<SplineWalker>()->Progress(), 0.75, 1e-3);

    BezierSpline& spline = *node.Get<BezierSpline>();
    spline.AddCurve();
    // Point 3 is where the two curves meet, with points 2 and 4 as its handles. Aligned turns the
    // opposite handle into line but keeps its length, here 50. Mirrored takes over the length too,
    // so it ends up 10 below the joint, as point 2 is 10 above it.
    spline.SetControlPointMode(3, BezierControlPointMode::Aligned);
    spline.SetControlPoint(2, {300, 10});
    EXPECT_EQ(spline.GetControlPoint(4), Vector3(300, -50));
    spline.SetControlPointMode(3, BezierControlPointMode::Mirrored);
    EXPECT_EQ(spline.GetControlPoint(4), Vector3(300, -10));
    spline.SetLoop(true);
    // In a loop the last point and the first are one place, so moving point 6 moves the start from
    // 0, 0 to 5, 5. The handle next to the start goes along, from 10, 0 to 15, 5.
    spline.SetControlPoint(6, {5, 5});
    EXPECT_EQ(spline.GetPoint(0), spline.GetPoint(1));
    EXPECT_EQ(spline.GetControlPoint(1), Vector3(15, 5));
    // With both curves removed there is no curve left to ask, and GetPoint throws instead of
    // returning some position.
    spline.RemoveCurve();
    spline.RemoveCurve();
    EXPECT_THROW(spline.GetPoint(0), std::out_of_range);
}

TEST_F(KitWidgetsTest, SafeAreasMoveTheEdgesThatTheyName)
{
    // The safe area leaves out 20 at the bottom and 44 at the top.
    Screen::SetSafeArea({0, 20, 720, 1280 - 20 - 44});
    // Each row gives how far the bottom and top edges move. The expected shifts are 0.8 of the
    // insets: 44 gives 35.2 and 20 gives 16. Move shifts both edges alike. Plain Expand shares the
    // growth by the pivot of 0.25, so 35.2 becomes 8.8 below and 26.4 above. With Offset a single
    // edge moves, and a sensitivity of 0.5 halves 16 to 8.
    const std::tuple<const char*, float, float> cases[] = {
        {R"(type="Move")", -35.2f, -35.2f},
        {R"(type="Move" move="DownNotch")", 16, 16},
        {R"(type="Expand")", -8.8f, 26.4f},
        {R"(type="Expand" targetValue="Offset")", -35.2f, 0},
        {R"(type="Expand" targetValue="Offset" move="DownNotch")", 0, 16},
        {R"(type="Shrink" targetValue="Offset")", 0, -35.2f},
        {R"(type="Shrink" targetValue="Offset" move="DownNotch" sensitivity="0.5")", 8, 0}};
    for (const auto& [fields, bottom, top] : cases)
    {
        Node& node = Make(fmt::format(R"(<node size="100 100" pivot="0.5 0.25"><SimpleSafeArea {}/></node>)", fields));
        SimpleSafeArea::ApplyForceAll();
        // A height of 100 with the pivot at a quarter puts the untouched edges at -25 and 75.
        EXPECT_NEAR(node.LocalPosition().y + node.LocalRect().y, -25 + bottom, 1e-3) << fields;
        EXPECT_NEAR(node.LocalPosition().y + node.LocalRect().Top(), 75 + top, 1e-3) << fields;
    }
}

TEST_F(KitWidgetsTest, ATallScreenGetsBarsAndLargerPictures)
{
    Screen::SetSize({400, 1000});
    camera.GetNode().Add<CameraLetterboxSetter>();
    Step();
    // On 400 by 1000 the picture keeps 866.7 of the height, and the rest is split into equal bars
    // of 66.7 above and below.
    EXPECT_NEAR(camera.Viewport().height, 0.8667, 1e-4);
    EXPECT_NEAR(camera.Viewport().y, 0.0667, 1e-4);
    // The screen's ratio is 0.4. One picture has 0.2 and the other 0.8, so they differ from it by
    // a factor of 2 in opposite directions, and both must grow by 2 instead of one of them
    // shrinking.
    for (const char* size : {"20 100", "80 100"})
        EXPECT_FLOAT_EQ(Make(fmt::format(R"(<node><ScaleGrowerByAspectRatio originImageSize="{}"/></node>)", size)).Scale().x, 2);
}

TEST_F(KitWidgetsTest, OrdersFollowTheCanvasAround)
{
    Node& node = Make(R"(<node><Canvas/><SortingOrderAutoUpdate/><CanvasUpdateChildrenOrder orderedChildren="A, B, C"/>
        <node name="A"><Image/></node><node name="B"><SortingGroup/><SortingOrderAutoUpdate/></node><node name="C"><Canvas/></node></node>)");
    // Switching off and on sends the components through enabling once more before the orders are
    // read.
    node.SetActive(false);
    node.SetActive(true);
    EXPECT_EQ(node.Get<Canvas>()->SortingOrder(), 130);
    // The node itself lands at 130, 100 above the outer canvas at 30. "A" and "C" get 10 and 30
    // more by their places in the list. "B" updates its own order as well and ends at 231, not at
    // the 150 its place would give. The layer is that of the outer canvas for all three.
    for (const auto& [name, order] : {std::pair("A", 140), {"B", 231}, {"C", 160}})
    {
        EXPECT_EQ(node.Find(name)->Get<Sorted>()->SortingOrder(), order);
        EXPECT_EQ(node.Find(name)->Get<Sorted>()->GetSortingLayer(), SortingLayer::Front);
    }
}

TEST_F(KitWidgetsTest, ParticlesCanBeLiftedOverThePictures)
{
    Node& node = Make(R"(<node><Canvas sortingLayer="Front" sortingOrder="40"/><SortingOrderSetter/>
        <node name="Dust"><Particles sortingOrder="2"/></node><node name="Picture"><Image/></node></node>)");
    node.Get<SortingOrderSetter>()->SetSortingOrders();
    // The particles' own 2 is kept and added to the canvas order of 40 and a lift of 100. The
    // picture is left at 0.
    EXPECT_EQ(node.Find("Dust")->Get<Sorted>()->SortingOrder(), 142);
    EXPECT_EQ(node.Find("Picture")->Get<Sorted>()->SortingOrder(), 0);
}

TEST_F(KitWidgetsTest, PagesTurnByFlickAndByDragAlsoFromAListInside)
{
    // Each page holds a tall list that scrolls by itself, and passes on to the outer view, two
    // nodes up, what is meant for the pages.
    std::string pages;
    for (int i = 0; i < 4; ++i)
        pages += R"(<node size="600 800"><Image/><ScrollView content="List"/><SecondScrollRect otherScrollRect="../.."/>
            <node name="List" size="600 3000"/></node>)";
    Node& view = Make(R"(<node size="600 800"><ScrollView content="Pages" isHorizontal="true" isVertical="false"/><ScrollPage/>
        <node name="Pages">)" +
                      pages + "</node></node>");
    ScrollPage& book = *view.Get<ScrollPage>();
    Step();
    // The listeners are added after the first frame, so the page shown at the start is not
    // reported.
    book.onAppearPage.Add([](int index, Node&) { Say(fmt::format("+{}", index)); });
    book.onDisappearPage.Add([](int index, Node&) { Say(fmt::format("-{}", index)); });
    book.onMoveTo.Add([](int index) { Say(fmt::format(">{}", index)); });
    const auto drag = [&](Vector2 by, int frames)
    {
        Drag({360, 640}, by, frames);
        // The page has 90 frames to come to rest, so that its last events are in before they are
        // read.
        Step(90);
        return Told();
    };
    EXPECT_EQ(book.CurrentIndex(), 1);
    // A slow drag of 100 shows page 2 for a moment and falls back to 1. The same distance in 5
    // frames is a flick and turns the page. A slow drag of 350 turns it too, being more than half
    // of the 600 width. On the last page a flick has nowhere to go and reports nothing.
    EXPECT_EQ(drag({-100, 0}, 30), "+2 >1 -2 ");
    EXPECT_EQ(drag({-100, 0}, 5), "+2 >2 -1 ");
    EXPECT_EQ(drag({-350, 0}, 60), "+3 >3 -2 ");
    EXPECT_EQ(drag({-100, 0}, 5), "");
    EXPECT_EQ(view.Find("Pages")->Child(3).Position().x, 0);
    // A mostly upright drag belongs to the list inside: no page event comes, and the list itself
    // has moved.
    EXPECT_EQ(drag({20, 200}, 30), "");
    EXPECT_GT(view.Find("Pages")->Child(3).Child(0).LocalPosition().y, 100);
}

// Takes its type from its place among its siblings, so the three tabs are 0, 1 and 2 in the order
// of the XML.
class KitTab : public Q7NModule::Tab
{
    DESCRIBE(KitTab, Q7NModule::Tab)
    Q7NModule::TabType GetTabType() const override { return Q7NModule::TabType(GetNode().SiblingIndex()); }
};
class KitSwiper : public Q7NModule::TabSwiper
{
    DESCRIBE(KitSwiper, Q7NModule::TabSwiper)
    Q7NModule::TabSwiperType GetTabSwiperType() const override { return Q7NModule::TabSwiperType(77, "Kit"); }
};
REGISTER(KitTab)
REGISTER(KitSwiper)

TEST_F(KitWidgetsTest, TabsTurnByThemselvesUntilTheyAreToStop)
{
    const std::string tab = "<node><Canvas/><KitTab/></node>";
    auto& swiper = *Make(R"(<node size="600 800"><KitSwiper tabParent="Tabs"/><node name="Tabs">)" + tab + tab + tab + "</node></node>")
                        .Get<KitSwiper>();
    swiper.Initialize(Q7NModule::TabType(0));
    Step(30);
    // Added after the swiper has settled on tab 0, so only the turns made later are written down.
    swiper.onDidGoToTab.Add([](const Q7NModule::TabInfo& info) { Say(std::to_string(info.index)); });
    // Without looping the turner goes from 0 to 1 and 2 and stops there, although five seconds
    // would allow more turns.
    std::optional<AutoTabSwipeManager> turner(std::in_place, swiper, 0.5f, 0.f, false);
    turner->Begin();
    Step(300);
    EXPECT_EQ(Told(), "1 2 ");
    // Now it loops, starting from tab 2, where the first run ended. Each turn writes two
    // characters, so the stop condition holds after the fourth, when "0 1 2 0 " has reached 8.
    turner.emplace(swiper, 0.5f, 0.f, true, [] { return told.size() >= 8; }).Begin();
    Step(300);
    EXPECT_EQ(Told(), "0 1 2 0 ");
    turner.emplace(swiper, 0.5f, 0.f, true, [] { return false; }).Begin();
    Step(10);
    // Destroyed after 10 frames, before the first half second is up, the turner must not turn
    // another tab or keep anything held.
    turner.reset();
    Step(60);
    EXPECT_EQ(Told(), "");
    ExpectNothingHeld();
}

TEST_F(KitWidgetsTest, GaugesMapTheirValuesAndArriveHoweverTheyEnd)
{
    Node& node = Make(
        R"(<node><Image mode="Filled" fill="0"/><Gauge gaugeMask="." minValue="0.1" maxValue="0.9" allowEmptyAndFull="true"/></node>)");
    const Image& mask = *node.Get<Image>();
    // Three of two is more than full and counts as 1. While it moves the fill stays in the range
    // up to 0.9, and allowEmptyAndFull lets a full gauge end at 1.
    node.Get<Gauge>()->UpdateGauge(3, 2);
    Step(29);
    EXPECT_NEAR(mask.Fill(), 0.9, 0.01);
    // A new value makes the running movement arrive at once, hence the exact 1. Switching the node
    // off does the same for the second one: 0.1 + 0.25 x 0.8 = 0.3.
    node.Get<Gauge>()->UpdateGauge(0.25f);
    EXPECT_EQ(mask.Fill(), 1);
    node.SetActive(false);
    EXPECT_FLOAT_EQ(mask.Fill(), 0.3f);

    Node& counted =
        Make(R"(<node><Image mode="Filled"/><GaugeWithText fillImage="." gaugeText="Count"/><node name="Count"><Text/></node></node>)");
    // A maximum of 0 must not be divided by: the gauge is empty and reads "0/0".
    counted.Get<GaugeWithText>()->UpdateGauge(5, 0, true).Start();
    EXPECT_EQ(counted.Get<Image>()->Fill(), 0);
    EXPECT_EQ(counted.Child(0).Get<Text>()->GetText(), "0/0");

    Node& bar = Make(
        R"(<node size="400 40"><Image mode="Filled"/><GaugeHandler gaugeForeground="." gaugeIndicator="Mark"/><node name="Mark"/></node>)");
    GaugeHandler& handler = *bar.Get<GaugeHandler>();
    // The mark sits at 0.02 x 400 = 8. It shrinks near both ends in step with the distance: 0.02
    // from the end gives a scale of 0.5, and 0.01, as at 0.99 below, gives 0.25.
    handler.UpdateGauge(0.02f);
    EXPECT_FLOAT_EQ(bar.Child(0).AnchoredPosition().x, 8);
    EXPECT_NEAR(bar.Child(0).Scale().x, 0.5, 1e-4);
    handler.UpdateGauge(0.62f);
    // No frame has passed, yet the call itself has already moved the fill from 0.02 to 0.12.
    EXPECT_NEAR(handler.FillAmount(), 0.12, 1e-4);
    // Switching off cuts the movement short. The next update must still start and arrive within 40
    // frames.
    bar.SetActive(false);
    bar.SetActive(true);
    handler.UpdateGauge(0.99f);
    Step(40);
    EXPECT_EQ(handler.FillAmount(), 0.99f);
    EXPECT_NEAR(bar.Child(0).Scale().x, 0.25, 1e-4);
}

TEST_F(KitWidgetsTest, ProgressCountsUnderALockThatEndsWithTheView)
{
    Node& node = Make(R"(<node><ProgressViewWithReward progressBar="." counter="Count" flare="Flare"/><Image mode="Filled"/>
        <ProgressBar barImage="."/><node name="Count"><Text text="1,234/2,000"/><ProgressTextCounter/></node><node name="Flare"/></node>)");
    auto& view = *node.Get<ProgressViewWithReward>();
    const Text& text = *node.GetBelow<Text>();
    // The counter starts from the text already there, reading the number before the slash without
    // its comma.
    EXPECT_EQ(node.GetBelow<ProgressTextCounter>()->Value(), 1234);
    // A goal of 0 is shown as a finished "1/1".
    view.UpdateBarAsync(3, 0, 0).Start();
    EXPECT_EQ(text.GetText(), "1/1");
    view.UpdateBarAsync(15, 10, 0.5f).Start();
    // The reward is asked for at the same time as the bar but waits for it: the bar takes the
    // first 30 frames, so the flare is lit at frame 31 and gone at 62. Fifteen of ten is shown as
    // "10/10".
    view.ShowRewardAsync(0.5f, false).Start();
    EXPECT_TRUE(Q7NModule::Core::ScreenMultiLock::IsLock());
    Step(31);
    EXPECT_EQ(text.GetText(), "10/10");
    EXPECT_TRUE(node.Find("Flare")->IsActive());
    Step(31);
    EXPECT_FALSE(node.Find("Flare")->IsActive());
    view.UpdateBarAsync(5, 10, 0.5f).Start();
    // The view is destroyed while its bar is still moving. The lock has to end with it, or the
    // screen would stay locked with nobody left to open it.
    node.DestroyNow();
    Step(2);
    EXPECT_FALSE(Q7NModule::Core::ScreenMultiLock::IsLock());
}

}
