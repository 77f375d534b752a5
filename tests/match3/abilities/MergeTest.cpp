/*
 * Merges pairs of special pieces on a seven by seven board and compares the order of the hits and
 * the remaining board with drawn pictures. Each table entry names a pair, the loop builds a fresh
 * game and level for it, and the merge is executed directly on the two tiles. There is no view and
 * the board is not settled afterwards, so gaps stay visible as dots.
 */
#include "tests/match3/abilities/SpecialLevel.h"

#include <gtest/gtest.h>

using namespace Engine;

namespace Gildrake
{

/// Both pieces stand in the middle row, the first one on the left, and the merge happens on the second.
TEST(Merge, EveryPairOfSpecialPieces)
{
    const struct
    {
        const char* pair;
        // The top row comes first, with hits on the left and the board on the right. In HV the
        // middle row reads 21..345: the line runs left from the merge, then right, then 6 to 8 go
        // up and 9 to b go down. The two dots are the merged pieces, which vanish without a noted
        // hit. RR ends at L, the 47th sign, which is all 49 tiles but those two.
        std::vector<std::string> hitsAndBoard; // which tile was hit when, and what is left
    } table[] = {
        {"HV",
         {"...8...  abc.bca", "...7...  cda.dac", "...6...  abc.bca", "21..345  .......", "...9...  abc.bca", "...a...  cda.dac",
          "...b...  abc.bca"}},
        {"HB",
         {"..mko..  ab...ca", "..ljn..  cd...ac", "543icde  .......", "21..9ab  .......", "876pfgh  .......", "..squ..  cd...ac",
          "..trv..  ab...ca"}},
        {"BB",
         {".ciovC.  a.....a", "5bhnuBH  .......", "4agmtAG  .......", "39..szF  .......", "28flryE  .......", "17ekqxD  .......",
          ".6djpw.  a.....a"}},
        {"aR",
         {"g..h..i  .bc.bc.", "..e..f.  cd.cd.c", "b..c..d  .bc.bc.", "..9..a.  cd..d.c", "6..7..8  .bc.bc.", "..4..5.  cd.cd.c",
          "1..2..3  .bc.bc."}},
        {"HR",
         {"FKbGJfI  .......", "uBACDEm  .......", "txawyez  .......", "qp.orsl  .......", "gh9jidk  .......", "v.8H.cn  .d..d..",
          "1236457  ......."}},
        {"BR",
         {"KFGLIJM  .......", "yzEtBHD  .......", "wxrAsvC  .......", "kl.qnup  .......", "jefmhio  .......", "45d9agc  .......",
          "123678b  ......."}},
        {"FR",
         {"v8.x..z  ..c.bc.", "korswt.  ......c", "l.ancmp  .b.....", ".q.hej.  c.....c", "b4.d.2f  ..c.b..", ".u76i9A  c......",
          "1y.3.g5  ..c.b.."}},
        {"RR",
         {"FGHIJKL  .......", "yzABCDE  .......", "rstuvwx  .......", "mn..opq  .......", "fghijkl  .......", "89abcde  .......",
          "1234567  ......."}},
        {"HF",
         {".......  abcabca", ".456789  c......", "...1...  abc.bca", "....3..  cd...ac", "...2...  abc.bca", ".......  cdacdac",
          ".......  abcabca"}},
        {"BF",
         {"....cde  abca...", "...9a4b  cda....", "...1678  abc....", "....35.  cd....c", "...2...  abc.bca", ".......  cdacdac",
          ".......  abcabca"}},
        {"FF",
         {"....4..  abca.ca", "....5..  cdac.ac", "...1...  abc.bca", "....3..  cd...ac", "...2...  abc.bca", "......6  cdacda.",
          ".......  abcabca"}},
    };
    for (const auto& [pair, hitsAndBoard] : table)
    {
        SCOPED_TRACE(pair);
        // Fly-away pieces choose their targets by data that outlives a level, so a pair must not
        // start with what the pair before it left.
        DynamicFlyAwayAttackStrategy::ResetCachedData();
        auto game = New<SpecialGame>();
        auto level = New<SpecialLevel>(*game, nullptr, 1);
        level->Load({"abcabca", "cdacdac", "abcabca", "cdacdac", "abcabca", "cdacdac", "abcabca"});
        // The letters of the pair go to (2, 3) and (3, 3). A small letter gives a normal piece of
        // colour 0.
        Tile &first = level->Put(2, 3, pair[0]), &second = level->Put(3, 3, pair[1]);
        MergeCondition::Generate(*level, &first, &second)->Execute(*level, 0);

        EXPECT_EQ(SideBySide({level->HitPicture(), level->Picture()}), hitsAndBoard);
    }
}

}
