/*
 * Special kinds are tried one by one on small boards drawn for the purpose: machines that throw
 * pieces, treasures that travel to an exit, strips that shrink or grow, and effects that spread. A
 * board is entered on the play page, then tiles are struck directly or a step of the turn is run
 * by itself, so that an effect can be seen without a move of the player. Frames are let pass in
 * between, because the rules may have finished while the views are still moving. Counts of
 * entities, remaining goals and names of animation states tell the outcome, and some tests play on
 * a copy to show that it is apart from the original.
 */
#include "tests/ContactSheet.h"
#include "tests/game/play/PlayedLevelTest.h"

#include "engine/text/Text.h"
#include "game/levels/CurrentGameData.h"
#include "game/rules/abilities/CustomSpreadDurableCoverAbility.h"
#include "game/rules/abilities/CustomSpreadSpecialShadeAbility.h"
#include "game/rules/abilities/CustomWideCrossWithSpreadAbility.h"
#include "game/rules/overlays/CustomCheckChurrosStep.h"
#include "game/rules/overlays/CustomDurableCover.h"
#include "game/rules/overlays/CustomRollUp.h"
#include "game/rules/spreaders/CloseSteps.h"
#include "game/rules/spreaders/CustomPermanentPieceSpreader.h"
#include "game/rules/treasures/CustomTreasurePiece.h"
#include "match3/abilities/HitAbility.h"
#include "match3/play/TurnChangeSteps.h"
#include "match3/view/MissionView.h"

namespace Custom
{

namespace
{

/// The kinds on the screen. Beside each sketch stands a rainbow, which is a move, so that nothing is shuffled.
class ThrowersTest : public PlayedLevelTest
{
protected:
    // Two columns are added to each row, and the rainbow ends the last one: "NSHy" becomes
    // "NSHy#@", with the rainbow at x = 5. The last row is y = 0. The goal of 999 stands after
    // those in the head, so the level is not won when they are met, and Remaining() counts the
    // head's first goal if it has one.
    void Begin(const std::string& head, std::vector<std::string> rows)
    {
        std::string sketch = "moves 20\ncolors red yellow green blue\n" + head + "\ngoal any 999\n";
        for (size_t row = 0; row < rows.size(); ++row) sketch += rows[row] + (row + 1 == rows.size() ? "#@\n" : "##\n");
        Enter(Level(sketch));
    }
    void TearDown() override { Leave(); }

    // It takes any level, also a copy without a page, and lets no frame pass. The ability is new
    // for each strike, which matters to kinds that count an ability once.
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
        // Frames pass in twelves, so the number is rounded up: 120 are ten steps, and a single one
        // would still be twelve.
        for (; frames > 0; frames -= 12, Step(12))
            if (std::getenv("FILMS")) film.AddFrame({0, 280, 720, 720}, 4);
    }
    void ChangeTurn()
    {
        // The step is run by itself, so a turn passes without a move being made or paid for.
        New<CheckTurnChangeStep>()->Activate(Game(), false).Start();
        Wait();
    }
    int Count(EntityIndex index) const { return Game().GetEntityCount(index); }
    int CountOf(ColorIndex color) const { return CountOf(Game(), color); }
    static int CountOf(IPlayGameController& level, ColorIndex color)
    {
        return int(std::ranges::count_if(level.Tiles(), [&](const Tile* tile)
        { return tile->HasEntity(EntityIndex::NORMAL_PIECE) && tile->GetColor() == color; }));
    }
    int Remaining() const { return Game().Missions().front()->GetRemainCount(Game()); }
    std::string StateAt(int x, int y, std::string_view path = ".")
    {
        // The path leads from the view of the piece to the node that carries the animation; "." is
        // the view itself.
        Node& view = Page().GameView().GetTileView(At(x, y))->GetEntityView(Layer::PIECE)->Transform();
        return std::string(Ptr(Ptr(view.Find(path))->Get<Animation>())->State());
    }

    ~ThrowersTest() override
    {
        // This comes after TearDown has left the level, so the film holds what the test waited for
        // and not the leaving.
        if (std::getenv("FILMS")) film.Save(fmt::format("kinds/{}", testing::UnitTest::GetInstance()->current_test_info()->name()));
    }
    ContactSheet film{1840};
};

TEST_F(ThrowersTest, AMachineWhoseGoalLacksFiveThrowsThreeThenTwoAndCloses)
{
    Begin("goal orange 5\nM = machine", {"r#y#g#b", "y#g#b#r", "M#M####"});
    // Two hits only load the machine; the third makes it throw.
    Hit(0, 0, 2);
    EXPECT_EQ(CountOf(CustomColorIndex::ORANGE), 0);
    EXPECT_EQ(StateAt(0, 0), "03idle");
    // Oranges may already have been collected, so those on the board are added to those the goal
    // has been given: with 3 on the board and 5 remaining it is 3 + 5 - 5 = 3.
    const auto thrown = [this] { return CountOf(CustomColorIndex::ORANGE) + 5 - Remaining(); };
    Hit(0, 0);
    EXPECT_EQ(thrown(), 3);

    const Ref<IPlayGameController> copy = Game().Clone();
    // On the copy the last two are thrown without a frame, which closes its second machine as
    // well. The one on the real board must stay open, or the two would share their state.
    for (int hit = 0; hit < 3; ++hit) Strike(*copy, 0, 0);
    EXPECT_FALSE(copy->GetTile(2, 0)->GetEntity<CustomPermanentNormalPieceSpreader>()->IsActiveSpreader());
    EXPECT_TRUE(At(2, 0).GetEntity<CustomPermanentNormalPieceSpreader>()->IsActiveSpreader());
    copy->DestroySelf();

    // Two are lacking, so two are thrown and not three. That meets the goal and turns off both
    // machines, and more hits on the second bring nothing.
    Hit(0, 0, 3);
    EXPECT_EQ(thrown(), 5);
    EXPECT_EQ(StateAt(0, 0), "off");
    EXPECT_EQ(StateAt(2, 0), "off");
    Hit(2, 0, 3);
    EXPECT_EQ(thrown(), 5);
}

TEST_F(ThrowersTest, AGoalOfJamShowsWhatIsInThrownSlicesToo)
{
    Begin("goal blueberry\nY = pie durability=1", {"++++++", "??????", "\"\"????", "Y\"????", "??????"});
    const Text& count = *Page().GameView().GetMissionView(*Game().Missions()[0])->GetNode().FindBelow("Count")->Get<Text>();
    Hit(0, 1);
    ASSERT_TRUE(Until([this] { return IsPlayersTurn() && Remaining() == 8; }));
    // The goal has already been counted down when the slices may still be on their way, so the
    // shown number is given time to follow.
    Wait(300);
    EXPECT_EQ(count.GetText(), "8");
    EXPECT_TRUE(count.GetNode().IsActive());
}

TEST_F(ThrowersTest, AJarThrowsWhatIsLackingAlsoWhenItsClipIsCutShort)
{
    Begin("goal candy 4\nJ = candy-machine", {"\"rygb", "Jygbr"});
    Hit(0, 0, 3);
    EXPECT_EQ(Count(EntityIndex::MOVABLE_BLOCKER_PIECE), 3);

    // The jar covers two tiles, and hits on the upper one count for it too. The third strike is
    // made without waiting, to catch the jar while its clip runs.
    Hit(0, 1, 2);
    Strike(Game(), 0, 0);
    const auto& jar = *At(0, 0).GetEntity<CustomPermanentPieceSpreader>();
    EXPECT_TRUE(jar.lockSpread);
    // Another clip takes the place of the running one. The lock must be released all the same, and
    // the throw must not be lost with the clip.
    Page().GameView().GetTileView(At(0, 0))->GetEntityView(jar)->Transform().Find("Board/Jar")->Get<Animation>()->Play("04");
    Wait(240);
    EXPECT_FALSE(jar.lockSpread);
    // Three were there and the goal is four, so this time a single one is thrown.
    EXPECT_EQ(Count(EntityIndex::MOVABLE_BLOCKER_PIECE), 4);
    EXPECT_FALSE(jar.IsActive());
    EXPECT_EQ(StateAt(0, 0, "Board/Jar"), "closeIdle");
}

TEST_F(ThrowersTest, FrogsBlowABubbleAHitAndAllLeaveAfterTheLast)
{
    Begin("goal gum 2\nF = gum-machine\nM = machine", {"\"rM\"", "FyMF"});
    Hit(0, 0);
    EXPECT_EQ(Count(EntityIndex::DURABLE_COVER), 1);
    EXPECT_EQ(Count(EntityIndex::PERMANENT_PIECE_SPREADER), 2);
    // This is the upper tile of the second frog. Its bubble is the last one the goal needs, and
    // then both frogs go.
    Hit(3, 1);
    Wait();
    EXPECT_EQ(Count(EntityIndex::DURABLE_COVER), 2);
    // The column of the two machines must stay free of bubbles.
    EXPECT_FALSE(At(2, 0).HasEntity(EntityIndex::DURABLE_COVER) || At(2, 1).HasEntity(EntityIndex::DURABLE_COVER));
    EXPECT_EQ(Count(EntityIndex::PERMANENT_PIECE_SPREADER), 0);
}

TEST_F(ThrowersTest, GumLandsOnTwoDonutsFiveTimesAsOftenAsOnTenPieces)
{
    Begin("D = donut", {"rygbry", "gbDDgb"});
    int onDonuts = 0;
    // Each run throws one gum on a fresh copy, so an earlier gum does not change the odds.
    for (int run = 0; run < 240; ++run)
    {
        const Ref<IPlayGameController> copy = Game().Clone();
        const auto gum = New<CustomDurableCover>(CustomDurableCover::Type::Fixed, 1);
        const std::vector<Tile*> rainbow{copy->GetTile(7, 0)};
        New<CustomSpreadDurableCoverAbility>(3, gum, 0.3f, rainbow, 30.f)->Run(*copy, rainbow).Start();
        EXPECT_EQ(copy->GetEntityCount(EntityIndex::DURABLE_COVER), 1);
        for (int x : {2, 3}) onDonuts += copy->GetTile(x, 0)->HasEntity(EntityIndex::DURABLE_COVER);
        copy->DestroySelf();
    }
    // Five to one means 5/6 of 240 runs, which is 200. The deviation is the root of 240 * 5/6 *
    // 1/6, about 5.8, and six times that is nearly 35. As there are two donuts and ten pieces, a
    // donut weighs as much as 25 pieces.
    EXPECT_NEAR(onDonuts, 200, 35); // six standard deviations
}

TEST_F(ThrowersTest, InTheMiniGameAMachineThrowsThreeWhateverTheGoalAndStaysOpen)
{
    struct InParts : CustomGameInitializer
    {
        bool PlaysPartByPart() const override { return true; }
    };
    // The rules are declared before the game that is built on them, so that they are still there
    // when it goes.
    const Ref<InParts> rules = New<InParts>();
    const auto game = New<CustomPlayGameController>(*rules, nullptr);
    LevelSketch::Load(*game, "moves 9\ncolors red yellow green blue\ngoal orange 1\nM = machine\nryry\nM#gb\n");
    for (int hit = 0; hit < 3; ++hit) Strike(*game, 0, 0);
    // The goal asks for one orange and three are thrown: here neither the number nor the closing
    // depends on it.
    EXPECT_EQ(CountOf(*game, CustomColorIndex::ORANGE), 3);
    EXPECT_TRUE(game->GetTile(0, 0)->GetEntity<CustomPermanentNormalPieceSpreader>()->IsActiveSpreader());
    game->DestroySelf();
}

TEST_F(ThrowersTest, APuffSquirtsAfterTheMoveAndClosesWhenTheGoalIsCovered)
{
    Begin("goal purple 4\nP = sprinkler", {"#r#", "yPg", "#b#"});
    // Two hits make it ready and no more; it squirts when the step after the play state is run.
    Hit(1, 1, 2);
    EXPECT_EQ(StateAt(1, 1), "trembling");
    EXPECT_EQ(CountOf(CustomColorIndex::PURPLE), 0);
    New<CheckEveryAfterPlayStateStep>()->Activate(Game(), false).Start();
    EXPECT_EQ(StateAt(1, 1), "play");
    Wait();
    // The four pieces around it all turn purple, which is just what the goal asks for, so it
    // closes.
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
    // The first hit lets out nothing, the next four one pudding each, and then the fridge is gone.
    // The board has no exit, so the puddings stay and can be counted.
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
    // All four tiles of the pudding are hit by the same ability, and that takes one point, not
    // four.
    for (Tile* tile : Game().GetRectAreaTiles(*pudding)) tile->Hit(Game(), HitType::ABILITY, blast).Start();
    EXPECT_EQ(pudding->Durability(), 3);

    Game().SavePlay();
    pudding->SetDurability(1); // no frame passes, in which the level would be saved again
    Game().RecoverPlay();
    // The pudding is read through the reference taken at the start, so recovery must bring back
    // the state of this same object.
    EXPECT_EQ(pudding->Durability(), 3);
    EXPECT_FALSE(pudding->CanMove());

    // Three hits are three abilities, so they take the three points that are left, and the pudding
    // may then fall.
    Hit(0, 1, 3);
    EXPECT_TRUE(pudding->CanMove());
    EXPECT_FALSE(New<SwitchAbility>()->CanUseAbility(Game(), {&At(1, 1), &At(3, 0)})) << "the glove tears it apart";
    EXPECT_TRUE(New<SwitchAbility>()->CanUseAbility(Game(), {&At(3, 1), &At(3, 0)}));
    Hit(3, 1);
    // A hit does not remove the small pudding; it has to reach its exit.
    EXPECT_TRUE(At(3, 1).HasEntity(EntityIndex::TREASURE_PIECE));
    Hit(3, 0);
    // No move was made, so the play state is pushed by hand to let both puddings come down to
    // their exits.
    Game().PushState(GameStateIndex::PLAY);
    Wait(300);
    EXPECT_EQ(Count(EntityIndex::TREASURE_PIECE), 0);
    EXPECT_EQ(Remaining(), 0);
}

TEST_F(TreasuresTest, ABalloonClimbsToItsGoalAndDropsThreeCookies)
{
    Begin("goal climber 2\nB = climber\nX = green, exit direction=up", {"Xrb", "ybr", "\"gy", "Bry"});
    ChangeTurn();
    // The balloon is two tiles high and rises by one. The yellow piece that was above it at (0, 2)
    // comes down to (0, 0), below it.
    EXPECT_TRUE(At(0, 2).HasEntity(EntityIndex::CLIMBING_TREASURE_PIECE));
    EXPECT_EQ(At(0, 0).GetColor(), CustomColorIndex::YELLOW);
    ChangeTurn();
    Game().PushState(GameStateIndex::PLAY);
    Wait(300);
    EXPECT_EQ(Remaining(), 1);
    EXPECT_EQ(Count(EntityIndex::MOVABLE_BLOCKER_PIECE), 3);
}

TEST_F(TreasuresTest, ABalloonThatHasArrivedIsCollectedThoughThePieceUnderItGoes)
{
    Begin("goal climber 2\nB = climber\nX = green, exit direction=up", {"Xrb", "\"br", "Bgy"});
    // ChangeTurn() would wait until everything is over. Here a single frame passes, so that the
    // piece is taken away while the balloon is still being collected.
    New<CheckTurnChangeStep>()->Activate(Game(), false).Start();
    Step(1);
    ASSERT_TRUE(At(0, 2).HasEntity(EntityIndex::CLIMBING_TREASURE_PIECE));
    At(0, 0).RemoveEntity(Layer::PIECE);
    Wait(300);
    EXPECT_EQ(Remaining(), 1);
    EXPECT_EQ(Count(EntityIndex::CLIMBING_TREASURE_PIECE), 0);
}

using StripsTest = ThrowersTest;

TEST_F(StripsTest, AStripGoesFromItsEndAndCountsOnce)
{
    // The jelly lies on the four tiles of the bottom row. The churros go from (0, 2) right, up,
    // right and twice down to (2, 1), six tiles in all.
    Begin("goal jelly\ngoal churros\nJ = jelly path=rrr\nC = churros path=rurdd", {"r..g", "C..y", "gb.r", "J..."});
    EXPECT_EQ(Remaining(), 1);
    // The hit falls on the first tile, but the strip loses its last one, and the tile before that
    // becomes the end.
    Hit(0, 0);
    EXPECT_FALSE(At(3, 0).HasEntity(EntityIndex::ROLL_UP));
    EXPECT_EQ(At(2, 0).GetEntity<RollUp>()->Type(), PathType::END);
    Hit(0, 0, 2);
    // One tile is left after three hits, and the goal has not moved: a strip counts when the whole
    // of it is gone.
    EXPECT_EQ(Remaining(), 1);
    Hit(0, 0);
    EXPECT_EQ(Remaining(), 0);

    // A match beside the churros does nothing to them. Four hits then take four tiles, and the
    // fifth takes the last two together.
    At(0, 2).SplashHit(Game(), At(0, 1), HitType::MATCH, nullptr, nullptr).Start();
    EXPECT_EQ(Count(EntityIndex::ROLL_UP), 6);
    Hit(0, 2, 4);
    EXPECT_EQ(Count(EntityIndex::ROLL_UP), 2);
    Hit(0, 2);
    EXPECT_EQ(Count(EntityIndex::ROLL_UP), 0);
    EXPECT_EQ(Game().Missions()[1]->GetRemainCount(Game()), 0);
}

TEST_F(StripsTest, HardJellyPushesBlockersAheadAndRestsAfterAHit)
{
    Begin("H = hard-jelly path=r\nD = donut\nW = waffle", {"H.Dr.W"});
    // The jelly grows onto (2, 0), the donut is pushed to (3, 0), and the red piece that stood
    // there is gone.
    ChangeTurn();
    EXPECT_EQ(At(1, 0).GetEntity<RollUp>()->Type(), PathType::MIDDLE);
    EXPECT_EQ(At(2, 0).GetEntity<RollUp>()->Type(), PathType::END);
    EXPECT_TRUE(At(3, 0).HasEntity(EntityIndex::MOVABLE_BLOCKER_PIECE));
    EXPECT_EQ(CountOf(CustomColorIndex::RED), 0);

    Hit(0, 0);
    // The hit shortens it from 3 to 2, and it rests for the first turn. Then it grows to 3 and to
    // 4, and stops there, because the donut at (4, 0) has the waffle against the end of the row
    // behind it.
    for (int length : {2, 3, 4, 4})
    {
        ChangeTurn();
        EXPECT_EQ(Count(EntityIndex::ROLL_UP), length);
    }
}

TEST_F(StripsTest, HardJellyGrowsOntoAnEmptyTileButNotOntoBareSugar)
{
    Begin("H = hard-jelly path=r\nS = sugar", {"H..S."});
    // The first turn takes it onto the empty tile at x = 2. The sugar at x = 3 has no piece on it
    // and stops it, so the length stays 3.
    for (int length : {3, 3})
    {
        ChangeTurn();
        EXPECT_EQ(Count(EntityIndex::ROLL_UP), length);
    }
}

TEST_F(StripsTest, SingleChurrosAreTakenAwayOneAtATime)
{
    Begin("C = churros type=single\nJ = jelly type=single", {"CJCr"});
    const auto step = New<CustomCheckChurrosStep>();
    // Each step takes one of the two churros. The jelly is a strip of one tile too, but it is left
    // alone, so the count ends at 1.
    for (int left : {2, 1, 1})
    {
        step->Activate(Game(), false).Start();
        EXPECT_EQ(Count(EntityIndex::ROLL_UP), left);
    }
}

using SpreadingTest = ThrowersTest;

TEST_F(SpreadingTest, TheWideCrossTakesHoneyFromItsFirstArmEverywhere)
{
    Begin("V = volcano\nH = red, honey", {"ybgr", "g\"\"b", "HV\"y", "brgb"});
    New<CustomWideCrossWithSpreadAbility>()->Run(Game(), {&At(1, 1)}).Start();
    Wait();
    // Honey lies at (0, 1), on an arm of the cross, and is carried to all arms. On the four by
    // four tiles these are the eight at the edge that are no corner: (0, 2) has it, while (0, 0)
    // and (1, 1) have not.
    for (const Tile* tile : Game().GetRectAreaTiles(0, 0, 4, 4))
        EXPECT_EQ(tile->HasSpread(), (tile->X() % 3 == 0) != (tile->Y() % 3 == 0)) << tile->ToString();
}

TEST_F(SpreadingTest, SpecialShadeIsRenewedOrReplacesAnother)
{
    Begin("goal sugar\nN = red, sugar\nS = green, special-sugar durability=1\nH = blue, honey", {"NSHy"});
    // The reference is kept to tell a shade that is renewed from a new one put in its place.
    const Ref<Entity> renewed(At(1, 0).GetEntity(Layer::SHADE));
    New<CustomSpreadSpecialShadeAbility>(At(0, 0).GetTilesInRect(4, 1))->Run(Game(), {}).Start();
    Wait();
    EXPECT_TRUE(At(1, 0).HasEntity(*renewed));
    EXPECT_FALSE(At(2, 0).HasLayer(Layer::SHADE));
    // Plain sugar is replaced, the special one rises from 1 to 2, and the bare piece gets a new
    // one. The tile with honey gets no shade at all.
    for (int x : {0, 1, 3}) EXPECT_EQ(Ptr(At(x, 0).GetEntity(EntityIndex::NORMAL_SHADE, 1))->As<IDurability>()->Durability(), 2);
}

}

}
