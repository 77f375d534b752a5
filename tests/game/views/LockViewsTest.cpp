// Locks, layers and collectors on the play page. With FILMS=1 some leave pictures in build/pictures/kinds/.

#include "tests/ContactSheet.h"
#include "tests/game/play/PlayedLevelTest.h"

#include "engine/text/Text.h"
#include "game/rules/definition/CustomColorIndex.h"
#include "game/rules/overlays/CustomNormalShade.h"
#include "game/views/blockers/CustomAddShadeAbilityView.h"
#include "match3/abilities/AddEntityAbility.h"
#include "match3/abilities/HitAbility.h"
#include "match3/gimmicks/RectLocks.h"
#include "match3/view/MissionView.h"

namespace Custom
{

namespace
{

// Enters small sketched levels, hits chosen tiles directly and steps to the moment to be checked.
// Pictures taken on the way gather in film, which is saved when the fixture is destroyed.
class LockViews : public PlayedLevelTest
{
protected:
    // The fixture goes while its test is still the current one, so the file can take the test's
    // name.
    ~LockViews() override { film.Save(fmt::format("kinds/{}", testing::UnitTest::GetInstance()->current_test_info()->name())); }

    static Ref<PlayPageParam> Sketch(const std::string& rest) { return Level("moves 20\ncolors red yellow green blue purple\n" + rest); }
    // The tile must hold an entity on that layer, since its view is used without a check.
    Node& ViewOf(int x, int y, Layer layer) const { return Page().GameView().GetTileView(At(x, y))->GetEntityView(layer)->GetNode(); }
    void Hit(int x, int y) { At(x, y).Hit(Game(), HitType::ABILITY, New<HitOneTileAbility>(false, HitType::ABILITY)).Start(); }
    // Counts the pooled objects of one name that are handed out at the moment. The tests read from
    // it whether something is flying, or has been left behind.
    static size_t InUse(std::string_view effect) { return Q7NModule::VQPool::Pool::GetUsingItems(effect).size(); }

    // Lets pictures * every frames pass even when nothing is filmed, and the tests rely on that
    // time: Watch(5, 10) is 50 frames.
    void Watch(int pictures, int every, int shrink = 3)
    {
        for (; pictures > 0; --pictures, Step(every))
            if (std::getenv("FILMS")) film.AddFrame({0, 220, 720, 1060}, shrink);
    }
    // Waits for the player's turn and then wants no tile locked, which catches an animation that
    // ended without giving its tile back.
    void ExpectRest()
    {
        Step(300);
        EXPECT_TRUE(Until([this] { return IsPlayersTurn(); }));
        for (const Tile* tile : Game().Tiles()) EXPECT_FALSE(tile->IsLocked() || tile->IsLockedDrop()) << tile->ToString();
    }

    ContactSheet film{1456};
};

// The rows after "layer" lie over the board, so there have to be as many of them as above, the +
// row included. Z stands in the third of eight rows, at (0, 5), and its 2 by 2 tiles cover the
// four a, which hold the sugar.
constexpr const char* EverythingThatJoins = R"(goal sugar
a = piece, sugar
c = piece, sugar durability=2
d = piece, sugar durability=3
s = piece, special-sugar
t = piece, special-sugar durability=2
j = piece, blueberry
k = piece, blueberry durability=2
i = piece, ice-cream
h = piece, ice-cream durability=2
w = piece, special-ice-cream
L = switch group=1
l = switch group=1 durability=0
D = duck group=2 durability=2
E = duck group=2 durability=1
Z = puzzle size=2x2
+++++++++
aacdssjjj
aacdstjkk
iihLLtjkk
i?hlL?DDD
iiiLLlD?E
ww??????E
w????????
layer
.........
.........
Z........
.........
.........
.........
.........
.........
)";

// A quotation mark stands for a tile that a larger entity reaches from its letter in the lower
// left corner: N has one to its right, M has three around it. K and P lie in the second layer over
// tiles marked with a question mark.
constexpr const char* EverythingThatCollects = R"(goal captive
goal carousel 8
goal macarons 4
F = floss durability=2, captive
G = floss durability=5, other-captive
B = big-floss durability=3, captive
c = captive
K = color-lock color=red durability=6 size=3x2
P = entity-lock entity=gum durability=1 size=2x2
N = cannon color=blue durability=3 direction=right size=2x1
J = jam color=green
M = macarons
O = carousel
U = slush
e = piece, badge
u = piece, gum
I = piece, ice durability=2
R = rocket-switch durability=2
+++++++++
???RR????
???uI????
???U?e???
N"????"""
""??cc"""
J"??BcO""
""??F??G?
M"???????
layer
.........
.........
K......P.
.........
.........
.........
.........
.........
.........
)";

}

TEST_F(LockViews, LevelsOfAllOfThemArePlayedAndLeftInTheMiddleOfAMove)
{
    for (const char* sketch : {EverythingThatJoins, EverythingThatCollects})
    {
        Enter(Sketch(sketch));
        Step(40);
        Watch(1, 1, 1);
        for (int move = 0; move < 6; ++move)
        {
            // The sketch must leave a possible move at each turn, because the best one is used
            // unchecked.
            Touch(Game().GetBestInteraction()->InputTiles());
            ASSERT_TRUE(Until([this] { return IsPlayersTurn(); }));
        }
        // Hits the whole board four times, 25 frames apart, and leaves without waiting for rest,
        // so that the page is taken down while effects are still running.
        for (int blast = 0; blast < 4; ++blast, Step(25))
            for (Tile* tile : Game().Tiles()) Hit(tile->X(), tile->Y());
        Leave();
    }
}

TEST_F(LockViews, CaptivesAreNotSeenBeforeTheTornadoHasPassed)
{
    PageManager::Change<PlayPage>(Sketch("goal captive\nF = floss durability=3, captive\n+++++++\n???????\nF??F??F\n???????\n???????"));
    ASSERT_TRUE(Until([] { return InUse("CaptureMaker") > 0; }));
    // A captive counts as shown when both its cover and the piece below have a height above zero.
    const auto shown = [&](int x) { return ViewOf(x, 2, Layer::LOCK).Scale().y > 0 && ViewOf(x, 2, Layer::PIECE).Scale().y > 0; };
    EXPECT_FALSE(shown(0) || shown(6));
    // The tornado goes from left to right: after 50 frames the captive in column 0 is there and
    // the one in column 6 is not. The 70 frames of the next Watch bring the rest.
    Watch(5, 10);
    EXPECT_TRUE(shown(0));
    EXPECT_FALSE(shown(6));
    Watch(7, 10);
    EXPECT_TRUE(shown(3) && shown(6));
    ExpectRest();
    Leave();
}

TEST_F(LockViews, TheCannonCountsWhatHasArrivedAndFiresWithTheSixth)
{
    Enter(Sketch("goal any 999\nN = cannon color=red durability=6\nW = waffle durability=3\n+++++\nWr#r#\n##r#r\n\"r#r#\nN#ygb\n##gyy"));
    // Holding the node keeps the count text below it valid for the checks that follow.
    const Ref<Node> cannon(&ViewOf(0, 1, Layer::PIECE));
    const Text& count = *cannon->FindBelow("Count")->Get<Text>();
    // The sketch has six red pieces, as many as the cannon's durability, and they are hit without
    // a step between them.
    for (Tile* tile : Game().Tiles())
        if (tile->GetColor() == CustomColorIndex::RED) Hit(tile->X(), tile->Y());
    Step(20);
    // After 20 frames the pieces have left their tiles but not arrived, so the number must not
    // have moved.
    EXPECT_EQ(count.GetText(), "6");
    ASSERT_TRUE(Until([] { return InUse("cannonBallEff") > 0; }));
    EXPECT_EQ(count.GetText(), "0");
    // The waffle stands at the top of the cannon's column. It must outlast the firing itself and
    // be gone within the next 12 * 6 = 72 frames.
    EXPECT_TRUE(At(0, 4).HasEntity(EntityIndex::FIXED_BLOCKER_PIECE));
    Watch(12, 6);
    EXPECT_FALSE(At(0, 4).HasEntity(EntityIndex::FIXED_BLOCKER_PIECE));
    Step(200);
    EXPECT_EQ(InUse("cannonBallEff"), 0u);
    Leave();
}

TEST_F(LockViews, LocksOpenWhenTheirLastPieceHasLanded)
{
    Enter(Sketch("goal any 999\nK = color-lock color=red durability=1 size=3x2\nP = entity-lock entity=gum durability=1 size=3x2\n"
                 "u = green, gum\n+++++++\n??r?u??\n???????\n???????\n???????\nlayer\n.......\n.......\n.......\n.......\nK...P.."));
    Hit(2, 3);
    Hit(4, 3);
    Step(30);
    // Both pieces are still on their way after 30 frames. The tiles asked, (1, 1) and (5, 1), lie
    // inside the 3 by 2 locks whose letters are at (0, 0) and (4, 0).
    EXPECT_TRUE(At(1, 1).HasLayer(Layer::LOCK) && At(5, 1).HasLayer(Layer::PASS_THROUGH_FRONT));
    Watch(12, 11);
    ExpectRest();
    EXPECT_FALSE(At(1, 1).HasLayer(Layer::LOCK) || At(5, 1).HasLayer(Layer::PASS_THROUGH_FRONT));
    EXPECT_EQ(InUse("DynamicColorLockRenderer"), 0u);
    Leave();
}

TEST_F(LockViews, AColourLocksGoalCountsWhatHasArrivedAndIsTickedWithTheLast)
{
    Enter(Sketch("goal color-lock\ngoal any 999\nK = color-lock color=red durability=4 size=3x1\n"
                 "+++++++\nr?r?r?r\n???????\n???????\n???????\nlayer\n.......\n.......\n.......\n.......\n..K...."));
    const Node& goal = Page().GameView().GetMissionView(*Game().Missions()[0])->GetNode();
    const auto left = [&] { return goal.FindBelow("Count")->Get<Text>()->GetText(); };
    Hit(0, 3);
    // The hit has only sent the piece off; the goal goes from 4 to 3 when it lands.
    EXPECT_EQ(left(), "4");
    Step(150);
    EXPECT_EQ(left(), "3");
    for (const int x : {2, 4, 6}) Hit(x, 3);
    // The Ref keeps the lock alive after it has left the board, so its count can still be asked.
    const Ref<Gildrake::CollectColorLock> lock(At(2, 0).GetEntity<Gildrake::CollectColorLock>());
    for (int frames = 0; frames < 300 && lock->CollectingOperationCount() > 0; ++frames)
    {
        EXPECT_FALSE(goal.FindBelow("Tick")->IsActive()) << "some still fly";
        Step(1);
    }
    ExpectRest();
    EXPECT_TRUE(goal.FindBelow("Tick")->IsActive());
    Leave();
}

TEST_F(LockViews, AGoalOfTwoColourLocksIsTickedOnceNothingFliesToEither)
{
    Enter(Sketch("goal color-lock\ngoal any 999\nK = color-lock color=red durability=1\nL = color-lock color=blue durability=1\n"
                 "+++++\nr???b\n?????\n?????\nlayer\n.....\n.....\n.....\nK...L"));
    const Node& tick = *Page().GameView().GetMissionView(*Game().Missions()[0])->GetNode().FindBelow("Tick");
    const Ref<Gildrake::CollectColorLock> red(At(0, 0).GetEntity<Gildrake::CollectColorLock>()),
        blue(At(4, 0).GetEntity<Gildrake::CollectColorLock>());
    Hit(0, 2);
    // The blue piece starts 20 frames after the red one, which leaves a time when the red lock has
    // received its piece and the blue one has not. The goal they share must not be ticked then.
    Step(20);
    Hit(4, 2);
    ASSERT_TRUE(Until([&] { return red->CollectingOperationCount() == 0; }));
    EXPECT_EQ(blue->CollectingOperationCount(), 1);
    EXPECT_FALSE(tick.IsActive());
    ExpectRest();
    EXPECT_TRUE(tick.IsActive());
    Leave();
}

TEST_F(LockViews, TheFirstHitTakesTheChocolateOffIceCreamAndWafers)
{
    Enter(Sketch(
        "goal ice-cream\nh = piece, ice-cream durability=2\nw = piece, special-ice-cream durability=2\n+++++\n?????\nh???w\n?????\n?????"));
    const auto hasChocolate = [&](int x) { return ViewOf(x, 2, Layer::LOCK).Find("Board/Shell")->IsActive(); };
    EXPECT_TRUE(hasChocolate(0) && hasChocolate(4));
    Hit(0, 2);
    Hit(4, 2);
    // Ten frames are enough for the shell to go, while the ice cream itself still has one
    // durability left.
    Step(10);
    EXPECT_FALSE(hasChocolate(0) || hasChocolate(4));
    ExpectRest();
}

TEST_F(LockViews, ALargeJarThrowsOnceAlsoWhenItsClipIsCutShort)
{
    for (const bool isCutShort : {false, true})
    {
        Enter(Sketch("goal any 999\nJ = jam color=red size=3x3 durability=9\n\"\"\"#g#g\n\"\"\"#bby\nJ\"\"#gyb\n####yby"));
        const Ref<Node> jar(&ViewOf(0, 1, Layer::PIECE));
        // The first seven hits get 30 frames each and the last two a single one, so the ninth
        // lands while the jar is still busy with the eighth.
        for (int hit = 0; hit < 9; ++hit, Step(hit < 7 ? 30 : 1))
        {
            EXPECT_EQ(InUse("JamjarBallRed"), 0u);
            Hit(1, 2);
        }
        // A clip at speed 0 does not reach its end, so in the second round the throw has to come
        // without it.
        if (isCutShort) jar->FindBelow("Board")->Get<Animation>()->SetSpeed(0);
        else Watch(6, 10);
        ASSERT_TRUE(Until([] { return InUse("JamjarBallRed") > 0; }));
        // The sketch has three green pieces, one for each ball. A second throw would bring the
        // count above three within these 45 frames.
        for (int frame = 0; frame < 45; ++frame, Step()) ASSERT_LE(InUse("JamjarBallRed"), 3u);
        if (!isCutShort) Watch(6, 6);
        Step(120);
        EXPECT_EQ(InUse("JamjarBallRed"), 0u);
        EXPECT_EQ(std::ranges::count(Game().Tiles(), CustomColorIndex::GREEN, &Tile::GetColor), 0);
        Leave();
    }
}

TEST_F(LockViews, TheLastMacaronDoesNotWaitForItsClipForEver)
{
    Enter(Sketch("goal macarons 4\ngoal any 999\nM = macarons\n+++++\n?????\n\"\"???\nM\"???"));
    // The clip is stopped before the first hit, so the piece has to leave its tiles without the
    // clip's end.
    ViewOf(0, 0, Layer::PIECE).FindBelow("Board")->Get<Animation>()->SetSpeed(0);
    for (int hit = 0; hit < 4; ++hit, Step(2)) Hit(0, 0);
    ExpectRest();
    EXPECT_FALSE(At(1, 1).HasEntity(EntityIndex::COLLECT_COLOR_PIECE));
    Leave();
}

TEST_F(LockViews, AStrikeThatTakesAllMacaronsSendsEachToTheGoal)
{
    Enter(Sketch("goal macarons 4\ngoal any 999\nM = macarons\n+++++\n?????\n\"\"???\nM\"???"));
    At(0, 0).HitInfinite(Game(), HitType::INFINITE, nullptr).Start();
    Step(40);
    // A multiset, so that a colour sent twice is seen as well as one that is missing.
    std::multiset<std::string> flying;
    for (const Node* macaron : Q7NModule::VQPool::Pool::GetUsingItems("CustomCollectColorPiece"))
        for (const char* color : {"Red", "Yellow", "Green", "Blue"})
            if (macaron->Find(fmt::format("Icon/{}", color))->IsActive()) flying.insert(color);
    EXPECT_EQ(flying, (std::multiset<std::string>{"Red", "Yellow", "Green", "Blue"}));
    Leave();
}

TEST_F(LockViews, ABarThatGoesWhileItTremblesLeavesNothingBehind)
{
    Enter(Sketch("goal any 999\nL = switch\n+++++\n?????\n?LLL?\n?????"));
    // The three parts are hit 5 frames apart, so the bar goes while its earlier hits are still
    // being shown.
    for (int x = 1; x <= 3; ++x, Step(5)) Hit(x, 1);
    ExpectRest();
    EXPECT_EQ(InUse("CustomTurnOnPiece") + InUse("SubViewWhiteChocolate"), 0u);
    Leave();
}

TEST_F(LockViews, JamFlowsToItsTilesAndJoinsWhenItIsThere)
{
    Enter(Sketch("goal any 999\nj = piece, blueberry\n+++++\n?????\n??j??\n?????"));
    // Tile (2, 1) has jam from the sketch and the two beside it have none, which gives both cases:
    // a new shade that flows in and an old one that gains a layer.
    const std::vector<Tile*> tiles{&At(1, 1), &At(2, 1), &At(3, 1)};
    const auto ability = New<AddShadeAbility>(2, 1, int(CustomNormalShade::Type::NormalBlue), tiles);
    ability->SetView(New<CustomAddShadeAbilityView>(tiles));
    ability->Run(Game(), {}).Start();
    Step(3);
    EXPECT_TRUE(At(3, 1).GetEntity<CustomNormalShade>()->IsAnimating);
    // The jam comes from the left, so the view starts left of its own tile and ends at 0.
    EXPECT_LT(ViewOf(3, 1, Layer::SHADE).LocalPosition().x, 0);
    EXPECT_EQ(ViewOf(2, 1, Layer::SHADE).Scale().x, 1) << "where there was jam, only the new layer grows";
    // Takes one shade away in the middle of the flow; the one at (3, 1) must still arrive and stop
    // animating.
    At(1, 1).DestroyEntity(Layer::SHADE);
    Step(20);
    EXPECT_FALSE(At(3, 1).GetEntity<CustomNormalShade>()->IsAnimating);
    EXPECT_EQ(ViewOf(3, 1, Layer::SHADE).LocalPosition().x, 0);
    Leave();
}

}
