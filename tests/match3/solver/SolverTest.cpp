/*
 * Plays small sketched boards through the solver and checks how runs end, how moves are scored and
 * which move is picked. The fixture draws a level from text, starts it and lets it settle; a
 * solver then combines a score strategy, a strategy that says when to move and one that picks
 * among the scored choices. The expected scores can be traced by hand from the sketches. Within a
 * test the game and level carry over from one check to the next, so the order of draws, runs and
 * changes to the game matters.
 */
#include "match3/solver/BasicSolver.h"
#include "match3/solver/MoveAndPickStrategies.h"
#include "match3/solver/NarrownessCalculator.h"
#include "match3/solver/ScoreStrategies.h"
#include "match3/solver/Simulation.h"
#include "match3/solver/SolverExecutor.h"
#include "tests/foundation/FoundationTest.h"
#include "tests/match3/blockers/SketchedTest.h"

using namespace Engine;

namespace Gildrake
{

// Sketch rows are written top first, while coordinates and tile indexes start at the bottom left:
// Put(0, 1, ...) lands above Put(0, 0, ...).
class Solver : public SketchedTest
{
protected:
    /// The only move takes three red pieces out of a column; then a yellow one falls between two others.
    static inline const std::string Cascade = "#y#\n#gr\n#r#\nyry\n";
    static inline const std::string Field = "colors red yellow green blue\n+++++\n?????\n?????\n?????\n?????\n?????\n";

    Solver()
    {
        game->Add(New<DummyPiece>());
        game->Add(New<TimeBombPiece>());
        // The cast to a reference throws std::bad_cast if the state under AFTER_PLAY has another
        // type, so such a change in the game shows up here at once.
        dynamic_cast<AfterPlayGameState&>(*game->states[GameStateIndex::AFTER_PLAY]).RemoveStep<CheckBossStep>();
    }

    void Begin(const std::string& sketch)
    {
        Draw(sketch);
        level->StartGame();
        // A failed assertion leaves Begin alone; the calling test would go on with an unsettled
        // level.
        ASSERT_TRUE(level->Settle());
    }
    static Ref<BasicSolver> Make(Ref<IScoreStrategy> scores = New<GetScoreByHintStrategy>())
    {
        return New<BasicSolver>(scores, New<MoveReadyStateStrategy>(), New<PickOnlyBestStrategy>());
    }
    // For runs that finish inside StartSolver, with no frame stepped. A run still waiting throws
    // here, and so does a cancelled one, since value() throws on its empty optional.
    static SolverResult ResultOf(const Task<std::optional<SolverResult>>& run)
    {
        if (!run.IsDone()) throw std::logic_error("the run waits");
        return run.OrThrow().await_resume().value();
    }
    int Simulated(const std::string& sketch)
    {
        Begin(sketch);
        // Depth 1 scores the first move by itself. The level stays as drawn, so a test can still
        // play it afterwards.
        return New<GetScoreBySimulationStrategy>(1)->GetScore(*level->Moves().at(0), *level).score;
    }
};

TEST_F(Solver, AWinByWhatFallsAfterTheLastMoveIsAWin)
{
    // The swap spends the single move and clears reds alone; the 3 yellows of the goal line up
    // once the top one has landed. Judging the level before the board settles would call this a
    // loss.
    EXPECT_EQ(Simulated("moves 1\ngoal yellow 3\n" + Cascade), 10000000);
    const SolverResult result = ResultOf(Make()->StartSolver(*level));
    // The swap is listed as tiles 7 and 8: on a board three wide, the third row from the bottom
    // gives 2 * 3 + 1 and 2 * 3 + 2.
    EXPECT_EQ(result.ToString(), "dd: 2, cl: True, im: 1, um: 1, sh: 0, cc: 3, Mcc: 3\n'NORMAL_PIECE_1'\n(7),(8)\n");
    EXPECT_TRUE(result.leftMissions.empty());
}

TEST_F(Solver, SaysWhyALevelWasLost)
{
    Begin("moves 3\ngoal any 999\n" + Field);
    SolverResult result = ResultOf(Make()->StartSolver(*level));
    EXPECT_EQ(std::tuple(result.isCleared, result.failReason, result.usedMoveCount), std::tuple(false, FailReason::OutOfMoves, 3));
    // Remaining() is read after the run, so the two agree because the run was played on this level
    // and not on a copy.
    EXPECT_EQ(result.leftMissions, SolverResult::Counts({{EntityIndex::NORMAL_PIECE, Remaining()}}));

    Begin("moves 1\ngoal any 999\n" + Field);
    level->SetAllowedMove(10); // a run may be given more than the level has
    result = ResultOf(Make()->StartSolver(*level));
    EXPECT_EQ(std::tuple(result.failReason, result.usedMoveCount), std::tuple(FailReason::OutOfMoves, 10));

    // The one move clears the reds and then the yellows, which leaves a single green. No shuffle
    // can make a move out of that, so the run ends with moves to spare.
    Begin("goal blue 3\n" + Cascade);
    result = ResultOf(Make()->StartSolver(*level));
    EXPECT_EQ(std::tuple(result.failReason, result.usedMoveCount, result.shuffleCount), std::tuple(FailReason::ShuffleFailed, 1, 1));

    Begin(Field);
    // The bomb goes in once the level has settled, so it is the run that meets it and reports the
    // explosion.
    level->Put(0, 0, New<TimeBombPiece>(ColorIndex(0), 0));
    EXPECT_EQ(ResultOf(Make()->StartSolver(*level)).failReason, FailReason::TimeBombExploded);
}

TEST_F(Solver, GivesUpARunThatLeadsNowhere)
{
    struct Never : IMoveStrategy
    {
        mutable int asked = 0;
        // The count climbs from 0, so the answer is no each time; mutable lets the const method
        // keep it.
        bool MoveWhen(const IPlayGameController&) const override { return ++asked < 0; }
    };
    struct InVain : IPickStrategy
    {
        // Gives the same pair whatever the choices are. On Cascade, tiles 0 and 1 are a yellow and
        // a red whose swap lines up nothing.
        std::vector<int> Pick(std::span<const SolverChoice>) override { return {0, 1}; }
    };
    Begin("moves 5\n" + Cascade);
    const auto never = New<Never>();
    const auto hints = New<GetScoreByHintStrategy>();
    // This run gives up after asking 1002 times and makes no move, so the same level can serve the
    // second run.
    EXPECT_EQ(ResultOf(New<BasicSolver>(hints, never, New<InVain>())->StartSolver(*level)).failReason, FailReason::InvalidSolver);
    EXPECT_EQ(never->asked, 1002);

    const auto inVain = New<BasicSolver>(hints, New<MoveAnyTimeStrategy>(), New<InVain>());
    const SolverResult result = ResultOf(inVain->StartSolver(*level));
    EXPECT_EQ(result.failReason, FailReason::InvalidSolver);
    // 52 entries on a level with 5 moves: swaps in vain are recorded without using moves up, so
    // the run needs a limit of its own and ends with InvalidSolver, not OutOfMoves.
    EXPECT_EQ(result.moveInfos.size(), 52);
}

TEST_F(Solver, ABreakPointHoldsEachMoveUp)
{
    struct Stepper : IBreakPoint
    {
        int pauses = 0;
        // Adds 1 for a pause that has choices to show and 0 for one without.
        void OnPaused(const SolverStatus& status) override { pauses += !status.currentChoices.empty(); }
    };
    struct Stepped : BasicSolver, ISolverMoveEvent
    {
        using BasicSolver::BasicSolver;
        Ref<Stepper> stepper = New<Stepper>();
        int heard = 0;
        Ptr<IBreakPoint> BreakPoint() const override { return stepper; }
        void Move(const std::vector<int>&, IPlayGameController&) override { ++heard; }
    };
    Begin(Field);
    const auto solver = New<Stepped>(New<GetScoreByHintStrategy>(), New<MoveReadyStateStrategy>(), New<PickOnlyBestStrategy>());
    // Subscribed before the run starts, so that heard counts from the first move.
    SolverUtility::SubjectManager().SubscribeSubjects(*solver);
    Cancellation stop;
    const auto run = solver->StartSolver(*level, stop.GetToken());
    // The comma steps the frame first and reads the counters after it, so each tuple is the state
    // at the end of a frame.
    const auto afterAFrame = [&] { return Frame.Step(0.1f), std::tuple(solver->stepper->pauses, solver->heard, level->AllowedMove()); };

    // The first pause comes before a move is made. ResumeWithSimulate leads to another pause with
    // the board unplayed; Resume plays one move, so 20 becomes 19, and the run holds again before
    // the next, which is the third pause.
    EXPECT_EQ(afterAFrame(), std::tuple(1, 0, 20));
    solver->stepper->ResumeWithSimulate();
    EXPECT_EQ(afterAFrame(), std::tuple(2, 0, 20));
    solver->stepper->Resume();
    EXPECT_EQ(afterAFrame(), std::tuple(3, 1, 19));
    stop.Cancel();
    // Stepped for its effect alone: the waiting run gets a frame in which to end, and then holds
    // no result.
    afterAFrame();
    ASSERT_TRUE(run.IsDone());
    EXPECT_FALSE(run.operator co_await().await_resume());
}

TEST_F(Solver, ASimulationWeighsWhatAMoveHits)
{
    const std::string letters = "W = fixed_blocker_piece\nT = treasure_piece\nB = time_bomb_piece color=red timeCount=2\n";
    // Each first move lines up three reds. Plain ones bring 10 each, or 10000 each when red is the
    // goal. A blocker beside them adds 1000, a treasure above them turns one 10 into 1000, and a
    // red bomb among them counts 80000 instead of 10. In the last sketch red is the only colour,
    // so the new pieces would line up again, yet the score stays 30.
    const std::pair<const char*, int> cases[] = {
        {"goal blue 9\nrrgr\n", 3 * 10},         {"goal red 9\nrrgr\n", 3 * 10000},
        {"goal blue 9\nWrrgr\n", 3 * 10 + 1000}, {"goal blue 9\nT###\nrrgr\n", 2 * 10 + 1000},
        {"goal blue 9\nBrgr\n", 2 * 10 + 80000}, {"goal blue 9\ncolors red\n+++#\nrrgr\n", 3 * 10}, // what falls in matches nothing
    };
    for (const auto& [sketch, score] : cases) EXPECT_EQ(Simulated(letters + sketch), score) << sketch;
}

TEST_F(Solver, OnlyACreatorOfNothingUsefulMakesItsColumnWorthMore)
{
    const auto isUnder = [&](const std::string& goal, int x)
    {
        Draw(goal + "\n.#\n..\n");
        // The creator is put in by hand with the list as it is at this call, so a change to
        // creatorEntities shows in later calls.
        level->Put(0, 1, New<CreatorPiece>(game->creatorEntities));
        return SimulationResult::IsUnderCreatorPiece(*level, At(x));
    };
    EXPECT_FALSE(isUnder("goal red 3", 0)); // it can make line pieces
    // Stays removed for the three checks below, so the check above has to come first.
    game->creatorEntities.pop_back();
    EXPECT_TRUE(isUnder("goal red 3", 0));
    EXPECT_FALSE(isUnder("goal red 3", 1));
    EXPECT_FALSE(isUnder("goal fixed_blocker_piece 3", 0));
}

TEST_F(Solver, ASimulatedMoveNeitherShufflesNorFillsPanels)
{
    // Played for real, this board ends in a failed shuffle after the one move.
    Begin("goal blue 9\n" + Cascade);
    const Ref<SimulationResult> result = SimulationUtility::Simulate(*level, *level->Moves().at(0));
    EXPECT_EQ(result->Controller().GetCurrentStateIndex(), GameStateIndex::READY); // a shuffle would have lost it
    const auto& steps = dynamic_cast<AfterPlayGameState&>(*result->Controller().States().at(GameStateIndex::AFTER_PLAY)).Steps();
    EXPECT_TRUE(std::ranges::none_of(steps, [](const auto& step) { return dynamic_cast<CheckSpecialPieceCreatorStep*>(step.Get()); }));
}

TEST_F(Solver, LookingAheadAddsHalfOfTheBestNextMove)
{
    // The red move scores 30000 and the yellow one 30. With two steps each gains half of the
    // other: 30000 + 15 = 30015 and 30 + 15000 = 15030.
    for (const auto& [dimension, scores] : {std::pair(1, std::vector{30000, 30}), std::pair(2, std::vector{30015, 15030})})
    {
        Begin("goal red 9\nrrgr#yyby\n");
        const Ref<BasicSolver> solver = Make(New<GetScoreBySimulationStrategy>(dimension));
        std::vector<SolverChoice> choices = SolverExecutor::GetAvailableChoices(*level, solver->ScoreStrategy(), solver->WeightStrategy());
        SolverExecutor::CalculateExtraScores(*solver, choices);
        ASSERT_EQ(choices.size(), 2);
        EXPECT_EQ(std::vector({choices[0].score, choices[1].score}), scores);
    }
    // Asked for two steps directly, a strategy built with 1 agrees with the table above. Scoring
    // has left the level unplayed, so both moves are still there.
    EXPECT_EQ(New<GetScoreBySimulationStrategy>(1)->GetScoreByTwoDepth(*level->Moves().at(1), *level).score, 15030);
    SolverExecutor::MoveOne(*level, *Make(New<GetScoreBySimulationStrategy>(1))).Start();
    // MoveOne plays on the level itself: it takes the red move, and 9 - 3 leaves 6.
    EXPECT_EQ(Remaining(), 6);
}

TEST_F(Solver, PicksTheFirstOfTheBestOrByRank)
{
    const std::vector<SolverChoice> choices{{{0}, 5}, {{1}, 9}, {{2}, 9}, {{3}, 1}};
    // Two choices share the top score of 9, and the earlier one wins. The table strategy below can
    // land on the other 9, and with 0 as second argument its pick climbs from score 1 to score 5
    // as the first goes from 0 to 0.3.
    EXPECT_EQ(PickOnlyBestStrategy().Pick(choices), std::vector{1});
    EXPECT_EQ(PickStandardTableStrategy(1.7f, -1).Pick(choices), std::vector{2});
    EXPECT_EQ(PickStandardTableStrategy(0.3f, 0).Pick(choices), std::vector{0});
    EXPECT_EQ(PickStandardTableStrategy(0, 0).Pick(choices), std::vector{3});
}

TEST_F(Solver, RepeatedRunsAreOnCopies)
{
    struct Counter : IScoreWeightRegulator
    {
        std::vector<int> used;
        void Regulate(const std::optional<SolverResult>& result, FileWeightStrategy&) override { used.push_back(result->usedMoveCount); }
    };
    Draw("moves 2\ngoal any 999\n" + Field);
    const auto counter = New<Counter>();
    ResultOf(
        New<BasicSolverWithWeight>(New<GetScoreByHintStrategy>(), New<MoveReadyStateStrategy>(), counter, 3, New<PickOnlyBestStrategy>())
            ->StartSolver(*level));
    // Each of the three runs spends 2 moves of its own copy. Played on the level itself, the first
    // would leave none for the second.
    EXPECT_EQ(counter->used, std::vector({2, 2, 2}));
    EXPECT_EQ(level->AllowedMove(), 2);
}

using ScoreWeights = FoundationTest;

TEST_F(ScoreWeights, AFileAddsToTheDefaults)
{
    // Asked before the file is written, so 20 is the built-in weight.
    EXPECT_EQ(FileWeightStrategy().MissionWeight(), 20);
    WriteAsset(FileWeightStrategy::Path, R"({"missionWeight": 7, "entityWeight": {"BOMB_PIECE": 4}})");
    FileWeightStrategy weights;
    EXPECT_EQ(std::tuple(weights.MissionWeight(), weights.ExtraWeight(), weights.GetEntityHitWeight(*New<BombPiece>())),
              std::tuple(7, 15, 4));
    EXPECT_EQ(weights.GetEntityHitWeight(*New<LinePiece>()), 1);
    // NORMAL_PIECE is neither in the file nor asked for above, so its 1 shows that the file's
    // entries are merged into the default map and do not replace it.
    EXPECT_EQ(weights.ScoreWeightInstance().entityWeight,
              (std::map<std::string, int>{{"BOMB_PIECE", 4}, {"LINE_PIECE", 1}, {"NORMAL_PIECE", 1}}));
}

TEST_F(Solver, NarrownessIsTheShareOfMovesUsedOrOfWorkDone)
{
    Begin("goal red 15\nrrgr#yyby\n");
    // With 3 of the default 20 moves left, (20 - 3) / 20 = 0.85.
    EXPECT_FLOAT_EQ(level->ComputeNarrowness(true, 3), 0.85f);
    level->HandleUserInput(level->Moves().at(0)->InputTiles());
    level->Settle();
    // Without a win the share of the goal counts: 3 of 15 reds are gone, 3 / 15 = 0.2.
    EXPECT_FLOAT_EQ(level->ComputeNarrowness(false, 0), 0.2f);

    game->creatorEntities[0].entity = New<FixedBlockerPiece>(3);
    // The treasure has four pieces below it and counts 5; the two still to come count the full
    // height of 9 each. Two blockers of durability 2 give 2 + 2, and the third comes from the
    // creator entry set above, with 3. A hit goal counts its 3 hits whatever the durability.
    const std::pair<const char*, int> cases[] = {
        {"goal treasure_piece 3\nT = treasure_piece\nr\nr\ng\ng\nT\nr\nr\ng\ng\n", 5 + 2 * 9},
        {"goal fixed_blocker_piece 3\nW = fixed_blocker_piece durability=2\nWW\n", 2 + 2 + 3},
        {"goal hit fixed_blocker_piece 3\nW = fixed_blocker_piece durability=2\nWW\n", 3},
        {"goal fixed_rect_blocker_piece 1\nW = fixed_rect_blocker_piece\n..\nW.\n", 2},
    };
    for (const auto& [sketch, work] : cases)
    {
        Draw(sketch);
        EXPECT_EQ(NarrownessCalculator(*level).CalculateMissionScore(), work) << sketch;
    }
}

}
