/*
 * Checks how the special pieces of the Custom game answer to hits, and which tiles their abilities
 * reach. Each test gets its own game and a five by five board from the fixture. Many pieces are
 * never laid on that board: Hit() strikes them as if they lay on the middle tile, so the answer
 * comes from the piece alone. In the drawings a letter stands for a colour by its place in the
 * alphabet, with a for 0, d for 3 and e for 4.
 */
#include "game/rules/abilities/CustomAddWideResistanceOnTileAbility.h"
#include "game/rules/abilities/CustomChangeColorAbility.h"
#include "game/rules/abilities/SpecialHits.h"
#include "game/rules/blockers/CustomAbsorbPiece.h"
#include "game/rules/blockers/CustomFixedColorBlockerPiece.h"
#include "tests/game/rules/DrawnLevel.h"

#include <gtest/gtest.h>

namespace Custom
{

namespace
{

// The order of the members matters: the level is built from the game, so the game has to be
// declared first. Both exist by the time the constructor draws the board, which has no three equal
// letters in a line and so starts without a match.
class SpecialPieces : public testing::Test
{
protected:
    SpecialPieces()
    {
        level->Draw({"abcab", "cdacd", "abcab", "cdacd", "abcab"});
        level->Update();
    }
    Tile& Middle() { return *level->GetTile(2, 2); }
    HitResult Hit(Entity& entity, HitType type, Ability* ability = nullptr) { return entity.Hit(*level, Middle(), type, ability); }

    Ref<CustomGameInitializer> game = New<CustomGameInitializer>();
    Ref<DrawnLevel> level = New<DrawnLevel>(*game);
};

}

// Any first hit uses up the frame, even one that does nothing itself, such as MATCH: the RAINBOW
// hit right after it gives NONE, although in a frame of its own it would give a result.
TEST_F(SpecialPieces, ARainbowTakesOneHitAFrame)
{
    const struct
    {
        HitType type;
        HitResult result;
    } table[] = {
        {HitType::MATCH, HitResult::NONE},       {HitType::FLY_AWAY, HitResult::NONE},
        {HitType::LINE, {true, false, false}},   {HitType::ABILITY, {true, false, false}},
        {HitType::RAINBOW, {true, true, false}}, {HitType::SINGLE_TOUCH_ACTIVATION, {true, true, false}},
    };
    auto rainbow = New<CustomRainbowPiece>(0);
    for (const auto& [type, result] : table)
    {
        EXPECT_EQ(Hit(*rainbow, type), result) << NameOf(type);
        EXPECT_EQ(Hit(*rainbow, HitType::RAINBOW), HitResult::NONE);
        // Begins the next frame. Without it the same rainbow would answer NONE to the rest of the
        // table.
        level->Update();
    }
    EXPECT_TRUE(rainbow->HasSingleTouchActivation());
    EXPECT_FALSE(New<CustomRainbowPiece>(1)->HasSingleTouchActivation());
}

TEST_F(SpecialPieces, ASwapOfARainbowWithSlushIsNoMove)
{
    Tile& above = *Middle().Up();
    Middle().AddOrUpdateEntity(New<CustomRainbowPiece>(0));
    above.AddOrUpdateEntity(New<CustomAbsorbPiece>()); // which has no colour either
    // A move may name its two tiles in either order, so they are compared as a permutation.
    const auto swapsBoth = [&](const Ref<IInteraction>& move)
    { return move->InputTiles().size() == 2 && std::ranges::is_permutation(move->InputTiles(), std::array{&above, &Middle()}); };
    EXPECT_TRUE(std::ranges::none_of(level->Moves(), swapsBoth));
    // The control: with a bomb and a line piece on the same two tiles the move is found, so the
    // check above does not pass merely because the search finds nothing.
    Middle().AddOrUpdateEntity(New<CustomBombPiece>());
    above.AddOrUpdateEntity(New<CustomLinePiece>(LineDirection::HORIZONTAL));
    EXPECT_TRUE(std::ranges::any_of(level->Moves(), swapsBoth));
}

// The goal is one rainbow, yet line pieces, bombs and the other special pieces count for it too. A
// normal piece and the one drawn as O do not.
TEST_F(SpecialPieces, CountForMissionsOfRainbows)
{
    const CustomRainbowPiece goal(1);
    for (const char piece : {'H', 'V', 'B', 'F', 'R'}) EXPECT_TRUE(DrawnLevel::PieceOf(piece)->IsValidMission(&Middle(), goal)) << piece;
    for (const char piece : {'a', 'O'}) EXPECT_FALSE(DrawnLevel::PieceOf(piece)->IsValidMission(&Middle(), goal)) << piece;
}

// The lid comes off with two direct hits. Until then the splash of a match beside the cake gives
// NONE and costs it nothing.
TEST_F(SpecialPieces, ACakeWithALidKeepsMatchesOff)
{
    auto cake = New<CustomHitAllPiece>(2, 2, CustomHitAllPiece::TYPE::Special);
    EXPECT_EQ(cake->Durability(), 10);
    const auto match = [&] { return cake->SplashHit(*level, Middle(), HitType::MATCH, nullptr, Middle(), nullptr); };
    EXPECT_EQ(match(), HitResult::NONE);
    Hit(*cake, HitType::LINE);
    EXPECT_EQ(match(), HitResult::NONE);
    Hit(*cake, HitType::LINE);
    EXPECT_EQ(match(), (HitResult{true, false, true}));
    // 10 less two line hits and the one match that got through makes 7; the two matches before it
    // are not counted.
    EXPECT_EQ(cake->Durability(), 7);
    EXPECT_THROW(New<CustomHitAllPiece>(2, 2, CustomHitAllPiece::TYPE(2)), std::out_of_range);
}

// The answer is noted before each hit. The two zeros are the untouched piece and the piece after
// one hit, and eleven digits mean that the eleventh hit destroys it. After that a further hit
// gives NONE.
TEST_F(SpecialPieces, ASpinningPieceCountsFromItsSecondHitOn)
{
    auto piece = New<CustomSpinHitPiece>();
    const CustomSpinHitPiece goal;
    std::string counts;
    while (true)
    {
        counts += piece->IsValidMission(nullptr, goal) ? '1' : '0';
        if (Hit(*piece, HitType::ABILITY).Destroyed) break;
    }
    EXPECT_EQ(counts, "00111111111");
    EXPECT_EQ(Hit(*piece, HitType::ABILITY), HitResult::NONE);
}

TEST_F(SpecialPieces, AShortCrossEndsOnItsOwnTile)
{
    auto cross = New<CustomRemoveShortCrossAbility>(true);
    // The comparison respects order: the arms come first and the tile of the cross last. In the
    // corner two arms fall off the board and are left out.
    const std::vector<Tile*> inCorner{level->GetTile(0, 1), level->GetTile(1, 0), level->GetTile(0, 0)};
    EXPECT_EQ(cross->GetAffectedTiles(*level, {level->GetTile(0, 0)}), inCorner);
    // With two input tiles there is no result at all, which is not the same as an empty list.
    EXPECT_FALSE(cross->GetAffectedTiles(*level, {&Middle(), &Middle()}));
}

TEST_F(SpecialPieces, AColorChangerHitsWhatMovesInItsColor)
{
    auto ability = New<CustomHitSameColorByColorChangerAbility>(ColorIndex(3));
    // Colour 3 is the letter d, which stands twice in each of the two rows that have it, so 4
    // tiles. A fixed blocker of the same colour in place of one of them leaves 3.
    EXPECT_EQ(ability->GetAffectedTiles(*level, {})->size(), 4u);
    level->GetTile(1, 1)->SetEntity(New<CustomFixedColorBlockerPiece>(ColorIndex(3)));
    EXPECT_EQ(ability->GetAffectedTiles(*level, {})->size(), 3u);
}

TEST_F(SpecialPieces, ColorsChangeTogether)
{
    level->StartGame();
    auto ability = New<CustomChangeColorAbility>(ColorIndex(4), [](const Tile& tile) { return tile.GetColor() == ColorIndex(3); });
    ability->Run(*level, {&Middle()}).Start();
    // The picture is taken with no Update in between, so all four d have become e by the time
    // Start() returns.
    EXPECT_EQ(level->Picture(), "abcab\nceace\nabcab\nceace\nabcab\n");
}

/// Seen from the lower left corner.
TEST_F(SpecialPieces, AResistantPieceShieldsTheCornerBehindIt)
{
    auto blast = New<RemoveSquareWithSpreadAbility>(1);
    blast->Run(*level, {level->GetTile(0, 0)}).Start();
    // The resistance is tied to this one blast, and the hit state below is asked for the same
    // blast.
    New<CustomAddWideResistanceOnTileAbility>(*blast, *level->GetTile(1, 1))->Run(*level, {}).Start();
    std::string picture;
    for (int y = 4; y >= 0; --y)
    {
        for (int x = 0; x < 5; ++x)
            picture += level->GetTile(x, y)->GetHitState(blast.Get(), HitType::ABILITY) == Tile::HitState::HasResist ? '*' : '.';
        picture += '\n';
    }
    // The top row comes first. The piece's own tile (1, 1) is not shielded, and neither is the
    // bottom row or the left column, which the blast reaches past it. The shadow is the same on
    // both sides of the diagonal.
    EXPECT_EQ(picture, "..***\n.****\n.****\n..**.\n.....\n");
}

}
