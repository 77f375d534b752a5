/*
 * Tests how the lobby arranges side bar icons, top banners and event tiles. Small sample
 * components stand for features: a test writes a node template around each, enters its name into
 * the matching list and then starts the game, so the lobby builds them like its own. Fields of the
 * samples, set by template attributes or changed while the game runs, drive the ordering, and the
 * tests read the result from node names and positions. The last test questions the tab swiper
 * directly.
 */
#include "engine/drawing/Camera.h"
#include "engine/scene/Template.h"
#include "game/lobby/banners/TopBannerController.h"
#include "game/lobby/event_tab/TabEvent.h"
#include "game/lobby/LevelPage.h"
#include "game/lobby/side_bar/SideBarController.h"
#include "game/lobby/tabs/TabSwiperMainScene.h"
#include "tests/GameTest.h"

#include <deque>
#include <fstream>

namespace
{

using namespace Engine;

// An icon whose remaining time and lock are plain numbers. With hours at 0 CanShow is false, yet a
// positive unlockLevel still lets it compete for a place as a locked icon.
class SampleIcon : public TimedSideBarIcon
{
    DESCRIBE(SampleIcon, TimedSideBarIcon, hours, unlockLevel, OnClick)

public:
    bool CanShow() const override { return hours > 0; }
    bool CanShowLockIcon() const override { return unlockLevel > 0; }
    int UnlockLevel() const override { return unlockLevel; }
    TimeSpan RemainTimeUntilEnd() const override { return TimeSpan::FromHours(hours); }
    void OnClick() {}
    int hours = 0, unlockLevel = 0;
};
REGISTER(SampleIcon)

class SampleBanner : public TopBannerBase
{
    DESCRIBE(SampleBanner, TopBannerBase, isLive)

public:
    // A banner withdraws by switching off its own node; the strip then has to pass over it.
    void Initialize() override { GetNode().SetActive(isLive); }
    Task<> InitializeAsync() override { return Task<>::Done(); }
    bool isLive = true;
};
REGISTER(SampleBanner)

class SampleTile : public DailyRewardableEventWidget
{
    DESCRIBE(SampleTile, DailyRewardableEventWidget, hours, unlockLevel)

public:
    int UnlockLevel() const override { return unlockLevel; }
    std::string EventName() const override { return "Rewards"; }
    void OpenWhenLock() override {}
    TimeSpan RemainTime() const override { return TimeSpan::FromHours(hours); }
    bool DidFinishToday() const override { return isFinished; }
    // Marks the tile finished at once, as if the popup had been played through. The tile test
    // relies on this when it taps Soon/Open.
    Task<> ShowUnlockPopupAsync() override { return isFinished = true, Task<>::Done(); }
    int hours = 0, unlockLevel = 0;
    bool isFinished = false;
};
REGISTER(SampleTile)

class LobbyFurniture : public GameTest
{
protected:
    /// Writes the template of a feature, and enters it.
    void Add(LobbyParts& list, const std::string& name, const std::string& attributes, const std::string& component)
    {
        const auto folder = Ground::Folder() / "parts";
        std::filesystem::create_directories(folder / "templates");
        std::ofstream(folder / "templates" / (name + ".xml"))
            << fmt::format(R"(<node name="{}" {}>{}</node>)", name, attributes, component);
        // The folder becomes a resource source with the first entry alone; later templates are
        // written into the same folder.
        if (entries.empty()) Resources::Add(New<FolderSource>(folder), Resources::Priority::Downloaded);
        // Numbers rise from -100 in the order of adding, so the third entry gets -98. The name is
        // captured by value because the function is called after Add has returned.
        entries.emplace_back(list, -100 + int(entries.size()), [name] { return name; });
    }

    static std::string ShownIn(std::string_view parent)
    {
        // Each name is followed by a space, so counting the spaces gives the number of active
        // children.
        std::string names;
        for (const Ref<Node>& child : WaitFor(parent).Children())
            if (child->IsActive()) names += child->Name() + " ";
        return names;
    }

    // A deque does not move its elements when it grows at the end, so entries made earlier keep
    // their address. A vector could move them.
    std::deque<LobbyParts::Entry> entries;
};

TEST_F(LobbyFurniture, AColumnShowsItsSixMostUrgentIconsAndTheStripOneBanner)
{
    // The order of adding is mixed on purpose to show that urgency decides. LuckyStarIcon takes
    // one of the six places, the three timed icons follow by hours, and two places remain for
    // locked ones. Locked50, with the highest level to reach, is pushed out, and Over has neither
    // time nor lock.
    for (const auto& [name, state] : {std::pair{"Locked50", R"(unlockLevel="50")"},
                                      {"Locked30", R"(unlockLevel="30")"},
                                      {"Hours9", R"(hours="9")"},
                                      {"Over", ""},
                                      {"Hours2", R"(hours="2")"},
                                      {"Locked40", R"(unlockLevel="40")"},
                                      {"Hours5", R"(hours="5")"}})
        Add(SideBarController::Icons, name, R"(use="SideBarIcon" key="Open")", fmt::format(R"(<SampleIcon lockBanner="Lock" {}/>)", state));
    Add(SideBarController::Icons, "Other", R"(use="SideBarIcon" key="Free")", R"(<SampleIcon iconType="Right" hours="1"/>)");
    // Second is entered before First, so it is Priority and not the order of entry that picks the
    // banner.
    Add(TopBannerController::Banners, "Second", "", R"(<SampleBanner Priority="2"/>)");
    Add(TopBannerController::Banners, "First", "", R"(<SampleBanner Priority="1"/>)");
    Add(TopBannerController::Banners, "Ended", "", R"(<SampleBanner isLive="false"/>)");
    PrepareCleared(5);
    Play([]
    {
        WaitForLobby();
        EXPECT_EQ(ShownIn("Banners"), "First ");
        EXPECT_TRUE(ShownIn("SideBar/Left").starts_with("LuckyStarIcon "));
        EXPECT_TRUE(ShownIn("SideBar/Left").find("Hours2 Hours5 Hours9") != std::string::npos) << ShownIn("SideBar/Left");
        EXPECT_EQ(std::ranges::count(ShownIn("SideBar/Left"), ' '), 6);
        EXPECT_FALSE(IsShown("Locked50") || IsShown("Over"));
        EXPECT_TRUE(ShownIn("SideBar/Right").find("HeroStoryIcon Other") != std::string::npos) << "nothing else leads to the story";
        EXPECT_FLOAT_EQ(WaitFor("LuckyStarIcon").Scale().x, 0.9f);
        Shoot("lobby/side_bar");

        const Ptr<SampleIcon> pushedOut = SideBarController::GetIcon<SampleIcon>();
        pushedOut->unlockLevel = 6;
        // Redrawing a single icon does not share out the places again: a lock at level 6 would
        // beat 30 and 40, yet the icon stays hidden. RedrawAll below is what gives it a place.
        pushedOut->RedrawAsync().Start();
        Step(2);
        EXPECT_FALSE(IsShown("Locked50"));
        pushedOut->unlockLevel = 0, pushedOut->hours = 1;
        SideBarController::RedrawAll();
        Step(2);
        EXPECT_TRUE(IsShown("Locked50"));

        std::vector<SampleIcon*> icons;
        // The column holds weak references, so dead icons are skipped, and the type check leaves
        // out "Other", which stands on the right.
        for (const Weak<SideBarIcon>& icon : SideBarController::Controller->SideBarIcons())
            if (auto* const sample = dynamic_cast<SampleIcon*>(icon.IfAlive()); sample && sample->IconType() == SideBarIcon::Type::Left)
                icons.push_back(sample);
        // The seven icons get 7 down to 1 hours. Beside LuckyStarIcon there is room for five,
        // those with 1 to 5, so icons[1] with 6 is the first left out. When the last one ends, it
        // moves in.
        for (size_t i = 0; i < icons.size(); ++i) icons[i]->unlockLevel = 0, icons[i]->hours = int(icons.size() - i);
        SideBarController::RedrawAll();
        Step(2);
        EXPECT_FALSE(icons[1]->GetNode().IsActive());
        icons.back()->hours = 0;
        SideBarController::RedrawAll();
        Step(2);
        EXPECT_TRUE(icons[1]->GetNode().IsActive()) << "one that has ended leaves its place to the next";
    });
}

TEST_F(LobbyFurniture, TilesFillTwoColumnsAndOneThatIsFinishedGoesLast)
{
    const auto tile = [&](const char* name, const char* look, const char* state)
    {
        Add(TabEvent::Widgets, name, look,
            fmt::format(
                R"(<SampleTile titleText="Title/Text" openButton="Open" lockButton="Lock" bgButton="Back" timerButton="Timer" {}/>)",
                state));
    };
    // Less remaining time comes first: Tall (-3), Soon (-2), Late (-1). Soon is open because the 5
    // cleared levels meet its unlockLevel, while Shut stays locked.
    tile("Shut", R"(use="DailyEventTile")", R"(unlockLevel="9000")");
    tile("Late", R"(use="DailyEventTile" card="CardPink")", R"(hours="-1")");
    tile("Soon", R"(use="DailyEventTile" card="CardGreen")", R"(hours="-2" unlockLevel="5")");
    tile("Tall", R"(use="DailyEventTile" size="330 516")", R"(size="TwoByOne" hours="-3")");
    PrepareCleared(5);
    Play([]
    {
        const auto placeOf = [](const char* name) { return Vector2(WaitFor(name).AnchoredPosition()); };
        WaitForLobby();
        Tap("EventTab");
        Wait(0.5);
        const float top = placeOf("Tall").y;
        EXPECT_EQ(placeOf("Tall").x, 0);
        // Tall is 330 wide, so the second column begins at 330 + 16 = 346. A row takes 266, and
        // two rows less one gap give Tall's height: 532 - 16 = 516.
        EXPECT_EQ(placeOf("Soon"), Vector2(346, top));
        EXPECT_EQ(placeOf("Late"), Vector2(346, top - 266));
        // The text shows one more than unlockLevel, which counts levels to be cleared first.
        EXPECT_EQ(TextOf("Shut/Lock"), "Unlocks at level 9001");
        Tap("Soon/Open");
        // Once Soon is finished, Late moves up into its place. Soon goes to the end, even behind
        // the locked tile; a smaller y lies lower.
        EXPECT_EQ(placeOf("Late"), Vector2(346, top));
        EXPECT_TRUE(IsShown("Soon/Timer") && !IsShown("Soon/Open"));
        EXPECT_LE(placeOf("Soon").y, placeOf("Shut").y);
        Shoot("lobby/event_tab");
    });
}

TEST_F(LobbyFurniture, TheFriendsBelowTheTilesLeaveWhenTheseNeedTheirPlace)
{
    const auto areFriendsShown = []
    {
        WaitForLobby();
        Tap("EventTab");
        Wait(0.5);
        return IsShown("Fair/Friends");
    };
    PrepareCleared(5);
    Play([&] { EXPECT_TRUE(areFriendsShown()); });
    // The tiles are added between two runs, so the second lobby is built with them. One lands in
    // each column, which is enough to take the friends' place.
    for (const char* name : {"Left", "Right"})
        Add(TabEvent::Widgets, name, R"(use="DailyEventTile")",
            R"(<SampleTile titleText="Title/Text" openButton="Open" lockButton="Lock" bgButton="Back" timerButton="Timer" hours="9"/>)");
    Play([&] { EXPECT_FALSE(areFriendsShown()); });
}

TEST(LobbySwiper, AShortWobbleIsNoDrag)
{
    const auto swiper = New<TabSwiperMainScene>();
    // Either value alone can make a drag: 0.3 suffices with a distance of just 5, and -80 suffices
    // after 0.1, whatever the direction. 60 with 0.1 and 20 with 0.2 fall short on both.
    EXPECT_TRUE(swiper->CanShowDrag(5, 0.3f));
    EXPECT_TRUE(swiper->CanShowDrag(-80, 0.1f));
    EXPECT_FALSE(swiper->CanShowDrag(60, 0.1f));
    EXPECT_FALSE(swiper->CanShowDrag(20, 0.2f));
}

}
