/*
 * Builds widgets from short pieces of XML, moves them with a simulated finger or mouse and
 * compares places, sizes, colours and callbacks with numbers worked out by hand. Make hangs a
 * piece beneath a shared canvas and lets a frame pass before a test looks at it. TableTest adds a
 * table whose rows come from the shared Pool, and gives them back at its end. The tab classes
 * write their steps as short marks into calls, which Calls() reads and empties. Many tests go
 * through a chain of states, so a later check rests on what the earlier lines left.
 */
#include "tests/ui_framework/ScreenTest.h"

#include "engine/drawing/Opacity.h"
#include "tests/Ground.h"
#include "ui_framework/pools/Pool.h"
#include "ui_framework/spare/HorizontalScrollRectSnap.h"
#include "ui_framework/spare/PavisConvertUtils.h"
#include "ui_framework/spare/ScrollRectLevel.h"
#include "ui_framework/spare/VerticalAutoContent.h"
#include "ui_framework/widgets/ButtonEffects.h"
#include "ui_framework/widgets/CenterGridLayoutGroup.h"
#include "ui_framework/widgets/ProgressiveUI.h"
#include "ui_framework/widgets/SafeArea.h"
#include "ui_framework/widgets/TableView.h"
#include "ui_framework/widgets/TabSwiper.h"
#include "ui_framework/widgets/TextEffects.h"

using namespace Engine;
using namespace Q7NModule;
using Q7NModule::UI::Extensions::TableView;
using Q7NModule::VQPool::Pool;

namespace
{

class WidgetsTest : public ScreenTest
{
protected:
    WidgetsTest()
        : ScreenTest({{"Row", "<node name='Row' size='500 60'><Recycler/><Image/></node>"},
                      {"Askew", "<node pos='30 40' scale='2' size='50 50'/>"}})
    {}

    // Fails the test if reading or making the piece caused problems, then lets a frame pass so
    // that the layout settles. The node hangs on the canvas and so lives on when the returned Ref
    // is gone.
    Ref<Node> Make(const std::string& xml)
    {
        const Ref<Node> made = Template::Read(xml, xml)->Make(canvas);
        EXPECT_EQ(Template::TakeProblems(), std::vector<std::string>());
        Step();
        return made;
    }

    // The lambda runs once, during construction; world belongs to the base class and exists by
    // then.
    Ref<Node> canvas = [this]
    {
        const Ref<Node> node = Node::Create("Canvas", world);
        node->Add<Canvas>();
        return node;
    }();
};

// ---- the table

class TableTest : public WidgetsTest
{
protected:
    // Builds a table of count cells, each of the size given by cell, in a view of the given size.
    // The callbacks must be set before RefreshAll, which needs them for the number, the sizes and
    // the nodes. Rows are taken from the pool and go back there on release, so scrolling can use
    // them again.
    TableView& Table(const std::string& attributes, const std::string& size, Vector2 cell, int count)
    {
        TableView& table = *Make(fmt::format(R"(<node size="{}"><Image/><TableView content="Content" {}/>
        <node name="Content"/></node>)",
                                             size, attributes))
                                ->Get<TableView>();
        table.OnGetTotalCellItemCount = [count] { return count; };
        table.OnGetCellItemSize = [cell](int) { return cell; };
        table.OnGetCellItem = [&table, cell](int)
        {
            const Ptr<Node> row = Pool::GetItem("Row", table.Content());
            row->SetSize(cell);
            return row;
        };
        table.OnReleaseCellItem = [](Node& row) { Pool::AbandonImmediate(row); };
        table.RefreshAll(true);
        return table;
    }
    // Gives the rows back while the world still exists, as this body runs before the destructor of
    // ScreenTest. The pool is shared, and a row left in use would count in a later test.
    ~TableTest() override
    {
        for (Node* row : Pool::GetUsingItems()) Pool::AbandonImmediate(row);
    }
};

TEST_F(TableTest, CellsLieInRowsAndOnlyTheSeenOnesExist)
{
    // Two cells and their gap take 100 + 10 + 100 = 210 of the 300; a third would need 320. Nine
    // cells thus make five rows, 70 apart, and a content height of 5 * 50 + 4 * 20 = 330.
    TableView& table = Table(R"(spacing="10 20")", "300 200", {100, 50}, 9);
    EXPECT_EQ(table.GetGroupRect(0), Rect(0, 0, 210, 50));
    // The argument counts cells, not rows: cell 3 lies in the second row, at -70. A number past
    // the end gives the last row, at 4 * -70 = -280 and a single cell wide.
    EXPECT_EQ(table.GetGroupRect(3), Rect(0, -70, 210, 50));
    EXPECT_EQ(table.GetGroupRect(99), Rect(0, -280, 100, 50));
    EXPECT_EQ(table.Content().Size(), Vector2(210, 330));
    // The fourth row begins at 210, below the view of 200, but the gap before it begins at 190, so
    // its two cells exist as well.
    EXPECT_EQ(table.ShownCount(), 8); // one more row, by its spacing
    const Node &first = *table.GetListItem(0), &second = *table.GetListItem(1);
    EXPECT_EQ(second.ToWorld(second.LocalRect().Center()).x - first.ToWorld(first.LocalRect().Center()).x, 110);
    // Local places count from the middle: 25 is the top of a cell 50 high, 100 the top of the view
    // 200 high.
    EXPECT_NEAR(first.ToWorld({0, 25}).y, table.GetNode().ToWorld({0, 100}).y, 1e-3);
    EXPECT_FALSE(table.GetListItem(8));

    Vector2 heard;
    table.OnScrolling = [&heard](Vector2 position) { heard = position; };
    // The end of the content meets the end of the view: 330 - 200 = 130. With a time of 0 this
    // happens inside the call, without a frame.
    table.FocusItem(8, 1, 0);
    EXPECT_EQ(heard, Vector2(0, 130));
    EXPECT_TRUE(table.GetListItem(8) && !table.GetListItem(0));
    // The callback refers to a local of this test, while the table lives until the fixture goes,
    // so it is taken off here.
    table.OnScrolling = {};
    table.FocusItem(0, 0, 0.5f);
    Step(40);
    EXPECT_TRUE(table.GetListItem(0) && !table.GetListItem(8));
    table.ClearAllCells();
    EXPECT_EQ(table.ShownCount(), 0);
    EXPECT_EQ(table.GetGroupRect(3), Rect());
}

TEST_F(TableTest, EachWayOfGrowing)
{
    struct Way
    {
        const char* attributes;
        Vector2 at;
    };
    // The second value is the way in which the content moves to bring up later cells: up for a
    // table that grows downwards, left for one that grows to the right.
    const Way ways[] = {{R"(itemAlign="LeftOrTop")", {0, 1}},
                        {R"(itemAlign="RightOrBottom")", {0, -1}},
                        {R"(itemAlign="LeftOrTop" isVertical="false" isHorizontal="true")", {-1, 0}},
                        {R"(itemAlign="RightOrBottom" isVertical="false" isHorizontal="true")", {1, 0}}};
    for (const auto& [attributes, at] : ways)
    {
        SCOPED_TRACE(attributes);
        TableView& table = Table(attributes, "300 300", {300, 300}, 5);
        const auto placeOf = [&](int i)
        {
            const Node& cell = *table.GetListItem(i);
            return table.GetNode().ToLocal(cell.ToWorld(cell.LocalRect().Center()));
        };
        EXPECT_LT(Distance(placeOf(0), {}), 1e-2f);
        table.FocusItem(3, 0, 0);
        EXPECT_LT(Distance(placeOf(3), {}), 1e-2f);
        // Cell 3 fills the view exactly, edge on edge, and the five cells of the table exist.
        // Moved on by 100, the view holds parts of cells 3 and 4, and the count is two.
        EXPECT_EQ(table.ShownCount(), 5) << "no cell begins or ends in view";
        table.Content().SetLocalPosition(Vector2(table.Content().LocalPosition()) + at * 100);
        Step();
        EXPECT_EQ(table.ShownCount(), 2);
    }
}

TEST_F(TableTest, TenThousandRowsNeedFewCells)
{
    // A row and its gap take 68, so a view of 700 touches at most twelve rows; the limit of 13
    // below leaves one to spare.
    TableView& table = Table(R"(spacing="0 8")", "520 700", {500, 60}, 10000);
    int most = 0;
    for (int i = 0; i < 30; ++i)
    {
        Drag({360, 500}, {0, 300}, 4);
        Step(5);
        most = std::max(most, table.ShownCount());
    }
    EXPECT_FALSE(table.GetListItem(0));
    EXPECT_LE(most, 13);
    // Rows in use and in reserve together stay at 14 or fewer after thirty drags, so rows that
    // left the view are used again instead of being made anew.
    EXPECT_LE(Pool::GetUsingItems("Row").size() + size_t(Pool::GetPreparedItemCount("Row")), 14u);
}

// ---- tabs

std::string calls;
// Returns the marks since the last call and empties them. For tab N, "N+R" means that it will load
// for reason R, "N!" that it has loaded, "N-" that it was unloaded and "N*" that its button became
// the active one.
std::string Calls() { return std::exchange(calls, {}); }

constexpr TabSwiperType Lobby{1, "Lobby"};

class TestTab : public Tab
{
    // Naming type here lets a template set it as an attribute, as in type="0".
    DESCRIBE(TestTab, Tab, type)

public:
    TabType GetTabType() const override { return TabType(type); }
    void OnWillLoadBy(TabLoadType reason) override
    {
        Tab::OnWillLoadBy(reason);
        calls += fmt::format("{}+{} ", type, int(reason));
    }
    Task<bool> OnDidLoad() override
    {
        calls += fmt::format("{}! ", type);
        return Tab::OnDidLoad();
    }
    void OnDidUnload() override
    {
        Tab::OnDidUnload();
        calls += fmt::format("{}- ", type);
    }

private:
    int type = 0;
};

class TestTabButton : public TabButton
{
    DESCRIBE(TestTabButton, TabButton, type)

public:
    TabType GetTabType() const override { return TabType(type); }
    TabSwiperType GetTabSwiperType() const override { return Lobby; }
    bool WillInteractWhenFocus() const override { return false; }
    // The mark is written only if this button is the chosen one, so a change gives a single "N*"
    // however many buttons are told of it.
    void ToggleTabButton(int activeButtonIndex, bool playAnim) override
    {
        TabButton::ToggleTabButton(activeButtonIndex, playAnim);
        if (activeButtonIndex == index) calls += fmt::format("{}* ", type);
    }

private:
    int type = 0;
};

class TestSwiper : public TabSwiper
{
    DESCRIBE(TestSwiper, TabSwiper)

public:
    TabSwiperType GetTabSwiperType() const override { return Lobby; }
};
REGISTER(TestTab)
REGISTER(TestTabButton)
REGISTER(TestSwiper)

TEST_F(WidgetsTest, TabsSwipe)
{
    std::string tabs, buttons;
    for (int i = 0; i < 4; ++i)
    {
        tabs += fmt::format(R"(<node name="Tab{0}"><Canvas overrideSorting="false"/><TestTab type="{0}"/><node margins="0 0 0 0">
        <Image/></node></node>)",
                            i);
        buttons += fmt::format(R"(<node name="Button{0}" use="TabBarButton" text="{0}"><TestTabButton type="{0}"/></node>)", i);
    }
    const Ref<Node> made = Make(fmt::format(R"(<node margins="0 0 0 0"><Clip/><TestSwiper tabParent="Row" tabButtonParent="Bar/Buttons"/>
        <node name="Row">{}</node><node name="Bar" use="TabBar"><node name="Buttons">{}</node></node></node>)",
                                            tabs, buttons));
    TestSwiper& swiper = *made->Get<TestSwiper>();
    Calls();
    swiper.Initialize(TabType(0));
    // The four tabs are unloaded first. Then tab 0 loads with reason 1, and its button turns
    // active before the tab hears that it has loaded.
    EXPECT_EQ(Calls(), "0- 1- 2- 3- 0+1 0* 0! ");
    const auto current = [&] { return swiper.CurrentTabInfo()->index; };

    Tap(*made->Find("Bar/Buttons/Button3"));
    Step(20);
    // The way from 0 to 3 leads past 1 and 2, so these load too, with reason 3, while the goal
    // loads with reason 2. Afterwards the other three are unloaded before 3 hears that it has
    // loaded.
    EXPECT_EQ(Calls(), "3+2 1+3 2+3 3* 0- 1- 2- 3! ");
    EXPECT_FALSE(made->Find("Bar/Buttons/Button3")->Get<Button>()->IsInteractable());
    EXPECT_NEAR(made->Find("Row/Tab3")->Position().x, canvas->ToWorld({-360, 0}).x, 1);

    struct Swipe
    {
        float tabs;
        int end;
    };
    // The first value is the way in tab widths, positive towards higher tabs; the finger moves
    // against it and starts at the edge that leaves it room. The cases run on from one another,
    // beginning at tab 3: -0.15 falls back, -0.25 is enough for one tab. From tab 2, -1.4 leads to
    // 0.6 and lands on 1, while -1.6 leads to 0.4 and lands on 0. A swipe past the first or last
    // tab ends there.
    for (const auto& [far, end] : {Swipe{-0.15f, 3}, {-0.25f, 2}, {-1.4f, 1}, {0.5f, 2}, {-1.6f, 0}, {-0.9f, 0}, {1.6f, 2}, {2.5f, 3}})
    {
        Drag({far > 0 ? 710.f : 10.f, 700}, {-far * 720, 0});
        Step(20);
        EXPECT_EQ(current(), end) << far;
    }
    const Task<bool> overtaken = swiper.GoToTab(0);
    Step(3);
    const Task<bool> last = swiper.GoToTab(1);
    // A new goal ends the task of the one before inside the call, without a frame between.
    EXPECT_TRUE(overtaken.IsDone());
    Calls();
    Step(20);
    EXPECT_TRUE(last.IsDone());
    EXPECT_EQ(current(), 1);
    swiper.GoToTab(3).Start();
    Step(3);
    swiper.GoToTab(1, false).Start();
    Step(20);
    EXPECT_NEAR(made->Find("Row/Tab1")->Position().x, canvas->ToWorld({-360, 0}).x, 1) << "the slide that was overtaken has gone on";
    // There is neither a type 9 nor an index 4; such calls end at once and leave tab 1 in place.
    EXPECT_TRUE(swiper.GoToTab(TabType(9)).IsDone() && swiper.GoToTab(4).IsDone());
    EXPECT_EQ(current(), 1);

    Calls();
    // The new size counts without a Step and loads or unloads nothing. The second change below
    // comes three frames into a slide, whose goal has to move along with the size.
    made->SetSize({500, 1280});
    EXPECT_EQ(swiper.TabSize(), Vector2(500, 1280));
    EXPECT_EQ(Calls(), "") << "nobody has gone anywhere";
    swiper.GoToTab(3).Start();
    Step(3);
    made->SetSize({600, 1280});
    Step(20);
    EXPECT_NEAR(made->ToLocal(made->Find("Row/Tab3")->Position()).x, made->LocalRect().x, 1) << "the slide has gone on to the old place";

    swiper.GoToTab(2).Start();
    Step(3);
    // Emptied three frames into the slide, so only its end is left to hear: 3 unloaded, 2 loaded.
    // The repeated call must not swallow that end.
    Calls();
    swiper.GoToTab(2).Start(); // as a short drag during the slide does
    Step(20);
    EXPECT_EQ(Calls(), "3- 2! ") << "the tab cannot be touched";
}

TEST_F(WidgetsTest, AListInATabScrollsAndHandsSidewaysDragsOn)
{
    // This swiper is given no parent for buttons; the tabs alone are enough.
    const Ref<Node> made = Make(R"(<node margins="0 0 0 0"><TestSwiper tabParent="Row"/><node name="Row">
        <node name="A"><TestTab type="0"/><node name="List" margins="0 0 0 0"><Image/><SwipeConflictHandler/><ScrollView content="Content"/>
        <node name="Content" size="700 3000"/></node></node>
        <node name="B"><TestTab type="1"/></node></node></node>)");
    TestSwiper& swiper = *made->Get<TestSwiper>();
    swiper.Initialize(TabType(0));
    const Node& content = *made->Find("Row/A/List/Content");
    // The second way goes 220 sideways against 200 up and still belongs to the list: more than 100
    // must arrive as scrolling, and the tab must stay.
    for (const Vector2 way : {Vector2(10, 300), Vector2(-220, 200)}) // the second one hardly goes more sideways than up
    {
        const float before = content.LocalPosition().y;
        Drag({600, 400}, way);
        EXPECT_GT(content.LocalPosition().y, before + 100);
        Step(20);
        EXPECT_EQ(swiper.CurrentTabInfo()->index, 0);
    }
    // Hardly any height, so the drag reaches the swiper through the list; 400 of 720 is more than
    // half a tab and leads to the next one.
    Drag({600, 400}, {-400, 10});
    Step(20);
    EXPECT_EQ(swiper.CurrentTabInfo()->index, 1);
}

// ---- snapping

TEST_F(WidgetsTest, AScrollSnapsToItsItems)
{
    std::string cards;
    for (int i = 0; i < 4; ++i) cards += R"(<node size="400 300"><Image/></node>)";
    const Ref<Node> made = Make(fmt::format(R"(<node size="600 400"><Image/>
        <HorizontalScrollRectSnap content="Content" itemIndicatorAlign="BOTTOM" activeIcon="Star"
        deactiveIcon="StarEmpty" useScreenSpacing="true"/><node name="Content">{}</node></node>)",
                                            cards));
    HorizontalScrollRectSnap& snap = *made->Get<HorizontalScrollRectSnap>();
    Step(2);
    // Hides the string of the same name in ScreenTest.h; this one gathers the reported indices.
    std::string told;
    snap.OnChangeItem.Add(*world, [&](int index, Node&) { told += std::to_string(index); });
    const auto offCenter = [&](int i) { return made->ToLocal(made->Find("Content")->Child(i).Position()).x; };
    EXPECT_NEAR(offCenter(0), 0, 1);
    // The cards are 400 wide and 500 apart: the gap of 100 equals the margin beside a centred
    // card, (600 - 400) / 2.
    EXPECT_NEAR(offCenter(1), 500, 1);
    // 200 is less than half of the 500 between two cards, so it is the speed that carries this one
    // over. Of the slow drags below, 100 falls back, while 400 gets to the next card by its
    // length.
    Drag({400, 640}, {-200, 0}, 4); // a quick swipe
    Step(30);
    EXPECT_NEAR(offCenter(1), 0, 1);
    Drag({400, 640}, {-100, 0}, 20); // a slow drag that does not go far enough
    Step(30);
    EXPECT_NEAR(offCenter(1), 0, 1);
    Drag({500, 640}, {-400, 0}, 20);
    Step(30);
    EXPECT_NEAR(offCenter(2), 0, 1);
    snap.Next();
    // The first call leads from card 2 to 3, the last one; the second has nowhere to go.
    snap.Next();
    Step(30);
    EXPECT_NEAR(offCenter(3), 0, 1);
    snap.Move(0, true);
    EXPECT_NEAR(offCenter(0), 0, 1);

    Input::Press({300, 640});
    Step();
    Input::Move({350, 640});
    Step();
    // Read after the first move, so that the start of the drag does not enter into the number:
    // from 350 to 550 the card must follow by the full 200.
    const float begin = offCenter(0);
    Input::Move({550, 640});
    Step();
    EXPECT_NEAR(offCenter(0) - begin, 200, 1) << "beyond the first one too";
    Input::Release({550, 640});
    Step(30);
    EXPECT_NEAR(offCenter(0), 0, 1);
    // One figure for each change: the drag that fell back, the second Next and the pull beyond the
    // first card add none.
    EXPECT_EQ(told, "1230");
    snap.Move(2, true);
    Step();
    // Refresh goes back to the first card and reports it, which adds the 0 after the 2 of the
    // Move.
    snap.Refresh();
    Step();
    EXPECT_NEAR(offCenter(0), 0, 1);
    EXPECT_EQ(told, "123020") << "the icons show another one";
    EXPECT_EQ(made->Find("Indicator")->ChildCount(), 4);
}

TEST_F(WidgetsTest, LevelsLieInPages)
{
    // Writes down the order in which pages and levels are reported. Its own told hides the one
    // that Say uses.
    struct Listener : Component, IScrollRectLevel
    {
        void OnUpdatePage(int page, Node&) override { told += fmt::format("p{} ", page); }
        void OnUpdateLevel(int, int level, Node&) override { told += fmt::format("{} ", level); }
        std::string told;
    };
    const Ref<Node> made = Make(R"(<node size="600 400"><Image/>
        <HorizontalScrollRectSnap content="Content"/><ScrollRectLevel eventListener="Listener" levelPrefab="GreenButton"/>
        <node name="Content"/><node name="Listener"/></node>)");
    Listener& listener = made->Find("Listener")->Add<Listener>();
    ScrollRectLevel& levels = *made->Get<ScrollRectLevel>();
    // Two pages of three columns and two rows make six levels a page, numbered from 0 again on the
    // second. A cell measures 600 / 3 by 400 / 2, which is 200 by 200.
    levels.Rebuild(2, 3, 2);
    EXPECT_EQ(std::exchange(listener.told, {}), "p0 0 1 2 3 4 5 p1 0 1 2 3 4 5 ");
    const Node& content = *made->Find("Content");
    EXPECT_TRUE(content.Find("Page 1/Row 1/Col 2/Level"));
    Step();
    EXPECT_EQ(content.Find("Page 0/Row 0/Col 0")->Size(), Vector2(200, 200));
    // Now one page, two columns and one row. The nodes from before remain, and those of page 0 are
    // still reported, numbered by row * 2 + column: 0 1 2 in the first row, 2 3 4 in the hidden
    // second one.
    levels.Rebuild(1, 2, 1);
    EXPECT_EQ(listener.told, "p0 0 1 2 2 3 4 "); // the hidden ones too
    EXPECT_FALSE(content.Find("Page 1")->IsActive() || content.Find("Page 0/Row 1")->IsActive());
    EXPECT_EQ(made->Get<HorizontalScrollRectSnap>()->ItemCount(), 1);

    // Askew brings a place and a scale of its own, which must give way when a level is put into
    // its cell. With a width of 4 there is a column 3, which the earlier grids lacked.
    levels.SetLevelPrefab("Askew");
    levels.SetWidth(4);
    levels.Rebuild();
    Step();
    const Node& button = *content.Find("Page 0/Row 0/Col 3/Level");
    EXPECT_EQ(button.Position(), button.Parent()->Position());
    EXPECT_EQ(button.Scale(), Vector3(1, 1, 1));
}

// ---- values

TEST_F(WidgetsTest, ValuesAreShownAndGoSmoothly)
{
    using namespace Q7NModule::ProgressiveUI;
    const Ref<Node> made = Make(R"(<node><Text text="many"/><TextNumberCounter thousandSeparation="true"/>
        <Opacity/><Fader canvasGroup="."/><Stretcher/>
        <ProgressiveUIWithFloat canvasGroup="." useFader="true" isFaderRevered="true" useLocalMover="true" localPositionTo="100 0"/></node>)");
    TextNumberCounter& counter = *made->Get<TextNumberCounter>();
    // The label says "many", which is no number and counts as 0.
    EXPECT_EQ(counter.Value(), 0);
    const Task<> counting = counter.ChangeAsync(1234567, 0.5f);
    Step(15);
    // Half of 1234567 is reached after 15 frames, as half a second takes 30.
    EXPECT_NEAR(counter.Value(), 617283, 60000);
    Step(20);
    EXPECT_TRUE(counting.IsDone());
    EXPECT_EQ(made->Get<Text>()->GetText(), "1,234,567");
    EXPECT_EQ(counter.Value(), 1234567);

    // A duration below zero changes the value at once, without a frame.
    EXPECT_TRUE(made->Get<Fader>()->ChangeAsync(0.5f, -1).IsDone());
    EXPECT_EQ(made->Get<Opacity>()->Alpha(), 0.5f);
    ProgressiveUIWithFloat& effect = *made->Get<ProgressiveUIWithFloat>();
    effect.SetValue(0.25f);
    // The fader runs in reverse, so the alpha is 1 - 0.25 = 0.75. The mover does not stop at its
    // end: a value of 1.2 on the way to 100 gives 120.
    EXPECT_EQ(made->Get<Opacity>()->Alpha(), 0.75f);
    effect.SetValue(1.2f);
    EXPECT_NEAR(made->LocalPosition().x, 120, 1e-3);
    made->Get<Stretcher>()->ChangeImmediately({2, 3, 1});
    EXPECT_EQ(made->Scale(), Vector3(2, 3, 1));
}

TEST_F(WidgetsTest, AButtonColoursItsLabelsByItsState)
{
    // The greys make numbers that are easy to tell apart: cc is 0.8, 99 is 0.6, 66 is 0.4 and 33
    // is 0.2. The fade of 0.2 seconds takes 12 frames.
    const Ref<Node> made = Make(R"(<node size="200 80"><Image/><ButtonGraphics isInteractable="false" highlightedColor="#cccccc"
        pressedColor="#999999" selectedColor="#666666" disabledColor="#333333" fadeDuration="0.2"/>
        <node name="Label"><Text text="Go" color="#ff0000"/></node></node>)");
    Text& label = *made->Find("Label")->Get<Text>();
    ButtonGraphics& button = *made->Get<ButtonGraphics>();
    // The button reaches 100 to either side of its middle, so a point 200 to the right lies
    // outside.
    const Vector2 on = Camera::Main()->WorldToScreen(made->Position()), off = on + Vector2(200, 0);
    EXPECT_FLOAT_EQ(label.GetColor().r, 0.2f); // at once: it has never looked otherwise

    struct Case
    {
        const char* state;
        std::function<void()> enter;
        float red;
    };
    // Each case starts from the state that the one before has left, so their order matters: the
    // button stays selected after the release and loses that only through the press elsewhere.
    const Case cases[] = {
        {"normal", [&] { button.SetInteractable(true); }, 1},
        {"under the mouse", [&] { Input::Move(on); }, 0.8f},
        {"pressed", [&] { Input::Press(on); }, 0.6f},
        {"still selected", [&] { Input::Move(off); }, 0.4f},
        {"let go", [&] { Input::Release(off); }, 0.4f},
        {"a press elsewhere", [&] { Input::Press(off); }, 1},
        {"disabled", [&] { button.SetInteractable(false); }, 0.2f},
    };
    for (const auto& [state, enter, red] : cases)
    {
        SCOPED_TRACE(state);
        const float before = label.GetColor().r;
        enter();
        Step(6);
        // Six frames are half the fade, so the colour must not have arrived yet. Where it does not
        // change, as with "let go" at 0.4, there is nothing to check.
        if (std::abs(before - red) > 0.01f) EXPECT_GT(std::abs(label.GetColor().r - red), 0.01f); // on its way
        Step(20);
        EXPECT_NEAR(label.GetColor().r, red, 0.001f);
        // The state multiplies the label's own colour: its red of 1 becomes the grey, its green of
        // 0 stays 0. The image has no colour given and shows the grey itself.
        EXPECT_EQ(label.GetColor().g, 0);
        EXPECT_NEAR(made->Get<Image>()->GetColor().g, red, 0.001f);
    }

    // what the game changes meanwhile stays
    label.SetAlpha(0.5f);
    button.SetInteractable(true);
    Step(20);
    EXPECT_NEAR(label.GetColor().r, 1, 0.001f);
    EXPECT_NEAR(label.GetColor().a, 0.5f, 0.001f);

    const Ref<Node> plain = Make(R"(<node size="200 80"><Image color="#00ff00"/><ButtonGraphics isTinted="false"/></node>)");
    // With isTinted="false" even the disabled state leaves the image its own green.
    plain->Get<ButtonGraphics>()->SetInteractable(false);
    Step(20);
    EXPECT_EQ(plain->Get<Image>()->GetColor(), Color(0, 1, 0));
}

TEST_F(WidgetsTest, AHeldButtonSinksOntoItsShadows)
{
    const Ref<Node> made = Make(R"(<node size="200 80"><Image/><ButtonGraphics fadeDuration="0.2"/><SelectableEffectShadow/>
        <node name="Right"><Text text="Go" shadow="3 -3"/></node><node name="Left"><Text text="!" shadow="-2 -2"/></node></node>)");
    const Text &right = *made->Find("Right")->Get<Text>(), &left = *made->Find("Left")->Get<Text>();
    const Vector2 on = Camera::Main()->WorldToScreen(made->Position()), off = on + Vector2(200, 0);

    struct Case
    {
        const char* state;
        std::function<void()> enter;
        float halfway, distance;
    };
    // A held button draws the shadow in from 3 to 0, and letting go brings it back, so halfway is
    // 1.5 both ways. The cases build on one another; the last leaves the button held, for the
    // check after the loop.
    const Case cases[] = {
        {"under the mouse", [&] { Input::Move(on); }, 3, 3}, {"held", [&] { Input::Press(on); }, 1.5f, 0},
        {"slid off", [&] { Input::Move(off); }, 1.5f, 3},    {"back again", [&] { Input::Move(on); }, 1.5f, 0},
        {"let go", [&] { Input::Release(on); }, 1.5f, 3},    {"held, then hidden", [&] { Input::Press(on); }, 1.5f, 0},
    };
    for (const auto& [state, enter, halfway, distance] : cases)
    {
        SCOPED_TRACE(state);
        enter();
        Step(6);
        EXPECT_NEAR(right.Shadow().x, halfway, 0.6f);
        // Both parts shrink alike, so the shadow stays on its diagonal. The shadow of the left
        // label, which points the other way, does not move in these cases.
        EXPECT_EQ(right.Shadow().y, -right.Shadow().x);
        Step(20);
        EXPECT_EQ(right.Shadow(), Vector2(distance, -distance));
        EXPECT_EQ(left.Shadow(), Vector2(-2, -2));
    }
    // The shadow stands at 0 here. Hiding the button has to undo that at once, as no frame passes
    // before the check.
    made->SetActive(false);
    made->SetActive(true);
    EXPECT_EQ(right.Shadow(), Vector2(3, -3));
}

// ---- places

TEST_F(WidgetsTest, PlacesOverTheWorld)
{
    camera.SetView({1440, 2560}); // twice the world in the same picture
    Step();
    // Seen at half the size, the world's (200, 100) lies at (100, 50) on the canvas. Without a
    // canvas the place comes back unchanged.
    const Vector3 place = PavisConvertUtils::ConvertToPavisPosition({200, 100}, *canvas->Get<Canvas>());
    EXPECT_NEAR(place.x, 100, 0.1);
    EXPECT_NEAR(place.y, 50, 0.1);
    EXPECT_EQ(PavisConvertUtils::ConvertToPavisPosition({200, 100}, nullptr), Vector3(200, 100));

    const Ref<Node> sign = Node::Create("sign", world);
    Canvas& inWorld = sign->Add<Canvas>();
    inWorld.SetFitted(false);
    inWorld.SetReference({1080, 1920});
    sign->SetSize({1242, 2208});
    canvas->SetActive(false);
    // 2208 / 1920 = 1.15, and the width agrees: 1242 / 1080.
    EXPECT_NEAR(PavisConvertUtils::GetCanvasRealSizeRatio(*sign).y, 1.15f, 1e-5);
}

TEST_F(WidgetsTest, SafeAreas)
{
    using namespace Q7NModule::Utility;
    const auto anchors = [](const Node& node)
    { return fmt::format("{:.4g} {:.4g} {:.4g} {:.4g}", node.AnchorMin().x, node.AnchorMin().y, node.AnchorMax().x, node.AnchorMax().y); };
    Screen::SetSafeArea({0, 64, 720, 1152});
    const Ref<Node> plain = Make(R"(<node><ExtensibleSafeArea/></node>)"), upright = Make(R"(
        <node><PortraitSafeArea/><ExtensibleSafeArea/></node>)");
    // The safe area begins at 64 / 1280 = 0.05 and ends at (64 + 1152) / 1280 = 0.95.
    EXPECT_EQ(anchors(*plain), "0 0.05 1 0.95");
    Screen::SetSize({2048, 1536});
    Step();
    EXPECT_EQ(anchors(*plain), "0 0.05 1 0.95");
    // On the wide screen the upright area keeps 1152 of 2048, three quarters of the height of
    // 1536. That leaves 448 on either side, and 448 / 2048 = 0.21875, written with four figures.
    EXPECT_EQ(anchors(*upright), "0.2188 0 0.7812 1");
}

TEST_F(WidgetsTest, ALastLineOfAGridIsCentred)
{
    struct Case
    {
        const char* attributes;
        int count;
        std::vector<Vector2> places;
    };
    // Places count from the middle of the grid, with up as positive, and cells are 110 apart. With
    // three to a row, five cells leave two for the last line, at -55 and 55, and seven leave one,
    // at 0. UpperLeft keeps the last line at the left. In the last case columns are filled, so the
    // fourth cell stands alone at half height in the second column.
    const Case cases[] = {
        {R"(align="UpperCenter" constraint="FixedColumnCount" constraintCount="3")",
         7,
         {{-110, 200}, {0, 200}, {110, 200}, {-110, 90}, {0, 90}, {110, 90}, {0, -20}}},
        {R"(align="UpperCenter" constraint="FixedColumnCount" constraintCount="3")",
         5,
         {{-110, 200}, {0, 200}, {110, 200}, {-55, 90}, {55, 90}}},
        {R"(align="UpperLeft" constraint="FixedColumnCount" constraintCount="3")", 4, {{-200, 200}, {-90, 200}, {20, 200}, {-200, 90}}},
        {R"(align="UpperCenter" startCorner="UpperRight" constraint="FixedColumnCount" constraintCount="3")",
         5,
         {{110, 200}, {0, 200}, {-110, 200}, {55, 90}, {-55, 90}}},
        {R"(align="MiddleCenter" startAxis="Vertical" constraint="FixedRowCount" constraintCount="3")",
         4,
         {{-55, 110}, {-55, 0}, {-55, -110}, {55, 0}}},
    };
    for (const auto& [attributes, count, places] : cases)
    {
        SCOPED_TRACE(attributes);
        std::string items;
        for (int i = 0; i < count; ++i) items += "<node/>";
        const Ref<Node> grid = Make(fmt::format(R"(
        <node size="500 500"><CenterGridLayoutGroup spacing="10 10" {}/>{}</node>)",
                                                attributes, items));
        for (int i = 0; i < count; ++i) EXPECT_LT(Distance(grid->Child(i).LocalPosition(), places[size_t(i)]), 0.01f) << i;
    }
}

TEST_F(WidgetsTest, AContentBuildsWhatIsSeenAlsoAfterAJump)
{
    using namespace Q7NModule::Utility;
    // Sizes go 100, 50, 100, 50, so a pair takes 150 and a thousand items take 75000. The item at
    // sizeless gets a size of 0; -1 fits no index.
    struct Generator : Object, IAutoContentGenerator
    {
        void OnRelease(Node& item) override { Pool::AbandonImmediate(item); }
        Ptr<Node> OnInstantiate() override { return Pool::GetItem("Row"); }
        void OnUpdateItemInfo(int index, Node& item) override { item.SetName(std::to_string(index)); }
        float GetTotalSize() const override { return 75 * 1000; }
        float GetSize(int index) const override { return index == sizeless ? 0 : index % 2 ? 50 : 100; }
        int sizeless = -1;
    };
    const Ref<Node> made = Make(R"(<node size="500 400"><Image/><ScrollView content="Content"/>
        <node name="Content" anchor="top wide" pivot="0.5 1"><VerticalAutoContent viewRectTransform=".."/></node></node>)");
    VerticalAutoContent& list = *made->Find("Content")->Get<VerticalAutoContent>();
    const Ref<Generator> generator = New<Generator>();
    list.SetGenerator(generator);
    const auto seen = [&] { return fmt::format("{}+{}", list.FirstIndex(), list.CreatedObjects().size()); };
    Step();
    EXPECT_EQ(seen(), "0+5");
    // The view is 400 high. At 120 item 0, which ends at 100, is out and 1 to 6 are needed. Item
    // 400 begins at 30000, but 399 ends just there and still counts. At 74600 the first one is
    // 994, from 74550 to 74650, and five more follow to the end.
    for (const auto& [place, expected] : {std::pair(120.f, "1+6"), {30000.f, "399+6"}, {0.f, "0+5"}, {75000.f - 400, "994+6"}})
    {
        made->Find("Content")->SetAnchoredPosition({0, place});
        Step();
        EXPECT_EQ(seen(), expected);
        const Node& first = *list.CreatedObjects().front();
        EXPECT_EQ(first.Name(), std::to_string(list.FirstIndex()));
        // Items are placed by their middle: 50 into its pair for an even one, 125 for an odd one,
        // after 150 for each pair before. Item 399 lies at 199 * 150 + 125 = 29975.
        EXPECT_NEAR(-first.AnchoredPosition().y, float(list.FirstIndex() / 2 * 150 + (list.FirstIndex() % 2 ? 125 : 50)), 0.1);
    }
    // Taking the generator away must give the rows back to the pool.
    list.SetGenerator(nullptr);
    Step();
    EXPECT_EQ(Pool::GetUsingItems("Row").size(), 0u);

    made->Find("Content")->SetAnchoredPosition({});
    // Items 0 and 1 reach down to 100 + 50 = 150. Item 2 adds nothing to that, so building stops
    // with the expected failure, and the two items before it stay. The content was put back to the
    // top so that building meets item 2.
    generator->sizeless = 2;
    list.SetGenerator(generator);
    const ExpectedFailure expected("displayedMax Must Increase: 150");
    Step(3);
    EXPECT_EQ(seen(), "0+2");
}

// ---- texts

TEST_F(WidgetsTest, TextsBendHopAndFallApart)
{
    using namespace Q7NModule::Utility;
    const Ref<Node> arch = Make(R"(<node size="600 80"><Text text="ABCDE" size="60"/><ArchText/></node>)");
    const auto slope = [](const TextCharacter& c) { return (c.corners[1].y - c.corners[0].y) / (c.corners[1].x - c.corners[0].x); };
    std::vector<TextCharacter>& letters = arch->Get<Text>()->Characters();
    // Along the arch the first of five letters rises by 20 degrees, the middle one lies flat and
    // the last falls by 20.
    EXPECT_NEAR(slope(letters[0]), std::tan(20 * Pi / 180), 1e-3);
    EXPECT_NEAR(slope(letters[2]), 0, 1e-4);
    EXPECT_NEAR(slope(letters[4]), -std::tan(20 * Pi / 180), 1e-3);
    // Bending once more must give the same slope, not add to the first bend.
    arch->Get<ArchText>()->ArrangeText();
    EXPECT_NEAR(slope(arch->Get<Text>()->Characters()[0]), std::tan(20 * Pi / 180), 1e-3);

    const Ref<Node> wave = Make(R"(<node size="600 80"><Text text="A B" size="60"/><WaveText targetText="."/></node>)");
    Text& text = *wave->Get<Text>();
    // Read before the first hop, as the height to which the letters have to return. After 13
    // frames the letter still rests there, after 24 it is about 10 higher.
    const float foot = text.Characters()[0].corners[0].y;
    Step(13);
    EXPECT_EQ(text.Characters()[0].corners[0].y, foot);
    Step(11);
    EXPECT_NEAR(text.Characters()[0].corners[0].y, foot + 10, 1.5);
    text.SetText("A C"); // a new layout in the middle of a hop
    Step(30);
    EXPECT_NEAR(text.Characters()[0].corners[0].y, foot, 1e-3);
    // The space takes index 1, so C is at 2.
    EXPECT_NEAR(text.Characters()[2].corners[0].y, foot, 1e-3);

    const Ref<Node> word = Make(R"(<node name="Word" size="600 80"><Text text="Hé!" size="60"/><TextSplitter originalText="."/></node>)");
    word->Get<TextSplitter>()->Split();
    Step(2);
    const Node& row = *canvas->Find("SplitRoot");
    // In UTF-8 the é takes two bytes, yet it makes one child: the text is split by characters, not
    // by bytes.
    ASSERT_EQ(row.ChildCount(), 3);
    EXPECT_EQ(row.Child(1).Name(), "Char_é");
    EXPECT_LT(row.Child(0).Position().x, row.Child(1).Position().x);
    EXPECT_FALSE(word->IsActive());
}

}
