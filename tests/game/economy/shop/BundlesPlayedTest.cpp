/*
 * Plays through the bundles as a player meets them: after a win, a defeat, an advertisement or a
 * return to the lobby, by popup, icon or banner, and through the pay sheet to the goods. Begin
 * sets up the progress, the date and the days since the install before Play starts the game. Win
 * and BackFromALevel lead to the lobby's offers, while Lose and GiveUpUntil lead to those made
 * before a level is given up. The coin sums are exact, so goods given twice or not at all show up
 * at once.
 */
#include "engine/scene/Template.h"
#include "engine/text/Text.h"
#include "game/app/LocalizationMediator.h"
#include "game/app/SwitchSceneManager.h"
#include "game/boosters/BoosterHelper.h"
#include "game/economy/ads/InterstitialAdManager.h"
#include "game/economy/lives/HeartPurchasePopup.h"
#include "game/economy/shop/store/StoreSystem.h"
#include "game/flow/level_popups/ReadyPopup.h"
#include "game/levels/CurrentGameData.h"
#include "game/lobby/LevelPage.h"
#include "game/play/CustomPlayGameController.h"
#include "game/play/PlayPage.h"
#include "game/rewards/GainAnimateHelper.h"
#include "sandbox/Command.h"
#include "tests/game/economy/shop/Offers.h"

namespace
{

struct Bundles : OffersTest
{
    // Stands between Begin and Play, so the record is there when the game starts.
    static void HasPaid()
    {
        Prepare([] { StoreData::SetIsRich(true); });
    }

    // Wins the level and closes its popup, which leads back to the lobby, where the offers open. A
    // null booster means a plain win.
    static void Win(int level, const char* withBooster = nullptr)
    {
        WaitForTheStore();
        EnterLevel(level);
        WaitForTurn();
        // One is gained and used up again, so the wallet ends where it began and later counts show
        // the bundle's goods alone.
        if (withBooster) Wallet::Gain(withBooster, 1, ""), BoosterHelper::ConsumeBoosterItem(withBooster);
        WinLevel();
        Tap("ClearPopup/Close");
    }

    // Leaves a level that was neither won nor lost. The page is told which level the player came
    // from, and the callers wait for the lobby or its popup themselves.
    static void BackFromALevel()
    {
        WaitForTheStore();
        EnterLevel(2);
        WaitForTurn();
        SwitchSceneManager::SwitchPage<LevelPage>(LevelPageParameters{.previousLevelIndex = 2});
    }

    static void Lose(int level)
    {
        WaitForTheStore();
        EnterLevel(level);
        LoseLevel();
    }

    /// Through its warnings, until that comes.
    static void GiveUpUntil(const char* popup)
    {
        // Each close may bring another warning, and the wait lets it appear before the next look.
        // Three taps are the limit; if the popup has not come by then, the last wait decides.
        for (int i = 0; i < 3 && !IsShown(popup); ++i) Tap("ContinuePopup/Close"), Wait(1);
        WaitFor(popup);
    }
};

TEST_F(Bundles, TheBeginnersFollowsAWinAtLevelEightAndThanksOnce)
{
    Begin(8);
    Play([]
    {
        WaitForLobby();
        Look("BeginnerBundleIcon");
        // Level 2 is already behind the player, so winning it leaves the highest cleared level at
        // the 8 that opens the bundle.
        Win(2);
        Tap("BeginnerBundlePopup/Buy");
        // A declined payment must leave the popup open, as the same one is bought from below.
        Tap(PaySheet::Decline);
        Dismiss("BuyFailPopup");
        // Read after the win, so that the coins of the level do not blur the bundle's 2500.
        const int before = Coins();
        EXPECT_EQ(TextOf("BeginnerBundlePopup/Panel/Title"), "Beginner Bundle");
        EXPECT_EQ(TextOf("BeginnerBundlePopup/Items"), "x1|x1|x1|x1|1h");
        BuyIn("BeginnerBundlePopup");
        Look("BuySuccessPopup");
        Dismiss("BuySuccessPopup");
        WaitForLobby();
        EXPECT_EQ(Coins(), before + 2500);
        EXPECT_FALSE(IsShown("BeginnerBundleIcon"));
    });
}

TEST_F(Bundles, TheBeginnersFollowsAnInterstitialInTheLobbyOnceInARun)
{
    Begin(9);
    Play([]
    {
        WaitForLobby();
        // With 9 levels cleared the win at level 8 is no reason, so it is the interstitial that
        // opens the popup. The return from a level afterwards must not open it again.
        InterstitialAdManager::Instance().ShowInterstitialWithCallback(InterstitialAdZone::ClearPopup, false).Start();
        Dismiss("BeginnerBundlePopup");
        BackFromALevel();
        WaitForLobby();
    });
}

TEST_F(Bundles, EachOfTheLobbysOpensOnItsDayAndIsBoughtThroughItsIcon)
{
    // The figures satisfy each bundle's own rule: 23 levels for Christmas, nine days for the two
    // holiday gifts with their wait of eight, and eight days for the lucky one with its week.
    const struct
    {
        const char *popup, *icon;
        Engine::DateTime day;
        int cleared, daysSinceInstall, coins;
    } offers[]{
        {"HalloweenBundlePopup", "HalloweenBundleIcon", {2024, 10, 31, 12}, 5, 0, 4500},
        {"ChristmasBundlePopup", "ChristmasBundleIcon", {2024, 12, 6, 12}, 23, 0, 4500},
        {"SantaGiftBundlePopup", "SantaGiftIcon", {2024, 12, 24, 12}, 23, 9, 7200},
        {"CupidSecretBundlePopup", "CupidSecretIcon", {2025, 2, 10, 12}, 5, 9, 7200},
        {"ValentineBundlePopup", "ValentineBundleIcon", {2025, 2, 14, 12}, 50, 0, 4500},
        {"LuckyBundlePopup", "LuckyBundleIcon", {2026, 3, 4, 12}, 5, 8, 2700},
    };
    for (const auto& offer : offers)
    {
        SCOPED_TRACE(offer.popup);
        // Each offer gets a phone of its own, so purchases and showings of one do not reach the
        // next.
        UsePhone(offer.popup);
        Begin(offer.cleared, offer.day, offer.daysSinceInstall);
        if (offer.cleared == 50) HasPaid(); // or the beginner's would come first
        Play([&]
        {
            BackFromALevel();
            // The popup that opens by itself is turned down first, so the purchase has to go
            // through the icon.
            Dismiss(offer.popup);
            WaitForLobby();
            Look(offer.icon);
            Tap(offer.icon);
            BuyIn(offer.popup);
            Dismiss("BuySuccessPopup");
            WaitFor("GainItemAnimatePopup");
            EXPECT_EQ(Coins(), offer.coins);
            EXPECT_FALSE(IsShown(offer.icon));
        });
    }
}

TEST_F(Bundles, WhatIsApprovedWhileItsOfferIsOpenIsNotSoldAgain)
{
    Begin(5, {2024, 10, 31, 12});
    Play([]
    {
        BackFromALevel();
        Tap("HalloweenBundlePopup/Buy");
        // A deferred payment leaves the bundle's popup open behind the message box. When the
        // approval comes, the popup has to close, or the same bundle could be paid for again.
        Tap(PaySheet::Defer);
        WaitFor("MessageBoxAnim");
        Sandbox::Command::Run({"approve"});
        WaitUntilGone("HalloweenBundlePopup");
        EXPECT_EQ(Coins(), 4500);
    });
}

TEST_F(Bundles, HalloweensIconCountsDownOnceTappedAndAnIconGoesWithItsTime)
{
    // Eight days since the install bring the lucky bundle as well, whose icon is needed at the
    // end.
    Begin(5, {2024, 10, 31, 12}, 8);
    Play([]
    {
        WaitForLobby();
        EXPECT_EQ(TextOf("HalloweenBundleIcon"), "SALE");
        Tap("HalloweenBundleIcon");
        // From noon to midnight it is twelve hours, and a moment has passed, hence 11:59. The
        // seconds are running and left out.
        EXPECT_TRUE(TextOf("HalloweenBundlePopup/Timer").starts_with("11:59:"));
        Dismiss("HalloweenBundlePopup");
        EXPECT_TRUE(TextOf("HalloweenBundleIcon").starts_with("11:59:"));

        // A layout made up for this test: the component must fill the text and open the popup in
        // any node that carries it, not just in the icon's own template.
        constexpr const char* anyLayout = R"(<node><BundleUtilityComponent bundleType="Halloween" timerText="."/>
                                             <CountdownText/><Text/></node>)";
        const Engine::Ref<Engine::Node> layout = Engine::Template::Read(anyLayout, "AnyLayout")->Make(LevelPage::Instance->GetNode());
        EXPECT_TRUE(layout->Get<Engine::Text>()->GetText().starts_with("11:59:"));
        // The layout has no button, so the click is called on its first component, the one that
        // stands first in the template.
        CallByName(*layout->Components().front(), "OnClick").Start();
        Dismiss("HalloweenBundlePopup");
        layout->Destroy();
        Tap("ShopTab");
        Look("StoreTab/HalloweenBundle");
        Tap("HomeTab");

        WaitFor("LuckyBundleIcon");
        // Ends the offer three seconds from now while the lobby stays open; the icon has to go
        // without a new entry.
        PlayerPrefsHelper::SetDateTime("LUCKY_BUNDLE_ACTIVATE_EXPIRE_KEY", PlayerPrefsHelper::Now().AddSeconds(3));
        WaitUntilGone("LuckyBundleIcon");
    });
}

TEST_F(Bundles, ABoostersBundleFollowsItsUseOnceADayAndItsCoinsFlyOnlyOnce)
{
    Begin(12);
    HasPaid();
    Play([]
    {
        Win(13, "bomb");
        Look("BombBundlePopup");
        Dismiss("BombBundlePopup");
        WaitForLobby();
        // The same booster on the same day leads straight to the lobby. The hammer below has its
        // own bundle and its own turn.
        Win(13, "bomb");
        WaitForLobby();

        Win(13, "hammer");
        // Coins from the wins may still be waiting to fly, so the purchase is measured against
        // them. More than 1800 on top would mean the bundle's coins were queued twice.
        const int held = GainAnimateHelper::GetTotalCachedItemCount("coin");
        BuyIn("HammerBundlePopup");
        EXPECT_LE(GainAnimateHelper::GetTotalCachedItemCount("coin"), held + 1800);
        Look("BuySuccessPopup");
        Dismiss("BuySuccessPopup");
        WaitUntil([] { return GainAnimateHelper::GetTotalCachedItemCount("hammer") == 5; });
        WaitForLobby();
        EXPECT_EQ(Wallet::GetItemCount("hammer"), 5);
        // After the flight nothing from the store may be left waiting, or it would fly again at
        // the next chance.
        EXPECT_FALSE(GainAnimateHelper::NeedAnimate(GainWhere::Store));
    });
}

TEST_F(Bundles, TheLimitedOneFollowsAGloveOnlyOnce)
{
    // August 10 is within the limited sale, which ends on the 14th.
    Begin(25, {2023, 8, 10, 12});
    HasPaid();
    Play([]
    {
        Win(2, "magic_glove");
        Dismiss("LimitedBundlePopup");
        WaitForLobby();
        // A second glove does not open the popup again, but the icon stays and still sells.
        Win(2, "magic_glove");
        WaitForLobby();
        Look("LimitedBundleIcon");
        Tap("LimitedBundleIcon");
        BuyIn("LimitedBundlePopup");
        WaitForLobby();
        EXPECT_EQ(Wallet::GetItemCount("magic_glove"), 2);
        EXPECT_FALSE(IsShown("LimitedBundleIcon"));
    });
}

TEST_F(Bundles, AHardLevelsComesWithItsReadyPopupAndStaysAsABannerUntilBought)
{
    Begin(17);
    Play([]
    {
        using Custom::Difficulty;
        WaitForTheStore();
        for (const auto& [difficulty, name] :
             {std::pair{Difficulty::HARD, "HardLevelBundle"}, {Difficulty::SUPER_HARD, "SuperHardLevelBundle"}})
        {
            const std::string popup = name + std::string("Popup"), banner = name + std::string("Banner");
            WaitForLobby();
            PopupUtility::Show<ReadyPopup>(FirstLevelThatIs(difficulty));
            // The bundle's popup lies over the ready popup. Turning it down is what brings up the
            // banner.
            Dismiss(popup);
            Look(banner);
            Tap(banner);
            BuyIn(popup);
            Dismiss("BuySuccessPopup");
            EXPECT_FALSE(IsShown(banner));
            // Closed by hand, or the next round would not find the lobby free.
            Dismiss("ReadyPopup");
        }
        EXPECT_EQ(Coins(), 1800 + 3600);
    });
}

TEST_F(Bundles, WhoGivesUpIsOfferedARescueAndCanPlayOnWithIt)
{
    Begin(24);
    Play([]
    {
        Lose(24);
        Look("ContinuePopup/RescueBundleBanner");
        GiveUpUntil("RescueBundlePopup");
        BuyIn("RescueBundlePopup");
        Dismiss("BuySuccessPopup");
        // The purchase leads back to the warning, where the level can still be saved with the
        // coins just bought.
        WaitUntil([] { return CanTap("ContinuePopup/Warning/Coins"); });
        EXPECT_FALSE(IsShown("RescueBundleBanner"));
        Tap("ContinuePopup/Warning/Coins");
        WaitForTurn();
        // The bundle brings 1800 and playing on costs 900.
        EXPECT_EQ(Coins(), 1800 - 900);
    });
}

TEST_F(Bundles, TicketsLeadAndAfterThemNothingIsOfferedForHalfAnHour)
{
    Begin(24, {2024, 12, 6, 12});
    Play([]
    {
        Lose(24);
        Look("ContinuePopup/ChristmasTicketBundleBanner");
        // The smaller x puts the ticket banner to the left of the rescue's.
        EXPECT_LT(WaitFor("ChristmasTicketBundleBanner").Position().x, WaitFor("RescueBundleBanner").Position().x);
        GiveUpUntil("ChristmasTicketBundlePopup");
        Look("ChristmasTicketBundlePopup");
        Dismiss("ChristmasTicketBundlePopup");
        // Turning the tickets down leads to the fail popup, with no rescue popup in between.
        WaitFor("FailPopup");

        // The showing starts a pause for all offers here, so the task ends at once. After 30
        // minutes the next attempt brings the rescue.
        EXPECT_TRUE(BundleHelper::TryBuyOnContinueGame().IsDone());
        Pass(Engine::TimeSpan::FromMinutes(30));
        BundleHelper::TryBuyOnContinueGame().Start();
        Dismiss("RescueBundlePopup");
    });
}

TEST_F(Bundles, NothingIsSoldBelowTheWinsBeforeTheFirstLobby)
{
    // Both levels are entered without going through the lobby. The banner is missing below the win
    // of level 4 and present at level 5, each on a phone of its own.
    for (const int level : {4, 5})
    {
        UsePhone(std::to_string(level));
        Begin(level - 1, {2024, 12, 6, 12});
        PlayAndKill([level]
        {
            WaitForTheStore();
            EnterLevel(level);
            WinLevel();
            // The button marks the popup as complete; looking earlier could miss a banner still to
            // come.
            WaitUntil([] { return CanTap("ClearPopup/Next"); });
            EXPECT_EQ(IsShown("ClearPopup/ChristmasTicketBundleBanner"), level == 5) << level;
        });
    }
}

TEST_F(Bundles, TicketsThatAreBoughtThroughTheirBannerPayForTheMoves)
{
    Begin(5, {2025, 2, 14, 12});
    Play([]
    {
        Lose(6);
        Look("ValentineTicketBundleBanner");
        Tap("ValentineTicketBundleBanner");
        BuyIn("ValentineTicketBundlePopup");
        Dismiss("BuySuccessPopup");
        // The continue popup is still open, and its ticket button can now be used with the two
        // tickets bought.
        WaitUntil([] { return CanTap("ContinuePopup/Ticket"); });
        EXPECT_EQ(Wallet::GetItemCount("continue_ticket"), 2);
    });
}

TEST_F(Bundles, ThePassContinuesTheLevelForFree)
{
    Begin(5);
    Play([]
    {
        Lose(6);
        WaitUntil([] { return CanTap("ContinuePopup/Close"); });
        const int moves = Custom::CurrentGameData::PlayController()->AllowedMove();
        // Bought straight from the store, as the continue popup is open and the pass has no banner
        // to tap in this test.
        StoreSystem::BuyItem("newgoldenpass2", {.where = "test"}).Start();
        Tap(PaySheet::Buy);
        Dismiss("BuySuccessPopup");
        // Nothing is tapped on the continue popup: the pass itself carries the level on, with five
        // more moves.
        WaitForTurn();
        EXPECT_EQ(Custom::CurrentGameData::PlayController()->AllowedMove(), moves + 5);
    });
}

TEST_F(Bundles, WithoutALifeTheHeartBannerSellsAtOnceAndOnlyOnce)
{
    Begin(5);
    Play([]
    {
        WaitForTheStore();
        WaitForLobby();
        // Four of the five lives are used. With one left there is no banner; it comes with the
        // last one gone.
        HeartSystemHelper::UseHeart(4);
        EXPECT_FALSE(BundleHelper::CanShowBanner(BundleType::Heart));
        HeartSystemHelper::UseHeart(1);
        PopupUtility::Show<HeartPurchasePopup>();
        Look("HeartPurchasePopup/Banner");
        EXPECT_EQ(TextOf("HeartPurchasePopup/Banner"), "Heart Bundle|1h|900|$1.99");
        Tap("HeartPurchasePopup/Banner");
        // The banner leads directly to the pay sheet, without a popup of the bundle.
        Tap(PaySheet::Buy);
        Dismiss("BuySuccessPopup");
        WaitFor("GainItemAnimatePopup");
        WaitForLobby();
        EXPECT_TRUE(HeartSystemHelper::IsInfinityTime());
        EXPECT_EQ(Coins(), 900);
        EXPECT_TRUE(BundleHelper::GetController(BundleType::Heart)->HasEverBuy());
    });
}

TEST_F(Bundles, TheHeartBannerShowsWhatItWillChargeAfterAFirstPurchase)
{
    Begin(5);
    Play([]
    {
        WaitForTheStore();
        WaitForLobby();
        HeartSystemHelper::UseHeart(5);
        PopupUtility::Show<HeartPurchasePopup>();
        const std::string before = TextOf("HeartPurchasePopup/Banner/Price");
        // A purchase made while the popup is open. The banner must change its price on the spot to
        // that of heartbundle2, or it would show one sum and charge another.
        StoreSystem::BuyItem("coin1000", {.where = "test"}).Start();
        Tap(PaySheet::Buy);
        Dismiss("BuySuccessPopup");
        EXPECT_NE(TextOf("HeartPurchasePopup/Banner/Price"), before);
        EXPECT_EQ(TextOf("HeartPurchasePopup/Banner/Price"), StoreData::ShopItems("heartbundle2")->GetPriceString());
    });
}

TEST_F(Bundles, TheAnniversarysPopupHasNothingToSellAndCloses)
{
    Begin(5, {2023, 12, 9, 12});
    Play([]
    {
        WaitForLobby();
        const Engine::Task<> shown = PopupUtility::ShowByNameAsync("AnniversaryBundlePopup");
        // From just after noon on the 9th, eight days and eleven full hours are left until the end
        // of the 17th; the begun hour is dropped.
        EXPECT_EQ(TextOf("AnniversaryBundlePopup/Timer"), "8d 11h");
        // No tap is made: the popup finds nothing to sell and ends by itself.
        WaitUntil([&] { return shown.IsDone(); });
    });
}

TEST_F(Bundles, TheBannersWordsFitInEveryLanguageAndTier)
{
    Begin(5);
    Play([]
    {
        WaitForLobby();
        for (const auto language : LocalizationMediator::SupportedLanguages())
            for (const bool isSecondTier : {false, true})
                for (const char* name : {"HardLevel", "SuperHardLevel", "Rescue", "ChristmasTicket", "Heart"})
                {
                    // Language and tier are set before the banner is made, so its texts are built
                    // from them.
                    LocalizationMediator::ChangeLanguage(language);
                    StoreData::SetIsRich(isSecondTier);
                    if (isSecondTier) BundleHelper::GetController(BundleType::Rescue)->OnBuy();
                    const auto banner = Engine::Template::Named(fmt::format("{}BundleBanner", name))->Make(LevelPage::Instance->GetNode());
                    // A frame has to pass so that the texts are laid out before they are measured.
                    Step();
                    for (const Engine::Text* text : banner->GetAllBelow<Engine::Text>()) EXPECT_FALSE(text->Overflows()) << text->GetText();
                    // Removed at once, or the banners of all the rounds would pile up on the page.
                    banner->Destroy();
                }
    });
}

}
