/*
 * Plays moves on boards of a few letters and checks both their effect on the level and what the
 * view is asked to show. InteractNow answers with no value for tiles that cannot be a move, with
 * an empty list for a swap that is undone, and with the interactions otherwise; Kinds turns that
 * into text. The view adds its calls to one string, so tests clear it between moves. Rows are
 * loaded top first while y counts from the bottom, so (0, 0) is the first letter of the last row.
 */
#include "match3/matching/AbilityInteraction.h"
#include "match3/matching/InteractionHelper.h"
#include "match3/matching/SingleTouchInteraction.h"
#include "tests/match3/InstantView.h"
#include "tests/match3/SpecialGame.h"

#include <gtest/gtest.h>

using namespace Engine;

namespace Gildrake
{

// Column and row are joined without a separator, so (2, 1) becomes "21"; this is unambiguous while
// both stay below 10.
static std::string At(const Tile& tile) { return fmt::format("{}{}", tile.X(), tile.Y()); }

/// Notes what it is asked to show.
class NotingView : public InstantView
{
public:
    std::string notes;

    Task<> OnSwap(Tile& from, Tile& to, SwapReason reason) override
    {
        return Note(fmt::format("swap {} {} {};", At(from), At(to), reason.Value()));
    }
    Task<> OnMerge(std::vector<Tile*> origins, Tile& dest, MergeCondition&) override
    {
        return Note(fmt::format("merge {} {};", At(*origins[0]), At(dest)));
    }
    Task<> OnMakeEntity(Tile& tile, Entity& entity, MakeEntityReason reason) override
    {
        return Note(fmt::format("make {} {} {};", At(tile), NameOf(entity.Index()), reason.Value()));
    }
    void OnMatchFailed(Tile& tile) override { notes += "failed " + At(tile) + ";"; }

private:
    Task<> Note(const std::string& note)
    {
        notes += note;
        return Task<>::Done();
    }
};

/// Moves on small boards without creators, so that only the move itself happens.
class Move : public testing::Test
{
protected:
    // Members are initialised in the order of declaration, and the level is built from the game
    // and the view, so those two have to come first.
    Ref<SpecialGame> game = New<SpecialGame>();
    Ref<NotingView> view = New<NotingView>();
    Ref<SampleLevel> level = New<SampleLevel>(*game, *view, 1);

    Tile& At(int x, int y) { return *level->GetTile(x, y); }
    template <class T> void Put(int x, int y, ColorIndex color = ColorIndex::NO_COLOR)
    {
        Ref<T> piece = New<T>();
        if (auto* carrier = piece->template As<IColor>()) carrier->SetColor(color);
        At(x, y).AddOrUpdateEntity(piece);
    }
    // "none" means no value at all, "" an empty list; the tests rely on this to tell a refused
    // move from a swap that was taken back.
    static std::string Kinds(const std::optional<Interactions>& moves)
    {
        if (!moves) return "none";
        std::string kinds;
        for (const Ref<IInteraction>& move : *moves)
            kinds += dynamic_cast<MatchInteraction*>(move.Get()) ? "match " : dynamic_cast<MergeCondition*>(move.Get()) ? "merge " : "tap ";
        return kinds;
    }
};

TEST_F(Move, ASwapPlaysOrIsTakenBack)
{
    level->Load({"defgh", "aaiaj", "klmno"});
    // The a from (3, 1) comes to (2, 1) and completes three a's in columns 0 to 2, which costs one
    // move.
    EXPECT_EQ(Kinds(level->InteractNow({&At(2, 1), &At(3, 1)})), "match ");
    EXPECT_EQ(view->notes, "swap 21 31 1;");
    EXPECT_EQ(level->AllowedMove(), 19);

    view->notes.clear();
    // Neither letter matches anything, so the swap is shown forward with reason 1 and back with
    // reason 2, and no move is charged.
    EXPECT_EQ(Kinds(level->InteractNow({&At(3, 0), &At(4, 0)})), "");
    EXPECT_EQ(view->notes, "swap 30 40 1;swap 40 30 2;");
    // Refused outright are two tiles that are not neighbours, three tiles, none, and a pair with a
    // held tile.
    EXPECT_EQ(Kinds(level->InteractNow({&At(0, 0), &At(2, 0)})), "none");
    EXPECT_EQ(Kinds(level->InteractNow({&At(0, 0), &At(1, 0), &At(2, 0)})), "none");
    EXPECT_EQ(Kinds(level->InteractNow({})), "none");
    const TileHold hold = At(0, 0).Hold();
    EXPECT_EQ(Kinds(level->InteractNow({&At(0, 0), &At(1, 0)})), "none");
    EXPECT_EQ(level->AllowedMove(), 19);
}

TEST_F(Move, MergesHappenInPlaceOrWithASwap)
{
    for (bool withSwap : {false, true})
    {
        game->enableMergeWithSwap = withSwap;
        level->Load({"defgh", "abiaj", "klmno"});
        Put<RainbowPiece>(0, 0);
        Put<LinePiece>(3, 0);
        Put<BombPiece>(3, 1);

        view->notes.clear();
        // Two special pieces merge in place whichever way the flag stands; it makes a difference
        // for the rainbow piece with the ordinary a above it.
        EXPECT_EQ(Kinds(level->InteractNow({&At(3, 1), &At(3, 0)})), "merge ");
        EXPECT_EQ(view->notes, "merge 31 30;");

        view->notes.clear();
        const auto moves = level->InteractNow({&At(0, 0), &At(0, 1)});
        EXPECT_EQ(Kinds(moves), "merge ");
        EXPECT_EQ(view->notes, withSwap ? "swap 00 01 1;" : "merge 00 01;");
        EXPECT_EQ(level->AllowedMove(), 18);
        const auto& merge = dynamic_cast<MergeCondition&>(*moves->front());
        EXPECT_EQ(dynamic_cast<IRainbowByMergeAbility&>(*merge.mergeAbility).Color(), ColorIndex(0));
        EXPECT_EQ(merge.mergeParameter, (std::vector<Tile*>{&At(0, 1), &At(0, 1), &At(0, 0)}));
    }
}

TEST_F(Move, EmptyTilesTakePiecesWhereTheGameAllowsIt)
{
    level->Load({"de..", "abia", "klmn"});
    // A piece and an empty tile can change places only under enableEmptySwap; two empty tiles
    // cannot even then.
    EXPECT_FALSE(InteractionHelper::CanSwap(*level, At(1, 2), At(2, 2)));
    game->enableEmptySwap = true;
    EXPECT_TRUE(InteractionHelper::CanSwap(*level, At(1, 2), At(2, 2)));
    EXPECT_FALSE(InteractionHelper::CanSwap(*level, At(2, 2), At(3, 2)));
}

TEST_F(Move, ATapSetsASpecialPieceOff)
{
    game->shuffle = New<ZeroShuffleRule>();
    const Ref<DestroyEntityMission> mission = New<DestroyEntityMission>(New<NormalPiece>(ColorIndex::ALL));
    // More than the 15 tiles can give, so the level is not won midway.
    mission->parameter.Goal = 100;
    level->Load({"defgh", "abiaj", "klmno"}, 20, {mission});
    Put<LinePiece>(2, 1);
    Interactions moves = level->Moves();
    ASSERT_EQ(moves.size(), 3u); // the tap, and the swaps with what lies left of it and below
    EXPECT_EQ(moves[0]->InputTiles(), (std::vector<Tile*>{&At(2, 1)}));
    EXPECT_EQ(moves[0]->Priority(), 30);
    EXPECT_EQ(level->GetBestInteraction()->InputTiles(), moves[0]->InputTiles());

    level->StartGame();
    level->Settle();
    EXPECT_TRUE(level->HandleUserInput({&At(2, 1)}));
    level->Settle();
    // The line piece clears its row, the top row drops by one, and without creators nothing fills
    // the gap.
    EXPECT_EQ(level->Picture(), ".....\ndefgh\nklmno\n");
    EXPECT_EQ(level->AllowedMove(), 19);
}

struct ShapeCase
{
    std::vector<std::string> rows; // x lies where the piece comes to
    // The other tiles of the match in the order they are reported, without the tile of x.
    std::vector<std::pair<int, int>> matched;
    const char* made;
    int priority;
};

TEST_F(Move, ShapesConsumeTheirTilesAndLeaveTheirPiece)
{
    using enum EntityIndex;
    // A lone a above x is taken along by the five in a row (fourth case) but left out of the plain
    // three (last case). The last digit of the priority equals the number of tiles listed, as in
    // 33 for three and 55 for five.
    const ShapeCase cases[] = {
        {{"defgh", "aaxij", "klmno"}, {{1, 1}, {0, 1}}, "", 2},
        {{"defgh", "aaxaj", "klmno"}, {{1, 1}, {0, 1}, {3, 1}}, "LINE_PIECE 1", 33},
        {{"daegh", "faijk", "lxmno", "paqrs"}, {{1, 2}, {1, 3}, {1, 0}}, "LINE_PIECE 0", 33},
        {{"deagh", "aaxaa", "klmno"}, {{2, 2}, {1, 1}, {0, 1}, {3, 1}, {4, 1}}, "RAINBOW_PIECE", 55},
        {{"deagh", "ijakl", "aaxno"}, {{2, 1}, {2, 2}, {1, 0}, {0, 0}}, "BOMB_PIECE", 34},
        {{"defgh", "iaakl", "maxno"}, {{2, 1}, {1, 0}, {1, 1}}, "FLY_AWAY_PIECE", 23},
        {{"defgh", "iajkl", "axamn"}, {{0, 0}, {2, 0}}, "", 2},
    };
    for (ShapeCase shape : cases)
    {
        int x = 0, y = 0;
        for (size_t row = 0; row < shape.rows.size(); ++row)
            if (const size_t column = shape.rows[row].find('x'); column != std::string::npos)
            {
                x = int(column);
                // Rows count from the top, y from the bottom: row 2 of 4 gives 4 - 1 - 2 = 1.
                y = int(shape.rows.size() - 1 - row);
                shape.rows[row][column] = 'a';
            }
        level->Load(shape.rows);
        SCOPED_TRACE(level->Picture());

        const Ref<MatchInteraction> match = InteractionHelper::CreateMatchData(*level, At(x, y), false);
        ASSERT_TRUE(match->matchCondition);
        std::vector<std::pair<int, int>> matched;
        for (const Tile* tile : match->MatchedTiles()) matched.emplace_back(tile->X(), tile->Y());
        EXPECT_EQ(matched, shape.matched);
        EXPECT_EQ(match->Priority(), shape.priority);

        const Ref<Entity> made = match->matchCondition->MakeEntity(*level, *match);
        std::string text = made ? NameOf(made->Index()) : "";
        // In the cases above, 1 goes with a match along a row and 0 with one along a column.
        if (const auto* line = dynamic_cast<LinePiece*>(made.Get())) text += fmt::format(" {}", int(line->LineDirection()));
        EXPECT_EQ(text, shape.made);
    }
}

}
