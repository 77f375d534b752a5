/*
 * Pins down the exact texts, numbers and moments that analytics sends out. The first tests call
 * the helpers directly with awkward input; those on milestones, play time and callbacks drive
 * values or the calendar forward and count what comes out. The CommonLogs tests put a recorder in
 * place of the real sender, so that each event becomes one line of text that can be compared
 * whole.
 */
#include "engine/core/Program.h"
#include "platform/analytics/action_events/FirstDayPlayTime.h"
#include "platform/analytics/action_events/PeriodicTimer.h"
#include "platform/analytics/commonlog/ChanceInfoLogger.h"
#include "platform/analytics/commonlog/ClearInfoLogger.h"
#include "platform/analytics/core/AnalyticsUtils.h"
#include "platform/analytics/core/IAnalyticsSender.h"
#include "platform/analytics/senders/AnalyticsFirebaseSender.h"
#include "platform/analytics/senders/MemoryDataBase.h"
#include "platform/core/Profile.h"

#include <gtest/gtest.h>

namespace
{

using namespace Q7NPlatform::AnalyticsBase;
using Engine::Calendar, Engine::TimeSpan;
using Texts = std::vector<std::string>;

TEST(AnalyticsRules, TextsAreCutAndMadeSafeByCharacters)
{
    // Five underscores follow the b: one each for the dash, é and 한, and two for the emoji, which
    // counts as two characters as it does in UTF-16.
    EXPECT_EQ(AnalyticsUtils::Convert2AlphanumericOrUnderscore("a b-é한😀"), "a_b_____");
    // The mark is part of the allowed length: three characters and "_" make the four.
    EXPECT_EQ(AnalyticsUtils::TruncateText("한한한한한", 4, "_"), "한한한_");
    // A text that divides evenly still ends with an empty piece, and an empty text gives one empty
    // piece.
    EXPECT_EQ(AnalyticsUtils::SplitStrByPartLen("abcd", 2), (Texts{"ab", "cd", ""}));
    EXPECT_EQ(AnalyticsUtils::SplitStrByPartLen("", 2), Texts{""});
    for (const char* malformed : {"?", "?a", "?a=1&a=2"}) EXPECT_TRUE(AnalyticsUtils::ConvertUriQuery2Dict(malformed).empty()) << malformed;
    // x is replaced where it stood, its old value "1=2" going as a whole; y is appended, and the
    // fragment stays last.
    EXPECT_EQ(AnalyticsUtils::AddDict2Uri("https://h/p?x=1=2#f", AnalyticsUtils::ConvertUriQuery2Dict("?y=2&x=3")),
              "https://h/p?x=3&y=2#f");
}

TEST(AnalyticsRules, ParametersKeepTheirPlacesAndKinds)
{
    // Once cleaned, "a b" becomes "a_b" and meets the entry already so named; one entry remains,
    // with the later value 2. An entry without a value is written as an empty text.
    EventParameters record = EventParameters().Add("x y", {}).Add("n", 2.0).Add("a b", 1).Add("a_b", 2).Add("c d", true);
    record.SafeDictToAlphaNumericOrUnderscore();
    EXPECT_EQ(record.ToJson(), R"({"x_y":"","n":2.0,"a_b":2,"c d":true})");

    const auto sender = Engine::New<AnalyticsMockSender>();
    // Members of dict keep their names and kinds, while the array's items become texts named v1,
    // v2 and v3, null being the empty one.
    EXPECT_EQ(EventParameters::FromJson(R"({"dict":{"a":1},"array":[3,1.5,null]})")->Build(*sender)->ToJson(),
              R"({"a":1,"v1":"3","v2":"1.5","v3":""})");
    // The value 2 would also be named v1, and such a clash makes Build return nothing instead of
    // overwriting.
    EXPECT_FALSE(EventParameters().Add("v1", 1).SetValues({2}).Build(*sender));
    EXPECT_FALSE(EventParameters::FromJson("[1]"));

    const auto data = Q7NPlatform::AnalyticsFirebase::AnalyticsFirebaseSender::CreateFirebaseLogData(
        "login", EventParameters().Add("long", std::string(101, 'x')).Add("real", 2.5).Add("whole", 5).dict);
    // The text of 101 characters is cut to 97 and three underscores, 100 in all. A real number
    // stays a number, but the whole 5 goes out as text.
    EXPECT_EQ(data,
              (std::vector<Engine::FirebaseAnalytics::Parameter>{{"long", std::string(97, 'x') + "___"}, {"real", 2.5}, {"whole", "5"}}));
}

TEST(AnalyticsRules, MilestonesGoOutByTheirRule)
{
    using enum ActionEventRule::Sending;
    const std::pair<ActionEventRule::Sending, Texts> cases[] = {
        {Interpolation, {"1", "2", "5", "10"}}, {FitToAllowedPostfix, {"5", "10"}}, {Exact, {"10"}}};
    for (const auto& [sending, expected] : cases)
    {
        // Each case has a key of its own, so that nothing noted under one key can count for
        // another.
        const auto event = Engine::New<ActionEventBase>(
            ActionEventRule{.Key = fmt::format("K{}", int(sending)), .AllowedPostfixes = {1, 2, 5, 10}, .sending = sending});
        Texts sent;
        event->OnSendEvent.Add([&](const std::string&, int) { sent.push_back(std::to_string(event->SendValue())); });
        // At 6, Interpolation catches up with 1, 2 and 5, FitToAllowedPostfix sends only the 5
        // below it, and Exact sends nothing. The 2 is a step back and sends nothing under any
        // rule, nor does the second 10.
        for (const int value : {6, 2, 7, 10, 10}) event->SetValue(value);
        EXPECT_EQ(sent, expected);
    }
}

TEST(AnalyticsRules, TheConversionValueGrowsEverMoreSlowly)
{
    // Each pair is a value and the first minute that earns it. Up to 12 a step costs one minute,
    // from 12 to 13 it costs two, and from 62 to 63 it costs 139.
    const std::pair<int, float> firstMinutes[] = {{1, 1},   {11, 11},  {12, 12},   {13, 14},  {20, 26},
                                                  {29, 61}, {50, 446}, {62, 1400}, {63, 1539}};
    for (const auto& [value, minutes] : firstMinutes)
    {
        EXPECT_EQ(FirstDayPlayTimeEvent::GetPlayConversionValue(minutes * 60), value);
        // One second less must still give the value before, which fixes the threshold from both
        // sides: 840 seconds give 13, 839 give 12.
        EXPECT_EQ(FirstDayPlayTimeEvent::GetPlayConversionValue(minutes * 60 - 1), value - 1);
    }
}

TEST(AnalyticsRules, ADailyCallbackComesOnceAfterDaysAway)
{
    // Static, so that the callback can count without capturing anything.
    static int calls = 0;
    Vorteq::Profile::SetInstallTime(Engine::DateTime::Now());
    PeriodicTimer::Add(TimeSpan::FromDays(1), [] { ++calls; });
    // The hours add up to 11, 13, 14, 114 and 114. The first call is due by hour 13, not only
    // after 24, and the 100 hours away bring one call, not one for each day missed.
    for (const auto& [hours, expected] : {std::pair(11, 0), {2, 1}, {1, 1}, {100, 2}, {0, 2}})
    {
        Calendar::Pass(TimeSpan::FromHours(hours));
        PeriodicTimer::Check();
        EXPECT_EQ(calls, expected) << hours;
    }
}

TEST(AnalyticsRules, TheOldestWaitingRecordsGiveWay)
{
    using Q7NPlatform::AnalyticsStrannic::MemoryDataBase;
    const auto waiting = Engine::New<MemoryDataBase>();
    // The loop inserts one record more than fits, so "0" is pushed out and "1" is the oldest left.
    for (size_t i = 0; i <= MemoryDataBase::Capacity; ++i) waiting->Insert({.EventName = std::to_string(i)});
    EXPECT_EQ(waiting->Count(), MemoryDataBase::Capacity);
    EXPECT_EQ(waiting->TakeOldest().EventName, "1");
}

namespace CommonLog = Q7NModule::CommonLog;

class CommonLogs : public testing::Test
{
protected:
    struct Recorder final : CommonLog::IAnalyticsTemplate
    {
        void LogEvent(const std::string& logName, const EventValues& parameters) override
        {
            std::string& line = lines.emplace_back(logName);
            for (const EventValue& value : parameters) line += '|' + value.ToString();
        }
        Texts lines;
    };

    // The recorder already exists here, because member initialisers run before the constructor's
    // body.
    CommonLogs() { CommonLog::LogHelper::analyticsTemplate = recorder; }
    // Hands over the lines and leaves none behind, so each call sees only what was logged since
    // the last one.
    Texts Sent() const { return std::exchange(recorder->lines, {}); }

    std::shared_ptr<Recorder> recorder = std::make_shared<Recorder>();
};

TEST_F(CommonLogs, AChanceTellsWhatFitsTheFormInWhichItWasTaken)
{
    using enum CommonLog::Classification;
    // The times are the 2 seconds before the choice and the 3 seconds after it. An unclassified
    // chance ends as "fail" although "success" was passed, and only IAP and INTERSTITIAL fill the
    // second result.
    const std::pair<CommonLog::Classification, const char*> cases[] = {
        {CHANCE, "Chanceinfo|chance|fail|icon_touch|zone||2.00||||"},
        {REWARD, "Chanceinfo|reward|success|icon_touch|zone|watch|2.00||3.00||"},
        {IAP, "Chanceinfo|iap|success|icon_touch|zone|watch|2.00|success|3.00||"},
        {INTERSTITIAL, "Chanceinfo|interstitial|success|||||success|3.00||"}};
    for (const auto& [form, expected] : cases)
    {
        const auto logger = Engine::New<CommonLog::ChanceInfoLogger>("zone", CommonLog::How::ICON_TOUCH, false);
        const auto stayAway = [&](double seconds)
        {
            logger->OnApplicationPause(true);
            Calendar::Pass(TimeSpan::FromSeconds(seconds));
            logger->OnApplicationPause(false);
        };
        Calendar::Pass(TimeSpan::FromSeconds(2));
        // Time away before the choice is left out, hence 2.00 and not 62.00. Time away after it
        // does count, as the window of a purchase or a video takes the game's place.
        stayAway(60);
        if (form != CHANCE) logger->ChanceClassfication(form, "watch");
        stayAway(3);
        logger->EndProcessWith("success");
        // A repeated end must add no second line.
        logger->EndProcessWith("success");
        EXPECT_EQ(Sent(), Texts{expected});
    }
}

TEST_F(CommonLogs, LongListsOfItemsFollowInPieces)
{
    const auto logger = Engine::New<CommonLog::ClearInfoLogger>();
    logger->StartProcessWith(2, false, 20, {{"red", 30}, {"ice", 4}});
    logger->OnEarnMoveCount(5);
    // One character more than a piece holds, so the item arrives as 99 and 1. The main line says
    // "next" where the items would stand, and the lists follow in lines of their own.
    logger->AddUsedItem(std::string(100, 'x'));
    // The moves read 20_5_22_3: 20 given, 5 earned and 3 left over, which makes 20 + 5 - 3 = 22
    // used.
    logger->FinishProcessWith(CommonLog::WinInfo::FAIL, 0, 3, {{"red", 1}, {"ice", 0}}, 0);
    EXPECT_EQ(Sent(), (Texts{"Clearinfo|0|0.00||2_0||20_5_22_3|red_30_1/ice_4_0|0||0|||next|next|",
                             "Clearinfo_usedItems||" + std::string(99, 'x') + "|x", "Clearinfo_inventoryItems|"}));
}

TEST_F(CommonLogs, ASavedAttemptThatCannotBeReadIsDropped)
{
    // The closing brace is missing. The text must be stored before the logger is made, since
    // making it is what reads the saved attempt and drops it.
    Engine::Store::Main().SetString(CommonLog::ClearInfoDataSerializer::MainKey, "{\"usedItems\": 3");
    Engine::New<CommonLog::ClearInfoLogger>();
    EXPECT_EQ(Sent(), Texts());
    EXPECT_FALSE(CommonLog::ClearInfoDataSerializer::HasSavedLog());
}

}
