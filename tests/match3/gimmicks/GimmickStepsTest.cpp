/*
 * Draws small boards from text sketches, runs a single turn step on them and compares the pieces,
 * bosses and remaining goals with what is expected. Bosses come first, then switches, belts and
 * climbers, then walkers such as pathfinders, followers, moles and treasures. The last two tests
 * build boards from RandomSketch and check that play comes to rest, that a clone leaves its
 * original alone, and that levels survive saving and sketching. Draw sets up the board that the
 * helpers read, so it comes before any of them.
 */
#include "match3/formats/json/JsonSerializer.h"
#include "tests/match3/blockers/SketchedTest.h"

using namespace Engine;

namespace Gildrake
{

namespace
{

class GimmickSteps : public SketchedTest
{
protected:
    // A large boss is found on each tile it covers, so only its root tile counts. Every entry ends
    // with a space, as in "0,0 RIGHT 3,1 LEFT ", and a board without bosses gives an empty string.
    std::string Bosses() const
    {
        std::string places;
        for (const Tile* tile : level->Tiles())
            if (const auto* boss = tile->GetEntity<BossPiece>(); boss && boss->IsRootTile(*tile))
                places += fmt::format("{},{} {} ", boss->X(), boss->Y(), NameOf(boss->Direction()));
        return places;
    }

    // Counts tiles that hide something, not the hidden entities themselves.
    int Hidden() const
    {
        return int(std::ranges::count_if(level->Tiles(), [](const Tile* tile) { return !tile->HiddenEntities().empty(); }));
    }
};

/// Takes its time, and never says that it is done with a tile.
class SilentJumpView : public IAbilityView
{
public:
    Task<> OnPrepareAbility(IPlayGameView& view, Ability&, std::vector<Tile*>, std::vector<Tile*>, std::function<void(Tile&)>) override
    {
        // The callback for finished tiles is left unnamed and is not called. Whoever uses this
        // view has to release its tiles without that help, which the tests check with
        // IsAnyTileHeld.
        return view.OnShowCombo(0);
    }
    Task<> OnRun(IPlayGameView& view, Ability&, std::vector<Tile*>, std::vector<Tile*>) override { return view.OnShowCombo(0); }
    Task<> OnAfterRun(IPlayGameView& view, Ability&, std::vector<Tile*>, std::vector<Tile*>) override { return view.OnShowCombo(0); }
};

}

// ---- bosses

TEST_F(GimmickSteps, ABossJumpsOverWhatIsInItsWayAndComesBackFromAnEdge)
{
    // std::pair turns the literal into a const char*, so texts of different lengths fit into one
    // list.
    for (const auto& [chance, returned] : {std::pair(100, "0,0 RIGHT "), {0, "5,0 LEFT "}})
    {
        Draw(fmt::format("set boss attackEntityIndex=0 directionChangeProbability={}\nB = red, boss_piece direction=left\nry#gbB", chance));
        const auto step = FrameworkGame::BossStep();
        EXPECT_EQ(On<BossPiece>(5)->Durability(), 10);
        // With true as the last argument the run leaves the pieces as drawn; the steps in the
        // table further down are held to the same.
        Run(*step, 1, true);
        EXPECT_EQ(Pieces(), "ry.gb.");
        Run(*step);
        // From 5 to 1 the boss crosses the hole at 2. The red piece it hid is back at 5, and the
        // yellow one at 1 is now hidden in its turn.
        EXPECT_EQ(Bosses(), "1,0 LEFT ");
        EXPECT_EQ(Pieces(), "r..gbr");
        Run(*step);
        // At the left edge a chance of 100 makes the boss turn round and stand at 0, facing right.
        // With 0 it keeps facing left and comes in again from the other end, at 5.
        EXPECT_EQ(Bosses(), returned);
        EXPECT_FALSE(IsAnyTileHeld());
    }
}

TEST_F(GimmickSteps, ALargeBossIsShownJumpingAndGivesBackWhatItHid)
{
    Draw("set boss attackEntityIndex=0 moveTiles=1 health=1\nB = red, boss_piece direction=right size=2x2\nygby\nBbrg", view);
    Frames(10);
    Run(*FrameworkGame::BossStep(New<SilentJumpView>()));
    // The jump is still under way here: the boss covers columns 0 and 1 and is to land on 1 and 2,
    // so column 2 is held.
    EXPECT_TRUE(At(2).IsLocked());
    Frames(20);
    EXPECT_EQ(Pieces(), "y..y r..g");
    EXPECT_FALSE(IsAnyTileHeld());
    // With health=1 a single hit removes the boss. The four pieces below it have to return, and
    // Bosses() adds nothing to the text.
    level->Hit(2, 1);
    Frames(20);
    EXPECT_EQ(Pieces() + Bosses(), "ygby rbrg");
}

TEST_F(GimmickSteps, BossesAttackEveryFourthTurnWithinTheirBudget)
{
    // Two bosses stand on the board and throw six blockers together when nothing limits them. A
    // limit on screen of 4 or a goal of 2 cuts that number down.
    for (const auto& [line, thrown] : {std::pair("", 6), {"set boss maxAttackEntityOnScreen=4", 4}, {"goal fixed_blocker_piece 2", 2}})
    {
        Draw(fmt::format("set boss attackEntityIndex=0 moveInterval=99\n{}\nB = red, boss_piece\nrygbr\nBgbrB", line));
        const auto step = FrameworkGame::BossStep();
        // Three turns pass without an attack and the fourth brings it. The same step object has to
        // be used for all four.
        Run(*step, 3);
        EXPECT_EQ(level->GetEntityCount(EntityIndex::FIXED_BLOCKER_PIECE), 0);
        Run(*step);
        EXPECT_EQ(level->GetEntityCount(EntityIndex::FIXED_BLOCKER_PIECE), thrown) << line;
    }
}

TEST_F(GimmickSteps, ABossEntersForItsMissionAndKeepsOutOfTheLaneOfAnother)
{
    const std::string board = "set boss attackEntityIndex=0 moveInterval=99\nB = red, boss_piece color=blue direction=right\nrygb\nBgbr";
    Draw(board);
    Run(*FrameworkGame::BossStep());
    EXPECT_EQ(Bosses(), "0,0 RIGHT ");

    // Only the goal line is new. With it a blue boss comes in at the right edge, in row 1, because
    // the boss drawn in row 0 already has that lane.
    Draw("goal boss_piece color=blue 5\n" + board);
    Run(*FrameworkGame::BossStep());
    EXPECT_EQ(Bosses(), "0,0 RIGHT 3,1 LEFT ");
    EXPECT_EQ(On<BossPiece>(3, 1)->Color(), ColorIndex(3));
    // One tile under each of the two bosses.
    EXPECT_EQ(Hidden(), 2);
}

// ---- panels and belts

TEST_F(GimmickSteps, WhatOneTurnMakesOfThePieces)
{
    struct Case
    {
        Ref<AfterMatchStep> step;
        // The letters of a sketch are its own: W and K in the legend are printed as F and C by
        // Pieces(). Rows are listed from the top, and empty tiles, holes and bosses all show as a
        // dot.
        std::string sketch, after;
    };
    const auto switches = New<CheckSwitchStep>();
    const auto belts = New<ConveyorStep>();
    // The strategy decides what replaces a climber that leaves at the top. The case with "colors
    // blue" allows one colour, so its result is certain.
    const auto climbers = New<CheckClimberStep>(New<ClimberTopRandomNormalStrategy>());
    const std::string legend = "1 = switch_panel\n2 = switch_panel order=2\n3 = switch_panel order=3\n4 = switch_panel order=4\n"
                               "W = fixed_blocker_piece\nK = climber_piece color=red\nV = normal_conveyor path=rr\n";
    // Switches pass pieces on in the order of their numbers, the last to the first: 1 2 3 turns
    // ryg into gry. A gap ends the run, so 1 2 4 only swaps the first two, and 1 . 3 moves
    // nothing. A blocker on panel 4 stops even the swap of 1 and 2. Belts also wrap round, and a
    // boss on one stops that belt alone. Climbers change places with the piece above, but not with
    // a blocker. A gap holds them back unless the pass-through strategy is given.
    const Case cases[] = {
        {switches, "ryg\nlayer\n123", "gry"},
        {switches, "ryg\nlayer\n124", "yrg"},
        {switches, "ryW\nlayer\n124", "ryF"},
        {switches, "ryg\nlayer\n1.3", "ryg"},
        {New<CheckChangeColorStep>(), "P = change_color_panel color=blue\nrWg\nlayer\nPP.", "bFg"},
        {belts, "ryg\nlayer\nV..", "gry"},
        {belts, "B = boss_piece\nryg\nbrB\nlayer\nV..\nV..", "gry br."},
        {belts, // two lines, each handing on to the other
         "a = normal_conveyor type=begin input=left targetIndex=1\nb = normal_conveyor type=end input=left targetIndex=2\n"
         "c = normal_conveyor type=begin input=left targetIndex=2\nd = normal_conveyor type=end input=left targetIndex=1\nR = red\nU = blue\n"
         "Ry\ngU\nlayer\nab\ncd",
         "br yg"},
        {belts, // the second line takes the first one's end off the list, and the third still runs
         "a = normal_conveyor type=begin input=left targetIndex=3\nb = normal_conveyor type=end input=left targetIndex=1\n"
         "c = normal_conveyor type=begin input=left targetIndex=1\nd = normal_conveyor type=end input=left targetIndex=2\n"
         "R = red\nU = blue\nyR\nRy\ngU\nlayer\nE.\ncd\nab\nE = normal_conveyor path=r",
         "ry ry gb"},
        {belts, "a = normal_conveyor type=end input=right\nc = normal_conveyor type=middle input=left\nry\nlayer\nac",
         "ry"}, // no beginning
        {climbers, "r\ny\nK\nK", "r C C y"},
        {climbers, "r\nW\nK", "r F C"},
        {climbers, "+\nK\nr", ". . r"},
        {climbers, "colors blue\nK\nr\nK", "b C r"},
        {climbers, "r\n~\n~\nK", "r . . C"},
        {New<CheckClimberStep>(nullptr, New<ClimberRisePassThroughStrategy>()), "r\n~\n~\nK", "C . . r"},
        {New<CheckClimberStep>(nullptr, New<ClimberRisePassThroughStrategy>()), // gravity goes round below the creator
         "a = gap, falls right\nc = gap, falls up\nd = gap, falls left\n+#\nKd\nac", ".. C. .."},
        {climbers, "N = climber_changer\nrW\nlayer\nNN", "CF"},
    };
    for (const auto& [step, sketch, after] : cases)
    {
        Draw(legend + sketch, view);
        const std::string before = Pieces();
        Run(*step, 1, true);
        EXPECT_EQ(Pieces(), before) << sketch;
        Run(*step);
        // The board was drawn with a view, so frames have to pass before the result is compared.
        Frames(10);
        EXPECT_EQ(Pieces(), after) << sketch;
        EXPECT_FALSE(IsAnyTileHeld()) << sketch;
    }
}

TEST_F(GimmickSteps, PanelsCoverTheirPiecesAndKeepASpecialOneStanding)
{
    Draw("P = make_durable_cover_panel\nX = create_special_piece_panel\nW = fixed_blocker_piece\nrW..\nlayer\nPPPX");
    Run(*New<CheckCoverPanelStep>());
    // Three panels lie over a red piece, a blocker and an empty tile, and only one cover comes of
    // them.
    EXPECT_EQ(level->GetEntityCount(EntityIndex::DURABLE_COVER), 1);

    ASSERT_TRUE(At(3).Piece());
    // Gives the second entry a chance, after which a LinePiece is expected in each of the eight
    // turns.
    On<CreateSpecialPiecePanel>(3)->parameter.generatableEntities[1].probability = 3;
    for (int turn = 0; turn < 8; ++turn)
    {
        // The tile has to be emptied first, so that the panel has a place to fill.
        At(3).DestroyEntity(Layer::PIECE);
        Run(*New<CheckSpecialPieceCreatorStep>());
        ASSERT_TRUE(On<LinePiece>(3));
        EXPECT_GE(At(3).GetColor().Value(), 0);
    }
}

// ---- those who walk

TEST_F(GimmickSteps, APathfinderGoesRoundBlockersAsFarAsTheWayIsOpen)
{
    struct Case
    {
        const char *board, *after;
        int remaining;
    };
    // The walker clears normal pieces on its way and stops before a blocker or a hole, as in PrWG,
    // where it ends at 1 with the goal still open. In the results P is the pathfinder or a
    // pathfinder_blocker, so .PP. in the fourth case is the two blockers left standing.
    const Case cases[] = {
        {"PryG", "....", 0},
        {"PrWG", ".PF.", 1},
        {"Pr#G", ".P..", 1},
        {"rygb\nPBBG", ".... .PP.", 0},
        {"..Wg\nQ.rG", "PPFg PPr.", 1}, // only its root could pass
        {"..yg\nQ.rG", ".... ....", 0},
    };
    for (const auto& [board, after, remaining] : cases)
    {
        Draw(fmt::format("goal pathfinder 1\nP = pathfinder\nQ = pathfinder size=2x2\nG = pathfinder_goal\nW = fixed_blocker_piece\n"
                         "B = pathfinder_blocker\n{}",
                         board),
             view);
        // A sketch puts a large walker on its root tile only, so the tiles it covers are filled in
        // here. The Ref keeps the walker alive meanwhile.
        if (const Ref<Entity> walker(At(0).Piece()); !walker->As<IRect>()->IsOneCell())
            for (Tile* tile : At(0).GetTilesInRect(2, 2)) tile->AddOrUpdateEntity(walker);
        Run(*New<CheckPathfinderStep>(New<OnlyPiecePathfinderStrategy>()));
        EXPECT_EQ(Pieces(), after) << board;
        EXPECT_EQ(Remaining(), remaining) << board;
    }
}

TEST_F(GimmickSteps, ARouteThroughABlockerOnTheLaneSaysHowFarItIsOpen)
{
    Draw("P = pathfinder\nG = pathfinder_goal\nB = pathfinder_blocker\nu = pathfinder_guide\n.....\nPuuBG");
    const auto route = New<TraceGuidePathfinderStrategy>()->FindPath(*level, *On<RectPathfinder>(0), At(0), At(4));
    ASSERT_TRUE(route);
    // The blocker at 3 does not rule the route out but makes it dear, 10006 in total. The walker
    // may go as far as 2, the last tile before it.
    EXPECT_EQ(route->Cost, 3 + 2 + 10001);
    EXPECT_EQ(route->CurrentDest, &At(2));
    EXPECT_FALSE(route->CanGoGoalNow);
}

TEST_F(GimmickSteps, AFollowerSpendsItsStepsOnBlockersAndOnTheRoad)
{
    Draw(
        "goal follower_blocker_piece 1\nF = follower_blocker_piece\nW = fixed_blocker_piece\nG = follower_goal\nR = removable_road path=rrr\n"
        "FWrG\nlayer\nR...",
        view);
    const auto step = New<CheckFollowerStep>();
    On<FollowerPiece>(0)->HitCount = 2;
    Run(*step);
    ASSERT_TRUE(On<FollowerPiece>(1));
    // Two steps clear the blocker and carry the follower from 0 to 1. The road behind it is gone,
    // so the tile it now stands on becomes the beginning.
    EXPECT_TRUE(!On<Road>(0) && On<Road>(1)->Type() == PathType::BEGIN);

    On<FollowerPiece>(1)->HitCount = 5;
    Run(*step);
    // The follower changed places with the red piece, which is now at 1. At the goal the follower,
    // the goal and the rest of the road are all gone.
    EXPECT_EQ(Pieces(), ".r..");
    EXPECT_TRUE(At(3).Entities().empty());
    EXPECT_EQ(Remaining(), 0);
}

TEST_F(GimmickSteps, MolesWithoutAPlaceToComeUpAreCaught)
{
    Draw("goal moving_mole_piece 3\nM = moving_mole_piece\ns = red, normal_shade\nl = red, normal_shade, blocker_lock\nMMMslg");
    const auto step = New<CheckMovingMoleStep>();
    for (const int x : {0, 1, 2})
    {
        // The step has to be told before the piece is destroyed, since it is handed the piece
        // itself.
        step->OnDestroyEntity(At(x), *At(x).Piece());
        At(x).DestroyEntity(Layer::PIECE);
    }
    Run(*step, 1, true);
    EXPECT_EQ(Remaining(), 3);
    Run(*step, 2);
    // Only tile 3 has a shade without a lock, so one mole comes up there. The other two count as
    // caught, which leaves 3 - 2 = 1.
    EXPECT_EQ(Pieces(), "...Mrg");
    EXPECT_EQ(Remaining(), 1);
}

TEST_F(GimmickSteps, ATreasureClimbsToItsGoalButWaitsATurnAfterAFall)
{
    Draw("goal climbing_treasure_piece 1\nT = climbing_treasure_piece\nG = red, treasure_goal\nG\ny\nT");
    const auto step = New<CheckTurnChangeStep>();
    // Pretends that the treasure stood at 1 a turn ago. Being at 0 now, it counts as fallen and
    // misses its first climb.
    On<ClimbingTreasurePiece>(0)->LastY = 1;
    Run(*step);
    EXPECT_EQ(Pieces(), "r y C");
    Run(*step, 2);
    EXPECT_EQ(Pieces(), "C r y");
    // The goal is only counted once the tile's entities are validated.
    At(0, 2).ValidateEntities(*level);
    EXPECT_EQ(Remaining(), 0);

    Draw("T = treasure_piece\nW = fixed_blocker_piece\nrWT\nTTy\nTgb", view);
    New<TreasureMoveUpAbility>(New<SilentJumpView>())->Run(*level, {&At(0)}).Start();
    Frames(20);
    // Both treasures in column 0 rise by one, and the red piece from the top ends up below them.
    EXPECT_EQ(Pieces(), "TFT TTy rgb");
    EXPECT_FALSE(IsAnyTileHeld());
}

// ---- all together

static std::string RandomSketch(const FrameworkGame& game, unsigned seed)
{
    // The standard fixes the sequence of mt19937, so a seed gives the same sketch on every
    // platform.
    std::mt19937 random(seed);
    const std::vector<Ref<Entity>> kinds = game.Kinds();
    std::vector<std::string> rows(8, "????????");
    std::string sketch = "goal red 999\nset boss attackEntityIndex=0\n";
    for (int place = 0; place < 6; ++place)
    {
        // Steps through the kinds so that seeds and places differ: seed 1 at place 2 takes number
        // 6 + 22 = 28, or 29 when the random bit is set, wrapped to the number of kinds.
        const Entity& kind = *kinds[(seed * 6 + size_t(place) * 11 + random() % 2) % kinds.size()];
        std::string name = NameOf(kind.Index());
        for (char& letter : name) letter = char(std::tolower(letter));
        // Kinds outside the piece layer get a piece to go with them, and kinds with a path get a
        // short one, right and then up.
        sketch +=
            fmt::format("{} = {}{}{}\n", place, kind.GetLayer() == Layer::PIECE ? "" : "piece, ", name, kind.As<IPath>() ? " path=ru" : "");
        // Places 0 to 2 go to the bottom row and 3 to 5 to row 3 of the text, in columns 0, 2 and
        // 5; place 4 is at row 3, column 2. The spacing leaves room for a 2x2 kind or the path.
        rows[size_t(place < 3 ? 7 : 3)][size_t(place % 3 == 2 ? 5 : place % 3 * 2)] = char('0' + place);
        // Inserted before the line break that ends the entry just added, so it has to come after
        // that. Kinds wider than 2 would otherwise reach into the next place.
        if (const IRect* rect = kind.As<IRect>(); rect && rect->Width() > 2) sketch.insert(sketch.size() - 1, " size=2x2");
    }
    return sketch + fmt::format("++++++++\n{}", fmt::join(rows, "\n"));
}

TEST_F(GimmickSteps, MixedLevelsComeToRestAndACopyLeavesThemAlone)
{
    for (unsigned seed = 0; seed < 40; ++seed)
    {
        const std::string sketch = RandomSketch(*game, seed);
        SCOPED_TRACE(sketch);
        Draw(sketch, seed % 2 ? view : nullptr, int(seed));
        level->StartGame();
        for (unsigned move = 0; move < 6; ++move)
        {
            ASSERT_TRUE(level->Settle());
            const Interactions moves = level->Moves();
            // Also guards the remainder below, which would divide by zero without any moves.
            if (level->IsOver() || moves.empty()) break;
            const std::vector<Tile*> input = moves[(seed + move) % moves.size()]->InputTiles();

            if (move == 4)
            {
                const std::string before = JsonSerializer::JsonSerializationManager::Save(*level);
                const Ref<BlockerLevel> copy(dynamic_cast<BlockerLevel*>(level->Clone().Get()));
                std::vector<Tile*> copied;
                // The input tiles belong to the original level, so the copy needs its own tiles,
                // found by index.
                for (const Tile* tile : input) copied.push_back(copy->GetTile(tile->Index()));
                copy->HandleUserInput(copied);
                EXPECT_TRUE(copy->Settle());
                // Done before the comparison, so that taking the copy down is checked as well as
                // playing it.
                copy->DestroySelf();
                EXPECT_EQ(JsonSerializer::JsonSerializationManager::Save(*level), before);
            }
            level->HandleUserInput(input);
        }
        Frames(int(seed)); // and it is left in the middle of the last move
    }
}

TEST_F(GimmickSteps, EveryKindComesBackFromALevelFileAndFromASketch)
{
    for (unsigned seed = 0; seed < 40; ++seed)
    {
        const auto drawn = New<EditGameController>(*game, nullptr), read = New<EditGameController>(*game, nullptr);
        LevelSketch::Load(*drawn, "moves 9\n" + RandomSketch(*game, seed));
        const std::string saved = JsonSerializer::JsonSerializationManager::Save(*drawn);
        JsonSerializer::JsonSerializationManager::Load(*read, saved);
        const std::string sketch = LevelSketch::Of(*read);
        // Compares sketches, so only what a sketch can express is covered here.
        EXPECT_EQ(sketch, LevelSketch::Of(*drawn));
        // Loads into a controller that already holds this level, so the old content has to be
        // replaced and not added to.
        LevelSketch::Load(*read, sketch);
        EXPECT_EQ(LevelSketch::Of(*read), sketch);
    }
}

}
