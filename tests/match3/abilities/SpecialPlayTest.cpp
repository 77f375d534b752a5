/*
 * Plays random games to their end on seeded levels with special pieces, 150 of them unless LEVELS
 * gives another number.
 */
#include "tests/match3/InstantView.h"
#include "tests/match3/abilities/SpecialGame.h"

#include <gtest/gtest.h>

namespace Gildrake
{

TEST(SpecialPlay, RandomPlayersFinishEveryLevelWithSpecialPieces)
{
    auto game = New<SpecialGame>(4);
    auto view = New<InstantView>();
    const char* given = std::getenv("LEVELS");
    const int count = given ? std::atoi(given) : 150;
    for (int seed = 0; seed < count; ++seed)
    {
        // The data is cached for the class, so a level would otherwise start with what the last
        // one left.
        DynamicFlyAwayAttackStrategy::ResetCachedData();
        auto level = New<SpecialLevel>(*game, seed % 2 ? Ptr<IPlayGameView>(*view) : nullptr, seed);
        level->LoadField(7 + seed % 3, 7, 12, 150 + seed % 200);
        ASSERT_TRUE(level->PlayAtRandom(unsigned(seed))) << "seed " << seed << "\n" << level->Picture();
        level->DestroySelf();
    }
}

}
