#pragma once

#include "game/Prelude.h"
#include "match3/blockers/PieceSpreaders.h"

namespace Custom
{

/// A cream puff. Two direct hits blow it up, and after the move it squirts pieces onto its neighbours.
class CustomSpecialHitAdjacentPieceSpreader : public SpecialHitAdjacentPieceSpreader
{
    ENTITY(CustomSpecialHitAdjacentPieceSpreader)

public:
    explicit CustomSpecialHitAdjacentPieceSpreader(ColorIndex color) : SpecialHitAdjacentPieceSpreader(color) {}

    bool IsInactive() const { return isInactive; } // its goal is covered
    void OnRecoverPlay(IPlayGameController& controller) override;

protected:
    bool DoCheckSpread(IPlayGameController& controller) override;
    Task<> Spread(IPlayGameController& controller) override;
    Ref<AbstractSpreadPieceAbility> GetSpreadAbility(IPlayGameController& controller, int throwCount, Ref<Entity> createEntity,
                                                     std::vector<Tile*> ignoreTiles) override;

private:
    bool isInactive = false;
};

}
