/*
 * Checks the kind of game in which a tap on a group of one colour clears it. TapGame replaces the
 * conditions, random colours, shuffle and two states of SpecialGame, and hands out its interaction
 * strategy from a member that a test can exchange. Tests load letters with Start and play through
 * Tap or InteractNow.
 */
#include "match3/spare/SameMatchCondition.h"
#include "match3/spare/SameMatchInteractionStrategy.h"
#include "match3/spare/SameMatchPlayGameState.h"
#include "tests/match3/InstantView.h"
#include "tests/match3/SpecialGame.h"

#include <gtest/gtest.h>

using namespace Engine;

namespace Gildrake
{

/// A game in which groups are tapped.
class TapGame : public SpecialGame
{
public:
    // Read at each call of InteractionStrategy, so a new value also takes effect for a level that
    // already exists.
    Ref<IInteractionStrategy> taps = New<AdjacentMergeInteractionStrategy>();

    TapGame()
    {
        conditions = {New<SameMatchCondition>(false)};
        randomColors = New<SameMatchRandomColorCalculator>();
        shuffle = New<ShuffleRuleBasic>();
        states[GameStateIndex::PLAY] = New<SameMatchPlayGameState>();
        states[GameStateIndex::AFTER_PLAY] =
            New<AfterPlayGameState>(std::vector<Ref<AfterMatchStep>>{New<CheckColorConnectedStep>(), New<CheckShuffleStep>()});
    }
    IInteractionStrategy& InteractionStrategy() const override { return *taps; }
};

class SameMatch : public testing::Test
{
protected:
    Ref<TapGame> game = New<TapGame>();
    Ref<InstantView> view = New<InstantView>();
    Ref<SampleLevel> level = New<SampleLevel>(*game, *view, 1);

    void Start(const std::vector<std::string>& rows)
    {
        auto mission = New<DestroyEntityMission>(New<NormalPiece>(ColorIndex::ALL));
        // More than these small boards can give, so the level is not won midway.
        mission->parameter.Goal = 100;
        level->Load(rows, 20, {mission});
    }
    template <class T> void Put(int x, int y) { level->GetTile(x, y)->AddOrUpdateEntity(New<T>(ColorIndex::NO_COLOR)); }
    void Tap(int x, int y)
    {
        level->StartGame();
        level->Settle();
        level->HandleUserInput({level->GetTile(x, y)});
        level->Settle();
    }
};

TEST_F(SameMatch, ATapClearsItsGroup)
{
    Start({"aab", "cab", "aca"});
    Tap(2, 0);
    EXPECT_EQ(level->Picture(), "aab\ncab\naca\n"); // alone: no move was made
    EXPECT_EQ(level->AllowedMove(), 20);
    // The a's at (1, 1), (1, 2) and (0, 2) touch and go together; those in the bottom row touch
    // none of them.
    Tap(1, 1);
    EXPECT_EQ(level->Picture(), "..b\nc.b\naca\n");
    EXPECT_EQ(level->AllowedMove(), 19);
    EXPECT_EQ(level->Moves().size(), 2u); // both b's
    // The tiles of a region share one list.
    EXPECT_EQ(level->GetTile(2, 1)->CachedColorConnectedTiles(), level->GetTile(2, 2)->CachedColorConnectedTiles());
}

TEST_F(SameMatch, SpecialPiecesMergeWithTheirNeighboursOrInAChain)
{
    game->merges.resize(3); // of line and bomb pieces
    for (bool chain : {false, true})
    {
        if (chain) game->taps = New<ChainMergeInteractionStrategy>();
        Start({"abcde", "bcdea", "cdeab", "deabc", "eabcd"});
        Put<LinePiece>(1, 0);
        Put<LinePiece>(2, 0);
        Put<BombPiece>(3, 0);
        const auto moves = level->InteractNow({level->GetTile(1, 0)});
        ASSERT_TRUE(moves && moves->size() == 1);
        // The tap is on (1, 0). Its neighbour (2, 0) merges with it in either mode; the bomb at
        // (3, 0) is reached only along the chain.
        EXPECT_EQ(dynamic_cast<MergeCondition&>(*moves->front()).mergeTiles.size(), chain ? 3u : 2u);
        EXPECT_EQ(level->AllowedMove(), 19);
    }
}

TEST_F(SameMatch, LevelsArePlayedToTheirEnd)
{
    for (int seed = 0; seed < 30; ++seed)
    {
        // A fresh level for each seed, so a failing run can be repeated.
        level = New<SampleLevel>(*game, *view, seed);
        level->LoadField(7, 7, 12, 60 + seed);
        ASSERT_TRUE(level->PlayAtRandom(unsigned(seed))) << level->Picture();
    }
}

}
