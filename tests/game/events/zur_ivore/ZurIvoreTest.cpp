/*
 * Flies the plane of the ZurIvore event through its seasons: blue candies from won levels fill a
 * ladder of goals, a reached goal pays its gifts, and a full ladder ends the flight until the next
 * season. The fixture writes the ladder to a JSON file in the test's folder and adds that folder
 * as a resource source, so a test can replace the design between two sessions. Progress is read
 * from the banner in the lobby and gifts from the wallet. Kills and passing days are placed
 * between winning and being paid, where a gift could get lost or be paid twice.
 */
#include "engine/drawing/Canvas.h"
#include "engine/resources/Resources.h"
#include "engine/scene/Template.h"
#include "game/events/common/LadderEvent.h"
#include "game/lobby/event_tab/spare/EventItem.h"
#include "game/lobby/tabs/TabHome.h"
#include "game/rewards/EventStartRewardPopup.h"
#include "game/rules/definition/CustomColorIndex.h"
#include "game/ui/EffectHandler.h"
#include "platform/store/Wallet.h"
#include "tests/GameTest.h"

#include <fstream>

namespace
{

using namespace Engine;
using Q7NPlatform::Store::Wallet;

/// A plane that gets a hammer for 10 candies, and a bomb for 20 more.
class ZurIvoreTest : public GameTest
{
protected:
    ZurIvoreTest()
    {
        // The temporary stream is closed at the end of the statement, so the file is complete
        // before a session reads it.
        std::ofstream(Ground::Folder() / "ZurIvoreData.json") << R"([{"steps": [{"goal": 10, "rewards": [{"itemId": "hammer", "count": 1}]},
                              {"goal": 20, "rewards": [{"itemId": "minibomb", "count": 1}, {"itemId": "coin", "count": 70}]}]}])";
        Resources::Add(New<FolderSource>(Ground::Folder()), Resources::Priority::Downloaded);
        AllowEvents({"ZurIvore"});
        PrepareCleared(31);
    }

    static void TakeOff()
    {
        Tap("ZurIvoreStartPopup/Play");
        Tap("ZurIvoreMainPopup/Close");
        WaitForLobby();
    }
    // The candies have to be collected between entering and winning. ClearPopup is left open, so
    // that the caller can go on to the lobby or have the game killed right there.
    static void WinWith(int blueCandies, int level)
    {
        EnterLevel(level);
        Collect(Custom::CustomColorIndex::BLUE, blueCandies);
        WinLevel();
        WaitFor("ClearPopup");
    }
    // The order is fixed: hammers at index 0, bombs at index 1.
    static std::vector<int> Owned() { return {Wallet::GetItemCount("hammer"), Wallet::GetItemCount("minibomb")}; }
};

TEST_F(ZurIvoreTest, TheBannerPromisesWhatTheComingFlightGives)
{
    std::string designs = R"([{"steps": [{"goal": 1, "rewards": [{"itemId": "coin", "count": 1}]}]})"; // of the very first flight
    // The designs after the first all have the goal 10, so whichever of them is next, the banner
    // must read 0/10. Taking the very first one would give 0/1.
    for (int later = 0; later < 20; ++later) designs += R"(, {"steps": [{"goal": 10, "rewards": [{"itemId": "hammer", "count": 1}]}]})";
    std::ofstream(Ground::Folder() / "ZurIvoreData.json") << designs + "]";
    PlayAndKill([]
    {
        WaitFor("ZurIvoreStartPopup"); // until then he has not begun it
        EXPECT_EQ(TextOf("ZurIvoreBanner/Gauge/Bar"), "0/10");
    });
}

TEST_F(ZurIvoreTest, BlueCandiesFlyThePlaneFromGiftToGift)
{
    const std::vector<int> before = PlayAndKill([]
    {
        TakeOff();
        EXPECT_EQ(TextOf("ZurIvoreBanner/Gauge/Bar"), "0/10");
        const std::vector<int> owned = Owned();
        WinWith(8, 32);
        Tap("ClearPopup/Next");
        WaitForLobby();
        EXPECT_EQ(TextOf("ZurIvoreBanner/Gauge/Bar"), "8/10");
        // 8 and 15 make 23 candies. The first goal takes 10 of them, which leaves 13 of the 20 for
        // the second.
        WinWith(15, 33);
        Tap("ClearPopup/Next");
        WaitFor("ZurIvoreBanner/Newcomer");
        Wait(0.6);
        Shoot("events/zur_ivore_gain"); // killed in the flight
        return owned;
    });
    Play([&]
    {
        WaitForLobby();
        EXPECT_EQ(TextOf("ZurIvoreBanner/Gauge/Bar"), "13/20");
        Shoot("events/zur_ivore_lobby");
        // The hammer was won in the session that was killed during the flight. It must have been
        // paid exactly once, and the bomb not yet.
        EXPECT_EQ(Owned(), (std::vector{before[0] + 1, before[1]}));
        // 7 candies would be enough to go from 13 to 20. The surplus is not cut off: Earned still
        // counts all 122.
        WinWith(99, 34);
        EXPECT_EQ(SeasonEvent::Of<LadderEvent>("ZurIvore").Progress().Earned(), 8 + 15 + 99) << "more than fills the ladder";
        Tap("ClearPopup/Next");
        WaitFor("ZurIvoreBanner/Newcomer");
        Wait(0.6);
        EXPECT_EQ(TextOf("ZurIvoreBanner/Newcomer"), "99") << "all of the level's candies fly in";
        WaitFor("EventGain");
        // Counts the effects by the names of their nodes below the banner. The second step pays
        // two items, a bomb and coins, hence 2.
        EXPECT_EQ(std::ranges::count(WaitFor("ZurIvoreBanner").GetAllBelow<EffectHandler>(), "EventGain",
                                     [](const EffectHandler* effect) { return effect->GetNode().Name(); }),
                  2)
            << "both gifts are there at once";
        Tap("ZurIvoreEndPopup/Ok");
        EXPECT_EQ(Owned(), (std::vector{before[0] + 1, before[1] + 1}));
        WaitForLobby();
        EXPECT_FALSE(IsShown("ZurIvoreBanner")) << "until the next season";
    });
    PassDays(3);
    Play([]
    {
        WaitFor("ZurIvoreStartPopup");
        EXPECT_TRUE(IsShown("ZurIvoreBanner")); // the invitation may have to wait for its turn
        TakeOff();
    });
}

TEST_F(ZurIvoreTest, WhoPlaysBeforeHeIsInvitedMissesNothing)
{
    Play([]
    {
        TakeOff();
        SeasonEvent& flight = SeasonEvent::Of("ZurIvore");
        // Puts the season back while the lobby is already open, so the 8 candies are won before
        // the player has accepted the new flight. They must count all the same.
        flight.Season.Reset();
        WinWith(8, 32);
        Tap("ClearPopup/Next");
        TakeOff();
        EXPECT_EQ(TextOf("ZurIvoreBanner/Gauge/Bar"), "8/10");

        flight.Season.Reset();
        // This time nothing is played; a tap on the banner has to bring the start popup.
        Tap("ZurIvoreBanner");
        TakeOff();
        EXPECT_EQ(flight.Phase(), SeasonPhase::Running);
    });
    Play([] { WaitForLobby(); }); // he is invited once
}

TEST_F(ZurIvoreTest, AGiftThatWasWonJustBeforeTheSeasonTurnsIsPaid)
{
    const int hammers = PlayAndKill([]
    {
        TakeOff();
        const int owned = Owned()[0];
        // 12 candies pass the goal of 10, but the session is killed before the gift has been
        // shown.
        WinWith(12, 32);
        return owned;
    });
    PassDays(3);
    Play([&]
    {
        // The old flight is settled before a new one is offered: its end popup comes first, and
        // the hammer is there by then.
        Tap("ZurIvoreEndPopup/Ok");
        EXPECT_EQ(Owned()[0], hammers + 1);
        WaitForLobby();
    });
    Play(TakeOff);
}

TEST_F(ZurIvoreTest, AGoalThatHasBecomeLowerIsPaidInTheLobby)
{
    const int hammers = PlayAndKill([]
    {
        TakeOff();
        const int owned = Owned()[0];
        WinWith(8, 32);
        Tap("ClearPopup/Next");
        WaitForLobby();
        return owned;
    });
    // Lowers the first goal from 10 to 6 while 8 candies are on record. The step counts as
    // reached, and the remaining 2 go towards the 20.
    std::ofstream(Ground::Folder() / "ZurIvoreData.json") << R"([{"steps": [{"goal": 6, "rewards": [{"itemId": "hammer", "count": 1}]},
                              {"goal": 20, "rewards": [{"itemId": "minibomb", "count": 1}]}]}])";
    // The second start shows that the hammer is not paid again.
    for (int start = 0; start < 2; ++start)
        Play([&]
        {
            WaitForLobby();
            EXPECT_EQ(TextOf("ZurIvoreBanner/Gauge/Bar"), "2/20");
            EXPECT_EQ(Owned()[0], hammers + 1);
            EXPECT_EQ(GainAnimateHelper::GetTotalCachedItemCount("hammer"), 0) << "he sees all that he owns";
        });
}

TEST_F(ZurIvoreTest, AtMidnightTheOpenLobbyTurnsToTheNextFlight)
{
    Calendar::FollowFrames(DateTime(2024, 6, 5, 23, 30)); // the third day
    Play([]
    {
        TakeOff();
        auto& flight = SeasonEvent::Of<LadderEvent>("ZurIvore");
        flight.Earn(8);
        // Marks the 8 candies as already shown, so that the refreshed banner stands at 8/10 with
        // no flight still to come.
        flight.MarkShown(8);
        TabHome::RefreshTopBanner();
        EXPECT_EQ(TextOf("ZurIvoreBanner/Gauge/Bar"), "8/10");
        // One hour from 23:30 leads past midnight, and the season turns while the lobby stays
        // open.
        Calendar::Pass(TimeSpan::FromHours(1));
        Tap("ZurIvoreEndPopup/Ok");
        WaitUntil([] { return !IsShown("ZurIvoreBanner"); }); // until the invitation, when he comes back
        EXPECT_EQ(flight.Phase(), SeasonPhase::MayBegin);
    });
}

TEST_F(ZurIvoreTest, ItsGiftsCanAlsoBeClaimedFromAChest)
{
    Play([]
    {
        TakeOff();
        PopupUtility::ShowByNameAsync<EventStartRewardPopup>("ZurIvoreGainItemPopup",
                                                             {.title = "Rewards",
                                                              .singleRewards = {RewardInfo::Hammer(1)},
                                                              .where = SeasonEvent::Of("ZurIvore").Origin,
                                                              .chestRewards = {RewardInfo::Coin(70), RewardInfo::Line(1)},
                                                              .isLastTier = true})
            .Start();
        WaitFor("ZurIvoreGainItemPopup/Claim");
        EXPECT_TRUE(IsShown("ZurIvoreGainItemPopup/ChestOfMore"));
        // The first Claim makes the chest disappear but leaves the popup open; a second one is
        // needed to reach the lobby.
        Tap("ZurIvoreGainItemPopup/Claim");
        WaitUntil([] { return !IsShown("ZurIvoreGainItemPopup/ChestOfMore"); });
        Tap("ZurIvoreGainItemPopup/Claim");
        WaitForLobby();
    });
}

TEST_F(ZurIvoreTest, ItsRowLeadsToTheFlightUntilAllIsReached)
{
    Play([]
    {
        TakeOff();
        // The row is made by hand under the canvas of the page, and Redraw gives it the text for
        // the present state.
        Template::Named("ZurIvoreEventItem")->Make(WaitFor("LevelPage").GetBelow<Canvas>(true)->GetNode())->Get<EventItem>()->Redraw();
        EXPECT_EQ(TextOf("ZurIvoreEventItem/Message"), "Collect blue candies\nto refuel the plane!");
        Shoot("events/zur_ivore_row");
        Tap("ZurIvoreEventItem/Open");
        Tap("ZurIvoreMainPopup/Close");
        WaitUntilGone("ZurIvoreMainPopup");
        // 30 candies are 10 and 20, the whole ladder. Redraw is called explicitly, so the new text
        // does not depend on when the lobby would refresh the row.
        SeasonEvent::Of<LadderEvent>("ZurIvore").Earn(30);
        WaitFor("ZurIvoreEventItem").Get<EventItem>()->Redraw();
        EXPECT_EQ(TextOf("ZurIvoreEventItem/Message"), "The next season\nwill start soon!");
    });
}

}
