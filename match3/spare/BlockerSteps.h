#pragma once

#include "match3/blockers/GrowPieces.h"
#include "match3/play/AfterMatchStep.h"

namespace Gildrake
{

/// Gives every chameleon another colour.
class CheckChameleonStep : public AfterMatchStep
{
public:
    using AfterMatchStep::IsValidForStep;
    Task<StepResult> Activate(IPlayGameController& controller, bool timePaused) override;
    bool IsValidForStep(Tile& tile) const override { return tile.HasEntity(EntityIndex::CHAMELEON_PIECE); }
};

/// Strengthens one grow piece of its display type and makes another one beside them, unless one of them was harmed since the last
/// turn.
class CheckGrowStep : public AfterMatchStep
{
public:
    using AfterMatchStep::IsValidForStep;
    explicit CheckGrowStep(int displayType = 0) : displayType(displayType) {}

    Task<StepResult> Activate(IPlayGameController& controller, bool timePaused) override;
    bool IsValidForStep(Tile& tile) const override;
    void OnDestroyEntity(Tile& tile, Entity& entity) override;
    void OnHitEntity(Entity& entity) override;
    Ref<AfterMatchStep> Clone() override { return New<CheckGrowStep>(*this); }

protected:
    virtual Task<> ActivateForGrow(IPlayGameController& controller, bool timePaused, int growCount);
    virtual Task<> Grow(IPlayGameController& controller, int growCount);
    virtual Ref<GrowPiece> CreateGrowPiece(IPlayGameController& controller);
    virtual bool CanFortify(Tile& tile) const;

    /// Whether growth goes out from this tile in this turn.
    virtual bool CanCreateGrowPiece(Tile& tile);
    virtual bool CanGrow(IPlayGameController& controller, Tile& origin, Tile& adjacent) const;
    virtual bool IsGrowEntity(const Entity& entity) const;

private:
    GrowPiece* GrowPieceOf(const Tile& tile) const;
    void Fortify(IPlayGameController& controller);

    int displayType;
    bool isDamaged = false;
};

/// Counts the time bombs down. The level is lost with the first that reaches zero before the missions are done.
class CheckTimeCountStep : public AfterMatchStep
{
public:
    using AfterMatchStep::IsValidForStep;
    Task<StepResult> Activate(IPlayGameController& controller, bool timePaused) override;
    bool IsValidForStep(Tile& tile) const override;
};

/// A gauge that stays on the board, and does something whenever it is full.
class IPermanentGauge
{
public:
    virtual bool CanActivateGauge(IPlayGameController& controller, Tile& parentTile) = 0;
    virtual Task<> BeforeActivateGauge(IPlayGameController& controller, Tile& parentTile) = 0;
    virtual Task<> ActivateGauge(IPlayGameController& controller, Tile& parentTile) = 0;
    virtual Task<> OnAfterActivated(IPlayGameController& controller, Tile& parentTile) = 0;

protected:
    ~IPermanentGauge() = default;
};

/// Lets all full gauges go off together.
class CheckPermanentGaugeStep : public AfterMatchStep
{
public:
    Task<StepResult> Activate(IPlayGameController& controller, bool timePaused) override;
};

}
