/*
 * Pins down how the blocker kinds react to hits: how they wear, when they leave the board, what
 * they throw out and how goals count them. Tests draw a small board as text, hit its tiles and
 * read back the durability, where -1 means that no piece with durability is there, or what remains
 * of the first goal. Columns count from the left and rows from the bottom. Frames pass through the
 * fixture's waits, so hits made without one fall into the same frame.
 */
#include "game/rules/abilities/PlayBoosters.h"
#include "game/rules/blockers/CustomChangeColorBlockerPiece.h"
#include "game/rules/blockers/CustomDestroyWithMovableBlockerPiece.h"
#include "game/rules/blockers/CustomMovableSpecialBlockerPiece.h"
#include "game/rules/blockers/CustomPermanentRechargeableBlockerPiece.h"
#include "tests/game/rules/BlockerTest.h"

namespace Custom
{

namespace
{

using BlockerFamily = BlockerTest;

TEST_F(BlockerFamily, EachAnswersHitsAndSplashesInItsOwnWay)
{
    // The four answers are to a direct hit and to match, rainbow and line splashes from beside. An
    // egg with durability 2, for instance, is worn by the direct hit and ignores the splashes. The
    // piece beside is red, which is why the red biscuit answers a match and the blue one does not.
    const std::pair<const char*, Answers> rows[] = {
        {"waffle durability=2", {Worn, Worn, Worn, None}},
        {"waffle durability=1", {Broken, Broken, Broken, None}},
        {"egg durability=2", {Worn, None, None, None}},
        {"biscuit color=red", {Broken, {true, true, false}, {true, true, false}, None}},
        {"biscuit color=blue", {Broken, None, None, None}},
        {"donut durability=2", {Worn, {true, false, false}, {true, false, false}, None}},
        {"muffin durability=2", {Worn, Worn, Worn, Stopped}},
        {"muffin durability=1", {Broken, Stopped, Stopped, Stopped}},
        {"stand isActive=false", {Broken, Broken, Broken, None}},
        {"stand isActive=true", {Stopped, None, None, None}},
        {"toaster", {Worn, Worn, Worn, None}},
        {"pretzel", {Worn, Worn, Worn, None}},
        {"cup", {Worn, Worn, Worn, None}},
        {"oven", {Worn, Worn, Worn, None}},
        {"special-oven", {Worn, None, None, None}},
        {"house size=2x2", {Worn, None, None, None}},
        {"volcano size=2x2", {Worn, Worn, Worn, None}},
        {"big-oven size=2x2", {Worn, Worn, Worn, None}},
        {"donut-box", {Worn, Worn, Worn, None}},
    };
    for (const auto& [words, answers] : rows) ExpectAnswers(words, answers);
    EXPECT_EQ(New<CustomMovableSpecialBlockerPiece>(1)->CheckHitNonSpecial().ToString(), Stopped.ToString());
}

TEST_F(BlockerFamily, ABlastWearsARectangleDownOnceAndAHammerOnEachTile)
{
    for (const char* words : {"house size=2x2", "big-oven size=2x2"})
    {
        LoadOne(words);
        // Each ability object is shared by the tiles it hits, and its kind decides how they count:
        // four tiles under the blast leave 4, then three under the hammer take 4 down to 1.
        const Ref<Ability> blast = New<RemoveSquareAbility>(), hammer = New<HitOneTileAbility>(false, HitType::ABILITY);
        // The remainder and quotient walk the rectangle as (0,0), (1,0), (0,1), (1,1).
        for (int i = 0; i < 4; ++i) Hit(i % 2, i / 2, blast);
        EXPECT_EQ(Left(0, 0), 4) << words;
        for (int i = 0; i < 3; ++i) Hit(i % 2, i / 2, hammer);
        EXPECT_EQ(Left(0, 0), 1) << words;
    }
}

TEST_F(BlockerFamily, APretzelStopsEveryLineThatHitsIt)
{
    Load("goal any 99\nK = pretzel\nW = egg durability=3\nrWKWg\n");
    // The red piece on the left becomes a horizontal line piece. Its run wears the first egg from
    // 3 to 2 and the pretzel to 1, and the egg behind the pretzel keeps its 3.
    At(0, 0).AddOrUpdateEntity(New<CustomLinePiece>(LineDirection::HORIZONTAL));
    Hit(0, 0);
    Wait(60);
    EXPECT_EQ((std::array{Left(1, 0), Left(2, 0), Left(3, 0)}), (std::array{2, 1, 3}));
}

TEST_F(BlockerFamily, CupsTakeOneHitAFrameAndGoWithTheLastOfTheirGroup)
{
    Load("goal cup\nK = cup\nO = cup group=1\nKKO\n");
    // These go to the tile directly because the fixture's Hit lets two frames pass: two hits
    // within one frame must take off just one.
    At(0, 0).Hit(*level, HitType::ABILITY, nullptr).Start();
    At(0, 0).Hit(*level, HitType::ABILITY, nullptr).Start();
    EXPECT_EQ(Left(0, 0), 1);
    Wait(1);
    Hit(0, 0);
    Hit(1, 0);
    // The emptied cup stays at 0 as long as the other of its group has one left. The next hit
    // empties that one and both leave, while the cup of group 1 keeps its 2.
    EXPECT_EQ(Left(0, 0), 0);
    Hit(1, 0);
    EXPECT_EQ((std::array{Left(0, 0), Left(1, 0), Left(2, 0)}), (std::array{-1, -1, 2}));
    EXPECT_EQ(Remain(), 1);
}

TEST_F(BlockerFamily, OnlyABoosterGetsUnderAClosedDome)
{
    LoadOne("stand isActive=true");
    Hit(0, 0);
    EXPECT_EQ(Left(0, 0), 1);
    Hit(0, 0, New<CustomPlayBoosterHammerAbility>(false));
    EXPECT_EQ(Left(0, 0), -1);
}

TEST_F(BlockerFamily, SticksGoRoundTheirFourColours)
{
    LoadOne("sticks color=yellow size=2x2");
    auto& sticks = *At(0, 0).GetEntity<CustomChangeColorBlockerPiece>();
    for (const ColorIndex next : {CustomColorIndex::GREEN, CustomColorIndex::RED, CustomColorIndex::BLUE, CustomColorIndex::YELLOW})
    {
        EXPECT_TRUE(sticks.OnChangeTurn(*level));
        EXPECT_EQ(sticks.Color(), next);
    }
    // Purple is outside the cycle, so the turn reports false.
    sticks.SetColor(CustomColorIndex::PURPLE);
    EXPECT_FALSE(sticks.OnChangeTurn(*level));
    // The colour is drawn at random, hence twenty tries. The level has six colours, but the value
    // drawn may not exceed that of blue.
    for (int i = 0; i < 20; ++i)
    {
        sticks.SetColor(ColorIndex::RANDOM);
        sticks.OnCreateInGame(*level);
        EXPECT_LE(sticks.Color().Value(), CustomColorIndex::BLUE.Value());
    }
}

TEST_F(BlockerFamily, OvensStayAndFlossMachinesGoWithTheLastHit)
{
    Load("goal oven 2\ngoal any 9\nK = oven\nKK\n");
    // Hits tiles 0, 1 and 0 again: the goal of 2 is met and the extra hit does not take it below
    // 0. Both ovens remain and answer further hits with PREVENT.
    for (int i = 0; i < 3; ++i) Hit(i % 2, 0);
    EXPECT_EQ(Remain(), 0);
    EXPECT_EQ(At(0, 0).Piece()->Hit(*level, At(0, 0), HitType::ABILITY, nullptr), HitResult::PREVENT);

    Load("goal special-oven 2\ngoal any 9\nK = special-oven\nO = oven\nKKO\n");
    Hit(0, 0);
    EXPECT_TRUE(At(0, 0).Piece() && At(1, 0).Piece());
    // This hit meets the goal, and both special ovens go with it, even the one at x = 1 that was
    // not hit; the plain oven stays.
    Hit(0, 0);
    EXPECT_TRUE(!At(0, 0).Piece() && !At(1, 0).Piece() && At(2, 0).Piece());
    EXPECT_EQ(Remain(), 0);

    Load("goal special-oven 5\ngoal any 9\nK = special-oven\nKK\n");
    At(0, 0).HitInfinite(*level, HitType::INFINITE, nullptr).Start();
    Wait(2);
    EXPECT_TRUE(At(0, 0).Piece() && At(1, 0).Piece());
    EXPECT_EQ(Remain(), 4) << "a cannon ball is one hit to it";

    Load("goal any 9\nU = slush\nUr\n");
    At(0, 0).HitInfinite(*level, HitType::INFINITE, nullptr).Start();
    Wait(2);
    EXPECT_FALSE(At(0, 0).Piece()) << "the first hit fills a slush, and the next breaks it";
}

TEST_F(BlockerFamily, ABigOvenGivesFiveOnce)
{
    // The quote marks are tiles covered by the same piece, so a hit at (1, 1) reaches it too.
    Load("goal big-oven 12\nK = big-oven durability=2\n\"\"\nK\"\n");
    Hit(0, 0);
    EXPECT_EQ(Remain(), 12);
    // These use up the last durability, which takes 5 off the goal, 12 to 7; the hits beyond that
    // add nothing.
    for (int i = 0; i < 3; ++i) Hit(1, 1);
    EXPECT_EQ(Remain(), 7);
    EXPECT_TRUE(At(0, 0).GetEntity<CustomPermanentRechargeableBlockerPiece>()->IsExpired());
}

TEST_F(BlockerFamily, SpawnersLeaveWhatTheyHold)
{
    const struct
    {
        const char *words, *left;
        int count;
    } rows[] = {{"donut-box", "donut durability=2", 3},
                {"chocolate-box", "chocolate durability=2", 7},
                {"pie", "pie-slice durability=2", 4},
                {"pie-slice", "blueberry durability=2", 9},
                {"fountain", "special-sugar durability=2", 9}};
    for (const auto& row : rows)
    {
        // Durability 1 lets a single hit open the spawner, while the things it leaves are counted
        // at durability 2.
        Load(fmt::format("goal any 999\nK = {} durability=1\nrygbp\ngbpry\nprygb\nyKbpr\nbpryg\n", row.words));
        Hit(1, 1);
        Wait(300);
        EXPECT_EQ(Count(row.left), row.count) << row.words;
    }
}

TEST_F(BlockerFamily, AGoalCountsWhatSpawnersWillThrow)
{
    Load("goal donut\nB = donut-box\nD = donut\nC = chocolate-box\n\"\"B\nC\"D\n");
    // One donut lies on the board and the donut box holds three, as in the test above: 1 + 3 = 4.
    // The chocolate box adds none.
    EXPECT_EQ(Remain(), 4);
}

}

}
