/*
 * Checks blockers, locks and covers on small sketched boards. Load makes a new level, Hit strikes
 * one tile, and the tests read durability and contents straight afterwards. What waits for a
 * flight or a later frame needs Pass, which moves the clock and the level on. Tests about the
 * editor use an EditedLevel in place of the loaded one. In the sketches the last row is y 0, a
 * quote sign marks a tile covered by a larger piece, and rows after the word layer lie on top of
 * those before.
 */
#include "game/rules/abilities/SpecialHits.h"
#include "game/rules/blockers/CustomAbsorbPiece.h"
#include "game/rules/blockers/CustomCollectColorPiece.h"
#include "game/rules/blockers/CustomDirectionClearBlockerPiece.h"
#include "game/rules/blockers/CustomFillColorPiece.h"
#include "game/rules/blockers/CustomTurnOnPiece.h"
#include "game/rules/definition/CustomGameInitializer.h"
#include "game/rules/overlays/CustomCaptureLock.h"
#include "game/rules/overlays/CustomCollectColorLock.h"
#include "game/rules/overlays/CustomCollectEntityLock.h"
#include "game/rules/overlays/CustomDurableCover.h"
#include "game/rules/overlays/CustomNormalShade.h"
#include "game/rules/overlays/CustomPassableBlockerLock.h"
#include "game/rules/pieces/SpecialPieces.h"
#include "match3/matching/InteractionHelper.h"
#include "tests/Ground.h"
#include "tests/match3/blockers/BlockerGame.h"
#include "tools/levels/LevelSketch.h"

#include <gtest/gtest.h>

namespace Custom
{

namespace
{

/// Collected pieces fly until the test lets them land.
class FlightsView : public InstantView
{
public:
    Task<> OnCollectEntity(Tile&, Entity&, Tile&, Entity&, int, int) override
    {
        // Each flight takes the next number and waits until landed reaches it. With landed at 5,
        // the first five are over and the sixth still waits.
        const int own = ++started;
        while (landed < own) co_await Frame.Next();
    }
    int started = 0, landed = 0;
};

class LocksAndLayers : public testing::Test
{
protected:
    // Replaces the level, so a test can load several boards in turn. The text of the test comes
    // after the common lines, which lets it add legends and further goals before its rows.
    void Load(std::string_view sketch, Ptr<IPlayGameView> view = {})
    {
        EntityScoreManager::Load();
        level = New<SampleLevel>(*game, view, 1);
        LevelSketch::Load(*level, fmt::format("moves 20\ncolors red yellow green blue\ngoal any 999\n{}", sketch));
    }
    Tile& At(int x, int y = 0) { return *level->GetTile(x, y); }
    // Finds an entity through any tile it covers. Tests hold on to the result to ask an entity
    // about itself after it has left the board.
    template <class T> Ref<T> Get(int x, int y = 0) { return Ref<T>(At(x, y).GetEntity<T>()); }
    // Starts the hit without waiting for its end. Two calls count as one blow for some blockers if
    // they pass the same ability, which is why some tests share one.
    void Hit(int x, int y, HitType type = HitType::ABILITY, Ptr<Ability> ability = {}) { At(x, y).Hit(*level, type, ability).Start(); }
    // The clock goes first, so that tasks waiting for a frame continue before the level is
    // updated. Three frames are enough for the tests that use the default.
    void Pass(int frames = 3)
    {
        while (frames-- > 0)
        {
            Frame.Step(1 / 60.f);
            level->Update();
        }
    }

    // Declared before level, which is built from it, and therefore destroyed after it.
    Ref<CustomGameInitializer> game = New<CustomGameInitializer>();
    Ref<SampleLevel> level;
};

// They differ in the second value only: in the table further down, ice of durability 2 gives Worn
// and ice of durability 1 gives Broken.
constexpr HitResult Worn{true, false, true}, Broken{true, true, true};

}

TEST_F(LocksAndLayers, ARedLockOfOrderTwoFillsBeforeOneOfOrderFive)
{
    Load("F = color-lock color=red durability=2 order=5\nT = color-lock color=red durability=2 order=2 size=2x1\n"
         "rrrrg*\nbybyby\nlayer\n......\nF.T...");
    // The second lock is two tiles wide and starts at x 2, so it is found at x 3 as well.
    const auto five = Get<CustomCollectColorLock>(0), two = Get<CustomCollectColorLock>(3);
    Hit(4, 1);
    // The special piece is made red first, so that its kind and not its colour is the reason why
    // it does not count.
    At(5, 1).Piece()->As<IColor>()->SetColor(CustomColorIndex::RED);
    At(5, 1).DestroyEntity(Layer::PIECE);
    EXPECT_EQ(two->Durability(), 2) << "neither another colour nor a special piece counts";

    // Durability of the lock of order 2, then of order 5, after each red piece. The second pair
    // shows the first lock full, and only then does the other begin to fill.
    const std::pair<int, int> left[] = {{1, 2}, {0, 2}, {0, 1}, {0, 0}};
    for (int x = 0; x < 4; ++x)
    {
        Hit(x, 1);
        EXPECT_EQ(std::pair(two->Durability(), five->Durability()), left[x]);
    }
    Pass();
    for (int x : {0, 2, 3}) EXPECT_FALSE(At(x).HasLayer(Layer::LOCK));
}

TEST_F(LocksAndLayers, TheLaterOfTwoWithOneOrderQueuesBehind)
{
    Load("L = color-lock color=red durability=1 order=2\nN = cannon color=red\nrg..\ngyNN\nlayer\n....\nLL..");
    EXPECT_EQ(Get<CustomCollectColorLock>(0)->Order(), 2);
    // Both ask for order 2. The one further right gets 3, so that no two share a place in the
    // queue. The cannons, which name no order, line up in the same way.
    EXPECT_EQ(Get<CustomCollectColorLock>(1)->Order(), 3);
    EXPECT_EQ(Get<CustomDirectionClearBlockerPiece>(3)->Order(), Get<CustomDirectionClearBlockerPiece>(2)->Order() + 1);
}

TEST_F(LocksAndLayers, ACannonFiresAfterItsSixthPieceHasArrived)
{
    const auto view = New<FlightsView>();
    Load("N = cannon color=red durability=6\nF = floss durability=5, captive\nFbybyb\ngrrrrr\n\"rygyg\nNgbgbg", view);
    const auto cannon = Get<CustomDirectionClearBlockerPiece>(0);
    for (int x = 1; x < 6; ++x) Hit(x, 2);
    // Five red pieces went in the row above, and this is the sixth.
    Hit(1, 1);
    // Pieces are counted when they set off: none has landed yet.
    EXPECT_EQ(cannon->Durability(), 0);
    // One piece is still in the air, so the cannon must stay and the tile above it must keep its
    // piece.
    view->landed = 5;
    Pass();
    EXPECT_TRUE(At(0).HasEntity(*cannon));
    EXPECT_TRUE(At(0, 2).Piece());

    view->landed = 6;
    Pass();
    // The cannon covers two tiles, y 0 and y 1, and must be gone from both.
    EXPECT_FALSE(At(0).HasEntity(*cannon) || At(0, 1).HasEntity(*cannon));
    EXPECT_FALSE(At(0, 2).Piece());
    EXPECT_FALSE(At(0, 3).HasLayer(Layer::LOCK)) << "the ball breaks floss of any thickness";
}

TEST_F(LocksAndLayers, AParcelIsPaidOnceForEachTargetAndShowsThoseInFlight)
{
    const auto view = New<FlightsView>();
    Load("P = entity-lock entity=gum durability=5 size=2x2\nG = red, gum\nbyGG\nybgb\nlayer\n....\nP...", view);
    const auto parcel = Get<CustomCollectEntityLock>(1, 1);
    Hit(2, 1);
    Hit(3, 1);
    // A blue piece without gum, which must not be counted.
    Hit(3, 0);
    // Two gums are broken, so 5 becomes 3, although the parcel covers four tiles. The number shown
    // stays at 5 until the flights have landed.
    EXPECT_EQ(parcel->Durability(), 3);
    EXPECT_EQ(parcel->ShowingDurability(), 5);
    view->landed = 2;
    Pass();
    EXPECT_EQ(parcel->ShowingDurability(), 3);
}

TEST_F(LocksAndLayers, AParcelInTheEditorAsksForTheTargetsOutsideAllParcels)
{
    const auto edited = New<EditedLevel>(*game, 9, 2);
    const auto gum = New<CustomDurableCover>(CustomDurableCover::Type::Fixed, 1);
    const auto parcel = New<CustomCollectEntityLock>(20, gum);
    const auto wants = [&](int x) { return edited->GetTile(x, 0)->GetEntity<CustomCollectEntityLock>()->Durability(); };
    edited->Drag(*parcel, {{0, 0}, {3, 0}});
    // There is no gum on the board yet. The parcel asks for one all the same, not for the 20 it
    // was made with.
    EXPECT_EQ(wants(0), 1);
    for (int x = 0; x < 8; ++x) gum->Apply(*edited, edited->GetTile(x, 0));
    edited->Drag(*parcel, {{7, 0}, {8, 1}});
    // Gum lies on x 0 to 7. The first parcel covers 0 to 3 and the second one 7, which leaves 4, 5
    // and 6.
    EXPECT_EQ(wants(8), 3);
}

TEST_F(LocksAndLayers, ACannonTurnsOverPlainPiecesButNotOverBlockers)
{
    const auto edited = New<EditedLevel>(*game, 3, 3);
    New<CustomDirectionClearBlockerPiece>(6, CustomColorIndex::RED, Direction::UP)->Apply(*edited, edited->GetTile(1, 1));
    // Stands to the right of the cannon and blocks that direction. One turn of the wheel therefore
    // goes from UP past RIGHT to DOWN, where only a plain piece is in the way.
    New<CustomAbsorbPiece>()->Apply(*edited, edited->GetTile(2, 1));
    New<CustomNormalPiece>(CustomColorIndex::RED)->Apply(*edited, edited->GetTile(1, 0));
    const Ref<CustomDirectionClearBlockerPiece> cannon(edited->GetTile(1, 2)->GetEntity<CustomDirectionClearBlockerPiece>());
    EXPECT_TRUE(cannon->OnWheelScrollCombination(*edited, *edited->GetTile(1, 1), 1, 'r'));
    EXPECT_EQ(cannon->Direction(), Direction::DOWN);
    EXPECT_TRUE(edited->GetTile(1, 0)->HasEntity(*cannon));
    EXPECT_FALSE(edited->GetTile(1, 2)->HasEntity(*cannon));
}

TEST_F(LocksAndLayers, BigFlossIsOneLockThatAnAbilityHitsOnce)
{
    Load("F = big-floss durability=2, captive\nc = other-captive\nccr\nFcg");
    const auto floss = Get<CustomCaptureLock>(0);
    EXPECT_EQ(Get<CustomCaptureLock>(1, 1), floss);
    // A big lock is saved from one of its tiles only, otherwise it would be written once for each
    // tile it covers.
    EXPECT_FALSE(floss->CanSerialize(At(1)));
    const auto line = New<CustomHitAllAbility>();
    // Two of its tiles are struck, but with one ability, so it loses 1 and not 2.
    for (int x : {0, 1}) Hit(x, 1, HitType::LINE, line);
    EXPECT_EQ(floss->Durability(), 1);

    const auto copy = level->Clone();
    // A match next to the lock takes its last point in the copy. The lock of the original must
    // still have 1 after that.
    copy->GetTile(2, 0)->Hit(*copy, HitType::MATCH, nullptr).Start();
    for (int x : {0, 1})
        for (int y : {0, 1}) EXPECT_EQ(copy->GetTile(x, y)->Entities().size(), 0u) << "the captives go with it";
    EXPECT_EQ(floss->Durability(), 1);
    Hit(2, 0, HitType::LINE);
    EXPECT_EQ(floss->Durability(), 1) << "only matches splash";
}

TEST_F(LocksAndLayers, BigFlossNeedsRoomInTheEditor)
{
    const auto edited = New<EditedLevel>(*game, 4, 3);
    const auto floss = New<CustomCaptureLock>(1, CustomCaptureLock::TYPE::R2X2);
    // At (3, 0) the lock would stick out of a board four tiles wide. At (1, 1) it fits, and at (0,
    // 0) it would overlap that one, so four tiles are covered in the end.
    for (const auto& [x, y] : {std::pair(3, 0), {1, 1}, {0, 0}}) floss->Apply(*edited, edited->GetTile(x, y));
    const auto covered = [&] { return std::ranges::count_if(edited->Tiles(), [](Tile* tile) { return tile->HasLayer(Layer::LOCK); }); };
    EXPECT_EQ(covered(), 4);
    EXPECT_TRUE(edited->GetTile(2, 2)->HasLayer(Layer::LOCK));
    // Undone from the corner opposite to the one it was placed at: any covered tile must take away
    // the whole lock.
    floss->UndoApply(*edited, *edited->GetTile(2, 2));
    EXPECT_EQ(covered(), 0);
}

TEST_F(LocksAndLayers, CoversShadesAndIceCreamAnswerToHits)
{
    // The three tiles stand for three cases: a plain piece, a special piece and no piece.
    Load("r*.");
    using enum HitType;
    using Shade = CustomNormalShade::Type;
    const auto gum = [] { return New<CustomDurableCover>(CustomDurableCover::Type::Fixed, 3); };
    const auto ice = [](int durability) { return New<CustomDurableCover>(CustomDurableCover::Type::Movable, durability); };
    const auto cream = [](int type) { return New<CustomPassableBlockerLock>(2, CustomPassableBlockerLock::TYPE(type)); };
    constexpr HitResult through{true, true, false};
    // One row per case. The direct hit falls on tile x, while the splash call is given tile 0 and
    // tile x. Empty braces stand for a result with its default values.
    const struct
    {
        Ref<Entity> entity;
        int x;
        HitType type;
        HitResult direct, splash;
    } table[] = {
        {gum(), 0, LINE, Broken, {}},
        {gum(), 0, MATCH, through, {}},
        {gum(), 1, MATCH, through, Broken},
        {gum(), 1, SINGLE_TOUCH_ACTIVATION, through, {}},
        {ice(2), 0, MATCH, Worn, HitResult::PREVENT},
        {ice(1), 0, LINE, Broken, HitResult::PREVENT},
        {ice(1), 1, SINGLE_TOUCH_ACTIVATION, HitResult::PREVENT, HitResult::PREVENT},
        {ice(1), 2, LINE, through, HitResult::PREVENT},
        {New<CustomNormalShade>(2, Shade::Normal), 0, MATCH, {true, false, false}, {}},
        {New<CustomNormalShade>(1, Shade::NormalBlue), 0, ARRIVED, {}, {}},
        {New<CustomNormalShade>(1, Shade::Special), 0, RAINBOW, {}, {}},
        {New<CustomNormalShade>(1, Shade::Special), 0, LINE, through, {}},
        {cream(0), 0, MATCH, Worn, Worn},
        {cream(0), 0, LINE, Worn, HitResult::PREVENT},
        {cream(1), 0, MATCH, Worn, HitResult::PREVENT},
    };
    for (const auto& [entity, x, type, direct, splash] : table)
    {
        SCOPED_TRACE(fmt::format("{} {} on {} by {}", entity->ClassName(), entity->DisplayType(), x, NameOf(type)));
        // Both calls work on clones, so the wear from the direct hit does not show in the splash.
        EXPECT_EQ(entity->Clone()->Hit(*level, At(x), type, nullptr), direct);
        EXPECT_EQ(entity->Clone()->SplashHit(*level, At(0), type, nullptr, At(x), nullptr), splash);
    }
}

TEST_F(LocksAndLayers, NoCoverIsLostUnderAnother)
{
    Load("I = red, ice durability=2\nJ = green, ice durability=1\nIJ");
    const Ref<CustomDurableCover> covers[] = {Get<CustomDurableCover>(0), Get<CustomDurableCover>(1)};
    covers[0]->SetMatchState(MatchState::HIT); // and so does not go with its piece
    // The swap is done twice, there and back. The ice on the right cannot travel either, as the
    // tile it would come to has ice already, so each cover stays on its own tile.
    for (const ColorIndex left : {CustomColorIndex::GREEN, CustomColorIndex::RED})
    {
        InteractionHelper::SwapMovableEntity(At(0), At(1));
        EXPECT_EQ(At(0).GetColor(), left);
        for (int x : {0, 1}) EXPECT_TRUE(At(x).HasEntity(*covers[x]));
    }

    Load("goal gum\nI = red, ice durability=1\nG = gum\nI\nG");
    // The game has to be started and in its play state before Settle can let the piece fall.
    level->StartGame();
    level->PushState(GameStateIndex::PLAY);
    EXPECT_TRUE(level->Settle());
    // The ice has come down with its piece to the lower tile, where only gum lay before.
    EXPECT_TRUE(Get<CustomDurableCover>(0)->IsMovable());
    // The goal for gum is the last one, since Load puts its own goal first.
    EXPECT_EQ(level->Missions().back()->GetRemainCount(*level), 0) << "the gum has burst, and counts";
}

TEST_F(LocksAndLayers, AShadeTakesHitsOnlyThroughTheLockOfAnotherHit)
{
    Load("S = red, special-sugar durability=3\nF = fountain\nSF");
    const auto shade = Get<CustomNormalShade>(0);
    // While this hold is of the kind Hit, two hits still bring the shade from 3 to 1. The hold of
    // the kind Ability added later keeps the third hit out.
    const TileHold hit = At(0).Hold(LockType::Hit);
    Hit(0, 0);
    Hit(0, 0);
    EXPECT_EQ(shade->Durability(), 1);
    const TileHold other = At(0).Hold(LockType::Ability);
    Hit(0, 0);
    EXPECT_EQ(shade->Durability(), 1);

    // As long as the fountain stands, the shade is not done with. Once it is removed the shade
    // counts as eliminated, although it still has a point left.
    EXPECT_FALSE(shade->IsEliminated(*level));
    At(1).RemoveEntity(Layer::PIECE);
    EXPECT_TRUE(shade->IsEliminated(*level));
}

TEST_F(LocksAndLayers, AGroupGoesWithItsLastSwitch)
{
    Load("L = switch group=1\nM = switch group=2\nD = duck group=1 durability=1\nLLMDr");
    Hit(0, 0);
    Hit(1, 0);
    // Both switches of group 1 are out by now but stay on the board, and a further hit does
    // nothing to them. They wait for the duck, the last of their group.
    EXPECT_EQ(Get<CustomTurnOnPiece>(0)->Hit(*level, At(0), HitType::LINE, nullptr), HitResult::PREVENT);
    Hit(4, 0, HitType::MATCH);
    EXPECT_TRUE(At(3).Piece()) << "a duck does not mind matches";
    // The tile is held while its duck is hit, and the group must still go as a whole. The switch
    // of group 2 is left as it was.
    const TileHold hold = At(3).Hold();
    Hit(3, 0);
    for (int x : {0, 1, 3}) EXPECT_FALSE(At(x).Piece());
    EXPECT_EQ(Get<CustomTurnOnPiece>(2)->Durability(), 1);
}

TEST_F(LocksAndLayers, EachRocketOfAGroupFliesToATargetOfItsOwn)
{
    Load("goal slush\nR = rocket-switch durability=1\nU = slush\nRR##U###U");
    Hit(0, 0);
    Hit(1, 0);
    Pass();
    for (int x : {0, 1}) EXPECT_FALSE(At(x).Piece());
    // Slush takes a colour at the first hit, so a rocket leaves it either coloured or gone. If
    // both rockets chose the same one, the other would still be whole and without a colour. The
    // piece is checked first, as Get needs one to ask.
    for (int x : {4, 8}) EXPECT_TRUE(!At(x).Piece() || Get<CustomAbsorbPiece>(x)->IsAbsorbedColor()) << x;
}

TEST_F(LocksAndLayers, TheEditorRemembersTheGroupOfSwitches)
{
    const auto edited = New<EditedLevel>(*game, 2, 1);
    const auto bar = New<CustomTurnOnPiece>(CustomTurnOnPiece::Type::Normal, 1);
    bar->Apply(*edited, edited->GetTile(0));
    // The wheel gives the placed switch group 3, and the next one applied must start with that
    // group.
    edited->GetTile(0)->Piece()->OnWheelScrollCombination(*edited, *edited->GetTile(0), 3, 't');
    bar->Apply(*edited, edited->GetTile(1));
    EXPECT_EQ(edited->GetTile(1)->GetEntity<CustomTurnOnPiece>()->Group(), 3);
}

TEST_F(LocksAndLayers, SlushTakesAColourAndGoesWithIt)
{
    Load("U = slush\n#b##y\nrUr#U");
    const auto slush = Get<CustomAbsorbPiece>(1);
    // Both splashes belong to one match. The first colours the slush, and the second must not
    // destroy it at once, though the colour fits.
    const auto match = New<CustomHitAllAbility>();
    const int score = level->Score();
    At(1).SplashHit(*level, At(0), HitType::MATCH, At(0).Piece(), match).Start();
    At(1).SplashHit(*level, At(2), HitType::MATCH, At(2).Piece(), match).Start();
    EXPECT_EQ(slush->Color(), CustomColorIndex::RED);
    EXPECT_GE(level->Score() - score, 10000);
    // A blue match beside red slush changes nothing.
    Hit(1, 1, HitType::MATCH);
    EXPECT_TRUE(At(1).HasEntity(*slush));

    slush->OnSavePlay(*level);
    const auto restored = New<CustomAbsorbPiece>();
    // What OnSavePlay has written is handed to a new piece, which must know its colour again after
    // OnRecoverPlay.
    restored->recoveryParameter = slush->recoveryParameter;
    restored->OnRecoverPlay(*level);
    EXPECT_EQ(restored->Color(), CustomColorIndex::RED);
    Hit(0, 0, HitType::MATCH);
    EXPECT_FALSE(At(1).Piece());

    Hit(4, 0, HitType::LINE);
    // The only coloured piece beside this slush is the yellow one above, and a line hit makes it
    // take that colour. The second hit removes it.
    EXPECT_EQ(Get<CustomAbsorbPiece>(4)->Color(), CustomColorIndex::YELLOW);
    Hit(4, 0, HitType::LINE);
    EXPECT_FALSE(At(4).Piece());
}

TEST_F(LocksAndLayers, MacaronsGoOneByOneAndTheBoxHitsNothing)
{
    Load("M = macarons\n\"\"rb\nM\"ry");
    const auto box = Get<CustomCollectColorPiece>(0);
    Hit(2, 0, HitType::MATCH);
    Hit(2, 1, HitType::MATCH);
    // Two red pieces were matched beside the box, but it holds one red macaron: the second match
    // finds none to take.
    EXPECT_EQ(box->parameter.colorIndices, (std::vector{1, 2, 3}));
    const auto blast = New<CustomHitAllAbility>();
    for (int x : {0, 1}) Hit(x, 0, HitType::LINE, blast);
    // The blast strikes two tiles of the box with one ability and takes one macaron, from 3 to 2.
    EXPECT_EQ(box->Durability(), 2);
    const auto single = New<HitOneTileAbility>(false, HitType::ABILITY);
    // With this kind of ability each hit counts, even though the object is shared, so the last two
    // go.
    for (int x : {0, 1}) Hit(x, 1, HitType::ABILITY, single);
    EXPECT_FALSE(At(0).Piece());
    // The piece next to the box is still there after the box has gone.
    EXPECT_TRUE(At(3).Piece());
}

TEST_F(LocksAndLayers, JamChoosesItsColour)
{
    using enum CustomFillColorPiece::ColorFindType;
    // Yellow is the jam's own colour and is passed over while there is another. The least colour
    // should have at least three pieces: with 2 red, 5 blue and 4 green it is green. If none has
    // three, as with 2 red and 1 blue, it is simply the smallest, blue. In the last row there is
    // only yellow to choose.
    const struct
    {
        const char* row;
        CustomFillColorPiece::ColorFindType type;
        ColorIndex target;
    } table[] = {{"rrbbbbbgggg", LeastColor, CustomColorIndex::GREEN},
                 {"rrbyyy", LeastColor, CustomColorIndex::BLUE},
                 {"rrrbbbbb", LeastColor, CustomColorIndex::RED},
                 {"brrbyyy", MostColor, CustomColorIndex::BLUE},
                 {"yy*", MostColor, CustomColorIndex::YELLOW}};
    for (const auto& [row, type, target] : table)
    {
        Load(row);
        EXPECT_EQ(CustomFillColorPiece::GetTargetColor(type, CustomColorIndex::YELLOW, *level), target) << row;
    }
}

TEST_F(LocksAndLayers, AFullJarSpreadsOnceWithOrWithoutAView)
{
    for (const Ref<InstantView>& view : {Ref<InstantView>(), New<InstantView>()})
    {
        Load("J = jam color=red size=3x3 durability=9\n\"\"\"r#g#b\n\"\"\"y#b#g\nJ\"\"##g#y", view);
        const auto jar = Get<CustomFillColorPiece>(0);
        Hit(3, 1, HitType::MATCH);
        // Yellow was matched beside a red jar, so nothing is added. The red match that follows
        // counts.
        EXPECT_EQ(jar->Durability(), 9);
        Hit(3, 2, HitType::MATCH);
        const auto bomb = New<CustomHitAllAbility>();
        for (int x : {0, 1, 2}) Hit(x, 0, HitType::ABILITY, bomb);
        // One for the red match and one for the bomb, which struck three tiles of the jar with a
        // single ability: 9 - 2 = 7.
        EXPECT_EQ(jar->Durability(), 7);
        for (int i = 0; i < 7; ++i) Hit(1, 1);
        // The last of the seven hits has emptied the jar and set it off. This further call must
        // not spread a second time.
        jar->SpreadEntities(*level).Start();

        EXPECT_FALSE(At(2, 2).Piece());
        const auto count = [&](ColorIndex color) { return std::ranges::count(level->Tiles(), color, &Tile::GetColor); };
        // The red piece at x 3 was matched away, so these three are the former green ones, the
        // most common colour. A second spread would have turned another colour red as well.
        EXPECT_EQ(count(CustomColorIndex::RED), 3);
        EXPECT_EQ(count(CustomColorIndex::GREEN), 0);
    }
}

}
