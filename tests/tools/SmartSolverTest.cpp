/*
 * Holds the solver to working on copies: a snapshot of the level is taken, choices are computed or
 * a clone is played out, and a second snapshot has to equal the first. Another test lets the
 * solver play on the screen, frame by frame, until the level is cleared. The last one pins the
 * weights by which goals and merges are ranked.
 */
#include "tools/authoring/SmartSolver.h"
#include "engine/store/Folders.h"
#include "engine/store/Store.h"
#include "game/boosters/characters/CharacterBoosterHelper.h"
#include "game/levels/CurrentGameData.h"
#include "game/levels/GameSaveData.h"
#include "game/play/save/GameSaveManager.h"
#include "game/rules/definition/CustomGameInitializer.h"
#include "match3/formats/recovery/PlayRecoverySerializationManager.h"
#include "match3/play/PlayGameController.h"
#include "match3/solver/MoveAndPickStrategies.h"
#include "match3/solver/ScoreStrategies.h"
#include "match3/solver/SolverExecutor.h"
#include "tests/GameTest.h"
#include "tools/levels/LevelPlayer.h"
#include "tools/levels/SketchWords.h"
#include "ui_framework/makers/GameSpeed.h"

namespace Custom
{

using SmartSolverInTheGame = GameTest;

TEST_F(SmartSolverInTheGame, SimulationsLeaveTheBoardAndTheSaveUntouched)
{
    PrepareCleared(39);
    Play([]
    {
        EnterLevel(40);
        for (int move = 0; move < 2; ++move) MakeMove();
        WaitForTurn();
        Step();
        PlayGameController& level = *CurrentGameData::PlayController();
        // The next random number is drawn from a deep clone, since drawing from the level's own
        // generator would advance it and make two snapshots differ by themselves.
        const auto state = [&]
        {
            return std::tuple(PlayRecoverySerializer::PlayRecoverySerializationManager::SaveWithFixedRecords(level),
                              level.Random().DeepClone().NextDouble(), level.GetTotalRemainMissionCount(), level.Score(),
                              Q7NModule::FixedRecords::Serialize(GameSave::CharacterRecord(CharacterBoosterHelper::SaveData())),
                              Store::Main().GetString(GameSave::GameSaveManager::SaveKey));
        };
        const auto before = state();
        // With an empty save, the comparison of the stored text would prove little.
        ASSERT_NE(std::get<5>(before), "");
        // Taken before the solver runs, so that the Save at the end shows up in the count if a
        // simulation has left anything to write.
        const long saves = Store::Main().SaveCount();

        const auto solver = New<BasicSolver>(New<GetScoreBySimulationStrategy>(2), New<MoveReadyStateStrategy>(),
                                             New<PickOnlyBestStrategy>(), New<CustomWeightStrategy>());
        std::vector<SolverChoice> choices = SolverExecutor::GetAvailableChoices(level, solver->ScoreStrategy(), solver->WeightStrategy());
        // Two choices are enough to show whether simulations leak into the level, and they keep
        // the test short.
        choices.resize(2);
        SolverExecutor::CalculateExtraScores(*solver, choices);
        // One move went into making the choice and one more into simulating what follows it, both
        // on the choice's own controller.
        EXPECT_EQ(choices[0].controller->AllowedMove(), level.AllowedMove() - 2);

        const Ref<IPlayGameController> copy = level.Clone(); // and one to its end
        // The run has to be done as soon as StartSolver returns, as no frame is stepped here; on
        // the screen it takes many.
        EXPECT_TRUE(New<BasicSolver>(New<GetScoreByHintStrategy>(), New<MoveReadyStateStrategy>(), New<PickOnlyBestStrategy>())
                        ->StartSolver(*copy)
                        .IsDone());
        EXPECT_TRUE(SolverUtility::IsGameEnd(*copy));

        EXPECT_TRUE(state() == before);
        Store::Main().Save();
        EXPECT_EQ(Store::Main().SaveCount(), saves) << "something was written";
    });
}

TEST_F(SmartSolverInTheGame, ClearsALevelOnTheScreen)
{
    PrepareCleared(1);
    Play([]
    {
        EnterLevel(1);
        WaitForTurn();
        const auto run = New<SmartSolver>()->StartSolver(*CurrentGameData::PlayController());
        // At speed 0 the solver has to wait, neither finishing nor giving up, through all 1100
        // frames.
        GameSpeed::Set(0); // for longer than a solver may go round in circles
        Step(1100);
        EXPECT_FALSE(run.IsDone());
        GameSpeed::Set(1);
        // The limit turns a solver that never ends into a failure of the assertion below instead
        // of a test that hangs.
        for (int frame = 0; frame < 10000 && !run.IsDone(); ++frame) Step();
        ASSERT_TRUE(run.IsDone());
        EXPECT_TRUE(run.OrThrow().await_resume().value().isCleared);
    });
}

/// Every fifth level from 11 on brings a new kind.
TEST(SmartSolver, NoKindSharesAnythingWithItsCopy)
{
    const LevelPlayer player(CustomGameInitializer::Initializer());
    const auto solver = New<SmartSolver>();
    for (int number = 11; number < 300; number += 5)
    {
        const Ref<PlayGameController> level =
            player.Begin(ReadFile(fmt::format("assets/levels/MASTER/000_NORMAL/000_NORMAL/{}.json", number)), number);
        // Lets the board settle until the solver's own strategy says a move can be made, for at
        // most 100 updates.
        for (int pass = 0; pass < 100 && !solver->MoveStrategyStrategy().MoveWhen(*level); ++pass) level->Update();
        const auto state = [&]
        {
            return std::tuple(PlayRecoverySerializer::PlayRecoverySerializationManager::SaveWithFixedRecords(*level),
                              level->GetTotalRemainMissionCount());
        };
        const auto before = state();
        const std::vector<SolverChoice> choices =
            SolverExecutor::GetAvailableChoices(*level, solver->ScoreStrategy(), solver->WeightStrategy());
        // Without any choice the loop below would check nothing and the test would pass idly.
        ASSERT_FALSE(choices.empty()) << number;
        // Each choice has spent one move on its own copy: if the level allows 20, every controller
        // has 19, and the level itself still has 20.
        for (const SolverChoice& choice : choices) EXPECT_EQ(choice.controller->AllowedMove(), level->AllowedMove() - 1) << number;
        EXPECT_TRUE(state() == before) << number;
        level->DestroySelf();
    }
}

TEST(SmartSolver, WeighsGoalsByHowHardTheyAreToHit)
{
    // The words are read as in a level sketch, and durability can change the weight of the same
    // kind: a waffle counts 2.25 at durability 0 but 1.5 at 3.
    const std::pair<const char*, float> cases[] = {{"hard-jelly", 10},
                                                   {"toaster:durability=0", 10},
                                                   {"climber", 10},
                                                   {"switch", 5},
                                                   {"special-sugar:durability=0", 3},
                                                   {"churros", 2},
                                                   {"egg", 2},
                                                   {"oven", 0.9f},
                                                   {"donut:durability=0", 1},
                                                   {"waffle:durability=0", 2.25f},
                                                   {"waffle:durability=3", 1.5f}};
    const SketchWords words(CustomGameInitializer::Initializer());
    CustomWeightStrategy weights;
    for (const auto& [word, weight] : cases) EXPECT_FLOAT_EQ(weights.GetMissionEntityWeight(*words.ReadWord(word)), weight) << word;

    using enum EntityIndex;
    // The merges lie far apart, so their order is plain: a line piece with a rainbow piece counts
    // ten times a bomb with a fly-away piece, and a thousand times a normal piece with a rainbow
    // piece.
    EXPECT_EQ(weights.GetMergeWeight(BOMB_PIECE, FLY_AWAY_PIECE), 10000);
    EXPECT_EQ(weights.GetMergeWeight(LINE_PIECE, RAINBOW_PIECE), 100000);
    EXPECT_EQ(weights.GetMergeWeight(NORMAL_PIECE, RAINBOW_PIECE), 100);
}

}
