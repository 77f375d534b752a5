/*
 * Plays 150 random levels strewn with obstacles until each ends, to find mixtures of blockers that
 * get stuck or break a check. Prototypes are cloned onto tiles with nothing but normal pieces
 * around, and the game gets after-move steps for the obstacles that change between turns. The seed
 * goes to the level, the placing and the player, and is printed with a failure.
 */
#include "engine/core/Log.h"
#include "match3/gimmicks/Followers.h"
#include "match3/gimmicks/Pathfinder.h"
#include "match3/gimmicks/RollUp.h"
#include "match3/spare/MovingMolePiece.h"
#include "tests/match3/blockers/BlockerGame.h"

#include <gtest/gtest.h>

using namespace Engine;

namespace Gildrake
{

/// Levels strewn with everything that can stand in the way, played to their end.
TEST(BlockerLevels, RandomPlayersFinishEveryLevel)
{
    const ColorIndex a(0), b(1);
    const std::vector<Ref<Entity>> obstacles{New<AddMovePiece>(2, 3),
                                             New<ChainObstaclePiece>(1),
                                             New<CrossExplosionPiece>(2),
                                             New<ColorBlockerPiece>(2, a),
                                             New<AbsorbPiece>(2),
                                             New<ChameleonPiece>(b),
                                             New<ChangeColorBlockerPiece>(ColorIndex::RANDOM, 2, 2, 2),
                                             New<CollectColorPiece>(std::vector<std::string>(4), 2, 1),
                                             New<DestroyWithShadeBlockerPiece>(2, 2, 2, 2),
                                             New<DestroyWithSpreadTreasurePiece>(1, 1, 2, 1),
                                             New<DirectionClearBlockerPiece>(5, a, Direction::LEFT),
                                             New<GrowPiece>(1, 3),
                                             New<MakeGrowPiece>(2),
                                             New<TimeBombPiece>(b, 12),
                                             New<RegenerateBlockerPiece>(RegenerateType::RegenerateAll, 2),
                                             New<MovableTurnInvincibleBlockerPiece>(true, 2),
                                             New<FixedMatchLock>(2),
                                             New<MovableMatchLock>(2),
                                             New<UnmovableMatchLock>(1),
                                             New<PassThroughMatchLock>(1),
                                             New<MovableCaptureLock>(2),
                                             New<PassableBlockerLock>(1),
                                             New<PassThroughBlocker>(2),
                                             New<BlockerLock>(1),
                                             New<CaptureLock>(2),
                                             New<NormalShade>(2),
                                             New<Spread>(),
                                             New<TreasurePiece>(),
                                             New<TreasureGoal>(),
                                             New<FollowerBlockerPiece>(),
                                             New<FollowerSenderPiece>(a),
                                             New<MovingMolePiece>(),
                                             New<PathfinderBlocker>(1),
                                             New<RollUp>(PathType::SINGLE),
                                             New<BombPiece>(a),
                                             New<LinePiece>(b),
                                             New<FlyAwayPiece>(b),
                                             New<RainbowPiece>()};

    auto game = New<BlockerGame>(4);
    // Without these steps the growing pieces, bomb counts and changing colours among the
    // prototypes would stand still from turn to turn.
    game->states[GameStateIndex::AFTER_PLAY] = New<AfterPlayGameState>(std::vector<Ref<AfterMatchStep>>{
        New<CheckChameleonStep>(), New<CheckGrowStep>(), New<CheckTimeCountStep>(), New<CheckTurnChangeStep>(), New<CheckShuffleStep>()});
    auto view = New<InstantView>();
    std::map<GameStateIndex, int> ends;
    for (int seed = 0; seed < 150; ++seed)
    {
        // Seeds 0, 3, 6 and so on play without a view, so both ways of running a level are
        // covered.
        auto level = New<BlockerLevel>(*game, seed % 3 ? Ptr<IPlayGameView>(*view) : nullptr, seed);
        level->LoadField(8, 8, 15, 60 + seed % 200);
        std::mt19937 random{unsigned(seed)};
        // Fourteen tries, not fourteen obstacles: a place that is already taken is passed over.
        for (int i = 0; i < 14; ++i)
        {
            // Both end at 6, so the two by two area that IsFree looks at reaches column and row 7
            // at most, the last of the field.
            const int x = int(random() % 7), y = int(random() % 7);
            // A clone is put down because a prototype serves many levels and play wears entities
            // down.
            if (level->IsFree(x, y)) level->Put(x, y, obstacles[random() % obstacles.size()]->Clone());
        }
        ASSERT_TRUE(level->PlayAtRandom(unsigned(seed))) << "seed " << seed << "\n" << level->Picture();
        // A check that fails during play need not make PlayAtRandom return false. Stopping here
        // ties it to the seed and picture of the level that caused it.
        ASSERT_FALSE(HasFailure()) << "seed " << seed << "\n" << level->Picture();
        ++ends[level->GetCurrentStateIndex()];
        level->DestroySelf();
    }
    // More than a tenth of the levels must be won and more than a tenth lost, so that both endings
    // are really exercised.
    EXPECT_GT(ends[GameStateIndex::SUCCESS], 15);
    EXPECT_GT(ends[GameStateIndex::FAIL], 15);
}

}
