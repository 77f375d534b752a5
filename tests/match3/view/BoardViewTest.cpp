#include "tests/match3/view/SampleBoard.h"
#include "tests/ui_framework/ScreenTest.h"

#include "foundation/logging/Debugger.h"
#include "match3/view/MissionView.h"
#include "ui_framework/pools/Pool.h"

namespace Gildrake::View
{

using ViewPool = Q7NModule::VQPool::Pool;

REGISTER(SamplePieceView)
REGISTER(SampleTileView)
REGISTER(SampleBoardView)
REGISTER(SamplePlayer)

/// A level in a window, played with a finger.
class BoardViewTest : public ScreenTest
{
protected:
    BoardViewTest() : ScreenTest(SampleTemplates())
    {
        Reports::Failed = [](const std::exception_ptr& failure, const std::source_location& where)
        {
            ADD_FAILURE() << Describe(failure, where);
        };
        Q7NPlatform::Diagnostics::Debugger::SetCurrentLogLevel(LogLevel::Warning);
        Build();
    }
    ~BoardViewTest() override
    {
        if (level) level->DestroySelf();
        built->DestroyNow();
        Reports::Failed = nullptr;
    }

    void Build()
    {
        if (built) built->DestroyNow();
        built = Template::Named("SampleBoard")->Make(world);
        board = built->Get<SampleBoardView>();
        player = built->Get<SamplePlayer>();
    }

    void Open(const std::vector<std::string>& rows, int seed = 1)
    {
        auto mission = New<DestroyEntityMission>(New<NormalPiece>(ColorIndex::ALL));
        mission->parameter.Goal = 1000;
        level = New<SampleLevel>(*game, *board, seed);
        board->Initialize(*level);
        level->Load(rows, 30, {mission});
        player->level = level;
        level->StartGame();
        player->onFrame = [this] { ExpectSmooth(); };
    }

    Tile& At(int x, int y) { return *level->GetTile(x, y); }
    Vector2 OnScreen(const Tile& tile) { return camera.WorldToScreen(board->GetTileView(tile)->GetNode().Position()); }

    /// From one tile to the next, as a finger does it.
    void Swipe(Tile& from, Tile& to)
    {
        Input::Press(OnScreen(from));
        Step();
        Input::Move(OnScreen(to));
        Step();
        Input::Release(OnScreen(to));
        Step();
    }
    bool IsAtRest() const
    {
        return (level->GetCurrentStateIndex() == GameStateIndex::READY || level->IsOver()) && Tweens::Count() == tweens
            && std::ranges::none_of(level->Tiles(), [](const Tile* tile) { return tile->IsLocked() || tile->IsLockedDrop(); });
    }
    void Settle()
    {
        for (int frame = 0, rest = 0; frame < 2000; ++frame)
        {
            Step();
            rest = IsAtRest() ? rest + 1 : 0;
            if (rest == 3) return;
        }
        FAIL() << "the board does not come to rest\n" << level->Picture();
    }

    /// Each entity has one view, in its place; and there is nothing else.
    void ExpectInPlace()
    {
        size_t entities = 0;
        for (Tile* tile : level->Tiles())
            for (Entity* entity : tile->Entities())
            {
                ++entities;
                const Ptr<EntityView> view = board->GetTileView(*tile)->GetEntityView(*entity);
                ASSERT_TRUE(view) << tile->ToString() << " lacks " << entity->ToString();
                EXPECT_EQ(view->Transform().LocalPosition(), Vector3()) << tile->ToString();
                EXPECT_EQ(view->Transform().Scale(), Vector3(1, 1, 1)) << tile->ToString();
                EXPECT_TRUE(view->Transform().IsActive()) << tile->ToString();
            }
        EXPECT_EQ(ViewPool::GetUsingItems().size(), entities + level->Tiles().size() + level->Missions().size() * 2) << "something stayed behind";
    }

    /// Whatever is seen goes its way from where it was: nothing jumps or blinks.
    void ExpectSmooth()
    {
        std::map<std::pair<int, const Entity*>, Seen> now;
        for (const Weak<TileView>& tileView : board->TileViews())
            for (const Weak<EntityView>& view : tileView->EntityViews())
                now[{view->Id(), view->GetEntity().Get()}] = {view->Transform().Position(), view->Transform().Scale().x};
        for (const auto& [who, seen] : now)
        {
            const auto before = last.find(who);
            if (before == last.end()) continue;
            EXPECT_LT(Distance(seen.place, before->second.place), 36) << "a piece jumped at frame " << Frame.Count;
            EXPECT_LT(std::abs(seen.size - before->second.size), 0.3f) << "a piece popped at frame " << Frame.Count;
        }
        last = std::move(now);
    }

    struct Seen
    {
        Vector3 place;
        float size;
    };
    std::map<std::pair<int, const Entity*>, Seen> last;

    Ref<ShownGame> game = New<ShownGame>();
    Ref<Node> built;
    Weak<SampleBoardView> board;
    Weak<SamplePlayer> player;
    Ref<SampleLevel> level;
};

static const std::vector<std::string> Field{"+++++++", "abcdeab", "bcdeabc", "cdabcde", "deaacab", "eabdabc", "abcdebd", "badeabc"};

TEST_F(BoardViewTest, ASwipeSwapsMatchesAndRefills)
{
    Open(Field);
    Settle();
    ExpectInPlace();
    Shoot("board_1_start");

    // e stands between: nothing matches, and both go back
    const std::string before = level->Picture();
    const Ref<Entity> piece(At(0, 0).Piece());
    Swipe(At(0, 0), At(1, 0));
    Step(10);
    Shoot("board_2_refused");
    Settle();
    EXPECT_EQ(level->Picture(), before);
    EXPECT_TRUE(At(0, 0).HasEntity(*piece));
    ExpectInPlace();

    const Ref<IInteraction> best = level->GetBestInteraction();
    ASSERT_TRUE(best);
    Tile &from = *best->InputTiles()[0], &to = *best->InputTiles()[1];
    Swipe(from, to);
    Step(10);
    Shoot("board_3_swap");
    for (int frame = 0; frame < 5; ++frame)
    {
        Step(8);
        Shoot(fmt::format("board_4_cascade{}", frame));
    }
    Settle();
    Shoot("board_5_settled");
    EXPECT_NE(level->Picture(), before);
    ExpectInPlace();
    EXPECT_EQ(board->GetMissionView(*level->Missions()[0])->GetMissionCounterCount(), 0);
}

TEST_F(BoardViewTest, WholeLevelsArePlayedWithoutAJump)
{
    std::mt19937 random(7);
    for (int seed = 1; seed <= 3; ++seed)
    {
        last.clear();
        std::vector<std::string> rows(9, std::string(8, '?'));
        rows[0].assign(8, '+');
        Open(rows, seed);
        Settle();
        for (int move = 0; move < 12 && !level->IsOver(); ++move)
        {
            const Interactions moves = level->Moves();
            ASSERT_FALSE(moves.empty());
            const std::vector<Tile*> tiles = moves[random() % moves.size()]->InputTiles();
            if (tiles.size() == 2) Swipe(*tiles[0], *tiles[1]);
            else { Input::Press(OnScreen(*tiles[0])); Step(); Input::Release(OnScreen(*tiles[0])); Step(); }
            Settle();
            ExpectInPlace();
            if (HasFailure()) { Shoot("board_failed"); return; }
        }
        level->DestroySelf();
    }
}

TEST_F(BoardViewTest, ABoardWithoutMovesIsShuffled)
{
    Open({"abab", "cdcd", "abab", "cdcd"});
    Step(3);
    for (int frame = 0; frame < 200 && Tweens::Count() == tweens; ++frame) Step();
    Step(9);
    Shoot("board_6_shuffle");
    Settle();
    ExpectInPlace();
    EXPECT_TRUE(level->GetBestInteraction());
    Shoot("board_7_shuffled");
}

TEST_F(BoardViewTest, TheTurnGoesOnWithoutItsView)
{
    for (const int frame : {1, 6, 14, 25, 40, 60})
    {
        last.clear();
        Build();
        Open(Field);
        Settle();
        const Ref<IInteraction> best = level->GetBestInteraction();
        Swipe(*best->InputTiles()[0], *best->InputTiles()[1]);
        Step(frame);
        const std::string before = level->Picture();
        built->DestroyNow();
        EXPECT_FALSE(level->View());
        EXPECT_TRUE(ViewPool::GetUsingItems().empty()) << "something stayed behind";
        EXPECT_TRUE(level->Settle()) << "destroyed after frame " << frame;
        EXPECT_EQ(level->Picture().find('.'), std::string::npos) << before;
        level->DestroySelf();
        Step(2);
        EXPECT_EQ(Tweens::Count(), tweens);
    }
}

}
