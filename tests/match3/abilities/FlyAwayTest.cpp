/*
 * Checks how fly-away attacks choose their targets, follow them and let go of them. SkyView keeps
 * flyers in the air: it notes each flight and hands back a wait that ends when the test sets the
 * arrival, so a test can change the board in between. The fixture builds game, view and level in
 * that order, and Launch starts one flyer. The last two tests start no flight and ask the game's
 * strategy for its order of targets directly.
 */
#include "match3/abilities/HitAbility.h"
#include "match3/blockers/PieceSpreaders.h"
#include "match3/gimmicks/Treasure.h"
#include "match3/matching/InteractionHelper.h"
#include "tests/match3/abilities/SpecialLevel.h"
#include "tests/match3/InstantView.h"

#include <gtest/gtest.h>

using namespace Engine;

namespace Gildrake
{

namespace
{

/// Flyers stay in the air until the test lets them arrive.
class SkyView : public InstantView, public IDynamicFlyAwayAbilityHandler
{
public:
    // Weak, so that the view does not prolong a flight and a test can see that its data is gone.
    std::vector<Weak<FlyAwayAttackData>> flights;
    int changes = 0;
    // One completion serves all flights, so setting it lands every flyer that is waiting.
    Completion<> arrival{*this};

    Task<> OnDynamicFlyAway(FlyAwayAttackData& attackData, int order) override
    {
        flights.emplace_back(&attackData);
        return arrival.Wait();
    }
    void OnDynamicFlyAwayChangeTarget(FlyAwayAttackData&) override { ++changes; }
};

Ref<Mission> Collect(int color)
{
    auto mission = New<DestroyEntityMission>(New<NormalPiece>(ColorIndex(color)));
    // Nine is more than any board here holds of the colour, so one hit cannot complete the
    // mission.
    mission->parameter.Goal = 9;
    return mission;
}

class FlyAway : public testing::Test
{
protected:
    Ref<SpecialGame> game = New<SpecialGame>();
    Ref<SkyView> view = New<SkyView>();
    Ref<SpecialLevel> level = New<SpecialLevel>(*game, *view, 1);

    // The cache is reached through a static call and not through the level, so it is reset before
    // each test loads its board.
    FlyAway() { DynamicFlyAwayAttackStrategy::ResetCachedData(); }
    ~FlyAway() override
    {
        // A test may already have destroyed the level and dropped its reference.
        if (level) level->DestroySelf();
    }

    /// Sends one flyer from the lower left corner.
    FlyAwayAttackData& Launch()
    {
        // Start must run as far as the view's handler before it returns, as the flight is read
        // right after it. The reference is good only while that flight lasts.
        New<DynamicFlyAwayAbility>(1, nullptr, nullptr)->Run(*level, {level->GetTile(0, 0)}).Start();
        return *view->flights.back();
    }
};

}

TEST_F(FlyAway, AFlyerFollowsItsEntity)
{
    level->Load({"abcab", "bcaeb", "cabca"}, 20, {Collect(4)});
    Tile &before = *level->GetTile(3, 1), &after = *level->GetTile(2, 2);
    EXPECT_EQ(Launch().TargetEntity(), before.Piece());
    EXPECT_EQ(before.FlyAwayCount(), 1);

    // The wanted piece moves from (3, 1) to (2, 2) in mid-flight, and the hit must land where the
    // piece is now, not where it was at launch.
    InteractionHelper::SwapMovableEntity(before, after);
    view->arrival.Set();
    EXPECT_EQ(level->HitPicture(), "..1..\n.....\n.....\n");
    EXPECT_FALSE(view->flights[0]);
}

TEST_F(FlyAway, AFlyerWhoseEntityGoesFindsAnother)
{
    level->Load({"abcab", "bcaeb", "caeca"}, 20, {Collect(4)});
    FlyAwayAttackData& flight = Launch();
    Tile& first = *flight.TargetTile();
    // Another hit takes the target while the flyer is in the air. Of the two pieces of colour 4,
    // at (3, 1) and (2, 0), the other one must become the target.
    first.Hit(*level, HitType::ABILITY, nullptr).Start();
    EXPECT_EQ(view->changes, 1);
    ASSERT_TRUE(flight.TargetEntity());
    EXPECT_NE(flight.TargetTile(), &first);
    EXPECT_EQ(flight.TargetEntity()->GetColor(), ColorIndex(4));

    level->hits.clear();
    // Read before the arrival, because the flight's data may be gone once the flyer has landed.
    Tile& second = *flight.TargetTile();
    view->arrival.Set();
    ASSERT_EQ(level->hits.size(), 1u);
    EXPECT_EQ(level->hits[0].tile, &second);
    for (const Tile* tile : level->Tiles()) EXPECT_TRUE(!tile->IsLockedFlyAway() && tile->FlyAwayCount() == 0) << tile->ToString();
}

TEST_F(FlyAway, AFlightEndsWithItsViewAndKeepsNothingAlive)
{
    level->Load({"abcab", "bcaeb", "cabca"}, 20, {Collect(4)});
    Weak<FlyAwayAttackData> flight = &Launch();
    Weak<SpecialLevel> watched = level;
    // Nobody sets the arrival here. Dropping the view has to end the wait, and after one update
    // the hit still lands on the target at (3, 1).
    view = nullptr;
    level->Update();
    EXPECT_EQ(level->HitPicture(), ".....\n...1.\n.....\n");
    EXPECT_FALSE(flight);
    level->DestroySelf();
    level = nullptr;
    EXPECT_FALSE(watched);
}

TEST_F(FlyAway, ACopyOfTheBoardNeverTouchesTheOriginal)
{
    level->Load({"abcab", "bcaeb", "cabca"}, 20, {Collect(4)});
    Launch();
    const std::string before = level->Picture();
    const Ref<IPlayGameController> copy = level->Clone();
    // On the copy the flyers land before Start returns, as the wanted piece is gone on the next
    // line, while the original still counts its own flyer.
    New<DynamicFlyAwayAbility>(3, nullptr, nullptr)->Run(*copy, {copy->GetTile(0, 0)}).Start();
    EXPECT_FALSE(copy->GetTile(3, 1)->Piece());
    EXPECT_EQ(level->Picture(), before);
    EXPECT_EQ(level->GetTile(3, 1)->FlyAwayCount(), 1);
    copy->DestroySelf();
}

TEST_F(FlyAway, TheWayOfATreasureIsClearedFromTheTop)
{
    game->Add(New<TreasurePiece>());
    auto treasures = New<DestroyEntityMission>(New<TreasurePiece>());
    treasures->parameter.Goal = 1;
    level->Load({"abc", "bca", "cab", "abc"}, 20, {treasures});
    level->GetTile(1, 3)->AddOrUpdateEntity(New<TreasurePiece>());
    // The treasure stands at (1, 3), the top of its column, so the three tiles below it are wanted
    // from y = 2 down to y = 0.
    const std::vector<Tile*> targets = game->flyAway->GetTargetTilesOrderByPriority(*level, 3, {}, nullptr);
    EXPECT_EQ(targets, (std::vector<Tile*>{level->GetTile(1, 2), level->GetTile(1, 1), level->GetTile(1, 0)}));
}

TEST_F(FlyAway, WhatThrowsTheWantedPiecesComesBeforeOtherPieces)
{
    // The board has no piece of colour 5, so only the spreader placed below can lead to one.
    level->Load({"abc", "bca", "cab"}, 20, {Collect(5)});
    const auto spreader = New<PermanentNormalPieceSpreader>(ColorIndex(5));
    spreader->SetDurability(1);
    level->GetTile(2, 1)->AddOrUpdateEntity(spreader);
    EXPECT_EQ(game->flyAway->GetTargetTilesOrderByPriority(*level, 1, {}, nullptr), std::vector<Tile*>{level->GetTile(2, 1)});
}

}
