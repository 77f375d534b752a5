/*
 * Plays short sessions in which a player takes gifts from a trail, some free and some sold, and
 * checks how far he has come. Prepare writes the save first, Play runs the game on it, and the
 * next session finds what the last one stored. The received count is the state that matters: it
 * tells which gift stands in front, so setting it places the player anywhere on the trail. Popups
 * are worked by taps on named nodes, while rules without a screen are asked of Trail() directly.
 */
#include "game/events/endless_treasure/EndlessTreasure.h"
#include "engine/store/Folders.h"
#include "game/economy/shop/bundles/BundleHelper.h"
#include "game/rewards/RewardDrawer.h"
#include "game/ui/BasePopupHandler.h"
#include "platform/store/Wallet.h"
#include "sandbox/Command.h"
#include "tests/game/economy/shop/Buying.h"

namespace
{

using namespace Engine;
using Q7NPlatform::Store::Wallet;
using Sandbox::Command;

/// The fourth gift is the first that is sold.
struct EndlessTreasureTest : GameTest
{
    EndlessTreasureTest()
    {
        AllowEvents({"EndlessTreasure"});
        Calendar::FollowFrames(DateTime(2024, 6, 3, 12)); // the first Monday of the month
    }
    static EndlessTreasure& Trail() { return EndlessTreasure::Instance(); }
    static int Coins() { return Wallet::GetItemCount("coin"); }

    // Call it before Play. Three gifts received are those with the indices 0 to 2, so the one in
    // front is index 3, which costs money.
    static void StandBeforeTheSoldGift()
    {
        PrepareCleared(30);
        Prepare([]
        {
            // Two seasons begin in a month and early September 2023 has index 10, so early June
            // 2024, nine months on, has 10 + 2 * 9 = 28. It must fit the fixture's clock, because
            // another season sets the count back to 0.
            PlayerPrefsHelper::SetInt("EndlessTreasure_OnGoingSeasonIndex", 28);
            PlayerPrefsHelper::SetInt("EndlessTreasure_ReceivedCount", 3);
            // A popup that was never seen opens unasked, as in the test of the free gifts. Marked
            // as seen, it leaves the lobby free and is opened by its icon.
            BasePopupHandler::SetHaveEverSeen("EndlessTreasurePopup", true);
        });
    }
};

TEST_F(EndlessTreasureTest, LiesThereFromTheFirstAndTheThirdMondayForAWeek)
{
    Prepare([]
    {
        const Seasons& dates = Trail().Season.Dates;
        // Outside a season the index is -1. The last minute of Sunday the 10th still belongs to
        // season 10, midnight after it does not. On its Monday a season is already found at 7:00,
        // although Of gives its start as 8:00.
        for (const auto& [moment, index] : {
                 std::pair(DateTime(2023, 9, 3, 12), -1),
                 std::pair(DateTime(2023, 9, 4), 10),
                 std::pair(DateTime(2023, 9, 10, 23, 59), 10),
                 std::pair(DateTime(2023, 9, 11), -1),
                 std::pair(DateTime(2023, 9, 18, 7), 11),
                 std::pair(DateTime(2024, 1, 1), 18),
                 std::pair(DateTime(2024, 9, 16, 8), 35),
             })
            EXPECT_EQ(dates.At(moment).value_or(Season()).index, index) << moment.ToString();
        EXPECT_FALSE(dates.Of(9));
        // The largest int must give nothing too, instead of a date reckoned from an overflowing
        // number.
        EXPECT_FALSE(dates.Of(INT_MAX));
        EXPECT_EQ(dates.Of(11)->start, DateTime(2023, 9, 18, 8));
        EXPECT_EQ(dates.Of(11)->end, DateTime(2023, 9, 25)) << "its countdown ends when it closes";
    });
}

TEST_F(EndlessTreasureTest, FreeGiftsMoveTheTrail)
{
    PrepareCleared(25);
    Play([]
    {
        WaitFor("EndlessTreasurePopup");
        Wait(1);
        Shoot("events/trail");
        const int coins = Coins();
        Tap("EndlessTreasurePopup/Front/Button");
        WaitFor("EndlessTreasureRewardDrawer");
        Wait(0.4);
        Shoot("events/trail_taken");
        Wait(4);
        EXPECT_EQ(Coins(), coins + 20);
        EXPECT_EQ(Trail().GetReceivedCount(), 1);
        // The gift behind the front one has a button as well, but a tap on it must leave the count
        // alone.
        Tap("EndlessTreasurePopup/Near/Button");
        EXPECT_EQ(Trail().GetReceivedCount(), 1) << "it is locked";
        Tap("EndlessTreasurePopup/Front/Button");
        Wait(4);
        EXPECT_EQ(Trail().GetReceivedCount(), 2);
        Tap("EndlessTreasurePopup/Close");
        WaitForLobby();
        // Two of the three free gifts are gone, so the badge counts 3 - 2 = 1.
        EXPECT_EQ(TextOf("EndlessTreasureIcon/Badge/Count"), "1") << "another is free before the sold one";
        EXPECT_FALSE(BundleHelper::CanShowIcon(BundleType::Beginner));
    });
}

TEST_F(EndlessTreasureTest, GiftsCanComeFromATable)
{
    const std::string table = Ground::Folder() / "endless.csv";
    Play([&]
    {
        // A row has ten cells, and the last one names the shop item that makes a gift a sold one.
        // In the third row the second cell ends in the letter O, not a zero: the import reports it
        // and still takes the table.
        WriteFile(table, "100,,2,,,,,,3,\n,,,,,,,,,treasuretrail1\n0,1O,,,,,,,,\n");
        EXPECT_NE(Trail().Import(table).find("Line 3 gives no liner: \"1O\""), std::string::npos);
        // The table leaves the first ten gifts alone, so its row 0 is gift 10 and its row 2 is
        // gift 12.
        constexpr int opening = 10;
        const auto gift = [](int line) { return Trail().GetReward(opening + line); };
        EXPECT_TRUE(gift(0).isBox && !gift(0).IsSold());
        EXPECT_EQ(gift(0).rewards.at(2).count, 30) << "minutes of lives";
        EXPECT_TRUE(gift(1).IsSold() && gift(1).rewards.empty());
        EXPECT_EQ(gift(2).rewards.size(), 1);
        // A blank line between rows or a row with too few cells makes Import throw, unlike a
        // single unreadable cell, which is just reported.
        for (const char* wrong : {"5,,,,,,,,,\n\n6,,,,,,,,,\n", "5,6\n"})
        {
            WriteFile(table, wrong);
            EXPECT_THROW(Trail().Import(table), std::runtime_error) << wrong;
        }
        EXPECT_TRUE(gift(0).isBox) << "a table with a fault changes nothing";
    });
}

TEST_F(EndlessTreasureTest, GiftsRiseAboveTheChestThatTheyWereIn)
{
    StandBeforeTheSoldGift();
    // Runs after the helper and so replaces its count of 3: gift 6 lies in a chest.
    Prepare([] { PlayerPrefsHelper::SetInt("EndlessTreasure_ReceivedCount", 6); });
    Play([]
    {
        WaitForLobby();
        Tap("EndlessTreasureIcon");
        Tap("EndlessTreasurePopup/Front/Button");
        WaitFor("EndlessTreasureRewardDrawer");
        const Node& chest = WaitFor("EndlessTreasurePopup/Front/Box");
        Wait(0.4);
        Shoot("events/trail_chest");
        Vector3 sum;
        for (const RewardDrawer* gift : chest.Parent()->GetAllBelow<RewardDrawer>())
        {
            // Position is the middle of a node, so half the height is added to reach the upper
            // edge of the chest.
            EXPECT_GT(gift->GetNode().Position().y, chest.Position().y + chest.Size().y / 2);
            sum = sum + gift->GetNode().Position();
        }
        // Dividing by 2 counts on exactly two gifts. If they stand at the same distance left and
        // right of the chest, their mean x is that of the chest.
        EXPECT_NEAR(sum.x / 2, chest.Position().x, 1);
    });
}

TEST_F(EndlessTreasureTest, APriceThatTakesThePlaceOfAFreeGiftBuysNothingYet)
{
    StandBeforeTheSoldGift();
    // Index 2 is the last free gift. Once it is taken, the sold one moves under the same finger.
    Prepare([] { PlayerPrefsHelper::SetInt("EndlessTreasure_ReceivedCount", 2); });
    Play([]
    {
        WaitForTheStore();
        WaitForLobby();
        Tap("EndlessTreasureIcon");
        Tap("EndlessTreasurePopup/Front/Button");
        WaitUntil([] { return CanTap("EndlessTreasurePopup/Close"); });
        // The popup answers again, but the price does not yet, so a hasty second tap starts no
        // payment. It has to be checked at once, as 0.6 seconds later the button works.
        EXPECT_FALSE(CanTap("EndlessTreasurePopup/Front/Button"));
        Wait(0.6);
        EXPECT_TRUE(CanTap("EndlessTreasurePopup/Front/Button"));
    });
}

TEST_F(EndlessTreasureTest, ADeclinedPaymentCanBeTriedAgain)
{
    StandBeforeTheSoldGift();
    Play([]
    {
        WaitForTheStore();
        WaitForLobby();
        Tap("EndlessTreasureIcon");
        Tap("EndlessTreasurePopup/Front/Button");
        Tap(PaySheet::Decline);
        Tap("BuyFailPopup/Ok");
        // Counted after the declined attempt, so the 600 coins can come from the second one alone.
        const int coins = Coins();
        Tap("EndlessTreasurePopup/Front/Button");
        Tap(PaySheet::Buy);
        Tap("BuySuccessPopup/Ok");
        Wait(4);
        EXPECT_EQ(Coins(), coins + 600);
        EXPECT_EQ(Trail().GetReceivedCount(), 4);
        EXPECT_TRUE(CanTap("EndlessTreasurePopup/Front/Button"));
        Shoot("events/trail_bought");
    });
}

TEST_F(EndlessTreasureTest, APaidGiftMovesTheTrailAfterAKillToo)
{
    StandBeforeTheSoldGift();
    PlayAndKill([]
    {
        WaitForTheStore();
        WaitForLobby();
        Tap("EndlessTreasureIcon");
        Tap("EndlessTreasurePopup/Front/Button");
        Tap(PaySheet::Defer);
        Wait(1);
        // The payment is approved just before the kill, so the gift has to be handed over at the
        // next start, where the success popup comes first.
        Command::Run({"approve"});
    });
    Play([]
    {
        Tap("BuySuccessPopup/Ok");
        WaitForLobby();
        EXPECT_EQ(Trail().GetReceivedCount(), 4);
        Tap("EndlessTreasureIcon");
        Wait(1);
        EXPECT_TRUE(CanTap("EndlessTreasurePopup/Front/Button"));
    });
}

TEST_F(EndlessTreasureTest, ClosesWhenItsWeekIsOver)
{
    StandBeforeTheSoldGift();
    Play([]
    {
        WaitForLobby();
        Tap("EndlessTreasureIcon");
        WaitFor("EndlessTreasurePopup");
        Wait(2);
        EXPECT_TRUE(IsShown("EndlessTreasurePopup"));
        // Noon of June 3 plus seven days is past the end of the season at midnight. The popup
        // stood for two seconds before, so it is the clock that closes it.
        Calendar::Pass(TimeSpan::FromDays(7));
        WaitUntilGone("EndlessTreasurePopup");
        WaitUntilGone("EndlessTreasureIcon");
    });
}

TEST_F(EndlessTreasureTest, APaymentThatComesAfterItsWeekMovesNothing)
{
    StandBeforeTheSoldGift();
    PassDays(7);
    Play([]
    {
        WaitForLobby();
        // The item belongs to the very gift that is next in line, so it is the closed week that
        // keeps the count at 3.
        Trail().OnBought(Trail().GetReward(3).shopItemId);
        EXPECT_EQ(Trail().GetReceivedCount(), 3);
    });
}

TEST_F(EndlessTreasureTest, AnotherSeasonBeginsOnlyByTheServersClock)
{
    StandBeforeTheSoldGift();
    Command::Run({"offline"});
    Play([]
    {
        Trail().LastShownRewardIndex = 0; // he has opened it once
        // June 18 lies in the next season, June 4 in the stored one and July 2 in a later one.
        // While the server is out of reach, the phone's own date may go forward or back without a
        // reset.
        for (const DateTime day : {DateTime(2024, 6, 18), DateTime(2024, 6, 4), DateTime(2024, 7, 2)})
        {
            Calendar::Set(day);
            Trail().TryResetSeasonIndex();
            EXPECT_EQ(Trail().GetReceivedCount(), 3);
        }
    });
    Command::Run({"online"});
    PassDays(14);
    Play([]
    {
        WaitForLobby();
        EXPECT_EQ(Trail().GetReceivedCount(), 0);
        EXPECT_EQ(Trail().CountOfNews(), 3) << "the icon tells of the new gifts";
    });
}

TEST_F(EndlessTreasureTest, FirstGiftsThatWereTakenOfflineDoNotComeAgain)
{
    PrepareCleared(30);
    Prepare([] { BasePopupHandler::SetHaveEverSeen("EndlessTreasurePopup", true); });
    Command::Run({"offline"});
    Play([]
    {
        WaitForLobby();
        // Unlike StandBeforeTheSoldGift, nothing has stored a season here. When the server names
        // one later, it must be adopted without clearing the count.
        EXPECT_TRUE(Trail().TakeFreeGift());
    });
    Command::Run({"online"});
    Play([]
    {
        WaitForLobby();
        EXPECT_EQ(Trail().GetReceivedCount(), 1);
    });
}

TEST_F(EndlessTreasureTest, AfterTheOpeningGiftsTheOthersComeAgainWithASoldOneInEachRound)
{
    StandBeforeTheSoldGift();
    Play([]
    {
        WaitForLobby();
        constexpr int opening = 10, round = 12;
        int sold = 0;
        for (int i = 0; i < opening + round; ++i)
        {
            const EndlessTreasure::Gift gift = Trail().GetReward(i);
            // A sold gift moves the trail through its purchase, so its item must be among those
            // that StoreSystem::Bought knows.
            EXPECT_TRUE(!gift.IsSold() || StoreSystem::Bought.Has(gift.shopItemId)) << i << " would not move it";
            EXPECT_FALSE(gift.rewards.empty()) << i;
        }
        for (int i = opening; i < opening + round; ++i)
        {
            // From gift 10 on the rewards repeat every 12: gift 10 equals gift 10 + 12000 = 12010,
            // however far the player gets.
            EXPECT_EQ(Trail().GetReward(i).rewards, Trail().GetReward(i + round * 1000).rewards) << i;
            sold += Trail().GetReward(i).IsSold();
        }
        EXPECT_GT(sold, 0);
        PlayerPrefsHelper::SetInt("EndlessTreasure_ReceivedCount", INT_MAX); // from a damaged cloud
        // Looking ahead from the largest int must not overflow, and the number stays small enough
        // for a badge.
        EXPECT_LE(Trail().CountOfNews(), 6);
    });
}

}
