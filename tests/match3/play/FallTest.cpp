/*
 * Compares the game's drop pass with a plain one on 150 random boards. One sketch is loaded into
 * two levels, each falls by its own pass, and after each of up to 40 passes the pictures and drop
 * counts must agree; then the same tile loses its piece in both, so that something can fall again.
 * The plain pass settles the tiles that ask from above first, and feeds a waiting tile from the
 * side when no such request is left.
 */
#include "match3/blockers/PlainBlockers.h"
#include "match3/blockers/RectBlockers.h"
#include "match3/gimmicks/Locks.h"
#include "match3/gimmicks/Portals.h"
#include "match3/model/RectChecker.h"
#include "match3/model/WallChecker.h"
#include "match3/model/WallsAndDummies.h"
#include "tests/match3/SampleGame.h"

#include <queue>

#include <gtest/gtest.h>

using namespace Engine;

namespace Gildrake
{

/// The drop pass of the game, which leaves out whatever can come to nothing.
struct QuickFall : Match3PlayGameState
{
    QuickFall() : Match3PlayGameState(false) {}
    using Match3PlayGameState::FindDroppableTiles;
};

/// The same by its rules and nothing else: every tile asks for a piece, and all that got none wait for one from the side.
struct PlainFall : Match3PlayGameState
{
    std::queue<Tile*> asking;
    // Equal keys keep their order of insertion, so taking the first entry serves the tile that has
    // gone longest without a piece from the side.
    std::multimap<int, Tile*> waiting; // by the pass in which they were last fed from the side
    int pass = 0;

    PlainFall() : Match3PlayGameState(false) {}

    // True when a tile below would ask this one in turn. Both directions are compared because the
    // tile below may take its pieces from elsewhere.
    static bool FeedsOthers(const Tile& tile)
    {
        return std::ranges::any_of(tile.GravityDirectionTiles(),
                                   [&](const Tile* next) { return next->GravityRiseDirectionTiles().Contains(&tile); });
    }

    void AskAbove(IPlayGameController& level, Tile& tile)
    {
        // Asks upwards whether or not this tile finds a piece, so the queue runs dry only if no
        // chain of tiles leads back to itself.
        for (Tile* above : tile.GravityRiseDirectionTiles()) asking.push(above);
        FindDroppableTile(level, tile);
        if (!DropFrom(tile, level))
        {
            IncreaseDropCount(tile);
            waiting.emplace(tile.SideDropFrame(), &tile);
        }
        DecreaseDropCount(tile);
        for (Tile* above : tile.GravityRiseDirectionTiles())
            if (!WallChecker::HasWall(*above, tile) && RectChecker::HasSpace(level, *above, tile)) above->SetDropCount(tile.DropCount());
    }

    void AskBeside(IPlayGameController& level, Tile& tile)
    {
        if (!tile.CanPlacePiece()) return;
        FindDroppableTileFromSide(level, tile);
        if (Tile* from = DropFrom(tile, level))
        {
            tile.SetSideDropFrame(pass);
            // The tile that gave its piece now asks from above, before the next waiting tile gets
            // its turn.
            asking.push(from);
        }
    }

    void FindDroppableTiles(IPlayGameController& level) override
    {
        ++pass;
        for (Tile* tile : level.Tiles()) tile->SetDropCount(0);
        for (Tile* tile : level.Tiles())
            if (tile->CanDropped() && !FeedsOthers(*tile)) asking.push(tile);
        while (!asking.empty() || !waiting.empty())
            if (!asking.empty())
            {
                Tile& tile = *asking.front();
                asking.pop();
                AskAbove(level, tile);
            }
            else AskBeside(level, *waiting.extract(waiting.begin()).mapped());
    }
};

static std::vector<int> DropCounts(const SampleLevel& level)
{
    std::vector<int> counts;
    for (const Tile* tile : level.Tiles()) counts.push_back(tile->DropCount());
    return counts;
}

TEST(Falling, TakesNoShortCutThatShows)
{
    auto game = New<SampleGame>();
    for (const Ref<Entity>& kind :
         std::vector<Ref<Entity>>{New<FixedBlockerPiece>(), New<TopWall>(), New<RightWall>(), New<EntrancePortal>(), New<ExitPortal>(),
                                  New<PassableBlockerLock>(), New<MovableSpecialRectBlockerPiece>(2, 2, 1)})
        game->Add(kind);
    // A fixed seed and plain remainders instead of a distribution give the same boards with any
    // standard library.
    std::mt19937 random(7);
    for (int board = 0; board < 150; ++board)
    {
        // Mostly pieces and gaps, under creators; here and there something that sends them another way.
        const std::string cells = std::string(40, '?') + "........##~BBBTRP" + std::array{"LL", "EX", "MM"}[size_t(board % 3)];
        std::string sketch = "moves 9\nB = fixed_blocker_piece\nT = piece, top_wall\nR = piece, right_wall\nL = piece, falls left down\n"
                             "P = piece, passable_blocker_lock\nM = movable_special_rect_blocker_piece size=2x1\n"
                             "E = piece, entrance_portal targetIndex=1\nX = piece, exit_portal targetIndex=1\n";
        const size_t width = 3 + random() % 6, height = 3 + random() % 6;
        sketch += std::string(width, '+') + '\n';
        for (size_t row = 0; row < height; ++row, sketch += '\n')
            for (size_t column = 0; column < width; ++column)
            {
                // Repetition sets the odds: 40 of the 59 characters are '?', and the last two
                // change with board % 3.
                char cell = cells[random() % cells.size()];
                // Entrances go to the left half and exits to the right: at width 5, columns 0 and
                // 1 get E, columns 2 to 4 get X.
                if (cell == 'E' || cell == 'X') cell = "EX"[column >= width / 2]; // or pieces would fall in a ring
                if (cell == 'M' && column + 1 == width) cell = '.';
                sketch += cell;
            }

        Ref<SampleLevel> levels[2];
        Ref<Match3PlayGameState> falls[] = {New<QuickFall>(), New<PlainFall>()};
        for (int i : {0, 1})
        {
            levels[i] = New<SampleLevel>(*game, nullptr, board);
            LevelSketch::Load(*levels[i], sketch, {});
            falls[i]->InitializeAfterLoad(*levels[i]);
        }
        for (int pass = 1; pass <= 40; ++pass)
        {
            static_cast<QuickFall&>(*falls[0]).FindDroppableTiles(*levels[0]);
            static_cast<PlainFall&>(*falls[1]).FindDroppableTiles(*levels[1]);
            ASSERT_EQ(levels[0]->Picture(), levels[1]->Picture()) << "pass " << pass << " of\n" << sketch;
            ASSERT_EQ(DropCounts(*levels[0]), DropCounts(*levels[1])) << "pass " << pass << " of\n" << sketch;
            // Drawn once and used for both levels; a draw for each would take away different
            // pieces, and the pictures would part for that reason alone.
            const unsigned gone = random() % unsigned(levels[0]->Tiles().size());
            for (const auto& level : levels)
                if (!level->GetTile(int(gone))->HasCreator()) level->GetTile(int(gone))->RemoveEntity(Layer::PIECE);
        }
    }
}

}
