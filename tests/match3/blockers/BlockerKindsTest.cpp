/*
 * Checks blockers kind by kind on boards sketched as text. A sketch names its letters and lists
 * rows from the top down; a test then hits tiles, runs an after-move step or lets frames pass, and
 * compares the board with other rows of letters. Two tables cover what many kinds answer and leave
 * behind, and the tests after them follow single kinds through several hits, copies and restored
 * plays. The last tests drag entities over an editor board instead.
 */
#include "tests/match3/blockers/SketchedTest.h"

using namespace Engine;

namespace Gildrake
{

using BlockerKinds = SketchedTest;

/// Changed, Destroyed and PreventHit as C, D and P.
static std::string Flags(HitResult result)
{
    return std::string(result.Changed ? "C" : "") + (result.Destroyed ? "D" : "") + (result.PreventHit ? "P" : "");
}

// A row holds five answers joined by single spaces, and an answer with no flag set is empty. In
// "CDP P CDP CDP " the direct hit destroys the blocker, the hit while busy sets PreventHit alone,
// match and rainbow destroy it too, and the space at the end stands before the empty answer to the
// line.
TEST_F(BlockerKinds, EachAnswersHitsByItsRules)
{
    // A direct hit, the same while busy, and the splashes of a red match, a rainbow and a line.
    const std::pair<const char*, const char*> kinds[] = {
        {"fixed_blocker_piece", "CDP P CDP CDP "},
        {"fixed_blocker_piece durability=0", " P   "},
        {"fixed_special_blocker_piece durability=2", "CP P   "},
        {"movable_blocker_piece", "CD  CD  "},
        {"movable_special_blocker_piece durability=3", "C    "},
        {"mixed_blocker_piece durability=2", "CP P   "},
        {"mixed_blocker_piece", "CDP P CDP CDP CDP"},
        {"fixed_color_blocker_piece", "CD  CD CD "},
        {"movable_color_blocker_piece color=blue", "CD    "},
        {"fixed_durable_color_blocker_piece", "CP  CP CP "},
        {"hit_reaction_mobility_changeable_blocker_piece", "CP P CP CP "},
        {"movable_destroy_with_shade_blocker_piece", "CDP  CDP  "},
        {"square_explosion_piece", "CDP P CDP  "},
        {"line_resistance_piece", "CDP P CDP  "},
        {"line_resistance_piece durability=-1", " P   "},
        {"fly_away_blocker_piece", "CDP P CDP  "},
        {"fixed_rect_blocker_piece", "CP  CP CP "},
        {"fixed_special_rect_blocker_piece", "CP    "},
        {"fixed_resistance_piece", "CP P CP CP "},
        {"hit_all_piece", "CP P CP CP "},
        {"spin_hit_piece", "CDP  CDP CDP "},
        {"fixed_rect_turn_change_hit_type size=2x2", "CP CP   "},
        {"turn_on_piece durability=0", "P P P P "},
        {"group_blocker_piece", "CDP P CDP  "},
        {"mystery_piece durability=2", "C    "},
        {"permanent_blocker_piece", "CP P CP CP "},
        {"permanent_rechargeable_blocker_piece", "CP P CP CP "},
        {"mission_entity_spreader", "CP  CP CP "},
        {"special_hit_adjacent_piece_spreader", "    "}, // no mission wants its colour
        {"permanent_piece_spreader", "CP  CP CP "},
        {"head_connected_blocker_piece durability=2", "CP CP CP CP P"},
        {"permanent_connected_gauge_piece", "CP CP CP CP P"},
        {"collect_color_lock", "P P   "},
        {"fixed_rect_blocker_lock", "CP P CP CP "},
        {"red, durable_cover durability=2", "CP CP   "},
        {"attachment", "CD CD   "},
        {"boss_piece", "CP  CP CP "},
    };
    for (const auto& [kind, expected] : kinds)
    {
        std::vector<std::string> answers;
        for (const HitType type : {HitType::ABILITY, HitType::NONE, HitType::MATCH, HitType::RAINBOW, HitType::LINE})
        {
            // Drawn anew for each type, as the hit before may have worn the entity down. The free
            // tiles above and to the right give a two by two entity room.
            Draw(fmt::format("X = {}\n...\nrX.", kind));
            Entity& entity = *At(1).Entities().Sorted()[0];
            // NONE merely marks the busy case in this loop: the entity is set to HIT and then gets
            // an ABILITY hit as in the first round.
            if (type == HitType::NONE) entity.SetMatchState(MatchState::HIT);
            const bool isDirect = type == HitType::ABILITY || type == HitType::NONE;
            answers.push_back(Flags(isDirect ? entity.Hit(*level, At(1), HitType::ABILITY, nullptr)
                                             : entity.SplashHit(*level, At(0), type, At(0).Piece(), At(1), nullptr)));
        }
        EXPECT_EQ(fmt::format("{}", fmt::join(answers, " ")), expected) << kind;
    }
}

TEST_F(BlockerKinds, WhatAHitLeavesOfTheBoard)
{
    struct Case
    {
        const char* sketch;
        int x, hits;
        const char* left;
    };
    // Capitals in the result aren't those of the sketch: "XX" of turn_on_piece comes back as "TT".
    // In the group case one hit at x 0 removes X and both Y, though Y has a durability of 3, and
    // leaves Z of group 2. Spreaders heed what the goal lacks: with "goal red 1" the red piece
    // already there is enough, so "Xrgb" keeps its pieces.
    const Case cases[] = {
        {"X = square_explosion_piece\nrygb\ngXry", 1, 1, "...b ...y"},
        {"X = spin_hit_piece\nW = fixed_blocker_piece durability=3\n..Wyr\nX.gbr", 0, 1, "..F.r ....r"},
        {"X = hit_all_piece\n..yr\nX.gb", 1, 2, ".... ...."},
        {"X = group_blocker_piece\nY = group_blocker_piece durability=3\nZ = group_blocker_piece group=2\nXrYZY", 0, 1, ".r.G."},
        {"X = turn_on_piece\nY = turn_on_piece durability=0\nZ = turn_on_piece group=1\nXYZ", 0, 1, "..T"},
        {"X = turn_on_piece\nXX", 0, 3, "TT"},
        {"X = head_connected_blocker_piece path=rrrr\nX....", 1, 1, "H...."},
        {"X = head_connected_blocker_piece path=rr\nX..", 2, 1, "HH."},
        {"goal hit hit_mission_blocker_piece 3\nX = hit_mission_blocker_piece\nXrX", 0, 2, "HrH"},
        {"goal hit hit_mission_blocker_piece 3\nX = hit_mission_blocker_piece\nXrX", 0, 3, ".r."},
        {"X = multi_color_blocker_piece\nX", 0, 1, "M"},
        {"X = multi_color_blocker_piece\nX", 0, 2, "."},
        {"X = movable_special_blocker_piece durability=3\nX", 0, 2, "."},
        {"X = fixed_rect_blocker_piece durability=9 size=2x1\nX.", 1, 3, ".."},
        {"X = red, attachment\nX", 0, 1, "."},
        {"X = red, durable_cover\nX", 0, 1, "r"},
        {"X = fixed_blocker_piece, durable_cover\nX", 0, 1, "."},
        {"goal movable_blocker_piece 2\nX = mission_entity_spreader\nXrygb", 0, 5, "MMMgb"},
        {"goal red 9\nX = permanent_normal_piece_spreader\nXygb", 0, 2, "Pygb"},
        {"goal red 9\nX = permanent_normal_piece_spreader\nXygb", 0, 3, "Prrr"},
        {"goal red 1\nX = permanent_normal_piece_spreader\nXrgb", 0, 3, "Prgb"},
        {"X = permanent_piece_spreader\nXrygbr", 0, 4, "PFFFFr"},
    };
    for (const auto& [sketch, x, hits, left] : cases)
    {
        Draw(sketch);
        for (int hit = 0; hit < hits; ++hit) level->Hit(x, 0);
        Frames(30);
        EXPECT_EQ(Pieces(), left) << sketch;
    }
}

TEST_F(BlockerKinds, OneAbilityTakesOnePointOfARectangleAndStopsAtWhatResists)
{
    // Lines run from x 0 along the rows 0, 2 and 4. Z lies across two tiles of row 0 and is still
    // left with one point, and the line goes on to clear x 4. X in row 2 ends the line, so x 4
    // keeps its piece there.
    Draw("X = fixed_resistance_piece\nY = line_resistance_piece\nZ = fixed_rect_blocker_piece\nrrYgb\nrg..b\nrgX.b\nrg..b\nrgZ.b", view);
    for (const int y : {0, 2, 4})
        New<RemoveLineWithSpreadAbility>(LineDirection::HORIZONTAL, ColorIndex::NO_COLOR, true)->Run(*level, {&At(0, y)}).Start();
    Frames(30);
    EXPECT_EQ(On<FixedRectBlockerPiece>(2)->Durability(), 1);
    EXPECT_EQ(On<FixedResistancePiece>(2, 2)->Durability(), 1);
    EXPECT_FALSE(At(4, 0).Piece());
    EXPECT_TRUE(At(4, 2).Piece());

    Draw("Y = line_resistance_piece\nrgYgb");
    New<RemoveLineAbility>(LineDirection::HORIZONTAL, true)->Run(*level, {&At(0)}).Start();
    EXPECT_EQ(Pieces(), "...gb");
}

TEST_F(BlockerKinds, ShadeIsLeftAroundTheBlockerAndAPuzzleGoesWithItsLast)
{
    // In the corner just four of the nine tiles in and around the blocker exist. The one at (0, 1)
    // had a shade, which grows to 2 instead of being joined by another.
    Draw("X = movable_destroy_with_shade_blocker_piece\ns = red, normal_shade\nsgb\nXyb");
    level->Hit(0, 0);
    EXPECT_EQ(level->GetEntityCount(EntityIndex::NORMAL_SHADE), 4);
    EXPECT_EQ(On<NormalShade>(0, 1)->Durability(), 2);

    // The rows after "layer" lie over the first ones. The puzzle at x 2 covers no shade and is
    // gone at once; the one at x 0 goes with the second of its two.
    Draw("P = puzzle\ns = normal_shade\ns...\n.s..\nlayer\n....\nP.P.");
    EXPECT_FALSE(On<Puzzle>(2));
    level->Hit(0, 1);
    EXPECT_TRUE(On<Puzzle>(0));
    level->Hit(1, 0);
    EXPECT_EQ(level->GetBoard().Count<IRect>(), 0);
}

TEST_F(BlockerKinds, TwoDurabilitiesTakeTurns)
{
    Draw("X = fixed_rect_turn_change_hit_type size=1x1\nX");
    const Ref<FixedRectTurnChangeHitAvailableTypePiece> carousel(On<FixedRectTurnChangeHitAvailableTypePiece>(0));
    for (int hit = 0; hit < 6; ++hit) level->Hit(0, 0);
    EXPECT_EQ(carousel->Durability(), 4);
    // Hits wear the piece down but don't change which splashes it takes: it refuses a match after
    // six of them and accepts one once the step has run.
    EXPECT_FALSE(carousel->CanSplashHitByHitType(HitType::MATCH));
    Run(*New<CheckTurnChangeStep>());
    EXPECT_TRUE(carousel->CanSplashHitByHitType(HitType::MATCH));

    Draw("X = fixed_rect_turn_change_hit_type size=1x1\nX");
    At(0).HitInfinite(*level, HitType::INFINITE, nullptr).Start();
    EXPECT_EQ(Pieces(), ".");
}

TEST_F(BlockerKinds, ARechargeableBlockerRunsOutTwiceAndStaysExpiredAfterARestore)
{
    Draw("X = permanent_rechargeable_blocker_piece\nX");
    auto& oven = *On<PermanentRechargeableBlockerPiece>(0);
    std::string course;
    // Each pair is the durability and how often it has run out. The third hit takes the last
    // point, which refills it to 3 and makes the count 1. The sixth runs it out for the second
    // time, so it stays at 0 and the seventh changes nothing.
    for (int hit = 0; hit < 7; ++hit)
    {
        level->Hit(0, 0);
        course += fmt::format("{}{} ", oven.Durability(), oven.DurabilityOverCount());
    }
    EXPECT_EQ(course, "20 10 31 21 11 02 02 ");

    level->SavePlay();
    // Its constructor gets other numbers than the drawn piece, so the expired state and the count
    // of 2 must come from the recovery parameter.
    PermanentRechargeableBlockerPiece restored(1, 1, 0, 0);
    restored.recoveryParameter = oven.recoveryParameter;
    restored.OnRecoverPlay(*level);
    EXPECT_TRUE(restored.IsExpired());
    EXPECT_EQ(restored.DurabilityOverCount(), 2);
}

TEST_F(BlockerKinds, AnOpenSpreaderThrowsAfterTheMoveWhatTheGoalLacks)
{
    Draw("goal red 2\nX = special_hit_adjacent_piece_spreader\nbgb\ngXg\nbgb");
    const auto step = New<CheckEveryAfterPlayStateStep>();
    // One hit doesn't open the spreader, so the step throws nothing. After the second hit the step
    // puts down two red pieces, as many as the goal wants and the board lacks.
    level->Hit(1, 1);
    Run(*step);
    EXPECT_EQ(Pieces(), "bgb gSg bgb");
    level->Hit(1, 1);
    Run(*step);
    EXPECT_EQ(Pieces(), "bgb rSg brb");
    EXPECT_EQ(On<SpecialHitAdjacentPieceSpreader>(1, 1)->Durability(), 2);
}

TEST_F(BlockerKinds, AGaugeFillsFromItsBeginningAndFiresAgainAndAgain)
{
    Draw("X = permanent_connected_gauge_piece path=rr\nU = permanent_gauge_addon_panel directions=[4]\nrgb\nX..\nlayer\n...\n.U.");
    const auto step = New<CheckPermanentGaugeStep>();
    for (int round = 0; round < 2; ++round)
    {
        At(1, 1).SetEntity(New<NormalPiece>(ColorIndex(2)));
        // The last link is struck, yet the first one fills. Three hits fill the chain, so the step
        // does nothing after two, and firing empties it for the second round.
        level->Hit(2, 0);
        EXPECT_TRUE(On<PermanentConnectedGaugePiece>(0)->IsActive() && !On<PermanentConnectedGaugePiece>(2)->IsActive());
        level->Hit(0, 0);
        Run(*step);
        EXPECT_EQ(Pieces(), "rgb PPP");
        level->Hit(0, 0);
        Run(*step);
        EXPECT_EQ(Pieces(), "r.b PPP");
    }
}

TEST_F(BlockerKinds, ARingOfLinksEnds)
{
    // A hands on to B, B to C, C to D and D back to A, so there is no end to stop at. Once four
    // hits have filled the ring, the search for the next link must give up with null instead of
    // going round for ever.
    Draw(
        "A = permanent_connected_gauge_piece type=middle input=up output=right\nB = permanent_connected_gauge_piece type=middle input=left output=up\n"
        "C = permanent_connected_gauge_piece type=middle input=down output=left\nD = permanent_connected_gauge_piece type=middle input=right output=down\n"
        "DC\nAB");
    for (int hit = 0; hit < 4; ++hit) level->Hit(0, 0);
    EXPECT_FALSE(On<PermanentConnectedGaugePiece>(0)->GetCurrentHitPoint(*level));
}

// ---- collectors

TEST_F(BlockerKinds, LocksOfOneColourFillByTheirOrderAndEachPieceCountsOnce)
{
    for (const char* locks : {"25", "52"})
    {
        Draw(fmt::format("2 = collect_color_lock order=2 durability=2\n5 = collect_color_lock order=5 durability=2\n"
                         "E = collect_entity_lock entity=red durability=9\n{}EErrrg",
                         locks));
        const Ref<CollectColorLock> later(On<CollectColorLock>(locks[0] == '5' ? 0 : 1));
        // The green piece counts for neither colour lock, and both reds go to the lock of order 2
        // wherever it stands. The third red is the first to reach the later lock.
        for (const int x : {7, 4, 5}) level->Hit(x, 0);
        EXPECT_EQ(later->Durability(), 2) << locks;
        level->Hit(6, 0);
        EXPECT_EQ(later->Durability(), 1) << locks;
        // Entity locks don't share: three reds take three points from each, so 9 + 9 becomes 6 +
        // 6.
        EXPECT_EQ(On<CollectEntityLock>(2)->Durability() + On<CollectEntityLock>(3)->Durability(), 12);
        Frames(2);
        EXPECT_EQ(level->GetEntityCount(EntityIndex::COLLECT_COLOR_LOCK), 1);
    }
}

TEST_F(BlockerKinds, ALockOpensWhenItsLastPieceHasArrivedAlsoOnACopyMadeBefore)
{
    Draw("L = green, collect_color_lock size=2x1\nLyrrr", view);
    for (const int x : {2, 3, 4}) At(x).DestroyEntity(Layer::PIECE);
    EXPECT_EQ(view->collected, "2/0 1/1 0/2 ");
    // The durability is used up, but the collected pieces are still being shown. Until they arrive
    // the lock stays, and the extra hit doesn't harm the green piece in it.
    level->Hit(0, 0);
    Frames(2);
    EXPECT_TRUE(On<CollectColorLock>(1));

    const Ref<IPlayGameController> copy = level->Clone();
    copy->GetTile(0, 0)->ValidateEntities(*copy);
    EXPECT_EQ(copy->GetBoard().Count<IRect>(), 0);
    EXPECT_TRUE(On<CollectColorLock>(1));

    Frames(10);
    EXPECT_EQ(level->GetBoard().Count<IRect>(), 0);
    EXPECT_EQ(Pieces(), "gy...");
    EXPECT_FALSE(IsAnyTileHeld());
}

TEST_F(BlockerKinds, ALockThatWasSavedEmptyOpensAtTheStart)
{
    Draw("L = green, collect_color_lock durability=0\nrLgr\ngyrg", view);
    level->StartGame();
    Frames(30);
    EXPECT_FALSE(On<CollectColorLock>(1, 1));
}

TEST_F(BlockerKinds, WhatAKindCountsIsCopiedWithItsBoard)
{
    struct Count
    {
        int value = 7;
    };
    Draw("r");
    // A board makes the value with its default, 7, when first asked. A clone takes over the
    // current 1 and then counts apart, so its increment leaves the original alone. Loading drops
    // the value, and 7 comes back.
    level->GetBoard().Shared<Count>().value = 1;
    const Ref<IPlayGameController> copy = level->Clone();
    EXPECT_EQ(copy->GetBoard().Shared<Count>().value++, 1);
    EXPECT_EQ(level->GetBoard().Shared<Count>().value, 1);
    LevelSketch::Load(*level, "goal red 1\nr");
    EXPECT_EQ(level->GetBoard().Shared<Count>().value, 7);
}

TEST_F(BlockerKinds, EatersSwallowWhatLiesAboveThemInTheirColour)
{
    Draw("E = eat_color_piece\nF = fill_color_piece\nL = red, blocker_lock\nrgLrr\nEEEFb");
    const auto validate = [&]
    {
        for (Tile* tile : level->Tiles()) tile->ValidateEntities(*level);
    };
    validate();
    // Validating the tiles is what makes the pieces eat. The green one has another colour, the red
    // at x 2 is locked and the one at x 4 lies above a normal piece, so these stay.
    EXPECT_EQ(Pieces(), ".gr.r L..Fb");
    EXPECT_EQ(At(0).GetColor(), ColorIndex(0));
    for (int more = 0; more < 2; ++more)
    {
        At(3, 1).SetEntity(New<NormalPiece>(ColorIndex(0)));
        validate();
    }
    EXPECT_FALSE(At(3).Piece() || At(4, 1).Piece());
}

// ---- in the editor

TEST_F(BlockerKinds, ChainsAreDraggedAndErasedAsAWhole)
{
    const auto edited = New<EditedLevel>(*game, 4, 2);
    Tile& middle = *edited->GetTile(1, 0);
    edited->Drag(*New<PermanentConnectedGaugePiece>(), {{0, 0}, {1, 0}, {1, 1}});
    const auto& link = *middle.GetEntity<PermanentConnectedGaugePiece>();
    EXPECT_TRUE(link.Type() == PathType::MIDDLE && link.Input() == Direction::LEFT && link.Output() == Direction::UP);

    // Dragging a panel over another adds its direction, and the repeated UP counts once. The tile
    // at (3, 0) has no link and gets no panel.
    for (const Direction direction : {Direction::UP, Direction::LEFT, Direction::UP})
        edited->Drag(*New<GaugeAddonLineAttackPanel>(std::vector{direction}), {{1, 0}, {3, 0}});
    auto& panel = *middle.GetEntity<GaugeAddonLineAttackPanel>();
    EXPECT_EQ(panel.Directions(), (std::vector{Direction::UP, Direction::LEFT}));
    EXPECT_FALSE(panel.OnWheelScrollCombination(*edited, middle, 1, 'q'));
    EXPECT_TRUE(panel.OnWheelScrollCombination(*edited, middle, -1, 'q'));
    EXPECT_EQ(edited->GetEntityCount(EntityIndex::PERMANENT_GAUGE_ADDON_PANEL), 1);

    // Erasing one link takes the whole chain and the panel, and leaves normal pieces on its three
    // tiles.
    New<PermanentConnectedGaugePiece>()->UndoApply(*edited, *edited->GetTile(1, 1));
    EXPECT_EQ(edited->GetEntityCount(EntityIndex::NORMAL_PIECE), 3);
    EXPECT_EQ(middle.Entities().size(), 1u);
}

TEST_F(BlockerKinds, ALockIsDraggedAndABlockerKeepsTheGroupThatItIsPaintedOver)
{
    const auto edited = New<EditedLevel>(*game, 4, 3);
    // The lock spans the rectangle around the dragged tiles, x 1 to 3 and y 1 to 2, so it also
    // covers (3, 1), which the drag never touched.
    edited->Drag(*New<CollectColorLock>(5, ColorIndex(1)), {{3, 2}, {2, 2}, {1, 2}, {1, 1}});
    Tile& root = *edited->GetTile(1, 1);
    auto& lock = *edited->GetTile(3, 1)->GetEntity<CollectColorLock>();
    EXPECT_TRUE(lock.IsRootTile(root) && lock.Width() == 3 && lock.Height() == 2);
    for (const int key : {'x', 'w'}) lock.OnWheelScrollCombination(*edited, root, -9, key);
    EXPECT_TRUE(lock.Durability() == 1 && lock.Order() == 0);

    edited->Drag(*New<GroupBlockerPiece>(), {{1, 1}});
    root.Piece()->OnWheelScrollCombination(*edited, root, 4, 't');
    // Painting over brings the new durability of 3 but keeps the group 4 that was scrolled in.
    edited->Drag(*New<GroupBlockerPiece>(3), {{1, 1}});
    EXPECT_TRUE(root.GetEntity<GroupBlockerPiece>()->Group() == 4 && root.GetEntity<GroupBlockerPiece>()->Durability() == 3);
}

}
