/*
 * Sets up small boards, puts one gimmick on them and checks what hits, falling, wheel turns or
 * abilities do to it. Tests of play use the fixture's level and call Hit, UseAbility and Settle in
 * order, while tests of laying paths make an EditedLevel of their own and drag or apply entities
 * on it. Boards are written with the top row first, yet y counts from the bottom, so in {"ab#",
 * "+ba"} the '#' is (2, 1) and the '+' is (0, 0). Paths are compared as short texts built by
 * Places.
 */
#include "match3/abilities/DirectionClearAbility.h"
#include "match3/abilities/HitAbility.h"
#include "match3/abilities/ShapeClears.h"
#include "match3/blockers/TurnChangeBlockers.h"
#include "match3/gimmicks/Conveyors.h"
#include "match3/gimmicks/Followers.h"
#include "match3/gimmicks/Pathfinder.h"
#include "match3/gimmicks/Portals.h"
#include "match3/gimmicks/RollUp.h"
#include "match3/model/GlobalSettings.h"
#include "match3/spare/MovingMolePiece.h"
#include "match3/spare/ReverseGravity.h"
#include "match3/spare/Roads.h"
#include "tests/match3/blockers/BlockerGame.h"

#include <gtest/gtest.h>

using namespace Engine;

namespace Gildrake
{

namespace
{

// The game is declared before the level because members are initialised in that order and the
// level is built from *game. Tests that need a fresh board or another setting replace the level
// and keep the game. GoogleTest makes a new fixture for each test, so nothing carries over from
// one to the next.
class GimmicksTest : public testing::Test
{
protected:
    Ref<BlockerGame> game = New<BlockerGame>();
    Ref<BlockerLevel> level = New<BlockerLevel>(*game, nullptr, 1);
};

/// The places along a path: first letters of type, input and output.
template <class T> std::string Places(const IGameController& level, const std::vector<Coordinate>& path)
{
    // Each tile adds its letters and a space, so the text ends in a space too, and a tile without
    // a T adds "- ". The expected values show the scheme: B, M and E stand for the first, inner
    // and last tile of a path and S for one alone. "MLU" is thus an inner tile entered from the
    // left and left upwards. Every coordinate must be on the board, as the tile is used unchecked.
    std::string places;
    for (Coordinate at : path)
    {
        const T* entity = level.GetTile(at.Column, at.Row)->GetEntity<T>();
        places +=
            entity ? fmt::format("{}{}{} ", NameOf(entity->Type())[0], NameOf(entity->Input())[0], NameOf(entity->Output())[0]) : "- ";
    }
    return places;
}

}

// ---- locks and underlays

TEST_F(GimmicksTest, ALockTakesTheHitsForItsPiece)
{
    // The count of hits is written out since it can't be derived from the number given to the
    // lock: a PassableBlockerLock of 3 is gone after two hits, and a FixedMatchLock of -1 does not
    // hold back even one.
    struct Case
    {
        Ref<Entity> lock;
        int hits; // until it is gone
    };
    for (const Case& test : {Case{New<FixedMatchLock>(2), 2},
                             {New<MovableMatchLock>(1), 1},
                             {New<PassThroughMatchLock>(3), 3},
                             {New<PassableBlockerLock>(3), 2},
                             {New<FixedChangeableLock>(2), 2},
                             {New<FixedMatchLock>(-1), 0}})
    {
        SCOPED_TRACE(test.lock->ClassName());
        // A fresh level for each lock, as the last hit of a case takes the piece from the middle
        // tile.
        level = New<BlockerLevel>(*game, nullptr, 1);
        level->Load({"aba", "bab", "aba"});
        level->Put(1, 1, test.lock);
        for (int hit = 0; hit < test.hits; ++hit)
        {
            EXPECT_TRUE(level->GetTile(1, 1)->HasLayer(Layer::LOCK));
            level->Hit(1, 1);
        }
        // With a count of 0 the loop above never runs, so the lock must still be there. In the
        // other cases the last hit must have removed it and left the piece alone.
        EXPECT_EQ(level->GetTile(1, 1)->HasLayer(Layer::LOCK), test.hits == 0);
        EXPECT_TRUE(level->GetTile(1, 1)->Piece());
        // The first hit after the lock's share reaches the piece. For the lock of -1 this is the
        // very first hit, and it gets through although the lock was in place.
        level->Hit(1, 1);
        EXPECT_FALSE(level->GetTile(1, 1)->Piece());
    }
}

// The hits land on the tiles beside the lock, left and then right, and not on its own tile. While
// the piece under it is invincible such a match costs the lock nothing. Once that flag is off the
// same kind of hit takes one of its two points.
TEST_F(GimmicksTest, AChangeableLockGoesByTheRulesOfItsPiece)
{
    level->Load({"aba", "bab", "aba"});
    auto piece = level->Put(1, 1, New<MovableTurnInvincibleBlockerPiece>(true));
    auto lock = level->Put(1, 1, New<FixedChangeableLock>(2));
    level->Hit(0, 1, HitType::MATCH);
    EXPECT_EQ(lock->Durability(), 2);
    piece->SetIsInvincible(false);
    level->Hit(2, 1, HitType::MATCH);
    EXPECT_EQ(lock->Durability(), 1);
}

TEST_F(GimmicksTest, ACaptureLockAndAShadeLoseOnePointAFrame)
{
    level->Load({"aba", "bab", "a.a"});
    auto lock = level->Put(1, 1, New<CaptureLock>(3));
    auto shade = level->Put(1, 0, New<NormalShade>(3));
    // Both rounds run without a frame between them, so the second one must not count: 3 goes to 2
    // and not to 1.
    for (int hit = 0; hit < 2; ++hit)
    {
        level->Hit(1, 1);
        level->Hit(1, 0);
    }
    EXPECT_EQ(lock->Durability(), 2);
    EXPECT_EQ(shade->Durability(), 2);
    // An infinite hit is bound neither by the one point a frame nor by the points left: the lock
    // still has 2 and goes at once.
    level->GetTile(1, 1)->HitInfinite(*level, HitType::INFINITE, nullptr).Start();
    EXPECT_FALSE(level->GetTile(1, 1)->HasLayer(Layer::LOCK));
}

TEST_F(GimmicksTest, SpreadGoesWhereNothingPermanentKeepsItAway)
{
    level->Load({"ab#", "+ba"});
    level->Put(1, 1, New<FixedMatchLock>(1));
    level->Put(1, 0, New<Spread>());
    auto spread = New<Spread>();
    // Asks about a spread that is on no tile itself, so the answers depend on the target tile
    // alone.
    auto can = [&](int x, int y) { return spread->CanCreateOnTile(*level->GetTile(x, y)); };
    EXPECT_TRUE(can(0, 1));
    EXPECT_TRUE(can(1, 1)) << "a lock can be broken";
    // Three reasons to refuse: '#' at (2, 1), '+' at (0, 0), and a spread that is already on (1,
    // 0).
    EXPECT_FALSE(can(2, 1) || can(0, 0) || can(1, 0));
    // Destroying the spread by its layer is refused and reports false.
    EXPECT_FALSE(level->GetTile(1, 0)->DestroyEntity(Layer::SPREAD));
}

// ---- what is brought to a goal

TEST_F(GimmicksTest, ATreasureFallsToItsGoalAndCounts)
{
    // The mission names its target by a sample piece. One treasure is asked for, so the goal goes
    // from 1 to 0 when it arrives and the level is won with it.
    auto mission = New<DestroyEntityMission>(New<TreasurePiece>());
    mission->parameter.Goal = 1;
    level->Load({"abab", "baba", "abab", "baba"}, 20, {mission});
    level->Put(1, 3, New<TreasurePiece>());
    level->Put(1, 0, New<TreasureGoal>());
    // Two points, so that the lock outlives the line ability below and still bars the treasure's
    // way.
    level->Put(1, 1, New<FixedMatchLock>(2));
    level->StartGame();
    ASSERT_TRUE(level->Settle());
    level->Hit(1, 3);
    EXPECT_TRUE(level->GetTile(1, 3)->HasEntity(EntityIndex::TREASURE_PIECE)) << "no hit harms it on its way";

    // The line runs up column 1 from the goal. It takes one of the lock's two points and leaves
    // the treasure whole, which the unchanged goal in the loop's first pass confirms.
    auto line = New<RemoveLineAbility>(LineDirection::VERTICAL, true);
    level->UseAbility(*line, {level->GetTile(1, 0)});
    ASSERT_TRUE(level->Settle());
    for (int y : {1, 0}) // first the lock goes, then the piece
    {
        // Checked before each hammer: neither the line nor the loss of the lock may count as an
        // arrival. Only the second hammer, on the goal's own tile, lets the treasure reach it.
        EXPECT_EQ(mission->parameter.Goal, 1);
        auto hammer = New<HitOneTileAbility>(false, HitType::ABILITY);
        level->UseAbility(*hammer, {level->GetTile(1, y)});
        ASSERT_TRUE(level->Settle());
    }
    EXPECT_EQ(mission->parameter.Goal, 0);
    EXPECT_EQ(level->GetCurrentStateIndex(), GameStateIndex::SUCCESS);
}

TEST_F(GimmicksTest, FollowersEarnTheirSteps)
{
    level->Load({"aba", "bab", "aba"});
    auto blocker = level->Put(1, 1, New<FollowerBlockerPiece>());
    auto receiver = level->Put(2, 2, New<FollowerReceiverPiece>());
    level->Put(0, 0, New<FollowerSenderPiece>(ColorIndex(0)));
    level->Put(0, 1, New<FollowerSenderPiece>(ColorIndex(0)));
    // Both senders have the same colour. With the receiver's own hit that makes three hits, yet
    // its count must be 2, and the blocker's stays 0 although one sender stood right beside it.
    for (int y : {0, 1}) level->Hit(0, y);
    level->Hit(2, 2);
    EXPECT_EQ(receiver->HitCount, 2);
    EXPECT_EQ(blocker->HitCount, 0);
    level->Hit(1, 1);
    EXPECT_EQ(blocker->HitCount, 1);
    EXPECT_TRUE(level->GetTile(1, 1)->Piece()) << "the hit ends there";
    // A hit by a direction ability adds no step: the count stays at the 1 that the plain hit
    // before it gave.
    level->Hit(1, 1, HitType::ABILITY, *New<DirectionClearAbility>(Direction::UP));
    EXPECT_EQ(blocker->HitCount, 1);
}

TEST_F(GimmicksTest, ABrokenPathfinderBlockerOpensTheLane)
{
    level->Load({"abab", "baba", "abab"});
    // Size 2 by 2 from (0, 0), so the guides must cover x and y from 0 to 1.
    level->Put(0, 0, New<RectPathfinder>(2, 2));
    for (int x : {0, 1})
        for (int y : {0, 1}) EXPECT_TRUE(level->GetTile(x, y)->HasEntity(EntityIndex::PATHFINDER_GUIDE));
    // One point, so a single hit breaks it. The tile then holds a guide and no piece, which is how
    // the lane grows by a tile.
    level->Put(2, 0, New<PathfinderBlocker>(1));
    level->Hit(2, 0);
    EXPECT_TRUE(level->GetTile(2, 0)->HasEntity(EntityIndex::PATHFINDER_GUIDE));
    EXPECT_FALSE(level->GetTile(2, 0)->Piece());
    level->Put(3, 0, New<PathfinderGuide>());
    EXPECT_FALSE(level->GetTile(3, 0)->Piece()) << "the lane is cleared";
}

TEST_F(GimmicksTest, AMoleCountsOnlyWhenItIsHit)
{
    auto mission = New<DestroyEntityMission>(New<MovingMolePiece>());
    mission->parameter.Goal = 2;
    level->Load({"aba", "bab", "aba"}, 20, {mission});
    level->Put(1, 1, New<MovingMolePiece>());
    level->Put(2, 2, New<MovingMolePiece>());
    // The match is next to the mole at (1, 1), not on it. That mole leaves its tile, but the goal
    // stays at 2. The direct hit on the other mole is what brings it to 1.
    level->Hit(0, 1, HitType::MATCH);
    EXPECT_FALSE(level->GetTile(1, 1)->Piece());
    EXPECT_EQ(mission->parameter.Goal, 2);
    level->Hit(2, 2);
    EXPECT_EQ(mission->parameter.Goal, 1);
}

// ---- paths

TEST_F(GimmicksTest, ADragLaysAPathAndItsEndsJoinOthers)
{
    auto edited = New<EditedLevel>(*game, 5, 4);
    auto conveyor = New<NormalConveyor>();
    const std::vector<Coordinate> bend{{0, 0}, {1, 0}, {1, 1}}, other{{3, 1}, {3, 0}};
    // The path goes right and then up. The corner (1, 0) is entered from the left and left
    // upwards, hence "MLU", and the last tile keeps the direction in which it was reached.
    edited->Drag(*conveyor, bend);
    EXPECT_EQ(Places<NormalConveyor>(*edited, bend), "BLR MLU EDU ");
    edited->Drag(*conveyor, {{2, 1}, {2, 0}});
    EXPECT_EQ(Places<NormalConveyor>(*edited, {{2, 1}, {2, 0}}), "BUD EUD ");

    // Sends a wheel turn with a key held to the conveyor on a tile, as the editor would. The tile
    // must hold a conveyor, since the cast result is used unchecked.
    auto wheel = [&](int x, int y, int key, int scroll)
    {
        Tile& tile = *edited->GetTile(x, y);
        return dynamic_cast<Entity*>(tile.Conveyor())->OnWheelScrollCombination(*edited, tile, scroll, key);
    };
    // The two belts join only when both sides agree. After this turn (2, 1) is entered from the
    // left but is still a first tile, because (1, 1) leads upwards. When that one turns right as
    // well, "EDU" becomes "MDR" and "BLD" becomes "MLD".
    EXPECT_TRUE(wheel(2, 1, 'c', -1)); // its head turns to the left, where an end is that looks up
    EXPECT_EQ(Places<NormalConveyor>(*edited, {{2, 1}}), "BLD ");
    EXPECT_TRUE(wheel(1, 1, 'c', 1)); // which turns right, and both are inner tiles
    EXPECT_EQ(Places<NormalConveyor>(*edited, {{1, 1}, {2, 1}}), "MDR MLD ");
    // With 'n' the wheel adds its steps to the target index: 3 and then -1 give 2.
    EXPECT_TRUE(wheel(0, 0, 'n', 3) && wheel(0, 0, 'n', -1));
    NormalConveyor& belt = *edited->GetTile(0, 0)->GetEntity<NormalConveyor>();
    EXPECT_EQ(belt.TargetIndex(), 2);
    belt.SetDisplayType(3);
    // A clone keeps the target index, which belongs to the belt's setup, but starts again with
    // display type 0.
    EXPECT_EQ(CloneOf(belt)->TargetIndex(), 2);
    EXPECT_EQ(CloneOf(belt)->DisplayType(), 0);

    auto road = New<RemovableRoad>();
    edited->Drag(*road, {{0, 3}, {1, 3}});
    // This drag starts on the last tile of the first one. That tile stays "ELR", and the tile
    // after it reads M and not B, so the road goes on instead of starting anew.
    edited->Drag(*road, {{1, 3}, {2, 3}, {2, 2}});
    EXPECT_EQ(Places<Road>(*edited, {{0, 3}, {1, 3}, {2, 3}, {2, 2}}), "BLR ELR MLD EUD ");
}

TEST_F(GimmicksTest, ASpinnerIsLaidAndRemovedAsOne)
{
    auto edited = New<EditedLevel>(*game, 4, 4);
    for (const Ref<CircleConveyor>& spinner :
         {Ref<CircleConveyor>(New<ClockwiseConveyor>()), Ref<CircleConveyor>(New<CounterClockwiseConveyor>())})
    {
        spinner->SetDisplayType(3);
        EXPECT_EQ(CloneOf(*spinner)->DisplayType(), 0);
        // The board is 4 wide, so x = 3 is its last column and leaves no room for the spinner's
        // second one. Nothing at all may be laid then, not even the tiles that would fit.
        spinner->Apply(*edited, edited->GetTile(3, 1));
        EXPECT_FALSE(edited->GetTile(3, 1)->HasLayer(Layer::CONVEYOR)) << "it would leave the board";
        spinner->Apply(*edited, edited->GetTile(1, 1));
        Tile* tile = edited->GetTile(2, 2);
        // Follows the ring from (2, 2). Each tile must be the one before its successor, and four
        // steps must lead back to the start, in either sense of rotation.
        for (int step = 0; step < 4; ++step)
        {
            ASSERT_TRUE(tile->Conveyor());
            EXPECT_EQ(tile->NextConveyorTile()->PrevConveyorTile(), tile);
            tile = tile->NextConveyorTile();
        }
        EXPECT_EQ(tile, edited->GetTile(2, 2));
        // Undone from another tile than the one it was applied to, and still the whole ring goes.
        // The second spinner needs that, as it is laid on the same board.
        spinner->UndoApply(*edited, *edited->GetTile(2, 1));
        for (Tile* each : edited->Tiles()) EXPECT_FALSE(each->HasLayer(Layer::CONVEYOR));
    }
}

TEST_F(GimmicksTest, EachAbilityUnrollsARollUpByOneTile)
{
    level->Load({"abab", "....", "baba"});
    const std::vector<Coordinate> strip{{0, 1}, {1, 1}, {2, 1}, {3, 1}};
    std::vector<Tile*> tiles;
    for (Coordinate at : strip)
    {
        level->Put(at.Column, at.Row, New<RollUp>());
        tiles.push_back(level->GetTile(at.Column, at.Row));
    }
    // Needs the tiles in order from first to last, with their roll-ups already on them. The first
    // tile is then 3 steps from the end of a strip of 4.
    RollUp::SetRollUpDirection(*level, tiles);
    EXPECT_EQ(RollUp::DistanceFromEnd(*level, *tiles[0]), 3);

    // The line crosses all four tiles, but one ability takes one tile, and that from the far end:
    // 4 become 3. The tile before it becomes the new end.
    New<RemoveLineAbility>(LineDirection::HORIZONTAL, true)->Run(*level, {tiles[1]}).Start();
    EXPECT_EQ(Places<RollUp>(*level, strip), "BLR MLR ELR - ");
    // Hits the first tile, yet the far end is again what goes.
    level->Hit(0, 1, HitType::MATCH);
    EXPECT_EQ(Places<RollUp>(*level, strip), "BLR ELR - - ");
    level->Hit(0, 0, HitType::LINE); // its splash is none for a roll-up
    EXPECT_EQ(Places<RollUp>(*level, strip), "BLR ELR - - ");
    // A match below the strip does reach it, unlike the line hit before. Of two tiles one is left,
    // which is first and last at once and so reads S.
    level->Hit(1, 0, HitType::MATCH);
    EXPECT_EQ(Places<RollUp>(*level, strip), "SLR - - - ");
    level->Hit(0, 1);
    EXPECT_EQ(Places<RollUp>(*level, strip), "- - - - ");

    auto edited = New<EditedLevel>(*game, 4, 2);
    auto rollUp = New<RollUp>();
    edited->Drag(*rollUp, {{0, 0}, {1, 0}, {1, 1}});
    // Undoing from the inner tile removes the whole path, not just that tile.
    rollUp->UndoApply(*edited, *edited->GetTile(1, 0));
    for (Tile* tile : edited->Tiles()) EXPECT_FALSE(tile->HasEntity(EntityIndex::ROLL_UP));
}

// ---- ways of falling

TEST_F(GimmicksTest, PiecesFallThroughPortalsAndPastBlockers)
{
    const std::string field = "#aaba"; // without a move the level would be lost
    std::vector<std::string> rows{"c.", "..", "..", "##", "#.", "#.", "#."};
    // Columns 0 and 1 hold the test itself, and '#' in column 2 shuts them off from the field on
    // the right. Swapping the last two pieces of "aaba" gives "aaab", so a move exists.
    for (size_t y = 0; y < rows.size(); ++y) rows[y] += y % 2 ? "#bcbc" : field;
    level->LoadEndless(rows);
    level->Put(0, 4, New<EntrancePortal>(Direction::DOWN, 3));
    level->Put(1, 2, New<ExitPortal>(Direction::DOWN, 3));
    level->Put(1, 1, New<PassThroughBlocker>(1));
    // Run after the portals and the blocker are in place and before the game starts, so that the
    // shape takes them into account.
    level->GetBoard().CalculateShape();
    level->StartGame();
    // The target is a '#', so no piece is removed. The ability just sets the falling going.
    level->UseAbility(*New<HitOneTileAbility>(false, HitType::ABILITY), {level->GetTile(0, 0)});
    ASSERT_TRUE(level->Settle());
    // The 'c' drops from (0, 6) to the entrance at (0, 4), comes out at (1, 2), passes the blocker
    // at (1, 1) and lands on (1, 0). No other tile of the two columns may hold a piece, so none is
    // left behind or doubled.
    for (Tile* tile : level->Tiles())
        if (tile->X() < 2) EXPECT_EQ(tile->Piece() != nullptr, tile == level->GetTile(1, 0)) << tile->ToString();
}

TEST_F(GimmicksTest, AFillPieceMakesTheZoneOfReverseGravityGrow)
{
    auto setting = New<ReverseGravityGlobalSetting>(*game);
    setting->parameter.fillLength = 2;
    game->globalSettings.push_back(setting);
    // The level is made anew once the setting is in the game's list, as the fixture's own level
    // was built before it.
    level = New<BlockerLevel>(*game, nullptr, 1);
    level->Load({"abcd", "bcda", "cdab", "dabc"});
    for (int x = 0; x < 4; ++x) level->Put(x, 0, New<ReverseGravityPanel>());
    level->Put(1, 3, New<ReverseGravityFillPiece>(ColorIndex(0)));
    level->Hit(1, 3);
    // The panels cover row 0 and the fill length is 2, so the zone must reach row 2. It grows in
    // all four columns, though the piece was hit in column 1 alone.
    for (Tile* tile : level->Tiles()) EXPECT_EQ(tile->IsReverseGravity(), tile->Y() <= 2) << tile->ToString();
}

}
