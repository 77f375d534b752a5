#pragma once

#include "game/views/effects/GlobalSpreadAbilityHandler.h"
#include "match3/view/AbilityView.h"

namespace Custom
{

/// Pieces slide out from under a cream puff onto its neighbours. After the last of them all puffs close.
class CustomSpreadPieceAdjacentAbilityView : public View::AbilityView
{
public:
    explicit CustomSpreadPieceAdjacentAbilityView(Ref<Entity> createdEntity) : createdEntity(std::move(createdEntity)) {}

    Task<> OnRun(IPlayGameView& boardView, Ability& ability, std::vector<Tile*> targets, std::vector<Tile*> affected) override;
    Task<> OnAfterRun(IPlayGameView& boardView, Ability& ability, std::vector<Tile*> targets, std::vector<Tile*> affected) override;
    static void CheckClose(PlayGameView& view);

private:
    Ref<Entity> createdEntity;
};

}
