/*
 * Plays videos, interstitials and the banner on the sandbox's phone sheets and checks what the
 * player gets, what is reported and whether the game is free again afterwards. A typical test
 * calls Begin to have a video ready and the popups gone, starts one with Ask or a popup's button,
 * and ends it with WatchVideo or SkipVideo. Ask adds each callback that fires to heard, so an
 * expectation there lists everything up to that point. Sandbox commands bring about failures,
 * limits and odd devices; those that must hold from the start of a session are run in Prepare.
 */
#include "engine/sound/AudioSource.h"
#include "game/economy/ads/DailyCoinPopup.h"
#include "game/economy/ads/InterstitialAdManager.h"
#include "game/economy/ads/RewardAdHelper.h"
#include "game/economy/daily_spin/DailySpinHelper.h"
#include "game/economy/daily_spin/DailySpinPopup.h"
#include "game/economy/lives/HeartPurchasePopup.h"
#include "game/flow/level_popups/AdvicePopups.h"
#include "game/rewards/CustomHeartController.h"
#include "platform/core/Platform.h"
#include "platform/core/Profile.h"
#include "platform/store/Wallet.h"
#include "sandbox/Command.h"
#include "sandbox/Journal.h"
#include "tests/game/analytics/Reported.h"
#include "tests/game/economy/ads/Watching.h"
#include "ui_framework/input_locks/ScreenLock.h"

using namespace Engine;
using Q7NPlatform::Store::Wallet;
using Sandbox::Command;

class RewardAd : public GameTest
{
protected:
    RewardAd() { PrepareCleared(5); }

    // The popups are closed last, after three more seconds, so that those which come up with the
    // lobby do not cover what the test opens.
    static void Begin()
    {
        WaitForPage();
        WaitForAVideo();
        Wait(3);
        PopupUtility::CloseAll();
    }
    // A paid video is heard as "earned " and then "reward ", a failed one as "failure " alone.
    static void Ask()
    {
        RewardAdHelper::ShowVideoAd("zone", [] { heard += "earned "; }, [] { heard += "reward "; }, [] { heard += "failure "; });
    }
    // However an ad ends, whether watched, skipped, failed or refused, it must give back both the
    // screen and the sound; otherwise the player is left with a game that is locked or mute.
    static void ExpectTheGameIsFree()
    {
        EXPECT_FALSE(Q7NModule::Core::ScreenLock::IsLock());
        EXPECT_FALSE(AudioSource::IsListenerPaused());
    }

    static inline std::string heard;
};

TEST_F(RewardAd, AVideoToItsEndGivesALifeAndASkippedOneNothing)
{
    Play([]
    {
        Begin();
        HeartSystemHelper::UseHeart(3);
        const int lives = HeartSystemHelper::GetCurrentHeartCount();
        PopupUtility::Show<HeartPurchasePopup>();
        Wait(1);
        Shoot("ads_refill");
        Tap("HeartPurchasePopup/Video");
        Wait(2);
        Shoot("ads_card");
        EXPECT_TRUE(AudioSource::IsListenerPaused());
        SkipVideo();
        Wait(2);
        EXPECT_EQ(HeartSystemHelper::GetCurrentHeartCount(), lives);
        ExpectTheGameIsFree();

        Tap("HeartPurchasePopup/Video");
        WatchVideo();
        WaitUntilGone("HeartPurchasePopup");
        EXPECT_EQ(HeartSystemHelper::GetCurrentHeartCount(), lives + 1);
        // Two videos were shown, but only the one watched to its end counts as a rewarded
        // impression.
        EXPECT_EQ(Vorteq::Platform::IAARewardImp(), 1);
        EXPECT_FLOAT_EQ(Vorteq::Platform::LTV(), 0.02f);

        // The lambda steps ten frames before each look, so the rows are not read again at every
        // frame.
        WaitUntil([] { return Step(10), Reported::Rows("Chanceinfo").size() == 2; });
        Reported::Texts ends;
        for (const auto& offer : Reported::Rows("Chanceinfo")) ends.push_back(offer[1]);
        EXPECT_EQ(ends, (Reported::Texts{"fail", "success"}));
    });
}

TEST_F(RewardAd, AWatchedVideoPaysThoughTheGameIsKilledBeforeItsClose)
{
    const int lives = PlayAndKill([]
    {
        Begin();
        HeartSystemHelper::UseHeart(3);
        PopupUtility::Show<HeartPurchasePopup>();
        Tap("HeartPurchasePopup/Video");
        // The sheet is up but never tapped: the session is killed with the video still open, and
        // the life has to be there in the next one.
        WaitUntil([] { return CanTap("SheetPositive"); });
        Step(2);
        // The expected count is handed over to the next session: 5 - 3 spent + 1 for the video =
        // 3, which is the maximum less two.
        return HeartSystemHelper::GetMaxHeartCount() - 2;
    });
    Play([=]
    {
        WaitForPage();
        EXPECT_EQ(HeartSystemHelper::GetCurrentHeartCount(), lives);
    });
}

TEST_F(RewardAd, AVideoPaysThoughTheLobbyClosedItsPopupMeanwhile)
{
    OweDailyRewards();
    // Replaces the five levels of the constructor, because the wheel used at the end unlocks at
    // level 20.
    PrepareCleared(19);
    // This install version brings the calendar of DailyRewardPopup, whose video is the first to be
    // tried.
    Prepare([] { Vorteq::Profile::SetInstallVersion("24.1212.00"); });
    Play([]
    {
        WaitForAVideo();
        Tap("DailyRewardPopup/Take");
        // Closes the popup between the start and the end of its video, so the reward must not
        // depend on the popup still being there.
        const auto watch = [](std::string_view button)
        {
            Tap(button);
            PopupUtility::CloseAll();
            WatchVideo();
            Wait(2);
            ExpectTheGameIsFree();
        };
        const int coins = Wallet::GetItemCount("coin");
        watch("DailyRewardPopup/Video");
        EXPECT_EQ(Wallet::GetItemCount("coin"), coins + 50);

        HeartSystemHelper::UseHeart(3);
        PopupUtility::Show<HeartPurchasePopup>();
        watch("HeartPurchasePopup/Video");
        EXPECT_EQ(HeartSystemHelper::GetCurrentHeartCount(), 3);

        PopupUtility::Show<FreeMovesAdvicePopup>();
        watch("FreeMovesAdvicePopup/Video");
        EXPECT_TRUE(FreeMovesHelper::CanAddMoves());

        // An empty spin uses up the free one, so the popup opens on the bonus wheel, where the
        // video button is.
        DailySpinHelper::Manager().OnSpin({});
        PopupUtility::Show<DailySpinPopup>();
        watch("Bonus/Video");
        EXPECT_EQ(DailySpinHelper::UserData().todayCoinSpinCount, 1);
    });
}

TEST_F(RewardAd, AWatchedVideoIsReportedWithItsRevenueCapped)
{
    Prepare([] { Command::Run({"revenue-cap", "10"}); });
    Play([]
    {
        using Sandbox::Journal;
        Begin();
        Ask();
        WatchVideo();
        Wait(30);
        std::vector<std::string> stages;
        // Both kinds of entry go into one list in the order of the journal, so the comparison
        // checks the sequence as well as the stages.
        for (const auto& [what, values] : Journal::Read(Journal::LogServer))
            if (what == "impression" || what == "ad_callback_timing") stages.emplace_back(values.at("v1").as_string());
        EXPECT_EQ(stages, (std::vector<std::string>{"chance", "delay", "REWARDED_BEFORE_CLOSED", "success"}));

        const auto attributed = Journal::Read(Journal::Attribution);
        const auto revenue = std::ranges::find(attributed, "(ad-revenue)", &Journal::Entry::what);
        // An assertion that ends the test here, since the next line reads through the iterator.
        ASSERT_NE(revenue, attributed.end());
        EXPECT_DOUBLE_EQ(revenue->values.at("revenue").as_double(), 0.01);
        // The cap lowers only the revenue that is attributed; the amount of the single impression
        // stays at 0.02 beside it.
        EXPECT_EQ(revenue->values.at("imp_level_revenue"), "0.02");
    });
}

TEST_F(RewardAd, WhoComesBackAfterHoursHasAVideoThatPlays)
{
    Play([]
    {
        Begin();
        Pass(TimeSpan::FromHours(3));
        // Leaves time after the return for a video to be ready again, before the popups are closed
        // and one is asked for.
        Wait(8);
        PopupUtility::CloseAll();
        Ask();
        WatchVideo();
        Wait(3);
        EXPECT_EQ(heard, "earned reward ");
    });
}

TEST_F(RewardAd, ExpiredVideosFailAndTheSecondFailureIsMadeUpForOnceADay)
{
    Play([]
    {
        Begin();
        Command::Run({"expire-ads"});
        Ask();
        Tap("RewardAdFailPopup/Ok");
        ExpectTheGameIsFree();
        // Lets time go on after the popup, so that a failure told twice would show up in heard.
        Pass(TimeSpan::FromSeconds(1));
        Wait(3);
        EXPECT_EQ(heard, "failure ");

        Command::Run({"ads", "fail-to-show"});
        Ask();
        WaitUntil([] { return CanTap("RewardAdFailSorryPopup/Claim"); });
        // The second failure is made up for with a window of endless lives. It runs before Claim
        // is tapped, so leaving with the back button loses nothing.
        EXPECT_TRUE(RewardAdHelper::IsRewardAdDisabled());
        EXPECT_TRUE(HeartSystemHelper::IsInfinityTime()) << "a kill would take what is shown";
        PressBack();
        WaitUntilGone("RewardAdFailSorryPopup");

        Ask();
        Tap("RewardAdFailPopup/Ok");
        // The third request gets the plain popup again, as the gift comes once a day. The failure
        // that was made up for is still heard, which makes three.
        EXPECT_EQ(heard, "failure failure failure ");
        ExpectTheGameIsFree();
    });
}

TEST_F(RewardAd, ALateCancelPaysAndSoDoesACloseThatIsNeverReported)
{
    Play([]
    {
        Begin();
        Command::Run({"ad-length", "60"});
        Ask();
        // The skip comes after 31 of the 60 seconds and still pays, unlike the early skip in the
        // first test.
        Wait(31);
        SkipVideo();
        Wait(2);
        EXPECT_EQ(heard, "earned reward ");

        Command::Run({"ads", "never-close"});
        // Taken before the request, because the last check is about this same unit: it must be
        // available again although its close was never reported.
        const Ptr<AdManager::Video> unit = AdManager::Instance()->VideoInst();
        Ask();
        // The sheet is dismissed at once, but no close and so no cancel reaches the game. The
        // request has to settle itself within the four seconds, and it settles as paid.
        SkipVideo();
        Wait(4);
        EXPECT_EQ(heard, "earned reward earned reward ");
        ExpectTheGameIsFree();
        EXPECT_TRUE(unit->IsAvailable());
    });
}

TEST_F(RewardAd, AVideoThatIsStartedFromAnothersCloseIsClosedToo)
{
    Play([]
    {
        Begin();
        using Result = AdManager::Video::Result;
        std::vector<Result> results;
        AdManager::Instance()->ShowVideo("first", [&](Result first)
        {
            results.push_back(first);
            // The second video starts while the first one's callback is still running, so what
            // clears away the first must leave the state of the second alone.
            AdManager::Instance()->ShowVideo("second", [&](Result second) { results.push_back(second); });
        });
        SkipVideo();
        Wait(2);
        WatchVideo();
        Wait(1);
        EXPECT_EQ(results, (std::vector{Result::USER_CANCELED, Result::COMPLETE_SHOW}));
        ExpectTheGameIsFree();
    });
}

TEST_F(RewardAd, WithALimitOfThreeTheFourthIsRefusedUntilMidnight)
{
    Prepare([] { Command::Run({"config", "promotion", R"({"rewardDailyLimit": 3})"}); });
    Play([]
    {
        Begin();
        const auto watch = []
        {
            Ask();
            WatchVideo();
            Wait(2);
        };
        for (int i = 0; i < 3; ++i) watch();
        Ask();
        // The played day starts at noon, which leaves just under twelve hours until midnight.
        EXPECT_NE(TextOf("PhoneSheet").find("3 out of 3 ads today.\nPlease wait for 11 hours and 59 minutes"), std::string::npos);
        // Here the button only closes the notice. A refusal is no failure, so heard stays at three
        // rewards.
        Tap("SheetPositive");
        Wait(1);
        EXPECT_EQ(heard, "earned reward earned reward earned reward ");
        ExpectTheGameIsFree();

        // Twelve hours from noon reach the next day, and the count of watched videos must start
        // again.
        Pass(TimeSpan::FromHours(12));
        Command::Run({"ads", "fine"});
        AdManager::Video::AdShowStatusResult today;
        EXPECT_TRUE(AdManager::Instance()->IsPossibleToShowVideo(today));
        EXPECT_EQ(today.adShowStatus, AdManager::Video::AdShowStatus::SHOWABLE);
        EXPECT_FALSE(today.IsVideoExposureLimitReached());
    });
}

TEST_F(RewardAd, WithoutANetworkNobodyIsCalledAndFailedLoadsAreTriedAgain)
{
    Prepare([] { Command::Run({"offline"}); });
    Play([]
    {
        WaitForPage();
        Wait(3);
        PopupUtility::CloseAll();
        EXPECT_FALSE(RewardAdHelper::IsPossibleToShowVideo());
        Ask();
        Tap("NoConnectionPopup/Ok");
        // Without a network the player gets the popup, and none of the three callbacks is called.
        EXPECT_EQ(heard, "");
        Command::Run({"online"});
        // Nothing is restarted here: the loads that failed offline have to be tried again by the
        // game itself.
        WaitForAVideo();
    });
}

TEST_F(RewardAd, AWeakDeviceKeepsAsManyVideosAsWereTriedInItsLastRun)
{
    Prepare([] { Command::Run({"memory", "3072"}); });
    const auto countAfter = [](int tries)
    {
        return Play([tries]
        {
            WaitForPage();
            if (tries > 0) RewardAdHelper::SetTodayVideoShowTryCount(tries);
            return AdManager::VideoInstanceCount;
        });
    };
    // The order of the three runs matters, as each count follows from the run before. The first
    // has no predecessor and gets three videos; the second follows a run without a try and still
    // keeps one; the third follows the run that stored two tries.
    EXPECT_EQ(countAfter(0), 3);
    EXPECT_EQ(countAfter(2), 1);
    EXPECT_EQ(countAfter(0), 2);
}

TEST_F(RewardAd, InterstitialsAndTheBannerComeOnlyInTheirModes)
{
    Play([]
    {
        Begin();
        using Result = InterstitialAdManager::Result;
        // Asks for an interstitial and returns its result. isShown says whether a sheet has to be
        // closed. The callback writes to a local variable, so the helper must not return before it
        // has been called.
        const auto show = [](bool isShown)
        {
            std::optional<Result> result;
            InterstitialAdManager::Instance()
                .ShowInterstitialWithCallback(InterstitialAdZone::ClearPopup, false, [&](Result value)
            {
                result = value;
            }).Start();
            if (isShown) WatchVideo();
            WaitUntil([&] { return result.has_value(); });
            return *result;
        };
        EXPECT_EQ(show(false), Result::NOT_POSSIBLE_TO_SHOW);

        AdManager& ads = *AdManager::Instance();
        // The manager is stopped before it runs in another mode; until now it would show no
        // interstitial.
        ads.Stop();
        ads.Run(AdManagerMode::All);
        WaitFor("PhoneBanner");
        Shoot("ads_banner");
        ads.HideBanner();
        EXPECT_FALSE(IsShown("PhoneBanner"));
        // The reload drops the banner at once, and the new one becomes visible by itself although
        // the old one had been hidden.
        ads.BannerReload();
        EXPECT_FALSE(ads.BannerInst()->IsLoaded());
        WaitUntil([&] { return ads.BannerInst()->IsVisible(); });
        ads.HideBanner();

        ads.SkipInterstitialOnce();
        // The skip is used up by the first request, so the second one is shown and starts the
        // interval that refuses the third.
        EXPECT_EQ(show(false), Result::NOT_POSSIBLE_TO_SHOW);
        EXPECT_EQ(show(true), Result::CLOSED);
        EXPECT_EQ(show(false), Result::NOT_POSSIBLE_TO_SHOW) << "within the zone's interval";
        EXPECT_EQ(InterstitialAdManager::ShowCountInLifetime(), 1);
        EXPECT_EQ(Vorteq::Platform::IAARewardImp(), 0);
        ExpectTheGameIsFree();
    });
}

TEST_F(RewardAd, AFailedInterstitialsRetryLeavesTheOneThatHasComeMeanwhile)
{
    Play([]
    {
        Begin();
        AdManager& ads = *AdManager::Instance();
        ads.Stop();
        // Makes the first load fail, which leaves a retry to come. The ad fetched by
        // RunInterstitialAds arrives before it, and the late retry must not throw that one away.
        Command::Run({"ads", "no-fill"});
        ads.Run(AdManagerMode::Interstitial);
        Wait(2);
        Command::Run({"ads", "fine"});
        const auto isLoaded = [&] { return ads.InterstitialInst()->IsLoaded("zone"); };
        EXPECT_FALSE(isLoaded());
        ads.RunInterstitialAds();
        WaitUntil(isLoaded);
        // 160 looks of 0.2 seconds watch the loaded ad for 32 seconds, and the assertion stops at
        // the first one that misses it.
        for (int i = 0; i < 160; ++i)
        {
            Wait(0.2);
            ASSERT_TRUE(isLoaded());
        }
        EXPECT_FALSE(ads.VideoInst()->IsAvailable()) << "this run has none";
    });
}

TEST_F(RewardAd, TheDailyCoinsAreBookedWithTheirCount)
{
    Play([]
    {
        Begin();
        const int coins = Wallet::GetItemCount("coin");
        // Sets the clock to 23:55, so the timer has to read 00:04 and some seconds after the short
        // wait.
        Pass(PlayerPrefsHelper::UntilMidnight() - TimeSpan::FromMinutes(5));
        PopupUtility::Show<DailyCoinPopup>();
        Wait(1);
        EXPECT_TRUE(TextOf("DailyCoinPopup/Timer").starts_with("00:04:")) << "all of the clock, however little is left";
        EXPECT_FALSE(CanTap("DailyCoinPopup/Watch"));
        // Called on the popup itself, because the Watch button cannot be tapped at this point.
        WaitFor("DailyCoinPopup").Get<DailyCoinPopup>()->GiveReward();
        EXPECT_EQ(Wallet::GetItemCount("coin"), coins + 80);
        Wait(6);
        EXPECT_NE(TextOf("DailyCoinPopup/Watch").find("(1/3)"), std::string::npos);
        Tap("DailyCoinPopup/Close");
    });
}
