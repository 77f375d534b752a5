/*
 * Checks the bit board that keeps one run of words for each type, and the searches for possible
 * moves. The fixture's random boards are searched by the plain strategy and by the game's own, and
 * both results are compared as texts with each other and with what real swaps match. Smaller
 * boards written by hand then pin down single rules: ready matches, search areas, merges and lists
 * of tiles.
 */
#include "match3/abilities/HitAbility.h"
#include "match3/matching/BitBoard.h"
#include "match3/matching/InteractionHelper.h"
#include "match3/matching/MatchInteraction.h"
#include "match3/matching/MergeCondition.h"
#include "tests/match3/SampleGame.h"

#include <fstream>
#include <set>

#include <gtest/gtest.h>

using namespace Engine;

namespace Gildrake
{

TEST(BitBoard, KeepsARunOfWordsForEachType)
{
    BitBoard board(8, 8);
    board.CreateField(3);
    board.CreateField(7);
    // Each run has 64 / 32 + 1 = 3 words, so type 3 takes words 0 to 2 and type 7 starts at 3.
    EXPECT_EQ(board.GetOffset(7), 3); // 64 cells take a word more than they need

    board.SetBits(3, 63);
    board.SetBits(7, 63);
    board.SetBits(7, 0);
    // Cell 63 is bit 31 of the second word, as 63 = 32 + 31. The third word stays 0.
    EXPECT_TRUE(board.GetField(1).IsSet(31));
    EXPECT_EQ(board.GetField(2).Value, 0u);

    // Moves the cell for all types at once. Other bits, such as cell 0 of type 7, stay where they
    // are.
    board.Move(63, 10);
    EXPECT_TRUE(board.IsSet(3, 10) && board.IsSet(7, 10) && board.IsSet(7, 0));
    EXPECT_FALSE(board.IsSet(3, 63) || board.IsSet(7, 63) || board.IsSet(3, 0));

    board.SetBits(5, 1); // a type that is not there
    EXPECT_FALSE(board.HasField(5) || board.IsSet(5, 1));
    // The spare word would have room for bit 64, but the limit is the number of cells, so the last
    // valid index is 63.
    EXPECT_THROW(board.SetBits(3, 64), std::out_of_range);
}

TEST(BitBoard, WritesItsPictureToAFile)
{
    BitBoard board(3, 2);
    board.CreateField(5);
    board.SetBits(5, board.ToIndex(0, 0));
    board.SetBits(5, board.ToIndex(2, 1));
    // The picture has the top row first: (2, 1) is the 1 at the upper right and (0, 0) the one at
    // the lower left.
    const std::string path = testing::TempDir() + "bits.txt", picture = "type == 5\n001\n100\n\n";
    // ToString adds to the end of the file, so one left by an earlier run would spoil the
    // comparison.
    std::remove(path.c_str());
    EXPECT_EQ(BitBoard::ToString(board, path), picture);
    BitBoard twice = board;
    twice.CreateField(5); // a second run of the type, which nobody finds
    EXPECT_EQ(BitBoard::ToString(twice), picture + "type == 5\n000\n000\n\n");
    BitBoard::ToString(board, path);
    std::ifstream file(path);
    // Two calls with the path leave two pictures, each followed by one more line break. The call
    // without a path in between writes nothing here.
    EXPECT_EQ(std::string(std::istreambuf_iterator<char>(file), {}), picture + "\n" + picture + "\n");
}

/// Random boards with holes, empty tiles, locked tiles and special pieces in them.
class MatchSearch : public testing::Test
{
protected:
    // A fixed seed, so each run of a test meets the same boards.
    std::mt19937 random{7};
    Ref<SampleGame> game = New<SampleGame>();
    Ref<Match3InteractionStrategy> plain = New<Match3InteractionStrategy>();
    Ref<SampleLevel> level = New<SampleLevel>(*game, nullptr, 1);

    void LoadRandomBoard()
    {
        // Two to six colours on three to seven rows and columns. Few colours give many matches,
        // many give few, and small boards bring the edges into play.
        const int colors = 2 + int(random() % 5);
        std::vector<std::string> rows(3 + random() % 5, std::string(3 + random() % 5, ' '));
        for (std::string& row : rows)
            for (char& cell : row)
                cell = random() % 30 == 0 ? '#' : random() % 30 == 0 ? '.' : char('a' + int(random() % unsigned(colors)));
        level->Load(rows);
    }

    /// Other colours on the same board.
    void Recolor()
    {
        const int colors = 2 + int(random() % 5);
        for (Tile* tile : level->Tiles())
            if (auto* piece = dynamic_cast<NormalPiece*>(tile->Piece())) piece->SetColor(ColorIndex(int(random() % unsigned(colors))));
    }

    /// Swaps with their shapes and all that they match.
    using Moves = std::multiset<std::string>;
    // Turns a match into text, so that results of different searches can be compared by value and
    // printed. The condition must be set, as it is used unchecked. A multiset keeps equal texts
    // apart, so a move found twice is noticed.
    static std::string Describe(const MatchInteraction& match)
    {
        const MatchCondition& condition = *match.matchCondition.Get();
        std::string text = InteractionHelper::GetInputIndexString(match) + " " + typeid(condition).name();
        std::vector<int> tiles;
        for (const Tile* tile : match.MatchedTiles()) tiles.push_back(tile->Index());
        return text + fmt::format(" {} {}", fmt::join(tiles, ","), match.Priority());
    }
    /// Two equal pieces that change places leave the board as it is: only trying it out counts the matches that stand there already.
    static bool AreEqual(const Tile& a, const Tile& b) { return a.GetColor() == b.GetColor(); }

    Moves Find(IInteractionStrategy& strategy, std::optional<BoardArea> area = {})
    {
        Moves moves;
        for (const Ref<IInteraction>& move : strategy.CreateInteractionInfos(*level, area))
            if (const auto* match = dynamic_cast<const MatchInteraction*>(move.Get());
                match && !AreEqual(*match->InputTiles()[0], *match->InputTiles()[1]))
                moves.insert(Describe(*match));
        return moves;
    }

    /// What really matches after each swap.
    Moves Play()
    {
        // Looking only right and up meets each pair of neighbours once.
        Moves moves;
        for (Tile* tile : level->Tiles())
            for (Tile* next : {tile->Right(), tile->Up()})
            {
                if (!next || AreEqual(*tile, *next) || !InteractionHelper::CanSwap(*level, *tile, *next)) continue;
                InteractionHelper::SwapMovableEntity(*tile, *next);
                for (const Ref<MatchInteraction>& match : MatchInteraction::Generate(*level, *tile, *next)) moves.insert(Describe(*match));
                // Swaps back before the next pair, as each swap must be tried on the unchanged
                // board.
                InteractionHelper::SwapMovableEntity(*tile, *next);
            }
        return moves;
    }
};

TEST_F(MatchSearch, BothSearchesFindWhatSwapsReallyMatch)
{
    size_t found = 0;
    for (int i = 0; i < 2000; ++i)
    {
        // A new board every 50 rounds makes 40 boards in all. In between only the colours change.
        if (i % 50 == 0) LoadRandomBoard();
        Recolor();
        // Holds about one tile in 40. They last to the end of the round, so both searches and the
        // swaps see the same tiles held, and they are gone before the next board is loaded.
        std::vector<TileHold> holds;
        for (Tile* tile : level->Tiles())
            if (random() % 40 == 0) holds.push_back(tile->Hold());

        const std::string before = level->Picture();
        const Moves expected = Find(*plain);
        ASSERT_EQ(Find(*game->strategy), expected) << level->Picture();
        // A search may try things out but must leave the board as it was.
        ASSERT_EQ(level->Picture(), before);
        // Swapping for real is done in every tenth round only, 200 times in all.
        if (i % 10 == 0) ASSERT_EQ(Play(), expected) << level->Picture();
        found += expected.size();

        // MayMatch may say yes too often but never no where a match can be made, or a search that
        // relies on it would miss moves.
        for (Tile* tile : level->Tiles())
            if (const auto match = plain->CreateMatchData(*level, *tile, false); match->matchCondition || match->temporary)
                ASSERT_TRUE(plain->MayMatch(*level, *tile)) << tile->ToString() << '\n' << level->Picture();
    }
    // Keeps the test from passing on empty results: more than 5000 moves in 2000 rounds is over
    // 2.5 a round.
    EXPECT_GT(found, 5000u);
}

// The row "aaah" holds a finished match, so the board is unstable. A swap elsewhere would leave
// that match standing, but it did not make it and so is no move.
TEST_F(MatchSearch, AReadyMatchIsNoMove)
{
    level->Load({"defg", "aaah", "klmn"});
    EXPECT_TRUE(game->strategy->IsUnstable(*level, {}));
    EXPECT_FALSE(InteractionHelper::IsInteractable(*level, {}));
}

TEST_F(MatchSearch, NothingIsSeenBeyondTheArea)
{
    level->Load({"defgh", "aaiaj", "klmno"});
    // The one move swaps columns 2 and 3, which turns "aaiaj" into "aaaij". An area that ends at
    // column 2 cuts off the piece it needs, while one far larger than the board changes nothing.
    EXPECT_EQ(Find(*game->strategy).size(), 1u);
    EXPECT_EQ(Find(*game->strategy, BoardArea(-9, 99, -9, 99)).size(), 1u);
    EXPECT_EQ(Find(*game->strategy, BoardArea(0, 2, 0, 2)).size(), 0u);
    EXPECT_EQ(Find(*plain, BoardArea(0, 2, 0, 2)).size(), 0u);
}

TEST_F(MatchSearch, TwoNormalPiecesMergeWhereTheGameHasARuleForThem)
{
    game->merges = {New<MergeCondition>(EntityIndex::NORMAL_PIECE, EntityIndex::NORMAL_PIECE, New<HitAllAbility>(), false, false, 0)};
    level->Load({"ab", ".c"});
    std::vector<std::string> merges;
    for (const Ref<IInteraction>& move : game->strategy->CreateInteractionInfos(*level, {}))
        if (dynamic_cast<const MergeCondition*>(move.Get())) merges.push_back(InteractionHelper::GetInputIndexString(*move));
    // The empty tile leaves two pairs, a with b and b with c, and two directions for each make 4.
    EXPECT_EQ(merges.size(), 4u) << fmt::format("{}", fmt::join(merges, " ")); // each pair from both sides
}

TEST_F(MatchSearch, TilesAreSearchedWhereTheyStand)
{
    level->Load({"bcbc", "aaab", "cbcb"});
    // The cast is unchecked and relies on the game's strategy being of this type.
    auto& strategy = static_cast<Match3InteractionStrategyToJob&>(*game->strategy);
    // Two tiles are given by index, and only the middle of "aaa" yields a match. Its matched tiles
    // are the two beside it, without the selected tile itself.
    const auto matches = strategy.GenerateMatchInteractionDataInJob(*level, {}, {0, level->GetTile(1, 1)->Index()}, false);
    ASSERT_EQ(matches.size(), 1u);
    EXPECT_EQ(matches[0]->SelectedTile(), level->GetTile(1, 1));
    EXPECT_EQ(matches[0]->MatchedTiles(), (std::vector<Tile*>{level->GetTile(0, 1), level->GetTile(2, 1)}));
    EXPECT_TRUE(strategy.IsUnstable(*level, {}));
    // This area is the bottom row alone, and the match stands in the row above it.
    EXPECT_FALSE(strategy.IsUnstable(*level, BoardArea(0, 3, 0, 0)));
}

}
