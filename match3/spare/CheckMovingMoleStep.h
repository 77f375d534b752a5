#pragma once

#include "match3/play/AfterMatchStep.h"

namespace Gildrake
{

/// Lets the moles that were scared away come up again. Those that find no place count as caught.
class CheckMovingMoleStep : public AfterMatchStep
{
public:
    Task<StepResult> Activate(IPlayGameController& controller, bool timePaused) override;
    void OnDestroyEntity(Tile& tile, Entity& entity) override;
    Ref<AfterMatchStep> Clone() override { return New<CheckMovingMoleStep>(*this); }

protected:
    /// In place of a normal piece on a shade, with nothing over it.
    virtual bool CanPlaceMovingMolePiece(const Tile& tile) const;

private:
    std::vector<int> hidingMoleTiles; // the number of a tile for each mole
};

}
