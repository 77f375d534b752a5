#pragma once

#include "game/Prelude.h"
#include "match3/gimmicks/ShadesAndPanels.h"

namespace Custom
{

/// Honey. It is drawn as one puddle, so a new tile of it changes the look of those around.
class CustomSpread : public Spread
{
    ENTITY(CustomSpread)

public:
    void OnCreateInGame(IPlayGameController& controller, Tile& tile) override;
};

}
