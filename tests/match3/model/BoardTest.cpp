/*
 * Checks the board model: which tiles feed which, when pieces rest, where walls block, which tiles
 * area effects find, how entities over several cells behave, and what a copy takes over. A test
 * makes a controller with a board, sets up panels, portals or drop directions, and calls Wire to
 * work out the links between tiles before asking for them. Cells turns tile lists into text, so
 * their order is checked as well. Making another board replaces the controller, so tile references
 * from the earlier one must not be used afterwards.
 */
#include "match3/model/RectChecker.h"
#include "match3/model/RectExtension.h"
#include "match3/model/TileSearchUtility.h"
#include "match3/model/WallChecker.h"
#include "match3/model/WallsAndDummies.h"
#include "tests/match3/model/TestController.h"

#include <gmock/gmock.h>

using namespace Engine;

using namespace Gildrake;
using testing::ElementsAre;
using testing::IsEmpty;

namespace
{

class BoardTest : public testing::Test
{
protected:
    Ref<TestInitializer> game = New<TestInitializer>();
    Ref<TestController> controller;

    void Make(int width, int height) { controller = New<TestController>(*game, width, height); }
    Tile& At(int x, int y) { return *Ptr<Tile>(controller->GetTile(x, y)); }
    void Put(int x, int y, Ref<Entity> entity) { At(x, y).AddOrUpdateEntity(entity); }
    void Wire() { controller->GetBoard().CalculateShape(); }

    /// "21 22": the columns and rows of some tiles; "--" for none.
    template <class Range> static std::string Cells(const Range& tiles)
    {
        std::string text;
        for (const Tile* tile : tiles) text += (text.empty() ? "" : " ") + (tile ? fmt::format("{}{}", tile->X(), tile->Y()) : "--");
        return text;
    }
};

TEST_F(BoardTest, PiecesFallDownAColumnOutOfItsCreator)
{
    Make(3, 4);
    Put(1, 3, New<TestPanel>(Layer::CREATOR, EntityIndex::DEFAULT_CREATOR));
    Wire();

    // Neighbours are listed up, down, left, right.
    EXPECT_EQ(Cells(At(1, 1).AdjacentTiles()), "12 10 01 21");
    EXPECT_EQ(Cells(At(1, 1).GravityDirectionTiles()), "10");
    EXPECT_EQ(Cells(At(1, 1).GravityRiseDirectionTiles()), "12");
    EXPECT_EQ(Cells(At(1, 1).DropFromSideDirectionTiles()), "01 21");
    // The missing left neighbour keeps its place as a null entry.
    EXPECT_EQ(Cells(At(0, 1).DropFromSideDirectionTiles()), "-- 11");
    EXPECT_EQ(Cells(At(1, 2).GravityRiseDirectionTiles()), "13");
    EXPECT_EQ(Cells(At(1, 3).DropDirectionTilesInARow()), "12 11 10");
    EXPECT_FALSE(At(1, 3).CanDropped());
    EXPECT_EQ(Cells(At(1, 1).DiagonalAdjacentTiles()), "00 20 02 22");
    // Distance does not matter, but a shared row or column does: (1, 3) is straight up, while (2,
    // 2) is diagonal and has no direction.
    EXPECT_EQ(At(1, 1).GetDirection(At(1, 3)), Direction::UP);
    EXPECT_EQ(At(1, 1).GetDirection(At(2, 2)), Direction::NONE);
}

/// By these a board is searched only where there is something to find.
TEST_F(BoardTest, ItsTilesKeepItsSets)
{
    Make(2, 2);
    Board& board = controller->GetBoard();
    for (Tile* tile : {&At(0, 0), &At(0, 0), &At(1, 1)}) tile->SetChecked(true);
    EXPECT_EQ(Cells(board.Checked()), "00 11");
    At(0, 0).SetChecked(false);
    EXPECT_EQ(Cells(board.Checked()), "11");

    // The order is given as tile indexes, counted row by row from the bottom: 1, 3, 0 are (1, 0),
    // (1, 1), (0, 0). Tile 2, which is not named, comes last.
    board.SetFallOrder(std::array{1, 3, 0});
    EXPECT_EQ(Cells(board.Restless()), "10 11 00 01");
    for (Tile* tile : board.Tiles()) tile->AddOrUpdateEntity(New<TestPiece>(1));
    EXPECT_TRUE(board.Restless().empty());
    At(1, 0).RemoveEntity(Layer::PIECE);
    std::string seen;
    for (const Tile* tile : board.Restless()) // a piece falls, and leaves room above
    {
        seen += Cells(std::array{tile}) + ' ';
        // Emptying (1, 1) during the walk adds it to the set, and since it comes later in the fall
        // order the same walk still reaches it.
        if (tile == &At(1, 0)) At(1, 1).RemoveEntity(Layer::PIECE);
    }
    EXPECT_EQ(seen, "10 11 ");
    // A drop count makes even a filled tile restless, but it is not taken over by the copy, which
    // lists just 10 and 11.
    At(0, 0).SetDropCount(1);
    EXPECT_EQ(Cells(board.Restless()), "10 11 00");
    board.Verify();

    const Ref<TestController> copy = New<TestController>(*game);
    copy->GetBoard().CopyFrom(board, *copy);
    EXPECT_TRUE(copy->GetBoard().Checked().empty());
    EXPECT_EQ(Cells(copy->GetBoard().Restless()), "10 11");
    EXPECT_GT(copy->GetBoard().Changes(), board.Changes());
    copy->GetBoard().Verify();
    board.CopyFrom(copy->GetBoard(), *controller);
    EXPECT_TRUE(board.Checked().empty());
}

TEST_F(BoardTest, TilesThatFallIntoEachOtherExchangeNothing)
{
    Make(2, 1);
    At(0, 0).SetDropDirections({Direction::RIGHT});
    At(1, 0).SetDropDirections({Direction::LEFT});
    Wire();
    for (int x : {0, 1})
    {
        // Each tile names the other as its target, so the link is dropped on both sides.
        EXPECT_THAT(At(x, 0).RiseDirections(), IsEmpty());
        EXPECT_EQ(Cells(At(x, 0).GravityDirectionTiles()), "");
        EXPECT_EQ(Cells(At(x, 0).GravityRiseDirectionTiles()), "");
    }
}

TEST_F(BoardTest, ANeighbourFeedsATileOnceHoweverOftenItNamesTheDirection)
{
    Make(2, 2);
    At(0, 1).SetDropDirections(Tile::Directions(8, Direction::DOWN));
    At(1, 0).SetDropDirections(Tile::Directions(8, Direction::LEFT));
    Wire();
    EXPECT_EQ(Cells(At(0, 0).GravityRiseDirectionTiles()), "01 10");
}

TEST_F(BoardTest, APanelTurnsGravityRound)
{
    Make(1, 3);
    for (int y : {0, 1}) Put(0, y, New<TestPanel>(Layer::PANEL, EntityIndex::REVERSE_GRAVITY_PANEL));
    Wire();
    EXPECT_EQ(Cells(At(0, 0).GravityDirectionTiles()), "01");
    EXPECT_EQ(Cells(At(0, 1).GravityDirectionTiles()), ""); // the ordinary tile above falls into it
    EXPECT_TRUE(At(0, 2).IsRightBeforeReverseGravity());

    // In play the answers stay until a panel is set on the tile itself.
    Make(1, 3);
    Wire();
    EXPECT_EQ(Cells(At(0, 0).GravityDirectionTiles()), "");
    EXPECT_EQ(Cells(At(0, 0).GravityRiseDirectionTiles()), "01");
    // (0, 0) now falls up into (0, 1), which still falls down, so it no longer counts that tile as
    // a feeder.
    At(0, 0).SetEntity(New<TestPanel>(Layer::PANEL, EntityIndex::REVERSE_GRAVITY_PANEL));
    EXPECT_EQ(Cells(At(0, 0).GravityRiseDirectionTiles()), "");
}

TEST_F(BoardTest, PortalsLeadToEveryExitOfTheirNumber)
{
    Make(3, 3);
    Put(0, 1, New<TestPortal>(EntityIndex::ENTRANCE_PORTAL, 7));
    Put(1, 2, New<TestPortal>(EntityIndex::EXIT_PORTAL, 7));
    Put(2, 0, New<TestPortal>(EntityIndex::EXIT_PORTAL, 7));
    Put(2, 2, New<TestPortal>(EntityIndex::EXIT_PORTAL, 8));
    Wire();
    // Both exits with number 7 are listed, by tile index and not in the order they were put;
    // number 8 is ignored.
    EXPECT_EQ(Cells(At(0, 1).GravityDirectionTiles()), "20 12");
    EXPECT_EQ(Cells(At(1, 2).GravityRiseDirectionTiles()), "01");
    EXPECT_EQ(Cells(At(0, 0).RiseDirectionTiles()), ""); // nothing falls out of an entrance
    EXPECT_EQ(Cells(At(2, 1).DropDirectionTiles()), ""); // nor into an exit
}

TEST_F(BoardTest, FeedersTakeTurns)
{
    Make(3, 1);
    Tile &a = At(0, 0), &b = At(1, 0), &to = At(2, 0);
    EXPECT_EQ(to.SelectDropFromTile(), nullptr);
    to.AddDropFromTile(a);
    to.SetLastDropFromTile(&a);
    EXPECT_EQ(to.SelectDropFromTile(), &a);
    to.AddDropFromTile(b);
    EXPECT_EQ(to.SelectDropFromTile(), &b);
    to.SetLastDropFromTile(&b);
    EXPECT_EQ(to.SelectDropFromTile(), &a);
    to.ClearDropFromTiles();
    // Both entries name b, which served last, so there is no other to turn to and the answer is
    // null. A single feeder, as above, may serve twice running.
    for (int i = 0; i < 2; ++i) to.AddDropFromTile(b);
    EXPECT_EQ(to.SelectDropFromTile(), nullptr);
}

TEST_F(BoardTest, WhatRestsIsStable)
{
    Make(1, 3);
    Wire();
    Put(0, 2, New<TestPiece>());
    EXPECT_FALSE(At(0, 2).IsStable(*controller));
    EXPECT_TRUE(At(0, 1).CanDropFromGravityRiseDirection(*controller)); // the piece above can still come
    // The wall closes the edge between (0, 1) and (0, 2), so the piece above has nowhere to go.
    Put(0, 1, New<TopWall>());
    EXPECT_TRUE(At(0, 2).IsStable(*controller));
    EXPECT_FALSE(At(0, 1).CanDropFromGravityRiseDirection(*controller));
    Put(0, 1, New<TestBlocker>(1, Layer::PIECE));
    EXPECT_TRUE(At(0, 1).IsStable(*controller));
    At(0, 1).Lock();
    EXPECT_FALSE(At(0, 1).IsStable(*controller));

    // A ring of tiles that fall into each other holds itself up, and asking comes to an end.
    Make(2, 2);
    // (0, 0) leads up, right, down and left back to itself, so a search along the feeders has to
    // notice that it is going round.
    At(0, 0).SetDropDirections({Direction::UP});
    At(0, 1).SetDropDirections({Direction::RIGHT});
    At(1, 1).SetDropDirections({Direction::DOWN});
    At(1, 0).SetDropDirections({Direction::LEFT});
    Wire();
    EXPECT_FALSE(At(0, 0).CanDropFromGravityRiseDirection(*controller));
    for (Tile* tile : controller->Tiles()) tile->AddOrUpdateEntity(New<TestPiece>());
    EXPECT_TRUE(At(0, 0).IsStable(*controller));
}

TEST_F(BoardTest, AMatchWaitsForPiecesThatCouldJoinIt)
{
    Make(1, 14);
    Wire();
    Put(0, 0, New<TestPiece>(1));
    At(0, 1).LockDrop();
    EXPECT_FALSE(At(0, 0).CanCascadeNow(*controller, 10));
    At(0, 1).UnlockDrop();
    EXPECT_TRUE(At(0, 0).CanCascadeNow(*controller, 10));
    // The second argument is how far up to look: (0, 10) is ten tiles away, so 10 finds it and 9
    // does not.
    At(0, 10).LockDrop();
    EXPECT_FALSE(At(0, 0).CanCascadeNow(*controller, 10)); // ten empty tiles up
    EXPECT_TRUE(At(0, 0).CanCascadeNow(*controller, 9));
    // Colour 2 at (0, 5) cannot join and shuts off what is above; colour 1 could join, so the
    // match waits again.
    Put(0, 5, New<TestPiece>(2));
    EXPECT_TRUE(At(0, 0).CanCascadeNow(*controller, 10));
    Put(0, 5, New<TestPiece>(1));
    EXPECT_FALSE(At(0, 0).CanCascadeNow(*controller, 10));
    // Rows 0 to 8 are in view, so the lock at (0, 10) no longer counts.
    controller->camera = BoardArea(0, 0, 0, 8);
    EXPECT_TRUE(At(0, 0).CanCascadeNow(*controller, 10));
}

TEST_F(BoardTest, WallsBlockEdgesAndClosedCorners)
{
    struct Case
    {
        // Letter, column, row: T00 is a wall on top of (0, 0), R10 one on the right of (1, 0).
        const char* walls;
        int ax, ay, bx, by;
        bool blocked;
    };
    // A diagonal step is blocked when both ways round the corner are. From (0, 0) to (1, 1) one
    // way crosses T00 and R01, the other R00 and T10; T00 alone leaves the second open, T00 with
    // T10 closes both. The same tile, or tiles two apart, give false here despite the walls.
    const Case cases[] = {
        {"R00", 0, 0, 1, 0, true},          {"R10", 0, 0, 1, 0, false},    {"T00", 0, 0, 0, 1, true},
        {"T01", 0, 0, 0, 1, false},         {"T00", 0, 0, 1, 1, false},    {"T00 T10", 0, 0, 1, 1, true},
        {"R00 R01", 0, 0, 1, 1, true},      {"T10 R01", 0, 0, 1, 1, true}, {"T00 R00", 0, 0, 1, 1, true},
        {"T00 R01", 0, 1, 1, 0, true},      {"T00", 0, 1, 1, 0, false},    {"T00 T10", 0, 1, 1, 0, true},
        {"R00 R01", 0, 1, 1, 0, true},      {"T10 R00", 0, 1, 1, 0, true}, {"T00 R00 T10 R01", 0, 0, 0, 0, false},
        {"R00 R10 T00", 0, 0, 2, 0, false},
    };
    for (const Case& test : cases)
    {
        Make(3, 2);
        Wire();
        // Entries are three characters with a space between; at the last one wall[3] is the
        // terminator, so the step is 3 and the loop ends there.
        for (const char* wall = test.walls; *wall; wall += wall[3] ? 4 : 3)
            Put(wall[1] - '0', wall[2] - '0', *wall == 'T' ? Ref<Entity>(New<TopWall>()) : Ref<Entity>(New<RightWall>()));
        EXPECT_EQ(WallChecker::HasWall(At(test.ax, test.ay), At(test.bx, test.by)), test.blocked) << test.walls;
        EXPECT_EQ(WallChecker::HasWall(At(test.bx, test.by), At(test.ax, test.ay)), test.blocked) << test.walls << ", from the other side";
    }
}

TEST_F(BoardTest, AreaEffectsFindTheirTiles)
{
    Make(5, 5);
    Wire();
    auto range = [&](int size, bool isRhombus)
    {
        std::vector<Tile*> tiles;
        TileSearchUtility::FindTileWithRange(*controller, At(2, 2), tiles, size, isRhombus);
        return tiles;
    };
    EXPECT_EQ(Cells(range(1, true)), "21 12 32 23");
    EXPECT_EQ(range(1, false).size(), 8u);
    // The 5 by 5 square has 24 tiles round its centre, and four of them are left out.
    EXPECT_EQ(range(2, false).size(), 20u);
    EXPECT_EQ(range(2, true).size(), 12u);

    auto square = [&](int option)
    {
        std::vector<Tile*> tiles;
        TileSearchUtility::FindSquareTiles(*controller, tiles, 1, 2, 2, 1, 1, TileSearchUtility::FindSquareOption(option));
        return tiles.size();
    };
    // The option works as bits: 1 removes four of the nine tiles, 2 removes one, and 3 does both,
    // 9 - 4 - 1 = 4.
    EXPECT_THAT((std::vector{square(0), square(1), square(2), square(3)}), ElementsAre(9, 5, 8, 4));

    auto run = [&](int limit)
    {
        std::vector<Tile*> tiles;
        TileSearchUtility::FindAdjacentTile(*controller, At(4, 2), Direction::LEFT, tiles, limit);
        return Cells(tiles);
    };
    // The start tile is not included, and -1 runs to the edge of the board or, further down, of
    // the camera.
    EXPECT_EQ(run(0), "");
    EXPECT_EQ(run(2), "32 22");
    EXPECT_EQ(run(-1), "32 22 12 02");
    controller->camera = BoardArea(2, 4, 0, 4);
    EXPECT_EQ(run(-1), "32 22");
}

// ---- entities that cover several cells

TEST_F(BoardTest, ARectangleStandsOnAllItsCellsAndMovesAsOne)
{
    Make(4, 4);
    Wire();
    const Ref<TestRect> rect = New<TestRect>(2, 2, true);
    // The pivot is the lower left cell and is set before the entity is put down, since the other
    // cells are reckoned from it.
    rect->SetPivot(At(1, 2));
    At(1, 2).SetEntity(rect);
    EXPECT_EQ(Cells(RectExtension::GetTiles(*rect, *controller)), "12 13 22 23");
    EXPECT_THAT(controller->log,
                ElementsAre("create TestRect (1,2)", "cover TestRect (1,3)", "cover TestRect (2,2)", "cover TestRect (2,3)"));
    EXPECT_EQ(controller->GetEntityCount(*rect), 1);
    EXPECT_TRUE(rect->IsAchievableMission(&At(1, 2), *rect));
    EXPECT_FALSE(rect->IsAchievableMission(&At(2, 2), *rect));

    // Moving down by one, the rectangle overlaps its own cells in row 2, which do not count as
    // taken.
    EXPECT_TRUE(RectChecker::HasSpace(*controller, At(1, 2), At(1, 1)));
    Put(2, 1, New<TestPiece>());
    EXPECT_FALSE(RectChecker::HasSpace(*controller, At(1, 2), At(1, 1)));
    At(2, 1).RemoveEntity(Layer::PIECE);

    // The move may be named by another cell than the pivot: (2, 2) to (2, 1) shifts everything one
    // row down, and the old and new pivot tiles are returned.
    const auto [from, to] = RectExtension::Relocate(*rect, *controller, At(2, 2), At(2, 1));
    EXPECT_EQ(from, &At(1, 2));
    EXPECT_EQ(to, &At(1, 1));
    EXPECT_EQ(Cells(RectExtension::GetTiles(*rect, *controller)), "11 12 21 22");
    EXPECT_FALSE(At(1, 3).HasRect());
    EXPECT_TRUE(At(2, 1).HasEntity(*rect));

    // One that would leave the board is taken off again.
    const Ref<TestRect> tooLarge = New<TestRect>(3, 1);
    // Three wide from column 2 would need column 4, and the board ends at 3.
    tooLarge->SetPivot(At(2, 3));
    At(2, 3).SetEntity(tooLarge);
    for (Tile* tile : controller->Tiles()) EXPECT_FALSE(tile->HasEntity(*tooLarge));
}

// ---- copies

TEST_F(BoardTest, ACopyIsTheSameBoardAndSharesNothingThatChanges)
{
    Make(4, 3);
    const Ref<TestRect> rect = New<TestRect>(2, 2);
    rect->SetPivot(At(0, 0));
    At(0, 0).SetEntity(rect);
    const Ref<TestPiece> piece = New<TestPiece>(3);
    At(3, 0).SetEntity(piece);
    At(3, 0).SetEntity(New<TestPanel>());
    At(2, 0).SetEntity(New<TestPiece>(1));
    At(2, 0).HideEntities(*controller);
    At(3, 1).SetDropDirections({Direction::LEFT, Direction::DOWN});
    At(3, 2).SetVisible(false);
    // The lock and the coming fly-away set next are not taken over by the copy, as the checks
    // below show.
    At(3, 0).Lock(LockType::Match);
    piece->ComingFlyAways().push_back(nullptr);
    Wire();
    controller->log.clear();

    const Ref<TestController> copy = New<TestController>(*game);
    copy->GetBoard().CopyFrom(controller->GetBoard(), *copy);
    auto at = [&](int x, int y) -> Tile& { return *Ptr<Tile>(copy->GetTile(x, y)); };

    EXPECT_THAT(controller->log, IsEmpty());
    EXPECT_THAT(copy->log, IsEmpty());
    EXPECT_EQ(copy->Tiles().size(), 12u);
    Entity* const copied = at(0, 0).Piece();
    EXPECT_NE(copied, rect.Get());
    // The covered cells must share one copied rectangle and not get one each.
    for (Tile* tile : {&at(0, 1), &at(1, 0), &at(1, 1)}) EXPECT_EQ(tile->Piece(), copied);
    EXPECT_EQ(copy->GetEntityCount(*rect), 1);
    // Counted by cell, so one 2 by 2 rectangle gives 4, while GetEntityCount gives 1.
    EXPECT_EQ(copy->GetBoard().Count<IRect>(), 4);
    EXPECT_EQ(at(2, 0).HiddenEntities().size(), 1u);
    EXPECT_EQ(Cells(at(3, 1).DropDirectionTiles()), "21 30");
    EXPECT_EQ(Cells(at(2, 1).AdjacentTiles()), "22 20 11 31");
    EXPECT_FALSE(at(3, 2).Visible());
    EXPECT_FALSE(at(3, 0).IsLocked());
    EXPECT_EQ(at(3, 0).FlyAwayCount(), 0);

    at(3, 0).GetEntity<TestPiece>()->SetColor(ColorIndex(0));
    // Destroying the rectangle at its pivot frees all four cells in the copy; the original keeps
    // its count of 4.
    at(0, 0).DestroyEntity(*copied);
    EXPECT_EQ(copy->GetBoard().Count<IRect>(), 0);
    EXPECT_EQ(piece->Color(), ColorIndex(3));
    EXPECT_EQ(controller->GetBoard().Count<IRect>(), 4);
    EXPECT_EQ(rect->GetMatchState(), MatchState::READY);
}

TEST_F(BoardTest, ColouredRegionsAreFoundOnce)
{
    Make(3, 2);
    Wire();
    // The lower row reads 1 1 2 and the upper 2 1 2, so the region of colour 1 is (0, 0), (1, 0),
    // (1, 1).
    const int colors[] = {1, 1, 2, 2, 1, 2};
    for (size_t i = 0; i < 6; ++i) controller->Tiles()[i]->AddOrUpdateEntity(New<TestPiece>(colors[i]));
    At(0, 0).FindColorConnectedTiles(false);
    EXPECT_EQ(Cells(*At(1, 1).CachedColorConnectedTiles()), "00 10 11");
    // A search fills the cache for the region it found, and (0, 1) with colour 2 is not in it.
    EXPECT_EQ(At(0, 1).CachedColorConnectedTiles(), nullptr);
    At(1, 1).Piece()->SetIsMoving(true);
    At(0, 0).FindColorConnectedTiles(false);
    EXPECT_EQ(At(0, 0).CachedColorConnectedTiles()->size(), 3u);
    // Passing true leaves out pieces on the move, here (1, 1), and replaces the remembered region.
    At(0, 0).FindColorConnectedTiles(true);
    EXPECT_EQ(Cells(*At(0, 0).CachedColorConnectedTiles()), "00 10");
}

}
