/*
 * Drives flying gains, milestone and event popups, chests and bubbles through real screens and
 * compares what they show with what is owned. The recurring point is that booking and showing are
 * separate: a claim changes the wallet at once, while the bars hold the old amount until the
 * animation lands or is cut short. Except for the curtain test, which runs in the lobby, each one
 * starts from ShowSheet, then steps frames or waits seconds before it looks.
 */
#include "game/app/CurtainHelper.h"
#include "game/data/PlayerPrefsHelper.h"
#include "game/rewards/CoinStatusBarHandler.h"
#include "game/rewards/EventStartRewardPopup.h"
#include "game/rewards/HeartStatusBarHandler.h"
#include "game/rewards/MilestoneRewardPopup.h"
#include "game/rewards/RewardBubble.h"
#include "game/rewards/RewardChests.h"
#include "game/rewards/RewardManager.h"
#include "tests/game/economy/BarsTest.h"
#include "ui_framework/input_locks/ScreenLock.h"

namespace
{

using namespace Engine;
using Q7NModule::Core::ScreenMultiLock;
using testing::ElementsAre;

// Gives each test 1000 coins, the base of the coin totals expected below.
struct RewardScreensTest : BarsTest
{
    RewardScreensTest()
    {
        PrepareCleared(2);
        Prepare([] { Own("coin", 1000); });
    }
    static std::string Coins() { return TextOf("Sheet/CoinBar"); }
};

TEST_F(RewardScreensTest, AClaimIsOwnedAtOnceAndSeenAsItLands)
{
    Play([]
    {
        ShowSheet();
        // The two coin entries, 20 and 5, are booked before the first frame: 1000 + 25 = 1025. The
        // heart bar must not turn unlimited yet, as that waits for the landing.
        const Task<bool> claim = RewardManager::ClaimAndFly(
            {{RewardInfo::Coin(20), RewardInfo::Hammer(3), RewardInfo::HeartInfinite(90), RewardInfo::Coin(5)}, "test", GainWhere::Store});
        EXPECT_EQ(Wallet::GetItemCount("coin"), 1025);
        EXPECT_FALSE(HeartStatusBarHandler::IsInfinite());

        std::vector<int> seen;
        // The frame limit makes a claim that does not finish fail the checks below instead of
        // hanging the run.
        for (int frame = 0; frame < 300 && !claim.IsDone(); ++frame)
        {
            Step();
            // Stores a number when it differs from the last one, so the list holds the steps the
            // bar went through and not one entry per frame.
            if (const int shown = std::stoi(Coins()); seen.empty() || seen.back() != shown) seen.push_back(shown);
            if (frame == 32) Shoot("rewards_gain");
            if (frame == 80) Shoot("rewards_landing");
        }
        // The first step is 7 and nine steps of 2 follow: 1000 + 7 + 18 = 1025, the wallet's
        // total.
        EXPECT_THAT(seen, ElementsAre(1000, 1007, 1009, 1011, 1013, 1015, 1017, 1019, 1021, 1023, 1025));
        EXPECT_TRUE(claim.IsDone() && HeartStatusBarHandler::IsInfinite() && PopupUtility::IsNoPopup() && !ScreenMultiLock::IsLock());
    });
}

TEST_F(RewardScreensTest, AGainThatIsCutShortLeavesNothingPendingOrLocked)
{
    Play([]
    {
        ShowSheet();
        RewardManager::ClaimAndFly({{RewardInfo::Coin(500), RewardInfo::Bomb(1)}, "test"}).Start();
        Wait(0.4);
        // Closing everything 0.4 seconds in interrupts the flight. The bar must still catch up to
        // 1000 + 500, and neither the lock nor the flying coin may stay behind.
        PopupUtility::CloseAll();
        Wait(2);
        EXPECT_EQ(Coins(), "1500");
        EXPECT_FALSE(ScreenMultiLock::IsLock() || IsShown("GainCoin"));
    });
}

TEST_F(RewardScreensTest, AMilestoneIsGivenOnceWhereverTheGameDies)
{
    KillAtAnyFrame(
        []
    {
        ShowSheet();
        // The callback stores the mark that belongs to the reward; the second lambda relies on
        // mark and reward being saved together.
        PopupUtility::Show<MilestoneRewardPopup>(
            {{RewardInfo::HeartInfinite(60), RewardInfo::Coin(1000)}, [] { PlayerPrefsHelper::SetBool("taken", true); }});
        Wait(1);
        PressBack();
        Wait(1.2);
        EXPECT_EQ(Coins(), "1000") << "the key does nothing while it appears";
        PressBack();
        WaitUntilGone("MilestoneRewardPopup");
        EXPECT_EQ(Coins(), "2000");
    }, []
    {
        WaitUntil(HeartSystemHelper::IsInitialized);
        // Two states are allowed, whatever the frame of death: the mark with 1000 + 1000 coins and
        // unlimited hearts, or no mark, 1000 coins and no unlimited time.
        EXPECT_EQ(Wallet::GetItemCount("coin"), PlayerPrefsHelper::GetBool("taken") ? 2000 : 1000);
        EXPECT_EQ(HeartSystemHelper::IsInfinityTime(), PlayerPrefsHelper::GetBool("taken"));
    });
}

TEST_F(RewardScreensTest, AnEventsStartRewardWaitsForItsClaim)
{
    Play([]
    {
        ShowSheet();
        const RewardInfos rewards{RewardInfo::HeartInfinite(60)};
        // The reward is claimed here, before the popup opens. What waits for the button is the
        // display, so the heart bar shows no unlimited mark until the tap.
        RewardManager::Claim({rewards, "test", GainWhere::Match3D});
        PopupUtility::Show<EventStartRewardPopup>({"Reward", rewards, GainWhere::Match3D});
        Wait(1);
        // Unlike the milestone popup, this one does not take the back key as a claim: two seconds
        // later the mark is still hidden and Claim can still be tapped.
        PressBack();
        Wait(2);
        EXPECT_FALSE(IsShown("Sheet/HeartBar/Unlimited"));
        Tap("EventStartRewardPopup/Claim");
        WaitUntilGone("EventStartRewardPopup");
        EXPECT_FALSE(BasePopupHandler::HaveEverSeen("EventStartRewardPopup"));
        EXPECT_TRUE(IsShown("Sheet/HeartBar/Unlimited"));
    });
}

TEST_F(RewardScreensTest, TheCurtainLiftsHoweverAnEventsRewardCloses)
{
    Play([]
    {
        WaitForLobby();
        EventStartRewardPopup::ShowBooked({"Reward", {RewardInfo::HeartInfinite(60)}, GainWhere::Match3D}).Start();
        Wait(1.5);
        EXPECT_TRUE(CurtainHelper::IsShowing());
        // The popup is closed from outside, without a tap on Claim, so lifting the curtain must
        // not depend on the button.
        PopupUtility::CloseAll();
        Wait(1);
        EXPECT_FALSE(CurtainHelper::IsShowing());
    });
}

TEST_F(RewardScreensTest, AnEventsChestOpensByHowMuchIsInIt)
{
    Play([]
    {
        ShowSheet();
        // A row holds the number of rewards, the calm flag and the expected animation state. The
        // state does not simply grow with the number: 9 gives "09" but 12 gives "05" again, and a
        // calm chest with 5 shows "04", which an ordinary one shows for 4.
        for (const auto& [count, isCalm, opening] : std::vector<std::tuple<size_t, bool, std::string>>{{1, false, "01"},
                                                                                                       {4, false, "04"},
                                                                                                       {7, false, "05"},
                                                                                                       {9, false, "09"},
                                                                                                       {12, false, "05"},
                                                                                                       {3, true, "03"},
                                                                                                       {5, true, "04"}})
        {
            PopupUtility::Show<EventStartRewardPopup>(
                {.title = "Rewards", .chestRewards = RewardInfos(count, RewardInfo::Hammer(1)), .isChestCalm = isCalm});
            WaitFor("EventStartRewardPopup/Claim");
            EXPECT_EQ(Find("EventStartRewardPopup/Chest")->Get<Animation>()->State(), opening);
            PopupUtility::CloseAll();
            // The next round looks the popup up by the same name, so the old one must be gone or
            // its chest could be read instead.
            WaitUntilGone("EventStartRewardPopup");
        }
    });
}

TEST_F(RewardScreensTest, AChestWaitsForTheClaimAndForItsCaller)
{
    Play([]
    {
        BoxRewardAnimator& box = *Template::Named("BoxRewardAnimator")->Make(ShowSheet())->Get<BoxRewardAnimator>();
        const RewardInfos rewards{RewardInfo::Hammer(1), RewardInfo::Coin(300), RewardInfo::HeartInfinite(30)};
        // Keeps the task open after the tap until the caller clears the flag, while the screen
        // lock is already released.
        box.NeedToWait = true;
        // No callback is passed, so this run books nothing; that is why the bar ends at 1300 below
        // and not at 1600.
        Task<> opening = box.GainRewardAsync(rewards);
        Tap("BoxRewardAnimator/Claim");
        Wait(3);
        EXPECT_FALSE(opening.IsDone() || ScreenMultiLock::IsLock());
        box.NeedToExit = true;
        box.NeedToWait = false;
        // Two frames after the flag is cleared the task is done, yet the box is still shown, so
        // the same box can be opened again below.
        Step(2);
        EXPECT_TRUE(opening.IsDone() && IsShown("BoxRewardAnimator"));

        opening = box.GainRewardAsync(rewards, [&] { RewardManager::Claim({rewards, "test"}); });
        Wait(2.4);
        Shoot("rewards_chest");
        Tap("BoxRewardAnimator/Claim");
        Wait(0.3);
        // Shortly after the tap the bar still holds 1000; it reaches 1000 + 300 by the time the
        // box is gone.
        EXPECT_EQ(CoinStatusBarHandler::CoinCountOnUI(), 1000);
        WaitUntilGone("BoxRewardAnimator");
        EXPECT_EQ(Coins(), "1300");
        EXPECT_FALSE(ScreenMultiLock::IsLock());
    });
}

TEST_F(RewardScreensTest, ABubblePointsAtTheMiddleOfItsParentFromEitherSide)
{
    Play([]
    {
        const Ref<Node> chest = Node::Create("Chest", ShowSheet());
        chest->SetSize({120, 120});
        // Shows a bubble, shifts its pivot with the given method and returns how far the tail's
        // middle lies sideways from the chest's origin, in the chest's own units. The member
        // pointer lets one body measure both sides.
        const auto miss = [&](void (RewardBubble::*reachLessFar)(float))
        {
            RewardBubble& bubble = *RewardBubble::Show({RewardInfo::Coin(1), RewardInfo::Hammer(3)}, {0, 60}, *chest);
            (bubble.*reachLessFar)(50);
            Wait(0.5);
            const Node& tail = *bubble.GetNode().Find("Body/Tail");
            return std::abs(chest->ToLocal(tail.ToWorld(tail.LocalRect().Center())).x);
        };
        EXPECT_LT(miss(&RewardBubble::SetPivotRight), 10);
        EXPECT_LT(miss(&RewardBubble::SetPivotLeft), 10);
    });
}

TEST_F(RewardScreensTest, AParentHasOneBubbleUntilTheNextPress)
{
    Play([]
    {
        Node& sheet = ShowSheet();
        const Ref<Node> first = Node::Create("First", sheet), second = Node::Create("Second", sheet), third = Node::Create("Third", sheet);
        second->SetLocalPosition({260, -100});
        second->SetSize({200, 200});
        const RewardInfos rewards{RewardInfo::Coin(500), RewardInfo::InfiniteBomb(30), RewardInfo::HeartInfinite(90), RewardInfo::Hammer(3),
                                  RewardInfo::ContinueTicket(1)};
        RewardBubble::Show({RewardInfo::Coin(1)}, {}, *first);
        // Takes the place of the bubble shown on the same parent just before, so the single coin
        // of that one must not appear in the text read below.
        RewardBubble::Show(rewards, {0, 180}, *first);
        const RewardBubbleLook column{.constraint = RewardBubbleLook::Constraint::FixedColumnCount,
                                      .fixedRowOrColumn = 2,
                                      .bubbleColor = BubbleColor::Pink,
                                      .isPointUp = true};
        RewardBubble::Show({rewards[0], rewards[3], rewards[4]}, {0, -300}, *second, column)->SetPivotRight(50);
        RewardBubbleHelper::ShowAsync(rewards, {}, *third).Start();
        Template::Named("LuckyStarIcon")->Make(sheet)->SetLocalPosition({-260, -100});
        Template::Named("EventStartRewardButton")->Make(sheet)->SetLocalPosition({0, -540});
        Find("EventStartRewardButton")->Get<EventStartRewardButton>()->SetText("Join", 90);
        Wait(0.5);
        Shoot("rewards_bubbles");
        EXPECT_EQ(RewardBubble::ActiveBubbleCount(), 2);
        // Captions follow the order of the list: 500 coins, 30 minutes, 90 minutes, 3 hammers and
        // 1 ticket.
        EXPECT_EQ(TextOf("First/RewardBubble"), "500|30m|1h 30m|x3|x1");
        EXPECT_NEAR(second->ToLocal(Find("Second/Tail")->Position()).x, 0, 40) << "one that hangs to the side still points at its parent";

        // The parent is hidden during the press, to show that a bubble which cannot be seen at
        // that moment is dropped as well.
        second->SetActive(false);
        // A drag that ends where it starts, in no time, is a plain press.
        Drag({5, 640}, {5, 640}, 0);
        Wait(0.3);
        second->SetActive(true);
        EXPECT_EQ(RewardBubble::ActiveBubbleCount(), 0);

        RewardBubbleHelper::ShowAsync({rewards[2]}, {}, *third).Start();
        // Read without a frame in between, so the caption must be filled in before Start returns.
        EXPECT_EQ(TextOf("Third/RewardBubble"), "1h 30m");
        EXPECT_FALSE(IsShown("Third/Unlimited/Unlimited")) << "the heart has the mark in its picture";
        RewardBubble::AbandonImmediate(*third);
        EXPECT_EQ(RewardBubble::ActiveBubbleCount(), 0);
    });
}

TEST_F(RewardScreensTest, ABubbleThatIsPartOfAScreenWaitsForThePressToo)
{
    Play([]
    {
        const Ref<Node> bubble = Template::Named("RewardBubble")->Make(ShowSheet());
        // Fills a bubble that was placed on the sheet by hand instead of having one created for a
        // parent. It must outlast the second of waiting, and the press then switches its node off;
        // the Ref lets the test ask the node afterwards.
        bubble->Get<RewardBubble>()->Show({RewardInfo::Coin(500)}).Start();
        Wait(1);
        EXPECT_EQ(TextOf("Sheet/RewardBubble"), "500");
        Drag({5, 640}, {5, 640}, 0);
        Wait(0.3);
        EXPECT_FALSE(bubble->IsActiveSelf());
    });
}

}
