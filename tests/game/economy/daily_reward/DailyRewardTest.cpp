/*
 * Plays both forms of the daily gift: the calendar in DailyRewardPopup and the three eggs in
 * NewDailyRewardPopup, of which one can be opened a day. PreparePlayer chooses the form by the
 * install version: here 24.1212.00 brings the calendar and 24.1213.00 the eggs. The sessions then
 * go through taps, midnights and kills, and check that a gift is booked once and that a missed one
 * stays on offer.
 */
#include "engine/store/Store.h"
#include "game/boosters/BoosterHelper.h"
#include "game/economy/daily_reward/DailyRewardMediator.h"
#include "game/lobby/notices/WhatsNew.h"
#include "game/rewards/GainAnimateHelper.h"
#include "platform/core/Profile.h"
#include "platform/store/Wallet.h"
#include "tests/game/economy/ads/Watching.h"

using namespace Engine;

class DailyGift : public GameTest
{
protected:
    using Calendar = Q7NModule::DailyRewardSystem::DailyRewardSystem;

    static int Coins() { return Q7NPlatform::Store::Wallet::GetItemCount("coin"); }

    // daysTaken counts the days already taken, so 6 makes the next gift the seventh, the last of
    // the calendar.
    static void PreparePlayer(const char* installedAt, int daysTaken)
    {
        OweDailyRewards();
        PrepareCleared(8);
        Prepare([=]
        {
            Vorteq::Profile::SetInstallVersion(installedAt);
            Store::Main().SetInt(Calendar::DayKey, daysTaken);
        });
    }
};

TEST_F(DailyGift, OneEggADayAlsoAfterTheSeventh)
{
    PreparePlayer("24.1213.00", 6);
    Play([]
    {
        Tap("NewDailyRewardPopup/Egg1");
        // While the egg is being broken there is no way out of the popup; Close comes only
        // afterwards.
        EXPECT_FALSE(IsShown("NewDailyRewardPopup/Close"));
        Wait(0.55);
        Shoot("daily_reward/hammer");
        WaitFor("NewDailyRewardPopup/Close");
        const TodayRewardInfoWrapper eggs = DailyRewardMediator::LoadTodayReceiveRewardData().value();
        EXPECT_EQ(eggs.isReceive, (std::deque{false, true, false}));
        // The prize is booked but held back for its flight in the lobby, so the cached count is
        // the whole reward.
        EXPECT_EQ(GainAnimateHelper::GetTotalCachedItemCount(eggs.rewards[1].itemId), eggs.rewards[1].count);
        EXPECT_FALSE(DailyRewardMediator::CanGetReward());
        Tap("NewDailyRewardPopup/Close");
        WaitForLobby();
    });
    PassDays(3);
    Play([]
    {
        WaitUntil([] { return CanTap("NewDailyRewardPopup/Egg0"); });
        // After the seventh gift and the days away the count begins again at 1.
        EXPECT_EQ(DailyRewardMediator::GetTodayDayCount(), 1);
        // Leaves without opening an egg, which must then still be there behind the event tab.
        PressBack();
        WaitForLobby();
        Tap("EventTab");
        Wait(0.5);
        Shoot("daily_reward/tiles");
        Tap("DailyRewardEventWidget/Open");
        Tap("NewDailyRewardPopup/Egg0");
        Tap("NewDailyRewardPopup/Close");
        Wait(6); // the reward flies on the home tab
        Tap("EventTab");
        WaitFor("DailyRewardEventWidget/Timer");
    });
}

TEST_F(DailyGift, ADotLeadsToTheEggThatComesWhileTheLobbyIsOpen)
{
    PreparePlayer("24.1213.00", 6);
    Prepare([] { WhatsNew::WhatsNewHelper::SetHasSeenInCurrentVersion(true); }); // it has the same dot
    Play([]
    {
        Tap("NewDailyRewardPopup/Egg1");
        Tap("NewDailyRewardPopup/Close");
        WaitForLobby();
        EXPECT_FALSE(IsShown("EventTab/RedDot_Small"));
        // Midnight passes while the lobby is open, and the dot has to appear without a restart.
        Pass(PlayerPrefsHelper::UntilMidnight());
        Wait(2);
        WaitForLobby();
        EXPECT_TRUE(IsShown("EventTab/RedDot_Small"));
        Tap("EventTab");
        Tap("DailyRewardEventWidget/Open");
        Tap("NewDailyRewardPopup/Egg0");
        Tap("NewDailyRewardPopup/Close");
        WaitUntilGone("NewDailyRewardPopup");
        EXPECT_FALSE(IsShown("EventTab/RedDot_Small"));
    });
    PassDays(1);
    Play([]
    {
        WaitUntil([] { return CanTap("NewDailyRewardPopup/Egg0"); });
        PressBack();
        WaitForLobby();
        // The popup was left with its egg whole, so the dot stays as a reminder.
        EXPECT_TRUE(IsShown("EventTab/RedDot_Small"));
    });
}

TEST_F(DailyGift, TheCalendarsLastDayIsDoubledByAVideoAndEggsFollow)
{
    PreparePlayer("24.1212.00", 6);
    Play([]
    {
        WaitForAVideo();
        Tap("DailyRewardPopup/Take");
        // The player starts with 1000 coins and the last day pays 300 at the tap on Take. The
        // video adds the same again, which makes 1600.
        EXPECT_EQ(Coins(), 1300);
        Wait(2.2);
        Shoot("daily_reward/present");
        Tap("DailyRewardPopup/Video");
        WatchVideo();
        WaitUntilGone("DailyRewardPopup");
        EXPECT_EQ(Coins(), 1600);
    });
    PassDays(1);
    // The calendar is finished, so this install version gets the eggs from the next day on.
    Play([] { WaitFor("NewDailyRewardPopup"); });
}

TEST_F(DailyGift, AnOpenCalendarOffersTheNextGiftAtMidnight)
{
    PreparePlayer("24.1212.00", 0);
    Play([]
    {
        Tap("DailyRewardPopup/Take");
        Tap("DailyRewardPopup/Claim");
        WaitUntil([] { return CanTap("DailyRewardPopup/Take"); });
        EXPECT_EQ(TextOf("DailyRewardPopup/Take/Label"), "Close");
        Pass(PlayerPrefsHelper::UntilMidnight());
        Wait(2);
        // The popup has stayed open since yesterday, and its button must change from Close to Open
        // by itself.
        EXPECT_EQ(TextOf("DailyRewardPopup/Take/Label"), "Open");
    });
}

TEST_F(DailyGift, AVideoThatIsTappedTogetherWithTheClaimDoesNotBegin)
{
    PreparePlayer("24.1212.00", 0);
    Play([]
    {
        WaitForAVideo();
        Tap("DailyRewardPopup/Take");
        WaitUntil([] { return CanTap("DailyRewardPopup/Video"); });
        // Both buttons are pressed directly and right after each other, so that the second press
        // comes before the claim has closed the popup. Only the claim may count: 1000 + 50, with
        // no video sheet.
        WaitFor("DailyRewardPopup/Claim").Get<Button>()->Press();
        WaitFor("DailyRewardPopup/Video").Get<Button>()->Press();
        WaitUntil([] { return !GainAnimateHelper::NeedAnimate(GainWhere::Common); });
        EXPECT_FALSE(IsShown("SheetPositive"));
        EXPECT_EQ(Coins(), 1050);
    });
}

TEST_F(DailyGift, AfterAKillTheEggIsPaidOrStillWhole)
{
    PreparePlayer("24.1213.00", 0);
    const auto pick = []
    {
        Tap("NewDailyRewardPopup/Egg1");
        WaitFor("NewDailyRewardPopup/Close");
    };
    KillAtAnyFrame(pick, []
    {
        WaitForPage();
        // The test does not fix what the egg pays, so it adds up the whole list: items from the
        // wallet, and one for each booster with endless time. The sum must be 0 while the egg can
        // still be taken and 1 once it is gone.
        int owned = 0;
        for (const RewardInfo& reward : DailyRewardMediator::DailyRewardInfoList())
            owned += reward.type == RewardInfoType::COUNT ? Q7NPlatform::Store::Wallet::GetItemCount(reward.itemId) : 0;
        for (const BoosterType booster : {BoosterType::LINE, BoosterType::BOMB, BoosterType::RAINBOW})
            owned += BoosterHelper::IsInfiniteTime(booster);
        EXPECT_EQ(owned, DailyRewardMediator::CanGetReward() ? 0 : 1);
    });
}

TEST_F(DailyGift, AfterAKillTheDayIsPaidOrStillOpen)
{
    PreparePlayer("24.1212.00", 0);
    const auto take = []
    {
        // Closing the calendar before the gift is taken leads to the claim too, so the 50 coins
        // are not lost.
        Tap("DailyRewardPopup/Close");
        Tap("DailyRewardPopup/Claim");
        WaitUntilGone("DailyRewardPopup");
        EXPECT_EQ(Coins(), 1050);
    };
    KillAtAnyFrame(take, []
    {
        WaitForPage();
        // A kill may leave one of two states: 1000 coins with the gift still open, or 1050 with
        // the day used up.
        EXPECT_EQ(Coins(), DailyRewardMediator::CanGetReward() ? 1000 : 1050);
    });
}
