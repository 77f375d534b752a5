/*
 * Runs single abilities on tiny boards and compares the result as text. Each test loads rows of
 * colour letters, puts special entities where it needs them, runs an ability through the fixture,
 * and reads the board back with Picture() for colours or Where() for one kind of entity. Both
 * write the top row first, while tiles are addressed from the lower left corner. Abilities that
 * take time are moved on by stepping the level's clock with Frames().
 */
#include "match3/abilities/AddEntityAbility.h"
#include "match3/abilities/AddResistanceOnTileAbility.h"
#include "match3/abilities/BoosterCreator.h"
#include "match3/abilities/CreateEntityAbility.h"
#include "match3/abilities/HideOrRestoreAbility.h"
#include "match3/abilities/RiseRectEntityAbility.h"
#include "match3/abilities/SpreadEntityAbility.h"
#include "match3/abilities/SwitchAbility.h"
#include "match3/gimmicks/ShadesAndPanels.h"
#include "match3/matching/InteractionHelper.h"
#include "match3/model/parameters/DurabilityParameters.h"
#include "match3/model/parameters/RectParameters.h"
#include "match3/spare/ConvertSpecialToNormalAbility.h"
#include "tests/match3/abilities/SpecialLevel.h"
#include "tests/match3/InstantView.h"

#include <gtest/gtest.h>

using namespace Engine;

namespace Gildrake
{

namespace
{

// Lies in the cover layer, so it can share a tile with a piece.
class Cover : public EntityWithParameter<CoverParameter>
{
    ENTITY(Cover)

public:
    Cover() : EntityWithParameter(EntityIndex::DURABLE_COVER, Layer::COVER) {}
};

/// A piece of two by two tiles.
class Box : public EntityWithRect<RectParameter>
{
    ENTITY(Box)

public:
    // Set on one tile, the box takes up that tile, the one to its right and the two above them.
    Box() : EntityWithRect(EntityIndex::CLIMBING_TREASURE_PIECE, Layer::PIECE) { parameter.width = parameter.height = 2; }
    bool CanMove() const override { return true; }
    bool CanPlacePiece() const override { return false; }
};

// Gives each test a fresh game and a level without a view, with seed 1, so that random draws
// repeat from run to run. A test that must see what is shown makes its own level with a view.
class Abilities : public testing::Test
{
protected:
    Ref<SpecialGame> game = New<SpecialGame>();
    Ref<SpecialLevel> level = New<SpecialLevel>(*game, nullptr, 1);

    // SpecialGame has no prototype for Spread, so it is added before any test loads a board.
    Abilities() { game->Add(New<Spread>()); }
    // The body runs before the members are destroyed, so the level is taken down while its game
    // still exists.
    ~Abilities() override { level->DestroySelf(); }

    /// The tiles that hold such an entity.
    std::string Where(EntityIndex index) const
    {
        // Has the same layout as Picture(), a line per row from the top, so the two can be laid
        // side by side.
        std::string picture;
        for (int y = level->Height() - 1; y >= 0; --y)
        {
            for (int x = 0; x < level->Width(); ++x) picture += level->GetTile(x, y)->HasEntity(index) ? 'o' : '.';
            picture += '\n';
        }
        return picture;
    }
    // Does not wait. What the ability does before its first pause is done on return; the rest
    // needs Frames().
    void Run(Ability& ability, std::vector<Tile*> targets) { ability.Run(*level, std::move(targets)).Start(); }
    // A frame is 0.05 seconds of the level's clock, so 20 of them make a second.
    void Frames(int count)
    {
        while (count-- > 0) level->GetClock().Step(0.05f);
    }
};

}

TEST_F(Abilities, SpreadGoesOnFromItsFirstTileAlongALine)
{
    level->Load({"abcdeab"});
    level->GetTile(4, 0)->SetEntity(New<Spread>());
    Run(*New<RemoveLineWithSpreadAbility>(LineDirection::HORIZONTAL, ColorIndex(), true), {level->GetTile(2, 0)});
    // The line starts at x = 2 and runs both ways. To the right it meets the spread at 4 and
    // carries it on to 5 and 6. Tile 3, passed before, and the tiles to the left stay free.
    EXPECT_EQ(Where(EntityIndex::SPREAD), "....ooo\n");
}

TEST_F(Abilities, ABombOnASpreadTileDoesNotInfectTheOthers)
{
    level->Load(std::vector<std::string>(3, "abcdeabcdeabc"));
    // Both bombs are clones of one prototype. If the spread were remembered in something the
    // clones share, the second bomb, hit after the infected one, would infect the tiles around x =
    // 10.
    const auto prototype = New<BombPiece>(ColorIndex(0));
    Tile &infected = *level->GetTile(2, 1), &clean = *level->GetTile(10, 1);
    for (Tile* tile : {&infected, &clean}) tile->AddOrUpdateEntity(prototype->Clone());
    infected.SetEntity(New<Spread>());
    infected.Hit(*level, HitType::ABILITY, nullptr).Start();
    clean.Hit(*level, HitType::ABILITY, nullptr).Start();
    // The blast reaches two tiles to each side in its own row and one in the rows above and below.
    // All of these are infected around x = 2 and none around x = 10.
    EXPECT_EQ(Where(EntityIndex::SPREAD), ".ooo.........\nooooo........\n.ooo.........\n");
}

TEST_F(Abilities, PiecesAreThrownToTheNearestTilesAsLongAsThereIsTime)
{
    level->Load({"abcd", "cdab", "abcd"});
    level->Put(1, 0, 'R');
    auto spread = New<SpreadPieceNearbyAbility>(4, New<BombPiece>(ColorIndex(0)), std::vector<Tile*>{level->GetTile(0, 0)}, 1.f);
    // The task is kept so that the test can ask whether it is done. The pieces are already on the
    // board before any frame has passed.
    const Task<> run = spread->Run(*level, {level->GetTile(0, 1)});
    // The start tile (0, 1) gets nothing, (0, 0) is on the list of tiles to avoid, and the piece
    // put at (1, 0) is spared. The four nearest that remain are (0, 2), (1, 1), (1, 2) and (2, 1).
    EXPECT_EQ(Where(EntityIndex::BOMB_PIECE), "oo..\n.oo.\n....\n");
    Frames(3);
    EXPECT_TRUE(run.IsDone());

    auto many = New<SpreadPieceRandomAbility>(99, New<BombPiece>(ColorIndex(0)), std::vector<Tile*>{}, 0.5f);
    const Task<> tooMany = many->Run(*level, {level->GetTile(0, 1)});
    // Eight frames are 0.4 seconds, still within the 0.5 allowed; sixteen make 0.8, and the
    // ability gives up.
    Frames(8);
    EXPECT_FALSE(tooMany.IsDone()); // a tile may still become free
    Frames(8);
    EXPECT_TRUE(tooMany.IsDone());
    // Of the 12 tiles, 4 already hold bombs, one holds the piece put there, and one is the start.
    // That leaves 6 to throw to, so 93 pieces remain.
    EXPECT_EQ(many->PieceCount(), 99 - 6);
}

TEST_F(Abilities, ABoosterMadeWhereAPieceIsToLandIsShownOnce)
{
    struct View final : InstantView
    {
        std::vector<const Entity*> shown;
        void OnCreateEntity(Tile&, Entity& entity) override { shown.push_back(&entity); }
        Task<> OnSpreadPiece(Tile& start, std::vector<Tile*> ends, Entity& thrown, TileCallback onTileComplete) override
        {
            // Fills the landing tile before the base reports the landing, as a booster made in the
            // meantime would. The thrown bomb then finds a special piece there.
            ends[0]->SetEntity(New<LinePiece>(ColorIndex(1))); // during the flight
            return InstantView::OnSpreadPiece(start, std::move(ends), thrown, std::move(onTileComplete));
        }
    };
    const auto view = New<View>();
    level = New<SpecialLevel>(*game, *view, 1);
    level->Load({"abc"});
    // Forgets what the loading of the board reported, so that only the throw is counted.
    view->shown.clear();
    New<SpreadPieceNearbyAbility>(1, New<BombPiece>(ColorIndex(0)), std::vector<Tile*>{}, 1.f)->Run(*level, {level->GetTile(0, 0)}).Start();
    ASSERT_TRUE(level->GetTile(1, 0)->HasEntity(EntityIndex::LINE_PIECE));
    // Compares addresses: the line piece that was there first must be kept, and the landing must
    // not show it a second time.
    EXPECT_EQ(std::ranges::count(view->shown, level->GetTile(1, 0)->Piece()), 1);
}

TEST_F(Abilities, BoostersAreQueuedAndARainbowLeavesTheLastMove)
{
    // Without merges a special piece is no move by itself, so the board stays playable only if a
    // move that makes a match is left.
    game->merges.clear();
    // The places are drawn, so one seed could spare the move by luck. Each seed gets a new level
    // and a new step.
    for (int seed = 0; seed < 20; ++seed)
    {
        level = New<SpecialLevel>(*game, nullptr, seed);
        level->Load({"abcd", "aecb", "badc"}); // only the lower left corner can be completed
        ASSERT_TRUE(InteractionHelper::IsInteractable(*level, {}));
        auto step = New<CheckBoosterStep>();
        for (char piece : {'R', 'R', 'H'}) step->AddBooster(SpecialLevel::Piece(piece, ColorIndex::RANDOM));
        step->Activate(*level, true).Start();
        EXPECT_TRUE(InteractionHelper::IsInteractable(*level, {})) << level->Picture();
        EXPECT_FALSE(step->CanCreate(*level));
        for (const Tile* tile : level->Tiles())
            if (tile->HasEntity(EntityIndex::LINE_PIECE)) EXPECT_GE(tile->GetColor().Value(), 0);
    }
}

TEST_F(Abilities, ARectangleChangesPlacesWithWhatIsAboveIt)
{
    level->Load({"abc", "cde", "bab", "dcd"});
    auto box = New<Box>();
    level->GetTile(0, 0)->SetEntity(box);
    // The box was set on (0, 0) and covers the two lower rows of x = 0 and 1.
    EXPECT_EQ(Where(box->Index()), "...\n...\noo.\noo.\n");

    Run(*New<RiseRectEntityAbility>(*box), {});
    EXPECT_EQ(Where(box->Index()), "...\noo.\noo.\n...\n");
    // The row above the box held c and d. They drop from y = 2 to y = 0, past both rows of the
    // box, and keep their order: colour 2, then colour 3.
    EXPECT_EQ(level->GetTile(0, 0)->GetColor(), ColorIndex(2));
    EXPECT_EQ(level->GetTile(1, 0)->GetColor(), ColorIndex(3));

    // The next rise would need the row y = 3. A cover on one of its two tiles is enough to hold
    // the whole box back.
    level->GetTile(1, 3)->SetEntity(New<Cover>());
    Run(*New<RiseRectEntityAbility>(*box), {});
    EXPECT_EQ(Where(box->Index()), "...\noo.\noo.\n...\n");

    const std::string before = level->Picture();
    Run(*New<RiseRectEntityAbility>(*level->GetTile(2, 0)->Piece()), {});
    EXPECT_EQ(level->Picture(), before) << "an ordinary piece does not climb";
}

TEST_F(Abilities, WhatIsHiddenComesBack)
{
    level->Load({"abc"});
    const std::vector<Tile*> tiles = {level->GetTile(0, 0), level->GetTile(1, 0)};
    const Entity* piece = tiles[0]->Piece();
    Run(*New<HideOrRestoreAbility>(tiles, true, HideReason::BOSS_MOVE), {});
    EXPECT_EQ(level->Picture(), "..c\n");
    Run(*New<HideOrRestoreAbility>(tiles, false, HideReason::BOSS_MOVE), {});
    EXPECT_EQ(level->Picture(), "abc\n");
    // The same object must return. A new piece of the same colour would give the same picture but
    // lose whatever the old one carried.
    EXPECT_EQ(tiles[0]->Piece(), piece);
}

TEST_F(Abilities, TwoTilesAreSwitchedAndSpecialPiecesBecomeOrdinary)
{
    level->Load({"abc", "cab"});
    level->Put(1, 0, 'B', ColorIndex(4));
    auto change = New<SwitchAbility>();
    // A switch needs two tiles, so a single one is refused.
    EXPECT_FALSE(change->CanUseAbility(*level, {level->GetTile(0, 0)}));
    Run(*change, {level->GetTile(1, 0), level->GetTile(2, 1)});
    EXPECT_EQ(Where(EntityIndex::BOMB_PIECE), "..o\n...\n");
    // The bomb of colour 4, shown as e, goes to (2, 1), and the c from there to (1, 0). No match
    // is needed for it.
    EXPECT_EQ(level->Picture(), "abe\nccb\n");

    Run(*New<ConvertSpecialToNormalAbility>(nullptr, 3), {});
    EXPECT_EQ(Where(EntityIndex::BOMB_PIECE), "...\n...\n");
    // The picture is unchanged because the new ordinary piece keeps the bomb's colour, and the
    // empty list of hits shows that the bomb did not go off.
    EXPECT_EQ(level->Picture(), "abe\nccb\n");
    EXPECT_TRUE(level->hits.empty());
}

TEST_F(Abilities, TilesBehindAResistingOneResistToo)
{
    level->Load(std::vector<std::string>(5, "abcde"));
    auto line = New<RemoveLineAbility>(LineDirection::HORIZONTAL, true);
    // The resistance is told only the ability and the tile (2, 2). Which side lies behind that
    // tile follows from this run, which comes from the left edge.
    Run(*line, {level->GetTile(0, 2)});
    const auto resisting = [&](const Ability& ability)
    {
        std::string picture;
        for (int y = 4; y >= 0; --y)
        {
            for (int x = 0; x < 5; ++x)
                picture += level->GetTile(x, y)->GetHitState(const_cast<Ability*>(&ability), HitType::LINE) == Tile::HitState::HasResist
                               ? 'o'
                               : '.';
            picture += '\n';
        }
        // Clears the marks after reading them, so that the next ability is judged alone.
        for (Tile* tile : level->Tiles()) tile->ClearAbilityResistance();
        return picture;
    };
    Run(*New<AddResistanceOnTileAbility>(*line, *level->GetTile(2, 2)), {});
    // The tile in the middle does not resist itself; only 3 and 4, beyond it in the same row, do.
    EXPECT_EQ(resisting(*line), ".....\n.....\n...oo\n.....\n.....\n");
    Run(*New<AddWideResistanceOnTileAbility>(*line, *level->GetTile(2, 2)), {});
    // The wide form opens by one row up and down with each column: three rows at x = 3, all five
    // at x = 4.
    EXPECT_EQ(resisting(*line), "....o\n...oo\n...oo\n...oo\n....o\n");
}

TEST_F(Abilities, ShadesAndCoversGrowThicker)
{
    game->Add(New<NormalShade>(1, 0));
    game->Add(New<Cover>());
    level->Load({"ab.", "abc"});
    const std::vector<Tile*> tiles = level->Tiles();
    // Three rounds, one more than the cover can use: it stays at 2, while the shade reaches 3.
    for (int i = 0; i < 3; ++i)
    {
        Run(*New<AddShadeAbility>(3, 2, tiles), {});
        Run(*New<AddCoverAbility>(2), tiles);
    }
    EXPECT_EQ(level->GetTile(0, 0)->GetEntity<NormalShade>()->Durability(), 3);
    EXPECT_EQ(level->GetTile(0, 0)->GetEntity<Cover>()->parameter.Durability, 2);
    // The upper right tile has no piece and gets no cover, however often it is asked.
    EXPECT_EQ(Where(EntityIndex::DURABLE_COVER), "oo.\nooo\n");
    EXPECT_THROW(New<AddShadeAbility>(0, 1, tiles), std::invalid_argument);
}

TEST_F(Abilities, AMysteryIsDrawnByWeight)
{
    // These are running totals, not single weights. A draw from 0 to 7 takes the first entry whose
    // total is above it: 0 to 2 give index 0, 3 to 7 give index 2. Index 1 adds nothing to the
    // total and can never come.
    const std::vector<int> counts = {3, 3, 8};
    std::array<int, 3> drawn{};
    level->Load({"abc"});
    for (int i = 0; i < 800; ++i) ++drawn[size_t(MysteryAbility::GetRandomIndex(*level, 8, counts))];
    EXPECT_EQ(drawn[1], 0);
    // 800 draws times 3/8 make 300. The spread of such a count is about 14, so 60 leaves ample
    // room.
    EXPECT_NEAR(drawn[0], 300, 60);
    // With a limit of 3 the draws are 0 to 2, all below the first total.
    for (int i = 0; i < 20; ++i)
        EXPECT_EQ(MysteryAbility::GetRandomIndex(*level, 3, counts), 0) << "only the first three draws are asked for";
}

}
