/*
 * Plays and animates a match3 board in a test window, one frame at a time, and checks that what is
 * shown agrees with what the tiles hold. The fixture builds a node tree from the SampleBoard
 * template; Load joins a level to it, and Open also starts the game and compares the views after
 * each frame. Some tests swipe or tap and then wait in Settle. Others change the tiles by hand,
 * call the board directly and count the frames until the returned task is done. Build comes before
 * Load, and At and OnScreen need a loaded level.
 */
#include "tests/match3/view/SampleBoard.h"
#include "tests/ui_framework/ScreenTest.h"

#include "foundation/logging/Debugger.h"
#include "match3/gimmicks/Conveyors.h"
#include "match3/gimmicks/Pathfinder.h"
#include "match3/gimmicks/Portals.h"
#include "match3/matching/InteractionHelper.h"
#include "match3/spare/JumpMoveAbilityView.h"
#include "match3/view/MissionView.h"
#include "ui_framework/pools/Pool.h"

using namespace Engine;

namespace Gildrake::View
{

using ViewPool = Q7NModule::VQPool::Pool;

// SampleTemplates uses these four types as tags, under these same names.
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
        Q7NPlatform::Diagnostics::Debugger::SetCurrentLogLevel(LogLevel::Warning);
        Build();
    }
    // The level ends before the node tree that shows it. level is null in a test that loaded
    // nothing. Tests that end their level or tree themselves leave the pointers set, so both calls
    // here may be a second one and have to bear that.
    ~BoardViewTest() override
    {
        if (level) level->DestroySelf();
        built->DestroyNow();
    }

    void Build()
    {
        if (built) built->DestroyNow();
        built = Template::Named("SampleBoard")->Make(world);
        // built owns the tree, while board and player only point into it. They are good until the
        // tree is destroyed or the next Build.
        board = built->Get<SampleBoardView>();
        player = built->Get<SamplePlayer>();
    }

    void Open(const std::vector<std::string>& rows, int seed = 1)
    {
        Load(rows, seed);
        level->StartGame();
        // Set after StartGame, so the first comparison comes with the next frame. The player calls
        // it at the end of its update, when the level has already been stepped.
        player->onFrame = [this] { ExpectSmooth(); };
    }

    /// A board on which nothing happens by itself.
    void Load(const std::vector<std::string>& rows, int seed = 1)
    {
        // A goal of 1000 against 30 moves keeps the level from being won early, so tests can go on
        // playing.
        auto mission = New<DestroyEntityMission>(New<NormalPiece>(ColorIndex::ALL));
        mission->parameter.Goal = 1000;
        level = New<SampleLevel>(*game, *board, seed);
        // The board knows the level before the rows are loaded, and a new player gets it last;
        // until then its update does nothing.
        board->Initialize(*level);
        level->Load(rows, 30, {mission});
        player->level = level;
    }

    Tile& At(int x, int y) { return *level->GetTile(x, y); }
    // Goes by where the tile's view is now, so the point stays right when the camera offset has
    // moved the board.
    Vector2 OnScreen(const Tile& tile) { return camera.WorldToScreen(board->GetTileView(tile)->GetNode().Position()); }

    void Swipe(Tile& from, Tile& to) { Finger::Drag(OnScreen(from), OnScreen(to), 1); }
    bool IsAtRest() const
    {
        // The level must be waiting for input, not started (NONE, as after Load alone) or over.
        // Tweens are compared with the fixture's own count instead of zero, and a locked tile
        // means that something is still on its way.
        const GameStateIndex state = level->GetCurrentStateIndex();
        return (state == GameStateIndex::READY || state == GameStateIndex::NONE || level->IsOver()) && Tweens::Count() == tweens &&
               std::ranges::none_of(level->Tiles(), [](const Tile* tile) { return tile->IsLocked() || tile->IsLockedDrop(); });
    }
    void Settle()
    {
        // Rest must last three frames in a row. A pause of one or two frames between the steps of
        // a cascade sets the counter back to 0 and does not end the wait.
        for (int frame = 0, rest = 0; frame < 2000; ++frame)
        {
            Step();
            rest = IsAtRest() ? rest + 1 : 0;
            if (rest == 3) return;
        }
        // This leaves only Settle: the calling test goes on with a board still in motion.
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
        // One view for each entity and each tile, and two for each mission. With 16 tiles of one
        // entity each and one mission that is 16 + 16 + 2 = 34. A view that was not given back to
        // the pool makes the number too high, even if no tile knows it any more.
        const size_t expected = entities + level->Tiles().size() + level->Missions().size() * 2;
        EXPECT_EQ(ViewPool::GetUsingItems().size(), expected) << "something stayed behind";
    }

    /// Whatever is seen goes its way from where it was: nothing jumps or blinks.
    void ExpectSmooth()
    {
        // The key joins view and entity, because a pooled view may serve another entity a moment
        // later. Such a pair is new, has no earlier place to be compared with and is skipped
        // below.
        std::map<std::pair<int, const Entity*>, Seen> now;
        for (const Weak<TileView>& tileView : board->TileViews())
            for (const Weak<EntityView>& view : tileView->EntityViews())
                now[{view->Id(), view->GetEntity().Get()}] = {view->Transform().Position(), view->Transform().Scale().x};
        for (const auto& [who, seen] : now)
        {
            const auto before = last.find(who);
            if (before == last.end()) continue;
            // The limit is just under half a tile of 76, so a view that skips to the next tile
            // within one frame is caught.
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
    // What the last frame showed. Tests that open several levels clear it first, or a reused view
    // and entity address could be compared with the level before.
    std::map<std::pair<int, const Entity*>, Seen> last;
    // Counts calls of the callbacks handed to the board; each case sets it back to 0.
    int reached = 0;

    Ref<ShownGame> game = New<ShownGame>();
    Ref<Node> built;
    Weak<SampleBoardView> board;
    Weak<SamplePlayer> player;
    Ref<SampleLevel> level;
};

// The rows run from the top down and y runs upwards: the plus signs are y = 7, and At(0, 0) is the
// b that begins the last row.
static const std::vector<std::string> Field{"+++++++", "abcdeab", "bcdeabc", "cdabcde", "deaacab", "eabdabc", "abcdebd", "badeabc"};

TEST_F(BoardViewTest, ASwipeSwapsMatchesAndRefills)
{
    Open(Field);
    Settle();
    ExpectInPlace();
    Shoot("board_1_start");

    // e stands between: nothing matches, and both go back
    const std::string before = level->Picture();
    // Equal pictures would also come from another piece of the same colour, so the piece itself is
    // kept and looked for afterwards.
    const Ref<Entity> piece(At(0, 0).Piece());
    // As Field is written, a comes to (0, 0) under the a at (0, 1), but the third in that column
    // is e. b comes to (1, 0) under the b at (1, 1), and above that is a.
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
    // Each flight to the mission that was registered must have been finished by now, or the goal
    // shown would stay behind.
    EXPECT_EQ(board->GetMissionView(*level->Missions()[0])->GetMissionCounterCount(), 0);
}

/// LEVELS asks for more than the one of every test run.
TEST_F(BoardViewTest, WholeLevelsArePlayedWithoutAJump)
{
    // Unset plays seed 1 only, and 50 plays seeds 1 to 50. Text that does not begin with a number
    // counts as 0, and then no level is played.
    const char* wanted = std::getenv("LEVELS");
    // One generator serves all levels, so the moves chosen in a later level depend on those before
    // it. To repeat a failure, start again from seed 1.
    std::mt19937 random(7);
    for (int seed = 1; seed <= (wanted ? std::atoi(wanted) : 1); ++seed)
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
            // A move of two tiles is a swipe; any other is a tap on its first tile. Press and
            // release lie a frame apart so that the player sees the one before the other.
            if (tiles.size() == 2) Swipe(*tiles[0], *tiles[1]);
            else
            {
                Input::Press(OnScreen(*tiles[0]));
                Step();
                Input::Release(OnScreen(*tiles[0]));
                Step();
            }
            Settle();
            ExpectInPlace();
            // Stops at the first bad move, so the picture shows the board right where it went
            // wrong.
            if (HasFailure())
            {
                Shoot("board_failed");
                return;
            }
        }
        // Load puts a new level in place of this one without ending it, so that is done here.
        level->DestroySelf();
    }
}

TEST_F(BoardViewTest, NothingSticksWhenFingersAreEverywhere)
{
    Open(Field);
    std::mt19937 random(3);
    const auto anywhere = [&] { return OnScreen(*level->Tiles()[random() % level->Tiles().size()]); };
    {
        // The fingers live only in this block, so they are gone before the board has to settle.
        RestlessFingers fingers;
        for (int frame = 0; frame < 900; ++frame)
        {
            fingers.Stir(random, anywhere);
            Step();
        }
    }
    Settle();
    ExpectInPlace();
    // At least one of the random swipes was taken as a move; otherwise the test would have shown
    // nothing.
    EXPECT_LT(level->AllowedMove(), 30);

    const Ref<IInteraction> best = level->GetBestInteraction();
    const int moves = level->AllowedMove();
    Swipe(*best->InputTiles().front(), *best->InputTiles().back());
    Settle();
    EXPECT_EQ(level->AllowedMove(), moves - 1) << "the next swipe counts";
}

TEST_F(BoardViewTest, ABoardWithoutMovesIsShuffled)
{
    // Each row and column alternates between two colours, and the neighbours across a line have
    // other colours, so no single swap lines up three.
    Open({"abab", "cdcd", "abab", "cdcd"});
    Step(3);
    // Waits for the first tween beyond the fixture's own, which is the start of the shuffle; nine
    // frames later the pieces are caught on their way.
    for (int frame = 0; frame < 200 && Tweens::Count() == tweens; ++frame) Step();
    Step(9);
    Shoot("board_6_shuffle");
    Settle();
    ExpectInPlace();
    EXPECT_TRUE(level->GetBestInteraction());
    Shoot("board_7_shuffled");
}

/// Lets one animation after another run on the same board.
TEST_F(BoardViewTest, EveryAnimationLastsItsTimeAndLeavesThePiecesInPlace)
{
    // The game is not started, so no turn refills or moves anything between the cases, and gaps
    // left by one case stay for the next.
    Load({"abcde", "bcdea", "cdeab", "deabc"});
    const auto put = [&](int x, int y, Ref<Entity> entity) { At(x, y).SetEntity(std::move(entity)); };
    put(0, 0, New<NormalConveyor>(PathType::BEGIN, Direction::LEFT, Direction::RIGHT));
    put(1, 0, New<NormalConveyor>(PathType::MIDDLE, Direction::LEFT, Direction::RIGHT));
    put(2, 0, New<NormalConveyor>(PathType::END, Direction::LEFT, Direction::RIGHT));
    put(4, 3, New<EntrancePortal>());
    put(4, 1, New<ExitPortal>());

    // The target is emptied first to make room, then the tiles change hands, and only then is the
    // view told. The animation is asked for when the tiles already hold the result.
    const auto move = [&](int fromX, int fromY, int toX, int toY)
    {
        Tile &from = At(fromX, fromY), &to = At(toX, toY);
        to.DestroyEntity(Layer::PIECE, false, true);
        const std::vector<Ref<Entity>> moved = from.DetachCanMoveEntities();
        to.AddOrUpdateEntities(moved);
        return level->OnMove(from, to);
    };
    const auto turnBelt = [&]
    {
        // Listed against the direction of the belt, so each tile takes from the one after it in
        // the list. The first tile's load is taken off beforehand and goes to the last. With d, e,
        // a on the belt from left to right, the result is a, d, e.
        const std::vector<Tile*> ring{&At(2, 0), &At(1, 0), &At(0, 0)};
        const std::vector<Ref<Entity>> fromFirst = ring[0]->DetachCanMoveOnConveyorEntities();
        for (size_t i = 0; i + 1 < ring.size(); ++i) ring[i]->AddOrUpdateEntities(ring[i + 1]->DetachCanMoveOnConveyorEntities());
        ring.back()->AddOrUpdateEntities(fromFirst);
        return board->OnConveyor({ring});
    };
    const auto flight = [&] { return board->OnFlyAway(At(0, 3), At(3, 1), ColorIndex(2), nullptr, 0); };
    const auto spread = [&]
    { return board->OnSpreadPiece(At(0, 3), {&At(3, 1), &At(2, 2)}, *At(0, 3).Piece(), [&](Tile&) { ++reached; }); };
    const auto collect = [&] { return board->OnCollectEntity(At(0, 3), *At(0, 3).Piece(), At(3, 1), *At(3, 1).Piece(), 1, 2); };
    const auto swap = [&]
    {
        InteractionHelper::SwapMovableEntity(At(0, 2), At(1, 2));
        return board->OnSwap(At(0, 2), At(1, 2), SwapReason::USER_INPUT);
    };

    // The cases share one board and run in this order. seconds is how long the task should last,
    // and reached is how often its callback is called: spread has two targets, so 2.
    const struct
    {
        const char* name;
        std::function<Task<>()> animate;
        float seconds;
        int reached;
    } cases[] = {{"swap", swap, 0.38f, 0},
                 {"fall", [&] { return move(0, 3, 0, 2); }, 0.12f, 0},
                 {"slide", [&] { return move(1, 3, 2, 2); }, 0.17f, 0},
                 {"portal", [&] { return move(4, 3, 4, 1); }, 0.18f, 0},
                 {"belt", turnBelt, 0.28f, 0},
                 {"flight", flight, 0.6f, 0},
                 {"spread", spread, 0.7f, 2},
                 {"collect", collect, 1.2f, 0}};
    for (const auto& [name, animate, seconds, count] : cases)
    {
        // The fall takes the piece away from (0, 3), and spread and collect dereference the one
        // that stands there.
        if (!At(0, 3).Piece()) put(0, 3, New<NormalPiece>(ColorIndex(0)));
        Settle();
        reached = 0;
        const Task<> shown = animate();
        int frames = 0;
        // The limit of 200 frames turns an animation that never ends into a failed time check. For
        // the swap, 0.38 seconds within 0.04 allows 21 to 25 frames.
        for (; !shown.IsDone() && frames < 200; ++frames)
        {
            Step();
            // seconds * 30 is half the duration in frames, for the swap frame 11 of about 23, so
            // the picture shows the middle.
            if (frames == int(seconds * 30)) Shoot(std::string("board_8_") + name);
        }
        EXPECT_NEAR(float(frames) / 60, seconds, 0.04f) << name;
        EXPECT_EQ(reached, count) << name;
        Settle();
        // ExpectInPlace does not know the case; this adds its name to whatever fails in there.
        SCOPED_TRACE(name);
        ExpectInPlace();
    }
}

TEST_F(BoardViewTest, AnEntityOfSeveralTilesIsOneView)
{
    Load({"abcd", "bcda", "cdab", "dabc"});
    // The tiles are never given this entity; only the board is told of it. Its view would
    // therefore be one too many for ExpectInPlace, until OnDestroyEntity has removed it.
    const auto large = New<RectPathfinder>(2, 2);
    const auto place = [&](int x, int y)
    {
        large->Area().x = x;
        large->Area().y = y;
    };
    // Tile views are named by y * 4 + x on this board of four columns. The square at (1, 1) is
    // thus 5, 6, 9 and 10, and at (1, 0) it is 1, 2, 5 and 6.
    const auto listed = [&]
    {
        std::string tiles;
        for (const Weak<TileView>& view : board->TileViews())
            if (view->GetEntityView(*large)) tiles += view->GetNode().Name() + " ";
        return tiles;
    };

    place(1, 1);
    board->OnCreateEntity(At(1, 1), *large);
    for (Tile* tile : {&At(1, 2), &At(2, 1), &At(2, 2)}) board->OnAddEntity(At(1, 1), *tile, *large);
    EXPECT_EQ(listed(), "5 6 9 10 ");

    place(1, 0);
    const Task<> moved = board->OnMoveOnly(*large, At(1, 1), At(1, 0));
    // The tiles know the view at its new place as soon as the call returns, long before the
    // movement is over.
    EXPECT_EQ(listed(), "1 2 5 6 ");
    Step(20);
    EXPECT_TRUE(moved.IsDone());
    const Ptr<EntityView> view = board->GetTileView(At(1, 0))->GetEntityView(*large);
    EXPECT_EQ(view->Transform().Parent(), &board->GetTileView(At(1, 0))->DisplayParent());
    EXPECT_EQ(view->Transform().LocalPosition(), Vector3());

    EXPECT_TRUE(board->OnDestroyEntity(At(1, 0), *large, false).IsDone());
    EXPECT_EQ(listed(), "");
    ExpectInPlace();
}

// Carries nothing but the data of a jump, for the view to read through MoveData. Run is done at
// once, so the time measured below belongs to the view alone.
class SampleJump : public Ability, public IJumpMove
{
    ABILITY(SampleJump)

public:
    explicit SampleJump(JumpMoveData data) : data(std::move(data)) {}
    const JumpMoveData& MoveData() const override { return data; }
    Task<> Run(IPlayGameController&, std::vector<Tile*>) override { return Task<>::Done(); }
    bool CanUseAbility(IPlayGameController&, const std::vector<Tile*>&) override { return true; }

private:
    JumpMoveData data;
};

TEST_F(BoardViewTest, ABossJumpsAcrossTheBoardAndOverItsEdges)
{
    Load({"abcd", "bcda", "cdab", "dabc"});
    const Ref<Entity> boss = New<RectPathfinder>(2, 2);
    const auto view = New<JumpMoveAbilityView>();
    const auto all = [&](Tile& root) { return level->GetRectAreaTiles(root.X(), root.Y(), 2, 2); };
    // Each case starts from where the one before it ended. A null from means that the boss was not
    // on the board yet. Directions tell which way it moves: coming in with LEFT, it enters from
    // the right edge.
    const struct
    {
        const char* what;
        Tile *from, *to;
        Direction out, in;
        float seconds;
    } cases[] = {{"comes in from the right", nullptr, &At(0, 0), Direction::NONE, Direction::LEFT, 0.5f},
                 {"jumps", &At(0, 0), &At(2, 1), Direction::UP, Direction::NONE, 0.5f},
                 {"goes out and comes back", &At(2, 1), &At(0, 2), Direction::DOWN, Direction::UP, 1}};
    for (const auto& [what, from, to, out, in, seconds] : cases)
    {
        const auto jump = New<SampleJump>(JumpMoveData{boss, Ref(from), Ref(to), out, in});
        reached = 0;
        std::vector<Tile*> left;
        if (from)
            for (Tile* tile : all(*from)) left.push_back(tile);
        // The tiles being left are reported within the call itself: none for the first case, four
        // for the others.
        EXPECT_TRUE(view->OnPrepareAbility(*board, *jump, {}, left, [&](Tile&) { ++reached; }).IsDone()) << what;
        EXPECT_EQ(reached, int(left.size())) << what;

        const Task<> shown = view->OnRun(*board, *jump, {}, {});
        int frames = 0;
        // In flight the view hangs beside the tile views, so their parent's children are searched.
        // The first look comes before the first step, which keeps the starting point in the
        // result.
        Vector2 furthest; // to the right and down
        for (; !shown.IsDone() && frames < 200; ++frames, Step())
            for (const Ref<Node>& child : board->GetTileView(0)->GetNode().Parent()->Children())
                if (child->Get<EntityView>())
                    furthest = {std::max(furthest.x, child->Position().x), std::min(furthest.y, child->Position().y)};
        EXPECT_NEAR(float(frames) / 60, seconds, 0.05f) << what;
        const Vector3 corner = Camera::Main()->ViewportToWorld({1, 0});
        if (in == Direction::LEFT) EXPECT_NEAR(furthest.x, corner.x + 250, 1) << what;
        if (out == Direction::DOWN) EXPECT_NEAR(furthest.y, corner.y - 500, 1) << what;

        int listed = 0;
        // All four tiles under the boss must know its view, though it hangs only below the tile at
        // its corner.
        for (const Weak<TileView>& tileView : board->TileViews()) listed += bool(tileView->GetEntityView(*boss));
        EXPECT_EQ(listed, 4) << what;
        const Ptr<EntityView> shownBoss = board->GetTileView(*to)->GetEntityView(*boss);
        EXPECT_EQ(shownBoss->Transform().Parent(), &board->GetTileView(*to)->DisplayParent()) << what;
        EXPECT_LT(shownBoss->Transform().LocalPosition().Length(), 0.01f) << what;
    }
}

TEST_F(BoardViewTest, ClearsReachTheirTilesInWaves)
{
    Load({"abcdeabcd", "bcdeabcde", "cdeabcdea", "deabcdeab", "eabcdeabc"});
    // Out of order on purpose of the check: the first two abilities must sort by distance from (3,
    // 2), the other two keep this order.
    const std::vector<Tile*> row{&At(8, 2), &At(3, 2), &At(4, 2), &At(5, 3)};
    const struct
    {
        Ref<Ability> ability;
        std::string times;
    } cases[] = {{New<RemoveLineAbility>(LineDirection::HORIZONTAL, true), "3,2@4 4,2@8 5,3@15 8,2@22 "},
                 {New<RemoveDiagonalCrossAbility>(ColorIndex(0)), "3,2@4 4,2@8 5,3@15 8,2@22 "},
                 {New<RemoveRhombusBombAbility>(1, true), "8,2@1 3,2@1 4,2@1 5,3@1 "},
                 {New<HitAllAbility>(), "8,2@0 3,2@0 4,2@0 5,3@0 "}};
    for (const auto& [ability, times] : cases)
    {
        std::string course;
        int frame = 0;
        const auto note = [&](Tile& tile) { course += fmt::format("{},{}@{} ", tile.X(), tile.Y(), frame); };
        // frame is still 0 during this call and 1 in the first step. HitAllAbility's @0 thus means
        // that its tiles are reached before any frame has passed, while (8, 2), five columns away,
        // is reached by the line in frame 22.
        const Task<> shown = board->OnPrepareAbility(*ability, {&At(3, 2)}, row, note);
        for (frame = 1; !shown.IsDone() && frame < 100; ++frame) Step();
        EXPECT_EQ(course, times) << ability->ToString();
    }
    Settle();
}

TEST_F(BoardViewTest, TheCameraFramesAPartOfTheBoard)
{
    Load({"abcdeabcd", "bcdeabcde", "cdeabcdea", "deabcdeab", "eabcdeabc", "abcdeabcd", "bcdeabcde", "cdeabcdea", "deabcdeab"});
    const Node& offset = board->GetCameraOffset();
    // Nine tiles of 76 make 684, and half of that is 342. The offset is the negative of the point
    // to be seen.
    EXPECT_EQ(board->GetCenterVector(), Vector3(342, 342));
    EXPECT_EQ(offset.LocalPosition(), Vector3(-342, -342));
    EXPECT_TRUE(board->ChangeCameraAsync({0, 8, 0, 4}, true).IsDone()) << "the first area is the one that is seen";
    EXPECT_EQ(offset.LocalPosition(), Vector3(-342, -342));
    const Task<> moved = board->ChangeCameraAsync({2, 5, 4, 8}, true);
    Step(59);
    EXPECT_FALSE(moved.IsDone());
    Step(2);
    EXPECT_TRUE(moved.IsDone());
    // The area is first and last column, then first and last row, both ends included. Columns 2 to
    // 5 have their middle at 4 tiles and rows 4 to 8 at 6.5. The way there takes about 60 frames.
    EXPECT_EQ(offset.LocalPosition(), Vector3(-4 * 76, -6.5f * 76));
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
        // The player goes with the tree, so frames no longer step the level; Settle below must
        // bring the turn to its end without any view.
        built->DestroyNow();
        EXPECT_FALSE(level->View());
        EXPECT_TRUE(ViewPool::GetUsingItems().empty()) << "something stayed behind";
        EXPECT_TRUE(level->Settle()) << "destroyed after frame " << frame;
        // before is the picture from the moment the view went, shown only if this fails.
        EXPECT_EQ(level->Picture().find('.'), std::string::npos) << before;
        level->DestroySelf();
        Step(2);
        EXPECT_EQ(Tweens::Count(), tweens);
    }
}

}
