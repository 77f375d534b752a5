/*
 * Runs single after-move steps on small boards and checks what one turn changes. Entities are put
 * in by hand, Turn stands for the end of a move, and the tests read the entities right after it
 * without running the clock. The level has no view and a fixed seed.
 */
#include "tests/match3/blockers/BlockerGame.h"

#include <gtest/gtest.h>

using namespace Engine;

namespace Gildrake
{

namespace
{

class BlockerStepsTest : public testing::Test
{
protected:
    Ref<BlockerGame> game = New<BlockerGame>();
    Ref<BlockerLevel> level = New<BlockerLevel>(*game, nullptr, 1);

    void Turn(AfterMatchStep& step, bool timePaused = false) { step.Activate(*level, timePaused).Start(); }
    int Count(EntityIndex index) const
    {
        return int(std::ranges::count_if(level->Tiles(), [&](const Tile* tile) { return tile->HasEntity(index); }));
    }
};

}

TEST_F(BlockerStepsTest, GrowPiecesSpreadOverNormalPiecesInTurnsWithoutHarm)
{
    level->Load({"#####", "#a..#", "#.ga#", "#####"});
    auto piece = level->Put(2, 1, New<GrowPiece>(1, 3));
    auto step = New<CheckGrowStep>();

    Turn(*step, true);
    EXPECT_EQ(piece->Durability(), 1);
    Turn(*step); // the piece to the right is the only one that can be grown over
    EXPECT_EQ(piece->Durability(), 2);
    EXPECT_TRUE(level->GetTile(3, 1)->HasEntity(EntityIndex::GROW_PIECE));
    EXPECT_EQ(Count(EntityIndex::GROW_PIECE), 2);

    // Gives the pair a normal piece to grow over, so that the next two turns without growth are
    // due to the harm and the newness, not to a lack of room.
    level->Put(2, 2, New<NormalPiece>(ColorIndex(0)));
    step->OnHitEntity(*piece);
    Turn(*step);
    EXPECT_EQ(Count(EntityIndex::GROW_PIECE), 2) << "one was harmed";
    piece->justCreated = true;
    level->GetTile(3, 1)->GetEntity<GrowPiece>()->justCreated = true;
    Turn(*step);
    EXPECT_EQ(Count(EntityIndex::GROW_PIECE), 2) << "both had just come";
    Turn(*step);
    EXPECT_EQ(Count(EntityIndex::GROW_PIECE), 3);

    // The a at (1, 2) borders on the third piece and could be grown over, so it is the step's
    // other kind that holds growth back.
    Ref<AfterMatchStep> otherKind = New<CheckGrowStep>(1);
    Turn(*otherKind);
    EXPECT_EQ(Count(EntityIndex::GROW_PIECE), 3);
}

TEST_F(BlockerStepsTest, AGrowPieceWithstandsTheFrameInWhichItComes)
{
    level->Load({"aba", "bab"});
    auto piece = level->Put(0, 0, New<GrowPiece>(1, 1));
    // Marks the piece as made during play. No frame passes before the hit, which therefore takes
    // nothing.
    piece->OnCreateInGame(*level);
    level->Hit(0, 0);
    EXPECT_EQ(piece->Durability(), 1);
}

TEST_F(BlockerStepsTest, ATimeBombEndsTheLevelWhenItsCountRunsOut)
{
    level->LoadEndless({"abcab", "bcabc", "abcab"});
    level->StartGame();
    ASSERT_TRUE(level->Settle());
    auto bomb = level->Put(1, 1, New<TimeBombPiece>(ColorIndex(0), 2));
    auto step = New<CheckTimeCountStep>();
    // A count of 2 lasts three turns: the first leaves it at 2, the second makes it 1 and the
    // third ends the level. The turn with time paused in between doesn't count.
    for (int left : {2, 1})
    {
        Turn(*step);
        EXPECT_EQ(bomb->TimeCount(), left);
    }
    Turn(*step, true);
    EXPECT_EQ(bomb->TimeCount(), 1);
    EXPECT_FALSE(level->IsOver());
    Turn(*step);
    EXPECT_EQ(level->GetCurrentStateIndex(), GameStateIndex::FAIL);
}

TEST_F(BlockerStepsTest, ColorsAndStrengthChangeOnceATurn)
{
    level->Load({"abcab", "bcabc", "abcab"});
    auto blocker = level->Put(1, 1, New<ChangeColorBlockerPiece>(ColorIndex::RANDOM, 2, 2, 1));
    auto invincible = level->Put(0, 0, New<MovableTurnInvincibleBlockerPiece>(true, 2));
    auto regenerating = level->Put(4, 0, New<RegenerateBlockerPiece>(RegenerateType::RegenerateAll, 3));
    auto chameleon = level->Put(4, 2, New<ChameleonPiece>(ColorIndex(0)));
    EXPECT_GE(blocker->Color().Value(), 0) << "drawn as it comes into play";
    level->Hit(0, 0);
    level->Hit(4, 0);
    EXPECT_EQ(invincible->Durability(), 2);
    EXPECT_EQ(regenerating->Durability(), 2);

    auto turn = New<CheckTurnChangeStep>();
    const ColorIndex before = blocker->Color();
    // The first turn ends the invincibility but heals nothing, and a second one without a hit
    // brings the other blocker from 2 back to 3.
    Turn(*turn);
    EXPECT_NE(blocker->Color(), before);
    EXPECT_FALSE(invincible->IsInvincible());
    EXPECT_EQ(regenerating->Durability(), 2) << "it was hit in this turn";
    Turn(*turn);
    EXPECT_EQ(regenerating->Durability(), 3);

    std::set<ColorIndex> colors;
    auto chameleons = New<CheckChameleonStep>();
    for (int i = 0; i < 50; ++i)
    {
        Turn(*chameleons);
        colors.insert(chameleon->Color());
    }
    // The game has five colours, and fifty turns must have shown each of them.
    EXPECT_EQ(colors.size(), 5u);
    EXPECT_TRUE(level->GetTile(4, 2)->Checked());
}

TEST_F(BlockerStepsTest, FullGaugesGoOffTogether)
{
    // Logs each phase with its column, b before, a at and e after activation. Column 1 refuses and
    // must not appear.
    class Gauge : public Piece<ZeroParameter>, public IPermanentGauge
    {
        ENTITY(Gauge)

    public:
        explicit Gauge(std::string* log = nullptr) : Piece(EntityIndex::PERMANENT_CONNECTED_GAUGE_PIECE), log(log) {}
        bool CanActivateGauge(IPlayGameController&, Tile& tile) override { return tile.X() != 1; }
        Task<> BeforeActivateGauge(IPlayGameController&, Tile& tile) override { return Note('b', tile); }
        Task<> ActivateGauge(IPlayGameController&, Tile& tile) override { return Note('a', tile); }
        Task<> OnAfterActivated(IPlayGameController&, Tile& tile) override { return Note('e', tile); }

    private:
        Task<> Note(char what, Tile& tile)
        {
            *log += fmt::format("{}{} ", what, tile.X());
            return Task<>::Done();
        }
        std::string* log;
    };
    std::string log;
    level->Load({"abc"});
    for (int x : {0, 1, 2}) level->Put(x, 0, New<Gauge>(&log));
    // A phase goes through all willing gauges before the next begins, so 0 and 2 both prepare
    // before either goes off. Paused time doesn't hold them back.
    Turn(*New<CheckPermanentGaugeStep>(), true);
    EXPECT_EQ(log, "b0 b2 a0 a2 e0 e2 ");
}

}
