/*
 * Exercises the small helpers for grids, meshes, pictures, chance, rewards and messages, then the
 * components that need a scene. The first group calls plain functions and compares exact numbers,
 * while ToolkitScene builds its components from XML and moves them on with steps, drags and key
 * presses. Several helpers keep their state in statics, the store or the calendar, so within a
 * case the order of calls matters: a claim or an elapsed day changes what the next call answers.
 */
#include "engine/core/Calendar.h"
#include "engine/store/Store.h"
#include "tests/Ground.h"
#include "tests/ui_framework/ScreenTest.h"
#include "tools/spare/Chance.h"
#include "tools/spare/DailyReward.h"
#include "tools/spare/GUIAnchor2.h"
#include "tools/spare/InputManager.h"
#include "tools/spare/PageScrollView.h"
#include "tools/toolkit/CellGrid.h"
#include "tools/toolkit/Outlines.h"
#include "tools/toolkit/Pictures.h"
#include "tools/toolkit/PlaneMeshes.h"
#include "tools/toolkit/SceneCameras.h"

#include <gmock/gmock.h>

using namespace Engine;
using namespace Toolkit;
using testing::ElementsAre, testing::UnorderedElementsAre;

namespace
{

const std::vector<Point> ringOfEight{{0, 0}, {1, 0}, {2, 0}, {0, 1}, {2, 1}, {0, 2}, {1, 2}, {2, 2}};

TEST(Toolkit, PointsKnowTheirNeighbours)
{
    const Point middle(5, 5);
    // The last two arguments bound both coordinates: 12 falls to 9 and -3 rises to 0.
    EXPECT_EQ(Point(12, -3, 0, 9), Point(9, 0));
    // On this compass x grows towards W and y towards N. From (5, 5) the point (4, 6) is one less
    // in x and one more in y, hence NE.
    EXPECT_EQ(middle.DirectionTo({8, 5}), CardinalDirection::W);
    EXPECT_EQ(middle.DirectionTo({5, 2}), CardinalDirection::S);
    EXPECT_EQ(middle.DirectionTo({4, 6}), CardinalDirection::NE);
    EXPECT_EQ(middle.DirectionTo(middle), CardinalDirection::None);
    EXPECT_TRUE(Point(2, 2).Adjacent({2, 1}));
    // Only cells that share a side are adjacent; a diagonal neighbour is not.
    EXPECT_FALSE(Point(2, 2).Adjacent({3, 3}));
    EXPECT_EQ(Point(-1, 4).ToString(), "[-1,4]");
}

TEST(Toolkit, GroupsOfCellsAreToldApartAndGoneRound)
{
    const auto groups = [](std::vector<Point> cells, bool use8Way)
    {
        // The 1 marks the given cells and the 0 the rest of a grid of 3 by 3.
        const auto [labels, last] = CellGrid::CreateBitMapFromBlocks(cells, 1, 0, 3, 3).ConnectedComponentLabeling(use8Way);
        std::set<int> found;
        for (const Point cell : cells) found.insert(labels.Grid(cell));
        // Labels must be handed out without exceeding the reported last one, also where two
        // provisional groups were merged.
        EXPECT_EQ(*found.rbegin(), last);
        return found.size();
    };
    EXPECT_EQ(groups({{0, 0}, {1, 1}}, true), 1u);
    EXPECT_EQ(groups({{0, 0}, {1, 1}}, false), 2u);
    EXPECT_EQ(groups({{0, 2}, {2, 2}, {0, 1}, {2, 1}, {0, 0}, {1, 0}, {2, 0}}, false), 1u) << "the arms of a U meet late";

    const CellGrid pair = CellGrid::CreateBitMapFromBlocks({{0, 0}, {1, 0}}, 1, 0, 2, 1);
    // The points are corners of cells, where cell (x, y) lies between (x-1, y-1) and (x, y). Two
    // cells in a row have six corners, and the first is repeated at the end to close the loop,
    // which makes seven.
    EXPECT_THAT(pair.CreateEdgePointsForLabel(1),
                ElementsAre(Point(-1, -1), Point(0, -1), Point(1, -1), Point(1, 0), Point(0, 0), Point(-1, 0), Point(-1, -1)));
    EXPECT_TRUE(pair.CreateEdgePointsForLabel(2).empty());

    std::string printed;
    // The sink is shared by the whole program and the replacement refers to a local string, so the
    // usual one has to be put back before this case ends.
    const auto usual = std::exchange(Log::Sink, [&](LogLevel, std::string_view text) { printed += text; });
    CellGrid::CreateBitMapFromBlocks({{0, 0}, {2, 1}}, 12, 3, 3, 2).Print();
    Log::Sink = usual;
    // The row with the highest y is printed first and the numbers run together: 3, 3, 12 for the
    // cell at (2, 1), then 12, 3, 3 for the one at (0, 0).
    EXPECT_THAT(printed, testing::HasSubstr("3312\n1233\n"));
}

TEST(Toolkit, LinesBecomeRibbonsWhoseTextureRepeatsAWholeNumberOfTimes)
{
    const Ref<FlatMesh> line = CreateLineMesh({{0, 0}, {2, 0}}, 1, 1, false, false, LineOffset::Centered);
    // Each point of the line gives two vertices, the lower one first, so index 3 is the upper
    // corner at the far end.
    const auto corner = [&](size_t i) { return std::tuple(line->vertices[i].position, line->vertices[i].uv); };
    EXPECT_EQ(corner(0), std::tuple(Vector3(0, -0.5f), Vector2(0, 0)));
    EXPECT_EQ(corner(1), std::tuple(Vector3(0, 0.5f), Vector2(0, 1)));
    EXPECT_EQ(corner(3), std::tuple(Vector3(2, 0.5f), Vector2(2, 1)));
    EXPECT_THAT(line->triangles, ElementsAre(0, 3, 2, 0, 1, 3));
    // The repeats are rounded to a whole number and the texture is stretched to fit: a length of
    // 2.4 gets 2 and 2.5 gets 3.
    for (const auto& [length, repeats] : {std::pair(2.4f, 2.f), std::pair(2.5f, 3.f)})
        EXPECT_EQ(CreateLineMesh({{0, 0}, {length, 0}}, 1, 1, false, false, LineOffset::Inner)->vertices.back().uv.x, repeats);

    const Ref<FlatMesh> frame = CreateBoundMeshFromRect({0, 0, 2, 1}, 0.1f, 0.2f, 1, LineOffset::Outer);
    EXPECT_EQ(frame->vertices.size(), 30u);
    EXPECT_NEAR(frame->bounds.x, -0.1f, 0.005f);
    EXPECT_NEAR(frame->bounds.Top(), 1.1f, 0.005f);
}

TEST(Toolkit, AShapeOfCellsIsOutlinedWithItsHoles)
{
    const auto outline = [](const std::vector<Point>& cells)
    { return CreateBoundMeshFromBlocks(cells, {1, 1}, 0.1f, 0.2f, 1, LineOffset::Inner, LineOffset::Inner); };
    const Ref<FlatMesh> one = outline({{0, 0}});
    EXPECT_EQ(one->vertices.size(), 30u);
    // 30 vertices are 15 pairs across the ribbon. Between them lie 14 quads of 6 indices, and 14 *
    // 6 = 84.
    EXPECT_EQ(one->triangles.size(), 84u);

    const Ref<FlatMesh> ring = outline(ringOfEight);
    EXPECT_EQ(ring->vertices.size(), 46u + 30u);
    EXPECT_NEAR(ring->bounds.x, -0.7f, 1e-4f) << "the outer line lies outside";
    // The outer line's 46 vertices come first, so the loop starts with the 30 of the hole.
    // Distances are taken from (1, 1), the centre of the free cell, which reaches 0.5 to either
    // side; a vertex nearer than 0.4 would lie well inside the hole.
    for (size_t i = 46; i < ring->vertices.size(); ++i)
    {
        const Vector3 way = ring->vertices[i].position - Vector3(1, 1);
        EXPECT_GT(std::max(std::abs(way.x), std::abs(way.y)), 0.4f) << "the inner one lies on the cells";
    }
    EXPECT_EQ(outline({{2, 2}})->vertices.size(), 30u) << "what is free at the edge is no hole";
    // No cells at all and a cell with a negative coordinate are both refused, with different
    // exceptions.
    EXPECT_THROW(outline({}), std::invalid_argument);
    EXPECT_THROW(outline({{-1, 0}}), std::out_of_range);
}

TEST(Toolkit, PicturesAreJoinedFromTheTopLeftOn)
{
    const auto plain = [](uint8_t shade) { return Picture{2, 2, std::vector(4, Color32{shade, 0, 0, 255})}; };
    // Filled with 9 beforehand, so that a place the merge neither fills nor clears would show.
    Picture sheet{4, 4, std::vector(16, Color32{9, 9, 9, 9})};
    MergePictures(sheet, {plain(1), plain(2), plain(3)}, 2, 2);
    // Here y grows upwards. The first picture takes x 0 to 1 and y 2 to 3, the second stands to
    // its right and the third begins the lower row. The fourth place has no picture and is
    // cleared.
    EXPECT_EQ(sheet.At(1, 2).r, 1);
    EXPECT_EQ(sheet.At(2, 3).r, 2);
    EXPECT_EQ(sheet.At(0, 1).r, 3);
    EXPECT_EQ(sheet.At(3, 0), Color32());
    // Two columns by two rows hold four pictures; a fifth is an error and is not dropped silently.
    EXPECT_THROW(MergePictures(sheet, std::vector(5, plain(1)), 2, 2), std::invalid_argument);

    Picture large{4, 4, {}}, small{2, 2, std::vector<Color32>(4)};
    for (uint8_t i = 0; i < 16; ++i) large.pixels.push_back({i, 0, 0, 0});
    MergePictures(small, {large}, 1, 1);
    ConvertToNonTransparent(small);
    // Shrinking 4 by 4 to 2 by 2 takes one pixel from each block without averaging: (0, 0), (2,
    // 0), (0, 2) and (2, 2), which are numbers 0, 2, 8 and 10. The alpha of 0 has been raised to
    // 255.
    EXPECT_THAT(small.pixels, ElementsAre(Color32{0, 0, 0, 255}, Color32{2, 0, 0, 255}, Color32{8, 0, 0, 255}, Color32{10, 0, 0, 255}));

    // The bytes run alpha, red, green, blue from the highest down: 80 is 128, FF is 255, 40 is 64
    // and 20 is 32.
    EXPECT_EQ(UIntToColor(0x80FF4020), (Color32{255, 64, 32, 128}));
    EXPECT_EQ(ColorToUInt({255, 64, 32, 128}), 0x80FF4020);
}

TEST(Toolkit, SeededDrawsAreTheSameEverywhere)
{
    MSRandom one(1);
    // These are the first draws of the Microsoft C runtime's rand after srand(1), so a seed gives
    // the same game on other platforms.
    for (const int drawn : {41, 18467, 6334, 26500, 19169}) EXPECT_EQ(one.Next(), drawn);
    // The first draw is 41. A negative bound keeps the remainder positive, 41 % -10 = 1, and an
    // empty range adds the whole draw to its start, 5 + 41 = 46.
    EXPECT_EQ(MSRandom(1).Next(-10), 1);
    EXPECT_EQ(MSRandom(1).Next(5, 5), 46);

    Chance::SetSeed(0);
    EXPECT_EQ(Chance::Rand(5, 5), 5);
    EXPECT_EQ(Chance::Rand(10, 20), 18);
    std::vector<int> visited;
    // Both ends belong to the range and an index comes only once. The order is random, so it is
    // left out of the comparison; returning true lets the walk go on.
    Chance::ExecuteForEachRandomIndex(3, 5, [&](int i)
    {
        visited.push_back(i);
        return true;
    });
    EXPECT_THAT(visited, UnorderedElementsAre(3, 4, 5));
}

TEST(Toolkit, AFeatureReachesDevicesOverSomeDaysAndStays)
{
    Store& store = Store::Main();
    EXPECT_TRUE(IncrementalUpdate::IsActive("at_once", 0)) << "the game is new here";
    store.SetString("installed", "2026-01-01 10:00:00");
    const int days = Chance::GetUniqueIndex(0); // without a window's length the delay is as long as the device makes it
    // With a delay of 0 the feature would be active at once, and the step of days - 1 below would
    // go backwards.
    ASSERT_GT(days, 0);
    EXPECT_FALSE(IncrementalUpdate::IsActive("later", 0));
    // One day short of the delay and then exactly on it: were the device's number 5, the feature
    // would be off after 4 days and on after the fifth. The delay is kept from the first call, so
    // asking with a window of 1 does not shorten it.
    Calendar::Pass(TimeSpan::FromDays(days - 1));
    EXPECT_FALSE(IncrementalUpdate::IsActive("later", 1)) << "the first question settles it";
    Calendar::Pass(TimeSpan::FromDays(1));
    EXPECT_TRUE(IncrementalUpdate::IsActive("later", 0));
    // An installation date that cannot be read gives no answer for good: the feature is off and
    // nothing is stored under its name.
    store.SetString("installed", "no date");
    EXPECT_FALSE(IncrementalUpdate::IsActive("other", 1));
    EXPECT_FALSE(store.HasKey("other"));
}

/// Claims after each of these hours away; 0 where none was to be had.
std::vector<int> Claims(std::initializer_list<double> hours)
{
    std::vector<int> days;
    for (const double away : hours)
    {
        Calendar::Pass(TimeSpan::FromHours(away));
        // The day is asked for only when a reward is due, so that 0 is free to mean that none was.
        const int day = DailyReward::IsRewardDay() ? DailyReward::GetRewardDay() : 0;
        // A day of -1 means that the series is over; marking it must fail.
        if (day != 0) EXPECT_EQ(DailyReward::MarkTodayReward(), day > 0);
        days.push_back(day);
    }
    return days;
}

TEST(Toolkit, ADailyRewardCountsTheDaysThatPassed)
{
    // Exactly 24 hours after the first claim is still too early, and one hour more gives day 2.
    // The next 49 hours hold two whole days, so the count goes from 2 to 4 and day 3 is lost. A
    // further week gives -1.
    EXPECT_THAT(Claims({0, 24, 1, 49, 24 * 7}), ElementsAre(1, 0, 2, 4, -1));
    EXPECT_FALSE(Store::Main().HasKey("VorteqDailyReward-1"));
    DailyReward::isRepeatDailyReward = true;
    // With repeating on, the finished series begins again at day 1 without more time passing.
    EXPECT_THAT(Claims({0}), ElementsAre(1));
}

TEST(Toolkit, ADailyRewardWaitsForWhoStaysAway)
{
    DailyReward::isProgressive = true;
    DailyReward::timeType = DailyReward::TIME_TYPE::DAY_1;
    DailyReward::limit = 3;
    // From noon, 11.9 hours lead to 23:54 and 0.05 more to 23:57, the same date, so nothing is
    // due. Another 0.1 leads to 00:03, a new date, and day 2 is due after only nine minutes. A
    // week away still gives 3, the next in turn, and after the limit of 3 comes -1.
    EXPECT_THAT(Claims({11.9, 0.05, 0.1, 24 * 7, 24}), ElementsAre(1, 0, 2, 3, -1)) << "it is noon at first";
    DailyReward::isRepeatDailyReward = true;
    EXPECT_THAT(Claims({0}), ElementsAre(1));
    // Starting over forgets the earlier claims, for day 2 was claimed above.
    EXPECT_FALSE(DailyReward::HasRecivedReward(2));
}

TEST(Toolkit, MessagesReachListenersWithTheSameArguments)
{
    int heard = 0;
    const auto adds = New<Callback<int>>([&](int by) { heard += by; });
    const auto text = New<Callback<std::string>>([&](const std::string&) { heard = -1; });
    EXPECT_TRUE(Messenger<int>::Broadcast("coins", 1)) << "nobody listens";
    // The same callback may be added twice and is then called twice, which is why the 5 sent below
    // makes 10.
    for (int i = 0; i < 2; ++i) EXPECT_TRUE(Messenger<int>::AddListener("coins", adds));
    // The listener present fixes the argument types of a name; adding, removing or sending with
    // other types is refused and calls nobody.
    EXPECT_FALSE(Messenger<std::string>::AddListener("coins", text));
    EXPECT_FALSE(Messenger<std::string>::RemoveListener("coins", text));
    EXPECT_FALSE(Messenger<>::Broadcast("coins"));
    EXPECT_TRUE(Messenger<int>::Broadcast("coins", 5));
    EXPECT_EQ(heard, 10);
    // Takes away one of the two entries, so the next 5 is added once and makes 15.
    EXPECT_TRUE(Messenger<int>::RemoveListener("coins", adds));
    Messenger<int>::Broadcast("coins", 5, MessengerMode::DONT_REQUIRE_LISTENER);
    EXPECT_EQ(heard, 15);
    EXPECT_TRUE(Messenger<int>::RemoveListener("coins", adds));
    EXPECT_FALSE(Messenger<int>::RemoveListener("coins", adds));

    const auto fails = New<Callback<int>>([](int) { throw std::runtime_error("no purse"); });
    // The failing callback goes in first: listeners are called in the order of adding, and its
    // exception ends the round before the other is reached.
    for (const auto& listener : {fails, adds}) Messenger<int>::AddListener("coins", listener);
    const ExpectedFailure expected("no purse");
    EXPECT_FALSE(Messenger<int>::Broadcast("coins", 5));
    EXPECT_EQ(heard, 15) << "who comes after the failure is not called";

    // An empty callback can be added and removed like another, but a broadcast that meets it
    // returns false.
    EXPECT_TRUE(Messenger<>::AddListener("empty", {}));
    EXPECT_FALSE(Messenger<>::Broadcast("empty"));
    EXPECT_TRUE(Messenger<>::RemoveListener("empty", {}));
}

class ToolkitScene : public ScreenTest
{
protected:
    template <class T> T& Make(const std::string& xml)
    {
        // The node is made under world, so the component returned by reference outlives the local
        // Ref. The step gives it a frame before a case looks at it.
        const Ref<Node> node = Template::Read("<node>" + xml + "</node>", "toolkit")->Make(world);
        Step();
        return *node->GetBelow<T>();
    }
    static constexpr Vector2 middle{360, 640};
};

TEST_F(ToolkitScene, PlanesAndSpotsAreShownByTheRendererBesideThem)
{
    const auto& spot = Make<PlaneRoundSpotObject>("<FlatMeshRenderer/><PlaneRoundSpotObject/>");
    const FlatMesh& disc = *spot.GetNode().Get<FlatMeshRenderer>()->GetMesh();
    // 36 slices need 36 vertices on the rim and one centre, and 36 * 3 = 108 indices. A slice
    // spans 10 degrees, and the first vertex lies half of that, 5 degrees, off the axis.
    EXPECT_EQ(disc.vertices.size(), 37u);
    EXPECT_EQ(disc.triangles.size(), 108u);
    EXPECT_NEAR(disc.vertices[0].position.x, std::sin(5 * Pi / 180), 1e-5f);
    EXPECT_EQ(disc.vertices.back().color, Color());

    auto& ring = Make<PlaneRoundSpotObject>(R"(<FlatMeshRenderer/><PlaneRoundSpotObject divideCount="4" innerRadius="0.5"/>)");
    ring.SetColorOuterBlur({1, 0, 0});
    const FlatMesh& faded = *ring.GetNode().Get<FlatMeshRenderer>()->GetMesh();
    // A ring has two vertices per division, so four divisions use 0 to 7. The last quad joins the
    // pair 6, 7 to the pair 0, 1 and closes the ring; odd numbers are on the outer rim, where the
    // blur takes alpha to 0.
    EXPECT_THAT(std::vector(faded.triangles.end() - 6, faded.triangles.end()), ElementsAre(6, 7, 1, 6, 1, 0));
    EXPECT_EQ(faded.vertices[1].color, Color(1, 0, 0, 0));

    auto& plane = Make<PlaneMeshObject>(R"(<MeshRenderer/><PlaneMeshObject colors="#ff0000, #00ff00, #0000ff, #ffffff"/>)");
    // Fetches the mesh anew at each call, so that it is also right if SetColor puts another in its
    // place.
    const auto solid = [&]() -> const Mesh& { return *plane.GetNode().Get<MeshRenderer>()->GetMesh(); };
    EXPECT_EQ(solid().File().vertices[1].position, Vector3(-1, 1));
    EXPECT_EQ(solid().File().vertices[1].lit.g, 255);
    plane.SetColor({0, 0, 1});
    EXPECT_EQ(solid().File().vertices[1].lit.g, 0);

    const auto& frame =
        Make<ConsistentWidth>(R"(<node scale="3"><FlatMeshRenderer/><BlockOutline rows="#" blockSize="20 20"/><ConsistentWidth/></node>)");
    // The block is 20 wide, so the line adds 3 in local units although its node stands in one
    // scaled by 3.
    EXPECT_FLOAT_EQ(frame.GetNode().Get<FlatMeshRenderer>()->GetMesh()->bounds.width, 23);

    const ExpectedFailure expected("nothing that shows a mesh");
    Make<PlaneMeshObject>("<PlaneMeshObject/>");
}

TEST_F(ToolkitScene, AGestureOverThePlacesCallsWhatIsRegisteredForIt)
{
    Make<InputManager>("<InputManager/>");
    Make<InputPatternManager>("<InputPatternManager/>");
    std::string called;
    const auto corner = New<Callback<>>([&] { called += "corner "; }), other = New<Callback<>>([&] { called += "other "; });
    InputPatternManager::RegisterPattern("123", corner);
    InputPatternManager::RegisterPattern("123", other);
    InputPatternManager::UnRegisterPattern("123", other);
    // The screen of 720 by 1280 is split into nine places of 240 by about 427, numbered from 1.
    // These are the centres of 1 and 3, and the drag between them crosses 2.
    const Vector2 first{120, 213}, last{600, 213};
    Drag(first, last - first, 20);
    EXPECT_EQ(called, "corner ");
    // Ends on place 2, and "12" is not registered; the beginning of a pattern is not enough.
    Drag(first, Vector2(360, 213) - first, 20);
    Drag(first, Vector2(480, 213) - first, 20); // let go between two places
    InputPatternManager::UnRegisterPattern("123", corner);
    Drag(first, last - first, 20);
    EXPECT_EQ(called, "corner ");
}

TEST_F(ToolkitScene, TheBackKeyIsHeardOnceInAWhile)
{
    int escapes = 0;
    Make<InputManager>("<InputManager/>");
    InputManager::onEscape.Add([&] { ++escapes; });
    // Lets the waiting time run out first. Of two presses in a row only one counts, and after
    // another 60 frames the key is heard again.
    Step(60);
    PressBack();
    PressBack();
    EXPECT_EQ(escapes, 1);
    Step(60);
    PressBack();
    EXPECT_EQ(escapes, 2);
}

TEST_F(ToolkitScene, AStripShowsOnePageAndIsPulledToTheNext)
{
    auto& strip = Make<PageScrollView>(R"(
        <Collider size="600 600"/>
        <PageScrollView itemRoot="Pages" items="Pages/A, Pages/B, Pages/C" margin="10"/>
        <node name="Pages"><node name="A"/><node name="B" pos="400 0"/><node name="C" pos="800 0"/></node>)");
    const Node& pages = *strip.GetNode().Find("Pages");
    std::string heard;
    strip.onScrollBegin.Add([&](PageScrollView&) { heard += "begin "; });
    strip.onScroll.Add([&](PageScrollView&) { heard += "scroll "; });
    strip.onScrollEnd.Add([&](PageScrollView&) { heard += "end "; });
    // Empties the log as it is read, so each comparison sees only what came after the one before.
    const auto told = [&] { return std::exchange(heard, {}); };

    // An index beyond the last page is cut to 2, and with no duration the pages jump at once to -2
    // * 400 = -800.
    strip.SetScrollIndex(5, 0);
    EXPECT_EQ(strip.GetScrollIndex(), 2);
    EXPECT_EQ(pages.LocalPosition(), Vector3(-800, 0));
    strip.SetScrollIndex(1, 0);
    EXPECT_EQ(told(), "scroll end scroll end ");

    // The drags build on each other, each starting from the page the last one left. One of 8 is
    // too short to move the strip, 90 moves it but falls back, and 150 turns the page, which adds
    // a second "scroll". On the last page, 150 onwards has nowhere to go.
    const struct
    {
        Vector2 by;
        int page;
        const char* news;
    } drags[]{{{8, 0}, 1, "begin end "},           {{-90, 0}, 1, "begin scroll end "},
              {{0, 200}, 1, "begin scroll end "},  {{-150, 0}, 2, "begin scroll scroll end "},
              {{-150, 0}, 2, "begin scroll end "}, {{150, 0}, 1, "begin scroll scroll end "}};
    for (const auto& [by, page, news] : drags)
    {
        Drag(middle, by);
        // Long enough for the strip to settle, since the position is compared exactly.
        Step(60 * 30);
        EXPECT_EQ(strip.GetScrollIndex(), page) << by.x;
        EXPECT_EQ(pages.LocalPosition(), Vector3(-400.f * float(page), 0)) << by.x;
        EXPECT_EQ(told(), news) << by.x;
    }
    // An index that is too large is cut, but a negative one throws.
    const ExpectedFailure expected("out_of_range");
    Guard([&] { strip.SetScrollIndex(-1, 0); });
}

TEST_F(ToolkitScene, AnAnchoredThingKeepsToItsSideOfAnotherScreen)
{
    const auto placeOf = [&](const char* sides) -> Vector2
    { return Make<GUIAnchor2>(fmt::format("<GUIAnchor2><anchor {}=\"true\"/></GUIAnchor2>", sides)).GetNode().Position(); };
    const auto near = [](Vector2 place, Vector2 expected) { return (place - expected).Length() < 0.01f; };
    const float half = 640; // of the height that the camera shows
    // The layout is meant for 800 by 1200, a ratio of 2/3, and the screen has 0.5625. With the
    // height kept, half the width is 360 where 426.7 was planned, so the thing moves inwards by
    // 66.7. At the top the width counts instead, and the thing moves up by about 118.5.
    EXPECT_TRUE(near(placeOf("left"), {half * (2 / 3.f - 0.5625f), 0}));
    EXPECT_TRUE(near(placeOf("top"), {0, half * (2 / 3.f / 0.5625f - 1)}));
    Screen::SetSize({800, 1200});
    EXPECT_TRUE(near(placeOf("left"), {})) << "for which it was laid out";
}

TEST_F(ToolkitScene, APictureIsTakenAndAVeilFallsInGameTime)
{
    auto& photographer = Make<RenderTextureCamera>(R"(
        <node><Camera view="100 100"/><RenderTextureCamera width="16" height="16"/></node>
        <node size="100 50" pivot="0.5 0"><Image color="#ff0000"/></node>)");
    EXPECT_FALSE(photographer.BuildTexture2D()) << "there is no window";
    ASSERT_TRUE(Window::Open({.width = 64, .height = 64, .isOffscreen = true}));
    const Ref<Texture> picture = photographer.BuildTexture2D();
    // The image stands on its lower edge in the middle of the view, so it fills the upper half of
    // the 16 rows: row 12 is red and row 3 stays transparent.
    EXPECT_EQ(picture->Pixel(8, 12), (Color32{255, 0, 0, 255}));
    EXPECT_EQ(picture->Pixel(8, 3).a, 0);
    // The texture given must have the camera's 16 by 16; one of 8 by 8 is refused.
    EXPECT_FALSE(photographer.BuildTexture2D(*Texture::Create(8, 8)));
    EXPECT_TRUE(photographer.Clear());
    EXPECT_EQ(photographer.GetNode().Get<Camera>()->Layers().bits, ~0u);

    auto& fader = Make<GUISceneFader>("<GUISceneFader fadeColor=\"1 1 1 0\"/>");
    fader.FadeOut(0, 1);
    fader.FadeOut(1, 0.8f);
    Step(30);
    // The second call starts from alpha 0, whatever the first asked for. After 30 of its 60 frames
    // it has reached half of 0.8. The colour is black, not the white from the XML.
    EXPECT_NEAR(fader.FadeColor().a, 0.4f, 0.02f);
    EXPECT_EQ(fader.FadeColor().r, 0);
    Step(31);
    EXPECT_EQ(fader.FadeColor(), Color(0, 0, 0, 0.8f));
}

}
