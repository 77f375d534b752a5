#pragma once

#include "match3/play/AfterMatchStep.h"
#include "match3/spare/BossAttackStrategy.h"
#include "match3/spare/BossMoveStrategy.h"

namespace Gildrake
{

/// The bosses' turn: those whose time has come attack, a new one may enter, and all jump together. In a game without boss attacks it
/// does nothing.
class CheckBossStep : public AfterMatchStep
{
public:
    using AfterMatchStep::IsValidForStep;

    /// The strategies remember nothing from frame to frame: copies of the level use them too.
    CheckBossStep(Ref<BossMoveStrategy> moveStrategy, Ref<BossAttackStrategy> attackStrategy, Ref<IAbilityView> jumpAbilityView)
        : moveStrategy(std::move(moveStrategy)), attackStrategy(std::move(attackStrategy)), jumpAbilityView(std::move(jumpAbilityView))
    {}
    CheckBossStep(const CheckBossStep& other);

    Task<StepResult> Activate(IPlayGameController& controller, bool timePaused) override;
    bool IsValidForStep(Tile& tile) const override { return tile.HasEntity(EntityIndex::BOSS_PIECE); }
    void OnDestroyEntity(Tile& tile, Entity& entity) override;
    Ref<AfterMatchStep> Clone() override { return New<CheckBossStep>(*this); }

protected:
    virtual Task<> Attack(IPlayGameController& controller);
    virtual void Spawn(IPlayGameController& controller);
    virtual void CheckMove(IPlayGameController& controller);
    virtual Task<> Move(IPlayGameController& controller);

private:
    void FindBosses(const IGameController& controller);
    bool Plan(IPlayGameController& controller, BossPiece& boss);

    Ref<BossMoveStrategy> moveStrategy;
    Ref<BossAttackStrategy> attackStrategy;
    Ref<IAbilityView> jumpAbilityView;
    int currentTurn = 1, lastRank = 0;

    // Of the turn that runs; a copy finds its own.
    std::vector<Ref<BossPiece>> bosses;
    std::vector<JumpMoveData> moveDatas;
};

}
