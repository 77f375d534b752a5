/*
 * Builds screens from the shared templates, brings them to a chosen moment by stepping frames and
 * sends them to Shoot under a name. The pictures are the main result; the few expectations cover
 * what a picture can't show, such as template problems or the number of rows. The fixture puts a
 * page behind everything, and the tests lay popups, a long list or sliding tabs over it. The step
 * counts decide whether a picture catches a movement halfway or at rest.
 */
#include "tests/ui_framework/ScreenTest.h"

#include "ui_framework/pools/Pool.h"
#include "ui_framework/spare/PageTransitions.h"
#include "ui_framework/widgets/ProgressiveUI.h"
#include "ui_framework/widgets/TableView.h"
#include "ui_framework/widgets/TabSwiper.h"

using namespace Engine;
using namespace Q7NModule;
using namespace Q7NModule::Thimbrel;
using Q7NModule::UI::Extensions::TableView;
using Q7NModule::VQPool::Pool;

namespace
{

class ShownPopup : public PopupHandler
{
    DESCRIBE(ShownPopup, PopupHandler, OnClickClose)

public:
    // A click handler can't wait for the closing, so the task is started and left to run.
    void OnClickClose() { PopupManager::Close().Start(); }
};
REGISTER(ShownPopup)

class ShownPage : public PageHandler
{
    DESCRIBE(ShownPage, PageHandler)
};
REGISTER(ShownPage)

class ShownTab : public Tab
{
    // Listing type lets the template set it as an attribute, which is how one class serves the
    // three tabs.
    DESCRIBE(ShownTab, Tab, type)

public:
    TabType GetTabType() const override { return TabType(type); }

private:
    int type = 0;
};
class ShownTabButton : public TabButton
{
    DESCRIBE(ShownTabButton, TabButton, type)

public:
    TabType GetTabType() const override { return TabType(type); }
    // The same value as in ShownSwiper, so that the buttons and the swiper are of one type; change
    // both together.
    TabSwiperType GetTabSwiperType() const override { return TabSwiperType(7); }
    bool WillInteractWhenFocus() const override { return false; }

private:
    int type = 0;
};
class ShownSwiper : public TabSwiper
{
    DESCRIBE(ShownSwiper, TabSwiper)

public:
    TabSwiperType GetTabSwiperType() const override { return TabSwiperType(7); }
};
REGISTER(ShownTab)
REGISTER(ShownTabButton)
REGISTER(ShownSwiper)

/// How the shared templates look.
class Pictures : public ScreenTest
{
protected:
    // Bar has no fill because its test animates it, while Full is fixed at 1. Row carries a
    // Recycler, without which the pool would not hand it out, and its size of 496 by 84 has to
    // agree with the cell size the list test returns.
    Pictures()
        : ScreenTest({{"Looks", R"(<node use="Popup" title="All Buttons"><ShownPopup/><node name="Panel" size="660 1120">
            <node use="GreenButton" text="Play" pos="-150 380"/><node use="BlueButton" text="Continue" pos="150 380"/>
            <node use="RedButton" text="Quit" pos="-150 270"/><node use="YellowButton" text="Buy 5" pos="150 270"/>
            <node use="PurpleButton" text="Team" pos="-150 160"/><node use="GreyButton" text="A long label that shrinks" pos="150 160"/>
            <node use="Switch" pos="-150 50" isOn="true"/><node use="Switch" pos="0 50"/>
            <node name="Bar" use="Bar" pos="0 -40" text="7 / 20"/><node name="Full" use="Bar" pos="0 -100" text="Done" fill="1"/>
            <node name="Arch" pos="0 -210" size="560 90">
        <Text text="SWEET VICTORY" size="64" color="#ffe96b" outline="5" outlineColor="#bf1447"/><ArchText/></node>
            <node name="Wave" pos="0 -330" size="560 90">
        <Text text="Loading the meadow" size="44" color="#9a4cf0" outline="3" outlineColor="#ffffff"/><WaveText targetText="." startDelay="0" bounceHeight="24"/></node>
            </node></node>)"},
                      {"Ask", R"(<node use="Popup" title="Really?"><ShownPopup/><node name="Panel" size="560 420">
            <node name="Text" pos="0 30" size="440 160"><Text text="You would lose your winning streak." size="38" color="#8d5638"/></node>
            <node use="RedButton" text="Quit" pos="-120 -110" size="210 96"/>
        <node use="GreenButton" text="Stay" pos="120 -110" size="210 96"/></node></node>)"},
                      {"ShownPage", R"(<node><ShownPage/><Canvas sortingLayer="Default"/><node name="Meadow"><Image sprite="Meadow"/></node>
        <node use="GreenButton" text="Level 12"/></node>)"},
                      {"Row", R"(<node name="Row" size="496 84"><Recycler/><Image sprite="ButtonBlue" mode="Sliced"/>
        <node name="Text" margins="30 14 20 8"><Text size="34" color="#ffffff" outline="3" outlineColor="#1b3a86"/></node></node>)"}})
    {
        PopupManager::SetPopupController(New<PopupInstantiateController>());
        PageManager::SetController(New<PageInstantiateController>());
        // Changed at once, so that the page is already there when a test opens its first popup.
        PageManager::ChangeImmediate("ShownPage");
    }
    ~Pictures() override
    {
        // Popups and page go, and frames pass, before the base fixture is taken down.
        PopupManager::ClearAll();
        PageManager::Clear();
        Step(2);
    }
};

TEST_F(Pictures, PopupsOverEachOther)
{
    PopupManager::Show("Looks");
    Step(25);
    // Taken while Looks is the current popup; once Ask is shown, CurrentPopup is no longer this
    // one.
    Node& panel = *PopupManager::CurrentPopup()->GetNode().Find("Panel");
    // 0.35 matches the bar's text, 7 / 20. The 0.3 s are about 18 frames, so the bar rests when
    // the picture is taken 25 frames later.
    panel.Find("Bar")->Get<ProgressiveUI::ProgressBar>()->ChangeAsync(0.35f, 0.3f).Start();
    Step(25);
    Shoot("Looks");
    PopupManager::Show("Ask");
    // Few enough frames to catch the popup while it is still opening; the next 25 let it come to
    // rest.
    Step(8);
    Shoot("PopupOpens");
    Step(25);
    Shoot("PopupsOverEachOther");
    {
        // The lock lasts as long as this block, so it is still held for the picture and released
        // before the fixture clears the popups.
        const Core::ScreenLock lock("Loading...");
        Step(20);
        Shoot("ScreenLock");
    }
}

TEST_F(Pictures, ALongList)
{
    const Ref<Node> canvas = Node::Create("Canvas", world);
    canvas->Add<Canvas>();
    const Ref<Node> list = Template::Named("List")->Make(canvas);
    list->SetSize({540, 900});
    TableView& table = *list->Find("Table")->Get<TableView>();
    // The table asks these functions for its cells, so they have to be set before RefreshAll.
    table.OnGetTotalCellItemCount = [] { return 10'000; };
    table.OnGetCellItemSize = [](int) { return Vector2(496, 84); };
    table.OnGetCellItem = [&](int index)
    {
        const Ptr<Node> row = Pool::GetItem("Row", table.Content());
        // A row from the pool still has the text of its last use, so the text is set whenever a
        // row is handed out. Index 5000 reads "Player 5001".
        row->Find("Text")->Get<Text>()->SetText(fmt::format("Player {}", index + 1));
        return row;
    };
    // Given back immediately, so that a row that scrolls out can serve in the same frame for one
    // that scrolls in. Abandon would hold it until the next frame.
    table.OnReleaseCellItem = [](Node& row) { Pool::AbandonImmediate(row); };
    // Starts in the middle of the 10,000 items, so the drag stays far from both ends.
    table.RefreshAll(true, 5000, 0.5f);
    Step(2);
    Drag({360, 500}, {0, 230});
    Step(5);
    Shoot("LongList");
    // A height of 900 can touch at most 12 rows of 84, so 13 leaves one to spare and shows that
    // rows are made only for what is seen.
    EXPECT_LE(table.ShownCount(), 13);
    // Gives the rows back while the table and its functions still exist.
    table.ClearAllCells();
}

TEST_F(Pictures, TabsAndPagesSlide)
{
    std::string tabs, buttons;
    // The three arrays go together by index, and the same index becomes the type that ties a tab
    // to its button.
    const char *const names[] = {"Shop", "Home", "Team"}, *const icons[] = {"Coin", "Heart", "Star"},
                      *const colours[] = {"#ffe96b", "#b6f08a", "#cf8bff"};
    for (int i = 0; i < 3; ++i)
    {
        tabs += fmt::format(R"(<node name="{1}"><Canvas overrideSorting="false"/><ShownTab type="{0}"/><node margins="20 170 20 40">
        <Image sprite="Panel" mode="Sliced" color="{2}"/>
            <node name="Title" use="Title" anchor="top" text="{1}"/></node></node>)",
                            i, names[i], colours[i]);
        buttons += fmt::format(R"(
        <node use="TabBarButton" name="{1}" text="{1}" icon="{2}"><ShownTabButton type="{0}"/></node>)",
                               i, names[i], icons[i]);
    }
    const Ref<Node> canvas = Node::Create("Canvas", world);
    canvas->Add<Canvas>();
    // The tabs and buttons go in as arguments, so their text is not searched for braces again.
    const Ref<Node> made = Template::Read(fmt::format(R"(<node margins="0 0 0 0">
        <ShownSwiper tabParent="Row" tabButtonParent="Bar/Buttons"/><node name="Row">{}</node>
        <node name="Bar" use="TabBar"><node name="Buttons">{}</node></node></node>)",
                                                      tabs, buttons),
                                          "tabs")
                               ->Make(canvas);
    // Mistakes in the markup are collected, not thrown. Comparing with an empty list prints them
    // when there are some.
    EXPECT_EQ(Template::TakeProblems(), std::vector<std::string>());
    // Type 1 is Home, the middle tab, so there is a neighbour on either side to slide to.
    made->Get<ShownSwiper>()->Initialize(TabType(1));
    Step(2);
    Input::Press({600, 700});
    // Nine moves from 600 down to 360 with a frame after each, so the tabs follow a drag and not a
    // jump. The finger is still down for the first picture.
    for (float x = 600; x > 330; x -= 30)
    {
        Input::Move({x, 700});
        Step();
    }
    Shoot("TabsSlide");
    Input::Release({330, 700});
    Step(30);
    Shoot("Tabs");
    // Taken away so that the tabs don't cover the change of pages.
    made->Destroy();

    PageManager::SetTransition(New<SpotlightTransition>(1.f));
    // The page is already shown; changing to it again still plays the whole transition.
    PageManager::Change("ShownPage");
    Step(12);
    Shoot("PageChanges");
    // With the 12 frames before, 72 frames pass, more than the one second of the transition.
    Step(60);
    EXPECT_FALSE(PageManager::IsChanging());
}

}
