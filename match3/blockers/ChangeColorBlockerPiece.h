#pragma once

#include "match3/blockers/Blocker.h"
#include "match3/model/parameters/RectParameters.h"
#include "match3/play/TurnChangeSteps.h"

namespace Gildrake
{

/// Takes another colour each turn, and clears the pieces of its last one when it breaks. Neighbouring matches wear it down only
/// in the colour that it has.
class ChangeColorBlockerPiece : public EntityWithRectBlockerPiece<ColorAndRectAndDurabilityParameter>,
                                public IColor,
                                public IChangeEveryTurnEntity
{
    ENTITY(ChangeColorBlockerPiece)

public:
    /// With a RANDOM colour it draws one when it comes into play.
    explicit ChangeColorBlockerPiece(ColorIndex startColor = ColorIndex::RANDOM, int durability = 1, int width = 1, int height = 1)
        : EntityWithRectBlockerPiece(EntityIndex::CHANGE_COLOR_BLOCKER_PIECE, durability, durability, width, height)
    {
        parameter.color = startColor;
    }

    ColorIndex Color() const override { return parameter.color; }
    void SetColor(ColorIndex color) override { parameter.color = color; }
    void SetDurability(int value) override { parameter.durability = value; } // a level may give it more than its prototype has

    void OnCreateInGame(IPlayGameController& controller) override;
    void InitializeAfterCreateEntityInGame(IPlayGameController& controller, Tile& tile) override { InitColor(controller); }
    bool OnChangeTurn(IPlayGameController& controller) override;

protected:
    virtual void InitColor(IPlayGameController& controller);
    bool AcceptsSplash(const IncomingHit& splash) const override;
    HitResult CheckHit(const IncomingHit& hit) override;
};

}
