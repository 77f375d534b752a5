/*
 * Extends the sample game so that matches leave special pieces behind and two pieces swapped
 * together can set off a joint ability. The constructor works on what SampleGame has already set
 * up: it replaces the conditions, registers the prototypes and fills the merge table. The two
 * strategies are owned here and lent to the base as bare pointers.
 */
#pragma once

#include "match3/abilities/DynamicFlyAwayAbility.h"
#include "match3/abilities/HitAbility.h"
#include "match3/abilities/RainbowConvertAbility.h"
#include "match3/abilities/RainbowConvertStrategy.h"
#include "match3/abilities/RainbowPiece.h"
#include "match3/abilities/ShapeClears.h"
#include "match3/abilities/SpreadingClears.h"
#include "match3/spare/DefaultFlyAwayPieceAttackStrategy.h"
#include "tests/match3/SampleGame.h"

namespace Gildrake
{

/// The sample game with special pieces and their merges.
class SpecialGame : public SampleGame
{
public:
    Ref<IFlyAwayPieceAttackStrategy> flyAway = New<DynamicFlyAwayAttackStrategy>();
    Ref<IRainbowConvertStrategy> rainbowConvert = New<DefaultRainbowConvertStrategy>();

    explicit SpecialGame(int colors = 5) : SampleGame(colors)
    {
        // The same shapes without the Plain wrapper, so each makes its own piece. Assigning keeps
        // the vector itself in place, and matchConditions still points to it.
        conditions = {New<FiveStraightMatchCondition>(false),  New<ThreeDoubleMatchCondition>(false),
                      New<FourStraightMatchCondition>(false),  New<SquareMatchCondition>(false),
                      New<ThreeStraightMatchCondition>(false), New<NoColorMatchCondition>(30)};
        // The base does not follow the Ref. Whoever assigns another strategy to flyAway or
        // rainbowConvert must set the pointer again as well.
        flyAwayPieceAttackStrategy = flyAway.Get();
        rainbowConvertStrategy = rainbowConvert.Get();
        enableMergeWithSwap = true;
        Add(New<LinePiece>());
        Add(New<BombPiece>());
        Add(New<RainbowPiece>());
        Add(New<CrossPiece>());
        Add(New<FlyAwayPiece>());

        using enum EntityIndex;
        // The last three values are removePiece, swapOnMerge and priority. Only a normal piece
        // with a rainbow swaps. Two rainbows have priority 100, a rainbow with another special
        // piece 50, the rest 0. The cross piece has a prototype but no merge.
        Merge(LINE_PIECE, LINE_PIECE, New<RemoveCrossWithSpreadAbility>(true, 0), true, false, 0);
        Merge(LINE_PIECE, BOMB_PIECE, New<RemoveWideCrossWithSpreadAbility>(), true, false, 0);
        Merge(BOMB_PIECE, BOMB_PIECE, New<RemoveAroundAbility>(3, TileSearchUtility::FindSquareOption::ExcludeVertices), true, false, 0);
        Merge(NORMAL_PIECE, RAINBOW_PIECE, New<DynamicRainbowByMergeAbility>(false), false, true, 0);
        Merge(LINE_PIECE, RAINBOW_PIECE, New<DynamicRainbowLineAbility>(), false, false, 50);
        Merge(BOMB_PIECE, RAINBOW_PIECE, New<DynamicRainbowBombAbility>(), false, false, 50);
        Merge(FLY_AWAY_PIECE, RAINBOW_PIECE, New<DynamicRainbowFlyAwayAbility>(), false, false, 50);
        Merge(RAINBOW_PIECE, RAINBOW_PIECE, New<HitAllAbility>(), true, false, 100);
        Merge(LINE_PIECE, FLY_AWAY_PIECE, New<DynamicFlyAwayWithEntityAbility>(New<RemoveShortCrossAbility>(true)), false, false, 0);
        Merge(BOMB_PIECE, FLY_AWAY_PIECE, New<DynamicFlyAwayWithEntityAbility>(New<RemoveShortCrossAbility>(true)), false, false, 0);
        Merge(FLY_AWAY_PIECE, FLY_AWAY_PIECE, New<DynamicFlyAwayByMergeAbility>(3, New<RemoveShortCrossAbility>(true)), false, false, 0);
    }

private:
    // Appends to the vector the base already points to, so a test can switch merging off again
    // with merges.clear().
    void Merge(EntityIndex a, EntityIndex b, Ref<Ability> ability, bool removePiece, bool swapOnMerge, int priority)
    {
        merges.push_back(New<MergeCondition>(a, b, std::move(ability), removePiece, swapOnMerge, priority));
    }
};

}
