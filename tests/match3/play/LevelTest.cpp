/*
 * Drives a level from its load to its end and checks who is told what, how states stack, how a
 * copy plays on alone, and what the cascading rate and the editor answer. The noting classes
 * append to one shared list; a test takes it whole and empties it, so a comparison covers what
 * happened since the last one, in order. Boards come from rows of characters, or step by step
 * where a test watches the loading: InitializeBeforeLoad, size, tiles, missions,
 * InitializeAfterLoad. Rows are written from the top down, while y counts upwards from 0 at the
 * bottom.
 */
#include "match3/model/CameraGlobalSetting.h"
#include "match3/model/EditorLogger.h"
#include "match3/model/parameters/RectParameters.h"
#include "match3/model/SpawnPieceGlobalSetting.h"
#include "match3/model/WallsAndDummies.h"
#include "match3/play/EditGameController.h"
#include "tests/Ground.h"
#include "tests/match3/InstantView.h"
#include "tests/match3/SampleGame.h"

#include <gmock/gmock.h>

using namespace Engine;

using namespace Gildrake;
using testing::ElementsAre;
using testing::IsEmpty;

namespace
{

std::vector<std::string> notes;

/// Covers a rectangle of cells.
class Block : public EntityWithRect<RectParameter>
{
    ENTITY(Block)

public:
    // Sets only the size. Where the rectangle starts is left at the parameter's default, so a
    // block that is put elsewhere than at (0,0) needs its position set as well.
    Block(int width = 1, int height = 1) : EntityWithRect(EntityIndex::FIXED_RECT_BLOCKER_PIECE, Layer::PIECE)
    {
        parameter.width = width;
        parameter.height = height;
    }
    bool CanPlacePiece() const override { return false; }
};

class NotingPiece : public NormalPiece
{
    ENTITY(NotingPiece)

public:
    using NormalPiece::NormalPiece;
    void OnCreateAfterLoad(IGameController&, Tile&) override { notes.push_back("piece sees the board"); }
    void InitializeAfterCreateEntity(IGameController&, Tile&) override { notes.push_back("piece is set up"); }
    void OnLoadComplete(IPlayGameController&, Tile&) override { notes.push_back("piece is loaded"); }
    void OnCreateInGame(IPlayGameController&, Tile&) override { notes.push_back("piece comes into play"); }
    void OnAchieveMission(Mission&) override { notes.push_back("piece counted"); }
};

// Notes a call and then passes it on, so the counting stays that of DestroyEntityMission and the
// note precedes whatever the counting sets off.
class NotingMission : public DestroyEntityMission
{
public:
    using DestroyEntityMission::DestroyEntityMission;
    Ref<Mission> Clone() const override { return New<NotingMission>(*this); }
    void AfterInitialize(IGameController& controller, const std::vector<Tile*>& tiles) override
    {
        notes.push_back("mission is set up");
        DestroyEntityMission::AfterInitialize(controller, tiles);
    }
    MissionResult OnDestroyEntity(Tile& tile, Entity& entity) override
    {
        notes.push_back("mission");
        return DestroyEntityMission::OnDestroyEntity(tile, entity);
    }
};

class NotingState : public GameState
{
public:
    NotingState() : GameState(GameStateIndex::BONUS) {}
    Ref<GameState> Clone() const override { return New<NotingState>(*this); }
    void OnEnterState(IPlayGameController&, const StateEntry& entry) override { notes.push_back("enter " + NameOf(entry.State())); }
    void OnRestoreState(IPlayGameController&, GameStateIndex previous, const StateResult& result) override
    {
        notes.push_back(fmt::format("restore after {}: {}", NameOf(previous), result.value().combo));
    }
    void OnLeaveState(IPlayGameController&) override { notes.push_back("leave"); }
    void HandleUserInput(IPlayGameController&, const std::vector<Tile*>& tiles) override
    {
        notes.push_back(fmt::format("input {}", tiles.size()));
    }
    void OnDestroyEntity(Tile&, Entity&) override { notes.push_back("state"); }
    void Dispose() override { notes.push_back("dispose"); }
};

class NotingView : public InstantView
{
public:
    void OnLoadStarted() override { notes.push_back("view begins"); }
    void OnCreateTile(Tile&) override { notes.push_back("view has a tile"); }
    void OnCreateEntity(Tile&, Entity&) override { notes.push_back("view has a piece"); }
    void OnCreateMission(Mission&) override { notes.push_back("view has a mission"); }
    void OnLoadCompleted() override { notes.push_back("view is ready"); }
    Task<> OnAchieveMission(Mission&, Ptr<Tile>, Ptr<Entity>) override
    {
        notes.push_back("view shows it");
        return Shown();
    }
    Task<> OnDestroyEntity(Tile& tile, Entity&, bool) override
    {
        // The lock is noted because view and listener are told at different moments: the view
        // while the tile is still locked against drops, the listener once it is free again.
        notes.push_back(fmt::format("view, {}", tile.IsLockedDrop()));
        return Shown();
    }
};

struct DestroyListener : Object, IPlayGameDestroyEntityEvent
{
    void OnDestroyEntity(Tile& tile, Entity&) override { notes.push_back(fmt::format("listener, {}", tile.IsLockedDrop())); }
};

class LevelTest : public testing::Test
{
protected:
    Ref<SampleGame> game = New<SampleGame>();
    Ref<SampleLevel> level;

    LevelTest() { notes.clear(); }
    Tile& At(int x, int y) { return *level->GetTile(x, y); }
    // The level does not keep the view alive: the test has to hold it for as long as it should
    // take part.
    SampleLevel& Load(const std::vector<std::string>& rows, Ptr<IPlayGameView> view = {}, int moves = 20,
                      std::vector<Ref<Mission>> missions = {})
    {
        level = New<SampleLevel>(*game, view, 1);
        level->Load(rows, moves, std::move(missions));
        return *level;
    }
    static std::vector<std::string> Notes() { return std::exchange(notes, {}); }
};

TEST_F(LevelTest, EverythingHearsOfTheLoadAndOfADestructionInItsOrder)
{
    auto view = New<NotingView>();
    game->Add(New<NotingPiece>());
    game->states = {{GameStateIndex::BONUS, New<NotingState>()}};
    level = New<SampleLevel>(*game, *view, 1);
    level->InitializeBeforeLoad();
    level->SetWidth(1);
    level->SetHeight(1);
    const Ref<Tile> tile = level->CreateTile(0, 0);
    tile->AddOrUpdateEntity(New<NotingPiece>(ColorIndex(0)));
    level->GetBoard().Add(tile);
    auto mission = New<NotingMission>(New<NormalPiece>(ColorIndex::ALL));
    mission->parameter.Goal = 1;
    level->SetMissions({mission});
    level->InitializeAfterLoad();
    EXPECT_THAT(Notes(), ElementsAre("view begins", "view has a tile", "piece sees the board", "view has a piece", "piece is set up",
                                     "mission is set up", "view has a mission", "piece is loaded", "view is ready"));

    auto listener = New<DestroyListener>();
    level->GetSubjectManager().SubscribeSubjects(*listener);
    // The mission counts first, and its success is told to the piece and the view before the state
    // hears of the destruction. Then the view shows it with the tile locked, and the subscriber
    // comes last, after the lock is off.
    tile->DestroyEntity(Layer::PIECE);
    EXPECT_THAT(Notes(), ElementsAre("mission", "piece counted", "view shows it", "state", "view, true", "listener, false"));
    EXPECT_TRUE(level->IsMissionCompleted());

    tile->SetEntity(New<NotingPiece>(ColorIndex(0)));
    EXPECT_THAT(Notes(), ElementsAre("piece comes into play", "view has a piece", "piece is set up"));
}

TEST_F(LevelTest, AMissionThatCannotBeCountedLeavesTheOthersTheirGoals)
{
    const ExpectedFailure expected("broken mission");
    struct Broken : DestroyEntityMission
    {
        void AfterInitialize(IGameController&, const std::vector<Tile*>&) override { throw std::runtime_error("broken mission"); }
    };
    auto counted = New<DestroyEntityMission>(New<NormalPiece>(ColorIndex::ALL));
    counted->parameter.AutoCalculated = true;
    // The broken mission stands first, so its exception comes before the other is counted. That
    // one still finds the 3 rows of 4 pieces, 12 in all.
    Load({"abab", "baba", "aabb"}).SetMissions({New<Broken>(), counted});
    level->InitializeAfterLoad();
    EXPECT_EQ(counted->GetRemainCount(*level), 12);
}

TEST_F(LevelTest, ABoardThatIsSetUpAgainFallsByItsNewDirections)
{
    Load({"ab", "cd"});
    // The top left tile now sends its pieces right to (1,1) instead of down. The second set-up has
    // to replace the old links at both ends: nothing falls into (0,0) any more.
    At(0, 1).SetDropDirections({Direction::RIGHT});
    level->InitializeAfterLoad();
    EXPECT_EQ(At(0, 1).DropDirectionTiles().ToVector(), std::vector{&At(1, 1)});
    EXPECT_TRUE(At(0, 0).RiseDirectionTiles().empty());
}

TEST_F(LevelTest, StatesComeAndGoByTheStack)
{
    game->states = {{GameStateIndex::BONUS, New<NotingState>()}};
    auto mission = New<DestroyEntityMission>(New<NormalPiece>(ColorIndex::ALL));
    mission->parameter.Goal = 1;
    Load({"ab"}, {}, 1, {mission});
    const ExpectedFailure expected("no state to take input");
    EXPECT_FALSE(level->HandleUserInput({&At(0, 0)}));
    level->PushState(GameStateIndex::DROP); // the game has none
    EXPECT_FALSE(level->CanPlay());
    level->PushState(GameStateIndex::BONUS);
    level->PushState(GameStateIndex::BONUS);
    EXPECT_TRUE(level->HandleUserInput({&At(0, 0), &At(1, 0)}));
    // Leaves the upper BONUS and restores the lower one with combo 7. ClearAllState then disposes
    // of what remains without leaving it, hence a single leave and a single dispose.
    level->PopState(PlayGameStateResult{true, 7});
    level->ClearAllState();
    EXPECT_THAT(Notes(), ElementsAre("enter BONUS", "enter BONUS", "input 2", "leave", "restore after BONUS: 7", "dispose"));
    EXPECT_EQ(level->GetCurrentStateIndex(), GameStateIndex::NONE);

    // Nobody takes input without moves or with all missions done.
    level->PushState(GameStateIndex::BONUS);
    // Uses up the one move while the mission is still open; further down there are moves again but
    // the mission is done. So each of the two reasons refuses input by itself.
    level->DecreaseAllowedMove(true);
    EXPECT_FALSE(level->HandleUserInput({&At(0, 0)}));
    level->AddAllowedMove(3);
    At(0, 0).DestroyEntity(Layer::PIECE);
    EXPECT_FALSE(level->HandleUserInput({&At(0, 0)}));
    EXPECT_EQ(level->UsedMove(), 1);
}

TEST_F(LevelTest, ALostLevelGoesOnWithMoreMoves)
{
    auto view = New<InstantView>();
    auto mission = New<DestroyEntityMission>(New<NormalPiece>(ColorIndex::ALL));
    mission->parameter.Goal = 1000;
    // With no moves at the start and a goal out of reach, the first settling ends in FAIL;
    // continuing with 5 leaves 0 + 5 moves and counts one continuation.
    Load({"abab", "baba", "aabb"}, *view, 0, {mission});
    level->StartGame();
    ASSERT_TRUE(level->Settle());
    EXPECT_EQ(level->GetCurrentStateIndex(), GameStateIndex::FAIL);
    level->ContinueGame(5);
    ASSERT_TRUE(level->Settle());
    EXPECT_EQ(level->GetCurrentStateIndex(), GameStateIndex::READY);
    EXPECT_EQ(level->AllowedMove(), 5);
    EXPECT_EQ(level->ContinueCount(), 1);
}

/// Shows nothing until it is destroyed, and then gives up.
class SleepingView : public InstantView
{
public:
    // Nothing here completes it. It ends with the view, and that releases whatever waits in Shown.
    Completion<> end{*this};
    Task<> Shown() override { return end.Wait(); }
};

TEST_F(LevelTest, NothingLivesOnWhenALevelEndsInTheMiddle)
{
    auto view = New<SleepingView>();
    Load({"+++", "aab", "bba"}, *view);
    level->StartGame();
    for (int i = 0; i < 5; ++i) level->Update();
    // Leaves a hit, a destruction and a move unfinished, as the view holds up whatever it is asked
    // to show.
    At(2, 0).Hit(*level, HitType::ABILITY, nullptr).Start();
    At(0, 0).DestroyEntity(Layer::PIECE);
    level->OnMove(At(0, 1), At(0, 0)).Start();
    level->Update();

    // Weak references do not keep their objects alive. They are taken before DestroySelf and must
    // be empty once the level and the view are let go, even though tasks were still waiting.
    const Weak<SampleLevel> watched = level;
    const Weak<Tile> tile = &At(1, 1);
    const Weak<Entity> piece = At(1, 1).Piece();
    level->DestroySelf();
    level = nullptr;
    view = nullptr;
    EXPECT_FALSE(tile);
    EXPECT_FALSE(piece);
    EXPECT_FALSE(watched);
}

TEST_F(LevelTest, AViewThatIsGoneLetsTheTurnGoOn)
{
    auto view = New<SleepingView>();
    auto mission = New<DestroyEntityMission>(New<NormalPiece>(ColorIndex::ALL));
    mission->parameter.Goal = 1000;
    Load({"+++", "abc", "bca"}, *view, 20, {mission});
    level->StartGame();
    At(0, 0).DestroyEntity(Layer::PIECE);
    // Twenty updates do not bring the level back to READY, because the destruction waits for the
    // view. Dropping the view ends that wait and lets the level settle.
    for (int i = 0; i < 20; ++i) level->Update();
    EXPECT_NE(level->GetCurrentStateIndex(), GameStateIndex::READY);
    view = nullptr;
    EXPECT_TRUE(level->Settle());
}

TEST_F(LevelTest, ACopyPlaysOnWithoutTouchingItsOriginal)
{
    game->globalSettings.push_back(New<CameraGlobalSetting>(*game));
    game->globalSettings.push_back(New<SpawnPieceGlobalSetting>(*game, New<NormalPiece>()));
    auto view = New<NotingView>();
    level = New<SampleLevel>(*game, *view, 3);
    level->InitializeBeforeLoad();
    auto& stages = level->GetGlobalSetting<CameraGlobalSetting>(GlobalSettingIndex::CAMERA)->parameter.cameraDetails;
    stages.resize(1);
    // The window takes in the whole 3 by 2 board, and the stage has a goal of its own, so that a
    // copy can be seen to keep both kinds of mission apart.
    stages[0].x = stages[0].y = MinMax(0, 8);
    auto stageMission = New<DestroyEntityMission>(New<NormalPiece>(ColorIndex::ALL));
    stageMission->parameter.Goal = 5;
    stages[0].missions = {stageMission};
    level->SetWidth(3);
    level->SetHeight(2);
    for (int i = 0; i < 6; ++i)
    {
        // Counts along the rows from the bottom: i = 1 puts the block at (1,0), i = 0 and i = 3
        // put pieces of colours 0 and 3 at (0,0) and (0,1). The block covers the other four cells,
        // for which its x has to be 1 before InitializeAfterLoad.
        const Ref<Tile> tile = level->CreateTile(i % 3, i / 3);
        if (i == 1) tile->AddOrUpdateEntity(New<Block>(2, 2));
        if (i % 3 == 0) tile->AddOrUpdateEntity(New<NormalPiece>(ColorIndex(i)));
        level->GetBoard().Add(tile);
    }
    dynamic_cast<Block&>(*At(1, 0).Piece()).parameter.x = 1;
    auto mission = New<EliminateEntityMission>(New<NormalPiece>(ColorIndex::ALL));
    level->SetMissions({mission});
    level->SetAllowedMove(5);
    level->InitializeAfterLoad();
    level->StartGame();
    ASSERT_EQ(At(2, 1).Piece(), At(1, 0).Piece());

    Notes();
    const Ref<IPlayGameController> copy = level->Clone();
    EXPECT_THAT(Notes(), IsEmpty());
    EXPECT_TRUE(copy->IsCloned());
    EXPECT_FALSE(copy->View());
    EXPECT_EQ(copy->GetCurrentStateIndex(), level->GetCurrentStateIndex());
    // The copy's stack has to point to the copy's own state objects. With those of the original,
    // its events would reach the original's states.
    EXPECT_EQ(copy->CurrentStates().back(), copy->States().at(copy->GetCurrentStateIndex()));
    EXPECT_NE(copy->CurrentStates().back(), level->CurrentStates().back());
    EXPECT_EQ(copy->GetTile(2, 1)->Piece(), copy->GetTile(1, 0)->Piece());
    EXPECT_EQ(copy->GetEntityCount(EntityIndex::FIXED_RECT_BLOCKER_PIECE), level->GetEntityCount(EntityIndex::FIXED_RECT_BLOCKER_PIECE));
    EXPECT_EQ(copy->Random().Next(0, 1 << 30), level->Random().Next(0, 1 << 30));

    // Its destructions lower only its own goals.
    copy->GetTile(0, 0)->DestroyEntity(Layer::PIECE);
    // The copy's mission falls from 2 to 1 and its stage from 5 to 4, while the original keeps 2
    // and 5.
    EXPECT_EQ(copy->Missions()[0]->GetRemainCount(*copy), 1);
    EXPECT_EQ(mission->GetRemainCount(*level), 2);
    EXPECT_EQ(copy->CurrentCameraDetailParameter()->missions[0]->GetRemainCount(*copy), 4);
    EXPECT_EQ(stageMission->GetRemainCount(*level), 5);
    EXPECT_THAT(Notes(), IsEmpty());

    // Nobody hears its turns who has not subscribed to them.
    auto* pieces = copy->GetGlobalSetting<NormalPieceGlobalSetting>(GlobalSettingIndex::NORMAL_PIECE);
    auto* original = level->GetGlobalSetting<NormalPieceGlobalSetting>(GlobalSettingIndex::NORMAL_PIECE);
    // Emptied tables serve as the sign: they stay empty for whoever does not hear of the new turn,
    // while the original's setting hears of its own and fills its table again.
    pieces->SetProbabilities({});
    original->SetProbabilities({});
    ReadyGameState::SendStartNewTurn(*copy);
    EXPECT_TRUE(pieces->Probabilities().empty());
    EXPECT_TRUE(original->Probabilities().empty());
    ReadyGameState::SendStartNewTurn(*level);
    EXPECT_FALSE(original->Probabilities().empty());

    // Colours come back on demand, and the copy starts anew from the original's board.
    dynamic_cast<NormalPiece&>(*copy->GetTile(0, 1)->Piece()).SetColor(ColorIndex(4));
    EXPECT_NE(At(0, 1).GetColor(), ColorIndex(4));
    // Replaces the copy's tiles, which brings back the destroyed piece and undoes the new colour.
    // PlayingTiles must name the new tiles, and the colour has to be set again for the next check.
    copy->CloneTilesFrom(*level);
    EXPECT_TRUE(copy->GetTile(0, 0)->Piece());
    EXPECT_EQ(copy->PlayingTiles()[0], copy->GetTile(0));
    dynamic_cast<NormalPiece&>(*copy->GetTile(0, 1)->Piece()).SetColor(ColorIndex(4));
    level->CopyColorFrom(*copy);
    EXPECT_EQ(At(0, 1).GetColor(), ColorIndex(4));
    copy->DestroySelf();
}

TEST_F(LevelTest, ACopyFinishesTheTurnAsTheLevelDoes)
{
    auto view = New<InstantView>();
    level = New<SampleLevel>(*game, *view, 8);
    level->LoadField(8, 8, 20, 1000);
    level->StartGame();
    ASSERT_TRUE(level->Settle());
    for (int turn = 0; turn < 10; ++turn)
    {
        const auto copy = Ref<SampleLevel>(dynamic_cast<SampleLevel*>(level->Clone().Get()));
        std::vector<Tile*> move = level->Moves().at(0)->InputTiles(), same;
        // The tiles of a move belong to one level, so the copy gets its own tiles of the same
        // index. It plays first: had it used up the level's random numbers or moved its pieces,
        // the pictures would differ.
        for (Tile* tile : move) same.push_back(copy->GetTile(tile->Index()));
        ASSERT_TRUE(copy->HandleUserInput(same));
        ASSERT_TRUE(copy->Settle());
        ASSERT_TRUE(level->HandleUserInput(move));
        ASSERT_TRUE(level->Settle());
        ASSERT_EQ(copy->Picture(), level->Picture()) << turn;
        EXPECT_EQ(copy->AllowedMove(), level->AllowedMove());
        copy->DestroySelf();
    }
}

TEST_F(LevelTest, PiecesEndWhereNothingLiesBelow)
{
    Load({"+.#", "a.b", "a#b", "..."});
    // Indices run along the rows from the bottom, three to a row: 0, 1 and 2 are the lowest row,
    // and 7 is (1,2), which lies right above the hole at (1,1).
    EXPECT_THAT(level->DropEndTiles(), ElementsAre(0, 1, 2, 7));
}

TEST_F(LevelTest, CascadesDependOnTheMovesThatAreLeft)
{
    struct Tuned : PlayGameController
    {
        Tuned(IGameInitializer& game, Ref<const Configuration> config) : PlayGameController(game, nullptr, config, 1) {}
        Ref<PlayGameController> Copy() const override { return New<Tuned>(*this); }
    };
    const Ref<Configuration> config = Configuration::CreateDefault();
    // An option holds the highest number of moves it covers and its rate: 5 still gives 10, 7
    // falls to the option of 10 and gives 20, 100 is beyond the last and gives the lowest int.
    config->cascadingConfigurations[DynamicDifficulty::NORMAL].options = {{5, 10}, {10, 20}, {99, 30}};
    auto tuned = New<Tuned>(*game, config);
    for (auto [moves, rate] : {std::pair(7, 20), {5, 10}, {99, 30}, {100, std::numeric_limits<int>::min()}})
    {
        tuned->SetAllowedMove(moves);
        EXPECT_EQ(tuned->GetCascadingRate(), rate) << moves;
    }

    const ExpectedFailure expected("GetCascadingRate");
    EXPECT_EQ(New<Tuned>(*game, nullptr)->GetCascadingRate(), -999999999) << "the refill goes on, unsteered";

    Load({"ab"});
    // Locks are counted: after two locks and one unlock the rate is still held at 0.
    level->LockCascade();
    level->LockCascade();
    level->UnlockCascade();
    EXPECT_EQ(level->GetCascadingRate(), 0);
    level->UnlockCascade();
    EXPECT_FALSE(level->IsLockCascade());
    std::string said;
    // The sink refers to a local string, so it is taken away again before the test returns. A
    // third unlock finds nothing to take off and is reported.
    EditorLogger::Sink = [&](auto, std::string_view text) { said = text; };
    level->UnlockCascade();
    EditorLogger::Sink = {};
    EXPECT_EQ(said, "lockCascade is already unlocked!!!");

    level->CalculateDynamicDifficulty(7, 0);
    level->InitializeAfterLoad();
    EXPECT_EQ(level->CurrentDynamicDifficulty(), DynamicDifficulty::NORMAL);
    level->CalculateDynamicDifficulty(8, 0);
    level->InitializeAfterLoad();
    EXPECT_EQ(level->CurrentDynamicDifficulty(), DynamicDifficulty::EASY);
}

TEST_F(LevelTest, TheEditorRemovesARectangleFromAllItsCells)
{
    struct EditView : Object, IEditGameView
    {
        int destroyed = 0;
        void OnLoadStarted() override {}
        void OnLoadCompleted() override {}
        void OnCreateTile(Tile&) override {}
        void OnUpdateTile(Tile&) override {}
        void OnCreateEntity(Tile&, Entity&) override {}
        void OnUpdateEntity(Tile&, Entity&) override {}
        Task<> OnDestroyEntity(Tile&, Entity&, bool) override
        {
            ++destroyed;
            return Task<>::Done();
        }
        void OnAddEntity(Tile&, Tile&, Entity&) override {}
        void OnUpdateCamera(Ptr<CameraGlobalSetting>) override {}
    };
    auto view = New<EditView>();
    auto editor = New<EditGameController>(*game, *view);
    editor->InitializeBeforeLoad();
    editor->SetWidth(2);
    editor->SetHeight(2);
    for (int i = 0; i < 4; ++i) editor->GetBoard().Add(editor->CreateTile(i % 2, i / 2));
    editor->GetTile(0, 0)->AddOrUpdateEntity(New<Block>(2, 2));
    editor->InitializeAfterLoad();
    // Taken from the corner opposite to the one it was put on. Destroying it there must clear the
    // four cells, yet the view hears of one destruction, not four.
    Entity* const block = editor->GetTile(1, 1)->Piece();
    ASSERT_TRUE(block);
    editor->GetTile(1, 1)->DestroyEntity(*block);
    for (Tile* tile : editor->Tiles()) EXPECT_FALSE(tile->HasEntity(EntityIndex::FIXED_RECT_BLOCKER_PIECE));
    EXPECT_EQ(view->destroyed, 1);
}

}
