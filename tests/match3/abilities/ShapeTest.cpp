/*
 * Pins down which tiles each clearing ability hits, and in what order. Shapes runs every ability
 * from the centre of its own board and sets the hit pictures side by side, so one expected string
 * holds the same row of several boards. The last test asks abilities for their tiles without
 * running them, to see what happens at the edges of a small board.
 */
#include "tests/match3/abilities/SpecialLevel.h"

#include <gtest/gtest.h>

using namespace Engine;

namespace Gildrake
{

/// The tiles that each ability hits from the middle of a board of its own, in their order.
static std::vector<std::string> Shapes(std::vector<Ref<Ability>> abilities)
{
    std::vector<std::string> pictures;
    for (const Ref<Ability>& ability : abilities)
    {
        // A new game and level for each ability, so that the numbering starts at 1 and no gap from
        // an earlier one is met.
        auto game = New<SpecialGame>();
        auto level = New<SpecialLevel>(*game, nullptr, 1);
        level->Load(std::vector<std::string>(7, "abcdeab"));
        // No view was given, so the hits are complete when Start returns and can be read at once.
        ability->Run(*level, {level->GetTile(3, 3)}).Start();
        pictures.push_back(level->HitPicture());
    }
    return SideBySide(pictures);
}

TEST(Shapes, EveryClearHasItsTilesAndTheirOrder)
{
    // The abilities stand from left to right in the order of the list. The first, a line made with
    // false, leaves out its own tile and counts 1 to 3 upwards, then 4 to 6 downwards. The cross
    // made with true starts on its own tile and adds four arms of three, 13 hits, so it ends at d.
    EXPECT_EQ(Shapes({New<RemoveLineAbility>(LineDirection::VERTICAL, false), New<RemoveCrossAbility>(true), New<RemoveWideCrossAbility>(),
                      New<RemoveDiagonalCrossAbility>(ColorIndex()), New<RemoveWideDiagonalCrossAbility>(ColorIndex()),
                      New<RemoveLineAndDiagonalCrossAbility>(ColorIndex(), FlagLineDirection::HORIZONTAL)}),
              (std::vector<std::string>{
                  "...3...  ...4...  ..rmv..  c.....6  ci...g6  c.....6", "...2...  ...3...  ..qlu..  .b...5.  lbh.f5x  .b...5.",
                  "...1...  ...2...  a98kbcd  ..a.4..  .kae4w.  ..a.4..", ".......  a981bcd  4321567  .......  ..jdt..  fed.ghi",
                  "...4...  ...5...  gfenhij  ..1.7..  .m1o7u.  ..1.7..", "...5...  ...6...  ..sow..  .2...8.  n2p.r8v  .2...8.",
                  "...6...  ...7...  ..tpx..  3.....9  3q...s9  3.....9"}));
    // Here true makes the short cross leave out its centre, unlike the cross above. The rhombus of
    // 2 has 13 tiles with true. With false it has 21, a five by five square without its corners.
    // The last shape is the whole board without its corners, 45 tiles, and ends at J.
    EXPECT_EQ(Shapes({New<RemoveLineAndCrossAbility>(), New<RemoveShortCrossAbility>(true), New<RemoveShortDiagonalAbility>(),
                      New<RemoveRhombusBombAbility>(2, true), New<RemoveRhombusBombAbility>(2, false),
                      New<RemoveAroundAbility>(3, TileSearchUtility::ExcludeVertices)}),
              (std::vector<std::string>{
                  "p..4..j  .......  .......  .......  .......  .cjqxE.", ".o.3.i.  .......  .8...4.  ...d...  ..jkl..  5bipwDJ",
                  "..n2h..  ...1...  ..7.3..  ..abc..  .efghi.  4ahovCI", "a981bcd  ..3.4..  .......  .67189.  .ab1cd.  39gnuBH",
                  "..e5k..  ...2...  ..1.5..  ..345..  .56789.  28fmtAG", ".f.6.l.  .......  .2...6.  ...2...  ..234..  17elszF",
                  "g..7..m  .......  .......  .......  .......  .6dkry."}));
    // The first shape is a four by four square without its inner two by two block, 12 tiles,
    // numbered from 1 to c column by column. The last one starts on its own tile and runs left to
    // the edge.
    EXPECT_EQ(Shapes({New<RemoveAroundRectAbility>(2, 2, 2, 2, 1, TileSearchUtility::ExcludeCenter), New<RemoveSquareAbility>(),
                      New<RemoveRhombusBombWithSpreadAbility>(ColorIndex(), 2, false, true), New<RemoveWideCrossWithSpreadAbility>(),
                      New<HitDirectionalAbility>(Direction::LEFT, true)}),
              (std::vector<std::string>{".......  .......  .......  ..omq..  .......", ".......  .......  ..cjd..  ..nlp..  .......",
                                        ".468c..  ..683..  .89iab.  765kefg  .......", ".3..b..  ..512..  .fe1gh.  4321bcd  4321...",
                                        ".2..a..  ..794..  .45k67.  a98rhij  .......", ".1579..  .......  ..2l3..  ..usw..  .......",
                                        ".......  .......  .......  ..vtx..  ......."}));
}

TEST(Shapes, LinesEndAtTheEdge)
{
    auto game = New<SpecialGame>();
    auto level = New<SpecialLevel>(*game, nullptr, 1);
    level->Load({"ab#cd", "cdabc"});
    RemoveLineAbility line(LineDirection::HORIZONTAL, false), none(LineDirection::RANDOM, true);
    RemoveShortCrossAbility cross(true);
    const auto at = [&](int x, int y) { return level->GetTile(x, y); };
    // Nothing lies to the left of x = 0, so just the right arm remains. It passes over the # at
    // (2, 1) and includes that tile.
    EXPECT_EQ(line.GetAffectedTiles(*level, {at(0, 1)}), (std::vector<Tile*>{at(1, 1), at(2, 1), at(3, 1), at(4, 1)}));
    // With a random direction no arm is returned here, only the ability's own tile, which true
    // includes.
    EXPECT_EQ(none.GetAffectedTiles(*level, {at(0, 1)}), (std::vector<Tile*>{at(0, 1)}));
    // In the corner two of the four neighbours are off the board, and they are left out rather
    // than returned as null.
    EXPECT_EQ(cross.GetAffectedTiles(*level, {at(0, 0)}), (std::vector<Tile*>{at(0, 1), at(1, 0)}));
    // The short cross starts from one tile and refuses two.
    EXPECT_FALSE(cross.CanUseAbility(*level, {at(0, 0), at(1, 0)}));
}

}
