#pragma once

#include "game/Prelude.h"
#include "match3/abilities/IFlyAwayPieceAttackStrategy.h"
#include "match3/play/PlayGameController.h"

namespace Custom
{

/// What testers do to the board on the screen from the figures that lie over it.
struct BoardTricks
{
    static constexpr EntityIndex Boosters[] = {EntityIndex::FLY_AWAY_PIECE, EntityIndex::LINE_PIECE, EntityIndex::BOMB_PIECE,
                                               EntityIndex::RAINBOW_PIECE};

    /// Somewhere on the board, beside another special piece if there is a lonely one.
    static void CreateBoosterCheat(PlayGameController& controller, EntityIndex booster);

    /// Marks the five tiles to which flyers with this load would go first.
    NAMED_MEMBER_ENUM(Load, None, Row, Column, Bomb)
    static void ShowTop5Targets(PlayGameController& controller, Load load);
    static void TestFlyawayStrategy(PlayGameController& controller, IDynamicFlyawayAttackStrategy& strategy); // how long it thinks
};

}
