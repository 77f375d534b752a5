/*
 * Checks the rating behind the flyers: how tiles are graded, how grades compare and how targets
 * are handed out from them. Draw makes a level whose goal is red, the colour of the letter a, so
 * the tiles marked a are those worth hitting. The tests then ask the strategy, the tiles or a
 * random hit for their choice.
 */
#include "engine/core/Random.h"
#include "game/rules/board/CustomHitRandomPiece.h"
#include "game/rules/board/TargetEntityFlyawayStrategy.h"
#include "tests/game/rules/DrawnLevel.h"

#include <gtest/gtest.h>

namespace Custom
{

static Ref<DrawnLevel> Draw(const std::vector<std::string>& rows)
{
    auto level = New<DrawnLevel>(CustomGameInitializer::Initializer());
    level->Draw(rows, New<CustomNormalPiece>(CustomColorIndex::RED));
    return level;
}

TEST(Flyaway, FlyersOfOneMoveTakeTurns)
{
    // The board has exactly three tiles of the goal colour, so three flyers use them up and the
    // fourth finds none left.
    auto level = Draw({"abab", "cbcb", "babc"});
    auto& strategy = dynamic_cast<TargetEntityFlyawayStrategy&>(level->Initializer().FlyAwayPieceAttackStrategy());
    std::set<Tile*> targets;
    const auto fly = [&] { return strategy.GetTargetTilesOrderByPriority(*level, 1, {}, nullptr).at(0); };
    for (int i = 0; i < 3; ++i) targets.insert(fly());
    EXPECT_EQ(targets.size(), 3u);
    for (const Tile* tile : targets) EXPECT_EQ(tile->GetColor(), ColorIndex(0));

    // Without anything worth hitting a flyer lands anywhere on the board, and many flyers share the few good goals.
    EXPECT_TRUE(fly()->Visible());
    // With the moves changed, the three goals are handed out afresh. Five flyers then go round
    // them as 0, 1, 2, 0, 1.
    level->SetAllowedMove(8);
    const std::vector<Tile*> many = strategy.GetTargetTilesOrderByPriority(*level, 5, {}, nullptr);
    EXPECT_EQ(many[3], many[0]);
    EXPECT_EQ(many[4], many[1]);
    EXPECT_TRUE(strategy.GetTargetTilesOrderByPriority(*level, 0, {}, nullptr).empty());
}

TEST(Flyaway, TheRatingFollowsTheBoardButNotThatOfACopy)
{
    auto level = Draw({"cbc", "bcb"});
    auto& tile = dynamic_cast<CustomTile&>(*level->GetTile(1, 1));
    EXPECT_EQ(tile.GetFlyawayGroup(), FlyawayPriorityGroup::None);
    const auto red = New<CustomNormalPiece>(CustomColorIndex::RED);
    // The rating of the tile must follow at once, and it must point to this very piece.
    tile.AddOrUpdateEntity(red);
    EXPECT_EQ(tile.GetFlyawayGroup(), FlyawayPriorityGroup::NormalPiece);
    EXPECT_EQ(tile.CurrentFlyawayTarget(), red.Get());

    const Ref<IPlayGameController> copy = level->Clone();
    // Even with a piece of colour 0 put on it, the tile of the copy has the value 0.
    copy->GetTile(1, 1)->AddOrUpdateEntity(New<NormalPiece>(ColorIndex(0)));
    EXPECT_EQ(dynamic_cast<CustomTile&>(*copy->GetTile(1, 1)).CurrentFlyawayPriorityValue(), 0);
}

TEST(Flyaway, PrioritiesCompareAndCombine)
{
    using enum FlyawayPriorityGroup;
    FlyawayPriority never(NeverTarget, 900);
    // The group decides alone: the 900 does not show in the number.
    EXPECT_EQ(never.GetIntValue(), -5000);
    EXPECT_EQ(FlyawayPriority(SpecialBlocker, 5).Combine(never).group, NeverTarget);
    EXPECT_EQ(never.ApplyGroup(MostTarget).group, NeverTarget);
    EXPECT_EQ(FlyawayPriority(ColorBlocker, 7).Combine({NormalPiece, 30}), FlyawayPriority(ColorBlocker, 37));
    // The last digit is the random part. It is cut off towards zero, so -37 becomes -30 and not
    // -40.
    EXPECT_EQ(FlyawayPriority(ColorBlocker, -37).RemoveRandomValue().priority, -30);
    // The group weighs more than the number: 99 in a lower group is still less than 0 in a higher
    // one.
    EXPECT_LT(FlyawayPriority(NormalPiece, 99), FlyawayPriority(MovableBlocker, 0));
    EXPECT_GT(FlyawayPriority(MostTarget, 0).GetIntValue(), FlyawayPriority(SpecialBlocker, 99).GetIntValue());
}

TEST(Flyaway, ARandomHitTakesTheBestTilesFirst)
{
    auto level = Draw({"acbc", "cbac", "bcba"});
    const auto hits = [&](int count) { return *CustomHitRandomAbility(count).GetAffectedTiles(*level, {}); };
    for (const Tile* tile : hits(3)) EXPECT_EQ(tile->GetColor(), ColorIndex(0));
    const std::vector<Tile*> all = hits(20);
    // Asking for 20 on a board of 4 by 3 must reach all 12 tiles. The set leaves out repeats.
    EXPECT_EQ(std::set<Tile*>(all.begin(), all.end()).size(), 12u);
}

}
