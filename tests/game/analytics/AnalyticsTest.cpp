/*
 * Plays the game against the sandbox's services and compares what reaches the log server, Firebase
 * and the attribution service. A script inside Play or PlayAndKill makes events by playing or by
 * calling the loggers, then calls Reported::WaitForAll where log lines may still be queued, and
 * then reads the journals by name, by whole entry or by row. The store and the journals carry over
 * from one run to the next within a test, so the order of the Prepare and Play blocks matters.
 * Prepare sets up or inspects the state between runs.
 */
#include "engine/core/Threads.h"
#include "engine/scene/Scene.h"
#include "engine/store/Store.h"
#include "foundation/logging/AppFacts.h"
#include "game/analytics/LogHelper.h"
#include "game/data/EventStanding.h"
#include "platform/analytics/action_events/ActionEventManager.h"
#include "platform/analytics/commonlog/ClearInfoLogger.h"
#include "platform/analytics/commonlog/PerformanceInfoLoggers.h"
#include "platform/analytics/core/AnalyticsHelper.h"
#include "platform/analytics/core/BackupHandler.h"
#include "platform/analytics/core/EventSchemas.h"
#include "platform/analytics/sdk/FirebaseInitializer.h"
#include "platform/core/Platform.h"
#include "platform/core/Profile.h"
#include "platform/spare/AppsFlyerCustomSender.h"
#include "platform/spare/FunnelLogHelper.h"
#include "sandbox/backend/Servers.h"
#include "sandbox/Command.h"
#include "sandbox/Settings.h"
#include "tests/game/analytics/Reported.h"
#include "tests/game/economy/shop/Buying.h"
#include "tests/GameTest.h"

namespace
{

using namespace Q7NPlatform::AnalyticsBase;
using Q7NPlatform::FirebaseInitializer;
using Sandbox::Command, Sandbox::Journal;
using Texts = Reported::Texts;

struct Analytics : GameTest
{};

TEST_F(Analytics, AFirstClearReachesTheLogServerFieldByField)
{
    Play([]
    {
        WinLevel();
        // WaitForAll covers what was logged before it was called, so the clear has to be counted
        // first; otherwise its line could miss the flush.
        WaitUntil([] { return Engine::Store::Main().GetInt("AEO_LEVEL_Value") == 1; });
        Reported::WaitForAll();

        const Engine::JsonObject line = Reported::All(Journal::LogServer, "Clearinfo").at(0);
        std::string keys;
        for (const auto& pair : line) keys += std::string(pair.key()) + ' ';
        // The keys are joined in the order they arrived, so this holds their order as well as
        // their names. A field that is added, dropped or moved fails here.
        EXPECT_EQ(keys, "event logdate a b vid v dv o d it iv talvor_id tpc tpa ltv iaa_revenue iaa_reward_revenue iaa_reward_imp af_id c "
                        "af_siteid media_source af_keywords agreed_ad_targeting agreed_tos log_guid platform "
                        "v1 v2 v3 v4 v5 v6 v7 v8 v9 v10 v11 v12 v13 v14 v15 ");
        // Numbers travel as text too, which is why v2 and v6 are parsed before they are compared.
        const auto field = [&](const char* key) { return std::string(line.at(key).as_string()); };
        EXPECT_TRUE(field("logdate").starts_with("2026-03-04 12:00:") && field("logdate").ends_with(" GMT")) << field("logdate");
        EXPECT_EQ((Texts{field("a"), field("b"), field("vid"), field("d"), field("tpc"), field("ltv"), field("platform")}),
                  (Texts{"marzipanmeadow", "org.example.marzipanmeadow", Vorteq::Profile::VID(), "Sandbox Phone", "0", "0", "ANDROID"}));
        EXPECT_NE(field("talvor_id"), "");
        EXPECT_EQ(field("log_guid").size(), 36u);

        EXPECT_EQ((Texts{field("v1"), field("v4"), field("v8"), field("v9"), field("v10"), field("v13"), field("v15")}),
                  (Texts{"1", "-1_1", "0", "", "1", "", "5_0_0"}));
        EXPECT_GT(std::stod(field("v2")), 0);
        EXPECT_TRUE(field("v3").starts_with("000_NORMAL/000_NORMAL/1@")) << field("v3");
        // This event repeats v3 and v5 of the clear, so the two lines are held against each other
        // and not against fixed text.
        EXPECT_EQ(Reported::Rows("Clearinfo_Narrowness"), (std::vector<Texts>{{"1", "0", field("v3"), field("v5")}}));
        // stoi stops at the first underscore: from "12_0_0_12" it takes 12, and the next line
        // rebuilds the whole text from that, so both ends must show the same count.
        const int moves = std::stoi(field("v6"));
        EXPECT_EQ(field("v6"), fmt::format("{0}_0_0_{0}", moves));
        EXPECT_TRUE(field("v14") == "next" || field("v14").starts_with("coin_1000/")) << field("v14");

        // Names matches beginnings and keeps the order of arrival. The log server also gets the
        // plain AEO_LEVEL, which attribution does not.
        EXPECT_EQ(Reported::Names(Journal::LogServer, "AEO_LEVEL"), (Texts{"AEO_LEVEL_CV30", "AEO_LEVEL", "AEO_LEVEL_1"}));
        EXPECT_EQ(Reported::Names(Journal::Attribution, "AEO_LEVEL"), (Texts{"AEO_LEVEL_CV30", "AEO_LEVEL_1"}));
        EXPECT_EQ(Reported::Names(Journal::Firebase, "level_"), (Texts{"level_start", "level_end"}));
        Texts steps;
        for (const Texts& row : Reported::Rows("connection_step"))
            if (!row[0].starts_with("Tutorial")) steps.push_back(row[0]);
        // Sorted because the order in which the steps arrive is not part of the case.
        std::ranges::sort(steps);
        EXPECT_EQ(steps, (Texts{"Enter_level_1", "LoadCompleteTime", "TOS_Agreed", "session_start"}));
        // The first value identifies the transaction, as the tests below use it, so the comparison
        // begins at the second.
        const Texts initial = Reported::Rows("Marrowby").at(0);
        EXPECT_EQ(Texts(initial.begin() + 1, initial.end()), (Texts{"Earn", "initial", "", "coin", "1000", "2.00", "1000", "0"}));

        Q7NLogger::Critical("lost");
        WaitUntil([] { return !Reported::Rows("critical").empty(); });
        EXPECT_EQ(Reported::All(Journal::LogServer, "critical")[0].at("talvor_id"), line.at("talvor_id"));
    });
}

// Lines made without a network have to survive until it is back, with their order and text
// unchanged.
TEST_F(Analytics, EventsMadeOfflineArriveLaterOldestFirst)
{
    Play([]
    {
        WaitForPage();
        // Empties the queue before the network goes, so that what is pending afterwards comes from
        // this test.
        Reported::WaitForAll();
        Command::Run({"offline"});
        std::vector<Texts> made;
        for (int i = 0; i < 25; ++i)
        {
            // The text holds characters with a meaning in a web form, so a missing escape on the
            // way would change the row.
            made.push_back({std::to_string(i), "a&b=c d"});
            LogHelper::SendCustomLog("made", {i, "a&b=c d"});
        }
        Wait(2);
        EXPECT_TRUE(Reported::Rows("made").empty());
        Command::Run({"online"});
        Reported::WaitForAll();
        EXPECT_EQ(Reported::Rows("made"), made);

        // A line logged off the main thread must arrive as well. It has no values, and Rows still
        // gives it an empty row, hence the size of 1.
        std::thread([] { LogHelper::SendCustomLog("elsewhere"); }).join();
        Step();
        Reported::WaitForAll();
        EXPECT_EQ(Reported::Rows("elsewhere").size(), 1u);
    });
}

// The run is killed while paused, so the level's report can come only from what was saved before
// that. The second run has to find it and send it once.
TEST_F(Analytics, ALevelThatIsKilledInTheBackgroundIsReportedAtTheNextStart)
{
    PlayAndKill([]
    {
        WaitForTurn();
        // There is no WaitForAll after the pause: the session row and the stored session time must
        // be there at once, since a paused game may get no further frame.
        Engine::Scenes::Pause(true);
        EXPECT_EQ(Reported::Rows("session").size(), 1u) << "a session's end does not wait for a batch";
        EXPECT_NEAR(Engine::Store::Main().GetFloat("AccumSessionTime"), Vorteq::Profile::ElapseTime(), 0.01);
    });
    Play([]
    {
        EnterLevel(2);
        // The saved report has to be taken up before the flush, or WaitForAll would not cover it.
        WaitUntil([] { return !Q7NModule::CommonLog::ClearInfoDataSerializer::HasSavedLog(); });
        Reported::WaitForAll();
        const std::vector<Texts> rows = Reported::Rows("Clearinfo");
        ASSERT_EQ(rows.size(), 1u);
        // Rows count from 0 and fields from v1, so rows[0][3] is v4. The killed level gives -1 and
        // -1_0 where the first clear above gives 1 and -1_1.
        EXPECT_EQ((Texts{rows[0][0], rows[0][3]}), (Texts{"-1", "-1_0"}));
        EXPECT_TRUE(rows[0][2].starts_with("000_NORMAL/000_NORMAL/1@"));
    });
}

TEST_F(Analytics, AContinueIsOneTransactionAndShowsInTheLevelsReport)
{
    PrepareCleared(11);
    Play([]
    {
        EnterLevel(12);
        LoseLevel();
        Tap("ContinuePopup/Coins");
        WinLevel();
        WaitUntil([] { return Engine::Store::Main().GetInt("AEO_LEVEL_Value") == 1; });
        Reported::WaitForAll();
        Texts rows;
        std::set<std::string> transactions;
        for (const Texts& row : Reported::Rows("Marrowby"))
        {
            // Other coin movements, such as the initial gift, share this event; the third value
            // tells them apart.
            if (row[2] != "continue_1") continue;
            rows.push_back(fmt::format("{} {} {}", row[1], row[4], row[5]));
            transactions.insert(row[0]);
        }
        // The coins are paid, five moves are earned for them, and the same five are used up, in
        // that order.
        EXPECT_EQ(rows, (Texts{"Use coin 900", "Earn inst_move 5", "Use inst_move 5"}));
        // A set keeps equal ids once, so three rows with a size of 1 share one transaction.
        EXPECT_EQ(transactions.size(), 1u);
        EXPECT_EQ(Reported::Rows("AEO_USEC"), (std::vector<Texts>{{"180"}}));
        const Texts clear = Reported::Rows("Clearinfo").at(0);
        // These are v8 and v13, which are 0 and empty when a level is cleared without a continue.
        EXPECT_EQ((Texts{clear[7], clear[12]}), (Texts{"1", "continue_1_coin"}));
        EXPECT_EQ(Reported::Rows("Clearinfo_Narrowness").size(), 1u) << "only for the first end";
    });
}

TEST_F(Analytics, APurchaseIsOneTransactionAndTellsTheCampaigns)
{
    PrepareCleared(5);
    Play([]
    {
        WaitForTheStore();
        WaitForLobby();
        EventStanding::WinStreak = 3; // a gift that came before the streak is open
        StoreSystem::BuyItem("coin1000", {.where = "Shop"}).Start();
        Tap(PaySheet::Buy);
        WaitFor("BuySuccessPopup");
        Reported::WaitForAll();
        Texts rows;
        std::set<std::string> transactions;
        for (const Texts& row : Reported::Rows("Marrowby"))
        {
            if (row[2] != "iap_shop") continue;
            // Joins the values from the fifth on; the fourth is left out of the comparison.
            rows.push_back(fmt::format("{} {}", row[1], fmt::join(row.begin() + 4, row.end(), " ")));
            transactions.insert(row[0]);
        }
        EXPECT_EQ(rows, (Texts{"Buy coin1000 1 1.99 0 1", "Earn_iap coin 1000 2.00 2000 1"}));
        EXPECT_EQ(transactions.size(), 1u);
        const Texts context = Reported::Rows("custom_iap").at(0);
        // Index 4 is skipped here, and index 8 is checked by its shape below: seven slashes make
        // eight parts.
        EXPECT_EQ((Texts{context[0], context[1], context[2], context[3], context[5], context[6], context[7]}),
                  (Texts{"coin1000", "5", "1.99", "0", "LevelPage", "1", "Shop"}));
        EXPECT_TRUE(context[8].starts_with("1000/") && std::ranges::count(context[8], '/') == 7) << context[8];
        EXPECT_EQ(Reported::Names(Journal::Attribution, "af_coin"), Texts{"af_coin1000"});
        EXPECT_EQ(Reported::Names(Journal::Attribution, "AEO_PURCHASE"), (Texts{"AEO_PURCHASE_CV30", "AEO_PURCHASE_99"}));
    });
}

TEST_F(Analytics, EachStartIsCountedAndTimedUnlessThePlayerLeftDuringIt)
{
    // Makes one start, with or without an absence during it, and returns the first two values of
    // all Loadingtime rows so far, those of earlier starts included.
    const auto countsAfterAStart = [](bool leaves)
    {
        return Play([leaves]
        {
            // Taken before the first page shows, because rows from earlier starts are still in the
            // journal and only the difference counts.
            const size_t boots = Reported::Rows("BootTime").size();
            // The five seconds have to pass before WaitForPage, while the start is still going on.
            if (leaves) Pass(Engine::TimeSpan::FromSeconds(5));
            WaitForPage();
            GoToLobby();
            Reported::WaitForAll();
            EXPECT_EQ(Reported::Rows("BootTime").size(), boots + 1) << "at the first page only";
            Texts counts;
            for (const Texts& row : Reported::Rows("Loadingtime")) counts.push_back(row[0] + " " + row[1]);
            return counts;
        });
    };
    Prepare([] { Vorteq::Platform::SetTOSAgreed(true); });
    countsAfterAStart(false);
    countsAfterAStart(true);
    countsAfterAStart(false);
    PassDays(1);
    // Of four starts the second was interrupted and has no row, yet it was counted, so the third
    // reads "3 3". After a day the first number goes on to 4 and the second begins again at 1.
    EXPECT_EQ(countsAfterAStart(false), (Texts{"1 1", "3 3", "4 1"}));
}

TEST_F(Analytics, TheFunnelAndTheFrameRateAreSentForWhoAsks)
{
    PrepareCleared(5);
    Play([]
    {
        using namespace Q7NModule::CommonLog;
        WaitForLobby();
        // Two of these calls leave no row: this one comes before Initialize, and the session start
        // passes 21 where Initialize was given 20.
        FunnelLogHelper::SendLevelStart(1);
        FunnelLogHelper::Initialize(20);
        FunnelLogHelper::SendSessionStart(21);
        FunnelLogHelper::SendCmp(20);
        FunnelLogHelper::SendLevelTutorialStart(3, 2);
        FunnelLogHelper::SendPopupStart("ShopPopup", 7);

        PerformanceInfoLogger stay("shop");
        PerformanceInfoPlayLogger level;
        stay.Enter();
        // 120 frames at 60 a second give the 2.00 and 60.00 in the Leave row.
        Step(120);
        stay.Leave();
        // The second Leave has no Enter before it and must add no row.
        stay.Leave();
        level.AddMoveCount(3);
        Wait(9);
        level.Finish(PerformanceInfoPlayLogger::FinishReason::CLEAR);
        Wait(10);
        Reported::WaitForAll();
        EXPECT_EQ(Reported::Rows("funnel_log"), (std::vector<Texts>{{"cmp"}, {"tutorial_start_3_2"}, {"shoppopup_start_7"}}));
        EXPECT_EQ(Reported::Rows("Performanceinfo"), (std::vector<Texts>{{"movement", "1", "1", "Enter", "shop", "", ""},
                                                                         {"movement", "1", "1", "Leave", "shop", "2.00", "60.00"},
                                                                         {"performance", "1", "10", "", "3", "60.00", "0"}}));
    });
}

TEST_F(Analytics, PlayTimeGoesOnFromRunToRunAndLeavesOutTheBackground)
{
    Prepare([]
    {
        // Both totals start ten seconds short of 600. The 2 seconds of the first run and the 10 of
        // the second take them past it, which brings the events ending in _10.
        for (const char* key : {"AEO_PTIME_Accumultated", "24SessionTime"}) Engine::Store::Main().SetFloat(key, 590);
    });
    Play([]
    {
        WaitForPage();
        // If the hour away counted as play, the ten-minute events would already come in this run.
        // The nine events below fit the nine whole minutes in 590 seconds.
        Pass(Engine::TimeSpan::FromHours(1));
        Wait(2);
        EXPECT_EQ(Reported::Names(Journal::Attribution, "AEO_SKAN").size(), 9u) << "made before the SDK had started";
        EXPECT_EQ(Reported::Names(Journal::Attribution, "AEO_PTIME"), Texts());
    });
    Play([]
    {
        Wait(10);
        EXPECT_EQ(Reported::Names(Journal::Attribution, "AEO_SKAN").back(), "AEO_SKAN_10");
        EXPECT_EQ(Reported::Names(Journal::Attribution, "AEO_PTIME"), (Texts{"AEO_PTIME_CV30", "AEO_PTIME_10"}));
    });
}

// The system is switched while the game runs, so that the quit at the end of the first Play
// happens as on iOS.
TEST_F(Analytics, OnIOSTheEventsOfTheQuitAreSentAtTheNextStartAndOnlyThen)
{
    Play([]
    {
        WaitForPage();
        Command::Run({"system", "ios"});
        EXPECT_EQ(AppFacts::Platform(), "IOS");
    });
    Prepare([]
    {
        // Looks between the two runs: the quit has sent no session row. The system is then set
        // back for the next start.
        EXPECT_TRUE(Reported::Rows("session").empty());
        Command::Run({"system", "built"});
    });
    Play([]
    {
        WaitForPage();
        Reported::WaitForAll();
        ASSERT_FALSE(Reported::Rows("session").empty());
        EXPECT_EQ(Reported::Rows("session")[0].size(), 5u);
        EXPECT_EQ(Reported::Rows("AEO_SESS_1").size(), 1u);
        // The backup has to be gone once its lines are sent; if it stayed, a later start would
        // find it again.
        EXPECT_FALSE(Engine::Store::Main().HasKey(BackupHandler::BACKUP_LOGS_OBJECT_KEY));
    });
}

TEST_F(Analytics, NothingIsCollectedWithoutTheTermsWhereConsentIsNeeded)
{
    Prepare([]
    {
        Command::Run({"country", "DE"});
        // The terms are agreed to before the start and withdrawn in the running game, so
        // collection has to be stopped and not merely left off.
        Vorteq::Platform::SetTOSAgreed(true);
    });
    Play([]
    {
        WaitForPage();
        Vorteq::Platform::SetTOSAgreed(false);
        // Agreeing to targeted ads does not stand in for the terms: the event is still refused.
        Vorteq::Platform::SetTargetingAdsAgreed(true);
        EXPECT_FALSE(AnalyticsHelper::LogEvent("login", ANALYTICS_TYPE::ALL));
        // The last entry is the one in force; earlier entries may differ.
        EXPECT_EQ(Reported::All(Journal::Firebase, "(collection)").back().at("enabled"), false);
        EXPECT_EQ(Reported::Names(Journal::Attribution).back(), "(stop)");
    });
}

TEST_F(Analytics, TheGameStartsThoughFirebaseStaysSilent)
{
    Prepare([] { Command::Run({"firebase", "silent"}); });
    Play([]
    {
        WaitForPage();
        // The check must come to an end without an answer, and its result is read only after that.
        WaitUntil(FirebaseInitializer::FinishedCheckFirebase);
        EXPECT_FALSE(FirebaseInitializer::CheckAndFixedFirebase());
        EXPECT_EQ(Reported::Names(Journal::Firebase), Texts());
    });
}

TEST_F(Analytics, RemoteThresholdsRetentionRevenueAndLinks)
{
    Prepare([]
    {
        // Sets the boundary for the CV30 event to 3, so it comes with the third of the three
        // values added below, just before AEO_RVADS_3.
        Command::Run({"firebase-config", "ActionEventConfigDataSet", R"([{"key":"AEO_RVADS_CV30","cv30BoundaryValue":3}])"});
        Command::Run({"revenue-cap", "10"});
    });
    Play([]
    {
        WaitForPage();
        for (int i = 0; i < 3; ++i) ActionEventManager::AddValue("AEO_RVADS", 1);
        EXPECT_EQ(Reported::Names(Journal::Attribution, "AEO_RVADS"),
                  (Texts{"AEO_RVADS_1", "AEO_RVADS_2", "AEO_RVADS_CV30", "AEO_RVADS_3"}));

        // Sends one ad event of 0.02 and returns the revenue that reaches attribution. The count
        // taken first keeps it from returning the previous call's entry.
        const auto revenueOf = [](int precision)
        {
            const size_t before = Reported::All(Journal::Attribution, "(ad-revenue)").size();
            AnalyticsHelper::SendAdEventRequest(AdEventSchema{.precisionType = precision, .adType = "Rewarded", .eventRevenue = 0.02});
            WaitUntil([&] { return Step(5), Reported::All(Journal::Attribution, "(ad-revenue)").size() > before; });
            return Reported::All(Journal::Attribution, "(ad-revenue)").back().at("revenue").as_double();
        };
        EXPECT_EQ(revenueOf(1), 0.02);
        // Precision 2 is subject to the cap: 10 for a thousand views is 0.01 for one, less than
        // the 0.02 reported.
        EXPECT_EQ(revenueOf(2), 0.01);
        // With no answer about the cap, the revenue goes out uncut and is not lost.
        Sandbox::Servers::Spoil("/ecpm", Sandbox::Trouble::Stall);
        EXPECT_EQ(revenueOf(2), 0.02);

        AppsFlyerCustomSender::Parameters link;
        link["appid"] = "../app?";
        // An app id alone is not enough; the click is accepted once the four further keys are set.
        EXPECT_FALSE(AppsFlyerCustomSender::SendCPClickEvent(link));
        for (const char* key : {"af_siteid", "af_ad", "af_cost_value", "c"}) link[key] = "a b/";
        EXPECT_TRUE(AppsFlyerCustomSender::SendCPClickEvent(link));
        Step();
        // The values come out in form encoding, a space as + and a slash as %2f, behind the fixed
        // parameters.
        EXPECT_EQ(Sandbox::Servers::Requests("/click").at(0).query,
                  "&pid=vorteq&af_cost_model=CPI&af_cost_currency=USD&af_siteid=a+b%2f&af_ad=a+b%2f&af_cost_value=a+b%2f&c=a+b%2f");
        EXPECT_EQ(Reported::All(Journal::Attribution, "click").at(0).at("app"), "../app?");

        int messages = 0;
        const auto listener = Engine::New<Engine::Object>();
        FirebaseInitializer::OnMessageReceived.Add(*listener, [&](const auto&) { ++messages; });
        Engine::FirebaseMessaging::Get().MessageReceived({});
        EXPECT_EQ(messages, 1);
        // Looks for the first 40 characters, so that a token cut off after that many would be
        // found in the log too.
        EXPECT_FALSE(WasLogged(FirebaseInitializer::FirebaseDeviceToken().substr(0, 40)));
    });
    PassDays(7.2);
    Play([]
    {
        WaitForPage();
        EXPECT_EQ(Reported::Names(Journal::Attribution, "af_d"), Texts{"af_d7"});
    });
}

}
