#pragma once

#include "match3/gimmicks/ShadesAndPanels.h"
#include "match3/play/AfterMatchStep.h"

namespace Gildrake
{

/// Moves what stands on the switch panels of each group on to the next in order, and from the last back to the first.
class CheckSwitchStep : public AfterMatchStep
{
public:
    using AfterMatchStep::IsValidForStep;

    Task<StepResult> Activate(IPlayGameController& controller, bool timePaused) override;
    bool IsValidForStep(Tile& tile) const override { return tile.HasEntity(EntityIndex::SWITCH_PANEL); }

private:
    static void SwitchTiles(IPlayGameController& controller, Tile& firstTile, const std::vector<Tile*>& switchTiles,
                            std::vector<Task<>>& tasks);
};

/// After each move, the piece on it takes its colour: a drawn one when that is ALL.
class ChangeColorPanel : public Underlay<EntityWithParameter<ColorParameter>>, public IColor
{
    ENTITY(ChangeColorPanel)

public:
    explicit ChangeColorPanel(ColorIndex color = ColorIndex::ALL) : Underlay(EntityIndex::CHANGE_COLOR_PANEL, Layer::PANEL)
    {
        parameter.Color = color;
    }

    ColorIndex Color() const override { return parameter.Color; }
    void SetColor(ColorIndex color) override { parameter.Color = color; }
    ColorIndex GetColor() const override { return Color(); }
    bool PreventSpread() const override { return true; }
};

class CheckChangeColorStep : public AfterMatchStep
{
public:
    using AfterMatchStep::IsValidForStep;

    Task<StepResult> Activate(IPlayGameController& controller, bool timePaused) override;
    bool IsValidForStep(Tile& tile) const override { return tile.HasEntity(EntityIndex::CHANGE_COLOR_PANEL); }
};

}
