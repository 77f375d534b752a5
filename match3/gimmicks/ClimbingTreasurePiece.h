#pragma once

#include "match3/gimmicks/Treasure.h"
#include "match3/model/parameters/GroupParameters.h"

namespace Gildrake
{

/// Climbs a row each turn until it stands on a treasure goal. After a fall it waits for a turn.
class ClimbingTreasurePiece : public WithRecovery<LastYParameter, Treasure>, public IChangeEveryTurnEntity, public ISave, public IRecover
{
    ENTITY(ClimbingTreasurePiece)

public:
    explicit ClimbingTreasurePiece(int width = 1, int height = 1) : WithRecovery(EntityIndex::CLIMBING_TREASURE_PIECE, width, height) {}
    ClimbingTreasurePiece(const ClimbingTreasurePiece& other) : WithRecovery(other), LastY(other.LastY) {} // which is not climbing

    bool IsSwapping = false; // from the decision to climb until it has
    int LastY = -1; // its row at the last turn

    void OnCreateAfterLoad(IGameController& controller, Tile& tile) override { LastY = tile.Y(); }
    bool OnChangeTurn(IPlayGameController& controller) override;
    void OnSavePlay(IPlayGameController& controller) override { recoveryParameter.LastY = LastY; }
    void OnRecoverPlay(IPlayGameController& controller) override { LastY = recoveryParameter.LastY; }

protected:
    virtual bool CanClimb(const Tile& current, const Tile& target) const { return target.CanMove(); }
    virtual Ref<Ability> CreateRiseAbility();

private:
    Task<> ClimbAsync(IPlayGameController& controller);
    Task<> ClimbAndRemember(IPlayGameController& controller);
};

/// Lifts every treasure piece on the board by one swap against gravity.
class TreasureMoveUpAbility : public Ability
{
    ABILITY(TreasureMoveUpAbility)

public:
    explicit TreasureMoveUpAbility(Ref<IAbilityView> abilityView = {}) { SetView(std::move(abilityView)); }

    bool CanUseAbility(IPlayGameController& controller, const std::vector<Tile*>& targets) override { return !targets.empty(); }
    Task<> Run(IPlayGameController& controller, std::vector<Tile*> targets) override;

protected:
    virtual bool CanTarget(const Tile& tile) const;
    virtual bool CanSwap(const Tile& tile) const { return tile.CanMove(); }
};

}
