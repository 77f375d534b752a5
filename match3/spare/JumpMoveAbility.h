#pragma once

#include "match3/abilities/Ability.h"
#include "match3/spare/JumpMoveData.h"

namespace Gildrake
{

/// Takes a boss from its tiles to others: what it hid comes back, and it hides what it lands on. Run ends when the boss stands on its
/// new tiles; the flight and the landing go on, with their tiles locked.
class JumpMoveAbility : public Ability, public IJumpMove
{
    ABILITY(JumpMoveAbility)

public:
    /// All but the jump may be none.
    JumpMoveAbility(JumpMoveData moveData, Ref<Ability> abilityOnJump, Ref<Ability> abilityOnLand, Ref<IAbilityView> abilityView)
        : moveData(std::move(moveData)), abilityOnJump(std::move(abilityOnJump)), abilityOnLand(std::move(abilityOnLand))
    {
        SetView(std::move(abilityView));
    }

    const JumpMoveData& MoveData() const override { return moveData; }
    bool CanUseAbility(IPlayGameController& controller, const std::vector<Tile*>& targets) override { return true; }
    Task<> Run(IPlayGameController& controller, std::vector<Tile*> targets) override;

private:
    struct Kept
    {
        Tile* tile;
        TileHold lock, drop;
    };

    static std::vector<Kept> Keep(const std::vector<Tile*>& tiles);
    Task<> Prepare(IPlayGameController& controller, std::vector<Tile*> targets);
    Task<> Jump(IPlayGameController& controller, std::vector<Kept> landing);
    Task<> Restore(IPlayGameController& controller);

    JumpMoveData moveData;
    std::vector<Tile*> fromTiles, toTiles;
    Ref<Ability> abilityOnJump, abilityOnLand;
};

}
