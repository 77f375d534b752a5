/*
 * Checks the rules that decide when a bundle is in the shop, has an icon or may open its popup or
 * banner. The tests set the clock and the player's records directly, then ask the controllers,
 * without tapping through the game. Purchases are reported to StoreSystem with no payment behind
 * them. Within a test the steps build on each other: the clock, the purchases and the popups shown
 * so far all carry over to the lines below.
 */
#include "game/cloud_save/SyncDataConverter.h"
#include "game/economy/ads/InterstitialAdManager.h"
#include "game/economy/shop/bundles/CalendarBundles.h"
#include "game/economy/shop/bundles/SeasonPushes.h"
#include "game/economy/shop/bundles/StarterBundles.h"
#include "game/economy/shop/bundles/TroubleBundles.h"
#include "game/economy/shop/store/StoreSystem.h"
#include "game/events/season_pass/PassEvent.h"
#include "game/levels/CurrentGameData.h"
#include "game/levels/PlayerInfo.h"
#include "game/play/PlayPage.h"
#include "tests/game/economy/shop/Offers.h"

namespace
{

using Custom::PlayerInfo, Engine::DateTime, Engine::TimeSpan;
using Type = BundleType;

/// No frames pass in these: the clock stands wherever it is put.
struct BundleRules : OffersTest
{
    // The script starts as soon as the page is there, without waiting for the lobby.
    static void Check(const Script& script)
    {
        PlayAndKill([&] { WaitForPage(), script(); });
    }
    // Moves the clock by the distance from the game's present time, so the moments in a test are
    // listed from early to late.
    static void At(DateTime moment) { Engine::Calendar::Pass(moment - PlayerPrefsHelper::Now()); }
    // Calls the handler that a change of a shop item's status reaches, so the rules see a purchase
    // without a pay sheet.
    static void Bought(const char* shopItemId) { StoreSystem::onShopItemStatusChanged(shopItemId); }
    static BundleControllerBase& Of(Type type) { return *BundleHelper::GetController(type); }
    // A cast to a reference throws when the controller has another type, so a wrong type fails
    // here and not later through a null pointer.
    template <class T> static T& As(Type type) { return dynamic_cast<T&>(Of(type)); }

    // Joins the ids in the order the offers answer, so an expected string checks the order in the
    // shop as well. An empty string means that nothing is offered.
    static std::string InTheShop()
    {
        std::vector<std::string> names;
        for (const StoreData::Entries& offers : StoreData::Offers.Answers())
            for (const StoreItemInfo* entry : offers) names.push_back(entry->itemId);
        return fmt::format("{}", fmt::join(names, " "));
    }
    // Goes through the enum in its own order, so the order of names says nothing about the lobby.
    static std::string Icons()
    {
        std::vector<std::string> names;
        for (const Type type : Engine::AllOf<Type>())
            if (BundleHelper::CanShowIcon(type)) names.push_back(Engine::NameOf(type));
        return fmt::format("{}", fmt::join(names, " "));
    }
};

TEST_F(BundleRules, TheCalendarSaysWhatIsInTheShopAndWhatHasAnIcon)
{
    Begin(23, {2023, 8, 13, 12});
    Check([]
    {
        // Fixes where the rotation of the hammer and bomb bundles stands, so that each row can
        // expect hammerbundle.
        PlayerPrefsHelper::SetInt("BUNDLE_HELPER_RECENTLY_SHOWN_SPECIAL_BUNDLE_TYPE", 10);
        // The rows sit on the borders of the sales. The limited bundle is there at midnight on
        // August 14 and gone a second later. Halloween is in the shop from October 25 but has its
        // icon on the 31st alone. From December 12 the holiday gift takes the beginner's place,
        // and the Christmas icon goes while the Christmas offer stays in the shop.
        const struct
        {
            DateTime moment;
            const char *shop, *icons;
        } days[]{
            {{2023, 8, 14}, "limitedbundle beginnerbundle hammerbundle", "Beginner Limited"},
            {{2023, 8, 14, 0, 0, 1}, "beginnerbundle hammerbundle", "Beginner"},
            {{2023, 12, 9}, "beginnerbundle hammerbundle", "Beginner"}, // a Saturday of the anniversary
            {{2024, 10, 25}, "beginnerbundle dummy_halloween hammerbundle", "Beginner"},
            {{2024, 10, 31}, "beginnerbundle dummy_halloween hammerbundle", "Beginner Halloween"},
            {{2024, 11, 1}, "beginnerbundle dummy_halloween hammerbundle", "Beginner"},
            {{2024, 12, 4, 23, 59, 59}, "beginnerbundle hammerbundle", "Beginner"},
            {{2024, 12, 5}, "beginnerbundle dummy_christmas hammerbundle", "Beginner Christmas"},
            {{2024, 12, 12}, "santa'sgift dummy_christmas hammerbundle", "SantaGift"},
            {{2024, 12, 31, 23, 59, 59}, "santa'sgift dummy_christmas hammerbundle", "SantaGift"},
            {{2025, 1, 1}, "beginnerbundle hammerbundle", "Beginner"},
            {{2025, 2, 1}, "cupidsecret dummy_valentine hammerbundle", "CupidSecret"},
            {{2025, 3, 1}, "beginnerbundle hammerbundle", "Beginner"},
        };
        for (const auto& day : days)
        {
            At(day.moment);
            EXPECT_EQ(InTheShop(), day.shop) << day.moment.ToString();
            EXPECT_EQ(Icons(), day.icons) << day.moment.ToString();
        }
        // The clock is in March by now; a sale that is over has zero time left, not a negative
        // span.
        EXPECT_EQ(Of(Type::Christmas).GetRemainTime(), TimeSpan());
    });
}

TEST_F(BundleRules, TheSeasonsShareTheirGoodsAndTicketsFollowTheMainBundle)
{
    Begin(3, {2024, 12, 20, 12});
    Check([]
    {
        auto& christmas = As<SeasonBundleBase>(Type::Christmas);
        PlayerInfo::SetHighestEnter(22);
        EXPECT_FALSE(christmas.NeedShowPopup());
        // The season's popup needs 23 as the highest entered level; 22 was not enough.
        PlayerInfo::SetHighestEnter(23);
        EXPECT_TRUE(christmas.NeedShowPopup());
        At({2024, 12, 21});
        BundleHelper::OnShowPopup(Type::Christmas);
        At({2024, 12, 25, 23, 59, 59});
        EXPECT_FALSE(christmas.NeedShowPopup());
        // Shown at midnight on the 21st, it stays closed through the last second of the 25th and
        // may open again five full days later.
        At({2024, 12, 26});
        EXPECT_TRUE(christmas.NeedShowPopup());

        // An empty id names no item and must take nothing off sale.
        Bought("");
        EXPECT_EQ(InTheShop(), "beginnerbundle dummy_christmas");
        StoreData::SetIsRich(true);
        Bought("seasonbundle");
        // The record carries the year, so a purchase in 2024 does not close the Christmas sale of
        // a later year.
        EXPECT_EQ(PlayerPrefsHelper::GetString("BUY_ON_BUNDLE_POPUP_Christmas_2024"), "2024/12/26 00:00:00");
        EXPECT_EQ(InTheShop(), "continueticketbundle2");

        // The main bundle bought at Christmas still counts as bought in February, so the tickets
        // alone are offered. What changes with the season is the look, here the Valentine prefab.
        At({2025, 2, 14});
        EXPECT_EQ(InTheShop(), "continueticketbundle2");
        EXPECT_EQ(SeasonTicketBundleInfo("").BundlePrefabName(), "ValentineTicketBundle");
        // The first ticket bundle is reported although the second was listed: buying either one
        // ends the offer.
        Bought("continueticketbundle1");
        EXPECT_EQ(InTheShop(), "");
    });
}

TEST_F(BundleRules, AHolidayGiftWaitsEightDaysAndOpensWhenNewAndOnItsLastDay)
{
    Begin(3, {2024, 12, 10, 12});
    Check([]
    {
        auto& santa = As<HolidayGiftController>(Type::SantaGift);
        // Eight days are counted to the hour: from noon on the 10th, 11:00 on the 18th is too
        // early and 12:00 is not.
        At({2024, 12, 18, 11});
        EXPECT_FALSE(santa.NeedShowPopup());
        At({2024, 12, 18, 12});
        EXPECT_TRUE(santa.NeedShowPopup());
        At({2024, 12, 30, 23, 59, 59});
        EXPECT_FALSE(santa.NeedShowPopup());
        At({2024, 12, 31});
        // On the last day the popup is due once more. Asking uses the showing up, as the next line
        // finds, so an extra call to NeedShowPopup would change the answers that follow.
        EXPECT_TRUE(santa.NeedShowPopup());
        EXPECT_FALSE(santa.NeedShowPopup());
        StoreData::SetIsRich(true);
        EXPECT_FALSE(santa.CanBuy());
    });
}

TEST_F(BundleRules, TheSeasonPassStandsBelowAHolidaysGiftAndIsResetWithTheBundles)
{
    AllowEvents({"SeasonPass"});
    // Nine days since the install satisfy the gift's wait of eight, so it is on sale together with
    // the pass.
    Begin(40, {2024, 12, 20, 12}, 9);
    Check([]
    {
        PassEvent::Instance().EarnKey(); // it is on sale from then on
        // Just the start of the list matters here: first the gift, then the pass, then the
        // season's bundle.
        EXPECT_TRUE(InTheShop().starts_with("santa'sgift newgoldenpass2 dummy_christmas")) << InTheShop();

        PassEvent::Instance().AddPass();
        Bought("newgoldenpass2");
        EXPECT_EQ(InTheShop().find("newgoldenpass2"), std::string::npos);
        EXPECT_TRUE(PlayerPrefsHelper::HasKey("BUY_ON_BUNDLE_POPUP_SeasonPass"));
        // The reset does nothing for an ordinary player, so the role has to come first. After it
        // the pass is on sale again although AddPass had given it.
        BecomeTester();
        BundleHelper::ResetAllOnDebug();
        EXPECT_NE(InTheShop().find("newgoldenpass2"), std::string::npos);
    });
}

TEST_F(BundleRules, ALaterSaleIsANewOfferWithItsOwnReminders)
{
    Begin(3, {2024, 12, 24, 12}, 30);
    Check([]
    {
        auto& santa = As<HolidayGiftController>(Type::SantaGift);
        EXPECT_TRUE(santa.NeedShowPopup());
        // This purchase belongs to the sale of 2024. Two years later the gift is offered again and
        // its popup is due again.
        santa.OnBuy();
        EXPECT_FALSE(santa.CanBuy());
        At({2026, 12, 27, 12});
        EXPECT_EQ(InTheShop(), "santa'sgift dummy_christmas");
        EXPECT_TRUE(santa.NeedShowPopup());

        const auto reminders = []
        {
            std::string moments;
            for (const auto& push : Engine::New<ChristmasPush>()->GetPushInfos()) moments += push.date.ToString("yyyy-MM-dd HH ");
            return moments;
        };
        // The dates take their year from the clock. It is the 27th, yet the 24th and 25th are
        // still listed. The format ends in a space, hence the one at the end.
        EXPECT_EQ(reminders(), "2026-12-24 18 2026-12-25 18 2026-12-31 18 ");
        // Once the tickets are bought too, there is nothing left to remind of.
        Bought("continueticketbundle1");
        EXPECT_EQ(reminders(), "");
    });
}

TEST_F(BundleRules, TheLuckyDayComesAfterAWeekAndHidesTheBeginnersBundle)
{
    Begin(3, {2026, 3, 1, 12});
    Check([]
    {
        // Each pair is a moment of entry and the hours left then. A week after noon on March 1 the
        // offer opens for 24 hours, so an hour is left at 11:00 on the 9th. The next one opens a
        // week after that end, at noon on the 16th.
        const std::pair<DateTime, int> entriesAndHoursLeft[]{{{2026, 3, 8, 11}, 0}, {{2026, 3, 8, 12}, 24}, {{2026, 3, 9, 11}, 1},
                                                             {{2026, 3, 9, 12}, 0}, {{2026, 3, 16, 11}, 0}, {{2026, 3, 16, 12}, 24}};
        for (const auto& [moment, hours] : entriesAndHoursLeft)
        {
            At(moment);
            // The offer is activated on the way into the level page, so moving the clock is not
            // enough.
            BundleHelper::OnBeforeEnterLevelPage();
            EXPECT_EQ(Of(Type::Lucky).GetRemainTime(), TimeSpan::FromHours(hours)) << moment.ToString();
            EXPECT_EQ(InTheShop(), hours > 0 ? "luckybundle" : "beginnerbundle") << moment.ToString();
        }
        Bought("luckybundle");
        // More than two weeks have passed, but after the purchase no new offer is activated.
        At({2026, 4, 1});
        BundleHelper::OnBeforeEnterLevelPage();
        EXPECT_FALSE(LuckyBundleController::IsActivated());
    });
}

TEST_F(BundleRules, TheBeginnersBundleOpensEarlyOnceAndFromLevelThirtyDaily)
{
    Begin(3);
    Check([]
    {
        auto& beginner = As<BeginnerBundleController>(Type::Beginner);
        // Sets the cleared level and asks in one step. The second argument is true throughout,
        // also where the level goes down, as from 8 to 7.
        const auto opensAt = [&](int cleared) { return PlayerInfo::SetHighestClear(cleared, true), beginner.NeedShowPopupOnLevelPage(); };
        EXPECT_FALSE(opensAt(8)) << "no level was played in this run";
        Custom::CurrentGameData::EnterCount = 1;
        EXPECT_TRUE(opensAt(8));
        EXPECT_FALSE(opensAt(7));
        // Level 7 was refused a line above; one interstitial in this run is enough to open the
        // popup there.
        InterstitialAdManager::ShowCountOnThisSession = 1;
        EXPECT_TRUE(opensAt(7));
        EXPECT_TRUE(beginner.NeedShowOnAfterInterstitial());

        beginner.Data.OnShowForce();
        // Having been shown, it stays closed even at level 30, where it would otherwise come
        // daily.
        EXPECT_FALSE(opensAt(30) || beginner.NeedShowOnAfterInterstitial());
        At({2026, 3, 5});
        EXPECT_FALSE(opensAt(29));
        EXPECT_TRUE(opensAt(30));
        // On the clear popup two levels count, 8 and 19; each other value up to 24 must be
        // refused.
        for (int cleared = 1; cleared < 25; ++cleared)
        {
            PlayerInfo::SetHighestClear(cleared, true);
            EXPECT_EQ(beginner.NeedShowPopupOnClearPopup(), cleared == 8 || cleared == 19) << cleared;
        }
        Bought("beginnerbundle");
        EXPECT_FALSE(beginner.CanBuy());
    });
}

TEST_F(BundleRules, HammersAndBombsTakeTurnsByTheLocalDayAndRestAWeekWhenBought)
{
    Begin(11);
    // With nine hours added, the run starts at 21:00 local time. Four hours later it is 01:00 of a
    // new local day, while the unshifted clock is still on the old one at 16:00.
    Engine::Calendar::SetZone(TimeSpan::FromHours(9));
    Prepare([] { PlayerPrefsHelper::SetInt("BUNDLE_HELPER_RECENTLY_SHOWN_SPECIAL_BUNDLE_TYPE", 10), StoreData::SetIsRich(true); });
    Play([]
    {
        WaitForLobby();
        EXPECT_EQ(InTheShop(), "hammerbundle");
        Wait(1);
        Pass(TimeSpan::FromHours(4)); // one in the morning
        // The game is running here, so the change is waited for rather than expected at once.
        WaitUntil([] { return InTheShop() == "bombbundle"; });
    });
    // Local time is now 13:00 of the same day. The unshifted date has changed in the meantime, but
    // the turn must not.
    Pass(TimeSpan::FromHours(12));
    Check([] { EXPECT_EQ(InTheShop(), "bombbundle") << "it is the same day"; });
    PassDays(1);
    Check([]
    {
        EXPECT_EQ(InTheShop(), "hammerbundle");
        At({2026, 3, 6, 23});
        // Bought at 23:00 on the 6th, the hammers rest for seven days to the second. The bombs
        // stand in until 22:59:59 on the 13th.
        Bought("hammerbundle");
        At({2026, 3, 13, 22, 59, 59});
        EXPECT_EQ(InTheShop(), "bombbundle");
        At({2026, 3, 13, 23});
        EXPECT_EQ(InTheShop(), "hammerbundle");
        // With 10 levels cleared instead of 11, neither of the two is offered.
        PlayerInfo::SetHighestClear(10, true);
        EXPECT_EQ(InTheShop(), "");

        // This stored value names a bundle outside the rotation. The change must log that and
        // still settle on a bundle from the list.
        PlayerPrefsHelper::SetInt("BUNDLE_HELPER_RECENTLY_SHOWN_SPECIAL_BUNDLE_TYPE", 12);
        BundleHelper::ChangeSpecialBundle();
        EXPECT_TRUE(WasLogged("Cannot Find Special Bundle Index: Lucky"));
        EXPECT_EQ(std::ranges::count(BundleHelper::SpecialBundleList, BundleHelper::CurrentSpecialBundle()), 1);
    });
}

TEST_F(BundleRules, OffersInTroubleKeepTheirPauses)
{
    Begin(3);
    Check([]
    {
        auto& hard = As<HardLevelBundleController>(Type::HardLevel);
        auto& rescue = Of(Type::Rescue);
        const int level = FirstLevelThatIs(Custom::Difficulty::HARD);
        PlayerInfo::SetHighestEnter(22);
        EXPECT_FALSE(rescue.CanBuy());
        PlayerInfo::SetHighestEnter(23);
        // The hard level bundle goes by the level whose ready popup was opened last.
        PlayerInfo::LastOpenedLevelIndexOnReadyPopup = level;
        // The popup comes before the banner, which may appear once the popup has been shown.
        EXPECT_TRUE(hard.CanShowHardLevelBundlePopup() && !hard.CanShowBanner());
        EXPECT_FALSE(As<HardLevelBundleController>(Type::SuperHardLevel).CanShowHardLevelBundlePopup());

        At({2026, 3, 5});
        hard.OnShow(), rescue.OnShow();
        // Both popups pause for 30 minutes after a showing, and the banners fill the gap.
        At({2026, 3, 5, 0, 29, 59});
        EXPECT_FALSE(hard.CanShowHardLevelBundlePopup() || rescue.CanShowPopup());
        EXPECT_TRUE(hard.CanShowBanner() && rescue.CanShowBanner());
        At({2026, 3, 5, 0, 30});
        EXPECT_TRUE(hard.CanShowHardLevelBundlePopup() && rescue.CanShowPopup());

        Bought("hardlevelbundle"), Bought("rescuebundle1");
        EXPECT_EQ(rescue.GetBundleName(), "rescuebundle2");
        // Both were bought at 0:30. Six hours later, at 6:30 and not a second before, the rescue
        // is offered again, now as its second bundle.
        At({2026, 3, 5, 6, 29, 59});
        EXPECT_FALSE(hard.CanShowBanner() || rescue.CanShowBanner());
        At({2026, 3, 5, 6, 30});
        EXPECT_TRUE(rescue.CanShowPopup());

        // The record now names another level than the one at hand, so just the pause is left in
        // the way. Bought at 0:30 on the 5th, the bundle returns at 0:30 on the 6th, 24 hours
        // later.
        PlayerPrefsHelper::SetInt("BUY_HARD_BUNDLE", level + 1);
        At({2026, 3, 6, 0, 29, 59});
        EXPECT_FALSE(hard.CanShowHardLevelBundlePopup());
        At({2026, 3, 6, 0, 30});
        EXPECT_TRUE(hard.CanShowHardLevelBundlePopup());
    });
}

TEST_F(BundleRules, TheRecordsTravelWithTheCloudSaveAndOnlyTestersResetThem)
{
    Begin(3);
    Check([]
    {
        // The key has to occur exactly once in the save, so a missing record and a doubled one
        // both fail.
        const auto synced = [](std::string_view key)
        {
            const auto save = DataSync::SyncDataConverter::CurrentData();
            return std::ranges::count(save->GetPlayerPrefsData(), key, &DataSync::SyncTargetData::key) == 1;
        };
        Bought("beginnerbundle");
        BundleHelper::OnShowPopup(Type::HardLevel);
        // The player is no tester yet, so this must change nothing; the keys checked below would
        // be gone otherwise.
        BundleHelper::ResetAllOnDebug();
        for (const char* key :
             {"BUY_ON_BUNDLE_POPUP_Beginner", "BEGINNER_BUNDLE_BUY_COUNT", "SHOW_BUNDLE_POPUP_HardLevel", "SHOW_HARD_BUNDLE",
              "BUNDLE_HELPER_RECENTLY_SESSION_ENTER_TIME", "PIGGY_BANK_HAVE_EVER_SEEN_TUTORIAL_POPUP"})
            EXPECT_TRUE(synced(key)) << key;

        BecomeTester();
        BundleHelper::ResetAllOnDebug();
        EXPECT_TRUE(BundleHelper::CanBuy(Type::Beginner));
        // The reset has to remove the records from the save and from the phone alike.
        EXPECT_FALSE(synced("SHOW_BUNDLE_POPUP_HardLevel") || PlayerPrefsHelper::HasKey("SHOW_HARD_BUNDLE"));
    });
}

}
