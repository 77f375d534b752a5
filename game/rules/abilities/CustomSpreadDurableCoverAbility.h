#pragma once

#include "game/rules/abilities/SpreadAbilities.h"

namespace Custom
{

/// Throws one cover, by preference onto a blocker: it draws a kind of tile first, and then a tile of that kind.
class CustomSpreadDurableCoverAbility : public CustomAbstractSpreadEntityAbility
{
    ABILITY(CustomSpreadDurableCoverAbility)

public:
    CustomSpreadDurableCoverAbility(int pieceCount, Ref<Entity> createEntity, float spreadDelay, std::vector<Tile*> ignoreTiles,
                                    float timeOut)
        : CustomAbstractSpreadEntityAbility(pieceCount, std::move(createEntity), std::move(ignoreTiles), timeOut), spreadDelay(spreadDelay)
    {}

protected:
    double SpreadDelay() const override; // in whole milliseconds
    bool CanThrow(Tile& destTile, const Entity& throwEntity) override;
    std::vector<Tile*> SetCandidateOrder(std::vector<Tile*> candidates, IPlayGameController& controller) override;

private:
    enum class CandidateType { None, MovableBlocker, FixedBlocker, NormalPiece, EmptyPiece };
    static bool IsOfType(const Tile& tile, CandidateType type); // it may be of several

    float spreadDelay;
};

}
