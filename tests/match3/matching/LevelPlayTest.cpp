/*
 * Plays whole levels with random moves and checks how they end. Game, level and player are driven
 * by seeds, so a failing level can be played again from the seed in its message. The tests cover
 * levels that may go either way, levels whose mission cannot be met, and whether equal seeds give
 * equal courses.
 */
#include "engine/core/Random.h"
#include "tests/match3/InstantView.h"
#include "tests/match3/SpecialGame.h"

#include <gtest/gtest.h>

using namespace Engine;

namespace Gildrake
{

/// LEVELS asks for more than the few hundred of every test run.
static int LevelCount()
{
    const char* wanted = std::getenv("LEVELS");
    // Text that is not a number counts as 0 here, and PlayLevels fails for 0, as no count of wins
    // is greater than 0 then.
    return wanted ? std::atoi(wanted) : 200;
}

/// Whole levels.
class LevelPlay : public testing::Test
{
protected:
    // Returns nothing because the ASSERT macros leave the function with a plain return. Whatever
    // does not end in SUCCESS counts as lost.
    void PlayLevels(SampleGame& game, int count)
    {
        auto view = New<InstantView>();
        int won = 0, lost = 0;
        for (int seed = 0; seed < count; ++seed)
        {
            auto level = New<SampleLevel>(game, *view, seed);
            // The seed also varies the field: the first number runs from 6 to 9 and the last from
            // 50 to 89. Seed 43 gives 9 and 53.
            level->LoadField(6 + seed % 4, 7, 8, 50 + seed % 40);
            ASSERT_TRUE(level->PlayAtRandom(unsigned(seed))) << "seed " << seed << "\n" << level->Picture();
            // Stops at the first level in which a milder check failed, while its seed and picture
            // are still at hand.
            ASSERT_FALSE(HasFailure()) << "seed " << seed << "\n" << level->Picture();
            (level->GetCurrentStateIndex() == GameStateIndex::SUCCESS ? won : lost)++;
        }
        // Both outcomes must be common enough to show that play is neither hopeless nor trivial:
        // of 200 levels at least 11 each, of 50 at least 3.
        EXPECT_GT(won, count / 20);
        EXPECT_GT(lost, count / 20);
        RecordProperty("won", won);
        RecordProperty("lost", lost);
    }
};

TEST_F(LevelPlay, RandomPlayersFinishLevelsOfNormalPieces) { PlayLevels(*New<SampleGame>(), LevelCount()); }
TEST_F(LevelPlay, RandomPlayersFinishLevelsWithSpecialPieces) { PlayLevels(*New<SpecialGame>(), LevelCount() / 4); }

TEST_F(LevelPlay, LevelsThatNobodyCanWinEndAllTheSame)
{
    const std::vector<std::string> boards[] = {{"+++++", "?????", "?????", "?????", "?????"},
                                               {"?????", "?????", "?????", "?????"},
                                               {"abc", "cab", "bca"},
                                               {"....", "...."},
                                               {"##", "##"}};
    auto game = New<SpecialGame>();
    auto view = New<InstantView>();
    for (const auto& rows : boards)
    {
        auto mission = New<DestroyEntityMission>(New<NormalPiece>(ColorIndex(25)));
        mission->parameter.Goal = 1;
        auto level = New<SampleLevel>(*game, *view, 1);
        level->Load(rows, 10, {mission});
        // True is expected for a lost level as well, so the result says that play came to an end,
        // not that it was won.
        EXPECT_TRUE(level->PlayAtRandom(1)) << level->Picture();
        EXPECT_EQ(level->GetCurrentStateIndex(), GameStateIndex::FAIL);
    }
}

TEST_F(LevelPlay, TheSameMovesGiveTheSameLevel)
{
    auto game = New<SpecialGame>();
    auto play = [&](int seed, uint64_t processSeed)
    {
        // Sets the process-wide generator before the level exists. A level that drew from it
        // instead of from its own seed would differ between 1 and 99.
        Random::SetSeed(processSeed);
        auto level = New<SampleLevel>(*game, nullptr, seed);
        level->LoadField(8, 8, 15, 1000);
        std::string course = level->Picture();
        // EXPECT and not ASSERT, since this lambda returns a string.
        EXPECT_TRUE(level->PlayAtRandom(5));
        return course + level->Picture() + std::to_string(level->Score());
    };
    const std::string first = play(1, 1);
    EXPECT_EQ(play(1, 99), first);
    // Guards the comparison above: a text that never changed would pass it too.
    EXPECT_NE(play(2, 1), first);
}

}
