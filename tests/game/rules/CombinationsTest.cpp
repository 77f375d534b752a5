/*
 * Compares what special pieces and play boosters hit with pictures of the whole board. The left
 * half of a picture has stars for hits, the right half shows what is left, with dots for empty
 * tiles. Field draws a board of seven by seven with a fixed seed and puts pieces into its middle
 * row, where a merge or a tap sets them off. The play boosters work on a board of five by five,
 * with and without a view, and the outcome must be the same.
 */
#include "engine/core/Random.h"
#include "game/rules/abilities/PlayBoosters.h"
#include "game/rules/overlays/CustomSpread.h"
#include "match3/matching/MergeCondition.h"
#include "tests/game/rules/DrawnLevel.h"

#include <gtest/gtest.h>

namespace Custom
{

namespace
{

/// Stars where something was hit, beside what is left of the board.
std::vector<std::string> HitsAndBoard(const DrawnLevel& level)
{
    // Whatever sign HitPicture has for a hit becomes a star. Dots and line ends stay, so the rows
    // still match those of Picture beside them.
    std::string hits = level.HitPicture();
    for (char& sign : hits)
        if (sign != '.' && sign != '\n') sign = '*';
    return SideBySide({hits, level.Picture()});
}

/// A board on which flyers look for e, with special pieces in its middle row.
struct Field
{
    Ref<CustomGameInitializer> game = New<CustomGameInitializer>();
    Ref<DrawnLevel> level = New<DrawnLevel>(*game);

    // In the default rows e stands at both ends of the top row and at x 5 in the second, which
    // makes three targets. The seed is set before drawing, so that random choices repeat from run
    // to run.
    explicit Field(std::string top = "ebcabce", std::string second = "cdacdec")
    {
        Random::SetSeed(1);
        level->Draw({top, second, "abcabca", "cdacdac", "abcabca", "cdacdac", "abcabca"}, DrawnLevel::PieceOf('e'));
        level->Update();
    }
    // The y of 3 is the middle of seven rows, so the caller chooses just the column. The tile is
    // returned to be merged or hit.
    Tile& Put(int x, char piece)
    {
        Tile& tile = *level->GetTile(x, 3);
        tile.SetEntity(DrawnLevel::PieceOf(piece));
        return tile;
    }
};

}

/// The first piece stands left of the middle, the second one in it, where the merge happens.
TEST(Combinations, OfEveryPair)
{
    // The pair's own tiles, x 2 and 3 in the middle row, end up empty, though some have no star,
    // as the merge uses the pieces up. In BF the neighbours of the merge are hit, and the bomb
    // goes off at the e at x 5, y 5. It reaches two tiles each way without the corners and is cut
    // off by the edge, hence stars from x 3 to 6 in the upper rows. FF finds three targets, so no
    // e is left.
    const struct
    {
        const char* pair;
        std::vector<std::string> hitsAndBoard;
    } table[] = {
        {"HV",
         {"...*...  ebc.bce", "...*...  cda.dec", "...*...  abc.bca", "**..***  .......", "...*...  abc.bca", "...*...  cda.dac",
          "...*...  abc.bca"}},
        {"HB",
         {"..***..  eb...ce", "..***..  cd...ec", "*******  .......", "**..***  .......", "*******  .......", "..***..  cd...ac",
          "..***..  ab...ca"}},
        {"BB",
         {".*****.  e.....e", "*******  .......", "*******  .......", "**..***  .......", "*******  .......", "*******  .......",
          ".*****.  a.....a"}},
        {"aR",
         {"...*...  ebc.bce", "..*....  cd.cdec", "*..*..*  .bc.bc.", "..*..*.  cd..d.c", "*..*..*  .bc.bc.", "..*..*.  cd.cd.c",
          "*..*..*  .bc.bc."}},
        {"HR",
         {"*.**.**  .b..b..", "*******  .......", "*******  .......", "**.****  .......", "*******  .......", "*******  .......",
          "*******  ......."}},
        {"BR",
         {"*******  .......", "*******  .......", "*******  .......", "**.****  .......", "*******  .......", "*******  .......",
          "*******  ......."}},
        {"RR",
         {"*******  .......", "*******  .......", "*******  .......", "**..***  .......", "*******  .......", "*******  .......",
          "*******  ......."}},
        {"HF",
         {"*******  .......", ".......  cdacdec", "...*...  abc.bca", "....*..  cd...ac", "...*...  abc.bca", ".......  cdacdac",
          ".......  abcabca"}},
        {"BF",
         {"...****  ebc....", "...****  cda....", "...****  abc....", "....***  cd.....", "...*...  abc.bca", ".......  cdacdac",
          ".......  abcabca"}},
        {"FF",
         {"*.....*  .bcabc.", ".....*.  cdacd.c", "...*...  abc.bca", "....*..  cd...ac", "...*...  abc.bca", ".......  cdacdac",
          ".......  abcabca"}},
    };
    for (const auto& [pair, hitsAndBoard] : table)
    {
        SCOPED_TRACE(pair);
        // A new board with the same seed for each pair, so that no case meets the holes of the one
        // before.
        Field field;
        Tile &first = field.Put(2, pair[0]), &second = field.Put(3, pair[1]);
        MergeCondition::Generate(*field.level, &first, &second)->Execute(*field.level, 0);
        EXPECT_EQ(HitsAndBoard(*field.level), hitsAndBoard);
    }
}

/// As many flyers leave as pieces had the rainbow's colour, and find all that is wanted.
TEST(Combinations, OfARainbowAndAFlyAwayPiece)
{
    Field field;
    Tile &flyAway = field.Put(2, 'F'), &rainbow = field.Put(3, 'R');
    MergeCondition::Generate(*field.level, &flyAway, &rainbow)->Execute(*field.level, 0);
    // No c may be left, the colour the rainbow took, and no e, which the flyers look for.
    const std::string left = field.level->Picture();
    EXPECT_EQ(left.find_first_of("ce"), left.npos) << left;
}

/// Each alone, set off by a tap.
TEST(Combinations, OfOnePiece)
{
    // The tap hits the piece's own tile too, so it has a star here. B reaches two tiles each way
    // without the corners, E the same square with them. F hits its four neighbours and the e in
    // the top right corner, and R takes every a.
    const struct
    {
        char piece;
        std::vector<std::string> hitsAndBoard;
    } table[] = {
        {'H',
         {".......  abcabce", ".......  cdacdac", ".......  abcabca", "*******  .......", ".......  abcabca", ".......  cdacdac",
          ".......  abcabca"}},
        {'V',
         {"...*...  abc.bce", "...*...  cda.dac", "...*...  abc.bca", "...*...  cda.dac", "...*...  abc.bca", "...*...  cda.dac",
          "...*...  abc.bca"}},
        {'B',
         {".......  abcabce", "..***..  cd...ac", ".*****.  a.....a", ".*****.  c.....c", ".*****.  a.....a", "..***..  cd...ac",
          ".......  abcabca"}},
        {'F',
         {"......*  abcabc.", ".......  cdacdac", "...*...  abc.bca", "..***..  cd...ac", "...*...  abc.bca", ".......  cdacdac",
          ".......  abcabca"}},
        {'R',
         {"*..*...  .bc.bce", "..*..*.  cd.cd.c", "*..*..*  .bc.bc.", "..**.*.  cd..d.c", "*..*..*  .bc.bc.", "..*..*.  cd.cd.c",
          "*..*..*  .bc.bc."}},
        {'E',
         {".......  abcabce", ".*****.  c.....c", ".*****.  a.....a", ".*****.  c.....c", ".*****.  a.....a", ".*****.  c.....c",
          ".......  abcabca"}},
    };
    for (const auto& [piece, hitsAndBoard] : table)
    {
        SCOPED_TRACE(piece);
        // These rows hold a single e, at the end of the top row, so the flyer has one place to go.
        Field field("abcabce", "cdacdac");
        field.Put(3, piece).Hit(*field.level, HitType::SINGLE_TOUCH_ACTIVATION, nullptr).Start();
        EXPECT_EQ(HitsAndBoard(*field.level), hitsAndBoard);
    }
}

TEST(PlayBoosters, HitWhatThePlayerPointsAt)
{
    // The target is x 1, y 2, in the middle row. The mini bomb is made with 1 and reaches one tile
    // each way, corners included: x 0 to 2, y 1 to 3.
    const struct
    {
        const char* name;
        Ref<Ability> booster;
        std::vector<std::string> hitsAndBoard;
    } table[] = {
        {"hammer",
         New<CustomPlayBoosterHammerAbility>(false),
         {".....  abcab", ".....  cdacd", ".*...  a.cab", ".....  cdacd", ".....  abcab"}},
        {"row",
         New<CustomPlayBoosterLineAbility>(LineDirection::HORIZONTAL),
         {".....  abcab", ".....  cdacd", "*****  .....", ".....  cdacd", ".....  abcab"}},
        {"column",
         New<CustomPlayBoosterLineAbility>(LineDirection::VERTICAL),
         {".*...  a.cab", ".*...  c.acd", ".*...  a.cab", ".*...  c.acd", ".*...  a.cab"}},
        {"bomb",
         New<CustomPlayBoosterMiniBombAbility>(1),
         {".....  abcab", "***..  ...cd", "***..  ...ab", "***..  ...cd", ".....  abcab"}},
    };
    for (const auto& [name, booster, hitsAndBoard] : table)
        for (const bool hasView : {false, true})
        {
            // The same booster object serves both rounds, so nothing of the first run may linger
            // in it.
            SCOPED_TRACE(fmt::format("{}, {}", name, hasView ? "shown" : "simulated"));
            auto game = New<CustomGameInitializer>();
            // Made in both rounds but handed over in one. It is declared before the level, so it
            // is destroyed after it.
            auto view = New<InstantView>();
            auto level = New<DrawnLevel>(*game, hasView ? Ptr<IPlayGameView>(*view) : nullptr);
            level->Draw({"abcab", "cdacd", "abcab", "cdacd", "abcab"});
            Tile* target = level->GetTile(1, 2);
            ASSERT_TRUE(booster->CanUseAbility(*level, {target}));
            booster->Run(*level, {target}).Start();
            EXPECT_EQ(HitsAndBoard(*level), hitsAndBoard);
            EXPECT_FALSE(target->IsLocked());
        }
}

/// The same hammer serves all levels, but leaves spread only where a level asks for it.
TEST(PlayBoosters, SpreadWhereTheLevelAsksForIt)
{
    auto hammer = New<CustomPlayBoosterHammerAbility>(false);
    auto game = New<CustomGameInitializer>();
    // The level that wants spread comes first, so the second round shows that the hammer decides
    // anew and does not keep its earlier answer.
    for (const bool isWanted : {true, false})
    {
        auto level = New<DrawnLevel>(*game);
        level->Draw({"abc"}, isWanted ? Ref<Entity>(New<CustomSpread>()) : New<CustomNormalPiece>(ColorIndex::ALL));
        hammer->Run(*level, {level->GetTile(1, 0)}).Start();
        EXPECT_EQ(hammer->HasSpread(), isWanted);
    }
    // With no target tile the hammer has to refuse.
    EXPECT_FALSE(hammer->CanUseAbility(*New<DrawnLevel>(*game), {}));
}

}
