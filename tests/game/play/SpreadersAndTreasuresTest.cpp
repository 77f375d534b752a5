#include "tests/ContactSheet.h"
#include "tests/game/play/PlayedLevelTest.h"

#include "game/rules/abilities/CustomSpreadSpecialShadeAbility.h"
#include "game/rules/abilities/CustomWideCrossWithSpreadAbility.h"
#include "game/rules/overlays/CustomCheckChurrosStep.h"
#include "game/rules/overlays/CustomRollUp.h"
#include "game/rules/spreaders/CloseSteps.h"
#include "game/rules/spreaders/CustomPermanentPieceSpreader.h"
#include "game/rules/treasures/CustomTreasurePiece.h"
#include "match3/abilities/HitAbility.h"
#include "match3/play/TurnChangeSteps.h"

namespace Custom
{

namespace
{

/// The kinds on the screen. Beside each sketch stands a rainbow, which is a move, so that nothing is shuffled.
class ThrowersTest : public PlayedLevelTest
{
protected:
    void Begin(const std::string& head, std::vector<std::string> rows)
    {
        std::string sketch = "moves 20\ncolors red yellow green blue\n" + head + "\ngoal any 999\n";
        for (size_t row = 0; row < rows.size(); ++row) sketch += rows[row] + (row + 1 == rows.size() ? "#@\n" : "##\n");
        Enter(Level(sketch));
    }
    void TearDown() override { Leave(); }

    static void Strike(IPlayGameController& level, int x, int y)
    {
        level.GetTile(x, y)->Hit(level, HitType::ABILITY, New<HitOneTileAbility>(false, HitType::ABILITY)).Start();
    }
    void Hit(int x, int y, int times = 1)
    {
        for (; times > 0; --times, Wait()) Strike(Game(), x, y);
    }
    /// With FILMS=1 all that is waited for goes into a film.
    void Wait(int frames = 120)
    {
        for (; frames > 0; frames -= 12, Step(12))
            if (std::getenv("FILMS")) film.AddFrame({0, 280, 720, 720}, 4);
    }
    void ChangeTurn()
    {
        New<CheckTurnChangeStep>()->Activate(Game(), false).Start();
        Wait();
    }
    int Count(EntityIndex index) const { return Game().GetEntityCount(index); }
    int CountOf(ColorIndex color) const
    {
        return int(std::ranges::count_if(Game().Tiles(), [&](const Tile* tile)
        { return tile->HasEntity(EntityIndex::NORMAL_PIECE) && tile->GetColor() == color; }));
    }
    int Remaining() const { return Game().Missions().front()->GetRemainCount(Game()); }
    std::string StateAt(int x, int y, std::string_view path = ".")
    {
        Node& view = Page().GameView().GetTileView(At(x, y))->GetEntityView(Layer::PIECE)->Transform();
        return std::string(Ptr(Ptr(view.Find(path))->Get<Animation>())->State());
    }

    ~ThrowersTest() override
    {
        if (std::getenv("FILMS")) film.Save(fmt::format("kinds/{}", testing::UnitTest::GetInstance()->current_test_info()->name()));
    }
    ContactSheet film{1840};
};

TEST_F(ThrowersTest, AMachineWhoseGoalLacksFiveThrowsThreeThenTwoAndCloses)
{
    Begin("goal orange 5\nM = machine", {"r#y#g#b", "y#g#b#r", "M#M####"});
    Hit(0, 0, 2);
    EXPECT_EQ(CountOf(CustomColorIndex::ORANGE), 0);
    EXPECT_EQ(StateAt(0, 0), "03idle");
    const auto thrown = [this] { return CountOf(CustomColorIndex::ORANGE) + 5 - Remaining(); };
    Hit(0, 0);
    EXPECT_EQ(thrown(), 3);

    const Ref<IPlayGameController> copy = Game().Clone();
    for (int hit = 0; hit < 3; ++hit) Strike(*copy, 0, 0);
    EXPECT_FALSE(copy->GetTile(2, 0)->GetEntity<CustomPermanentNormalPieceSpreader>()->IsActiveSpreader());
    EXPECT_TRUE(At(2, 0).GetEntity<CustomPermanentNormalPieceSpreader>()->IsActiveSpreader());
    copy->DestroySelf();

    Hit(0, 0, 3);
    EXPECT_EQ(thrown(), 5);
    EXPECT_EQ(StateAt(0, 0), "off");
    EXPECT_EQ(StateAt(2, 0), "off");
    Hit(2, 0, 3);
    EXPECT_EQ(thrown(), 5);
}

TEST_F(ThrowersTest, APuffSquirtsAfterTheMoveAndClosesWhenTheGoalIsCovered)
{
    Begin("goal purple 4\nP = sprinkler", {"#r#", "yPg", "#b#"});
    Hit(1, 1, 2);
    EXPECT_EQ(StateAt(1, 1), "trembling");
    EXPECT_EQ(CountOf(CustomColorIndex::PURPLE), 0);
    New<CheckEveryAfterPlayStateStep>()->Activate(Game(), false).Start();
    EXPECT_EQ(StateAt(1, 1), "play");
    Wait();
    EXPECT_EQ(CountOf(CustomColorIndex::PURPLE), 4);
    EXPECT_EQ(StateAt(1, 1), "close");
}

TEST_F(ThrowersTest, SpreadersWithoutAGoalAreClosedBeforeTheFirstMove)
{
    Begin("P = sprinkler\nM = machine", {"ryg", "PbM"});
    EXPECT_EQ(StateAt(0, 0), "close");
    EXPECT_EQ(StateAt(2, 0), "off");
}

using TreasuresTest = ThrowersTest;

TEST_F(TreasuresTest, AFridgeLetsOutFourPuddings)
{
    Begin("goal pudding 9\nF = fridge", {"\"\"rygb", "F\"gbry"});
    for (int puddings : {0, 1, 2, 3, 4})
    {
        Hit(1, 1);
        EXPECT_EQ(Count(EntityIndex::TREASURE_PIECE), puddings);
    }
    EXPECT_EQ(Count(EntityIndex::DESTROY_WITH_SPREAD_TREASURE_PIECE), 0);
}

TEST_F(TreasuresTest, ABigPuddingLosesAPointAnAbilityAndFallsToItsGoalWhenFree)
{
    Begin("goal big-pudding 1\ngoal pudding 1\nB = big-pudding\nP = pudding\nE = exit\nX = red, exit", {"\"\"##", "B\"#P", "EE#X"});
    const Ref<CustomTreasurePiece> pudding(At(0, 1).GetEntity<CustomTreasurePiece>());
    const Ref<Ability> blast = New<RemoveWideCrossWithSpreadAbility>();
    for (Tile* tile : Game().GetRectAreaTiles(*pudding)) tile->Hit(Game(), HitType::ABILITY, blast).Start();
    EXPECT_EQ(pudding->Durability(), 3);

    Game().SavePlay();
    Hit(0, 1);
    Game().RecoverPlay();
    EXPECT_EQ(pudding->Durability(), 3);
    EXPECT_FALSE(pudding->CanMove());

    Hit(0, 1, 3);
    Hit(3, 1);
    EXPECT_TRUE(At(3, 1).HasEntity(EntityIndex::TREASURE_PIECE));
    Hit(3, 0);
    Game().PushState(GameStateIndex::PLAY);
    Wait(300);
    EXPECT_EQ(Count(EntityIndex::TREASURE_PIECE), 0);
    EXPECT_EQ(Remaining(), 0);
}

using StripsTest = ThrowersTest;

TEST_F(StripsTest, AStripGoesFromItsEndAndCountsOnce)
{
    Begin("goal jelly\ngoal churros\nJ = jelly path=rrr\nC = churros path=rurdd", {"r..g", "C..y", "gb.r", "J..."});
    EXPECT_EQ(Remaining(), 1);
    Hit(0, 0);
    EXPECT_FALSE(At(3, 0).HasEntity(EntityIndex::ROLL_UP));
    EXPECT_EQ(At(2, 0).GetEntity<RollUp>()->Type(), PathType::END);
    Hit(0, 0, 2);
    EXPECT_EQ(Remaining(), 1);
    Hit(0, 0);
    EXPECT_EQ(Remaining(), 0);

    At(0, 2).SplashHit(Game(), At(0, 1), HitType::MATCH, nullptr, nullptr).Start();
    EXPECT_EQ(Count(EntityIndex::ROLL_UP), 6);
    Hit(0, 2, 4);
    EXPECT_EQ(Count(EntityIndex::ROLL_UP), 2);
    Hit(0, 2);
    EXPECT_EQ(Count(EntityIndex::ROLL_UP), 0);
    EXPECT_EQ(Game().Missions()[1]->GetRemainCount(Game()), 0);
}

TEST_F(StripsTest, SingleChurrosAreTakenAwayOneAtATime)
{
    Begin("C = churros type=single\nJ = jelly type=single", {"CJCr"});
    const auto step = New<CustomCheckChurrosStep>();
    for (int left : {2, 1, 1})
    {
        step->Activate(Game(), false).Start();
        EXPECT_EQ(Count(EntityIndex::ROLL_UP), left);
    }
}

using SpreadingTest = ThrowersTest;

}

}
