/*
 * Checks how the views of blockers move while a level is played: what they show after hits and
 * turns, and what they throw and give back to the pools. Begin builds a level with the blocker K
 * in the corner, Turn plays a whole move, and Hit strikes K outside the player's move and runs an
 * exact number of frames. The tests then read animation states, parts and pool counts at chosen
 * frames and leave the level themselves.
 */
#include "tests/game/play/PlayedLevelTest.h"

#include "engine/animation/Animation.h"
#include "game/rules/abilities/SpecialHits.h"
#include "game/rules/blockers/CustomMovableBlockerPiece.h"
#include "game/rules/pieces/HitCountPieces.h"
#include "game/views/effects/GlobalSpreadAbilityHandler.h"
#include "game/views/play/CustomPlayGameView.h"
#include "match3/abilities/HitAbility.h"

namespace Custom
{

namespace
{

class BlockerViewsTest : public PlayedLevelTest
{
protected:
    /// K stands in the lower left corner; Turn makes a match far from it.
    void Begin(const std::string& head, const std::string& lowest)
    {
        // A quotation mark in the second column of the lowest row means that K is two tiles wide;
        // the row above then starts with two more, which makes it two by two. The goal of 999
        // keeps the matches from winning the level.
        Enter(Level("moves 20\ncolors red yellow green blue purple orange\n" + head + "\ngoal any 999\n####+++\n####gbr\n####bgy\n" +
                    (lowest[1] == '"' ? "\"\"##ypr\n" : "####ypr\n") + lowest + "\n"));
    }
    void Turn()
    {
        Touch(Game().GetBestInteraction()->InputTiles());
        // A failed ASSERT leaves Turn but not the test that called it, so the test goes on with
        // its next line.
        ASSERT_TRUE(Until([this] { return IsPlayersTurn(); }));
        Step(40);
    }
    void Hit(int frames)
    {
        // Started but not awaited, so the caller can look at the view in the middle of the hit.
        At(0, 0).Hit(Game(), HitType::ABILITY, New<HitOneTileAbility>(false, HitType::ABILITY)).Start();
        Step(frames);
    }
    CustomPlayGameView& View() const { return dynamic_cast<CustomPlayGameView&>(Page().GameView()); }
    // Looked up anew on each call, as the view of a piece may be replaced during play.
    Node& Shown() const { return View().GetTileView(At(0, 0))->GetEntityView(Layer::PIECE)->Transform(); }
    Node& Part(std::string_view name) const { return *Ptr(Shown().FindBelow(name)); }
    static size_t InUse(std::string_view item) { return Q7NModule::VQPool::Pool::GetUsingItems(item).size(); }
};

TEST_F(BlockerViewsTest, ToastSinksAfterATurnWithoutAHit)
{
    Begin("K = toaster", "K###rrg");
    // Turn is not used here, because the hit has to fall within the move. That move then counts as
    // one with a hit, and the bread stays up at 25; the next, without one, lowers it to 7.
    Touch(Game().GetBestInteraction()->InputTiles());
    Hit(40);
    ASSERT_TRUE(Until([this] { return IsPlayersTurn(); }));
    EXPECT_FLOAT_EQ(Part("Bread").LocalPosition().y, 25);
    Turn();
    EXPECT_FLOAT_EQ(Part("Bread").LocalPosition().y, 7);
    Leave();
}

TEST_F(BlockerViewsTest, SticksTakeTheirNextColourEvenWhenAHitComesBetween)
{
    Begin("K = sticks color=green", "K\"##rrg");
    Touch(Game().GetBestInteraction()->InputTiles());
    // Waits for the colour change to begin, so that the hit lands in the middle of it. Afterwards
    // the new colour and the lost stick must both be visible.
    ASSERT_TRUE(Until([this] { return Shown().GetBelow<Animation>()->State(1) == "color_change"; }));
    Hit(40);
    EXPECT_EQ(Part("0").GetBelow<Image>()->GetSprite()->Name(), "color_changer_red_03");
    EXPECT_FALSE(Part("4").IsActiveSelf());
    Leave();
}

TEST_F(BlockerViewsTest, TheDomeFollowsTheTurns)
{
    Begin("K = stand", "K###rrg");
    for (const char* state : {"open_idle", "close_idle", "open_idle"})
    {
        EXPECT_EQ(Shown().GetBelow<Animation>()->State(), state);
        Turn();
    }
    Leave();
}

TEST_F(BlockerViewsTest, AnOvenSendsACopyForEachHitAndClosesWithItsGoal)
{
    Begin("K = oven\ngoal oven 2", "K###rrg");
    // Counted first, because the pool may already have such pieces in use. The second hit comes
    // two frames after the first, so the copies of both are in flight together: two hits with two
    // pieces each make the 4.
    const size_t resting = InUse("CustomPermanentBlockerPiece");
    Hit(2);
    Hit(80);
    EXPECT_EQ(InUse("CustomPermanentBlockerPiece"), resting + 4); // each seen, and unseen for the counter
    Step(20);
    EXPECT_EQ(InUse("CustomPermanentBlockerPiece"), resting);
    EXPECT_EQ(Shown().GetBelow<Animation>()->State(), "close");
    Leave();
}

TEST_F(BlockerViewsTest, ACakeBlowsUpWhenTheBlastThatReachedItIsOver)
{
    Begin("K = cake", "K\"##rrg");
    // Used up by hand, so that the next hit on the view is the one that makes it blow up.
    dynamic_cast<CustomHitAllPiece&>(*At(0, 0).Piece()).SetDurability(0);
    const auto blast = New<CustomHitAllByCakeAbility>(); // another cake's, which takes a second and a half
    // The view is called directly, without the rules. At frame 60 the other blast still runs and
    // this cake waits in "03"; at frame 100 the 90 frames are over and it crashes.
    View().OnPrepareAbility(*blast, {&At(4, 0)}, {}, {}).Start();
    View().OnHitEntity(At(0, 0), *At(0, 0).Piece(), HitType::ABILITY).Start();
    Step(60);
    EXPECT_EQ(Shown().GetBelow<Animation>()->State(), "03");
    Step(40);
    EXPECT_EQ(Shown().GetBelow<Animation>()->State(), "10_crash");
    Leave();
}

TEST_F(BlockerViewsTest, ALevelCanBeLeftWhileThingsFly)
{
    // Three blockers at two moments make six levels. Nothing is compared: the test is that leaving
    // with pieces in flight and coroutines waiting does not fail.
    for (const char* head : {"K = oven\ngoal oven 9", "K = big-oven durability=1\ngoal big-oven 9", "K = donut-box durability=1"})
        for (const int frames : {10, 45})
        {
            SCOPED_TRACE(head);
            Begin(head, std::string_view(head).starts_with("K = big") ? "K\"##rrg" : "K###rrg");
            Hit(frames);
            Leave();
        }
}

TEST_F(BlockerViewsTest, WhatIsThrownRisesAndLandsTogether)
{
    Begin("K = waffle", "K###rrg");
    const auto candy = New<CustomMovableBlockerPiece>(2, CustomMovableBlockerPiece::TYPE::Candy);
    int landed = 0;
    // The targets are four and six tiles away, but the flights take equally long. At frame 24 both
    // exist, the first at a height of about 120; at 46 none has landed, at 50 both have.
    View().OnSpreadPiece(At(0, 0), {&At(4, 0), &At(6, 0)}, *candy, [&](Tile&) { ++landed; }).Start();
    Step(24);
    const auto flying = Q7NModule::VQPool::Pool::GetUsingItems("CustomMovableBlockerPiece");
    ASSERT_EQ(flying.size(), 2u);
    EXPECT_NEAR(flying[0]->LocalPosition().y, 120, 3);
    Step(22);
    EXPECT_EQ(landed, 0);
    Step(4);
    EXPECT_EQ(landed, 2);
    EXPECT_EQ(InUse("PinkTail"), 2u); // for a second more
    Leave();
}

}

}
