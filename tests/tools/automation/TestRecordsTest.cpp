/*
 * Plays recorded sessions back against the game and records new ones. TestRecordPlayer does the
 * steps of a TestRecord in order and reports on them, while TestRecordWriter turns taps into the
 * same kind of step, so that what was written down can be played again. The tests compare reports,
 * the text of steps and the order in which the events are raised.
 */
#include "tools/automation/TestRecords.h"

#include "engine/core/Calendar.h"
#include "game/levels/CurrentGameData.h"
#include "game/ui/BasePopupHandler.h"
#include "match3/play/PlayGameController.h"
#include "platform/core/Profile.h"
#include "tests/Await.h"
#include "tests/GameTest.h"

#include <gmock/gmock.h>

using namespace Engine;
using namespace TestRecorder;
using testing::HasSubstr;

namespace
{

class TestRecords : public GameTest
{
protected:
    TestRecords()
    {
        AllowEvents({"EndlessTreasure"});
        Calendar::FollowFrames(DateTime(2024, 6, 3, 12)); // it is on
        PrepareCleared(25);
        Prepare([] { BasePopupHandler::SetHaveEverSeen("EndlessTreasurePopup", true); });
    }

    // A new player is made for every run, since one that is still playing refuses a second record.
    static TestReport Run(TestRecord record) { return Await(New<TestRecordPlayer>()->Play(std::move(record))); }
};

TEST_F(TestRecords, AllPass)
{
    // The names are asked for beforehand, and every record gets a session of its own that begins
    // in the lobby, so none depends on where another has ended.
    for (const std::string& name : Prepare(TestRecord::Names))
        Play([=]
        {
            WaitForLobby();
            const TestReport report = Run(TestRecord::Named(name));
            EXPECT_EQ(report.result, TestResult::Pass) << report.ToString();
        });
}

TEST_F(TestRecords, AStepWaitsForThePageHoweverLongThatLoads)
{
    Play([]
    {
        WaitForLobby();
        TestRecord record = TestRecord::Named("GiveUpALevel");
        // The minimum only shortens: a step of 5 seconds gets 1, and one of 0.5 keeps its 0.5.
        for (TestRecordStep& step : record.steps) step.second = std::min(step.second, 1.f); // the level takes longer to open
        const TestReport report = Run(record);
        EXPECT_EQ(report.result, TestResult::Pass) << report.ToString();
    });
}

TEST_F(TestRecords, OneFailsAtTheStepThatCannotBeDone)
{
    Play([]
    {
        WaitForLobby();
        // With the node renamed, the recorded path LevelPage/TopBar/Settings leads nowhere, which
        // makes the click fail.
        WaitFor("TopBar/Settings").SetName("Options");
        const TestReport report = Run(TestRecord::Named("Settings"));
        EXPECT_EQ(report.result, TestResult::Fail);
        EXPECT_THAT(report.ToString(),
                    testing::EndsWith("\tExecute >> Click LevelPage/TopBar/Settings\n\t\tFail :: FailToFindSceneObject\n"));

        // Plays a record of this single step and gives the comment of its report.
        const auto endOf = [](TestRecordStep step) { return Run({"", "", {std::move(step)}}).stepReports.back().comment; };
        EXPECT_EQ(endOf({}), "FailInvalidStep");
        EXPECT_EQ(endOf({.preDesignedFunc = "Dance"}), "FailToFindPreDesignedFunc");
        EXPECT_EQ(Run({}).result, TestResult::Pass) << "there is nothing to do";

        const Ref<TestRecordPlayer> player = New<TestRecordPlayer>();
        std::vector<std::string> heard;
        player->OnStart.Add(*player, [&] { heard.push_back("start"); });
        player->OnExecuteStep.Add(*player, [&](const TestRecordStep& step, const StepReport& done)
        { heard.push_back(fmt::format("{}: {}", step.ToString(), NameOf(done.result))); });
        player->OnAbort.Add(*player, [&] { heard.push_back("abort"); });
        player->OnEnd.Add(*player, [&](TestResult result) { heard.emplace_back(NameOf(result)); });
        const Task<TestReport> running = player->Play({"", "", {{.second = 5, .preDesignedFunc = "StartSolver"}}});
        // The refused record raises no event and leaves the first one running, which is why
        // "start" is heard once below.
        EXPECT_EQ(Await(player->Play({})).result, TestResult::Aborted) << "one at a time";
        player->Abort();
        EXPECT_EQ(Await(running).result, TestResult::Aborted);
        EXPECT_FALSE(player->IsPlaying());
        // The step that was cut short is still reported, after the abort and before the end.
        EXPECT_THAT(heard, testing::ElementsAre("start", "abort", "Func StartSolver: Aborted", "Aborted"));
    });
}

TEST_F(TestRecords, TapsAreWrittenDown)
{
    Play([]
    {
        WaitForLobby();
        TestRecordWriter& writer = TestRecordWriter::CreateOne();
        std::vector<std::string> heard;
        writer.OnRecord.Add(writer, [&](const TestRecordStep& step) { heard.push_back(step.ToString()); });
        // This tap comes before Start and the one on the meadow hits nothing that can be clicked,
        // so two steps remain of four actions.
        Tap("TopBar/Settings");
        writer.Start();
        Tap("SettingPopup/Close");
        writer.RecordPreDesignedFunc("StartSolver");
        TapAt({360, 700}); // on the meadow
        // The task is taken before Stop, which completes it with the same steps that Stop returns.
        const auto recorded = writer.WaitUntilTestEnd();
        const std::vector<TestRecordStep> steps = writer.Stop();
        ASSERT_EQ(steps.size(), 2u);
        EXPECT_EQ(Await(recorded).size(), 2u);
        EXPECT_EQ(steps[0].ToString(), "Click Popup Parent/SettingPopup/Panel/Close");
        EXPECT_EQ(steps[1].ToString(), "Func StartSolver");
        EXPECT_TRUE(writer.Stop().empty());
        EXPECT_THAT(heard, testing::ElementsAre(steps[0].ToString(), steps[1].ToString()));

        EnterLevel(3);
        WaitForTurn();
        writer.Start();
        TapAt(OnScreen(*Custom::CurrentGameData::PlayController()->PlayingTiles().front()));
        const std::vector<TestRecordStep> onTheBoard = writer.Stop();
        ASSERT_EQ(onTheBoard.size(), 1u);
        EXPECT_EQ(Run({"", "", onTheBoard}).result, TestResult::Pass) << onTheBoard[0].ToString();
    });
}

}
