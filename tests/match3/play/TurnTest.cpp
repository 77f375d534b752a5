/*
 * Plays small boards through whole turns and checks how the states hand over to one another, which
 * steps run after a match, how pieces fall and where the camera goes. The noting steps write their
 * letters into one shared string, a capital when time is paused, so a text such as ABBBC gives
 * their order and repetition at a glance. A test hands its steps to Load, which puts them into the
 * game before it makes the level; StartGame and Settle then run it to rest. The camera tests have
 * no view and mostly start the steps by hand.
 */
#include "match3/abilities/Ability.h"
#include "match3/formats/recovery/PlayRecoverySerializationManager.h"
#include "match3/matching/AbilityInteraction.h"
#include "match3/model/CameraGlobalSetting.h"
#include "match3/play/TurnChangeSteps.h"
#include "match3/spare/CameraMoveStep.h"
#include "tests/Ground.h"
#include "tests/match3/InstantView.h"
#include "tests/match3/SampleGame.h"

#include <gmock/gmock.h>

using namespace Engine;

using namespace Gildrake;
using testing::ElementsAre;

namespace
{

std::string steps;

/// Notes that it ran, and answers what it was told, one after the other.
class NotingStep : public AfterMatchStep
{
public:
    // After the last of the given answers it says FINISHED, so a step without any runs once and is
    // done.
    explicit NotingStep(char name, std::vector<StepResult> answers = {}) : name(name), answers(std::move(answers)) {}
    Ref<AfterMatchStep> Clone() override { return New<NotingStep>(*this); }
    Task<StepResult> Activate(IPlayGameController&, bool timePaused) override
    {
        steps += timePaused ? char(std::toupper(name)) : name;
        co_return ran < answers.size() ? answers[ran++] : StepResult::FINISHED;
    }

private:
    char name;
    std::vector<StepResult> answers;
    size_t ran = 0;
};

class TurnTest : public testing::Test
{
protected:
    Ref<SampleGame> game = New<SampleGame>();
    Ref<InstantView> view = New<InstantView>();
    Ref<SampleLevel> level;

    TurnTest() { steps.clear(); }
    SampleLevel& Load(const std::vector<std::string>& rows, std::vector<Ref<AfterMatchStep>> afterMatch, bool hasView = true)
    {
        // The state goes into the game before the level is made from it. The goal of 1000 is out
        // of reach, so these levels come to rest in READY instead of being won.
        game->states[GameStateIndex::AFTER_PLAY] = New<AfterPlayGameState>(std::move(afterMatch));
        level = New<SampleLevel>(*game, hasView ? Ptr<IPlayGameView>(*view) : nullptr, 1);
        auto mission = New<DestroyEntityMission>(New<NormalPiece>(ColorIndex::ALL));
        mission->parameter.Goal = 1000;
        level->Load(rows, 20, {mission});
        return *level;
    }
    template <class... T> static std::vector<Ref<AfterMatchStep>> Steps(T... step) { return {Ref<AfterMatchStep>(step)...}; }
};

// No three alike stand in line, so nothing matches at the start, yet there is a move to make.
const std::vector<std::string> Rows{"abab", "baba", "aabb"};

TEST_F(TurnTest, StepsFollowOneAnotherAsTheyAnswer)
{
    using enum StepResult;
    struct Case
    {
        std::vector<StepResult> answers;
        const char* withView;
        const char* without;
        GameStateIndex end;
    };
    // With a view, NEED_REFRESH runs b again until it answers otherwise: two of them make three
    // runs, ABBBC. Without a view the turn goes on at once. ERROR skips c but the game returns to
    // READY; GAME_OVER skips it and ends in FAIL.
    for (const Case& tried :
         {Case{{FINISHED}, "ABC", "ABC", GameStateIndex::READY}, Case{{NEED_REFRESH, NEED_REFRESH}, "ABBBC", "ABC", GameStateIndex::READY},
          Case{{WAIT_UPDATE}, "ABC", "ABC", GameStateIndex::READY}, Case{{ERROR}, "AB", "AB", GameStateIndex::READY},
          Case{{GAME_OVER}, "AB", "AB", GameStateIndex::FAIL}})
        for (bool hasView : {true, false})
        {
            steps.clear();
            Load(Rows, Steps(New<NotingStep>('a'), New<NotingStep>('b', tried.answers), New<NotingStep>('c')), hasView).StartGame();
            EXPECT_TRUE(level->Settle());
            EXPECT_EQ(steps, hasView ? tried.withView : tried.without);
            EXPECT_EQ(level->GetCurrentStateIndex(), tried.end);
        }
}

TEST_F(TurnTest, AMoveIsATurnAndABoosterIsNone)
{
    class Nothing : public Ability
    {
        ABILITY(Nothing)

    public:
        bool CanUseAbility(IPlayGameController&, const std::vector<Tile*>&) override { return true; }
        Task<> Run(IPlayGameController&, std::vector<Tile*>) override { return Task<>::Done(); }
    };
    struct Turns : Object, IPlayGameStartNewTurnEvent
    {
        int count = 0;
        void OnStartNewTurn(IPlayGameController&) override { ++count; }
    };
    auto turns = New<Turns>();
    Load(Rows, Steps(New<NotingStep>('a')));
    level->GetSubjectManager().SubscribeSubjects(*turns);
    level->StartGame();
    ASSERT_TRUE(level->Settle());
    // Accepted, but it is no move: no step runs and no turn begins. The single A and the count of
    // 1 come from the start of the game.
    ASSERT_TRUE(level->HandleUserInput({level->GetTile(0, 0), level->GetTile(3, 2)})); // no neighbours: no move
    level->Update();
    EXPECT_EQ(steps, "A");
    EXPECT_EQ(turns->count, 1);

    ASSERT_TRUE(level->HandleUserInput(level->Moves().at(0)->InputTiles()));
    ASSERT_TRUE(level->Settle());
    EXPECT_EQ(steps, "Aa");
    EXPECT_EQ(level->AllowedMove(), 19);
    EXPECT_EQ(turns->count, 2);

    // The booster runs the steps with time paused, hence the capital, and spends no move.
    level->UseAbility(*New<Nothing>(), {});
    ASSERT_TRUE(level->Settle());
    EXPECT_EQ(steps, "AaA");
    EXPECT_EQ(level->AllowedMove(), 19);
}

TEST_F(TurnTest, AMoveThatIsStillShownCountsAsSpent)
{
    struct SlowView : InstantView
    {
        Ptr<SampleLevel> level;
        Task<> OnSwap(Tile&, Tile&, SwapReason) override { co_await level->GetClock().Delay(0.2f); }
    };
    const auto slow = New<SlowView>();
    view = slow;
    game->states[GameStateIndex::PLAY] = New<Match3PlayGameState>(true);
    // Swapping column 2 makes a a a in the lower row, column 5 makes c c c there, and column 0
    // matches nothing.
    Load({"cdabac", "aabccd"}, {}).StartGame();
    slow->level = level.Get();
    ASSERT_TRUE(level->Settle());
    const auto swapColumn = [&](int x) { return level->HandleUserInput({level->GetTile(x, 0), level->GetTile(x, 1)}); };

    level->SetAllowedMove(1);
    level->PushState(PlayParam{});
    // With one move left, the swap that is still shown holds it, so the second is refused. As the
    // first matches nothing, its move is given back and 1 remains.
    EXPECT_TRUE(swapColumn(0)); // matches nothing
    EXPECT_FALSE(swapColumn(2));
    ASSERT_TRUE(level->Settle());
    EXPECT_EQ(level->AllowedMove(), 1);

    level->SetAllowedMove(2);
    level->PushState(PlayParam{});
    EXPECT_TRUE(swapColumn(2));
    EXPECT_TRUE(swapColumn(5));
    ASSERT_TRUE(level->Settle());
    EXPECT_EQ(level->AllowedMove(), 0);
}

TEST_F(TurnTest, ThePlayStateExecutesOneInteractionOrSeveral)
{
    class Noting : public Ability
    {
        ABILITY(Noting)

    public:
        bool CanUseAbility(IPlayGameController&, const std::vector<Tile*>&) override { return true; }
        Task<> Run(IPlayGameController&, std::vector<Tile*>) override
        {
            steps += '!';
            co_return;
        }
    };
    const Ref<IInteraction> one = AbilityInteraction::Get(New<Noting>(), {});
    Load(Rows, Steps(New<NotingStep>('a'))).StartGame();
    // The level settles before a push, not after it, so the text ends with the turn of the second
    // entry; the plain PLAY is not run to its end.
    for (const StateEntry& entry : {StateEntry(PlayParam{{one}}), StateEntry(PlayParam{{one, one}}), StateEntry(GameStateIndex::PLAY)})
    {
        ASSERT_TRUE(level->Settle());
        level->PushState(entry);
    }
    EXPECT_EQ(steps, "A!a!!a");
}

TEST_F(TurnTest, AStepThatFailsAtOnceDoesNotEndTheTurn)
{
    struct Failing : AfterMatchStep
    {
        // No coroutine: it throws before there is a task to wait for, which is another path than
        // an exception inside one.
        Task<StepResult> Activate(IPlayGameController&, bool) override { throw std::runtime_error("broken step"); }
    };
    const ExpectedFailure expected("broken step");
    Load(Rows, Steps(New<Failing>(), New<NotingStep>('b'))).StartGame();
    EXPECT_TRUE(level->Settle());
    EXPECT_EQ(steps, "B");
}

TEST_F(TurnTest, TheDropStateLetsPiecesFallWithoutMatchingThem)
{
    game->states[GameStateIndex::DROP] = New<DropGameState>();
    Load({"..a", "...", "aa."}, Steps(New<NotingStep>('a')));
    // READY lies below so that the stack has a state to return to when the drop is done.
    level->PushState(GameStateIndex::READY);
    level->PushState(GameStateIndex::DROP);
    ASSERT_TRUE(level->Settle());
    EXPECT_EQ(level->Picture(), "...\n...\naaa\n");
    EXPECT_TRUE(level->GetTile(2, 0)->Checked());
}

TEST_F(TurnTest, PiecesFallStraightAndThenFromTheSide)
{
    Load({"b.d", "a#.", "c.."}, Steps(New<NotingStep>('a')));
    level->StartGame();
    ASSERT_TRUE(level->Settle());
    EXPECT_EQ(level->Picture(), "...\nb#.\ncad\n"); // nothing can fall under the hole: a slides in, and b follows it

    // a leaves a tile that has its turn before the one on the right, so it is there that b goes.
    Load({"###b#", "##a#.", "#.###"}, Steps(New<NotingStep>('a')));
    // a at (2,1) slides down to (1,0). b at (3,2) could then go to (2,1) or (4,1), and takes the
    // left one.
    level->StartGame();
    ASSERT_TRUE(level->Settle());
    EXPECT_EQ(level->Picture(), "###.#\n##b#.\n#a###\n");
}

/// Hears what is logged while it lives.
struct Listening
{
    std::string said;
    // The sink holds this object, so it must not outlive it. The destructor sets the output to
    // standard error, not to a sink that was there before.
    Listening()
    {
        Log::Sink = [this](LogLevel, std::string_view text) { said += text; };
    }
    ~Listening() { Log::Sink = Log::ToStandardError; }
};

TEST_F(TurnTest, ABoardThatNeverSettlesIsReportedAndTheLevelGoesOn)
{
    Listening log;
    Load(Rows, Steps(New<NotingStep>('a')));
    level->StartGame();
    ASSERT_TRUE(level->Settle());
    level->GetTile(1, 1)->Lock(LockType::Ability); // and nobody takes it off
    level->PushState(GameStateIndex::PLAY);
    level->GetClock().TimeScale = 0; // while time stands still, the lock may be that of an animation
    // With time at a standstill, 4000 updates do not bring the level to rest. Once time runs, the
    // first settling still fails and the second succeeds, and the log names the locked tile.
    EXPECT_FALSE(level->Settle(4000));
    level->GetClock().TimeScale = 1;
    EXPECT_FALSE(level->Settle());
    EXPECT_TRUE(level->Settle());
    EXPECT_NE(log.said.find("The board did not settle: [TILE(1,1)"), std::string::npos);
}

TEST_F(TurnTest, ALevelOfOneColourComesToAnEnd)
{
    Listening log;
    // Only one colour exists, so what falls in matches again and again; the level has to cut this
    // off by itself and report it.
    game = New<SampleGame>(1);
    Load({"+++", "???", "???", "???"}, Steps(New<NotingStep>('a')));
    level->StartGame();
    EXPECT_TRUE(level->Settle(100'000));
    EXPECT_NE(log.said.find("The board never stops matching"), std::string::npos);
}

class TurningPiece : public NormalPiece, public IChangeEveryTurnEntity, public ICheckEveryAfterPlayStateEntity
{
    ENTITY(TurningPiece)

public:
    using NormalPiece::NormalPiece;
    int turns = 0, checks = 0;
    bool OnChangeTurn(IPlayGameController&) override
    {
        ++turns;
        return true;
    }
    // True for the first two calls, false from the third on: the step asks again while something
    // changes, so the first round makes 3 checks and a later one just one more.
    bool OnChangeToAfterPlayState(IPlayGameController&) override { return ++checks < 3; }
};

TEST_F(TurnTest, EntitiesChangeOnceATurnOrUntilNothingChanges)
{
    Load(Rows, Steps(New<CheckTurnChangeStep>(), New<CheckEveryAfterPlayStateStep>()));
    level->GetTile(0, 0)->AddOrUpdateEntity(New<TurningPiece>(ColorIndex(3)));
    auto& piece = dynamic_cast<TurningPiece&>(*level->GetTile(0, 0)->Piece());
    level->StartGame();
    ASSERT_TRUE(level->Settle());
    // The start of the game is no turn, so OnChangeTurn is not called; the pushed AFTER_PLAY
    // counts as one.
    EXPECT_EQ(piece.turns, 0);
    EXPECT_EQ(piece.checks, 3);
    level->PushState(GameStateIndex::AFTER_PLAY);
    ASSERT_TRUE(level->Settle());
    EXPECT_EQ(piece.turns, 1);
    EXPECT_EQ(piece.checks, 4);
}

// ---- the camera

class CameraTest : public TurnTest
{
protected:
    CameraTest() { game->globalSettings.push_back(New<CameraGlobalSetting>(*game)); }

    /// A tall board of empty tiles, with stages as given.
    std::vector<CameraDetailParameter>& Make(int width, int height, size_t stageCount)
    {
        level = New<SampleLevel>(*game, nullptr, 1);
        level->Load(std::vector<std::string>(size_t(height), std::string(size_t(width), '.')));
        // The reference points into the setting of this level, so what Make returns is good only
        // until the next Make replaces the level.
        auto& stages = level->GetGlobalSetting<CameraGlobalSetting>(GlobalSettingIndex::CAMERA)->parameter.cameraDetails;
        stages.resize(stageCount);
        for (CameraDetailParameter& stage : stages)
        {
            // The mission counts pieces on the board, and there are none yet: a stage is done
            // unless the test puts a piece into it.
            auto mission = New<EliminateEntityMission>(New<NormalPiece>(ColorIndex::ALL));
            mission->AfterInitialize(*level, level->Tiles());
            stage.missions = {mission};
            stage.initialX = stage.x = MinMax(0, width - 1);
            stage.initialY = stage.y = MinMax(0, height - 1);
        }
        auto open = New<DestroyEntityMission>(New<NormalPiece>(ColorIndex::ALL));
        open->parameter.Goal = 1;
        level->SetMissions({open});
        return stages;
    }
};

TEST_F(CameraTest, FollowsWhatIsLeftToDo)
{
    using enum SearchDirection;
    struct Case
    {
        SearchDirection direction;
        int height, offset, target;
        MinMax window;
    };
    // The window is 9 rows high. A piece at 5 with offset 2 gives 3 to 11; one at 1 would give -1
    // and is held at 0 to 8. Without a piece the window goes to the far end, 12 to 20. From the
    // top, 15 + 1 gives 16 as upper edge. A board of 6 rows is smaller than the window, which ends
    // at its top row 5 and so begins at -3.
    for (const Case& tried :
         {Case{DOWN_TO_TOP, 21, 2, 5, {3, 11}}, Case{DOWN_TO_TOP, 21, 2, 1, {0, 8}}, Case{DOWN_TO_TOP, 21, 2, -1, {12, 20}},
          Case{TOP_TO_DOWN, 21, 1, 15, {8, 16}}, Case{DOWN_TO_TOP, 6, 0, 2, {-3, 5}}})
    {
        CameraDetailParameter& stage = Make(2, tried.height, 1)[0];
        stage.cameraType = CameraType::CHASE_MISSION;
        stage.searchDirection = tried.direction;
        stage.offset = tried.offset;
        level->ChangeCamera(stage);
        if (tried.target >= 0) level->GetTile(1, tried.target)->AddOrUpdateEntity(New<NormalPiece>(ColorIndex(0)));
        New<CameraMoveStep>()->Activate(*level, false).Start();
        EXPECT_EQ(stage.y, tried.window) << stage.y.min << " to " << stage.y.max;
    }
}

TEST_F(CameraTest, FollowsSidewaysWithinItsRows)
{
    for (auto [direction, window] : {std::pair(SearchDirection::LEFT_TO_RIGHT, MinMax(4, 12)), {SearchDirection::RIGHT_TO_LEFT, {8, 16}}})
    {
        CameraDetailParameter& stage = Make(21, 2, 1)[0];
        stage.cameraType = CameraType::CHASE_MISSION;
        stage.searchDirection = direction;
        stage.offset = 1;
        stage.y = MinMax(0, 0);
        level->ChangeCamera(stage);
        // Row 1 lies outside the stage, so 2 and 19 do not count. From the left, 5 - 1 begins the
        // window at 4; from the right, 15 + 1 ends it at 16.
        for (auto [x, y] : {std::pair(5, 0), {15, 0}, {2, 1}, {19, 1}})
            level->GetTile(x, y)->AddOrUpdateEntity(New<NormalPiece>(ColorIndex(0)));
        New<CameraMoveStep>()->Activate(*level, false).Start();
        EXPECT_EQ(stage.x, window) << stage.x.min << " to " << stage.x.max;
    }
}

TEST_F(CameraTest, StaysWhereItIsInADamagedStage)
{
    struct Case
    {
        SearchDirection direction;
        MinMax region;
        const char* failure;
    };
    // A minimum above the maximum leaves no rows to search, and 9 is a direction the search does
    // not know. In both cases the window keeps the whole board.
    for (const Case& tried :
         {Case{SearchDirection::DOWN_TO_TOP, {12, 3}, "is empty"}, Case{SearchDirection(9), {0, 20}, "not implemented"}})
    {
        const ExpectedFailure expected(tried.failure);
        CameraDetailParameter& stage = Make(2, 21, 1)[0];
        stage.cameraType = CameraType::CHASE_MISSION;
        stage.searchDirection = tried.direction;
        stage.initialY = tried.region;
        level->ChangeCamera(stage);
        New<CameraMoveStep>()->Activate(*level, false).Start();
        EXPECT_EQ(stage.CreateBoardArea(), BoardArea(0, 1, 0, 20));
    }
}

TEST_F(CameraTest, GoesOnToAChaseWhoseWindowIsInPlace)
{
    auto& stages = Make(1, 18, 2);
    // The second stage already shows its 9 rows, so the camera has no way to go within it; the
    // step still has to make it the current one.
    stages[0].initialY = stages[0].y = MinMax(0, 8);
    stages[1].initialY = stages[1].y = MinMax(9, 17);
    stages[1].cameraType = CameraType::CHASE_MISSION;
    level->ChangeCamera(stages[0]);
    ASSERT_EQ(level->PlayingTiles().front()->Y(), 0);
    New<CameraMoveStep>()->Activate(*level, false).Start();
    EXPECT_EQ(level->PlayingTiles().front()->Y(), 9);
}

TEST_F(CameraTest, ASnapshotGoesOnInItsStageWithTheWholeOfIt)
{
    game->missionTemplates[MissionIndex::DESTROY_ENTITY] = New<DestroyEntityMission>();
    game->missionTemplates[MissionIndex::ELIMINATE_ENTITY] = New<EliminateEntityMission>();
    auto& stages = Make(2, 21, 3);
    stages[1].cameraType = CameraType::CHASE_MISSION;
    // Only the current window is moved; initialY keeps 0 to 20. The restored stage starts from
    // that whole region again, while the stage before it is left out, so 2 of 3 remain.
    stages[1].y = MinMax(4, 12);
    level->ChangeCamera(stages[1]);
    const auto restored = New<SampleLevel>(*game, nullptr, 1);
    using Snapshots = PlayRecoverySerializer::PlayRecoverySerializationManager;
    ASSERT_TRUE(Snapshots::LoadWithFixedRecords(*restored, *Snapshots::SaveWithFixedRecords(*level)));

    const auto& ahead = restored->GetGlobalSetting<CameraGlobalSetting>(GlobalSettingIndex::CAMERA)->parameter.cameraDetails;
    ASSERT_EQ(ahead.size(), 2);
    EXPECT_EQ(restored->CurrentCameraDetailParameter(), &ahead[0]);
    EXPECT_EQ(ahead[0].cameraType, CameraType::CHASE_MISSION);
    EXPECT_EQ(ahead[0].y, MinMax(0, 20));
    EXPECT_EQ(stages[1].y, MinMax(4, 12)) << "the level that is saved goes on as it was";
}

TEST_F(CameraTest, GoesOnWhenAStageIsDoneAndClearsItBefore)
{
    class Lock : public EntityWithParameter<ZeroParameter>
    {
        ENTITY(Lock)

    public:
        Lock() : EntityWithParameter(EntityIndex::BLOCKER_LOCK, Layer::LOCK) {}
        bool PreventMove() const override { return true; }
        HitResult Hit(IPlayGameController&, Tile&, HitType, Ability*) override { return {true, true, false}; }
    };
    auto& stages = Make(2, 2, 2);
    stages[0].x = MinMax(0, 0);
    stages[1].x = MinMax(1, 1);
    level->ChangeCamera(stages[0]);
    for (Tile* tile : level->Tiles()) tile->AddOrUpdateEntity(New<Lock>());
    // The one piece keeps the first stage unfinished, so neither step does anything at first: the
    // 4 locks and the stage stay.
    level->GetTile(0, 0)->AddOrUpdateEntity(New<NormalPiece>(ColorIndex(0)));
    auto clear = New<DestroyPreventEntityBeforeCameraMoveStep>(0.1);
    auto move = New<CameraMoveStep>();
    auto locks = [&] { return level->GetEntityCount(EntityIndex::BLOCKER_LOCK); };

    clear->Activate(*level, false).Start();
    move->Activate(*level, false).Start();
    EXPECT_EQ(level->CurrentCameraDetailParameter(), &stages[0]);
    EXPECT_EQ(locks(), 4);

    level->GetTile(0, 0)->RemoveEntity(Layer::PIECE);
    // Has to run before the move: it clears the tiles that the camera shows, and after the move
    // these would be those of column 1.
    clear->Activate(*level, false).Start();
    EXPECT_EQ(locks(), 2); // those that the camera shows
    move->Activate(*level, false).Start();
    EXPECT_EQ(level->CurrentCameraDetailParameter(), &stages[1]);
    EXPECT_THAT(level->PlayingTiles(), ElementsAre(level->GetTile(1, 0), level->GetTile(1, 1)));
    clear->Activate(*level, false).Start(); // the last stage stays as it is
    move->Activate(*level, false).Start();
    EXPECT_EQ(level->CurrentCameraDetailParameter(), &stages[1]);
    EXPECT_EQ(locks(), 2);
}

}
