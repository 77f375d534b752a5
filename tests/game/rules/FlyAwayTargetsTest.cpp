/*
 * Checks which tiles flyers choose, for three strategies that rate a board in different ways.
 * Boards holds drawn levels with the tiles a good flyer may choose, and CountGoodFlights plays
 * each of them a hundred times and counts the hits. The other tests ask how flyers of one move
 * share goals, which kinds are ruled out and how many flyers a tough blocker gets. Strategies
 * remember ratings between calls, so a test has to clear them once its board is complete and
 * before it asks for targets.
 */
#include "game/rules/blockers/CustomFixedBlockerPiece.h"
#include "game/rules/board/TargetEntityFlyawayStrategy.h"
#include "game/rules/board/TileFlyawayCalculator.h"
#include "game/rules/spare/CustomDynamicFlyAwayAttackStrategy.h"
#include "game/rules/spare/CustomFlyawayStrategy.h"
#include "match3/abilities/SpreadingClears.h"
#include "tests/game/rules/DrawnLevel.h"

#include <gtest/gtest.h>

namespace Custom
{

namespace
{

// One case of the table. The strings of rows and goals must have the same shape, since a target
// found on the one is looked up in the other.
struct Board
{
    const char* name;
    std::vector<std::string> rows;
    std::vector<std::string> goals; // the same board with a star where a player would send the flyer
    char mission = 0; // the piece that is to be destroyed; any colour without it
    Ref<Ability> carried = {}; // by the flyer
};

// This and Bomb make the samples that stand in the table. CountGoodFlights clones them for each
// run, so no strategy works on the ability another one has used.
Ref<Ability> Row() { return New<RemoveLineWithSpreadAbility>(LineDirection::HORIZONTAL, ColorIndex::NO_COLOR, true); }
Ref<Ability> Bomb() { return New<RemoveRhombusBombWithSpreadAbility>(ColorIndex::NO_COLOR, 1, false, true); }

const std::vector<Board>& Boards()
{
    // Built at the first call and not destroyed at exit, so the abilities in it take no part in
    // the order in which static objects go.
    [[clang::no_destroy]] static const std::vector<Board> boards{
        {"a blocker, not one of many pieces", {"abcab", "bcObc", "cabca"}, {"     ", "  *  ", "     "}, 'O'},
        {"the colour that is still needed", {"bcbcb", "cbcac", "bcbcb"}, {"     ", "   * ", "     "}, 'a'},
        {"what matches cannot break before what they can", {"aCbca", "bcabc", "cabSa"}, {"     ", "     ", "   * "}, 'S'},
        {"never what must not be hit", {"DDDDD", "DDODD", "DDDDD"}, {"     ", "  *  ", "     "}, 'O'},
        {"the last lamp that is off", {"lbCal", "bLabC", "laCbl"}, {"     ", " *   ", "     "}, 'L'},
        {"the way of a treasure, not the treasure", {"bbTbb", "##b##", "##c##"}, {"     ", "  *  ", "  *  "}, 'T'},
        {"a row where three stand, with a line", {"aObca", "bcabc", "OaObO", "bcabc"}, {"     ", "     ", "*****", "     "}, 'O', Row()},
        {"the middle of a heap, with a bomb",
         {"Oabcabc", "bcaObab", "abOOObc", "bcaOcab", "cabcabO", "abcabca"},
         {"       ", "       ", "   *   ", "       ", "       ", "       "},
         'O',
         Bomb()},
    };
    return boards;
}

/// How many of a hundred flyers go where a player would send them, each on a board as it is drawn.
int CountGoodFlights(const Board& board, IDynamicFlyawayAttackStrategy& strategy, const std::function<void()>& forget)
{
    auto game = New<CustomGameInitializer>();
    auto level = New<DrawnLevel>(*game);
    level->Draw(board.rows, board.mission ? DrawnLevel::PieceOf(board.mission) : New<CustomNormalPiece>(ColorIndex::ALL));
    // The flyer gets its own clone of the load, or null if the board names none.
    auto ability = New<DynamicFlyAwayAbility>(1, nullptr, board.carried ? board.carried->Clone() : nullptr);
    int good = 0;
    for (int i = 0; i < 100; ++i)
    {
        // Each flight has to count as the first of its move. With the memory of the last one kept,
        // the next flyer could be given another goal, as OfOneMoveAreShared expects.
        forget();
        const auto flights = strategy.GetDynamicFlyAwayData(*level, 1, {}, ability.Get(), level->GetTile(0, 0));
        // No flight, more than one, or one without a target counts as a miss.
        if (flights.size() != 1 || !flights[0]->TargetTile()) continue;
        const Tile& target = *flights[0]->TargetTile();
        // Rows are written from the top, while Y counts from the bottom. On a board four rows
        // high, a target with Y 1 is looked up in row 4 - 1 - 1 = 2, the third string.
        good += board.goals[size_t(level->Height() - 1 - target.Y())][size_t(target.X())] == '*';
    }
    return good;
}

}

TEST(FlyAwayTargets, AreWhereAPlayerWouldSendThem)
{
    auto byTile = New<TargetEntityFlyawayStrategy>();
    auto byMove = New<CustomFlyawayStrategy>();
    auto byMission = New<CustomDynamicFlyAwayAttackStrategy>();
    for (const Board& board : Boards())
    {
        SCOPED_TRACE(board.name);
        // Ninety of a hundred leaves room for ten strays. This memory is cleared through the
        // object, that of the other two through functions of their classes.
        EXPECT_GE(CountGoodFlights(board, *byTile, [&] { byTile->ClearCache(); }), 90);

        // It sends one of five elsewhere on purpose.
        EXPECT_GE(CountGoodFlights(board, *byMove, CustomFlyawayStrategy::ResetCachedData), 65);
        // The reset belongs to the base class, where this strategy keeps what it remembers.
        EXPECT_GE(CountGoodFlights(board, *byMission, DynamicFlyAwayAttackStrategy::ResetCachedData), 90);
    }
}

/// The flyers of one move see one rating, and each gets a goal of its own as long as there are enough.
TEST(FlyAwayTargets, OfOneMoveAreShared)
{
    auto game = New<CustomGameInitializer>();
    auto level = New<DrawnLevel>(*game);
    // Four blockers in the corners for the four flyers below: the set reaches four only if no goal
    // is given twice.
    level->Draw({"OabcO", "bcabc", "OabcO"}, DrawnLevel::PieceOf('O'));
    CustomFlyawayStrategy::ResetCachedData();
    auto strategy = New<CustomFlyawayStrategy>();
    std::set<const Tile*> goals;
    for (int flyer = 0; flyer < 4; ++flyer)
        for (Tile* tile : strategy->GetTargetTilesOrderByPriority(*level, 1, {}, nullptr)) goals.insert(tile);
    EXPECT_EQ(goals.size(), 4u);
    EXPECT_TRUE(strategy->GetTargetTilesOrderByPriority(*level, 0, {}, nullptr).empty());

    // A copy of the level has tiles of its own.
    const Ref<IPlayGameController> copy = level->Clone();
    // The strategy has just rated the original. If it answered from that memory, the tile would
    // belong to the wrong level, and the lookup by index in the copy would give another pointer.
    const std::vector<Tile*> inCopy = strategy->GetTargetTilesOrderByPriority(*copy, 1, {}, nullptr);
    ASSERT_EQ(inCopy.size(), 1u);
    EXPECT_EQ(copy->GetTile(inCopy[0]->Index()), inCopy[0]);
    copy->DestroySelf();
}

// Asks the filter directly, by kind and without a board. The two kinds at the end show that it
// does not turn everything down.
TEST(FlyAwayTargets, AreNeverTheKindsThatFlyersSpare)
{
    for (const EntityIndex kind :
         {EntityIndex::COLLECT_COLOR_LOCK, EntityIndex::COLLECT_ENTITY_LOCK, EntityIndex::DIRECTION_CLEAR_BLOCKER_PIECE})
        EXPECT_FALSE(TileFlyawayCalculator::IsValidTarget(kind));
    EXPECT_TRUE(TileFlyawayCalculator::IsValidTarget(EntityIndex::DURABLE_COVER));
    EXPECT_TRUE(TileFlyawayCalculator::IsValidTarget(EntityIndex::NORMAL_PIECE));
}

/// A blocker that takes three hits gets three flyers of one move, if it is the only goal.
TEST(FlyAwayTargets, TakeAsManyFlyersAsHits)
{
    auto game = New<CustomGameInitializer>();
    auto level = New<DrawnLevel>(*game);
    level->Draw({"abc", "b.a", "cab"}, DrawnLevel::PieceOf('O'));
    Tile& goal = *level->GetTile(1, 1);
    // Set after drawing, because the letter O stands for a blocker that takes one hit. The goal
    // still names that kind of piece.
    goal.SetEntity(New<CustomFixedBlockerPiece>(3));
    const auto flyersTo = [&](IDynamicFlyawayAttackStrategy& strategy)
    {
        auto ability = New<DynamicFlyAwayAbility>(3, nullptr, nullptr);
        // Three flights are asked for at once, and those that end on the blocker are counted. A
        // flight without a target is not equal to its address and so does not count.
        return std::ranges::count_if(strategy.GetDynamicFlyAwayData(*level, 3, {}, ability.Get(), nullptr),
                                     [&](const Ref<FlyAwayAttackData>& flight) { return flight->TargetTile() == &goal; });
    };
    // Both memories outlive a test, so they are cleared here, after the blocker has been swapped
    // in.
    CustomFlyawayStrategy::ResetCachedData();
    DynamicFlyAwayAttackStrategy::ResetCachedData();
    EXPECT_EQ(flyersTo(*New<CustomFlyawayStrategy>()), 3);
    EXPECT_EQ(flyersTo(*New<CustomDynamicFlyAwayAttackStrategy>()), 3);
}

}
