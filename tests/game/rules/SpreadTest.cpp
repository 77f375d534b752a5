/*
 * Checks the abilities that throw shades, pieces or treasures onto other tiles: which tiles they
 * choose, when they reserve them and what they do when there is no room. A test draws a board,
 * starts an ability from tile (0, 0), lets frames pass with Wait() and looks at the tiles or the
 * picture. PieceCount() tells how many throws still have no tile. Draw() ends the level before it,
 * so one test can go through several boards.
 */
#include "game/rules/abilities/SpreadAbilities.h"
#include "game/rules/treasures/CustomTreasurePiece.h"
#include "match3/gimmicks/ShadesAndPanels.h"
#include "tests/game/rules/DrawnLevel.h"

#include <gtest/gtest.h>

namespace Custom
{

namespace
{

/// Throws shades in the order of the board.
class ShadeSpread : public CustomAbstractSpreadEntityAbility
{
    ABILITY(ShadeSpread)

public:
    explicit ShadeSpread(int count) : CustomAbstractSpreadEntityAbility(count, New<NormalShade>(), {}, 30) {}

protected:
    // Leaves the candidates as they come, so that the test can tell beforehand which tile each
    // throw will get.
    std::vector<Tile*> SetCandidateOrder(std::vector<Tile*> candidates, IPlayGameController&) override { return candidates; }
};

// There is no level until Draw() is called, so End() has to cope with none. The game and the view
// are declared before the level that is built on them, and so are destroyed after it.
class Spreads : public testing::Test
{
protected:
    ~Spreads() override { End(); }
    void End()
    {
        if (level) level->DestroySelf();
    }
    void Draw(const std::vector<std::string>& rows)
    {
        End();
        level = New<DrawnLevel>(*game, *view);
        level->Draw(rows);
        level->StartGame();
        level->Settle();
    }
    void Wait(float seconds)
    {
        // Runs one update for each sixtieth of a second, so 0.15 seconds are about 9 frames and
        // one second about 60.
        for (float passed = 0; passed < seconds; passed += 1 / 60.f) level->Update();
    }
    std::string After(Ability& ability)
    {
        ability.Run(*level, {level->GetTile(0, 0)}).Start();
        Wait(1);
        return level->Picture();
    }

    Ref<CustomGameInitializer> game = New<CustomGameInitializer>();
    Ref<InstantView> view = New<InstantView>();
    Ref<DrawnLevel> level;
};

// A locked tile is one that a throw is still heading for, so only shades that have landed are
// counted.
int CountShades(const DrawnLevel& level)
{
    return int(std::ranges::count_if(level.Tiles(),
                                     [](const Tile* tile) { return tile->HasEntity(EntityIndex::NORMAL_SHADE) && !tile->IsLocked(); }));
}

}

TEST_F(Spreads, ReserveAllTheirTilesAndThrowOneByOne)
{
    // The start tile 0 gets none. The first ability reserves tiles 1 and 2 at once and the second
    // gets tile 3, although the shade for tile 2 has not been thrown yet. Without the lock both
    // would aim at tile 2.
    Draw({"abcab"});
    auto first = New<ShadeSpread>(2), second = New<ShadeSpread>(1);
    first->Run(*level, {level->GetTile(0, 0)}).Start();
    second->Run(*level, {level->GetTile(0, 0)}).Start();
    EXPECT_EQ(first->PieceCount(), 0);
    EXPECT_EQ(CountShades(*level), 2) << "the first of each";
    EXPECT_TRUE(level->GetTile(2, 0)->IsLocked());
    Wait(0.15f);
    EXPECT_EQ(CountShades(*level), 3);
    EXPECT_TRUE(level->GetTile(3, 0)->HasEntity(EntityIndex::NORMAL_SHADE)) << "not where the first was heading";
}

TEST_F(Spreads, OfPiecesTakeWhatShowsAnotherOne)
{
    // The choice is random, so it is tried ten times to see both outcomes.
    for (int i = 0; i < 10; ++i)
    {
        Draw({"abab", "ccdc"});
        // The level's tiles begin with the bottom row, so the first four are that row. The ability
        // gets them as tiles to keep away from, and in both outcomes the row is unchanged.
        const std::vector<Tile*> lowerRow(level->Tiles().begin(), level->Tiles().begin() + 4);
        const std::string after = After(*New<CustomSpreadPieceAnywayAbility>(1, New<CustomNormalPiece>(ColorIndex(0)), lowerRow, 5.f));
        // In the upper row only the two b can become an a. The one at x = 3 gives abaa. The one at
        // x = 1 gives aaab, whose three a match and vanish, and with no creators the tiles stay
        // empty.
        EXPECT_TRUE(after == "abaa\nccdc\n" || after == "...b\nccdc\n") << after;
    }
}

TEST_F(Spreads, OfPiecesWaitForRoom)
{
    Draw({"aOOb"});
    Tile& last = *level->GetTile(3, 0);
    // The lock takes away the last tile that could hold the bomb. The throw is not dropped but
    // waits, and finds its tile once the lock is gone.
    last.Lock();
    auto ability = New<CustomSpreadPieceAnywayAbility>(1, DrawnLevel::PieceOf('B'), std::vector<Tile*>(), 5.f);
    ability->Run(*level, {level->GetTile(0, 0)}).Start();
    Wait(0.5f);
    EXPECT_EQ(ability->PieceCount(), 1);
    last.Unlock();
    Wait(0.5f);
    EXPECT_EQ(ability->PieceCount(), 0);
    EXPECT_TRUE(last.HasEntity(EntityIndex::BOMB_PIECE));

    // The last argument is asked whether to give up. It says yes at once, so the throw stays
    // undone and the count stays at 1.
    auto calledOff = New<CustomSpreadPieceAnywayAbility>(1, DrawnLevel::PieceOf('B'), std::vector<Tile*>(), 5.f, [] { return true; });
    After(*calledOff);
    EXPECT_EQ(calledOff->PieceCount(), 1);
}

TEST_F(Spreads, FromAboveTakeTheTopsOfTheColumns)
{
    Draw({"abcab", "cdacd"});
    // Reads the level when it is called and not when it is made, so it also serves the boards
    // drawn later on.
    const auto count = [&](int row, EntityIndex kind = EntityIndex::BOMB_PIECE)
    { return std::ranges::count_if(level->Tiles(), [&](const Tile* tile) { return tile->Y() == row && tile->HasEntity(kind); }); };
    After(*New<CustomSpreadPieceTopAbility>(3, DrawnLevel::PieceOf('B'), std::vector<Tile*>(), 5.f));
    EXPECT_EQ(count(1), 3);
    EXPECT_EQ(count(0), 0);
    Draw({"abcab", "cdacd"});
    After(*New<CustomSpreadPieceTopAbility>(7, DrawnLevel::PieceOf('B'), std::vector<Tile*>(), 5.f));
    // Seven are more than the five columns: the top row takes 5, and the other 2 go to the row
    // below.
    EXPECT_EQ(count(1), 5);
    EXPECT_EQ(count(0), 2);

    Draw({"abcab", "cdacd"});
    After(*New<CustomSpreadTreasurePieceAbility>(5, New<CustomTreasurePiece>(CustomTreasurePiece::TYPE::R1X1)));
    EXPECT_EQ(count(1, EntityIndex::TREASURE_PIECE), 5);
}

}
