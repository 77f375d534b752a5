/*
 * Drives the automatic solver from its settings up to a real board. The simple cases check which
 * strategy the settings yield and how a choice is written as a label. The played cases enter level
 * 12 first, since they compare the game's own state before and after the solver has run. The
 * stepping case hands control back and forth: the solver shows its choice and stops, and a key
 * press lets it move.
 */
#include "game/levels/CurrentGameData.h"
#include "match3/play/PlayGameController.h"
#include "tests/Await.h"
#include "tests/Finger.h"
#include "tests/GameTest.h"
#include "tools/solver/SolverBreakPoint.h"
#include "tools/solver/SolverConfig.h"
#include "tools/solver/SolverManager.h"

using namespace Engine;

namespace Custom
{

TEST(SolverConfig, SaysHowTheSolverPlays)
{
    EXPECT_TRUE(SolverConfigHelper::GetSolver());
    SolverConfigHelper::PickStrategy.set(7);
    // Announced before the call below, because GetSolver reports the bad strategy as well as
    // returning nothing.
    const ExpectedFailure expected("PickStrategy cannot be 7");
    EXPECT_FALSE(SolverConfigHelper::GetSolver());
}

TEST(SolverBreakPoint, NamesAMoveByItsDirection)
{
    // Cells are numbered in rows of nine, so from 12 a step of 1 goes sideways and a step of 9
    // changes the row: 21 is T and 3 is B. A single input has no direction and gives S.
    const std::tuple<std::vector<int>, const char*> table[] = {
        {{12, 13}, "70\nR"}, {{12, 11}, "70\nL"}, {{12, 21}, "70\nT"}, {{12, 3}, "70\nB"}, {{12}, "70\nS"}};
    for (const auto& [inputs, label] : table)
    {
        SolverChoice choice;
        choice.inputs = inputs;
        choice.score = 70;
        EXPECT_EQ(SolverBreakPoint::LabelOf(choice), label);
    }
}

using SolverSteps = GameTest;

TEST_F(SolverSteps, AskForNoLevelThatThereIsNot)
{
    Prepare([]
    {
        for (const auto& [solver, kind] : {std::pair(Ref<SolverHandler>(New<ChallengeLevelSolverHandler>()), LevelPlayMode::Challenge),
                                           {Ref<SolverHandler>(New<DailyEventSolverHandler>()), LevelPlayMode::DailyEvent}})
            EXPECT_TRUE(PlayPageParam::Of(kind, solver->GetLastLevelIndex()));
    });
}

TEST_F(SolverSteps, LeaveTheShownLevelAsItIsWhereTheyPlayAnotherUnseen)
{
    PrepareCleared(20);
    Play([]
    {
        EnterLevel(12);
        WaitForTurn();
        BecomeTester();
        SolverConfigHelper::WithView.set(false);
        // Level 106 is played while 12 stays on screen; the solver's own board must not leak into
        // CurrentGameData.
        const SolverRecord record = Await(New<SolverHandler>()->Play(106, 1, {}));
        EXPECT_GT(record.UsedMoveCount, 0);
        EXPECT_EQ(record.CharacterBoosterName, "Yellow") << "who may come along there, though not where the player is";
        EXPECT_EQ(CurrentGameData::PlayParam()->oneBasedLevelIndex, 12);
        EXPECT_EQ(CurrentGameData::LevelIndex(), 12);
    });
}

TEST_F(SolverSteps, WaitForTheMaker)
{
    PrepareCleared(20);
    Play([]
    {
        EnterLevel(12);
        WaitForTurn();
        BecomeTester(); // whom the keys obey
        const auto moves = [] { return CurrentGameData::PlayController()->AllowedMove(); };
        const int before = moves();
        const Ref<SolverHandler> solver = New<SmartSolverHandler>(true);
        Cancellation playing;
        solver->PlayOn(playing.GetToken()).Start();
        const auto labels = []
        {
            const auto& texts = Find("PlayPage")->GetAllBelow<Text>();
            return std::ranges::count_if(texts, [](const Text* text) { return text->GetText().find("<color=#FF0000>") == 0; });
        };
        WaitUntil([&] { return labels() == 1; });
        // Two seconds' worth of frames without a key: the label may stand, but no move may be
        // spent.
        Step(120);
        Shoot("solver-step");
        EXPECT_EQ(moves(), before);
        Finger::PressKeys({Key::LeftShift, Key::R}, Step); // looks at it again
        WaitUntil([&] { return labels() == 1; });
        EXPECT_EQ(moves(), before);
        Finger::PressKeys({Key::Space}, Step);
        // The label goes as soon as Space is taken, before the move is counted.
        EXPECT_EQ(labels(), 0);
        WaitUntil([&] { return moves() == before - 1; });
        playing.Cancel();
    });
}

}
