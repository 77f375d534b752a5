#include "tests/match3/InstantView.h"
#include "tests/match3/SampleGame.h"

#include <gtest/gtest.h>

namespace Gildrake
{

/// LEVELS asks for more than the few hundred of every test run.
static int LevelCount()
{
    const char* wanted = std::getenv("LEVELS");
    return wanted ? std::atoi(wanted) : 200;
}

TEST(LevelPlay, RandomPlayersFinishEveryLevel)
{
    auto game = New<SampleGame>();
    auto view = New<InstantView>();
    int won = 0, lost = 0;
    for (int seed = 0; seed < LevelCount(); ++seed)
    {
        auto level = New<SampleLevel>(*game, *view, seed);
        level->LoadField(7 + seed % 3, 7, 12, 90 + seed % 90);
        ASSERT_TRUE(level->PlayAtRandom(unsigned(seed))) << "seed " << seed << "\n" << level->Picture();
        (level->GetCurrentStateIndex() == GameStateIndex::SUCCESS ? won : lost)++;
    }
    EXPECT_GT(won, 10);
    EXPECT_GT(lost, 10);
}

}
