/*
 * Wears down like its base class and, when a level is played, swaps the placeholder RANDOM for a
 * real colour after loading.
 */
#pragma once

#include "game/Prelude.h"
#include "match3/blockers/DurableBlockers.h"

namespace Custom
{

/// An ice pop in its bag.
class CustomColorBlockerPiece : public ColorBlockerPiece
{
    ENTITY(CustomColorBlockerPiece)

public:
    CustomColorBlockerPiece(int durability, ColorIndex color) : ColorBlockerPiece(durability, color) {}

    void OnCreateAfterLoad(IGameController& controller, Tile& tile) override
    {
        // Under a controller that is not playing the cast gives null, and the piece keeps RANDOM.
        auto* played = dynamic_cast<IPlayGameController*>(&controller);
        if (played && Color() == ColorIndex::RANDOM) SetColor(played->CalculateRandomColor());
    }
};

}
