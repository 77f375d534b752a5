/*
 * Checks the tree of notification badges and the marks that show it on the screen. The first tests
 * use a BadgeManager alone: paths divided by slashes, counts of leaves, and the leaves kept in the
 * store. The others run the game, change badges through BadgeMediator and read the marks, which
 * have to follow.
 */
#include "engine/scene/Template.h"
#include "engine/store/Store.h"
#include "foundation/localization/LocalizedComponents.h"
#include "game/badges/BadgeMediator.h"
#include "tests/GameTest.h"

namespace
{

using Engine::Store, Q7NModule::Badge::BadgeManager;
using BadgePlace = BadgeMediator::BadgeType;
constexpr auto dot = BadgeTypeImpl::RedDot, bang = BadgeTypeImpl::RedBang;

TEST(BadgeTree, CountsLeavesAndDropsWhatIsLeftEmpty)
{
    BadgeManager tree;
    // Two leaves come of this, a/b and a/c/d. A path added twice counts once, "a" already stands
    // as their parent, and paths with an empty or blank part are refused.
    for (const char* path : {"a/b", "a/c/d", "a/b", "a", "", "/x", "x/", "a//y", "a/ "}) tree.AddBadge(dot, path, false, false);
    for (const auto& [path, count] : {std::pair("a", 2), {"a/b", 1}, {"a/x", 0}, {"x", 0}, {"", 0}, {"a/", 0}})
        EXPECT_EQ(tree.GetLastNodesCount(dot, path), count) << path;
    EXPECT_FALSE(tree.HasBadge(bang, "a"));

    tree.RemoveBadge(dot, "a/c/d", false);
    // a/c held nothing but d, so it goes with it, while a stays for the sake of b.
    EXPECT_FALSE(tree.HasBadge(dot, "a/c"));
    EXPECT_EQ(tree.GetLastNodesCount(dot, "a"), 1);
    tree.RemoveBadge(dot, "a/b", false);
    EXPECT_FALSE(tree.HasBadge(dot, "a"));

    tree.AddBadge(dot, "a/b", false, false);
    // Unlike RemoveBadge above, this does not take the emptied parent along.
    tree.ClearAllBadge(dot, "a/b", false);
    EXPECT_EQ(tree.GetLastNodesCount(dot, "a"), 1) << "it is a leaf now";
}

TEST(BadgeTree, StoresTheLeavesThatAskForIt)
{
    BadgeManager tree;
    tree.AddBadge(dot, "store/dailycoin", true, false);
    tree.AddBadge(dot, "heart/received", true, false);
    tree.AddBadge(dot, "passing", false, true);
    // The kind's number ends the key, 0 for the dot and 1 for the bang, and a bar divides the
    // paths. The third badge did not ask to be stored.
    EXPECT_EQ(Store::Main().GetString("badgePath_0"), "store/dailycoin|heart/received");
    EXPECT_EQ(Store::Main().GetString("badgeSavedKeys"), "0");

    // Initialize has to pass over a kind that is no number and the empty paths around the bars.
    Store::Main().SetString("badgeSavedKeys", "0|word|1");
    Store::Main().SetString("badgePath_1", "|community|");
    tree.Initialize();
    EXPECT_FALSE(tree.HasBadge(dot, "passing"));
    EXPECT_TRUE(tree.HasBadge(bang, "community"));

    tree.RemoveBadge(bang, "community", false);
    // Removing a parent takes the leaves below it, also from the store. A kind without paths loses
    // its key but stays in the list of kinds.
    tree.RemoveBadge(dot, "store", false);
    tree.RemoveBadge(dot, "heart", true);
    EXPECT_FALSE(Store::Main().HasKey("badgePath_0") || Store::Main().HasKey("badgePath_1"));
    EXPECT_EQ(Store::Main().GetString("badgeSavedKeys"), "0|word|1");
}

class Badges : public GameTest
{
protected:
    static Engine::Ref<Engine::Node> Make(const std::string& xml)
    {
        // The new node hangs below the lobby's play button, so the lobby must be open.
        return Engine::Template::Read(xml, "test")->Make(&WaitFor("Start/Play"));
    }
};

TEST_F(Badges, TheEventTabHasADotUntilTheNewsAreRead)
{
    PrepareCleared(5);
    Play([]
    {
        WaitForLobby();
        WaitFor("EventTab/RedDot_Small");
        Shoot("notifications/lobby");
        Tap("EventTab");
        Tap("WhatsNewWidget/Card");
        WaitFor("WhatsNewPopup");
        EXPECT_FALSE(IsShown("EventTab/RedDot_Small"));
    });
    // The comma waits for the lobby before looking; the dot stays away because the reading was
    // saved.
    Play([] { EXPECT_FALSE((WaitForLobby(), IsShown("RedDot_Small"))); });
}

TEST_F(Badges, AMarkShowsItsKindAndTheSumOfItsPlaces)
{
    PrepareCleared(5);
    Play([]
    {
        WaitForLobby();
        Make(R"(<node name="Sum" use="NewsMark" places="ReceivedHeart, StoreRoot, Community" counts="true"/>)");
        Make(R"(<node name="Bang" use="NewsMark" places="Community" kind="RedBang" anchor="top left"/>)");
        const auto shortLived = Make(R"(<node use="NewsMark" places="ReceivedHeart"/>)");
        Step(2);
        BadgeMediator::UpdateBadge(true, BadgePlace::ReceivedHeart, 3);
        // The changes that follow must get along without this mark, which was listening to the
        // same place.
        shortLived->DestroyNow();
        BadgeMediator::UpdateBadge(true, BadgePlace::DailyCoin);
        BadgeMediator::UpdateBadgeBang(true, BadgePlace::Community);
        // Three hearts and the daily coin, which lies below StoreRoot, make 4. Community has only
        // a bang, which a mark for dots does not count.
        EXPECT_EQ(TextOf("Sum/RedDot_Small"), "4");
        EXPECT_EQ(WaitFor("Sum").ChildCount(), 1);
        WaitFor("Bang/RedBang_Small");
        Shoot("notifications/marks");

        // The number replaces the 3 instead of adding to it, so 1 and the coin make 2.
        BadgeMediator::UpdateBadge(true, BadgePlace::ReceivedHeart, 1);
        EXPECT_EQ(TextOf("Sum/RedDot_Small"), "2");
        BadgeMediator::UpdateBadge(true, BadgePlace::ReceivedHeart, 0);
        // With false the badge goes, whatever number is given.
        BadgeMediator::UpdateBadge(false, BadgePlace::DailyCoin, 5);
        EXPECT_FALSE(IsShown("Sum/RedDot_Small"));
        EXPECT_FALSE(BadgeMediator::HasBadge(dot, BadgePlace::StoreRoot));

        BadgeMediator::UpdateBadge(true, BadgePlace(8));
        EXPECT_TRUE(WasLogged("(BadgeMediator.AddBadgeIf) 8 Type doesn't have key!"));

        const auto name = Make(R"(<node name="Name"><Text text="Ada"/><NonLocalizingTarget/><LocalizationText/></node>)");
        // The component takes itself off in the next frame, so the player's name is never looked
        // up as a text key.
        Step();
        EXPECT_FALSE(name->Get<Q7NModule::Localization::LocalizationText>());
        EXPECT_TRUE(WasLogged("with 'NonLocalizingTarget' on Name"));
    });
}

}
