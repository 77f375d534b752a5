/*
 * Puts the game's pieces on a plain board and checks what their views show: sprites, positions,
 * active parts and the number of pooled objects in use. The fixture builds the board, and Draw
 * adds a level and ties the board and CurrentGameData to it, so Draw has to come before At and
 * ViewOf. Some tests play through the level as a player would, others call the hooks of the board
 * or of a view directly; both then step frames to reach the moment in question. The border test at
 * the end works on nodes of its own and needs no level.
 */
#include "tests/game/views/ShownLevel.h"
#include "tests/Ground.h"
#include "tests/match3/view/SampleBoard.h"
#include "tests/ui_framework/ScreenTest.h"

#include "game/data/EventStanding.h"
#include "game/levels/CurrentGameData.h"
#include "game/ui/EffectHandler.h"
#include "game/views/pieces/CreatorViews.h"
#include "game/views/pieces/CustomNormalPieceView.h"
#include "game/views/pieces/CustomTileView.h"
#include "game/views/pieces/CustomViewFactory.h"
#include "game/views/pieces/EdgeDrawers.h"
#include "game/views/pieces/GameParametersManager.h"
#include "game/views/pieces/SpecialPieceViews.h"
#include "game/views/pieces/Zaffle3MoveStrategy.h"
#include "match3/abilities/SpreadingClears.h"
#include "match3/model/parameters/DurabilityParameters.h"
#include "match3/play/MissionKinds.h"
#include "match3/view/MissionView.h"
#include "match3/view/ViewFactory.h"
#include "ui_framework/pools/Pool.h"

namespace Custom
{

using ViewPool = Q7NModule::VQPool::Pool;

/// The game's pieces on a plain board.
class PieceViewsTest : public ScreenTest
{
protected:
    // Makes the board but no level, which is why the destructor has to ask whether there is one.
    PieceViewsTest()
        : ScreenTest(
              {{"0/SampleBoard", View::SampleTemplates().at("0/SampleBoard")}, {"0/Mission", View::SampleTemplates().at("0/Mission")}})
    {
        EntityScoreManager::Load();
        built = Template::Named("SampleBoard")->Make(world);
        board = built->Get<View::SampleBoardView>();
    }
    // CurrentGameData is reset before the level it was given is destroyed, and the node that holds
    // the board goes last.
    ~PieceViewsTest() override
    {
        CurrentGameData::Reset();
        if (level) level->DestroySelf();
        built->DestroyNow();
    }

    // Meant for one call in a test, since the level is replaced without destroying an earlier one.
    // Without isPlayed the game is not started, so pieces stand still and the tests drive their
    // views by hand.
    void Draw(const std::vector<std::string>& rows, bool isPlayed = false, Ref<Entity> goal = New<CustomRainbowPiece>(0))
    {
        level = New<ShownLevel>(game, *board, 1);
        board->Initialize(*level);
        CurrentGameData::InitOnPlay(level).Start();
        // Rows are given from the top down while y counts from the bottom, so the first letter of
        // the last row is At(0, 0).
        level->Draw(rows, std::move(goal));
        built->Get<View::SamplePlayer>()->level = level;
        if (isPlayed) level->StartGame();
        Step();
    }

    Tile& At(int x, int y) { return *level->GetTile(x, y); }
    // The tile must hold a piece. A view of another class than T throws std::bad_cast and so fails
    // the test.
    template <class T = CustomEntityView> T& ViewOf(Tile& tile)
    {
        return dynamic_cast<T&>(*board->GetTileView(tile)->GetEntityView(*tile.Piece()));
    }
    static Node& Part(CustomEntityView& view, std::string_view path) { return *Ptr(view.GetNode().Find(path)); }
    static std::string SpriteAt(CustomEntityView& view, std::string_view path)
    {
        return Ptr(Part(view, path).Get<Image>())->GetSprite()->Name();
    }

    /// One picture of many frames, cut around a place, from left to right and from the top down.
    void Film(const std::string& name, Vector2 center, Vector2 size, int frames, int every, int columns)
    {
        // The number of rows is rounded up: 24 frames in 8 columns need (24 + 7) / 8 = 3 rows, and
        // a 25th frame would need a fourth.
        Picture film{int(size.x) * columns, int(size.y) * ((frames + columns - 1) / columns), {}};
        film.pixels.resize(size_t(film.width) * size_t(film.height));
        // The fixture opens no window, so the first film does. If that fails, the assertion leaves
        // Film but not the test that called it.
        if (!Window::IsOpen()) ASSERT_TRUE(Window::Open({.width = 720, .height = 1280, .isOffscreen = true}));
        const Vector2 corner = Vector2(camera.WorldToScreen(center)) - size * 0.5f;
        for (int frame = 0; frame < frames; ++frame)
        {
            Window::Draw();
            const Picture shown = Window::Read();
            // The film is filled from the top row down while its y grows upwards. With 8 columns
            // and frames of 470 by 550, frame 9 of 24 gets left = 470 and below = 1650 - 2 * 550 =
            // 550.
            const int left = frame % columns * int(size.x), below = film.height - (frame / columns + 1) * int(size.y);
            // Starting at 2 leaves a thin line between neighbouring frames. The clamps repeat the
            // window's border pixels where the cut reaches past it.
            for (int y = 2; y < int(size.y); ++y)
                for (int x = 2; x < int(size.x); ++x)
                    film.pixels[size_t(below + y) * size_t(film.width) + size_t(left + x)] =
                        shown.At(std::clamp(int(corner.x) + x, 0, shown.width - 1), std::clamp(int(corner.y) + y, 0, shown.height - 1));
            // Filming moves the game on by frames * every, so a caller has to count that time as
            // played.
            Step(every);
        }
        std::filesystem::create_directories("build/pictures");
        WriteFile("build/pictures/" + name + ".png", film.ToPng());
    }

    CustomGameInitializer game;
    Ref<Node> built;
    Weak<View::SampleBoardView> board;
    Ref<ShownLevel> level;
};

TEST_F(PieceViewsTest, EveryKindIsSeen)
{
    Draw({"abcdefab", "fbacdeca", "HVBFRXab", "dc\"\"\"\"cd", "eaS\"C\"ea", "abcdefab"});
    Step(20);
    Shoot("pieces_all");
    for (Tile* tile : level->Tiles())
        for (const Ref<Entity>& entity : tile->Entities().Snapshot())
            EXPECT_TRUE(board->GetTileView(*tile)->GetEntityView(*entity)) << entity->ToString();
    // The row that begins with H and V is the third of six, which is y = 3.
    EXPECT_EQ(SpriteAt(ViewOf(At(0, 3)), "Body/Sprite"), "block_line_horizontal");
    EXPECT_EQ(SpriteAt(ViewOf(At(1, 3)), "Body/Sprite"), "block_line_vertical");
}

TEST_F(PieceViewsTest, ASpawnerIsHiddenAndShownWhole)
{
    Draw({"ab"});
    const auto piece = New<CreatorPiece>(std::vector<CreatorDetail>());
    // Made without a tile, as for a spawner that stands on no board.
    const View::PassingView view(View::ViewFactory::CreateEntityView(level, nullptr, *piece), piece);
    auto& spawner = dynamic_cast<CustomCreatorPieceView&>(*view);
    for (const bool isShown : {false, true})
    {
        spawner.SetAciveChildren(isShown);
        // Asks for the child's own flag, so a child that is merely hidden by its parent would not
        // pass as switched off.
        for (const Ref<Node>& part : spawner.GetNode().Children()) EXPECT_EQ(part->IsActiveSelf(), isShown) << part->Name();
    }
}

TEST_F(PieceViewsTest, AGoalWithoutAPictureIsItsNumberAlone)
{
    Draw({"ab"});
    // A score goal has no entity to draw, yet the factory must return a view, and one that knows
    // its mission.
    const auto score = New<ReachScoreMission>();
    const Ref<View::MissionView> view = CustomViewFactory::CreateMissionView(level, *score, *built, "Mission");
    ASSERT_TRUE(view);
    EXPECT_EQ(view->GetMission().Get(), score.Get());
    view->DestroySelf();
}

TEST_F(PieceViewsTest, AMoveIsSeenFromTheSwapToTheLanding)
{
    Draw({"++++++", "abcdea", "bcdeab", "cdfbcd", "deafac", "eabfbc", "abcdfb"}, true);
    // The board may have to come to rest first; input is given once the level is READY, or after
    // 300 frames at the latest.
    for (int frame = 0; frame < 300 && level->GetCurrentStateIndex() != GameStateIndex::READY; ++frame) Step();
    const Ref<IInteraction> best = level->GetBestInteraction();
    ASSERT_TRUE(best);
    const std::vector<Tile*> tiles = best->InputTiles();
    const std::string before = level->Picture();
    ASSERT_TRUE(level->HandleUserInput(tiles));
    // Either film also plays the move: 40 pictures with 2 frames between them are 80 frames, 24
    // with 3 are 72.
    const char* const closer = std::getenv("CLOSER"); // a look at each frame
    if (closer) Film("pieces_move_closer", {80, -60}, {300, 380}, 40, 2, 8);
    else Film("pieces_move", {}, {470, 550}, 24, 3, 8);
    for (int frame = 0; frame < 900 && level->GetCurrentStateIndex() != GameStateIndex::READY; ++frame) Step();
    // The state can be READY before the last views have settled, hence another 60 frames.
    Step(60);
    EXPECT_NE(level->Picture(), before);
    for (Tile* tile : level->Tiles())
    {
        // Empty tiles have no view to ask, and creators are not pieces that land.
        if (!tile->Piece() || tile->HasCreator()) continue;
        // Compared exactly: a landing that leaves a small offset or a squeezed scale would add up
        // over later moves.
        EXPECT_EQ(ViewOf(*tile).GetNode().LocalPosition(), Vector3()) << tile->ToString();
        EXPECT_EQ(ViewOf(*tile).GetNode().Scale(), Vector3(1, 1, 1)) << tile->ToString();
    }
}

/// Under the highest box only what slides in from the side arrives, and then it falls straight down.
TEST_F(PieceViewsTest, WhatSlidesInFromTheSideFallsInTheMiddleOfItsColumn)
{
    Draw({"+++#+++", "abcXabc", "bcXbXab", "caXcXbc", "abXaXca", "bcabcab"}, true);
    for (int frame = 0; frame < 300 && level->GetCurrentStateIndex() != GameStateIndex::READY; ++frame) Step();
    // Empties the four tiles under the box at (3, 4). The boxes in columns 2 and 4 close the sides
    // up to y = 3, so new pieces can come in just from above those, at (2, 4) and (4, 4).
    for (int y = 0; y < 4; ++y) At(3, y).DestroyEntityForce(Layer::PIECE);
    // Destroying the pieces by hand does not set the board moving; the PLAY state does.
    level->PushState(GameStateIndex::PLAY);
    int falling = 0;
    for (int frame = 0; frame < 60; ++frame, Step())
        for (int y = 0; y < 4; ++y)
        {
            // The slide itself goes sideways and is passed over; from the moment a piece heads
            // straight down, its x must be 0.
            if (!At(3, y).Piece() || ViewOf(At(3, y)).MoveStrategy()->OutDirection() != Vector2(0, -1)) continue;
            ++falling;
            EXPECT_EQ(ViewOf(At(3, y)).GetNode().LocalPosition().x, 0) << frame;
        }
    // Without this the test would pass when nothing fell at all. The loops make at most 60 * 4 =
    // 240 checks.
    EXPECT_GT(falling, 20);
}

TEST_F(PieceViewsTest, APressedPieceShinesAndAMatchedOneLeavesQuietly)
{
    // The level is drawn but not started, so the press below brings up this message, which is
    // expected here.
    const ExpectedFailure notStarted("no state to take input");
    Draw({"abc", "bca", "cab"});
    auto& view = ViewOf<CustomNormalPieceView>(At(0, 0));
    const Node& shine = Part(view, "Body/Shine [Effect]");
    EXPECT_FALSE(shine.IsActive());
    Input::Press(camera.WorldToScreen(view.GetNode().Position()));
    Step(10);
    // The shine is active and faint while the finger is down, and gone 10 frames after the
    // release.
    EXPECT_NEAR(Ptr(shine.Get<Image>())->GetColor().a, 0.3f, 0.001f);
    Input::Release(camera.WorldToScreen(view.GetNode().Position()));
    Step(10);
    EXPECT_FALSE(shine.IsActive());

    // a match takes it to its neighbour; a second one changes nothing
    const auto effects = [](std::string_view name) { return ViewPool::GetUsingItems(name).size(); };
    view.OnMatch(*board, At(0, 0), At(1, 0));
    // Names another target while the first move is running; there must still be one MergeBlock,
    // and the piece must end up at the first neighbour.
    view.OnMatch(*board, At(0, 0), At(0, 2));
    EXPECT_EQ(effects("MergeBlock"), 1u);
    Step(8);
    // The neighbour is one tile to the right, and a tile is 76 units wide.
    EXPECT_EQ(view.GetNode().LocalPosition(), Vector3(76, 0));
    // Being matched already, this piece goes without a burst, unlike the one at (1, 1) further
    // down.
    board->GetTileView(At(0, 0))->DestroyEntityViewAsync(*At(0, 0).Piece(), *board, false).Start();
    EXPECT_EQ(effects("CrashNormalPiece"), 0u);
    Step(10);
    EXPECT_EQ(effects("MergeBlock"), 0u);

    // without a match it bursts, and the next piece to use its view is whole
    board->GetTileView(At(1, 1))->DestroyEntityViewAsync(*At(1, 1).Piece(), *board, false).Start();
    EXPECT_EQ(effects("CrashNormalPiece"), 1u);
    Step(10);
    const Ref<Entity> next = ShownLevel::PieceOf('f');
    // The burst has shrunk or hidden the old view. One made for the same tile must start at full
    // scale and with the new piece's own sprite.
    const Ptr<View::EntityView> again = View::ViewFactory::CreateEntityView(*level, At(1, 1), *next);
    EXPECT_EQ(again->GetNode().Scale(), Vector3(1, 1, 1));
    EXPECT_EQ(SpriteAt(dynamic_cast<CustomEntityView&>(*again), "Body/Sprite"), "block_o");
    again->DestroySelf();
}

TEST_F(PieceViewsTest, TrophiesAreYellowPiecesOfOrdinaryLevels)
{
    // Set before Draw, because the views choose their sprites when they are made. It is a static
    // value that outlives the test, so it is put back at the end.
    EventStanding::HasTrophies = true;
    CurrentGameData::Begin(New<PlayPageParam>());
    Draw({"ab"});
    EXPECT_EQ(SpriteAt(ViewOf(At(0, 0)), "Body/Sprite"), "block_r");
    EXPECT_EQ(SpriteAt(ViewOf(At(1, 0)), "Body/Sprite"), "block_trophy");
    const auto challenge = New<PlayPageParam>();
    challenge->LevelPlayMode = LevelPlayMode::Challenge;
    CurrentGameData::Begin(challenge);
    // The piece itself has not changed; the update makes its view choose again under the new play
    // mode.
    board->OnUpdateEntity(At(1, 0), *At(1, 0).Piece());
    EXPECT_EQ(SpriteAt(ViewOf(At(1, 0)), "Body/Sprite"), "block_y");
    CurrentGameData::End();
    EventStanding::HasTrophies = false;
}

TEST_F(PieceViewsTest, ObstaclesShowWhatIsLeftOfThem)
{
    Draw({"a\"\"", "XS\""});
    Tile &boxTile = At(0, 0), &tinTile = At(1, 0);
    EXPECT_EQ(SpriteAt(ViewOf(boxTile), "Box/Sprite"), "cupcake_box_4");
    // Writes the durability into the piece's parameter and then tells the board, so the view
    // reacts to a hit without the level's rules taking part.
    const auto hit = [&](Tile& tile, int durability)
    {
        dynamic_cast<DurabilityParameter&>(*tile.Piece()->GetParameter()).Durability = durability;
        board->OnHitEntity(tile, *tile.Piece(), HitType::MATCH).Start();
    };
    for (const int left : {3, 2, 1})
    {
        hit(boxTile, left);
        Step(40);
        EXPECT_EQ(SpriteAt(ViewOf(boxTile), "Box/Sprite"), fmt::format("cupcake_box_{}", left));
    }
    Shoot("pieces_obstacles");

    // Counts the cookies that are switched on in the tin. The tin has not been hit, so its lid
    // must be on too.
    const auto cookies = [&]
    {
        return std::ranges::count_if(Part(ViewOf(tinTile), "Tin/Cookies").Children(),
                                     [](const Ref<Node>& one) { return one->IsActiveSelf(); });
    };
    EXPECT_EQ(cookies(), 11);
    EXPECT_TRUE(Part(ViewOf(tinTile), "Tin/Lid").IsActiveSelf());
}

TEST_F(PieceViewsTest, ABoxThatBlowsUpWhileItStillShakesFreesItsTile)
{
    Draw({"X"});
    Tile& tile = At(0, 0);
    // Two hits are to use up the box. They come 5 frames apart, so the second finds it still
    // shaking from the first.
    dynamic_cast<CustomSquareExplosionPiece&>(*tile.Piece()).SetDurability(2);
    for (int hit = 0; hit < 2; ++hit, Step(5)) tile.Hit(*level, HitType::MATCH, nullptr).Start();
    Step(180);
    EXPECT_FALSE(tile.Piece());
    // A shake that was cut off must not keep its lock, or nothing could fall into the tile.
    EXPECT_FALSE(tile.IsLockedDrop());
}

TEST_F(PieceViewsTest, ExplosionsPushWhatCanMove)
{
    Draw({"abX"});
    const Vector3 origin = ViewOf(At(0, 0)).GetNode().Position();
    auto& tileView = dynamic_cast<CustomTileView&>(*board->GetTileView(At(1, 0)));
    bool isOver = false;
    // The lambda captures nothing and takes what it needs as parameters. Those are copied into the
    // coroutine, whereas captures would be gone with the lambda object once this statement ends
    // and the coroutine is still waiting.
    [](CustomTileView& tileView, Vector3 origin, bool* isOver) -> Task<>
    {
        co_await tileView.AnimateShockWave(1, origin);
        *isOver = true;
    }(tileView, origin, &isOver).Start();
    Step(6);
    // The wave starts at the piece on the left, so this one is pushed to the right; after 22
    // frames in all it is exactly back and the task has ended.
    EXPECT_GT(ViewOf(At(1, 0)).GetNode().LocalPosition().x, 15);
    EXPECT_FALSE(isOver);
    Step(16);
    EXPECT_EQ(ViewOf(At(1, 0)).GetNode().LocalPosition(), Vector3());
    EXPECT_TRUE(isOver);
    dynamic_cast<CustomTileView&>(*board->GetTileView(At(2, 0))).AnimateShockWave(1, origin).Start();
    Step(4);
    EXPECT_EQ(ViewOf(At(2, 0)).GetNode().LocalPosition(), Vector3()) << "a fixed one stays";
}

TEST_F(PieceViewsTest, AFlyerShowsWhatItCarries)
{
    Draw({"FB"});
    auto& view = ViewOf(At(0, 0));
    EXPECT_NEAR(view.GetNode().Angle(), 45, 0.01f);
    auto& piece = dynamic_cast<CustomFlyAwayPiece&>(*At(0, 0).Piece());
    // Gives the flyer an ability to carry, has the board refresh its view, and returns the name of
    // the sprite then shown.
    const auto carry = [&](Ref<Ability> ability)
    {
        piece.SetOnReceiveAbility(New<DynamicFlyAwayAbility>(1, nullptr, std::move(ability)));
        board->OnUpdateEntity(At(0, 0), piece);
        return SpriteAt(view, "Body/Sprite");
    };
    EXPECT_EQ(SpriteAt(view, "Body/Sprite"), "block_missile");
    EXPECT_EQ(carry(New<RemoveLineWithSpreadAbility>(LineDirection::HORIZONTAL, ColorIndex::NO_COLOR, true)), "block_missile_line");
    EXPECT_EQ(carry(New<RemoveRhombusBombWithSpreadAbility>(ColorIndex::NO_COLOR, 2, true, true)), "block_missile_bomb");
    EXPECT_TRUE(Part(ViewOf(At(1, 0)), "Body/Fuse [Effect]").IsActive());
}

TEST_F(PieceViewsTest, WhateverGoesLeavesNothingBehind)
{
    Draw({"\"\"\"\"a", "S\"C\"b", "HBFRX"});
    // Counted with the board drawn and nothing happening yet, so the views of the pieces are in
    // it.
    const size_t used = ViewPool::GetUsingItems().size();
    // Sets the durability on the three classes that have one here, and sends the hit to the view
    // of whatever piece stands there.
    const auto hit = [&](Tile& tile, int durability)
    {
        if (auto* durable = dynamic_cast<CustomSquareExplosionPiece*>(tile.Piece())) durable->SetDurability(durability);
        if (auto* durable = dynamic_cast<CustomSpinHitPiece*>(tile.Piece())) durable->SetDurability(durability);
        if (auto* durable = dynamic_cast<CustomHitAllPiece*>(tile.Piece())) durable->SetDurability(durability);
        board->OnHitEntity(tile, *tile.Piece(), HitType::LINE).Start();
    };
    const std::vector<Tile*> tiles{&At(0, 0), &At(1, 0), &At(2, 0), &At(3, 0), &At(4, 0), &At(0, 1), &At(2, 1)};
    // Both references are taken while the pieces stand, and last used before the views are
    // destroyed.
    auto& flyer = ViewOf<CustomFlyAwayPieceView>(At(2, 0));
    auto& rainbow = ViewOf<CustomRainbowPieceView>(At(3, 0));
    const char* const closer = std::getenv("CLOSER");
    // Takes 54 frames either way: 18 pictures with 3 between them, or a plain step.
    const auto look = [&](const std::string& name)
    {
        if (closer) Film("pieces_" + name, {0, 20}, {420, 300}, 18, 3, 6);
        else Step(54);
    };

    // The spinning piece is left with 10 and the others with 3, so this hit does not finish them.
    for (Tile* tile : tiles) hit(*tile, tile->Piece()->Index() == EntityIndex::SPIN_HIT_PIECE ? 10 : 3);
    // Starts further animations on top of the hit, so that the last hit finds several of them
    // running at once.
    ViewOf(At(0, 0)).OnMakeEntity(At(0, 0), *At(0, 0).Piece(), MakeEntityReason::MATCH, {}).Start();
    rainbow.AnimateOn();
    flyer.AnimateOnLaunching({}).Start();
    flyer.ShowTrail();
    look("hit");
    for (Tile* tile : tiles) hit(*tile, 0);
    rainbow.AnimateDisappear(*board);
    flyer.OnArriveTarget(flyer.GetNode());
    look("last_hit");
    for (Tile* tile : tiles) board->OnDestroyEntity(*tile, *tile->Piece(), false).Start();
    look("destroyed");
    Step(120);
    // Seven pieces went, and their seven views must be back in the pool. A higher number would
    // mean that an effect or a trail was left behind.
    EXPECT_EQ(ViewPool::GetUsingItems().size(), used - tiles.size());
}

// What a tile shows of a border, by the neighbours that belong to the same shape: a letter for each part, in the order of its names.
TEST_F(PieceViewsTest, CoversAreDrawnAsOneShape)
{
    // The drawers name their parts, and the loop below adds an empty node for each name: 26 of
    // them, from e0 to c3.
    std::string xml =
        "<node name='Drawers'><EdgeDrawer edges='e0,e1,e2,e3' edgeExtends='x0,x1,x2,x3,x4,x5,x6,x7'/>"
        "<CornerDrawer innerBorders='i0,i1,i2,i3' outerBorders='o0,o1,o2,o3' useDiagonalBorders='true' diagonalBorders='d0,d1'/>"
        "<CenterDrawer centers='c0,c1,c2,c3'/>";
    constexpr std::pair<char, int> Parts[] = {{'e', 4}, {'x', 8}, {'i', 4}, {'o', 4}, {'d', 2}, {'c', 4}};
    for (const auto& [letter, count] : Parts)
        for (int i = 0; i < count; ++i) xml += fmt::format("<node name='{}{}'/>", letter, i);
    const Ref<Node> drawers = Template::Read(xml + "</node>", "Drawers")->Make(world);
    // The same nodes are used for each call, so a drawer must also switch off what the call before
    // had switched on. Parts are listed in the order in which they were added.
    const auto shown = [&](const AdjacentEntityInfo& info)
    {
        Ptr(drawers->Get<EdgeDrawer>())->Redraw(info);
        Ptr(drawers->Get<CornerDrawer>())->Redraw(info);
        Ptr(drawers->Get<CenterDrawer>())->Redraw(info);
        std::string parts;
        for (const Ref<Node>& part : drawers->Children())
            if (part->IsActiveSelf()) parts += part->Name() + " ";
        return parts;
    };
    EXPECT_EQ(shown({}), "e0 e1 e2 e3 i0 i1 i2 i3 ");
    // Surrounded on all eight sides, a tile shows no edge and no corner, just its four centre
    // parts.
    EXPECT_EQ(shown({true, true, true, true, true, true, true, true}), "c0 c1 c2 c3 ");
    // A neighbour on the right takes away the right edge e1 and the corners i1 and i2 that touch
    // it, and the extensions x1 and x4 carry the upper and lower edge across.
    EXPECT_EQ(shown({.right = true}), "e0 e2 e3 x1 x4 i0 i3 c0 c1 ");
    // A neighbour on the diagonal alone leaves the edges as they are and changes one corner, i1,
    // into the diagonal part d0.
    EXPECT_EQ(shown({.upRight = true}), "e0 e1 e2 e3 i0 i2 i3 d0 ");
    // With up and right joined as well as the diagonal between them, e0 and e1 go, and i3, the
    // corner opposite, is the one that stays.
    EXPECT_EQ(shown({.right = true, .up = true, .upRight = true}), "e2 e3 x4 x7 i3 c0 c1 c3 ");
}

}
