/*
 * Declares a blocker that changes its colour each turn, along with the ring of colours that its
 * start and its steps share.
 */
#pragma once

#include "game/rules/definition/CustomColorIndex.h"
#include "match3/blockers/ChangeColorBlockerPiece.h"

namespace Custom
{

/// A glass of candy sticks, which go through four colours in turn.
class CustomChangeColorBlockerPiece : public ChangeColorBlockerPiece
{
    ENTITY(CustomChangeColorBlockerPiece)

public:
    // Serves as array size, random range and divisor of the step, so it must equal the number of
    // colours listed.
    static constexpr int ColorCount = 4;
    // The order here is the order of the turns.
    static constexpr std::array<ColorIndex, ColorCount> ColorIndices{CustomColorIndex::RED, CustomColorIndex::BLUE,
                                                                     CustomColorIndex::YELLOW, CustomColorIndex::GREEN};

    explicit CustomChangeColorBlockerPiece(ColorIndex startColor) : ChangeColorBlockerPiece(startColor, 5, 2, 2) {}

    void OnCreateAfterLoad(IGameController& controller, Tile& tile) override;
    void OnCreateInGame(IPlayGameController& controller) override;
    bool OnChangeTurn(IPlayGameController& controller) override;

protected:
    void InitColor(IPlayGameController& controller) override;
    HitResult CheckHit(const IncomingHit& hit) override;
};

}
